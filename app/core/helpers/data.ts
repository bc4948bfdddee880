import { numberText, withUnit } from '#/core/text/I18n';

/** Returns a field as text; empty if it is missing. */
export const textOf = (value: unknown): string => (value === undefined || value === null ? '' : String(value));

const isObject = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** Deep equality of two records. A field that is undefined counts as absent, as it does once stored or sent. */
export const CompareTwoObj = (a: unknown, b: unknown): boolean => {
  if (!isObject(a) || !isObject(b)) return Object.is(a, b);
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  if (Array.isArray(a) && Array.isArray(b) && a.length !== b.length) return false;
  return Object.keys({ ...a, ...b }).every((key) => CompareTwoObj(a[key], b[key]));
};

/** Returns random digits of the radix, in lower case. For unique ids use `getUUID`. */
export const createUuid = (length: number, radix: number): string =>
  Array.from({ length }, () => Math.floor(Math.random() * radix).toString(radix)).join('');

/** A random whole number from `low` to `high`, both included. */
export const randomNum = (low: number, high: number): number => low + Math.floor(Math.random() * (high - low + 1));

/** Splits a byte count into a number below 1024 and its magnitude: 1536 gives 1.5 and "K". */
const shortened = (bytes: number) => {
  let value = Number(bytes) || 0;
  let magnitude = 0;
  const rounded = () => Math.round(value * 10) / 10;
  while (rounded() >= 1024 && magnitude < 5) {
    value /= 1024;
    magnitude++;
  }
  return { value: rounded(), prefix: ['', 'K', 'M', 'G', 'T', 'P'][magnitude] };
};

/** A byte count as a short number with its magnitude: 1536 gives "1.5K". */
export const formatUnit = (bytes: number): string => {
  const { value, prefix } = shortened(bytes);
  return `${numberText(value)}${prefix}`;
};

/** A byte count as people read it: 1536 gives "1.5 KB". */
export const bytesText = (bytes: number): string => {
  const { value, prefix } = shortened(bytes);
  return withUnit(value, `${prefix}B`);
};

/** Returns the fields of a decoded address or query (`getUrlAllParams` decodes by itself). Values may contain "=". */
export const parseQueryStrings = (text: string): Record<string, string> => {
  const fields = text.slice(text.indexOf('?') + 1).split('&');
  return Object.fromEntries(
    fields
      .filter((field) => field.includes('='))
      .map((field) => [field.slice(0, field.indexOf('=')), field.slice(field.indexOf('=') + 1)]),
  );
};

/** Compares versions such as "1.10.0". Negative if `a` is lower, 0 if both are equal, positive if `a` is higher. */
export const compareVersion = (a: string, b: string): number => {
  const [left, right] = [a, b].map((version) => version.split('.').map((field) => Number.parseInt(field, 10) || 0));
  for (let i = 0; i < Math.max(left?.length ?? 0, right?.length ?? 0); i++) {
    const difference = (left?.[i] ?? 0) - (right?.[i] ?? 0);
    if (difference) return difference;
  }
  return 0;
};
