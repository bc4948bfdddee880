import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { isBridgeWifi } from '#/services/device/bridges/bridgeRecords';
import { isRefusal } from '#/services/device/DeviceError';
import { kestroLoginDev } from '#/services/device/login';
import { ping } from '#/services/device/measurement';

/** The address of each device on its own Wi-Fi. */
const DEVICE_ADDRESS = '10.44.77.254';

/** Returns the kind of device that sends a Wi-Fi, by the start of its name. */
export const kindOfWifi = (ssid: string): 'network' | 'single' | 'bridge' | 'configured' => {
  if (ssid.startsWith('@Tolvar-m')) return 'network';
  if (ssid.startsWith('@Tolvar-s')) return 'single';
  return isBridgeWifi(ssid) ? 'bridge' : 'configured';
};

/** Whether one of our devices is behind the Wi-Fi. One that refuses the password counts, too. */
export const deviceAnswers = async (): Promise<boolean> => {
  const password = DEVICE_FACTORY_PASSWORD;
  try {
    await kestroLoginDev(Urls.kestro254, DEVICE_ADMIN_USER, password, 0, { stop: false }, true, false, 5000);
    return true;
  } catch (error) {
    return isRefusal(error);
  }
};

/** Like `deviceAnswers`, without a login, which would cost a device that is set up one of its tries. */
export const deviceEchoes = async (): Promise<boolean> => {
  const echo = await ping(DEVICE_ADDRESS, 1);
  return !!echo && echo.lossRate < 100;
};

/** Tries a login only if the ping fails. */
export const deviceIsNear = async (): Promise<boolean> => (await deviceEchoes()) || deviceAnswers();
