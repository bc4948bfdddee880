/** A Wi-Fi around the phone; `level` in dBm. */
type ScannedWifi = { SSID: string; level: number; capabilities?: string };

/** `bars`: 0 to 4. */
export type NearbyWifi = { ssid: string; bars: number; isSingle: boolean };

const BAR_LEVELS_DBM = [-90, -80, -70, -65];

/** New devices have no password. */
const isOpen = ({ capabilities = '' }: ScannedWifi) => !/WPA|WEP|SAE|PSK|EAP/.test(capabilities);

/** Returns the Wi-Fis of new devices: groups first, then single devices, each by strength. */
export const newDevicesAmong = (scannedWifis: ScannedWifi[]): NearbyWifi[] => {
  const newWifis = new Map<string, NearbyWifi>();
  for (const wifi of [...scannedWifis].sort((a, b) => b.level - a.level)) {
    const kind = /@Tolvar-([ms])\w{4}$/.exec(wifi.SSID)?.[1];
    if (!kind || !isOpen(wifi) || newWifis.has(wifi.SSID)) continue;
    const bars = BAR_LEVELS_DBM.filter((level) => wifi.level >= level).length;
    newWifis.set(wifi.SSID, { ssid: wifi.SSID, bars, isSingle: kind === 's' });
  }
  const allWifis = [...newWifis.values()];
  return [...allWifis.filter(({ isSingle }) => !isSingle), ...allWifis.filter(({ isSingle }) => isSingle)];
};
