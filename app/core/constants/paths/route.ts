export type Value = string | number | boolean | null | undefined | readonly (string | number)[];

/**
 * Encodes a value for a path or a query. Letters, digits, commas, colons and "@" stay readable; signs that could end
 * the value or begin another one are encoded. An absent value is empty, a list is joined by commas.
 */
export const encodeValue = (value: Value): string =>
  encodeURIComponent(String(value ?? ''))
    .replace(/%2C/g, ',')
    .replace(/%3A/g, ':')
    .replace(/%40/g, '@')
    .replace(/['()*!]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

/** Encodes "." and ".." twice: as a step of a path they lead elsewhere, even if they are encoded once. */
const encodeStep = (value: Value) => encodeValue(value).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));

/** A template tag that encodes each value in an address: route`/device/${sn}?page=${page}`. */
export const route = (texts: TemplateStringsArray, ...values: Value[]): string =>
  String.raw({ raw: texts }, ...values.map((value, i) => (texts[i]?.endsWith('/') ? encodeStep : encodeValue)(value)));

/** Returns a part of an address, or nothing if its value is missing: given('&status=', status). */
export const fieldIfGiven = (name: string, value: Value): string =>
  value === undefined || value === null || value === '' ? '' : name + encodeValue(value);

/**
 * Returns a function that makes an address for the signed-in user, with further fields: ofUser('/team/delete',
 * 'teamId'). Callers may append more with "&".
 */
export const userRoute =
  <Fields extends string[]>(path: string, ...fields: Fields) =>
  (userFlag: Value, key: Value, ...values: { [At in keyof Fields]: Value }): string =>
    path +
    route`?userFlag=${userFlag}&accessKey=${key}` +
    fields.map((field, index) => `&${field}=${encodeValue(values[index])}`).join('');
