import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudPrinterEntry } from '#/services/cloud/printers';
import { useSimulator } from '#/testing/simulator';
import {
  allManuList,
  type CloudPrinterRecord,
  initAllManuList,
  linkModeList,
  setCloudPrinter,
} from './cloudPrinterApi';
import { emptyForm, formOf } from './printerForm';
import { findModels } from './printerModels';
import { openSharing, readPrinters, removePrinter, savePrinter } from './printers';
import { createShareInfo } from './shareMessages';
import { printTestPage, readPrintJob } from './testPage';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);
let office: NetworkRecord;
let printerIp = '';

beforeAll(async () => {
  for (const method of ['log', 'debug', 'warn'] as const) jest.spyOn(console, method).mockImplementation(() => {});
  jest.spyOn(toast, 'showCenterTips').mockImplementation(() => {});
  await signIn();
  office = networkOf(sim, 'maplestreet001');
  printerIp = sim.world.clients.find(({ kind, lanId }) => kind === 'printer' && lanId === 'office')?.ip ?? '';
});
afterEach(async () => {
  line.mend();
  for (const printer of await readPrinters(office)) await removePrinter(office, printer);
  line.mend();
});

const form = (fields: Partial<CloudPrinterRecord> = {}): CloudPrinterRecord => ({
  ...emptyForm,
  manufactor: 'VELWICK',
  manufactName: 'Velwick',
  productClass: 'JetDesk 310',
  driver: 'velwick-pcl6',
  linkModeIndex: 0,
  printerIp,
  labelName: 'Front desk',
  ...fields,
});
const add = (fields?: Partial<CloudPrinterRecord>) => savePrinter(office, emptyForm, form(fields));
const labels = async () => (await readPrinters(office)).map(({ label }) => label);
const isSave = ({ method, route }: SentRequest) => method === 'POST' && route.endsWith('/print/printer');
const viaPc = linkModeList.findIndex(({ mode }) => mode === 'VIA_PC');

test('the models are loaded once the cloud answers', async () => {
  line.fault = () => 'cut';
  await initAllManuList();
  expect(allManuList).toEqual([]);
  line.mend();
  await initAllManuList();
  const velwick = allManuList.find(({ manufacture }) => manufacture === 'VELWICK')?.list ?? [];
  expect(findModels(velwick, 'jet-desk 310', ({ model }) => model)).toEqual([
    { model: 'JetDesk 310', driver: 'velwick-pcl6' },
  ]);
});

test.each<[string, Partial<CloudPrinterRecord>, string]>([
  ['a maker', { manufactor: '' }, 'ConfigCloudPrinter.needsMaker'],
  ['a model', { productClass: '' }, 'ConfigCloudPrinter.needsModel'],
  ['its way to the network', { linkModeIndex: -1 }, 'ConfigCloudPrinter.needsLinkMode'],
  ['an address that a device can have', { printerIp: '224.0.0.1' }, 'components.needsIp'],
  ['its share name on the computer', { linkModeIndex: viaPc }, 'ConfigCloudPrinter.needsShareName'],
  ['a name', { labelName: ' ' }, 'ConfigCloudPrinter.needsLabel'],
])('without %s a printer is not sent', async (_, fields, text) => {
  const answer = await setCloudPrinter(false, { ...form(fields), groupId: office.nimboGroupId });
  expect(answer).toEqual({ code: -1, msg: I18n.t(text) });
  expect(line.requests).toEqual([]);
});

test('a printer is added once, even if the answer is lost', async () => {
  line.fault = (request) => (isSave(request) ? 'lost' : undefined);
  expect(await add()).toMatchObject({ label: 'Front desk', connectionType: 'VIA_SW' });

  let isSaved = false;
  line.fault = (request) => {
    const fault = isSave(request) ? 'lost' : isSaved ? 'cut' : undefined;
    isSaved ||= isSave(request);
    return fault;
  };
  const earlierSave = {};
  const addArchive = (labelName: string) =>
    savePrinter(office, emptyForm, form({ productClass: 'JetDesk 320', labelName }), earlierSave);
  await expect(addArchive('Archive')).rejects.toThrow();
  line.mend();
  await addArchive('Archive');
  // By another name it is still the same device.
  await addArchive('Store room');
  expect(await labels()).toEqual(['Front desk', 'Store room']);
});

test('an edit changes what the user has changed, and nothing else', async () => {
  const printer = await add({ linkModeIndex: viaPc, printerSharedName: 'LASER' });
  const firstPrinter = formOf(printer ?? {});
  expect(firstPrinter).toMatchObject({ linkModeIndex: viaPc, printerSharedName: 'LASER', printerId: printer?.id });
  const { documents } = sim.world.networks.find(({ lnid }) => lnid === office.lnid) ?? {};
  // A colleague has changed the printer.
  Object.assign(documents?.printers[0], { location: 'Hall', colour: true });
  const [form, earlierSave] = [{ ...firstPrinter, labelName: 'Reception' }, {}];
  line.fault = (request) => (isSave(request) ? { code: 5, msg: 'Busy' } : undefined);
  await expect(savePrinter(office, firstPrinter, form, earlierSave)).rejects.toThrow('Busy');
  line.mend();
  // And once more.
  Object.assign(documents?.printers[0], { location: 'Lobby' });
  await savePrinter(office, firstPrinter, form, earlierSave);
  expect(await readPrinters(office)).toEqual([
    { ...printer, label: 'Reception', location: 'Lobby', colour: true, clientQueue: 'LASER' },
  ]);
  if (printer) await removePrinter(office, printer);
  const late = savePrinter(office, firstPrinter, { ...firstPrinter, labelName: 'Late' });
  await expect(late).rejects.toThrow(I18n.t('ConfigCloudPrinter.printerGone'));
});

test('a printer is deleted even if the answer is lost, but not after a refusal', async () => {
  const printer = (await add()) as CloudPrinterEntry;
  line.fault = ({ method }) => (method === 'DELETE' ? { code: 7, msg: 'Not now' } : undefined);
  await expect(removePrinter(office, printer)).rejects.toThrow('Not now');
  line.fault = ({ method }) => (method === 'DELETE' ? 'lost' : undefined);
  await removePrinter(office, printer);
  expect(await labels()).toEqual([]);
});

test('a list that can’t be read is a failure; one without printers is empty', async () => {
  line.fault = () => ({ code: 5, msg: 'Busy' });
  await expect(readPrinters(office)).rejects.toThrow('Busy');
  line.fault = ({ route }) => (route.includes('/printer/list') ? { code: 0 } : undefined);
  expect(await readPrinters(office)).toEqual([]);
});

test('the shared link leads to the printers', async () => {
  const { shareUrl = '', shareCode } = await openSharing(office);
  expect(shareUrl).toContain('/pages/print/');
  const card = { shareUrl, shareCode, network: office };
  expect(createShareInfo(0, card)).toEqual({ type: 'text', description: shareUrl });
  const path = `/pages/index/index?sceneName=app&shareCode=&groupId=${office.nimboGroupId}`;
  expect(createShareInfo(1, { ...card, shareCode: '' })).toMatchObject({ type: 'miniProgram', path });
  expect([createShareInfo(2, card), createShareInfo(0, { ...card, shareUrl: undefined })]).toEqual([
    undefined,
    undefined,
  ]);
  line.fault = () => ({ code: 9, msg: 'Refused' });
  await expect(openSharing(office)).rejects.toThrow('Refused');
});

test.each([
  ['comes out', () => printerIp, 'FINISH'],
  ['fails where nobody is', () => '192.168.10.250', 'FAILED'],
])('a test page %s', async (_, address, end) => {
  const printer = await add({ printerIp: address() });
  const { jobId } = await printTestPage(office, printer?.id ?? '');
  const { documents } = sim.world.networks.find(({ lnid }) => lnid === office.lnid) ?? {};
  const job = documents?.printJobs.at(-1);
  job.at = sim.world.clock.now() + 60000;
  expect(await readPrintJob(office, jobId)).toMatchObject({ isRunning: true });
  job.at = 0;
  expect(await readPrintJob(office, jobId)).toEqual({ status: end, isRunning: false });
});
