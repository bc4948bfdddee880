import dayjs, { type Dayjs } from 'dayjs';
import utc from 'dayjs/plugin/utc';

dayjs.extend(utc);

const MINUTE_MS = 60000;

/** Names that not every phone knows, with other names of the same zone. */
const otherNames: Record<string, string> = { AET: 'Australia/Sydney', 'Asia/Kolkata': 'Asia/Calcutta' };

/** The formatters that have been used: making one takes long. */
const formatters = new Map<string, Intl.DateTimeFormat>();

/**
 * Returns a formatter that writes a point in time as clocks in the time zone show it. Creates one for each zone only
 * once.
 */
const formatterFor = (zone: string) => {
  const existingFormatter = formatters.get(zone);
  if (existingFormatter) return existingFormatter;
  const formatter = new Intl.DateTimeFormat('en-US', {
    timeZone: zone,
    hour12: false,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });
  formatters.set(zone, formatter);
  return formatter;
};

/** Returns the offset in minutes of a zone that is named by it, such as "GMT+08:00", or else undefined. */
const offsetInName = (zone: string) => {
  const [, sign, hours, minutes = 0] = /^(?:GMT|UTC)([+-])(\d{1,2})(?::?(\d{2}))?$/.exec(zone) ?? [];
  if (!sign) return undefined;
  return (sign === '-' ? -1 : 1) * (Number(hours) * 60 + Number(minutes));
};

/** Returns the same for a zone such as "Europe/Paris". Throws if the phone doesn't know it. */
const offsetByClock = (time: number, zone: string) => {
  const text = formatterFor(otherNames[zone] ?? zone).format(time);
  const numbers = (text.match(/\d+/g) ?? []).map(Number);
  const [month = Number.NaN, day, year = Number.NaN, hour = 0, minute, second] = numbers;
  const clockTime = Date.UTC(year, month - 1, day, hour % 24, minute, second);
  return Math.round((clockTime - time) / MINUTE_MS);
};

/**
 * Returns a zone's offset from UTC at a moment, in minutes; without a zone, or for an unknown one, the phone's own.
 * Networks name their zone like "Europe/Paris" or "GMT+08:00". The date library's time-zone plugin doesn't work on
 * phones: their engine can't parse the dates that it relies on, and on some iPhones can't format a date in parts.
 */
export const zoneOffset = (time: number, zone?: string | null): number => {
  const phoneOffset = -new Date(time).getTimezoneOffset();
  if (!zone) return phoneOffset;
  try {
    return offsetInName(zone) ?? offsetByClock(time, zone);
  } catch {
    return phoneOffset;
  }
};

/**
 * Returns what clocks in the zone show at a moment, as a UTC date: use its fields and texts, not its timestamp. (The
 * date library's own offsets are wrong when the phone's clock changes.)
 */
export const inZone = (time: number, zone?: string | null): Dayjs =>
  dayjs.utc(time + zoneOffset(time, zone) * MINUTE_MS);

/**
 * Formats a moment (milliseconds, or a date text in the phone's zone) as "YYYY-MM-DD HH:mm" in the zone. The form
 * "object" splits it into date and time. If `time` is missing, returns zeros, or with a zone the present time.
 */
export function formatTimezoneTime(
  time?: number | string | null,
  zone?: string | null,
  form?: 'object',
): { date: string; time: string };
export function formatTimezoneTime(time: number | string | null | undefined, zone: string | null, form: string): string;
export function formatTimezoneTime(time?: number | string | null, zone?: string | null, form = 'object') {
  const moment = dayjs(time ?? undefined);
  const hasTime = !!(time || zone) && moment.isValid();
  const text = hasTime ? inZone(moment.valueOf(), zone).format('YYYY-MM-DD HH:mm') : '0000-00-00 00:00';
  if (form !== 'object') return text;
  const [day = '', clock = ''] = text.split(' ');
  return { date: day, time: clock };
}

/** Returns the moment when clocks in the zone show what the phone's clock shows at `time`. */
export const getUserExpectTimeModify = (time: number, zone?: string | null): number => {
  if (!time || !zone) return time;
  const clockTime = time + zoneOffset(time) * MINUTE_MS;
  // The offset depends on the moment that is looked for, so a first guess is needed.
  const guess = clockTime - zoneOffset(clockTime, zone) * MINUTE_MS;
  return clockTime - zoneOffset(guess, zone) * MINUTE_MS;
};

const offsetText = (minutes: number) => {
  const clock = dayjs.utc(Math.abs(minutes) * MINUTE_MS).format('HH:mm');
  return `${minutes < 0 ? '-' : '+'}${clock}`;
};

/** Now in milliseconds, or with a zone as ISO 8601 text with that zone's offset. */
export const getSpecificTZDateTime = (zone?: string | null): number | string => {
  const now = Date.now();
  return zone ? `${inZone(now, zone).format('YYYY-MM-DDTHH:mm:ss')}${offsetText(zoneOffset(now, zone))}` : now;
};
