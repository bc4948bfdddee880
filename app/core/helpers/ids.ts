/** Four random hexadecimal digits. */
export const randomString = (): string =>
  Math.floor(Math.random() * 0x10000)
    .toString(16)
    .padStart(4, '0');

/** For phone ids, request ids and local records: the time in milliseconds, a hyphen and eight random digits. */
export const getUUID = (): string => `${Date.now()}-${randomString()}${randomString()}`;
