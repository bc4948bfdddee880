import {
  getAllTimezones,
  getCountriesForTimezone,
  getCountryForTimezone,
  getTimezone,
  getTimezonesForCountry,
} from 'countries-and-timezones';
import { zoneOffset } from '#/core/helpers/timezone';
import { listed } from '#/core/text/phrases';
import { placeName } from '#/core/text/placeName';
import type { Pick } from './pick';

/** `key`: the zone's own name, such as "Asia/Shanghai"; `value`: how it is shown, as in "UTC+8:00 Shanghai". */
export type TimeZone = { key: string; offset: number; readonly city: string; readonly value: string };

const UTC = 'Etc/UTC';

const offsetText = (minutes: number) => {
  const hours = Math.floor(Math.abs(minutes) / 60);
  return `${minutes < 0 ? '-' : '+'}${hours}:${`${Math.abs(minutes) % 60}`.padStart(2, '0')}`;
};

const cityOf = (key: string) =>
  placeName(key, key === UTC ? 'UTC' : (key.split('/').at(-1) ?? key).replaceAll('_', ' '));

/** All inhabited zones, from west to east. */
export const timeZones: TimeZone[] = Object.values(getAllTimezones())
  .filter(({ name, countries }) => countries.length > 0 || name === UTC)
  .map(({ name, utcOffset }) => ({
    key: name,
    offset: utcOffset,
    // The language can change while the application runs.
    get city() {
      return cityOf(name);
    },
    get value() {
      return `UTC${offsetText(utcOffset)} ${cityOf(name)}`;
    },
  }))
  .sort((a, b) => a.offset - b.offset || (a.key < b.key ? -1 : 1));

const entryOf = (key: string) => timeZones.find((zone) => zone.key === key);

/** Returns the phone's zone or, if its name is unknown, one with the same offset. */
export const phoneTimeZone = (name: string, now = Date.now()): TimeZone => {
  const zoneInfo = getTimezone(name);
  const offset = zoneOffset(now, name);
  return (entryOf(zoneInfo?.aliasOf ?? name) ??
    timeZones.find((zone) => zone.offset === offset && zone.key !== UTC) ??
    entryOf(UTC)) as TimeZone;
};

/** Returns the country of a zone. */
export const countryOfZone = (name: string): string | undefined => getCountryForTimezone(name)?.id;

/** Returns a country's zone. If it has several, prefers the phone's, then one whose main country it is. */
export const zoneOfCountry = (code: string, phoneZone: string): TimeZone | undefined => {
  const canonicalZone = getTimezone(phoneZone)?.aliasOf ?? phoneZone;
  const names = (getTimezonesForCountry(code) ?? []).filter(({ name }) => entryOf(name));
  const zone = names.find(({ name }) => name === canonicalZone) ?? names.find(({ countries }) => countries[0] === code);
  return entryOf((zone ?? names[0])?.name ?? '');
};

/** Returns all zones in the countries of these zones. */
export const zonesAround = (names: string[]): string[] => {
  const codes = new Set(names.map(countryOfZone));
  return timeZones
    .filter(({ key }) => getTimezone(key)?.countries.some((code) => codes.has(code)))
    .map(({ key }) => key);
};

/** Returns all zones with their countries, to choose from. "GMT+8" and other cities of a zone find it, too. */
export const zonePicks = (): (Pick & { zone: TimeZone })[] => {
  const otherNames: Record<string, string> = { 'Asia/Shanghai': `Beijing ${placeName('Beijing', '')}` };
  for (const { name, aliasOf } of Object.values(getAllTimezones({ deprecated: true }))) {
    if (aliasOf) otherNames[aliasOf] = `${otherNames[aliasOf] ?? ''} ${name.split('/').at(-1)}`;
  }
  return timeZones.map((zone) => {
    const { key, offset, value: title } = zone;
    const countries = getCountriesForTimezone(key);
    const note = listed(countries.map(({ id, name }) => placeName(id, name))) || key;
    const words = [key, `GMT${offsetText(offset)}`, otherNames[key], ...countries.map(({ name }) => name)];
    return { key, title, note, words: words.join(' ').replaceAll('_', ' '), zone };
  });
};
