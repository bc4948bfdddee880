import { getAllCountries } from 'countries-and-timezones';
import { route } from '../routes';

/** The cloud's areas, by the first part of the time zone's name. All others are in AS. */
const areas: Record<string, string> = {
  Africa: 'AF',
  America: 'NA',
  Atlantic: 'EU',
  Australia: 'OC',
  Europe: 'EU',
  Pacific: 'OC',
};

const names = new Intl.DisplayNames('en', { type: 'region' });

const countryList = Object.values(getAllCountries()).map(({ id, timezones }) => ({
  name: names.of(id) ?? id,
  code: id,
  area: id === 'RU' ? 'RU' : (areas[timezones[0]?.split('/')[0] ?? ''] ?? 'AS'),
}));

route('POST', '/country', () => ({ countryList }), { open: true });

/** The country from which the request seems to come. */
route('GET', '/country', () => ({ country: 'Indonesia', countryCode: 'ID' }), { open: true });
