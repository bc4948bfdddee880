import { I18n } from '#/core/text/I18n';
import { changeByRelay } from '#/model/cloud/relay';
import { leaderOf } from '#/model/devices/leader';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kestroRestoreNetConf } from '#/services/device/restart';

/** The main device passes this on to all others. */
const RESET_ALL = `dev_sta set -m devReset '{"sn":[], "reboot":"true"}'`;

const resetAll = async (network: NetworkRecord) => {
  const { mainDeviceSn } = network;
  const { serialNumber = mainDeviceSn } = leaderOf(network) ?? {};
  // Another main device would reset only its own part of the network.
  if (!mainDeviceSn || serialNumber !== mainDeviceSn) throw new Error(I18n.t('NetInfoDetail.mainDeviceOfflineNotice'));
  await changeByRelay(network, mainDeviceSn, [RESET_ALL], 15000);
};

/**
 * Resets devices to their factory state: through the cloud always the whole network, on site those given. Throws with
 * the text to show.
 */
export const setRestoreNetConf = async (
  network: NetworkRecord,
  sn: string[],
  reboot: string,
  remote = true,
): Promise<void> => {
  if (remote) return resetAll(network);
  await kestroRestoreNetConf(network, sn, reboot);
};
