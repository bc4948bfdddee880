import { configure } from '#/core/settings';
import { useOddDevice } from '../oddDevice.fixture';
import { kovLogin, kovSetWebPassword } from './access';
import { kovGetDns, kovGetInterfaceMap, kovSetLanInfo, kovSetWanInfo, kovShortIntfName } from './interfaces';
import { kovGetInterfaceList } from './portPanel';
import { kovGetCwmpStatus, kovSetCwmpInterVal, kovSetDhcpLease } from './spare';
import { kovSetTime } from './system';

const device = useOddDevice();
const ROUTER_IP = '192.168.30.1';
const ok = (data: unknown) => ({ code: 0, msg: '', data });
const printed = (...rsp: unknown[]) => ok(rsp.map((value) => ({ cmd: '', rsp: value })));
const lastBody = () => device.requests.at(-1)?.body;

test('passwords', async () => {
  device.answers = [ok(undefined)];
  expect(await kovLogin(ROUTER_IP, 'long enough to be broken into several lines of text, 2026')).toEqual({
    code: 0,
    msg: '',
  });
  expect(device.requests[0]).toEqual({
    path: '/lan/192.168.30.1/20099/devConfig.php?a=login',
    body: { admin: 'admin', password: expect.stringMatching(/^\S{60,}$/), encry: true },
  });
  await kovSetWebPassword(ROUTER_IP, 's1', 'New "1"');
  expect(lastBody()).toEqual({ admin: 'admin', auth: 's1', password: 'New "1"', encry: false, master: false });
  expect(JSON.stringify(jest.mocked(console.log).mock.calls)).not.toContain('New');
});

test('configuration lines', async () => {
  device.answers = [ok('')];
  await kovSetDhcpLease(ROUTER_IP, 's1', 'KOV200-P');
  expect(lastBody()?.cmd).toBe('ip dhcp pool ap_dhcp_pool\r\nlease 0 8 0\r\ndns-server 8.8.8.8\r\n');
  configure({ edition: 'default' });
  await kovSetDhcpLease(ROUTER_IP, 's1', 'KOV200');
  expect(lastBody()?.cmd).toBe('ip dhcp pool pool_Gi0/0\r\nlease 0 8 0\r\ndns-server 114.114.114.114\r\n');
  configure({ edition: 'intl' });

  jest.useFakeTimers({ now: new Date(2024, 0, 1, 0, 5, 7), doNotFake: ['setTimeout', 'setImmediate', 'nextTick'] });
  await kovSetTime(ROUTER_IP, 's1');
  jest.useRealTimers();
  expect(lastBody()?.time).toBe('0:5:7\u00a01\u00a01\u00a02024');
});

test.each([
  ['180s', undefined],
  ['31s', 'cwmp\r\ncpe inform interval 31'],
  [undefined, 'cwmp\r\ncpe inform interval 31'],
])('a report every %s', async (interval, cmd) => {
  device.answers = [printed(interval && `inform interval : ${interval}`), ok('')];
  await kovSetCwmpInterVal(ROUTER_IP, 's1');
  expect(device.requests[1]?.body.cmd).toBe(cmd);
});

test.each([
  [
    'a last session',
    ['Last : 2026-12-23 10:00:00', 'ACS URL : http://a.example/rcn/acs'],
    { connect: true, acsUrl: '' },
  ],
  [
    'no session',
    ['Last : ', 'URL : http://a.example/rcn/acs'],
    { connect: false, acsUrl: 'http://a.example/service/acs' },
  ],
  ['no address', ['Last : ', 'ACS URL : '], { connect: true, acsUrl: '' }],
  ['one answer of two', ['Last : '], 0],
])('the cloud link with %s', async (_, lines, status) => {
  device.answers = [printed(...lines)];
  expect(await kovGetCwmpStatus(ROUTER_IP, 's1')).toEqual(status);
});

const port = (name: string, more = {}) => ({ name, type: 'dhcp', ...more });

test.each([
  ['no dialer yet', [], ['Di1', 'Di2']],
  ['dialers of other ports', [port('Di9', { relate: 'x' }), port('Di10', { relate: 'y' })], ['Di11', 'Di12']],
  ['a dialer of the first port', [port('Di3', { relate: 'Gi0/4' })], ['Di3', 'Di4']],
])('two PPPoE lines with %s', async (_, dialers, names) => {
  device.answers = [ok({ wan: [port('Gi0/4'), port('Gi0/5'), ...dialers] }), ok('')];
  const pppoe = { proto: 'pppoe', username: 'me', password: 'pw' } as const;
  await kovSetWanInfo(ROUTER_IP, 's1', { 'Gi0/4': pppoe, 'Gi0/5': pppoe, 'Gi0/9': pppoe });
  const item = {
    type: 'wan',
    proto: 'pppoe',
    isClear: false,
    old_proto: 'dhcp',
    account: 'me',
    password: 'pw',
    entry: false,
  };
  expect(lastBody()?.intfArr).toEqual([
    { ...item, name: names[0], old_name: 'Gi0/4', relate: 'Gi0/4' },
    { ...item, name: names[1], old_name: 'Gi0/5', relate: 'Gi0/5' },
  ]);
});

test('interfaces are written only after they could be read', async () => {
  device.answers = [ok({})];
  expect(await kovSetWanInfo(ROUTER_IP, 's1', {})).toMatchObject({ code: -1, msg: expect.stringMatching(/./) });
  expect(await kovSetLanInfo(ROUTER_IP, 's1', {})).toMatchObject({ code: -1 });
  expect(device.requests.map(({ path }) => path.split('=')[1])).toEqual(['getInterface', 'getInterface']);
  device.answers = [ok({ lan: [] }), ok('')];
  await kovSetLanInfo(ROUTER_IP, 's1', { a: { name: 'Gi0/0', ip: '10.0.0.1', mask: '255.0.0.0' } });
  expect(lastBody()).toEqual({
    auth: 's1',
    intfArr: [{ type: 'lan', name: 'Gi0/0', ip: '10.0.0.1', mask: '255.0.0.0' }],
  });
});

test('what a router prints instead of an answer', async () => {
  for (const rsp of ['', '{"data":', '{"data":{}}', undefined, {}]) {
    device.answers = [printed(rsp)];
    expect(await kovGetInterfaceMap(ROUTER_IP, 's1')).toMatchObject({ code: 1001 });
  }
  device.answers = [ok([])];
  expect(await kovGetInterfaceMap(ROUTER_IP, 's1')).toMatchObject({ code: 1001 });
  device.answers = [printed('10.0.0.1 static\n10.0.0.2 static\n\nend')];
  expect(await kovGetDns(ROUTER_IP, 's1')).toBe('10.0.0.2');
});

test('short names', () => {
  expect(kovShortIntfName('GigabitEthernet 0/1')).toBe('Gi0/1');
  expect(kovShortIntfName('TenGigabitEthernet0/1, dialer 2')).toBe('Te0/1, di2');
});

test('a fibre port is found by its label, and an unknown port keeps its place', async () => {
  const fibre = { name: 'TenGigabitEthernet 0/5', plName: 'F5', orderNum: 9, lineStatus: true, operSpeed: '10G' };
  const lan = [{ name: 'GigabitEthernet 0/0', sName: 'Gi0/0' }];
  device.answers = [
    ok({ wan: [fibre], lan }),
    printed('LAN1: Down\nnoise\nLAN2: Speed 100M, Half'),
    printed('no JSON'),
  ];
  const { portList = [], isSupportPoe } = await kovGetInterfaceList('', { localIp: ROUTER_IP }, false, 'KOV400-P');
  expect(isSupportPoe).toBe(false);
  const [upperRow = [], lowerRow = []] = portList;
  expect(upperRow[0]).toEqual({ port: 0, type: 'GigabitEthernet', desc: 'LAN0' });
  expect(upperRow[1]).toMatchObject({ name: 'LAN2', status: 'on', speed: '100', portImgType: 'shang' });
  expect(lowerRow[0]).toMatchObject({ name: 'LAN1', status: 'off', speed: '', portImgType: 'xia' });
  expect(lowerRow[3]).toMatchObject({ name: 'WAN2F', type: 'WAN', speed: '10000', fullName: fibre.name });
});

test('a name from the router cannot become another command', async () => {
  for (const sName of ['Gi0/0 | redirect x', 'Gi0/0\nreload', 'Gi0/0?', '']) {
    device.requests = [];
    device.answers = [ok({ wan: [], lan: [{ sName }] })];
    expect(await kovGetInterfaceList('', { localIp: ROUTER_IP }, false, 'KOV100')).toMatchObject({
      code: -1,
      success: false,
    });
    expect(device.requests).toHaveLength(1);
  }
});
