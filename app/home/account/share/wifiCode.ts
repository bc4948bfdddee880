import { isHidden, passwordOf } from '#/model/settings/ssidSigns';
import type { Ssid } from '#/services/device/wireless';

/** These signs part the fields of the code. */
const plain = (value: string) => value.replace(/[\\;,":]/g, '\\$&');

/** What phones' cameras take for a Wi-Fi to join. It holds the password: never log it. */
export const wifiCode = (ssid: Ssid): string => {
  const password = passwordOf(ssid);
  const fields = [
    `T:${password ? 'WPA' : 'nopass'}`,
    `S:${plain(ssid.ssidName)}`,
    ...(password ? [`P:${plain(password)}`] : []),
    ...(isHidden(ssid) ? ['H:true'] : []),
  ];
  return `WIFI:${fields.join(';')};;`;
};
