/** A Wi-Fi around the phone; `level` in dBm. */
type Heard = { SSID: string; level: number; capabilities?: string };

/** `bars`: 0 to 4. */
export type NearbyWifi = { ssid: string; bars: number; isSingle: boolean };

const BAR_LEVELS_DBM = [-90, -80, -70, -65];

/** New devices have no password. */
const isOpen = ({ capabilities = '' }: Heard) => !/WPA|WEP|SAE|PSK|EAP/.test(capabilities);

/** Returns the Wi-Fis of new devices: groups first, then single devices, each by strength. */
export const newDevicesAmong = (heard: Heard[]): NearbyWifi[] => {
  const found = new Map<string, NearbyWifi>();
  for (const one of [...heard].sort((a, b) => b.level - a.level)) {
    const kind = /@Tolvar-([ms])\w{4}$/.exec(one.SSID)?.[1];
    if (!kind || !isOpen(one) || found.has(one.SSID)) continue;
    const bars = BAR_LEVELS_DBM.filter((level) => one.level >= level).length;
    found.set(one.SSID, { ssid: one.SSID, bars, isSingle: kind === 's' });
  }
  const all = [...found.values()];
  return [...all.filter(({ isSingle }) => !isSingle), ...all.filter(({ isSingle }) => isSingle)];
};
