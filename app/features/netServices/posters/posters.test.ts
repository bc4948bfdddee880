/*
 * Runs the poster functions against a simulated cloud whose line can be made to fail. `line.fault`
 * decides what happens to a request, `line.requests` shows what was sent, and `sim.world` shows
 * what the cloud holds. The signed-in user, the network and its two Wi-Fis are set up once and
 * shared, so a test that changes the login must restore it, and posters are cleared after each
 * test.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { readMaterial, saveMaterial } from '#/model/settings/posterMaterials';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { deleteCustomizeQr, getScanSource, uploadQrImg } from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { drawPosterCode, ScanConnectQrText } from './posterCode';
import { deletePoster, isClosed, readPosters, readSsidsAndPosters, savePoster } from './posters';

// Delays are as much shorter as the simulated clock is faster.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / 100)),
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');
let office: NetworkRecord;
let main: Ssid;
let guests: Ssid;

/** Pictures of one pixel. */
const red = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';
const blue = red.replace('AP8AAP', 'AAAA/P');

beforeAll(async () => {
  for (const method of ['log', 'debug', 'warn'] as const) jest.spyOn(console, method).mockImplementation(() => {});
  await signIn();
  office = networkOf(sim, 'maplestreet001');
  [main, guests] = (await readSsidsAndPosters(office)).ssids as [Ssid, Ssid];
});
// The line is mended first, or a fault left by the test would hit the clean-up too. Materials are
// emptied directly, because some tests leave pages without a poster. The second `mend` drops the
// requests of the clean-up itself.
afterEach(async () => {
  line.mend();
  for (const poster of await readPosters(office)) await deletePoster(office, poster);
  sim.world.documents.materials = [];
  line.mend();
});

/**
 * Looks up the live object on each call, so tests can also use it to change the cloud behind the
 * app's back.
 */
const documents = () => sim.world.networks.find(({ lnid }) => lnid === office.lnid)?.documents ?? {};
const texts = { materialNote: 'simple', materialTitle: 'Stay a while' };
/**
 * Saves as for a new poster: the last argument, which holds the changes, names every field.
 */
const save = (ssid: Ssid, materialNote = 'simple') =>
  savePoster(office, ssid, { ...texts, materialNote }, { ...texts, materialNote, picture: null });
/**
 * Takes the path first and returns a test for one request, so it serves both as a filter and
 * inside a fault.
 */
const isWrite =
  (path: string) =>
  ({ method, route }: SentRequest) =>
    method === 'POST' && route.includes(path);
const names = async () => (await readPosters(office)).map(({ ssidName }) => ssidName);

test('the code leads to the page, whatever characters the Wi-Fi’s name and password have', () => {
  // The name has each character that `escapeValue` replaces. The password's base64 text contains
  // `+`, which `URLSearchParams` would read as a space if it were not escaped.
  const ssid = { wlanId: 3, ssidName: 'Tea & Cake #1 50%+ été', password: 'ÿþ>>>~~~' };
  const { search } = new URL(ScanConnectQrText(ssid, { nimboGroupId: 12 }));
  const query = new URLSearchParams(search);
  expect(query.get('ssid')).toBe(ssid.ssidName);
  expect(Buffer.from(query.get('password') ?? '', 'base64').toString()).toBe(ssid.password);
  expect(query.get('materialTag')).toBe('12_3');
  expect(ScanConnectQrText({ wlanId: 1, ssidName: 'Free Wi-Fi' }, { nimboGroupId: 12 })).toMatch(
    /\/qvm\?ssid=Free%20Wi-Fi&password=&materialTag=12_1$/,
  );
  // An open Wi-Fi may still hold its former password.
  const opened = { wlanId: 1, ssidName: 'Lobby', password: 'welcome-2026', encryptionMode: 'open' };
  expect(ScanConnectQrText(opened, { nimboGroupId: 12 })).toMatch(/&password=&/);
});

test('the cloud draws the code, or says why it can’t', async () => {
  expect(await drawPosterCode('https://example.com/?a=1&b=%26')).toEqual({
    uri: expect.stringMatching(/^data:image\/png;base64,iVBOR[\w+/]+=*$/),
  });
  line.fault = () => ({ code: 5, msg: 'Busy' });
  await expect(drawPosterCode('x')).rejects.toThrow('Busy');
});

// The boolean is the expected result of `isClosed`. In the last row a password is set, but
// `ppskEnable` outweighs it, as there is no single one to print.
test.each<[string, Partial<Ssid>, boolean]>([
  ['is open to everybody', { encryptionMode: 'open' }, false],
  ['has one password', { encryptionMode: 'wpa_wpa2-psk', password: 'Tea-2026' }, false],
  ['has one that can’t be read', { encryptionMode: 'wpa_wpa2-psk', password: '' }, true],
  ['has one for each', { encryptionMode: 'wpa_wpa2-psk', password: 'Tea-2026', ppskEnable: 'true' }, true],
])('a Wi-Fi that %s', (_, fields, closed) => expect(isClosed({ ssidName: 'Tea', ...fields })).toBe(closed));

test('a poster is listed once, and a colleague’s stays', async () => {
  expect(documents().posters).toBeUndefined();
  await save(main);
  // A colleague makes another poster while this one is saved.
  line.mend();
  // The fault runs for each request, but adds the colleague's poster only at the first, where
  // `count` is 0. Returning undefined lets the request through. The line was mended just before
  // because the first save had already sent requests.
  line.fault = ({ count }) => {
    if (!count) documents().posters.push({ wlanId: guests.wlanId, confTemplate: 'simple' });
    return undefined;
  };
  await save(main, 'cartoon');
  // One entry for each Wi-Fi: the second save replaced the template of the first instead of adding
  // a line.
  expect(await names()).toEqual([main.ssidName, guests.ssidName]);
  expect(documents()).toMatchObject({
    hasPosters: true,
    posters: [{ confTemplate: 'cartoon' }, { wlanId: guests.wlanId }],
  });
});

test('what is left of an earlier poster, or of a save without an answer, is changed in place', async () => {
  await saveMaterial(office, main, 'conFail', { picture: red });
  const first = await readMaterial(office, main, 'conFail');
  expect(first?.materialUrl).toBeTruthy();
  await saveMaterial(office, main, 'conFail', { picture: null });
  // Everything but the picture's address is equal, the id included, so the same material was
  // changed rather than deleted and made anew.
  expect(await readMaterial(office, main, 'conFail')).toEqual({ ...first, materialUrl: undefined });

  // With `lost` the cloud carries out the request, but its answer doesn't arrive.
  line.fault = (request) => (isWrite('/qr/upload')(request) ? 'lost' : undefined);
  await saveMaterial(office, main, 'conSuccess', { picture: blue });
  expect((await readMaterial(office, main, 'conSuccess'))?.materialUrl).toBeTruthy();
  // One for `conFail` and one for `conSuccess`. Creating the latter again after the lost answer
  // would make three.
  expect(sim.world.documents.materials).toHaveLength(2);
});

test('only what was changed is sent', async () => {
  await savePoster(office, main, texts, { ...texts, picture: red });
  line.mend();
  await savePoster(office, main, texts, { materialNote: 'simple' });
  expect(line.requests.filter(isWrite('/market/'))).toEqual([]);
  const materialTitle = 'Welcome';
  // Only the title goes out, in one request; the layout and the picture saved before must survive
  // it.
  await savePoster(office, main, { ...texts, materialTitle }, { materialTitle });
  expect(line.requests.filter(isWrite('/market/'))).toHaveLength(1);
  expect(await readMaterial(office, main, 'qrCode')).toMatchObject({
    ...{ materialTitle, materialNote: 'simple', materialUrl: expect.any(String) },
  });
  // A colleague deletes it while the user chooses another layout.
  await deletePoster(office, main);
  // Only the layout is named as changed, but with the material gone the title has to come from the
  // full content in the third argument.
  await savePoster(office, main, { materialNote: 'cartoon', materialTitle }, { materialNote: 'cartoon' });
  expect(await readMaterial(office, main, 'qrCode')).toMatchObject({ materialTitle, materialNote: 'cartoon' });
});

test('posters that can’t be read are not overwritten', async () => {
  await save(main);
  line.fault = ({ method, route }) => (method === 'GET' && route.includes('/qrcode/wifi') ? 'cut' : undefined);
  await expect(save(guests)).rejects.toThrow();
  await expect(deletePoster(office, main)).rejects.toThrow();
  // This reply reports success but holds no list. If it were taken for an empty one, saving the
  // guests' poster would write a list without the main one.
  line.fault = ({ method, route }) =>
    method === 'GET' && route.includes('/qrcode/wifi') ? { code: 0, data: {} } : undefined;
  await expect(save(guests)).rejects.toThrow();
  line.mend();
  expect(await names()).toEqual([main.ssidName]);
});

test('a user who may only look at a shared project can’t change its posters', async () => {
  await save(main);
  const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
  const shared = sim.world.networks.find(({ lnid }) => lnid === office.lnid);
  shared?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(guest?.account);
  // The same network as the colleague's account sees it: shared, with the right to read alone.
  const network: NetworkRecord = { ...office, isShared: true, syncNimboStatus: 'SYNCOK' };
  const materialTitle = 'Go away';
  await expect(savePoster(network, main, { ...texts, materialTitle }, { materialTitle })).rejects.toThrow('may not');
  await expect(saveMaterial(network, main, 'conFail', { picture: red })).rejects.toThrow('may not');
  // Back to the owner, whose rights the check below and the clean-up need.
  await signIn();
  expect(await readMaterial(office, main, 'qrCode')).toMatchObject(texts);
});

test('deleting a poster also deletes its pages, and the posters of Wi-Fis that are gone', async () => {
  await save(main);
  await saveMaterial(office, main, 'conSuccess', { picture: red });
  // No Wi-Fi has the id 77, so deleting the main poster must remove this entry as well and leave
  // an empty list.
  documents().posters.push({ wlanId: 77, confTemplate: 'simple' });
  // If the list can't be written, the poster keeps its pages.
  line.fault = (request) => (isWrite('/qrcode/wifi')(request) ? { code: 7, msg: 'Not now' } : undefined);
  await expect(deletePoster(office, main)).rejects.toThrow('Not now');
  // The poster's own material and its `conSuccess` page: the list is written first, and its
  // failure stops the deletion before these are touched.
  expect(sim.world.documents.materials).toHaveLength(2);
  line.fault = (request) => (isWrite('/qrcode/wifi')(request) || isWrite('/qr/delete')(request) ? 'lost' : undefined);
  // Both writes lose their answers, yet the deletion ends without a warning, as the cloud did
  // carry them out.
  expect(await deletePoster(office, main)).toEqual({});
  expect(documents()).toMatchObject({ hasPosters: false, posters: [] });
  expect(sim.world.documents.materials).toEqual([]);

  await save(main);
  // Here the list is already written when the materials are refused. The poster is gone, so the
  // result is a warning and not an error.
  line.fault = (request) => (isWrite('/qr/delete')(request) ? { code: 7, msg: 'Not now' } : undefined);
  expect(await deletePoster(office, main)).toEqual({ warning: I18n.t('scanConnectWifi.deleteSourceFail') });
});

test('materials are stored for the signed-in user, and the login key is not logged', async () => {
  const info = { materialTag: 'page', materialType: 'custom', mediaType: 'Picture' } as const;
  const logged = jest.spyOn(console, 'log');
  const { data } = await uploadQrImg(info, red);
  expect(data).toMatchObject({ ...info, id: expect.any(Number), materialUrl: expect.any(String) });
  // A second upload with the same tag and type is refused, which is why a stored material has to
  // be changed in place.
  expect(await uploadQrImg(info, red)).toMatchObject({ success: false, code: 400 });
  expect(await getScanSource('page', 'custom')).toMatchObject({ success: true, data });
  const { nimboAuth } = store.getState().app;
  expect(JSON.stringify(logged.mock.calls)).not.toContain(nimboAuth?.key);
  line.mend();
  // Without a login key the call must fail before anything is sent, as the empty `requests` shows.
  store.dispatch(appActions.setNimboAuth({ account: '' }));
  expect(await deleteCustomizeQr(data?.id ?? 0)).toMatchObject({ success: false });
  expect(line.requests).toEqual([]);
  // Restores the login, without which the clean-up could not delete posters.
  store.dispatch(appActions.setNimboAuth(nimboAuth as NimboAuth));
});
