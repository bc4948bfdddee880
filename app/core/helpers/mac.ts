import { Constant } from '#/core/constants/Constant';

/** The hexadecimal digits of a MAC or of its beginning, in whatever notation; undefined when it is none. */
const digitsOf = (mac: string | null | undefined): string | undefined => {
  const digits = (mac ?? '').replace(/[.:\s-]/g, '');
  return /^(?:[\da-f]{2}){1,6}$/i.test(digits) ? digits : undefined;
};

/** xx:xx:xx:xx:xx:xx; a text that is no MAC comes back as it is. */
export const formatMac = (mac: string): string => digitsOf(mac)?.match(/../g)?.join(':') ?? mac ?? '';

/** As it is shown, and printed on devices. */
export const macText = (mac: string): string => formatMac(mac).toUpperCase();

/** The same for one device, whatever the notation of its MAC. */
export const macKey = (mac: string): string => formatMac(mac).toLowerCase();

export const sameMac = (a: string, b: string): boolean => macKey(a) === macKey(b);

/** The cloud's notation, xxxx.xxxx.xxxx; a text that is no MAC comes back as it is. */
export const formatDevMac = (mac: string): string =>
  digitsOf(mac)
    ?.match(/.{1,4}/g)
    ?.join('.') ??
  mac ??
  '';

/** A MAC, or what somebody typed of it, as it is searched: without separators. */
export const bareMac = (text: string): string => text.toLowerCase().replace(/[.:\s-]/g, '');

/** Whether the maker's own devices have this prefix. */
export const checkTolvarPorductByOui = (mac: string): boolean =>
  Constant.TOLVAROUI.includes(formatMac(mac).slice(0, 8).toUpperCase());

/** A random address for one device, marked as locally given. */
export const createRandomMac = (): string =>
  Array.from({ length: 6 }, (_, i) => {
    const byte = Math.floor(Math.random() * 256);
    return (i === 0 ? (byte & 0xfc) | 2 : byte).toString(16).padStart(2, '0');
  }).join(':');
