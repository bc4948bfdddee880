import { commonDelay } from '#/core/helpers/time';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import * as tracking from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { files } from '#/platform/files';
import { useSimulator } from '#/testing/simulator';
import { saveCamera, toScreenRow } from './edit/cameraRows';
import { deliveryDay } from './edit/deliveryDay';
import { isCount } from './edit/entryForms';
import { addRow, removeRow, reportLists } from './edit/listRows';
import { saveReport, storeDate, storeLogo, titleForm } from './edit/reportForm';
import { reportKey } from './edit/reportParts';
import { makeReport } from './makeReport';
import {
  addDeliveryDeviceOverview,
  deleteDeliveryDeviceOverview,
  getDeliveryDeviceOverview,
  getDeliveryPdfInfo,
  getDeliveryTeamInfo,
  getDeliveryTitleInfo,
  getMonitorDevList,
  searchMonitorDevList,
  setDeliveryTeamInfo,
  setMonitorDev,
  updateDeliveryPdfInfo,
  updateDeliveryTitleInfo,
} from './reportCalls';

const sim = useSimulator();
const line = useFaultyLine(sim);
let office: NetworkRecord;

beforeAll(() => {
  for (const method of ['log', 'warn', 'debug'] as const) jest.spyOn(console, method).mockImplementation(() => {});
});
beforeEach(async () => {
  line.mend();
  configure({ edition: 'intl' });
  await signIn();
  office = networkOf(sim, 'maplestreet001');
  await updateDeliveryTitleInfo(office.nimboGroupId, { reportTitle: '', projectIntroduction: '' });
  line.mend();
});

const asked = (path: string, method = 'POST') =>
  line.requests.find((request) => request.method === method && request.route.includes(path))?.data;
const isOf =
  (path: string, method = 'GET') =>
  (request: SentRequest) =>
    request.method === method && request.route.includes(path);
const speak = (fields: object) =>
  store.dispatch(appActions.setNimboAuth({ ...store.getState().app.nimboAuth, ...fields }));

describe('making a report', () => {
  test('it is downloaded under the project’s name, and ends the creation once', async () => {
    const track = jest.spyOn(tracking, 'trackEvent');
    const network = { ...office, ovraCreateNetworkTime: Date.now() - 90000 };
    const first = await makeReport(network);
    const second = await makeReport(network);
    expect(first.path).toMatch(/^file:.*\/Maple Street Office\.pdf$/);
    expect(Buffer.from(await files.readBase64(first.path), 'base64').toString('latin1')).toMatch(/^%PDF-.*%%EOF\s*$/s);
    expect(second.id).not.toBe(first.id);
    expect(first.url).not.toContain(store.getState().app.nimboAuth?.key);
    const ends = track.mock.calls.filter(([event]) => event === eventRecords.evCreateNetworkProcessFinished);
    expect(ends).toEqual([[expect.anything(), expect.closeTo(90, -1), { network }]]);
    expect(network).toMatchObject({ hasReadDeliverReport: true });
  });

  test.each([
    ['zh', 'cn'],
    ['vi', 'vn'],
    ['en', 'en'],
    [undefined, undefined],
  ])('for the language %s the cloud is asked for %s', async (language, sent) => {
    speak({ language });
    await makeReport(office);
    expect(asked('/generatePdf')?.language).toBe(sent);
  });

  test('it includes only a finished check', async () => {
    const check = { code: 0, networkDiagnosisId: 'check-7' };
    for (const [state, diagnosisId] of [['CHECKING'], ['FINISH', 'check-7']] as const) {
      line.mend();
      line.fault = (request) => (isOf('/networkdiagnosis/')(request) ? { ...check, state } : undefined);
      await makeReport(office);
      expect(asked('/generatePdf')?.diagnosisId).toBe(diagnosisId);
    }
  });

  test('no title leads out of the folder', async () => {
    await updateDeliveryTitleInfo(office.nimboGroupId, { reportTitle: '../../Wi-Fi 1/2' });
    const { path } = await makeReport(office);
    expect(path.replace(files.documentFolder, '')).toMatch(/^reports\/\d+\/[^/\\]*Wi-Fi 1_2\.pdf$/);
  });

  test('a report that comes after the page was left does not replace a newer one', async () => {
    const { path } = await makeReport(office);
    await files.remove(path);
    const visit = new AbortController();
    line.fault = (request) => (isOf('exportPdf')(request) ? async () => visit.abort() : undefined);
    await expect(makeReport(office, visit.signal)).rejects.toThrow();
    expect(await files.exists(path)).toBe(false);
  });

  test('another project’s report of the same title does not replace it', async () => {
    const otherNetwork = networkOf(sim, 'harborview0001');
    for (const { nimboGroupId } of [office, otherNetwork])
      await updateDeliveryTitleInfo(nimboGroupId, { reportTitle: 'Wi-Fi' });
    expect((await makeReport(otherNetwork)).path).not.toBe((await makeReport(office)).path);
  });

  test.each([
    ['intl', 'EU', 'eu'],
    ['intl', 'SA', 'rest'],
    ['default', 'EU', 'cloud'],
  ] as const)('%s, %s: it is downloaded from the region of the account', async (edition, continent, place) => {
    const base = 'http://localhost:1';
    const get = jest.spyOn(files, 'download').mockImplementation(() => {
      throw new Error('Enough');
    });
    const { endpoints } = jest.requireActual<typeof import('#/core/settings')>('#/core/settings').settings;
    configure({ edition, endpoints: { ...endpoints, nimboEU: `${base}/eu`, nimboRealserver: `${base}/rest` } });
    speak({ continent });
    await expect(makeReport(office)).rejects.toThrow(I18n.t('deliveryReport.downloadReportFail'));
    expect(get.mock.calls[0]?.[0].url).toContain(`/${place}/service/api/delivery/exportPdf?access_token=`);
    get.mockRestore();
    configure({ endpoints });
  });

  test.each<[string, (request: SentRequest) => boolean, string]>([
    ['the cloud can’t make it', isOf('/generatePdf', 'POST'), 'Busy'],
    ['a page comes in its place', isOf('exportPdf'), 'deliveryReport.downloadReportFail'],
  ])('%s: it fails, and leaves no file', async (_, fails, reason) => {
    const { path } = await makeReport(office);
    await files.remove(path);
    line.fault = (request) => {
      if (!fails(request)) return undefined;
      return request.method === 'GET' ? '<h1>Sign in</h1>' : { code: 5, msg: 'Busy' };
    };
    await expect(makeReport(office)).rejects.toThrow(reason.includes('.') ? I18n.t(reason) : reason);
    expect(await files.exists(path)).toBe(false);
  });
});

describe('changing it', () => {
  const title = () => getDeliveryTitleInfo(office.nimboGroupId);
  /** Shows a report, and returns whether it has to be made anew. */
  const showReport = () => {
    queryClient.setQueryData(reportKey(office), {});
    return () => !!queryClient.getQueryState(reportKey(office))?.isInvalidated;
  };

  test('a colleague’s changes stay, and empty lines get their default', async () => {
    await updateDeliveryTitleInfo(office.nimboGroupId, {
      projectIntroduction: 'By a colleague',
      showSmartCheck: false,
    });
    await saveReport(office, { reportTitle: ' ', showMonitorInfo: true, rightsReserved: '' });
    expect(await title()).toMatchObject({
      reportTitle: 'Maple Street Office',
      projectIntroduction: 'By a colleague',
      ignoreDiagnoseWarn: false,
      containTeamInfo: true,
      containCctv: true,
      // Of the present day, since there was none.
      deliveryTime: expect.stringMatching(/T12:00:00.000Z$/),
    });
    expect((await getDeliveryPdfInfo()).rightsReserved).toBe(I18n.t('deliveryReport.copyright'));
  });

  test('the user reads a colleague’s introduction before he replaces it', async () => {
    const seen = [(await title()).projectIntroduction ?? ''];
    const write = (projectIntroduction: string, known?: string[]) => saveReport(office, { projectIntroduction }, known);
    await write('By another colleague');
    await expect(write('Mine', seen)).rejects.toThrow('By another colleague');
    await write('Mine', seen);
    // The user's own text doesn't count as a colleague's.
    await write('Mine, too', seen);
    expect((await title()).projectIntroduction).toBe('Mine, too');
  });

  test('unchanged fields are sent with their current values', async () => {
    const groupId = office.nimboGroupId;
    const kept = { title: 'Ours', introduction: 'Three floors', deliveryTime: '2026-05-04T12:00:00.000Z' };
    await updateDeliveryTitleInfo(groupId, { reportTitle: kept.title, projectIntroduction: kept.introduction });
    for (const write of [
      () => storeDate(office, new Date(kept.deliveryTime)),
      () => saveReport(office, { showProjectTeam: false }),
    ]) {
      line.mend();
      await write();
      expect(JSON.parse(JSON.stringify(asked('/title/info', 'PUT')))).toMatchObject(kept);
    }
  });

  test('a report that was dated at another time of day gets the day that its form shows', async () => {
    const deliveryTime = '2026-05-04T22:30:00.000Z';
    await updateDeliveryTitleInfo(office.nimboGroupId, { deliveryTime });
    await saveReport(office, { showProjectTeam: false });
    expect((await title()).deliveryTime).toBe(`${deliveryDay(deliveryTime)}T12:00:00.000Z`);
  });

  test('a slow upload of a logo or a date does not restore an old text', async () => {
    const picture = jest.spyOn(files, 'readBase64').mockResolvedValueOnce('iVBORw0KGgo=');
    await saveReport(office, { reportTitle: 'Old', rightsReserved: 'Old' });
    const isSlow = (request: SentRequest) =>
      request.data.logo || (request.method === 'PUT' && !('containTeamInfo' in request.data));
    line.fault = async (request) => {
      if (isSlow(request)) await commonDelay(500);
      return undefined;
    };
    const storing = [
      storeLogo(office, { path: 'logo.png', mime: 'image/png' }),
      storeDate(office, new Date(2031, 4, 6)),
    ];
    while (line.requests.filter(isSlow).length < storing.length) await commonDelay(10);
    await Promise.all([...storing, saveReport(office, { reportTitle: 'New', rightsReserved: 'New' })]);
    expect(await title()).toMatchObject({ reportTitle: 'New', deliveryTime: '2031-05-06T12:00:00.000Z' });
    expect(await getDeliveryPdfInfo()).toMatchObject({ rightsReserved: 'New', logo: expect.stringContaining('http') });
    picture.mockRestore();
  });

  test('a record that can’t be read is not written', async () => {
    line.fault = (request) => (isOf('/title/info')(request) ? { code: 5, msg: 'Busy' } : undefined);
    const refusal = `${I18n.t('deliveryReport.saveFail')}\nBusy`;
    await expect(saveReport(office, { reportTitle: 'New' })).rejects.toThrow(refusal);
    expect(asked('/title/info', 'PUT')).toBeUndefined();
  });

  test('if one record is refused, the other is stored all the same', async () => {
    line.fault = (request) => (isOf('/pdfinfo', 'POST')(request) ? { code: 5, msg: 'Busy' } : undefined);
    const typed = { reportTitle: 'New', rightsReserved: 'Ours' };
    const isOutdated = showReport();
    await expect(saveReport(office, typed)).rejects.toThrow(I18n.t('deliveryReport.saveFail'));
    expect((await title()).reportTitle).toBe('New');
    expect(isOutdated()).toBe(true);
  });

  test('after a lost answer, a row is neither added nor removed twice', async () => {
    const groupId = office.nimboGroupId;
    const row = { username: 'Ana', title: 'Planner', phone: '' };
    const send = () => setDeliveryTeamInfo({ groupId, ...row });
    const rows = async () => (await getDeliveryTeamInfo(groupId)).list;
    line.fault = (request) => (isOf('/team/info', 'POST')(request) ? 'lost' : undefined);
    let isOutdated = showReport();
    for (const form of [{}, {}]) await addRow(form, office, reportLists.team, row, send);
    expect(isOutdated()).toBe(true);
    // The user can add the same row twice.
    const [first, second] = (await rows()) ?? [];
    expect([first, second]).toMatchObject([row, row]);
    line.mend();
    line.fault = ({ count }) => (count ? undefined : 'half');
    expect(await rows()).toEqual([first, second]);
    line.fault = (request) => (isOf('/team/info', 'DELETE')(request) ? 'lost' : undefined);
    isOutdated = showReport();
    await removeRow(office, reportLists.team, first?.id ?? '', 'deliveryReport.deleteTeamMembersFail');
    expect(await rows()).toEqual([second]);
    expect(isOutdated()).toBe(true);
  });

  test('only the changed fields of a camera are stored', async () => {
    const groupId = office.nimboGroupId;
    const cameras = async () => (await getMonitorDevList(groupId)).list ?? [];
    const typed = { manufacture: 'Velwick', productClass: 'VD-420', productType: '', count: '2', remark: 'Gate' };
    await saveCamera({}, office, {}, { ...typed, remarkId: 1 });
    const [before] = await cameras();
    if (!before) throw new Error('no camera');
    const opened = toScreenRow(before);
    await setMonitorDev(groupId, { groupId, data: { ...before, remark: 'Yard', remarkId: 2 } });
    await saveCamera({}, office, opened, { ...opened, count: '4', remarkId: 1 });
    const kept = { ...before, amount: 4, remark: 'Yard', remarkId: 2 };
    expect(await cameras()).toEqual([kept]);
  });

  test('without stored switches, a report shows all but the cameras', () =>
    expect(titleForm(office, {})).toEqual({
      reportTitle: 'Maple Street Office',
      projectIntroduction: '',
      showProjectTeam: true,
      showSmartCheck: true,
      showPortUnAndDownLink: true,
      showMonitorInfo: false,
    }));

  test('a logo that can’t be read is not sent', async () => {
    await expect(updateDeliveryPdfInfo({ path: 'file:///cache/gone.png', mime: 'image/png' })).rejects.toThrow();
    expect(line.requests).toEqual([]);
  });

  test('only devices that were added by hand can be deleted', async () => {
    const groupId = office.nimboGroupId;
    await addDeliveryDeviceOverview({ groupId, productClass: 'Rack', productType: 'SWITCH', amount: 2 });
    const { list = [] } = await getDeliveryDeviceOverview(groupId);
    const deleted = await Promise.all(list.map(({ id }) => deleteDeliveryDeviceOverview(groupId, id)));
    expect(deleted.filter(({ success }) => success)).toHaveLength(1);
    expect((await getDeliveryDeviceOverview(groupId)).list).toEqual(list.slice(0, -1));
  });

  test('a search encodes the typed text', async () => {
    await searchMonitorDevList();
    await searchMonitorDevList({ keyword: 'A&type=B', mfrs: 'Vel wick' });
    expect(line.requests.map(({ route }) => route)).toEqual([
      '/intanalysis/cctv/search?keyword=',
      '/intanalysis/cctv/search?keyword=A%26type%3DB&mfrs=Vel%20wick',
    ]);
  });

  test('there are 1 to 10000 devices of a model', () =>
    expect(['0', '1', '10000', '10001', '1.5', ''].filter(isCount)).toEqual(['1', '10000']));
});
