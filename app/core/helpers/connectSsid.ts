import { platformName } from '#/platform/phone';
import { wifi } from '#/platform/wifi';

type WifiState = { status: true; ssid: string } | { status: false; ssid?: undefined };

/** Returns the Wi-Fi that the phone is on. `status` is false if there is none or its name is unknown. */
export const getConnectSsid = async (): Promise<WifiState> => {
  const isOn = platformName !== 'android' || (await wifi.isWiFiEnabled());
  const ssid: unknown = isOn ? await wifi.getSSID() : undefined;
  const isKnown = typeof ssid === 'string' && !ssid.includes('unknown ssid') && (ssid || platformName === 'android');
  return isKnown ? { status: true, ssid } : { status: false };
};
