export type Value = string | number | boolean | null | undefined | readonly (string | number)[];

/**
 * A value as it may stand in a path or a query: letters, digits, commas, colons and "@" stay readable, whatever could
 * end the value or begin another one is encoded. An absent value is empty, a list is joined by commas.
 */
export const encodeValue = (value: Value): string =>
  encodeURIComponent(String(value ?? ''))
    .replace(/%2C/g, ',')
    .replace(/%3A/g, ':')
    .replace(/%40/g, '@')
    .replace(/['()*!]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

/** As a step of a path, "." and ".." would lead to another address, also when they are encoded once. */
const encodeStep = (value: Value) => encodeValue(value).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));

/** Tags the text of an address, so that each value in it is encoded: route`/device/${sn}?page=${page}`. */
export const route = (texts: TemplateStringsArray, ...values: Value[]): string =>
  String.raw({ raw: texts }, ...values.map((value, i) => (texts[i]?.endsWith('/') ? encodeStep : encodeValue)(value)));

/** A part of an address that is only there when its value is: given('&status=', status). */
export const given = (name: string, value: Value): string =>
  value === undefined || value === null || value === '' ? '' : name + encodeValue(value);

/**
 * The address for a user who is logged in, with the fields that the call adds: ofUser('/team/delete', 'teamId'). A
 * caller may go on with "&".
 */
export const ofUser =
  <Fields extends string[]>(path: string, ...fields: Fields) =>
  (userFlag: Value, key: Value, ...values: { [At in keyof Fields]: Value }): string =>
    path +
    route`?userFlag=${userFlag}&accessKey=${key}` +
    fields.map((field, at) => `&${field}=${encodeValue(values[at])}`).join('');
