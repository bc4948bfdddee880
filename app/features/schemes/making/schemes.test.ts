import { Unanswered } from '#/core/changes/ensureSuccess';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { makeScheme } from './makeScheme';
import { copyQuote, deleteQuote } from './savedSchemes';
import { requestFor, roomForm, schemeRooms } from './schemeNeeds';
import type { SchemeRequest, SchemeResult } from './schemeRecords';
import { schemeScenes } from './schemeScenes';
import {
  copyScheme,
  deleteScheme,
  getRealPrice,
  getScheme,
  getSchemeCount,
  getSchemeList,
  saveScheme,
} from './schemeService';
import { schemeTotals, selectedRows } from './schemeTotals';

const line = useFaultyLine(useSimulator());

beforeAll(() => jest.spyOn(console, 'log').mockImplementation(() => {}));
beforeEach(async () => {
  line.mend();
  configure({ edition: 'default' });
  await signIn();
});

const hotel = (rooms = 24): SchemeRequest => {
  const [scene] = schemeScenes;
  if (!scene) throw new Error('There is no hotel');
  const scheme = requestFor(scene, true);
  const form = roomForm(scheme).map((room) => ({ ...room, number: room.index ? 1 : rooms }));
  scheme.sceneReq.aps.rooms = schemeRooms(form);
  return scheme;
};

const make = async (name: string): Promise<SchemeResult> => {
  const made = await makeScheme({}, name, true, { scheme: hotel() });
  if (made.kind !== 'made') throw new Error(made.kind);
  return made.result;
};

const names = async () => (await getSchemeList(1, 10)).result?.list?.map(({ projectName }) => projectName);

test('a quote is made, stored, edited, copied and deleted', async () => {
  const before = (await getSchemeCount()).schemeCount ?? 0;
  const quote = await make('Seaview');
  const rows = selectedRows(quote);
  expect(rows[0]).toMatchObject({ index: 1, num: 24, room: { number: 24 }, marketPrice: 329, channelPrice: -1 });
  expect(schemeTotals(rows)).toMatchObject({ deviceNum: 30, channelPrice: 0 });

  const { isChecked, realPriceResult } = await getRealPrice(quote.schemeId);
  const { devicePrice, channelPrice, getPrice } = schemeTotals(selectedRows(realPriceResult ?? {}));
  expect([isChecked, channelPrice > 0, getPrice]).toEqual([true, true, devicePrice - channelPrice]);

  const [firstRow, ...otherRows] = quote.devices;
  const cable = {
    index: 99,
    type: '自定义',
    model: 'Cable',
    num: 2,
    unit: 'reel',
    marketPrice: '300',
    channelPrice: 0,
  };
  const edited = {
    ...quote,
    ...{ projectName: 'Seaview2', sentByNobody: 'kept', selfdefine_devices: [{ ...cable, selected: true }] },
    devices: [{ ...firstRow, selected: false }, ...otherRows] as SchemeResult['devices'],
  };
  expect(await saveScheme(edited)).toBe(true);
  const { result } = await getScheme(quote.schemeId);
  expect(result).toMatchObject({ projectName: 'Seaview2', sentByNobody: 'kept' });
  expect(schemeTotals(selectedRows(result ?? {})).deviceNum).toBe(8);
  // Withheld prices that were sent back don't replace the real ones.
  expect((await getRealPrice(quote.schemeId)).realPriceResult?.devices[0]?.channelPrice).toBeGreaterThan(0);

  expect(await copyScheme(quote.schemeId)).toMatchObject({ success: true });
  expect(await deleteScheme(quote.schemeId)).toMatchObject({ success: true });
  expect(await getSchemeCount()).toMatchObject({ schemeCount: before + 1 });
  expect(await getScheme(quote.schemeId)).toMatchObject({ success: false });
});

test('what is made before the login has no prices, and belongs to the account afterwards', async () => {
  // With an expired login, the user must not read that he has no quotes.
  store.dispatch(appActions.clearAccount());
  const msg = I18n.t('cloudCommon.sessionNotValid');
  expect(await getSchemeCount()).toMatchObject({ success: false, msg });
  await expect(deleteQuote(1)).rejects.toThrow(msg);
  store.dispatch(appActions.clearAccount(true));
  const quote = await make('Stranger');
  expect(schemeTotals(selectedRows(quote))).toMatchObject({ deviceNum: 30, devicePrice: 0 });
  expect(await names()).toEqual(['Stranger']);
  await signIn();
  const { result } = await getScheme(quote.schemeId);
  expect(schemeTotals(selectedRows(result ?? {})).devicePrice).toBeGreaterThan(0);
});

test('after a lost answer, the quote is found and not made twice; if the request never arrived, it fails', async () => {
  const isCalculation = ({ route }: { route: string }) => route.includes('calculatorV4');
  await make('Twice');
  line.fault = (request) => (isCalculation(request) ? 'lost' : undefined);
  const { schemeId } = await make('Twice');
  expect((await names())?.filter((name) => name === 'Twice')).toHaveLength(2);
  expect((await getSchemeList(1, 1)).result?.list?.[0]?.schemeId).toBe(schemeId);
  line.fault = (request) => (isCalculation(request) ? 'half' : undefined);
  expect((await make('Half')).schemeId).toBe((await getSchemeList(1, 1)).result?.list?.[0]?.schemeId);
  line.fault = (request) => (isCalculation(request) ? 'cut' : undefined);
  await expect(withShortTimeouts(() => makeScheme({}, 'Twice', true, { scheme: hotel() }))).rejects.toThrow();
});

test('without a connection a quote fails at once; if the cloud refuses its list, it is made all the same', async () => {
  line.fault = () => 'cut';
  const began = Date.now();
  const refusal = await makeScheme({}, 'Offline', true, { scheme: hotel() }).catch((error) => error);
  expect(refusal).not.toBeInstanceOf(Unanswered);
  expect(Date.now() - began).toBeLessThan(5000);
  line.fault = ({ route }) => (route.includes('scheme/list') ? { code: 1, msg: 'busy' } : undefined);
  expect(await makeScheme({}, 'Offline', true, { scheme: hotel() })).toMatchObject({ kind: 'made' });
  line.mend();
  expect((await names())?.filter((name) => name === 'Offline')).toHaveLength(1);
});

test('no quote is made if the login expires meanwhile', async () => {
  line.fault = () => async () => store.dispatch(appActions.clearAccount());
  const reason = I18n.t('cloudCommon.sessionNotValid');
  const ask = () => expect(makeScheme({}, 'Nobody', true, { scheme: hotel() })).rejects.toThrow(reason);
  await ask();
  await ask();
  expect(line.requests.filter(({ route }) => route.includes('calculatorV4'))).toEqual([]);
});

test('a copy and a deletion succeed after a lost answer, and fail if the request never arrived', async () => {
  const { schemeId } = await make('Original');
  const copies = async () => (await names())?.filter((name) => name === 'Original').length;
  line.fault = ({ route }) => (/copy|delete/.test(route) ? 'lost' : undefined);
  await copyQuote({}, schemeId);
  expect(await copies()).toBe(2);
  await deleteQuote(schemeId);
  expect(await copies()).toBe(1);
  line.fault = ({ route }) => (/copy|delete/.test(route) ? 'cut' : undefined);
  const left = (await getSchemeList(1, 1)).result?.list?.[0]?.schemeId ?? '';
  await expect(withShortTimeouts(() => copyQuote({}, left))).rejects.toThrow(/copied/);
  await expect(withShortTimeouts(() => deleteQuote(left))).rejects.toThrow(/deleted/);
  line.fault = () => ({ code: 500, msg: 'busy' });
  await expect(deleteQuote(left)).rejects.toThrow(/deleted/);
  line.mend();
  line.fault = ({ count }) => (count ? undefined : 'half');
  expect((await getSchemeCount()).schemeCount).toBeGreaterThan(0);
  // An incomplete list doesn't prove that the quote is gone.
  line.fault = ({ route }) => (/delete/.test(route) ? 'cut' : { code: 0, count: 9, list: [{ schemeId: 'other' }] });
  await expect(withShortTimeouts(() => deleteQuote(left))).rejects.toThrow(Unanswered);
});

test('the cloud tells if it has no devices or no quote for a place', async () => {
  expect(await makeScheme({}, 'Arena', true, { scheme: hotel(999) })).toEqual({ kind: 'nothing' });
  expect(await makeScheme({}, 'Moon', true, { scene: 'Moon', grade: 'Large' })).toEqual({ kind: 'refused' });
  expect(await makeScheme({}, 'Inn', false, { scene: '酒店', grade: 'Budget' })).toMatchObject({
    kind: 'made',
    result: { sceneType: '酒店', isShowPrice: false },
  });
});
