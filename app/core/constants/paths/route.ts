export type RouteValue = string | number | boolean | null | undefined | readonly (string | number)[];

/**
 * A value as it may stand in a path or a query: letters, digits, commas, colons and "@" stay readable, whatever could
 * end the value or begin another one is encoded. An absent value is empty, a list is joined by commas.
 */
export const encodeValue = (value: RouteValue): string =>
  encodeURIComponent(String(value ?? ''))
    .replace(/%2C/g, ',')
    .replace(/%3A/g, ':')
    .replace(/%40/g, '@')
    .replace(/['()*!]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

/** As a step of a path, "." and ".." would lead to another address, also when they are encoded once. */
const encodeStep = (value: RouteValue) =>
  encodeValue(value).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));

/** Tags the text of an address, so that each value in it is encoded: route`/device/${sn}?page=${page}`. */
export const route = (texts: TemplateStringsArray, ...values: RouteValue[]): string =>
  String.raw({ raw: texts }, ...values.map((value, i) => (texts[i]?.endsWith('/') ? encodeStep : encodeValue)(value)));

/** A part of an address that is only there when its value is: given('&status=', status). */
export const given = (name: string, value: RouteValue): string =>
  value === undefined || value === null || value === '' ? '' : name + encodeValue(value);
