import { phoneTimeZone, timeZones, zoneOfCountry } from './timeZones';

const SUMMER = Date.UTC(2026, 6, 1);

test.each([
  ['Australia/Brisbane', 'Australia/Brisbane'],
  ['Asia/Calcutta', 'Asia/Kolkata'],
  ['UTC', 'Etc/UTC'],
  // In summer Paris shows the time of Cairo.
  ['Europe/Paris', 'Europe/Paris'],
  // A name that the list lacks: another place with the same clock.
  ['Etc/GMT-10', 'UTC+10:'],
])('a phone in %s', (name, expected) => {
  const { key, value } = phoneTimeZone(name, SUMMER);
  expect(`${key} ${value}`).toContain(expected);
});

test('of a country with several zones, the one of the phone is preferred', () => {
  expect(zoneOfCountry('US', 'America/New_York')?.key).toBe('America/New_York');
  expect(zoneOfCountry('ID', 'Europe/Paris')?.value).toBe('UTC+7:00 Jakarta');
  expect(zoneOfCountry('VN', 'Europe/Paris')?.value).toBe('UTC+7:00 Ho Chi Minh');
  expect(zoneOfCountry('XX', 'Europe/Paris')).toBeUndefined();
  expect(timeZones.find(({ key }) => key === 'Asia/Kolkata')?.value).toBe('UTC+5:30 Kolkata');
});
