import { sessionEnded } from '#/services/device/DeviceError';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import type { BridgePlace } from '../access/BridgeAccess';
import { accessOf, atBridge } from '../access/bridgeSession';
import { openBridges } from '../access/openBridges';

/**
 * Asks the bridge that the phone has signed in to, also a new one whose Wi-Fi is none of the project's yet. Else it does
 * as `atBridge`.
 */
export const atReached = async <T>(
  place: BridgePlace,
  work: (weburl: string, sid: string) => Promise<T>,
): Promise<T> => {
  const { network, fromNimbo } = place;
  const { weburl, kestroSid = '', kestroPsd, wifiName } = accessOf(place);
  const isThere = !fromNimbo && !!wifiName && wifiName === (await readCurrentSsid());
  if (!isThere) return atBridge(place, work);
  try {
    return await work(weburl, kestroSid);
  } catch (error) {
    if (!sessionEnded(error)) throw error;
    const known = { ...network, kestroPassword: kestroPsd, triedPassword: network.kestroPassword };
    const again = await openBridges(known, false);
    if (!again) throw error;
    return work(again.deviceInfo.weburl, again.deviceInfo.kestroSid ?? '');
  }
};
