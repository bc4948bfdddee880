import { getAllTimezones, getCountry, getTimezone, getTimezonesForCountry } from 'countries-and-timezones';
import { zoneOffset } from '#/core/helpers/timezone';

/** `key`: the zone's own name, such as "Asia/Shanghai"; `value`: how it is shown, offset first. */
export type TimeZone = { key: string; value: string; offset: number };

const UTC = 'Etc/UTC';

const offsetText = (minutes: number) => {
  const hours = Math.floor(Math.abs(minutes) / 60);
  return `UTC${minutes < 0 ? '-' : '+'}${hours}:${`${Math.abs(minutes) % 60}`.padStart(2, '0')}`;
};

const cityOf = (key: string) => (key === UTC ? 'UTC' : (key.split('/').at(-1) ?? key).replaceAll('_', ' '));

/** All zones in which people live, from west to east. */
export const timeZones: TimeZone[] = Object.values(getAllTimezones())
  .filter(({ name, countries }) => countries.length > 0 || name === UTC)
  .map(({ name, utcOffset }) => ({ key: name, offset: utcOffset, value: `${offsetText(utcOffset)} ${cityOf(name)}` }))
  .sort((a, b) => a.offset - b.offset || (a.value < b.value ? -1 : 1));

const entryOf = (key: string) => timeZones.find((zone) => zone.key === key);

/** The countries of a zone, by which people look for it. */
export const countriesOf = (key: string): string =>
  (getTimezone(key)?.countries ?? []).map((code) => getCountry(code)?.name).join(', ');

/** The phone's own zone; if nobody knows that name, one with the phone's present offset. */
export const phoneZone = (name: string, now = Date.now()): TimeZone => {
  const known = getTimezone(name);
  const offset = zoneOffset(now, name);
  return (entryOf(known?.aliasOf ?? name) ??
    timeZones.find((zone) => zone.offset === offset && zone.key !== UTC) ??
    entryOf(UTC)) as TimeZone;
};

/** The country's zone: where it has several, the phone's if that is one of them, else one that is the country's own. */
export const zoneOfCountry = (code: string, own: string): TimeZone | undefined => {
  const here = getTimezone(own)?.aliasOf ?? own;
  const names = (getTimezonesForCountry(code) ?? []).filter(({ name }) => entryOf(name));
  const zone = names.find(({ name }) => name === here) ?? names.find(({ countries }) => countries[0] === code);
  return entryOf((zone ?? names[0])?.name ?? '');
};
