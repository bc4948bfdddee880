import type { Id } from '../market';
import type { Branch } from './ColumnPicker';
import regions from './regions.json';

/**
 * Provinces with their cities, by the national standard GB/T 2260. A city's entry has its code, its name and its
 * districts. A province without cities is its own city.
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

/** The same regions as a tree: provinces with their cities, and these with their districts. */
export const regionTree: Branch[] = provinces.map(({ code, name, cities }) => ({
  code,
  name,
  children: cities.map(([cityCode = '', cityName = '', ...districts]) => ({
    code: cityCode,
    name: cityName,
    children: districts.map((district) => ({ code: '', name: district, children: [] })),
  })),
}));

/** Returns empty names for a code that isn't in the table. */
export const getCityName = (cityCode?: Id, rows: CityRow[] = []): { provinceName: string; cityName: string } => {
  const find = (code?: Id) => (code ? rows.find((row) => row.cityCode === `${code}`) : undefined);
  const city = find(cityCode);
  return { provinceName: find(city?.parentId)?.cityName ?? '', cityName: city?.cityName ?? '' };
};
