/*
 * Checks the ranking of matches on a few countries, then the search words of the real time zones
 * and the choice of zones near a given one.
 */
import { I18n, setLanguage } from '#/core/text/I18n';
import { findMatches } from './pick';
import { timeZones, zonePicks, zonesAround } from './timeZones';

/**
 * The note repeats the code, so codes can be found as text too. Only one row has other words.
 */
const countries = [
  ['AU', 'Australia'],
  ['IO', 'British Indian Ocean Territory'],
  ['IN', 'India'],
  ['ID', 'Indonesia'],
  ['TR', 'Türkiye'],
  ['GB', 'United Kingdom', 'UK'],
  ['US', 'United States'],
].map(([key = '', title = '', words]) => ({ key, title, note: key, words }));

// "us" is the code of US (rank 0) but only lies within "Australia" (rank 3). "India" begins one
// title (rank 1) and a later word of the other (rank 2).
test.each([
  ['us', 'US', 'AU'],
  [' India ', 'IN', 'IO'],
  ['turk', 'TR'],
  ['uk', 'GB'],
  ['(', undefined],
  [' ', undefined],
])('"%s" finds the likeliest country first', (typed, ...expected) => {
  const found = findMatches(countries, typed).map(({ key }) => key);
  // For `undefined` the slice still has length 1 while the expected list is empty, so nothing at
  // all may be found.
  expect(found.slice(0, expected.length)).toEqual(expected.filter(Boolean));
});

test('a time zone is found by its city, its country and its offset, in the language of the user', async () => {
  const first = (typed: string) => findMatches(zonePicks(), typed)[0]?.title;
  const words = ['stockholm', 'beijing', 'saigon', 'utc+8', 'GMT+5:30'];
  const found = ['UTC+1:00 Berlin', 'UTC+8:00 Shanghai', 'UTC+7:00 Ho Chi Minh', 'UTC+8:00', 'UTC+5:30 Colombo'];
  expect(words.map(first)).toEqual(found.map((title) => expect.stringContaining(title)));

  // The language is shared by all tests, so the earlier one is set again at the end.
  const before = I18n.locale;
  await setLanguage('zh');
  expect(['北京', '德国', 'tokyo'].map(first)).toEqual(['UTC+8:00 上海', 'UTC+1:00 柏林', 'UTC+9:00 东京']);
  await setLanguage(before);
});

test('for a user in Jakarta, the zones of Indonesia are the nearest', () => {
  const near = zonesAround(['Asia/Jakarta']);
  expect(near).toEqual(['Asia/Jakarta', 'Asia/Pontianak', 'Asia/Makassar', 'Asia/Jayapura']);
  expect(timeZones.length).toBeGreaterThan(300);
});
