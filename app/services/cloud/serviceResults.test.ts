/*
 * Checks what callers get back from the cloud services when an answer is good, refused, incomplete
 * or absent, and how often the polling services ask and wait. A test sets `wire.reply`, calls a
 * service and looks at its result, at the requests in `wire.requests` or at the store; a reply of
 * null means that nobody answered. Waiting is replaced by a list of the lengths asked for, so ten
 * polls take no time and can still be counted.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { type AccessCtrlConfig, getAccessCtrl, setAccessCtrl } from './accessControl';
import { sendCodeLoinMsg } from './accountInfo';
import { getUserXy } from './agreements';
import { getGuardUserAppInfo } from './childGuard';
import { cloudGetRepeaterStatus, cloudSetZoMesh } from './deviceState';
import { getRecommendUpgradeList } from './devices';
import { getValueImg } from './publishedContent';
import { getWimStaList } from './routerClients';
import { getSceneDefaultItem, setPersistentconnect, setSceneConfig } from './sceneConfig';
import { getSchemeCenter } from './schemes';
import { getArticleList, getSchemeList, getWirelessMacFilter } from './spare';
import { withTenant } from './tenants';
import { getVpnUser, updateVpnUser } from './vpn';
import { wechatBind, wechatFirstlogin, wechatLoginBind, wechatRegister } from './wechat';
import { useWire } from './wire.fixture';

const delays: number[] = [];
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: async (ms: number) => void delays.push(ms),
}));
beforeEach(() => void delays.splice(0));

const wire = useWire();
/**
 * What a call without a failure text of its own reports when nobody answers, such as
 * setPersistentconnect.
 */
const offline = 'No answer. Check the connection and try again.';

test('a reply that may have a field `data` of its own moves into `data` as a whole', async () => {
  wire.reply = () => ({ code: 0, msg: 'ok', data: [1], more: 2 });
  expect(await getSceneDefaultItem(42, 'HOTEL')).toEqual({
    code: 0,
    msg: 'ok',
    success: true,
    data: { data: [1], more: 2 },
  });
});

test('some operations fail with a text of their own', async () => {
  wire.reply = () => null;
  expect(await setSceneConfig(42, 'HOTEL', '', {})).toEqual({
    code: -1,
    msg: 'The scene could not be set up.',
    success: false,
    isUnanswered: true,
  });
  // `toEqual` fails on an extra field, so these answers have no `code`, unlike the one above with
  // its -1.
  const silent = { success: false, isUnanswered: true };
  expect(await setPersistentconnect(42, 'G1')).toEqual({ ...silent, msg: offline });
  expect(await getWirelessMacFilter(42)).toEqual({ ...silent, msg: 'The data could not be read.' });
  expect(await getValueImg()).toEqual({ ...silent, msg: offline, netErr: true });
  expect(await sendCodeLoinMsg('199')).toEqual({ ...silent, msg: offline });
  // Here the cloud does answer, so `isUnanswered` is missing; its own text is replaced by an empty
  // one.
  wire.reply = () => ({ code: 9, msg: 'no such number' });
  expect(await sendCodeLoinMsg('199')).toEqual({ success: false, msg: '' });
});

test('lists that the cloud leaves out are empty', async () => {
  expect(await getVpnUser({}, 'G1')).toMatchObject({ success: true, data: [] });
  expect(await getRecommendUpgradeList(42)).toMatchObject({ success: true, deviceList: [] });
  expect(await getValueImg()).toMatchObject({ success: true, data: {} });
  expect(await getSchemeList(1)).toMatchObject({ success: true, data: [], totalCount: 0 });
  wire.reply = () => ({ yinsizhengce: 'private' });
  expect(await getUserXy()).toMatchObject({ success: false, code: -1, yinsizhengce: 'private', yonghuxieyi: '' });
  // `pswPlaintext` is handed on as `password`, and a user without one gets an empty text rather
  // than undefined.
  wire.reply = () => ({ code: 0, data: [{ username: 'ann', pswPlaintext: 'p' }, { username: 'bob' }] });
  expect(await getVpnUser({}, 'G1')).toMatchObject({
    data: [
      { username: 'ann', password: 'p' },
      { username: 'bob', password: '' },
    ],
  });
});

test('no password and no code for signing in reaches the log', async () => {
  const log = jest.mocked(console.log);
  log.mockClear();
  // The password is also in the answer, so what the last call logs of its reply is checked too.
  wire.reply = () => ({ code: 0, data: [{ username: 'ann', pswPlaintext: 'Sesame-1' }] });
  await wechatLoginBind({}, 'a', 'ann', 'Sesame-1');
  await wechatRegister({}, 'a', '199', 'Sesame-1', '1234');
  await wechatFirstlogin('Sesame-2', 'a');
  await wechatBind('Sesame-2', 'a');
  await updateVpnUser({}, 'G1', 'ann', 'Sesame-1');
  await getVpnUser({}, 'G1');
  expect(JSON.stringify(log.mock.calls)).not.toContain('Sesame');
});

describe('access rules', () => {
  const rules = (mac: string) => ({ list: [{ mac }] }) as AccessCtrlConfig;

  test('have their MACs in the format that the caller wants', async () => {
    wire.reply = () => ({ code: 0, info: rules('00:11:22:33:44:55') });
    expect(await getAccessCtrl(42, [], true)).toMatchObject({ info: rules('0011.2233.4455') });
    expect(await getAccessCtrl(42, [], false)).toMatchObject({ info: rules('00:11:22:33:44:55') });
    // Sending rewrites the MACs in the caller's own object: 0011.2233.4455 has become
    // 00:11:22:33:44:55 afterwards. A caller that still needs the dotted form must copy it first.
    const phoneRules = rules('0011.2233.4455');
    await setAccessCtrl(42, phoneRules);
    expect(wire.requests.at(-1)?.data).toEqual(rules('00:11:22:33:44:55'));
    expect(phoneRules).toEqual(rules('00:11:22:33:44:55'));
  });
});

const home = { nimboGroupId: 42, tenantId: 1 };
/** Switches to the tenant, so that the requests that follow don't. */
const enterHome = async () => {
  await withTenant(home, async () => {});
  wire.requests = [];
};

describe('the clients of a home router', () => {
  beforeEach(enterHome);
  const at = 1000000;
  // The trigger succeeds, and the reads then take the reports in turn; the last one is repeated
  // for as long as the service asks. A report may override the `code` of 0, as `{ code: 5 }` does
  // for a failed read.
  const answer = (...reports: object[]) => {
    wire.reply = ({ route }) =>
      route.includes('trigger') ? { code: 0 } : { code: 0, ...(reports.length > 1 ? reports.shift() : reports[0]) };
  };
  const client = (updateTime: number) => ({ mac: 'a', updateTime });
  // A client seen 60000 ms before the trigger still counts as fresh; one millisecond more makes
  // the report stale.
  const fresh = { triggerTime: at, list: [client(at - 60000)] };
  const stale = { triggerTime: at, list: [client(at - 60001)] };

  // A stale list is returned only after the tenth read. A report without a list means that nobody
  // is there if it is newer than the trigger (`at + 1`); with the same time it says nothing yet,
  // and the service goes on asking.
  test.each([
    { name: 'a fresh report', reports: [fresh], clients: 1, reads: 1 },
    { name: 'a report that comes late', reports: [stale, { code: 5 }, fresh], clients: 1, reads: 3 },
    { name: 'a stale report in the end', reports: [stale], clients: 1, reads: 10 },
    { name: 'nobody there', reports: [{ triggerTime: at, updateTime: at + 1 }], clients: 0, reads: 1 },
    { name: 'no report yet', reports: [{ triggerTime: at, updateTime: at }], clients: 0, reads: 10 },
  ])('$name', async ({ reports, clients, reads }) => {
    answer(...reports);
    expect(await getWimStaList(home)).toHaveLength(clients);
    // One request for the trigger, then the reads, with a second between two of them: ten reads
    // make nine waits.
    expect(wire.requests).toHaveLength(1 + reads);
    expect(delays).toEqual(Array(reads - 1).fill(1000));
  });

  test('are not read when the router can’t be asked', async () => {
    wire.reply = () => ({ code: 5 });
    expect(await getWimStaList(home, false, 'W1', true, 'W2')).toEqual([]);
    expect(wire.requests.map(({ route }) => route.includes('network_user?'))).not.toContain(false);
  });
});

describe('the use of applications', () => {
  beforeEach(enterHome);
  const usage = { mac: 'a', time: 'today', groupList: [] };
  // Requests whose route contains `status` take the states in turn, the last one repeatedly, and
  // the others get `entry`. With no states the answer has no `data`.
  const run = (states: object[], entry: object) => {
    wire.reply = ({ route }) =>
      route.includes('status') ? { code: 0, data: states.length > 1 ? states.shift() : states[0] } : entry;
  };
  const busy = { state: 'EXECUTING' };
  const done = { state: 'FINISH', triggerTime: 5 };

  // The list is fresh if its `updateTime` is later than the `triggerTime` of 5: 6 is, 5 isn't. A
  // stale list is dropped, except after the ninth wait, when it is returned after all.
  test.each([
    { name: 'a fresh list', states: [busy, done], entry: { code: 0, updateTime: 6, data: [usage] }, list: 1, waits: 1 },
    { name: 'a stale list', states: [done], entry: { code: 0, updateTime: 5, data: [usage] }, list: 0, waits: 1 },
    {
      name: 'a stale list at the last try',
      states: [...Array(9).fill(busy), done],
      entry: { code: 0, updateTime: 5, data: [usage] },
      list: 1,
      waits: 9,
    },
    { name: 'a router that never ends', states: [busy], entry: {}, list: 0, waits: 9 },
    { name: 'no state at all', states: [], entry: { code: 0, updateTime: 5, data: [usage] }, list: 0, waits: 1 },
  ])('$name', async ({ states, entry, list, waits }) => {
    run(states, entry);
    expect(await getGuardUserAppInfo(home, 'W1')).toHaveLength(list);
    expect(delays).toEqual(Array(waits).fill(1000));
  });
});

// `read` and `written` are the codes expected from the two calls. A read needs an object in `rsp`;
// a write is content with a text or no response, but not with a `code` of 3 in it. Both give 1001
// if the command hasn't finished or no device echoed it.
test.each([
  { name: 'a document', echo: { status: 'FINISH', cliResponseList: [{ rsp: { rlink: 1 } }] }, read: 0, written: 0 },
  { name: 'a text', echo: { status: 'FINISH', cliResponseList: [{ rsp: 'unknown' }] }, read: 1001, written: 0 },
  { name: 'nothing', echo: { status: 'FINISH' }, read: 1001, written: 0 },
  { name: 'a refusal', echo: { status: 'FINISH', cliResponseList: [{ rsp: { code: 3 } }] }, read: 0, written: 1001 },
  { name: 'no end', echo: { status: 'EXECUTING' }, read: 1001, written: 1001 },
  { name: 'no device', echo: undefined, read: 1001, written: 1001 },
])('a device that answers a command line with $name', async ({ echo, read, written }) => {
  wire.reply = () => ({ code: 0, webCliEchoList: echo ? [echo] : [] });
  expect(await cloudGetRepeaterStatus('G1')).toMatchObject({ code: read });
  expect(await cloudSetZoMesh('G1', true)).toMatchObject({ code: written });
  expect(wire.requests.at(-1)?.data).toMatchObject({
    timeOut: 15,
    commands: [`dev_config set --module "mesh" '{"rlink_enable":"true"}'`],
  });
});

test('the entrance of the scheme centre is kept after a failed read', async () => {
  wire.reply = () => ({ code: 5 });
  await getSchemeCenter();
  expect(store.getState().app.schemeCenter).toEqual({});
  wire.reply = () => ({ code: 0, data: { title: 'Plan' } });
  await getSchemeCenter();
  wire.reply = () => null;
  await getSchemeCenter();
  expect(store.getState().app.schemeCenter).toEqual({ title: 'Plan' });
});

test('articles come from the platform that the login key belongs to', async () => {
  const read = async (listApi?: string) => {
    store.dispatch(appActions.setHomeData({ focusCard: { list: [{ listApi }] } }));
    await getArticleList();
  };
  wire.reply = () => ({ code: 0, data: { count: 1, list: [{ id: 1 }] } });
  // Without an address, or with one that doesn't begin with "/", nothing is requested. Joined to a
  // host, "." would extend its name and "@" would make it the user part of another address, which
  // would then receive the key.
  await read();
  await read('.example.com/list');
  await read('@example.com/list');
  expect(wire.requests).toEqual([]);
  await read('/articles/list');
  expect(wire.requests).toMatchObject([{ road: 'nimbo4', route: '/articles/list?userFlag=flag&accessKey=key' }]);
  // An empty list doesn't replace the articles read before.
  wire.reply = () => ({ code: 0, data: { count: 0, list: [] } });
  await read('/articles/list');
  expect(store.getState().home.articleList).toEqual([{ id: 1 }]);
});
