import { commonDelay, withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { ping } from '#/services/device/measurement';
import { isWiFiEnabled, loadWifiList, reScanAndLoadWifiList, setWiFiEnable } from '#/services/device/phoneWifi';
import { deviceAnswers, kindOfWifi } from '../wizard/findDevice';
import { type NearbyWifi, newDevicesAmong } from './nearbyWifis';

/** The address of a new device on its own Wi-Fi. */
const NEW_DEVICE_ADDRESS = '10.44.77.253';

/** Returns whether one of our devices is behind the phone's Wi-Fi `ssid`. New devices must also answer a login. */
export const isDeviceBehind = async (ssid: string): Promise<boolean> => {
  const echo = await ping(NEW_DEVICE_ADDRESS, 2);
  if (!echo || echo.lossRate === 100) return false;
  return kindOfWifi(ssid) === 'configured' || deviceAnswers();
};

/** Why the phone can't scan. `question`: the index of the help question that explains it. */
export class ScanError extends Error {
  constructor(
    message: string,
    readonly question?: number,
  ) {
    super(message);
  }
}

const turnWifiOn = async () => {
  if (await isWiFiEnabled()) return;
  await setWiFiEnable(true);
  await commonDelay(10000);
  if (!(await isWiFiEnabled())) throw new ScanError(I18n.t('FindDev.wifiOff'), 6);
};

/** The Wi-Fis of new devices around the phone. */
export const scanNearby = async (): Promise<NearbyWifi[]> => {
  await turnWifiOn();
  await withTimeout(reScanAndLoadWifiList(), 3000).catch(() => undefined);
  const scannedWifis = JSON.parse(await withTimeout(loadWifiList(), 2000));
  if (!Array.isArray(scannedWifis) || !scannedWifis.length) throw new Error(I18n.t('FindDev.noWifiTip1'));
  return newDevicesAmong(scannedWifis);
};
