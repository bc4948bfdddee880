import { Canceled } from '#/core/changes/Canceled';
import { readCurrentSsid, switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import { mayUseWifi } from './mayUseWifi';

/** Lets the user choose a Wi-Fi, and gives its name. A phone that may not tell it seems to be on none; then he learns why. */
export const pickWifi = async (): Promise<string> => {
  const ssid = await switchWifiAndReadSsid();
  if (ssid) return ssid;
  if (!(await mayUseWifi())) throw new Canceled();
  return readCurrentSsid();
};
