import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect, wifiToJoin } from '#/services/device/phoneWifi';

/** Returns which Wi-Fi the phone has to join, as a text for the user, or undefined if it is on one of the network's. */
export const missingWifi = async ({ ssidList, mainSsid }: NetworkRecord): Promise<string | undefined> => {
  const { code, success } = await checkWifiConnect(ssidList, mainSsid);
  const advice = code === -1 ? 'plsReConnect' : 'otherWiFiReConnect';
  return success ? undefined : I18n.t(`NetCheck.${advice}`, { ssid: wifiToJoin(ssidList, mainSsid) });
};
