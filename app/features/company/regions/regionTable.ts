import type { Id } from '../market';
import type { Branch } from './ColumnPicker';
import regions from './regions.json';

/**
 * Provinces with their cities, and behind these the districts, by the national standard GB/T 2260: each a code and a name.
 * A province that has no cities is one itself.
 */
const provinces = Object.entries(regions).map(([province, cities]) => {
  const [code = '', name = ''] = province.split(' ');
  return { code, name, cities: cities.map((city) => city.split(' ')) };
});

export type CityRow = {
  cityCode: string;
  /** Of a city: the code of its province. */
  parentId: string;
  cityName: string;
  /** 1 is a province, 2 a city. */
  levelType: 1 | 2;
};

export const regionTable: CityRow[] = provinces.flatMap(({ code, name, cities }) => [
  { cityCode: code, parentId: '', cityName: name, levelType: 1 as const },
  ...cities.map(([cityCode = '', cityName = '']) => ({ cityCode, parentId: code, cityName, levelType: 2 as const })),
]);

/** The same as a tree, with the districts of each city. */
export const regionTree: Branch[] = provinces.map(({ code, name, cities }) => ({
  code,
  name,
  children: cities.map(([cityCode = '', cityName = '', ...districts]) => ({
    code: cityCode,
    name: cityName,
    children: districts.map((district) => ({ code: '', name: district, children: [] })),
  })),
}));

/** Names that the table doesn't hold are empty. */
export const getCityName = (cityCode?: Id, rows: CityRow[] = []): { provinceName: string; cityName: string } => {
  const find = (code?: Id) => (code ? rows.find((row) => row.cityCode === `${code}`) : undefined);
  const city = find(cityCode);
  return { provinceName: find(city?.parentId)?.cityName ?? '', cityName: city?.cityName ?? '' };
};
