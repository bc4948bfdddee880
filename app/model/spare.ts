// Nobody uses these today.

const USER = "[\\da-z_!~*'().&=+$%-]+";
const OCTET = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
const DOMAIN = "(?:[\\da-z_!~*'()-]+\\.)*[\\da-z](?:[\\da-z-]{0,61}[\\da-z])?\\.[a-z]{2,6}";
const PORT = '(?:\\d|[1-9]\\d{1,3}|[1-5]\\d{4}|6[0-4]\\d{3}|65[0-4]\\d\\d|655[0-2]\\d|6553[0-5])';
const SEGMENT = "/[\\da-zA-Z@_!~*'().;?:&=+$,%#-]+";
const guardUrl = new RegExp(
  `^(?:(?:${USER}:)?${USER}@)?(?:${OCTET}(?:\\.${OCTET}){3}|${DOMAIN})(?::${PORT})?(?:/|(?:${SEGMENT})+/?)?$`,
);

/** A web address without its scheme. */
export const checkGuardUrl = (text: string): boolean => guardUrl.test(text);
