import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { connectTelemetry, outside } from '#/core/telemetry/outside';
import { normalizeRecordParams } from '#/core/telemetry/recordParams';
import { trackEvent, trackPage } from '#/core/telemetry/trackEvent';
import { analytics } from '#/platform/analytics';

const track = jest.spyOn(analytics, 'track').mockImplementation(() => {});

beforeAll(() => {
  store.dispatch(appActions.setNimboAuth({ account: 'me', userFlag: 'u1', key: 'login-key' }));
  connectTelemetry({ ...outside, buildNetworkRecord: () => ({ lnid: 'n1' }) } as never);
});
beforeEach(() => track.mockClear());

const trackedAttributes = () => track.mock.calls[0]?.[1];

describe('trackEvent', () => {
  test.each([
    [() => trackEvent(eventRecords.evEnterApp, { type: 1 }), { name: '进入APP', type: undefined }],
    [
      () => trackEvent(eventRecords.evClickCloseScene, { name: 'Night', key: 'night' }),
      { name: 'Night', key: 'night' },
    ],
    [
      () => trackEvent(eventRecords.evMakeNewScheme, { name: 'mine', from: 2 }),
      { name: '点击创建新方案按钮', from: 2 },
    ],
    [() => trackEvent(eventRecords.ChangeNetSet, 'DHCP'), { name: 'DHCP' }],
    [() => trackEvent(eventRecords.evExportScheme, false), { name: '导出方案报价', result: false }],
    [() => trackEvent(eventRecords.TimeSearch, 12), { count: 1, interval: 12 }],
    [() => trackEvent(eventRecords.evSceneCfgAllDevOnline, { workId: 'x', n: 1 }), { workId: 'sceneApp', n: 1 }],
  ])('builds the attributes of each kind of event (%#)', (act, expected) => {
    act();
    const { type, ...rest } = { type: undefined, ...trackedAttributes() };
    expect({ ...rest, type }).toMatchObject(expected);
    expect(trackedAttributes()?.recordName).toBe(trackedAttributes()?.name);
    expect(trackedAttributes()).toMatchObject({ next: 'unknown', account: 'me', userFlag: 'u1' });
  });

  test('each item names the one before it', () => {
    trackEvent(eventRecords.evActive);
    trackPage('Project', { lnid: 'n1' });
    expect(track.mock.calls[1]).toEqual(['Project', expect.objectContaining({ last: 'evActive', lnid: 'n1' })]);
  });
});

test('normalizeRecordParams flattens records and leaves out secrets and live objects', () => {
  const params = {
    devices: [1, 2],
    item: { online: 0, sn: 'G1', parts: {}, kestroPassword: 'geheim' },
    page: 0,
    title: 'Ports',
    network: { lnid: 'n1', nimboGroupId: 4, ssidPassword: 'geheim' },
    nimboAuth: { userFlag: 'u2', key: 'geheim' },
    onBack: () => {},
    sid: 'geheim',
  };
  expect(normalizeRecordParams(params)).toEqual({
    devices_len: 2,
    item_online: 0,
    item_sn: 'G1',
    title: 'Ports',
    lnid: 'n1',
    groupId: 4,
    nimboAuth_userFlag: 'u2',
    account: 'me',
    userFlag: 'u1',
  });
  expect(normalizeRecordParams(null)).toEqual({});
});
