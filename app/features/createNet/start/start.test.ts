import { configure } from '#/core/settings';
import { setLanguage } from '#/core/text/I18n';
import { readCountries } from '#/model/create/readCountries';
import { setFirstWifi } from '#/model/create/setFirstWifi';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { readRadioCountries } from '#/services/cloud/radioCountry';
import { useSimulator } from '#/testing/simulator';
import { rankOf, spentTime } from './creationTime';
import { findModels, readModels } from './deviceModels';
import { ownersLink } from './shareMessages';

const sim = useSimulator();

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

test('a network elsewhere gets its Wi-Fi and its country together', async () => {
  configure({ edition: 'intl' });
  await signIn();
  const office = networkOf(sim, 'maplestreet001');
  expect(await readRadioCountries()).toContainEqual({ name: 'Indonesia', shortName: 'ID' });
  const wireless = () => sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless;
  const widths = () => wireless()?.radioList.map((radio: { bandWidth: string }) => radio.bandWidth);
  const before = widths();
  const usual = async (isAtWork: boolean) => (await readCountries(office, true, isAtWork)).usual?.shortName;
  expect(await usual(true)).toBe('US');
  const wanted = { ssidName: 'Maple', password: 'welcome 2027' };
  expect(await setFirstWifi(office, { ...wanted, country: 'XX' }, true)).toMatchObject({ state: 'refused' });
  expect(wireless()?.ssidList[0].ssidName).not.toBe('Maple');
  expect(await setFirstWifi(office, { ...wanted, country: 'ID' }, true)).toEqual({ state: 'done', msg: '' });
  expect(wireless()).toMatchObject({
    ssidList: [{ ssidName: 'Maple' }, ...Array(wireless()?.ssidList.length - 1).fill({})],
    radioList: [{ country: 'ID' }, { country: 'ID' }],
  });
  expect(widths()).toEqual(before);
  const { mainSsid, ssidPassword, ssidList } = office;
  expect([mainSsid, ssidPassword, ssidList?.[0]?.ssidName]).toEqual(['Maple', 'welcome 2027', 'Maple']);
  expect([await usual(true), await usual(false)]).toEqual(['ID', 'US']);
  for (const account of sim.world.accounts) account.country = 'ES';
  await signIn();
  expect(await usual(false)).toBe('ES');
  // A page that was opened before still expects the factory Wi-Fi.
  const late = { ssidName: 'Elm', password: 'welcome 2028', replaces: ['@Tolvar-m7F3A'] };
  expect(await setFirstWifi(office, late, true)).toMatchObject({ state: 'refused', msg: expect.any(String) });
  expect(wireless()?.ssidList[0].ssidName).toBe('Maple');
});

test('a model is found by any part of its name', async () => {
  const models = await readModels();
  expect(models).toMatchObject({ isWhole: true, GATEWAY: ['VU31', 'VU32', 'VU50-P'] });
  expect(['@kiv4', '[]', ' ', 'k.v', '-p'].map((text) => findModels(models, text).length)).toEqual([1, 0, 0, 0, 5]);
});

test('the time of a creation is told, and compared', async () => {
  await setLanguage('en');
  expect([59999, 92000, 3600000].map(spentTime)).toEqual(['59 s', '1 min 32 s', '1 h 0 min 0 s']);
  const ranks = [80000, 80001, 220000, 220001].map(rankOf);
  expect(ranks.map(({ ratio }) => ratio)).toEqual(['90%', '60%', '35%', '10%']);
  expect(new Set(ranks.map(({ picture }) => picture)).size).toBe(4);
});

test('the owner’s link is valid even if the code has special characters', () => {
  const { searchParams, pathname } = new URL(ownersLink({ shareCode: 'a&b=1 #', groupId: 7 }));
  expect(pathname).toMatch(/\/j$/);
  expect([...searchParams]).toEqual([
    ['sceneName', 'app'],
    ['shareCode', 'a&b=1 #'],
    ['groupId', '7'],
  ]);
});
