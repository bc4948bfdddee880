import { Constant } from '#/core/constants/Constant';

/** People of the international editions are known by their mail address, the others by their phone number. */
export const usesMail = (): boolean => Constant.APPTYPE === 'intl' || Constant.APPTYPE === 'homeIntl';

/** Mobile numbers of the domestic edition. */
export const isPhoneNumber = (text: string): boolean => /^1\d{10}$/.test(text);

/** A number as the rule wants it, from one that was pasted or filled in with gaps and country code. */
export const phoneDigits = (text: string): string => text.replace(/\D/g, '').replace(/^(?:00)?86(?=1\d{10}$)/, '');

/** What somebody signs in with: a phone number may be filled in with gaps and country code. */
export const accountName = (text: string): string => {
  const digits = phoneDigits(text);
  return isPhoneNumber(digits) && /^[\d\s()+-]+$/.test(text) ? digits : text.trim();
};

const SIGNS = '~!@#$%^&*()_+<>?:{},.\\\\/;[\\]\\-`"\'';
const allowed = new RegExp(`^[A-Za-z\\d${SIGNS}]{5,16}$`);
const ofOneKind = new RegExp(`^(?:[A-Za-z]+|\\d+|[${SIGNS}]+)$`);

/** The rule for an account's own password, which is not a device's. */
export const isAccountPassword = (text: string): boolean => allowed.test(text) && !ofOneKind.test(text);

const LABEL = '[a-z\\d](?:[a-z\\d-]{0,61}[a-z\\d])?';
const mailAddress = new RegExp(`^[a-z\\d.!#$%&'*+/=?^_\`{|}~-]+@${LABEL}(?:\\.${LABEL})*$`, 'i');

/** What browsers take for a mail address, a host without a dot included. */
export const isMailAddress = (text: string): boolean => mailAddress.test(text);
