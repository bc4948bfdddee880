import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';

type Wifis = Pick<NetworkRecord, 'ssidList' | 'mainSsid'>;

/** Which Wi-Fi to join, in words, for a phone that is on none of the network's. Nothing where these are not known. */
export const whyNotOnWifi = async ({ ssidList, mainSsid }: Wifis): Promise<string | undefined> => {
  if (!mainSsid || !ssidList) return undefined;
  const { success, msg } = await checkWifiConnect(ssidList, mainSsid);
  return success ? undefined : msg;
};
