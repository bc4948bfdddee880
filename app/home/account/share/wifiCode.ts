import type { Ssid } from '#/services/device/wireless';

/** These signs part the fields of the code. */
const plain = (value: string) => value.replace(/[\\;,":]/g, '\\$&');

/** What phones' cameras take for a Wi-Fi to join. It holds the password: never log it. */
export const wifiCode = ({ ssidName, password = '' }: Pick<Ssid, 'ssidName' | 'password'>): string =>
  `WIFI:T:${password ? 'WPA' : 'nopass'};S:${plain(ssidName)};${password ? `P:${plain(password)};` : ''};`;
