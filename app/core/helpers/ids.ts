/** Four random hexadecimal digits. */
export const randomString = (): string =>
  Math.floor(Math.random() * 0x10000)
    .toString(16)
    .padStart(4, '0');

/** For phone ids, request ids and local records: the time in milliseconds, a hyphen and eight random digits. */
export const getUUID = (): string => `${Date.now()}-${randomString()}${randomString()}`;

const DIGITS_AND_CAPITALS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ';
const ALL_CHARACTERS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** Random digits and capitals; small letters too when `capitalsOnly` is given and false. For names, not for secrets. */
export const createRandomStr = (length: number, capitalsOnly: unknown = true): string => {
  const set = capitalsOnly ? DIGITS_AND_CAPITALS : ALL_CHARACTERS;
  return Array.from({ length }, () => set[Math.round(Math.random() * (set.length - 1))]).join('');
};
