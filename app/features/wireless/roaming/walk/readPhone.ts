import { commonDelay } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifi } from '#/platform/wifi';
import { ping } from '#/services/device/measurement';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { ROAM_PING_CAP_MS } from './series';

const NO_SIGNAL = -127;
const NO_BSSID = '00:00:00:00:00:00';

/** Milliseconds; -1: lost. */
const pingGateway = async () => {
  const address = await wifi.getGateWay().catch(() => '');
  return (await Promise.race([ping(address, 1), commonDelay(ROAM_PING_CAP_MS)]))?.delay ?? -1;
};

/** How the phone is connected now. `connectStatus` "dropped": on no Wi-Fi; "changed": on one of another network. */
export const readPhone = async ({ ssidList, mainSsid }: NetworkRecord) => {
  const [{ code, success }, bssid, signal, frequency, channel, delay] = await Promise.all([
    checkWifiConnect(ssidList, mainSsid),
    wifi.getBSSID().catch(() => NO_BSSID),
    wifi.getCurrentSignalStrength().catch(() => NO_SIGNAL),
    wifi.getFrequency().catch(() => 0),
    wifi.getChannel().catch(() => 0),
    pingGateway(),
  ]);
  const connectStatus: 'normal' | 'dropped' | 'changed' = success ? 'normal' : code === -1 ? 'dropped' : 'changed';
  const isHeard = success && signal !== NO_SIGNAL && !!bssid && bssid !== NO_BSSID;
  // Without Wi-Fi the phone may reach others over its own network.
  return {
    connectStatus,
    delay: success ? delay : -1,
    joined: isHeard ? { bssid, signal, frequency, channel } : undefined,
  };
};
