import { configure, developmentSettings } from '#/core/settings';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { files } from '#/platform/files';
import { useSimulator } from '#/testing/simulator';
import { makeScheme } from '../making/makeScheme';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { getRealPrice, getScheme } from '../making/schemeService';
import { schemeTotals } from '../making/schemeTotals';
import { fetchSpreadsheet } from './documents';
import { blankItem, firstRefusal, rowOf } from './edit/ownItems';
import { modelsFor, withModel } from './edit/withModel';
import { money } from './money';
import { arePricesValid, type PriceEdit, withPrices } from './prices/priceEdits';
import { storeQuote } from './quoteChanges';
import { addRows, changeRows, isOwnRow, rowsOf } from './quoteRows';

const town = useSimulator();
const line = useFaultyLine(town);

beforeAll(() => {
  for (const method of ['log', 'debug'] as const) jest.spyOn(console, method).mockImplementation(() => {});
});
beforeEach(async () => {
  line.mend();
  configure({ edition: 'default' });
  await signIn();
});

const make = async (): Promise<SchemeResult> => {
  const made = await makeScheme({}, 'Seaview', true, { scene: '酒店', grade: 'Budget' });
  if (made.kind !== 'made') throw new Error(made.kind);
  return made.result;
};
const stored = async ({ schemeId }: SchemeResult) => (await getScheme(schemeId)).result as SchemeResult;
const inCloud = ({ schemeId }: SchemeResult) =>
  town.world.documents.quotes.find(({ scheme }: { scheme: SchemeResult }) => scheme.schemeId === schemeId).scheme;
const cable = (model = 'Cable') =>
  rowOf({ ...blankItem(0), model, num: 3, unit: 'reel', marketPrice: '99.90' }) as SchemeDeviceRow;
const withNum = (quote: SchemeResult, index: number, num: number) =>
  changeRows(quote, (row) => (row.index === index ? { ...row, num } : row));

test('a save writes only the user’s changes, and keeps those of another user', async () => {
  const quote = await make();
  await storeQuote(quote, { ...addRows(withNum(quote, 2, 5), [cable('Rack')]), gatewaySchemeFeatures: 'Quick' });

  const mine = addRows({ ...withNum(quote, 1, 7), projectName: 'Harbour' }, [cable()]);
  const result = await storeQuote(
    quote,
    changeRows(mine, (row) => (row.index === 3 ? undefined : row)),
  );
  expect(result).toMatchObject({ projectName: 'Harbour', gatewaySchemeFeatures: 'Quick', sceneType: '酒店' });
  expect(rowsOf(result).map(({ index, num }) => [index, num])).toEqual(
    expect.arrayContaining([
      [1, 7],
      [2, 5],
    ]),
  );
  expect(result.devices).toHaveLength(quote.devices.length - 1);
  expect(result.selfdefine_devices?.map(({ model }) => model)).toEqual(['Rack', 'Cable']);
  const numbers = rowsOf(result).map(({ index }) => index);
  expect(new Set(numbers).size).toBe(numbers.length);
  expect(await stored(quote)).toEqual(result);
});

test('a save succeeds after a lost answer, and fails if the request never arrived', async () => {
  const quote = await make();
  const edited = addRows(withNum(quote, 1, 9), [cable()]);
  const isSave = ({ route }: { route: string }) => route.includes('updateV4');
  line.fault = (request) => (isSave(request) ? 'cut' : undefined);
  await expect(withShortTimeouts(() => storeQuote(quote, edited))).rejects.toThrow();
  line.fault = (request) => (isSave(request) ? 'lost' : undefined);
  await storeQuote(quote, edited);
  // Saving again adds nothing, whatever the order of the cloud's fields.
  const kept = inCloud(quote);
  kept.selfdefine_devices = kept.selfdefine_devices.map((row: object) =>
    Object.fromEntries(Object.entries(row).reverse()),
  );
  await storeQuote(quote, edited);
  expect((await stored(quote)).selfdefine_devices).toHaveLength(1);
});

test('what was sent without an answer is replaced by what the user then wants', async () => {
  const quote = await make();
  const earlierSave = {};
  const store = (wantedQuote: SchemeResult) =>
    withShortTimeouts(() => storeQuote(quote, wantedQuote, false, earlierSave));
  line.fault = ({ route }) => {
    const isSent = line.requests.slice(0, -1).some((request) => request.route.includes('updateV4'));
    if (isSent) return 'cut';
    return route.includes('updateV4') ? 'lost' : undefined;
  };
  line.requests = [];
  await expect(store(addRows(withNum(quote, 1, 9), [cable('Cabel')]))).rejects.toThrow();
  line.mend();
  await store(addRows(quote, [cable('Cable')]));
  const { devices, selfdefine_devices: ownRows } = await stored(quote);
  expect(devices).toEqual(quote.devices);
  expect(ownRows?.map(({ model }) => model)).toEqual(['Cable']);
});

test('if the quote can’t be read after a save, the user continues with his own rows', async () => {
  const quote = await make();
  await storeQuote(quote, addRows(quote, [cable('Rack')]));
  line.fault = ({ route }) => {
    const isSaved = line.requests.some((request) => request.route.includes('updateV4'));
    return isSaved && route.includes('scheme/get') ? 'cut' : undefined;
  };
  line.requests = [];
  const shownQuote = await storeQuote(quote, addRows(quote, [cable()]));
  line.mend();
  const renamed = changeRows(shownQuote, (row) => (row.model === 'Cable' ? { ...row, model: 'Cable 2' } : row));
  const { selfdefine_devices: ownRows } = await storeQuote(shownQuote, renamed);
  expect(ownRows?.map(({ model }) => model)).toEqual(['Rack', 'Cable 2']);
});

test('hidden prices stay hidden, though the cloud learns this only with the first save', async () => {
  const quote = { ...(await make()), isShowPrice: false };
  delete inCloud(quote).isShowPrice;
  expect(await storeQuote(quote, { ...quote, projectName: 'Harbour' })).toMatchObject({ isShowPrice: false });
  expect(await stored(quote)).toMatchObject({ isShowPrice: false });
});

test('typed prices count in the sums at once, and are stored without changing the rest of a row', async () => {
  const quote = await make();
  const { realPriceResult } = await getRealPrice(quote.schemeId);
  if (!realPriceResult) throw new Error('There are no cost prices');
  const before = schemeTotals(rowsOf(realPriceResult));
  const firstRow = realPriceResult.devices[0] as SchemeDeviceRow;
  const edited = withPrices(realPriceResult, { [firstRow.index]: { marketPrice: '400.5', channelPrice: '' } });
  const { devicePrice, channelPrice, getPrice } = schemeTotals(rowsOf(edited));
  const num = firstRow.num ?? 0;
  expect(devicePrice).toBeCloseTo(before.devicePrice + num * (400.5 - Number(firstRow.marketPrice)));
  expect(channelPrice).toBeCloseTo(before.channelPrice - num * Number(firstRow.channelPrice));
  expect(getPrice).toBeCloseTo(devicePrice - channelPrice);

  const withheld = { ...firstRow, channelPrice: -1 };
  const erased = withPrices({ ...realPriceResult, devices: [withheld] }, { [firstRow.index]: { channelPrice: '' } });
  expect(erased.devices).toEqual([withheld]);

  await storeQuote(realPriceResult, edited, true);
  const again = (await getRealPrice(quote.schemeId)).realPriceResult?.devices[0];
  expect(again).toEqual({ ...firstRow, marketPrice: 400.5, channelPrice: 0 });
});

test('a cost price can be left out, the customer’s price cannot', () => {
  const row = cable();
  const allows = (edit: PriceEdit, otherRow = row) => arePricesValid([otherRow], { [otherRow.index]: edit });
  expect([{}, { channelPrice: '' }, { marketPrice: '0' }].map((edit) => allows(edit))).toEqual([true, true, true]);
  expect([{ marketPrice: '' }, { channelPrice: 'x' }].map((edit) => allows(edit))).toEqual([false, false]);
  expect(allows({ marketPrice: '' }, { ...row, marketPrice: -1 })).toBe(true);
});

test('prices have two decimals or none, and a profit of nothing has no sign', () => {
  expect([5050.5, '649.999', 100].map(money)).toEqual(['￥5,050.50', '￥650', '￥100']);
  const rows = [
    { marketPrice: 0.3, channelPrice: 0.1 },
    { marketPrice: 0, channelPrice: 0.2 },
  ].map((prices) => ({ ...cable(), num: 1, ...prices }));
  expect(money(schemeTotals(rows).getPrice)).toBe('￥0');
});

test('another model has its own prices, and the one before can be chosen again', async () => {
  const quote = await make();
  const [firstRow] = quote.devices as [SchemeDeviceRow];
  const otherModel = firstRow.similarList?.[0];
  if (!otherModel) throw new Error('There is no other model');
  const changed = withModel({ ...firstRow, channelPrice: 5 }, otherModel);
  await storeQuote(
    quote,
    changeRows(quote, (row) => (row.index === firstRow.index ? changed : row)),
  );
  const row = (await getRealPrice(quote.schemeId)).realPriceResult?.devices[0];
  expect(row).toMatchObject({ model: otherModel.model, marketPrice: otherModel.marketPrice, room: firstRow.room });
  expect([5, -1]).not.toContain(row?.channelPrice);
  expect(modelsFor(changed).map(({ model }) => model)).toContain(firstRow.model);
});

test('the user’s own rows get free numbers, and are recognised in every language', async () => {
  const quote = await make();
  const five = { ...quote, devices: [1, 2, 3, 4, 5].map((index) => ({ ...cable(), index, type: 'Switch' })) };
  const six = { ...five, selfdefine_devices: [{ ...cable(), index: 6 }] };
  expect(addRows(six, [cable(), cable()]).selfdefine_devices?.map(({ index }) => index)).toEqual([6, 7, 8]);
  const less = changeRows(six, (row) => (row.index < 3 ? undefined : row));
  expect(addRows(less, [cable()]).selfdefine_devices?.at(-1)?.index).toBe(7);
  expect(isOwnRow(cable())).toBe(true);

  const good = { ...blankItem(0), model: 'Cable', unit: 'm', marketPrice: '1.5' };
  expect(firstRefusal([good])).toBe('');
  for (const wrong of [
    { model: ' ' },
    { num: '' as const },
    { num: 1000 },
    { unit: '<b>' },
    { marketPrice: '1,5 or so' },
  ])
    expect(firstRefusal([good, { ...good, ...wrong }])).not.toBe('');
});

test('a quote is downloaded as a spreadsheet; a failed download leaves no file', async () => {
  configure({ ...developmentSettings(town.url), edition: 'default' });
  const quote = await make();
  const folder = `${files.documentFolder}downloads/`;
  const { title, filePath = '' } = await fetchSpreadsheet(quote, true);
  expect(title).toMatch(/^Seaview_\d{8}_\d{6}\.xlsx$/);
  expect(
    Buffer.from(await files.readBase64(filePath), 'base64')
      .subarray(0, 2)
      .toString(),
  ).toBe('PK');
  await files.remove(filePath);
  await expect(
    fetchSpreadsheet({ ...quote, xlsShareUrl: quote.xlsShareUrl?.replace('quotes/', 'quotes/9') }, false),
  ).rejects.toThrow(/no spreadsheet/);
  await expect(fetchSpreadsheet({ ...quote, xlsShareUrl: 'https://other.example/a.xlsx' }, false)).rejects.toThrow();
  expect(await files.list(folder)).toEqual([]);
});
