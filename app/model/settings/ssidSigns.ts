import type { Ssid } from '#/services/device/wireless';

// The flags of a Wi-Fi are texts; some devices write them without quotes.

const isYes = (sign: unknown) => `${sign}` === 'true';

/** A Wi-Fi without the flag is on. */
export const isSsidOff = ({ enable }: Partial<Ssid>): boolean => `${enable}` === 'false';
export const isHidden = ({ ishidden }: Partial<Ssid>): boolean => isYes(ishidden);
/** Whether clients that can use 5 GHz are led to it. */
export const isSteering = ({ bandSelectEnable }: Partial<Ssid>): boolean => isYes(bandSelectEnable);
export const isWifi6 = ({ axMode }: Partial<Ssid>): boolean => isYes(axMode);
/** Returns the password for joining the Wi-Fi. An open one may still hold its former password. */
export const passwordOf = ({ encryptionMode, password = '' }: Partial<Ssid>): string =>
  encryptionMode === 'open' ? '' : password;
/** Whether games get priority. */
export const isBoosted = ({ xpressEnable }: Partial<Ssid>): boolean => isYes(xpressEnable);
