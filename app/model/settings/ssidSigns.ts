import type { Ssid } from '#/services/device/wireless';

// What a Wi-Fi says of itself in texts. Some devices say it without.

const isYes = (sign: unknown) => `${sign}` === 'true';

/** Unless it says that it is switched off. */
export const isSsidOff = ({ enable }: Partial<Ssid>): boolean => `${enable}` === 'false';
export const isHidden = ({ ishidden }: Partial<Ssid>): boolean => isYes(ishidden);
/** Devices that can are led to 5 GHz. */
export const isSteering = ({ bandSelectEnable }: Partial<Ssid>): boolean => isYes(bandSelectEnable);
export const isWifi6 = ({ axMode }: Partial<Ssid>): boolean => isYes(axMode);
/** What one joins it with. One that is open may still hold the password of before. */
export const passwordOf = ({ encryptionMode, password = '' }: Partial<Ssid>): string =>
  encryptionMode === 'open' ? '' : password;
/** Games go first there. */
export const isBoosted = ({ xpressEnable }: Partial<Ssid>): boolean => isYes(xpressEnable);
