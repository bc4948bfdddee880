import { parseQueryStrings } from '#/core/helpers/data';
import { cacuIpNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';

// The QR code on a device

type DeviceQr = { errMsg: string; data: { model: string | null; sn: string | null; mac: string | null } };

const afterColon = (text = '') => text.slice(text.indexOf(':') + 1);

const fieldsOf = (address: string): Record<string, string> => {
  try {
    return parseQueryStrings(decodeURIComponent(address));
  } catch {
    return {}; // a stray "%"
  }
};

/** Reads a scanned text without blanks. The model may still begin with `QK-`. */
export const checkDeviceQrCode = (text: string): DeviceQr => {
  const resultOf = (model = '', sn = '', mac = ''): DeviceQr => ({ errMsg: '', data: { model, sn, mac } });
  const [first, second, third] = text.split(';');
  if (/.;SN:.{13,15};MAC:.{12}/i.test(text)) return resultOf(first, afterColon(second), afterColon(third));
  if (/.;.{13,15};(?:.{4}\.*){3}$/.test(text)) return resultOf(first, second, third);
  const { deviceType, sn, mac, d, s, m } = fieldsOf(text);
  if (deviceType && sn) return resultOf(deviceType, sn, mac);
  if (d && s) return resultOf(d, s, m);
  return { errMsg: I18n.t('utils.qrCodeNotLegal'), data: { model: null, sn: null, mac: null } };
};

// Wi-Fi

/** 1 to 32 bytes; a Chinese character takes three. */
export const checkSsid = (text: string): boolean =>
  !/\p{Cc}/u.test(text) && text.trim() !== '' && new TextEncoder().encode(text).length <= 32;

/** 8 to 63 letters, digits, symbols or blanks, as WPA has it. */
export const checkWifiPassword = (text: string): boolean => /^[ -~]{8,63}$/.test(text);
export const checkHomeWifiPassword = checkWifiPassword;

// Numbers

export const isPureNumbers = (text: string): boolean => /^\d+$/.test(text);

export const isWholeNumber = (text: string, lowest: number, highest: number) =>
  /^(?:0|[1-9]\d*)$/.test(text) && Number(text) >= lowest && Number(text) <= highest;

/** A VLAN id from the lowest one allowed (1 or 2) to 4094. */
export const checkVlan = (text: string, lowest: number): boolean => isWholeNumber(text, lowest, 4094);

/** The VLAN of a WAN line, checked while it is being typed: it may still be empty. */
export const checkWanTagVlan = (text: string): boolean => text === '' || checkVlan(text, 1);

/** How many addresses a pool of this mask may hold. */
export const checkIpNum = (count: string, mask: string): boolean => isWholeNumber(count, 1, cacuIpNum(mask));

// Names

const NAME_LENGTH = 32;

export const checkSceneAliasName = (name: string): boolean => name.length <= NAME_LENGTH;

/** Returns what is wrong with a name that is sent to devices, or '' if nothing is. */
const faultOfName = (name: string): string =>
  /^[^\p{Cc}"\\<>]+$/u.test(name.trim()) && name.trim().length <= NAME_LENGTH
    ? ''
    : I18n.t('utils.nameRule', { max: NAME_LENGTH });

export const checkBlackName = faultOfName;
export const checkLoadBalanceName = faultOfName;
export const checkEditDeviceName = (name: string, oldName?: string): string =>
  name === oldName ? '' : faultOfName(name);

// Addresses of people and pages

export const checkEmail = (text: string): boolean =>
  text.length <= 254 && /^[^\s@<>()[\]\\,;:"]+@(?:[a-z\d-]+\.)+[a-z\d-]{2,}$/i.test(text);

// Settings

/**
 * Returns whether `b` has every field of `a` with an equal value, at any depth; 1 equals "1". The objects of a list may
 * stand in any order, but there must be as many.
 */
export const isObjectContained = (a: unknown, b: unknown): boolean => {
  if (Array.isArray(a)) {
    return (
      Array.isArray(b) &&
      a.length === b.length &&
      a.every((item, index) =>
        typeof item === 'object' && item !== null
          ? b.some((otherItem) => isObjectContained(item, otherItem))
          : isObjectContained(item, b[index]),
      )
    );
  }
  if (typeof a === 'object' && a !== null && typeof b === 'object' && b !== null) {
    return Object.entries(a).every(([name, part]) => name in b && isObjectContained(part, (b as never)[name]));
  }
  // biome-ignore lint/suspicious/noDoubleEquals: devices answer numbers as texts
  return a == b;
};
