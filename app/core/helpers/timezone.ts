import dayjs, { type Dayjs } from 'dayjs';
import utc from 'dayjs/plugin/utc';

dayjs.extend(utc);

const MINUTE = 60000;
const clocks = new Map<string, Intl.DateTimeFormat>();

/** Names that not every phone knows, with other names of the same zone. */
const sameClock: Record<string, string> = { AET: 'Australia/Sydney', 'Asia/Kolkata': 'Asia/Calcutta' };

const clockOf = (zone: string) => {
  const known = clocks.get(zone);
  if (known) return known;
  const clock = new Intl.DateTimeFormat('en-US', {
    timeZone: zone,
    hour12: false,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });
  clocks.set(zone, clock);
  return clock;
};

/**
 * Returns a zone's offset from UTC at a moment, in minutes; without a zone, or for an unknown one, the phone's own. Networks
 * name their zone like "Europe/Paris" or "GMT+08:00". The date library's time-zone plugin doesn't work on phones: their engine
 * can't parse the dates that it relies on, and on some iPhones can't format a date in parts.
 */
export const zoneOffset = (time: number, zone?: string | null): number => {
  const fixed = /^(?:GMT|UTC)([+-])(\d{1,2})(?::?(\d{2}))?$/.exec(zone ?? '');
  if (fixed) return (fixed[1] === '-' ? -1 : 1) * (Number(fixed[2]) * 60 + Number(fixed[3] ?? 0));
  try {
    if (!zone) throw new Error('the phone itself');
    const text = clockOf(sameClock[zone] ?? zone).format(time);
    const [month = Number.NaN, day, year = Number.NaN, hour = 0, minute, second] = (text.match(/\d+/g) ?? []).map(
      Number,
    );
    const shown = Date.UTC(year, month - 1, day, hour % 24, minute, second);
    return Math.round((shown - time) / MINUTE);
  } catch {
    return -new Date(time).getTimezoneOffset();
  }
};

/**
 * Returns what clocks in the zone show at a moment, as a UTC date: use its fields and texts, not its timestamp. (The date
 * library's own offsets are wrong when the phone's clock changes.)
 */
export const inZone = (time: number, zone?: string | null): Dayjs => dayjs.utc(time + zoneOffset(time, zone) * MINUTE);

/**
 * Formats a moment (milliseconds, or a date text in the phone's zone) as "YYYY-MM-DD HH:mm" in the zone. The form "object"
 * splits it into date and time. If `time` is missing, returns zeros, or with a zone the present time.
 */
export function formatTimezoneTime(
  time?: number | string | null,
  zone?: string | null,
  form?: 'object',
): { date: string; time: string };
export function formatTimezoneTime(time: number | string | null | undefined, zone: string | null, form: string): string;
export function formatTimezoneTime(time?: number | string | null, zone?: string | null, form = 'object') {
  const moment = dayjs(time ?? undefined);
  const text =
    (time || zone) && moment.isValid() ? inZone(moment.valueOf(), zone).format('YYYY-MM-DD HH:mm') : '0000-00-00 00:00';
  if (form !== 'object') return text;
  const [day = '', clock = ''] = text.split(' ');
  return { date: day, time: clock };
}

/** Returns the moment when clocks in the zone show what the phone's clock shows at `time`. */
export const getUserExpectTimeModify = (time: number, zone?: string | null): number => {
  if (!time || !zone) return time;
  const shown = time + zoneOffset(time) * MINUTE;
  const guess = shown - zoneOffset(shown, zone) * MINUTE;
  return shown - zoneOffset(guess, zone) * MINUTE;
};

const offsetText = (minutes: number) => {
  const clock = dayjs.utc(Math.abs(minutes) * MINUTE).format('HH:mm');
  return `${minutes < 0 ? '-' : '+'}${clock}`;
};

/** Now in milliseconds, or with a zone as ISO 8601 text with that zone's offset. */
export const getSpecificTZDateTime = (zone?: string | null): number | string => {
  const now = Date.now();
  return zone ? `${inZone(now, zone).format('YYYY-MM-DDTHH:mm:ss')}${offsetText(zoneOffset(now, zone))}` : now;
};
