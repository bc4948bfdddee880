import { withTimeout } from '#/core/helpers/time';
import { getWireless } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** There may be no Internet. An iPhone that has just changed its Wi-Fi needs this long to reach the cloud. */
const WIFI_TIMEOUT_MS = 3000;

/** Updates the Wi-Fis on a network's record: a colleague may have renamed them. `remote`: through the cloud. */
export const learnWifis = async (network: NetworkRecord, remote = true): Promise<void> => {
  if (remote && !network.nimboGroupId) return;
  await withTimeout(getWireless(network, remote, true), WIFI_TIMEOUT_MS).catch(() => []);
};
