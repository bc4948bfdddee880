import { pingTestByIp } from '#/services/device/measurement';
import { readCurrentSsid } from '#/services/device/phoneWifi';

const NEW_DEVICE_ADDRESS = '10.44.77.254';

/** Starts to ping a new device if the phone is on a Wi-Fi. */
export const lookForDevice = async () => {
  const ssidName = await readCurrentSsid().catch(() => '');
  if (!ssidName) return { isNeedListenPing: false };
  try {
    pingTestByIp(NEW_DEVICE_ADDRESS, 6, 64, 1);
    return { isNeedListenPing: true, ssidName };
  } catch (error) {
    console.log('ping not started', error);
    return { isNeedListenPing: false };
  }
};
