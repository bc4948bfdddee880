import { Constant } from '#/core/constants/Constant';

/** International editions identify users by mail address, the others by phone number. */
export const usesMail = (): boolean => Constant.APPTYPE === 'intl' || Constant.APPTYPE === 'homeIntl';

/** Mobile numbers of the domestic edition. */
export const isPhoneNumber = (text: string): boolean => /^1\d{10}$/.test(text);

/** Returns the plain digits of a number that was pasted or filled in with gaps and country code. */
export const phoneDigits = (text: string): string => text.replace(/\D/g, '').replace(/^(?:00)?86(?=1\d{10}$)/, '');

/** Returns the account's name. Phone numbers may have gaps and a country code. */
export const accountName = (text: string): string => {
  const digits = phoneDigits(text);
  return isPhoneNumber(digits) && /^[\d\s()+-]+$/.test(text) ? digits : text.trim();
};

const SIGNS = '~!@#$%^&*()_+<>?:{},.\\\\/;[\\]\\-`"\'';
const allowed = new RegExp(`^[A-Za-z\\d${SIGNS}]{5,16}$`);
const ofOneKind = new RegExp(`^(?:[A-Za-z]+|\\d+|[${SIGNS}]+)$`);

/** The rule for account passwords. Devices have another one. */
export const isAccountPassword = (text: string): boolean => allowed.test(text) && !ofOneKind.test(text);

const LABEL = '[a-z\\d](?:[a-z\\d-]{0,61}[a-z\\d])?';
const mailAddress = new RegExp(`^[a-z\\d.!#$%&'*+/=?^_\`{|}~-]+@${LABEL}(?:\\.${LABEL})*$`, 'i');

/** The same rule as in browsers, which also allow a host without a dot. */
export const isMailAddress = (text: string): boolean => mailAddress.test(text);
