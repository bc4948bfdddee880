import { I18n } from '#/core/text/I18n';

/**
 * Formats a date by a pattern such as "yyyy-MM-dd hh:mm:ss". M, d, h (0 to 23), m, s and q (quarter) have two digits if
 * doubled; S stands for milliseconds.
 */
export const formatDateTime = (date: Date | number, pattern: string): string => {
  const moment = new Date(date);
  const fields: [RegExp, number][] = [
    [/M+/, moment.getMonth() + 1],
    [/d+/, moment.getDate()],
    [/h+/, moment.getHours()],
    [/m+/, moment.getMinutes()],
    [/s+/, moment.getSeconds()],
    [/q+/, Math.floor(moment.getMonth() / 3) + 1],
    [/S/, moment.getMilliseconds()],
  ];
  const year = String(moment.getFullYear()).padStart(4, '0');
  let text = pattern.replace(/y+/, (letters) => year.slice(-letters.length));
  for (const [field, value] of fields) {
    text = text.replace(field, (letters) => String(value).padStart(Math.min(letters.length, 2), '0'));
  }
  return text;
};

/**
 * Puts the day and month of a pattern such as "MM/dd hh:mm" in the order of the current language, for dates without a
 * year: "dd.MM hh:mm" in Russian. In English and Chinese the month comes first.
 */
export const dayPattern = (pattern: string): string => {
  const [language = ''] = I18n.locale.split('-');
  if (['en', 'zh'].includes(language)) return pattern;
  return pattern.replace(/(M+)[-/](d+)/i, `$2${['ru', 'tr'].includes(language) ? '.' : '/'}$1`);
};

/** Says since when a client has been online: the time and, unless it was today by the phone's clock, the day. */
export const sinceText = (startedAt: number): string => {
  const isToday = new Date(startedAt).toDateString() === new Date().toDateString();
  return formatDateTime(startedAt, isToday ? 'hh:mm' : dayPattern('MM/dd hh:mm'));
};

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Formats a duration, as in "1 d 2 h 5 min". */
export const durationText = (seconds: number): string => {
  const [day, hour] = [Math.floor(seconds / DAY), Math.floor((seconds % DAY) / HOUR)];
  const [min, sec] = [Math.floor((seconds % HOUR) / MINUTE), Math.floor(seconds % MINUTE)];
  const textFor = (unit: string) => I18n.t(`devDetail.linkTIme.${unit}`, { day, hour, min, sec });
  if (day) return textFor('days');
  if (hour) return textFor('hours');
  return textFor(min ? 'minutes' : 'seconds');
};
