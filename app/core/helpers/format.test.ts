import { I18n, numberText, setLanguage, withUnit } from '#/core/text/I18n';
import { dayPattern, formatDateTime } from './format';
import { formatMillisecond } from './spare';

const date = new Date(2024, 2, 5, 9, 7, 3, 45);

test.each([
  ['yyyy-MM-dd hh:mm:ss', '2024-03-05 09:07:03'],
  ['yyyyMMdd_hhmmss', '20240305_090703'],
  ['M/d', '3/5'],
  ['yy', '24'],
  ['q S', '1 45'],
  ['MM MM', '03 MM'],
])('%s', (pattern, text) => {
  expect(formatDateTime(date, pattern)).toBe(text);
});

test('durations', () => {
  expect(formatMillisecond(59999)).toBe(I18n.t('utils.lessOneMin'));
  expect(formatMillisecond(61000)).toBe('0h 1min 1s');
  expect(formatMillisecond(7322, 'second')).toBe('2h 2min 2s');
});

test.each([
  ['en', '03/05 09:07', '31,108.5', '12.50', '50\u00a0%'],
  ['zh-Hans-CN', '03/05 09:07', '31,108.5', '12.50', '50%'],
  ['ru', '05.03 09:07', '31\u00a0108,5', '12,50', '50\u00a0%'],
  ['tr', '05.03 09:07', '31.108,5', '12,50', '%50'],
  ['es', '05/03 09:07', '31.108,5', '12,50', '50\u00a0%'],
  ['my', '05/03 09:07', '31,108.5', '12.50', '50%'],
])('days and figures in the language %s', async (language, day, large, exact, share) => {
  await setLanguage(language);
  expect(formatDateTime(date, dayPattern('MM/dd hh:mm'))).toBe(day);
  expect([numberText('31,108.5'), numberText(12.5, 2), withUnit(50, '%')]).toEqual([large, exact, share]);
  await setLanguage('en');
});
