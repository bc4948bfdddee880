/*
 * Runs the cloud services against a scripted cloud and checks what callers get, what the store
 * holds afterwards and which requests went out. A test puts a function into `wire.reply`, often
 * through `answer`; it sees a request and returns the cloud's reply, while `wire.requests` lists
 * what was sent. Some replies change the store before they return, which puts a sign-out or a
 * change of network in the middle of a call. Tests that leave tunnels in the shared store delete
 * them at the end.
 */
import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { analytics } from '#/platform/analytics';
import { getRadioChannelList } from '#/services/radioChannelList';
import { appPost } from './appPlatform';
import { recordAuthProfile } from './authProfile';
import { cleanClients, getAllCurrentUserListDetailFromNimbo } from './clients';
import { cloudCall, failText, moveToData } from './cloudCall';
import { quotedJson, webcliSendCommand } from './commandRelay';
import { checkCustomerBindProviderAuth } from './customerBind';
import { getPykDeviceStatus } from './deviceCare';
import { fetchKUMAACDeviceInfo, getDeviceInfoFromNimbo } from './devices';
import { getNimboAllDeviceTypeMap } from './deviceTypes';
import { startOffDevTestFromNimbo, startOffDevTestReceiveFromNimbo } from './offlineDiagnosis';
import { type SceneConfigRecord, setNetworkSceneConfig } from './sceneRecord';
import { getSchemeCenter } from './schemes';
import {
  getArticleList,
  getCurrentUserListDetailFromKUMAAC,
  getProductClassStatisticFromNimbo,
  isWebTunnelAliable,
} from './spare';
import { getDefaultTenantId } from './tenants';
import { createTunnelService, waitTunnelReady } from './tunnels';
import { checkStoredWebTunnel, createMasterDeviceWebTunnel, storedTunnels } from './webTunnels';
import { login, useWire } from './wire.fixture';

// Jest moves this call above the imports, so the services load the replaced helper. A
// `commonDelay` of whatever length becomes `commonDelay(1)`; the other time helpers stay real.
jest.mock('#/core/helpers/time', () => {
  const time = jest.requireActual('#/core/helpers/time');
  return { ...time, commonDelay: () => time.commonDelay(1) };
});

const wire = useWire();
const net = { lnid: 'L1', nimboGroupId: 42, tenantId: 5 };
const offline = 'No answer. Check the connection and try again.';

/** Sets the answers by a part of the route. The answers in a list are sent in turn, and the last one is repeated. */
const answer = (table: Record<string, unknown>) => {
  // The first key of the table that occurs in the route wins, so a more exact key must stand
  // before a broader one. A route that fits no key gets a bare `{ code: 0 }`, a success without
  // data.
  wire.reply = ({ route }) => {
    const name = Object.keys(table).find((part) => route.includes(part)) ?? '';
    const answers = table[name];
    if (!Array.isArray(answers)) return answers ?? { code: 0 };
    // `shift` takes answers out of the caller's own list until one is left, so `[a, b]` gives a,
    // b, b and so on.
    return answers.length > 1 ? answers.shift() : answers[0];
  };
};

test('a result tells what the cloud said, and success only for code 0', async () => {
  const row = () => ({ method: 'GET', route: '/x', failure: failText('common.failed') }) as const;
  // The cloud claims success beside code 3, and the result must still say false.
  wire.reply = () => ({ code: 3, msg: 'no', success: true, data: 1 });
  expect(await cloudCall(row)()).toEqual({ code: 3, msg: 'no', success: false, data: 1 });
  // `moveToData` gathers everything but `code` and `msg` under `data`, so the cloud's own
  // `success: true` can't be mistaken for the outcome.
  expect(await cloudCall(row, moveToData)()).toEqual({
    code: 3,
    msg: 'no',
    success: false,
    data: { success: true, data: 1 },
  });
  expect(await getProductClassStatisticFromNimbo(net)).toMatchObject({ success: true });
  // A null reply counts as no answer: the code becomes -1, and the text is the row's own `failure`
  // or the one about the connection.
  wire.reply = () => null;
  expect(await cloudCall(row)()).toEqual({ code: -1, msg: 'Failed', success: false, isUnanswered: true });
  expect(await getDeviceInfoFromNimbo('G1')).toMatchObject({ code: -1, msg: offline, success: false });
  expect(await getPykDeviceStatus('B1')).toMatchObject({ netErr: true, msg: offline, success: false });
  // `appPost` goes by `status_code`, so 3 fails although `code` is 0. Without a message in the
  // answer, `msg` is an empty string.
  wire.reply = () => ({ code: 0, status_code: 3 });
  expect(await appPost({}, '/x')).toMatchObject({ success: false, msg: '' });
});

test('an account without a tenant of its own has no default tenant', async () => {
  answer({ tenants: { code: 0, list: [{ id: 9, userType: 'SHARE' }] } });
  await expect(getDefaultTenantId()).rejects.toThrow('no default organisation');
  answer({
    tenants: {
      code: 0,
      list: [
        { id: 9, userType: 'SHARE' },
        { id: 8, userType: 'SUB' },
      ],
    },
  });
  // Id 8 is chosen although it comes second: the type decides, not the place in the list.
  expect(await getDefaultTenantId()).toBe(8);
});

test('stored device types are kept after a failed read', async () => {
  wire.reply = () => ({ code: 0, list: [{ deviceModel: 'A' }] });
  expect(Object.keys(await getNimboAllDeviceTypeMap())).toEqual(['A']);
  // Code 5 brings no list and must not empty the stored map. The count of two requests proves that
  // `true` asked the cloud again.
  wire.reply = () => ({ code: 5 });
  expect(Object.keys(await getNimboAllDeviceTypeMap(true))).toEqual(['A']);
  expect(wire.requests).toHaveLength(2);
});

test("clients are named and sorted, and the maker's own devices are left out", async () => {
  const list = [
    { mac: '1', sn: 'A', rssi: '-40', userName: 'unknown' },
    { mac: '2', sn: 'A', rssi: 'none', userName: 'Tablet' },
    { mac: '3', sn: 'B', rssi: '-70', userName: 'Phone', alias: 'Ann' },
    { mac: '4', sn: 'B', rssi: '-10', manufacture: 'Tolvar' },
  ];
  wire.reply = () => ({ code: 0, list });
  const sorted = await getAllCurrentUserListDetailFromNimbo(net, true);
  // The order 3, 1, 2 is that of -70, -40 and then the `rssi` that is no number. The fourth client
  // is left out because of its `manufacture`.
  expect(sorted.list?.map(({ mac }) => mac)).toEqual(['3', '1', '2']);
  // `unknown` becomes an empty name. A client without an alias gets its name as one, but the third
  // client keeps the alias it has.
  expect(cleanClients(list)).toMatchObject([{ userName: '' }, { alias: 'Tablet' }, { alias: 'Ann' }]);
  expect(await getAllCurrentUserListDetailFromNimbo(net, false, { sn: 'B' })).toMatchObject({ list: [{ mac: '3' }] });
  wire.reply = () => ({ code: 0 });
  expect(await getAllCurrentUserListDetailFromNimbo(net)).toMatchObject({ success: false, msg: expect.any(String) });
});

test('devices behind an access controller are joined to the others', async () => {
  const controller = { serialNumber: 'C1', productType: 'AC' };
  // Each answer holds one device but counts two, so the reader has to ask a second time to get F2.
  const fit = ['F1', 'F2'].map((acSn) => ({ code: 0, totalCount: 2, list: [{ acSn, softVersion: 'V2' }] }));
  answer({
    'product_type=AC': { code: 0, deviceList: [controller] },
    '=ALL': { code: 0, deviceList: [controller], totalCount: 1 },
    fit_ap: fit,
  });
  // The total is the controller plus the two devices counted behind it, 1 + 2 = 3. `acSn` becomes
  // `serialNumber`, as in the other devices.
  expect(await fetchKUMAACDeviceInfo(net, {})).toMatchObject({
    success: true,
    totalCount: 3,
    deviceList: [
      { devMode: 'AC' },
      { serialNumber: 'F1', softwareVersion: 'V2', apMode: 'FIT', commonType: 'AP', productClass: 'AP' },
      { serialNumber: 'F2' },
    ],
  });
  answer({ 'product_type=AC': { code: 0, deviceList: [controller] }, '=ALL': { code: 9, msg: 'busy' } });
  expect(await fetchKUMAACDeviceInfo(net, {})).toEqual({ success: false, msg: 'busy' });
  // The `fit_ap` list is refused in both cases below, and only the controller's state differs. If
  // it is off, the refusal is passed over; if it is on, the call fails, since its devices would
  // otherwise be missing unnoticed.
  const refusing = (onlineStatus: string) =>
    answer({ devices: { code: 0, deviceList: [{ ...controller, onlineStatus }] }, fit_ap: { code: 9, msg: 'busy' } });
  refusing('OFF');
  expect(await fetchKUMAACDeviceInfo(net, {})).toMatchObject({ success: true, deviceList: [{ devMode: 'AC' }] });
  refusing('ON');
  expect(await fetchKUMAACDeviceInfo(net, {})).toMatchObject({ success: false, msg: 'busy' });
  answer({ devices: { code: 0, deviceList: [controller] }, sta: { code: 9, msg: 'busy' } });
  expect(await getCurrentUserListDetailFromKUMAAC(net)).toMatchObject({ success: false, msg: 'busy' });
});

describe('tunnels', () => {
  // A tunnel takes two steps: `create` gives an id, and `app_get_tunnel` then tells with `finish`
  // that the attempt is over.
  const open = (tunnel: object) => ({
    create: { code: 0, data: { id: 'T1' } },
    app_get_tunnel: { code: 0, data: { finish: true, tunnelId: 'T1', ...tunnel } },
  });
  const service = () => createTunnelService('G1', '192.168.1.9', 'UNKOWN', 80, 1, 30000);

  test('a tunnel that could not be set up is no success', async () => {
    // `finish` doesn't mean that the tunnel stands. A `failCode` of 0 passes, while 7 becomes code
    // 1000 with `failMsg` as the message.
    answer(open({ failCode: 0, ip: '1.2.3.4' }));
    expect(await service()).toMatchObject({ code: 0, data: { ip: '1.2.3.4' } });
    answer(open({ failCode: 7, failMsg: 'nobody there' }));
    expect(await service()).toMatchObject({ code: 1000, msg: 'nobody there', data: { failCode: 7 } });
    answer({ create: { code: 0, data: { tunnelStatus: 'CLOSED' }, msg: 'offline' } });
    expect(await service()).toEqual({ code: 1000, msg: 'offline' });
  });

  test('the wait ends after its tries, whatever the cloud says', async () => {
    // Code 5 doesn't end the wait, so the tries must. The limit 2 allows three requests, and the
    // error names that count.
    wire.reply = () => ({ code: 5 });
    await expect(waitTunnelReady('G1', 'T1', 2, { stop: false })).rejects.toThrow('3 tries');
    expect(wire.requests).toHaveLength(3);
    expect(await waitTunnelReady('G1', 'T1', 2, { stop: true })).toBeUndefined();
  });

  /**
   * Three main devices; `offline` can't be reached, and `meanwhile` is called while the tunnel to the last is opened.
   */
  const mainDevices = (offline: string, meanwhile: () => void) => {
    const place = { ip: '10.0.0.1', port: 1, webPwd: 'x' };
    const masters = ['M1', 'M2', 'M3'].map((serialNumber) => ({ serialNumber, onlineStatus: 'ON' }));
    // The list is returned empty and fills while requests come in, so read it only after
    // `settled`.
    const closed: unknown[] = [];
    wire.reply = ({ road, route, data }) => {
      const { sn, tunnelId } = (data ?? {}) as { sn?: string; tunnelId?: string };
      if (route.includes('masters')) return { code: 0, deviceList: masters, masterCount: 3 };
      if (route.includes('destroy')) closed.push(tunnelId);
      // `meanwhile` runs before this request is answered, so its changes are in the store when the
      // caller gets the tunnel to M3.
      if (route.includes('app_get') && sn === 'M3') meanwhile();
      if (route.includes('create') && sn === offline) return { code: 8, msg: 'offline' };
      if (route.includes('create')) return { code: 0, data: { id: sn } };
      if (route.includes('app_get')) return { code: 0, data: { finish: true, tunnelId: sn, ...place } };
      return road ? { code: 0 } : { code: 0, data: { sid: 's' } };
    };
    return closed;
  };

  const storedSns = () => storedTunnels()?.webTunnel.map(({ serialNumber }) => serialNumber);
  // The calls return without waiting for their closing requests; 50 ms of real time lets these
  // arrive.
  const settled = () => new Promise((resolve) => setTimeout(resolve, 50));

  test('if a main device can’t be reached, the tunnels to the others are closed, except one that a tool uses', async () => {
    const closed = mainDevices('M2', () => {});
    expect(await createMasterDeviceWebTunnel(net)).toEqual({ code: -1, msg: 'No main device is online.' });
    await settled();
    expect([storedSns(), closed]).toEqual([[], ['M1', 'M3']]);

    // While M3's tunnel is being opened, a second call asks for M1 alone. The failure of M2 must
    // then leave M1 stored and open, and only M3 is closed.
    const closedBesideTool = mainDevices('M2', () => void createMasterDeviceWebTunnel(net, 'M1'));
    expect(await createMasterDeviceWebTunnel(net)).toMatchObject({ code: -1 });
    await settled();
    expect([storedSns(), closedBesideTool]).toEqual([['M1'], ['M3']]);
    store.dispatch(appActions.delWebTunnel());
  });

  test('only the stored tunnel that no longer works is closed', async () => {
    const closed = mainDevices('', () => {});
    const reply = wire.reply;
    wire.reply = (request) =>
      request.route.includes('app_get') && /T2/.test(JSON.stringify(request.data)) ? { code: 8 } : reply?.(request);
    // The stored ids are T1 to T3, while newly opened tunnels would be named M1 to M3, so `closed`
    // shows that the stored one was closed.
    const stored = ['M1', 'M2', 'M3'].map((serialNumber, index) => ({
      serialNumber,
      tunnelInfo: { tunnelId: `T${index + 1}`, weburl: 'http://10.0.0.1:1', webPwd: 'x' },
    }));
    store.dispatch(appActions.setWebTunnel({ nimboGroupId: 42, webTunnel: stored }));
    expect(await checkStoredWebTunnel(net)).toBe(false);
    await settled();
    expect([storedSns(), closed]).toEqual([['M1', 'M3'], ['T2']]);
    store.dispatch(appActions.delWebTunnel());
  });

  test('once the user has gone on to another network, its tunnels stay, and a late one is closed', async () => {
    const next = { nimboGroupId: 43, webTunnel: [{ serialNumber: 'N1', tunnelInfo: { tunnelId: 'N1' } }] };
    const goOn = () => void store.dispatch(appActions.setWebTunnel(next));
    // The network changes while M3 is being opened. Storing the finished tunnel would overwrite
    // those of network 43, so it is closed and the call fails.
    const closed = mainDevices('', goOn);
    expect(await createMasterDeviceWebTunnel(net, 'M3')).toMatchObject({ code: -1 });
    await settled();
    expect([store.getState().app.webTunnel, closed]).toEqual([next, ['M3']]);

    const lost = { serialNumber: 'M3', tunnelInfo: { tunnelId: 'M3' } };
    // The same race for the check of a stored tunnel: what it finds out about network 42 must not
    // touch the entry of 43.
    store.dispatch(appActions.setWebTunnel({ nimboGroupId: 42, webTunnel: [lost] }));
    wire.reply = () => {
      goOn();
      return { code: 0 };
    };
    expect(await isWebTunnelAliable(net)).toMatchObject({ code: -1 });
    expect(store.getState().app.webTunnel).toEqual(next);
    store.dispatch(appActions.delWebTunnel());
  });

  test('signing out while tunnels are opened leaves none for the next user', async () => {
    // Somebody is signed in again before M3's answer comes, so finding a login isn't enough; it
    // must be the one that the call began with.
    mainDevices('', () => {
      store.dispatch(appActions.clearAccount());
      store.dispatch(appActions.setNimboAuth({ ...login, key: 'next' }));
    });
    expect(await createMasterDeviceWebTunnel(net)).toMatchObject({ code: -1 });
    expect(store.getState().app.webTunnel).toEqual({});
  });
});

describe('the search for offline devices', () => {
  // The question mark makes the first key fit only the request that starts the job, not the one
  // for its list. An echo given as an array holds an entry for each main device; a single object
  // is wrapped into one.
  const job = (...echoes: object[]) => ({
    'web_cli_echo?': { code: 0, jobId: 'J1' },
    'web_cli_echo/list': echoes.map((echo) => ({ code: 0, webCliEchoList: Array.isArray(echo) ? echo : [echo] })),
  });
  const said = (response: string, status = 'FINISH') => ({ status, cliResponseList: [{ command: '', response }] });

  // In the first case, `FINISH` with an empty response doesn't end the wait; only the third answer
  // does. In the second, code 1 from the device means that a search already runs, which counts as
  // a start. `FAILD` is passed on as the message in this spelling.
  test.each([
    {
      name: 'waits for the answer',
      echoes: [said('', 'EXECUTING'), said(''), said('{"code":0}')],
      status: { code: 0, success: true },
    },
    { name: 'goes on with one that runs already', echoes: [said('{"code":1}')], status: { code: 0, success: true } },
    {
      name: 'ends with a job that failed',
      echoes: [said('', 'FAILD')],
      status: { code: 0, success: false, msg: 'FAILD' },
    },
    { name: 'ends when no device answers', echoes: [[]], status: { code: -1, success: false } },
  ])('the start $name', async ({ echoes, status }) => {
    answer(job(...echoes));
    const { errorMsg, webcliTimeout } = await startOffDevTestFromNimbo(['M1']);
    expect(errorMsg).toMatchObject(status);
    expect(webcliTimeout).toEqual(status.success ? expect.any(Number) : undefined);
  });

  test('a cancelled diagnosis ends without a status', async () => {
    // The job stays `EXECUTING`, so no answer can end these calls. Both hold the same `stopFlag`
    // object, so setting its field reaches both.
    answer(job(said('', 'EXECUTING')));
    const run = { stopFlag: { stop: false } };
    const runs = [startOffDevTestFromNimbo(['M1'], run), startOffDevTestReceiveFromNimbo(['M1'], Date.now(), run)];
    run.stopFlag.stop = true;
    expect(await Promise.all(runs)).toEqual([{ errorMsg: undefined }, { errorMsg: undefined }]);
  });

  test('the results of all main devices are joined, but an unreadable one discards them all', async () => {
    const report = (time: number, ...foundDevices: object[]) =>
      said(JSON.stringify({ diagTime: time, diag_info: foundDevices }));
    const first = report(1, { sn: 'A', fault: [1] }, { sn: 'B' });
    const second = report(2, { sn: 'A', fault: [2] });
    // Both reports have device A, and the one with the later `diagTime`, 2, wins. B is only in the
    // first and is kept.
    const joined = { diagTime: 2, diag_info: [{ sn: 'A', fault: [2] }, { sn: 'B' }] };
    const well = { code: 0, msg: '', success: true };
    const collect = (since = Date.now()) => startOffDevTestReceiveFromNimbo(['M1', 'M2'], since);
    answer(job([first, said('', 'EXECUTING')], [first, second]));
    expect(await collect()).toEqual({ errorMsg: well, dataList: { ...joined, missing: 0 } });
    answer(job([said('', 'FAILD'), first, second]));
    expect(await collect()).toEqual({ errorMsg: well, dataList: { ...joined, missing: 1 } });
    // A start 35001 ms ago is beyond the time allowed, so the busy device counts as missing and
    // the report that came is returned.
    answer(job([first, said('', 'EXECUTING')]));
    expect(await collect(Date.now() - 35001)).toMatchObject({ errorMsg: well, dataList: { missing: 1 } });
    // A response of only a line break counts as a missing report. Text that isn't JSON, as in the
    // next case, discards the good report too and leaves no `dataList`.
    answer(job([first, said('\n')]));
    expect(await collect()).toMatchObject({ errorMsg: { code: 1 }, dataList: { missing: 1 } });
    answer(job([first, said('<html>')]));
    expect(await collect()).toEqual({ errorMsg: well });
    answer(job(said('\n{"diag_info":[]}')));
    expect(await startOffDevTestReceiveFromNimbo(['M1'], Date.now())).toMatchObject({
      errorMsg: { code: 1, success: false },
    });
    // Past the time and without a report the call fails, although its code is 0, so callers must
    // look at `success`.
    answer(job(said('', 'EXECUTING')));
    expect(await startOffDevTestReceiveFromNimbo(['M1'], Date.now() - 35001)).toMatchObject({
      errorMsg: { code: 0, success: false, msg: expect.stringContaining('too long') },
    });
  });
});

test('a command line sends its time-out in seconds and its data in quotes', async () => {
  await webcliSendCommand(['G1'], [`x ${quotedJson({ name: "Ann's" })}`], 15000, 'any');
  expect(wire.requests).toMatchObject([
    {
      road: 'nimbo4',
      route: '/ovraapp/webcli/execcli?accessKey=key&userFlag=flag',
      data: { timeOut: 15, mode: 'EXEC', commands: [`x '{"name":"Ann\\u0027s"}'`] },
    },
  ]);
  expect(await webcliSendCommand(['G1'], [])).toMatchObject({ success: false });
  expect(wire.requests).toHaveLength(1);
  const dispatched = jest.spyOn(store, 'dispatch');
  // This answer means that the login has ended: the caller gets the text for that, not the
  // cloud's.
  wire.reply = () => ({ code: 2, msg: 'access key missing' });
  expect(await webcliSendCommand(['G1'], ['x'])).toEqual({
    success: false,
    msg: I18n.t('cloudCommon.sessionNotValid'),
  });
  expect(dispatched).toHaveBeenCalledWith(appActions.keyExpire());
});

test('scene records sent at the same time are all kept, and refused ones are marked', async () => {
  wire.reply = ({ data }) => ({ status_code: (data as { scene: string }).scene === 'hotel' ? 0 : 4, status_msg: '' });
  const records: SceneConfigRecord[] = ['hotel', 'office', 'home'].map((scene) => ({ lnid: `L-${scene}`, scene }));
  // The three calls change one stored list. If each read it, added its record and wrote it back
  // regardless of the others, the last write would drop records.
  await Promise.all(records.map((record) => setNetworkSceneConfig(record)));
  const keptRecords = await kvStorage.readData<SceneConfigRecord[]>('localSceneCfgList');
  expect(Object.fromEntries(keptRecords.map(({ lnid, hasUpload }) => [lnid, hasUpload]))).toEqual({
    'L-hotel': true,
    'L-office': false,
    'L-home': false,
  });
  // A record without a time gets the current time.
  await setNetworkSceneConfig({ lnid: 'L-home', scene: 'office', configTime: 1 });
  await setNetworkSceneConfig({ lnid: 'L-home', scene: 'hotel' });
  expect((await kvStorage.readData<SceneConfigRecord[]>('localSceneCfgList')).map(({ scene }) => scene)).toEqual([
    'hotel',
    'office',
    'hotel',
  ]);
});

test("the cloud's channels depend on country and width", async () => {
  // The first answer gives the country and widths, and the channels are then read under the
  // country's code in lower case. Width 20 picks `channel2g20`, whose empty text gives an empty
  // list without `auto`. Width `auto` picks `channel5g80`, so `36,149` becomes `auto`, 36 and 149.
  answer({
    width: { code: 0, countryCode: 'US', bandWidthRadio1: '20', bandWidthRadio2: 'auto' },
    'us/outdoor': { code: 0, channel2g20: '', channel5g80: '36,149' },
  });
  expect(await getRadioChannelList(net, true, undefined, undefined, true)).toEqual({
    success: true,
    data: { radioList24: [], radioList5: ['auto', '36', '149'] },
  });
});

test('the right to act as a provider changes only on a clear answer', async () => {
  wire.reply = () => ({ code: 0, data: { isPermission: true } });
  await checkCustomerBindProviderAuth();
  expect(store.getState().app.providerPermission).toBe(true);
  wire.reply = () => null;
  expect(await checkCustomerBindProviderAuth()).toMatchObject({ success: false });
  expect(store.getState().app.providerPermission).toBe(true);
  // Code 0 without data is an answer and counts as no permission, unlike the null above, which
  // left the stored value as it was.
  wire.reply = () => ({ code: 0 });
  await checkCustomerBindProviderAuth();
  expect(store.getState().app.providerPermission).toBe(false);
});

test('an answer that comes after the login has ended is not stored for the next user', async () => {
  store.dispatch(appActions.setHomeData({ focusCard: { list: [{ listApi: '/articles' }] } }));
  const identify = jest.spyOn(analytics, 'identify');
  const readStored = () => {
    const { app, home } = store.getState();
    return [app.providerPermission, app.schemeCenter, home.articleList];
  };
  const before = readStored();
  // The login changes before the answer is returned, so the answer belongs to a user who is gone.
  // The next round signs the first one in again.
  wire.reply = () => {
    store.dispatch(appActions.setNimboAuth({ ...login, key: 'next' }));
    return { code: 0, data: { isPermission: true, count: 1, list: [{ title: 'For Ann' }] } };
  };
  for (const read of [checkCustomerBindProviderAuth, getSchemeCenter, getArticleList, recordAuthProfile]) {
    store.dispatch(appActions.setNimboAuth(login));
    await read();
  }
  // Without this count, the test would also pass if the calls sent nothing and so had nothing to
  // store.
  expect(wire.requests.length).toBeGreaterThanOrEqual(4);
  expect(readStored()).toEqual(before);
  expect(identify).not.toHaveBeenCalled();
});
