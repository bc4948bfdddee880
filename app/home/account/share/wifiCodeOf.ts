import { isHidden, passwordOf } from '#/model/settings/ssidSigns';
import type { Ssid } from '#/services/device/wireless';

/** Escapes the characters that separate fields. */
const escapeField = (value: string) => value.replace(/[\\;,":]/g, '\\$&');

/** Returns the text of a QR code with which phones join the Wi-Fi. It contains the password: never log it. */
export const wifiCodeOf = (ssid: Ssid): string => {
  const password = passwordOf(ssid);
  const fields = [
    `T:${password ? 'WPA' : 'nopass'}`,
    `S:${escapeField(ssid.ssidName)}`,
    ...(password ? [`P:${escapeField(password)}`] : []),
    ...(isHidden(ssid) ? ['H:true'] : []),
  ];
  return `WIFI:${fields.join(';')};;`;
};
