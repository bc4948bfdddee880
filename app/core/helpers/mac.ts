import { Constant } from '#/core/constants/Constant';

/** Returns the hexadecimal digits of a MAC address, or of its beginning, in any notation. Undefined for other texts. */
const digitsOf = (mac: string | null | undefined): string | undefined => {
  const digits = (mac ?? '').replace(/[.:\s-]/g, '');
  return /^(?:[\da-f]{2}){1,6}$/i.test(digits) ? digits : undefined;
};

/** Formats a MAC address as xx:xx:xx:xx:xx:xx. Other texts stay as they are. */
export const formatMac = (mac: string): string => digitsOf(mac)?.match(/../g)?.join(':') ?? mac ?? '';

/** Formats a MAC address as on screen and on labels. */
export const macText = (mac: string): string => formatMac(mac).toUpperCase();

/** Returns the same key for all notations of a MAC address. */
export const macKey = (mac: string): string => formatMac(mac).toLowerCase();

export const sameMac = (a: string, b: string): boolean => macKey(a) === macKey(b);

/** Formats a MAC address as the cloud does, xxxx.xxxx.xxxx. Other texts stay as they are. */
export const formatDevMac = (mac: string): string =>
  digitsOf(mac)
    ?.match(/.{1,4}/g)
    ?.join('.') ??
  mac ??
  '';

/** Removes the separators from a MAC address or a part of it, for searching. */
export const bareMac = (text: string): string => text.toLowerCase().replace(/[.:\s-]/g, '');

/** Returns whether the address has a prefix of the maker's own devices. */
export const checkTolvarPorductByOui = (mac: string): boolean =>
  Constant.TOLVAROUI.includes(formatMac(mac).slice(0, 8).toUpperCase());

/** Returns a random address, marked as locally administered. */
export const createRandomMac = (): string =>
  Array.from({ length: 6 }, (_, i) => {
    const byte = Math.floor(Math.random() * 256);
    return (i === 0 ? (byte & 0xfc) | 2 : byte).toString(16).padStart(2, '0');
  }).join(':');
