import { HOUR_MS, labelsOf, segmentsOf } from './timeline';

const at = (hour: number, type: string) => ({ type, updateTime: hour * HOUR_MS });
const end = 10 * HOUR_MS;

type Case = [
  name: string,
  historys: { type: string; updateTime: number }[] | undefined,
  bar: string,
  isOnNow?: boolean,
];
const cases: Case[] = [
  ['came in the middle', [at(4, 'ON')], '-4 +6'],
  ['went in the middle', [at(4, 'OFF')], '+4 -6'],
  ['was away for a while', [at(2, 'OFF'), at(5, 'ON')], '+2 -3 +5'],
  ['came before the range began', [at(-3, 'ON'), at(5, 'OFF')], '+5 -5'],
  ['was restarted at an unknown time', [{ type: 'ON', updateTime: Number.NaN }], '+10'],
  ['has no events, and is there', [], '+10', true],
  ['has no events, and is away', [], '-10', false],
  ['has no history', undefined, '-10', true],
  ['has no events, and can’t be asked', [], '', undefined],
];

test.each(cases)('the bar of a device that %s', (...[, historys, bar, isOnNow]: Case) => {
  const segments = segmentsOf(historys, 0, end, isOnNow);
  expect(segments.map(({ isOn, share }) => `${isOn ? '+' : '-'}${Math.round(share * 10)}`).join(' ')).toBe(bar);
});

test('the bar of a day is labelled with hours, that of a week with dates', () => {
  const now = new Date(2026, 2, 9, 14, 30).getTime();
  expect(labelsOf(now - 24 * HOUR_MS, now)).toEqual(['14:00', '17:00', '21:00', '00:00', '04:00', '07:00', '11:00']);
  expect(labelsOf(now - 168 * HOUR_MS, now)).toEqual(['3-02', '3-03', '3-04', '3-05', '3-06', '3-07', '3-08']);
});
