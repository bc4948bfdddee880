import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { cloudChangesOf, cloudFaultsOf, cloudFormOf } from './cloudSsidForm';
import { deleteSsid, findTemplate, freeSlot, type Known, readSsids, saveSsid } from './cloudSsids';

const sim = useSimulator();

beforeAll(async () => {
  for (const level of ['log', 'debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
});

const all = Array.from({ length: 16 }, (_, at) => `${at + 1}`);
test.each([
  [['1', '2', '3', ''], 4],
  [[''], 1],
  [['2', '1', '4'], 3],
  [all, undefined],
])('of the places %j the next is %s', (used, next) => expect(freeSlot(used)).toBe(next));

const ssid = {
  ssidName: 'Office',
  encryptionMode: 'wpa2-enterprise',
  fowardType: 'nat',
  relatedRadio: '1,3',
  vlanId: 0,
};

test('only what the user changed is written', () => {
  const form = cloudFormOf(ssid);
  expect(form).toMatchObject({ isProtected: true, isBridge: false, radios: ['1', '3'], vlanId: '' });
  expect(cloudChangesOf({ ...form, ishidden: true }, ssid)).toEqual({ ishidden: 'true' });
  expect(cloudFaultsOf(form, ssid)).toEqual({});
  expect(Object.keys(cloudFaultsOf({ ...form, ssidName: ' ', radios: [], vlanId: '5000' }, ssid))).toEqual([
    'ssidName',
    'radios',
    'vlanId',
  ]);
  // Everybody has a key of his own.
  const keys = { ...ssid, encryptionMode: 'open', ppskEnable: 'true' };
  expect(cloudFormOf(keys).isProtected).toBe(true);
  expect(cloudChangesOf({ ...cloudFormOf(keys), isProtected: false }, keys)).toMatchObject({ ppskEnable: 'false' });
});

test('a second try changes the Wi-Fi that the first one made, and deletes nothing twice', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const home = await findTemplate(network);
  const before = await readSsids(network, home);
  let known: Known | undefined;
  const save = (ssidName: string) =>
    saveSsid(network, home, { ssidName, encryptionMode: 'open' }, known, false, (found) => {
      known = found;
    });
  await save('Courtyard');
  await save('Garden');
  const after = await readSsids(network, home);
  expect(after.map(({ ssidName }) => ssidName)).toEqual([...before.map(({ ssidName }) => ssidName), 'Garden']);
  const made = after.at(-1);
  if (!made) throw new Error('it is missing');
  await deleteSsid(network, home, made);
  await deleteSsid(network, home, made);
  expect(await readSsids(network, home)).toEqual(before);
  const gone = saveSsid(network, home, { ssidName: 'Roof' }, made, true, () => {});
  await expect(gone).rejects.toThrow('deleted');
});
