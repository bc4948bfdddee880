import { Canceled } from '#/core/changes/Canceled';
import { readCurrentSsid, switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import { mayUseWifi } from './mayUseWifi';

/**
 * Lets the user choose a Wi-Fi, and returns its name. If the application may not read it, tells the user and throws.
 */
export const pickWifi = async (): Promise<string> => {
  const ssid = await switchWifiAndReadSsid();
  if (ssid) return ssid;
  if (!(await mayUseWifi())) throw new Canceled();
  return readCurrentSsid();
};
