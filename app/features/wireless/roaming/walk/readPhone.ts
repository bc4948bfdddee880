import { commonDelay } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifi } from '#/platform/wifi';
import { ping } from '#/services/device/measurement';
import { checkWifiConnect, readJoinedPoint } from '#/services/device/phoneWifi';
import { ROAM_PING_CAP_MS } from './series';

/** In milliseconds; -1 if lost. */
const pingGateway = async () => {
  const address = await wifi.getGateWay().catch(() => '');
  return (await Promise.race([ping(address, 1), commonDelay(ROAM_PING_CAP_MS)]))?.delay ?? -1;
};

/**
 * Reads whether the phone is on the network's Wi-Fi, to which access point it is joined, and how long a ping to the
 * gateway takes (-1 if lost). `connectStatus`: "dropped" on no Wi-Fi, "changed" on another network's.
 */
export const readPhone = async ({ ssidList, mainSsid }: NetworkRecord) => {
  const [{ code, success }, { bssid, signal, channel = 0 }, frequency, delay] = await Promise.all([
    checkWifiConnect(ssidList, mainSsid),
    readJoinedPoint(),
    wifi.getFrequency().catch(() => 0),
    pingGateway(),
  ]);
  let connectStatus: 'normal' | 'dropped' | 'changed' = 'normal';
  if (!success) connectStatus = code === -1 ? 'dropped' : 'changed';
  // Without Wi-Fi, a ping may go through the mobile network.
  return {
    connectStatus,
    delay: success ? delay : -1,
    joined: success && bssid ? { bssid, signal, frequency, channel } : undefined,
  };
};
