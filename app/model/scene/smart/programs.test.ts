/*
 * Reads the programmes of simulated networks through a line that can be cut, held back or made to
 * answer without data, and checks the rows that reach the store or that rowsOf builds from an
 * answer. Sign-in, simulator, line, store and language are shared by all the tests, so a test may
 * begin with the rows of the network that the one before it read. Tests of a failed read therefore
 * first read a network properly, then set a fault and compare the store with what it held. The
 * last tests leave the cloud aside and check closing, names and pictures with rows or keys of
 * their own.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n, LANGUAGES, setLanguage } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { closeCheckedScene } from '../closeCheckedScene';
import {
  askForScene,
  hasProgramsOf,
  initSmartScene,
  markProgramsOutdated,
  rowsOf,
  type SmartSceneBusiness,
} from './initSmartScene';
import { _initSmartSceneName, sceneKeyList } from './sceneKeyList';
import { _initSmartProgram } from './smartPrograms';

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
// A fault stays on the shared line until it is mended, so a test that fails halfway would
// otherwise spoil the ones after it.
beforeEach(() => line.mend());

/**
 * Returns the stored array itself, not a copy, so toBe can tell a list that was left alone from an
 * equal one that was built anew.
 */
const rows = () => store.getState().internet.smartSceneArray as SmartSceneBusiness[];
const keys = () => rows().map(({ key }) => key);
const chosen = (list = rows()) => list.filter(({ isChecked }) => isChecked).map(({ key }) => key);

test('a network lists its programmes, and last its settings', async () => {
  await initSmartScene(networkOf(sim, 'maplestreet001'), true);
  // The arrayContaining matcher ignores order and further rows, so the places of the first two
  // rows and of the last one are checked separately.
  expect(keys()).toEqual(expect.arrayContaining(['base_network', 'guest_ssid', 'cctv', 'custom_tunnel']));
  expect(keys().at(-1)).toBe('setting');
  expect(chosen()).toEqual(['base_network']);
  const [base, guests] = rows();
  expect([base?.isOpen, guests?.isOpen]).toEqual([true, true]);
  const cameras = rows().find(({ key }) => key === 'cctv');
  // The empty object matches whatever the second entry holds, but arrays must have equal length:
  // cctv has exactly two entries, and the first one bears its own name and is selected.
  expect(cameras).toMatchObject({ isOpen: false, subList: [{ isChecked: true, paraName: cameras?.name }, {}] });
  // Tunnels work only through the cloud.
  await initSmartScene(networkOf(sim, 'maplestreet001'), false);
  expect(keys()).not.toContain('custom_tunnel');
});

test('a selected programme stays selected, also while the cloud does not answer; another network begins anew', async () => {
  const office = networkOf(sim, 'maplestreet001');
  await initSmartScene(office, true);
  // Stands in for the user's choice: one row becomes selected and all others lose their selection.
  const look = (key: string) =>
    store.dispatch(appActions.setSmartSceneArray(rows().map((row) => ({ ...row, isChecked: row.key === key }))));
  look('cctv');
  await initSmartScene(office, true);
  expect(chosen()).toEqual(['cctv']);
  const before = rows();
  line.fault = () => 'cut';
  await initSmartScene(office, true);
  expect(rows()).toBe(before);

  // Marking makes hasProgramsOf false but leaves the rows on screen. The failed read that follows
  // must not remove the mark; only the successful one after mending does.
  markProgramsOutdated(office);
  expect(hasProgramsOf(office, true)).toBe(false);
  await initSmartScene(office, true);
  expect([rows() === before, hasProgramsOf(office, true)]).toEqual([true, false]);
  line.mend();
  await initSmartScene(office, true);
  expect(hasProgramsOf(office, true)).toBe(true);
  const hotel = networkOf(sim, 'harborview0001');
  // The promise below runs its callback at once, so release is the real resolver by the time it is
  // called. The empty function only gives the variable a value before that.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Only the hotel's scene is held back. The office is answered straight away, so the read that
  // began first ends last.
  line.fault = ({ route }) => (route.includes(`/${hotel.nimboGroupId}/scene`) ? () => held : undefined);
  // Not awaited yet, because it can't end before release is called. Its late answer must not
  // replace the rows of the office, which was opened in the meantime.
  const late = initSmartScene(hotel, true);
  await initSmartScene(office, true);
  release();
  await late;
  expect([hasProgramsOf(office, true), hasProgramsOf(hotel, true)]).toEqual([true, false]);
  line.fault = () => 'cut';
  await initSmartScene(hotel, true);
  // The store holds the office's rows, which must not be shown for the hotel. Without an answer
  // the hotel gets the two rows that need none, and these don't count as its programmes.
  expect([keys(), hasProgramsOf(hotel, true)]).toEqual([['base_network', 'setting'], false]);
  line.mend();
  await initSmartScene(hotel, true);
  expect(chosen()).toEqual(['base_network']);
  expect(hasProgramsOf(hotel, true)).toBe(true);
});

test('a slow cloud gives a project its tabs although the next read has begun', async () => {
  const [hotel, office] = [networkOf(sim, 'harborview0001'), networkOf(sim, 'maplestreet001')];
  // Puts the office's rows in the store, since the test before this one leaves the hotel's there
  // and the final check would then pass without any read.
  await initSmartScene(office, true);
  const answer = askForScene(hotel);
  const neverAnswered = new Promise<never>(() => {});
  const slowRead = initSmartScene(hotel, true, answer);
  // Never settles, so awaiting it would hang the test. A later read of the same network must not
  // make the earlier answer void, unlike a read of another network.
  void initSmartScene(hotel, true, neverAnswered);
  await slowRead;
  expect(hasProgramsOf(hotel, true)).toBe(true);
});

test('an answer without data replaces nothing, and on site only what works there is listed', async () => {
  const office = networkOf(sim, 'maplestreet001');
  await initSmartScene(office, true);
  const before = rows();
  // The answer reports success but has no list of businesses. It has to be treated like a failed
  // read, not like a network without programmes.
  line.fault = () => ({ code: 0 });
  await initSmartScene(office, true);
  expect(rows()).toBe(before);
  // Rows count only for the kind of access they were read for. Those read through the cloud
  // include custom_tunnel, and those listed on site lack it, so neither list may pass for the
  // other.
  expect(hasProgramsOf(office, false)).toBe(false);
  await initSmartScene(office, false);
  expect(keys()).toEqual(before.map(({ key }) => key).filter((key) => key !== 'custom_tunnel'));
  expect(hasProgramsOf(office, true)).toBe(false);
  await initSmartScene(networkOf(sim, 'cedarlane00001'), true);
  expect([keys(), hasProgramsOf(networkOf(sim, 'cedarlane00001'), true)]).toEqual([['base_network', 'setting'], false]);
  line.mend();
});

test('fields that the cloud leaves out get defaults', () => {
  const reply = { success: true, msg: '', code: 0 };
  const business = (businessId: string) => ({ businessId, businessName: businessId, params: { msg: 'why' } });
  // Without a list there are exactly two rows, base_network and setting; the rest element would
  // catch any further one.
  const [base, set, ...otherBusinesses] = rowsOf({ ...reply, businessList: null }, true);
  expect(otherBusinesses).toEqual([]);
  expect(base).toMatchObject({ key: 'base_network', isChecked: true, isOpen: true, scene: 'COMMON' });
  expect(set).toMatchObject({ key: 'setting', params: null });
  // Another user has another language.
  expect(rowsOf({ ...reply, alias: 'Общее' }, true)[0]?.alias).toBe('General');
  // Only the whole default alias is translated. A name that merely begins with the same word is
  // the user's own and is kept.
  expect(rowsOf({ ...reply, alias: 'Общее дело' }, true)[0]?.alias).toBe('Общее дело');
  const businesses = rowsOf({ ...reply, sceneType: 'HOTEL', businessList: [business('iptv')] }, true);
  // One business gives two rows in all, so base_network is added only to an empty list. The last
  // row takes over the params of the business, where the empty list gave null.
  expect(businesses).toMatchObject([{ isOpen: false }, { scene: 'HOTEL', params: { msg: 'why' } }]);
  const tunnelFirst = { ...reply, businessList: [business('custom_tunnel'), business('iptv'), business('mllb')] };
  // The selection is made after filtering: custom_tunnel comes first but is dropped on site, so
  // iptv is selected, and mllb after it is not.
  expect(chosen(rowsOf(tunnelFirst, false))).toEqual(['iptv']);
});

test('in the languages that the cloud lacks, each programme has a translated name of its own', async () => {
  const scene = await ensureSuccess(askForScene(networkOf(sim, 'maplestreet001')));
  // The catalogue has no entry for this key, so its name must stay "Later" in every language.
  const business = { businessId: 'later', businessName: 'Later', hasConfigured: false, isSupport: true };
  const told = { ...scene, businessList: [...(scene.businessList ?? []), business] };
  const namesIn = async (language: string) => {
    await setLanguage(language);
    return rowsOf(told, true).flatMap(({ name, subList }) => [name, ...(subList ?? []).map((sub) => sub.name)]);
  };
  const english = await namesIn('en');
  expect(english).toEqual(expect.arrayContaining(['Network', 'Line balancing', 'Later']));
  // Both languages show the names as the cloud sent them, and the answer was fetched just once.
  // The last row, setting, doesn't come from the cloud and is left out.
  expect((await namesIn('zh')).slice(0, -1)).toEqual(english.slice(0, -1));
  // Relies on English and Chinese being the first two entries of LANGUAGES.
  for (const language of LANGUAGES.slice(2)) {
    const names = await namesIn(language);
    expect(new Set(names).size).toBe(names.length);
    // Bandwidth and IPTV may be the same word in another language. Any other name shared with
    // English would be a missing translation, except "Later".
    expect(names.filter((name) => english.includes(name) && !/^(Bandwidth|IPTV)$/.test(name))).toEqual(['Later']);
  }
  // The language applies to the whole app, so the tests that follow need it set back.
  await setLanguage('en');
});

test('closing a programme in a group closes only the selected one', () => {
  const row = (key: string, more: object = {}) => ({ key, isOpen: true, ...more });
  const subList = [row('a', { isChecked: true }), row('b')];
  store.dispatch(appActions.setSmartSceneArray([row('base'), row('group', { isChecked: true, subList })]));
  // The programme b is in the selected group but isn't selected itself, so nothing may close.
  // Closing a then leaves both b and the group open.
  closeCheckedScene('b');
  expect(rows()).toMatchObject([{}, { subList: [{ isOpen: true }, { isOpen: true }] }]);
  closeCheckedScene('a');
  expect(rows()).toMatchObject([{ isOpen: true }, { isOpen: true, subList: [{ isOpen: false }, { isOpen: true }] }]);
});

test('every scene and programme of the cloud has its name and picture', () => {
  expect(Object.keys(sceneKeyList)).toEqual(expect.arrayContaining(['COMMON', 'VILLA', 'HOTEL', 'DEWELLING']));
  expect(_initSmartSceneName('HOTEL')).toMatchObject({
    sceneNameYw: I18n.t('projectV2.projectStatus'),
    sourceImg: 'scene_HOTEL',
  });
  // Outside the international version the name is put together from the scene's name and a suffix
  // instead of being one translated text.
  const domestic = jest.spyOn(Constant, 'isIntlVersion').mockReturnValue(false);
  const { sceneName, sceneNameYw } = _initSmartSceneName('HOTEL');
  expect(sceneNameYw).toBe(sceneName + I18n.t('utils.projectStatus'));
  domestic.mockRestore();
  // Unknown keys must give empty names and pictures instead of throwing.
  expect(_initSmartSceneName('MOON')).toMatchObject({ sceneName: '', sourceImg: null });
  expect([_initSmartProgram('iptv').scVersion, _initSmartProgram('moon').progarmImg]).toEqual([1, '']);
});
