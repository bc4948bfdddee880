import { configure } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { kestroGetDeviceAbility, setKestroFeatureLib } from './ability';
import { kestroGetArpList } from './addressTables';
import { kestroDelAppBlockRule } from './appBlocking';
import { fetchLoqDeviceListFromKestro, getKestroStaList } from './deviceLists';
import { kestroStartSpeedTest } from './deviceSpeedTest';
import {
  kestroChangeCwmpToDemo,
  kestroGetNetworkId,
  kestroPeqClearPortal,
  kestroRestartCwmp,
  kestroSetNetworkId,
  kestroTriggerCwmpInform,
} from './enrolment';
import { isDeviceUpgrading, upgradeDevice, upgradePykDevice } from './firmware';
import { kestroGetFlowCtrl } from './flowControl';
import { kestroGetIPTV, kestroSetIPTV } from './iptv';
import { kestroDeleteDevice } from './leaveNetwork';
import { kestroSetWanRouteDbConfig } from './lineBalancing';
import { getKestroWirelessMacFilter } from './macFilter';
import { getMeshStatus, setKestroZoMesh } from './mesh';
import { kestroNeighborUrl } from './neighbors';
import { useOddDevice } from './oddDevice.fixture';
import { kestroGetVlanPort, kestroGetVuMacList, kestroVuPoeInfo } from './ports';
import {
  kestroGetWirelessBridgeQuality,
  kestroRepeaterScan,
  type RepeaterConfig,
  setWimWirelessRepeater,
} from './repeater';
import { kestroClearNetworkIdBand } from './spare/networkOfDevice';
import { kestroPingDevice, kestroSetDevPassword, kestroSetWirelan, pingIpTool, rebootDevice } from './spare/system';
import {
  kestroAddAccess_ctrl,
  kestroAddPolicyRoute,
  kestroGetAccess_ctrl,
  kestroGetMllb,
  kestroGetMllbUrl,
  kestroGetPolicyRoute,
  kestroGetWanAdvancedConfig,
  kestroSetFlowCtrl,
  kestroSetFlowCtrl_udp,
  kestroSetMllb,
} from './spare/traffic';
import { getKestroSsidMacFilterGroupNum, kestroFastAutoChannel } from './spare/wireless';
import { addOrUpKestroStaLoadBalance, type BalanceGroup, deleteKestroStaLoadBalance } from './staLoadBalance';
import { kestroSetProbeAddress } from './switchProbe';
import { kestroSetTimedRebootConfig } from './timedReboot';
import { kestroSetTimeZone } from './timeZone';
import { kestroAllStaList } from './userList';
import { kestroGetWanNumberCap, pppoeLearn } from './wanLines';
import { getKestroZarStatus } from './zar';

const device = useOddDevice();
const at = () => device.url;
const network = { lnid: 'harbor-01', kestroUserToken: 's1', mainDeviceSn: 'G1' };
const text = (key: string, reason?: string) => I18n.t(`utils.${key}`, { reasonEn: reason });

const SHELL = 'devSta.set systemShell';
const group = { groupName: 'Hall' } as BalanceGroup;
const stamps = { configId: expect.any(Number), configTime: expect.any(Number), currentTime: expect.any(Number) };
const line = (cmd: string, ...sn: string[]) => ({ async: 'true', data: { sn, cmd } });

test.each<[string, () => Promise<unknown>, string, object?]>([
  ['the power of the ports', () => kestroVuPoeInfo(at(), 's1'), 'devSta.get poe', { data: { func: 'json_info' } }],
  ['a ping', () => pingIpTool('s1', 'G1', '10.0.0.9'), SHELL, line('ping -c 2 -W 2 10.0.0.9', 'G1')],
  [
    'a probe address',
    () => kestroSetProbeAddress('s1', 'G1', 'add', 'br-lan'),
    SHELL,
    line('ip addr add 10.44.77.100/24 dev br-lan', 'G1'),
  ],
  [
    'a speed test against one server',
    () => kestroStartSpeedTest('s1', 'wan1', '', 'http://b.example/'),
    'devSta.set speedtest',
    { data: { intf: 'wan1', url: ['http://b.example/'] } },
  ],
  ['a speed test', () => kestroStartSpeedTest('s1', 'wan'), 'devSta.set speedtest', { data: { intf: 'wan' } }],
  [
    'the search for an image',
    () => isDeviceUpgrading(at(), 's1', 'G1'),
    SHELL,
    line('if [ -f /tmp/firmware.img ]; then   echo "netbrideupgrading"; else   echo "netbrideunupgrade"; fi', 'G1'),
  ],
  [
    'the end of a network',
    () => kestroClearNetworkIdBand(network),
    SHELL,
    {
      data: {
        sn: ['G1'],
        cmd: String.raw`sed -i "s/option networkId .*/option networkId \"0\"/g" /etc/config/mqtt; ubus call mqtt.cfg reload;dev_sta set --module group_change  "{\"networkId\":\"xxxxxxxxxx\",\"groupId\":\"0\"}";dev_sta set --module deleteConfig "{\"networkId\":\"harbor-01\",\"sn\":[]}"`,
      },
    },
  ],
  [
    'a new password',
    () => kestroSetDevPassword('s1', false, false, { newPassword: 'Neu "1"' }),
    'acConfig.set kestro_password',
    { async: 'true', data: { ...stamps, networkId: '0', groupId: '0', type: 'noenc', password: 'Neu "1"' } },
  ],
  [
    'a new channel for all',
    () => kestroFastAutoChannel('s1', { sn: [], randNum: '27' }),
    'devSta.set fastAutoChan',
    { data: { sn: [], randNum: '27' } },
  ],
  [
    'a stamped document',
    () => kestroSetWirelan('s1', { list: [] }),
    'acConfig.set wirelan',
    { data: { ...stamps, list: [] } },
  ],
  [
    'the end of a policy',
    () => kestroDelAppBlockRule(at(), 's1', ['p1']),
    'devSta.set content_audit',
    { data: { func: 'ca_del_app_policy', names: ['p1'] } },
  ],
  [
    'line balancing with stamps of its own',
    () => kestroSetMllb('s1', { enable: '0', version: '9', configId: 1 }),
    'devConfig.set mllb',
    { data: { ...stamps, enable: '0', version: '1.0.0' } },
  ],
  [
    'the route database, where the caller may choose the function',
    () => kestroSetWanRouteDbConfig(at(), 's1', { ...{ func: 'reset' }, enable: '1' }),
    'devConfig.set route_db',
    { data: { func: 'reset', enable: '1' } },
  ],
  [
    'a network id',
    () => kestroSetNetworkId(at(), 's1', { networkId: 'n1' }),
    'devSta.set networkId',
    { async: 'false', data: { networkId: 'n1' } },
  ],
  [
    'a report to the cloud',
    () => kestroTriggerCwmpInform(at(), 's1'),
    'devSta.set cwmp_inform',
    { async: 'true', data: { sn: [], user: 'mobile', event: 'connection_request' } },
  ],
  [
    'new cloud clients on several devices',
    () => kestroRestartCwmp('s1', ['A', 'B', 'C']),
    SHELL,
    line('/etc/init.d/easycwmp restart', 'A', 'B', 'C'),
  ],
  [
    'the end of a first set-up',
    () => kestroPeqClearPortal(at(), 's1'),
    SHELL,
    line("uci set init.global.stage='done';uci commit init;/etc/init.d/portal stop"),
  ],
  [
    'the number of filters',
    () => getKestroSsidMacFilterGroupNum('s1'),
    'devSta.get ssidMacFilter',
    { data: { action: 'get_total_ssidacl_num' }, noParse: true },
  ],
  [
    'a new group',
    () => addOrUpKestroStaLoadBalance('s1', group),
    'devConfig.add ap_lb',
    { data: { groupInfo: [group] }, noParse: true },
  ],
  [
    'a changed group',
    () => addOrUpKestroStaLoadBalance('s1', group, true),
    'devConfig.update ap_lb',
    { data: { groupInfo: [group] }, noParse: true },
  ],
  [
    'the end of a group',
    () => deleteKestroStaLoadBalance('s1', [group]),
    'devConfig.del ap_lb',
    { data: { groupInfo: [group] } },
  ],
  ['the state of a run', () => getKestroZarStatus('s1'), 'devSta.get zar', { data: { mode: 'status' } }],
  ['all abilities', () => kestroGetDeviceAbility('s1'), 'devCap.get kestro'],
  [
    'a library',
    () => setKestroFeatureLib(network),
    'acConfig.set app_identify',
    { data: { signature: { version: '3' } } },
  ],
  ['a mesh', () => setKestroZoMesh(at(), 's1', false), 'devConfig.set mesh', { data: { rlink_enable: 'false' } }],
  ['a pairing', () => getMeshStatus(at(), 's1'), 'devSta.get meshpair', { data: { pairstatus: '' } }],
  [
    'the far end of a link, beside the module',
    () => kestroGetWirelessBridgeQuality('s1', '10.0.0.7'),
    'devSta.get apcliInfo',
    { remoteIp: '10.0.0.7' },
  ],
])('the device gets %s', async (_, send, command, rest = {}) => {
  device.answers = [{ code: 0, data: { result: 'success' } }];
  await send().catch(() => {});
  const [method, module] = command.split(' ');
  expect(device.requests).toEqual([
    { path: '/cgi-bin/luci/api/cmd?auth=s1', body: { method, params: { device: 'mobile', module, ...rest } } },
  ]);
});

test.each([
  ['system', () => upgradeDevice(at(), 's1'), 'upgradeConfirm', { isPersist: true, path: '/tmp/firmware.img' }],
  [
    'system',
    () => upgradePykDevice(at(), 's1'),
    'upgradeConfirm',
    { isPersist: true, isPykAll: true, path: '/tmp/firmware.img' },
  ],
  ['system', () => rebootDevice('s1'), 'reboot', {}],
  ['wireless', () => setWimWirelessRepeater(at(), 's1', { pwd: 'x' } as RepeaterConfig), 'setRepeater', { pwd: 'x' }],
])('%s calls are a method and its parameters', async (path, send, method, params) => {
  device.answers = [{ code: 0 }];
  await send();
  expect(device.requests).toEqual([{ path: `/cgi-bin/luci/api/${path}?auth=s1`, body: { method, params } }]);
});

test('two states in one exchange', async () => {
  device.answers = [{ code: 0, data: [{ code: 0 }, { code: 0 }] }];
  expect(await kestroGetWanAdvancedConfig('s1')).toMatchObject({ success: true, data: [{ code: 0 }, { code: 0 }] });
  expect(device.requests[0]?.body).toEqual({
    method: 'cmdArr',
    params: {
      device: 'mobile',
      params: [
        { method: 'devSta.get', params: { module: 'route_db', data: { func: 'state' } } },
        { method: 'devSta.get', params: { module: 'mllb' } },
      ],
    },
  });
});

const refusal = { code: 7, error: 'busy' };
const expired = { code: 2, error: 'expired' };
const noAccess = `Error: ${I18n.t('common.noAccess')}`;
const login = text('kestroLoginExpireTip');
const later = text('invalidThisOperateNowTip3');

const always = (ending: unknown) => [ending, ending, ending] as const;

/**
 * What follows a refusal, an ended session and no answer. A text is the message of an error, anything else the result.
 */
test.each<[string, () => Promise<unknown>, unknown, unknown, unknown]>([
  [
    'ping output',
    () => kestroPingDevice('s1', 'G1', '10.0.0.9'),
    'busy',
    text('pleaseLoginAgain'),
    text('invalidOperateNowTip', noAccess),
  ],
  [
    'a ping',
    () => pingIpTool('s1', 'G1', '10.0.0.9'),
    `${text('pingFailTip')} Error: busy`,
    `${text('pingFailTip')} Error: expired`,
    `${text('pingFailTip')} ${noAccess}`,
  ],
  [
    'an install',
    () => upgradeDevice(at(), 's1'),
    `${text('upgradeDevFail')} Error: busy`,
    `${text('upgradeDevFail')} Error: expired`,
    `${text('upgradeDevFail')} ${noAccess}`,
  ],
  [
    'the question for an image',
    () => isDeviceUpgrading(at(), 's1'),
    { success: false, message: '' },
    { success: false, message: '' },
    { success: true, message: text('wrongNetTryLater') },
  ],
  ['a removal', () => kestroDeleteDevice(network), 7, login, text('unableDelDevThisTime')],
  ['reading IPTV', () => kestroGetIPTV('s1'), ...always(text('getIptvInfoFail'))],
  [
    'bandwidth settings',
    () => kestroGetFlowCtrl(at(), 's1'),
    'busy',
    text('notGetDevData'),
    text('invalidThisOperateNowTip4'),
  ],
  ['changing them', () => kestroSetFlowCtrl(at(), 's1', {}), ...always(text('invalidThisOperateNowTip4'))],
  ['access rules', () => kestroGetAccess_ctrl('s1'), undefined, text('pleaseLoginAgain'), later],
  ['a new access rule', () => kestroAddAccess_ctrl('s1', {}), text('netPoorTip4'), login, later],
  [
    'a new route',
    () => kestroAddPolicyRoute('s1', {}),
    { code: -1, success: false, data: '', msg: `Error: ${text('netPoorTip4')}` },
    { code: -1, success: false, data: '', msg: `Error: ${login}` },
    { code: -1, success: false, data: '', msg: noAccess },
  ],
  ['routes', () => kestroGetPolicyRoute('s1'), ...always({ code: -1, success: false, data: '', msg: later })],
  ['line balancing', () => kestroGetMllb('s1', {}), text('netPoorTip5'), login, later],
  [
    'line balancing at an address',
    () => kestroGetMllbUrl(at(), 's1', {}),
    { code: 7, msg: 'busy' },
    { code: 2 },
    { code: -2001, success: false },
  ],
  [
    'an account from the old router',
    () => pppoeLearn(at(), 's1'),
    { success: false, msg: 'busy' },
    { success: false, msg: 'expired' },
    { success: false, msg: text('getTimeout'), data: '' },
  ],
  [
    'a network id',
    () => kestroGetNetworkId(at(), 's1'),
    { code: 7, msg: 'busy' },
    { code: 1002 },
    { code: 1005, msg: noAccess },
  ],
  ['the address table', () => kestroGetArpList('s1'), { code: 7, success: false }, { code: 2 }, { code: 1005 }],
  ['abilities', () => kestroGetDeviceAbility('s1'), { code: 7 }, { code: 2 }, { code: 3, success: false }],
  ['the number of lines', () => kestroGetWanNumberCap(at(), 's1'), 1, 1, 1],
  ['both scans', () => kestroRepeaterScan(at(), 's1'), { code: 7 }, { code: 2 }, { code: -1, success: false }],
])('%s: refused, expired, unanswered', async (_, ask, ...endings) => {
  for (const [i, answer] of [refusal, expired, null].entries()) {
    device.answers = [answer];
    const result = await ask().catch((error: Error) => error);
    const ending = endings[i];
    if (typeof ending === 'string') expect(result).toMatchObject({ message: ending });
    else if (ending && typeof ending === 'object') expect(result).toMatchObject(ending);
    else expect(result).toBe(ending);
    if (result instanceof Error && answer === expired) expect(result).toMatchObject({ code: 401 });
  }
});

test('a successful reply with a refusal inside is a failure', async () => {
  device.answers = [{ code: 0, data: { code: 1, err: 'the name is taken' } }];
  await expect(kestroAddAccess_ctrl('s1', {})).rejects.toThrow('the name is taken');
  expect(await kestroAddPolicyRoute('s1', {})).toMatchObject({ success: false, msg: 'Error: the name is taken' });
  device.answers = [{ code: 0, data: { err: 'the name is taken' } }];
  await expect(kestroAddAccess_ctrl('s1', {})).rejects.toThrow('the name is taken');
  device.answers = [{ code: 0, data: { code: 2 } }];
  await expect(kestroSetFlowCtrl_udp('s1', {})).rejects.toThrow(login);
  device.answers = [{ code: 0, data: { result: 'fail' } }];
  const password = kestroSetDevPassword('s1', false, false, { newPassword: 'x' });
  await expect(password).rejects.toThrow(text('oldPasswordIncorrect'));
});

test('an answer that holds nothing', async () => {
  device.answers = [{ code: 0 }];
  expect(await kestroGetVuMacList('s1')).toMatchObject({ success: false });
  expect(await kestroGetVlanPort('s1')).toMatchObject({ success: false, msg: later });
  expect(await kestroGetMllbUrl(at(), 's1')).toMatchObject({ code: -1, msg: text('netPoorTip5') });
  expect(await kestroGetNetworkId(at(), 's1')).toEqual({ code: 0, msg: '' });
  expect(await kestroDeleteDevice(network)).toBe(0);
  await expect(kestroNeighborUrl(at(), 's1')).rejects.toThrow(text('deviceBusy'));
  expect(await kestroRepeaterScan(at(), 's1', '5G')).toMatchObject({ code: -1, success: false });
  expect(await fetchLoqDeviceListFromKestro('s1')).toEqual({ code: 2, msg: text('deviceBusy') });
  expect(await kestroAllStaList(at(), 's1')).toEqual({ success: false, msg: text('deviceBusy') });
  expect(await kestroSetIPTV('s1', {} as never)).toEqual({ code: 0 });
  await expect(kestroSetMllb('s1', {})).rejects.toThrow(text('netPoorTip5'));
  // A device that sees no switches may leave the list out.
  device.answers = [{ code: 0, data: {} }];
  expect(await fetchLoqDeviceListFromKestro('s1')).toEqual({ code: 1, msg: '', loqData: [] });
});

test("a list is read up to the device's total, or fails", async () => {
  const part = (total: unknown, ...list: string[]) => ({ code: 0, data: { list, total } });
  const read = async (...answers: object[]) => {
    device.answers = answers;
    const { success, staList } = await getKestroStaList(at(), 's1');
    return success && staList;
  };
  expect(await read(part('5', 'a', 'b'), part(5, 'c', 'd'), part(5, 'e'))).toEqual(['a', 'b', 'c', 'd', 'e']);
  expect(device.requests[1]?.body).toMatchObject({ params: { data: { page: 2, size: 2 } } });
  expect(await read(part(3, 'a'), part(3))).toBe(false);
  expect(await read(part(3, 'a'), { code: 0 })).toBe(false);
  expect(await read({ code: 0, data: {} })).toBe(false);
  const untold = undefined;
  expect(await read(part(untold, 'a', 'b'), part(untold, 'c'), part(untold))).toEqual(['a', 'b', 'c']);
  expect(await read(part(untold, 'a', 'b'))).toBe(false);
  expect(await read(part(untold))).toEqual([]);
  expect(await read({ code: 0, data: { list: {}, total: 0 } })).toEqual([]);
  // Some devices send the total of the whole list, even if only a part was requested.
  device.answers = [part(9, 'a'), part(9)];
  expect(await getKestroStaList(at(), 's1', { sn: 'S1' })).toMatchObject({ staList: ['a'] });
});

test('a document that could not be read is not overwritten', async () => {
  device.answers = [{ code: 0 }];
  expect(await kestroSetTimedRebootConfig(at(), 's1', '03:00', true)).toMatchObject({ success: false });
  expect(await kestroSetTimeZone(at(), 's1', 1, 'n1', 'GMT+01:00', 'Europe/Paris')).toEqual({
    success: false,
    msg: '',
  });
  await expect(kestroSetFlowCtrl(at(), 's1', { tcSwitch: 'off' })).rejects.toThrow();
  expect(device.requests.filter(({ body }) => `${body.method}`.endsWith('set'))).toEqual([]);
});

test('documents and lists that come as text are read', async () => {
  device.answers = [{ code: 0, data: '{"type":"deny"}' }];
  expect(await getKestroWirelessMacFilter('s1')).toMatchObject({ code: 0, data: { type: 'deny' } });
  device.answers = [{ code: 0, data: '{"type":' }];
  expect(await getKestroWirelessMacFilter('s1')).toMatchObject({ code: -1, success: false });

  const users = [
    { mac: 'a', rssi: '-40' },
    { mac: 'b' },
    { mac: '02:4f:10:00:00:01', rssi: '-90' },
    { mac: 'c', rssi: '-80' },
  ];
  device.answers = [{ code: 0, data: JSON.stringify({ list: users }) }];
  const order = async (sorted: boolean) =>
    (await kestroAllStaList(at(), 's1', undefined, sorted)).list?.map(({ mac }) => mac);
  expect(await order(false)).toEqual(['a', 'b', 'c']);
  expect(await order(true)).toEqual(['c', 'a', 'b']);
  device.answers = [{ code: 0, data: '' }];
  expect(await kestroAllStaList(at(), 's1')).toEqual({ success: true, msg: text('noTerminal1'), total: 0, list: [] });
});

test('Wi-Fis heard on both radios, strongest first; a radio that fails is left out', async () => {
  const heard = (...list: [string, string][]) => ({
    code: 0,
    data: { apList: list.map(([ssid, rssi]) => ({ ssid, rssi })) },
  });
  device.answers = [heard(['far', '-80'], ['near', '-9'], ['even', '-50']), heard(['low', '-50'])];
  const { data } = await kestroRepeaterScan(at(), 's1');
  expect(data?.apList?.map(({ ssid, type }) => `${ssid} ${type}`)).toEqual([
    'near 5G',
    'even 5G',
    'low 2.4G',
    'far 5G',
  ]);
  device.answers = [refusal, heard(['low', '-50'])];
  expect(await kestroRepeaterScan(at(), 's1')).toMatchObject({ code: 0, data: { apList: [{ ssid: 'low' }] } });
});

test('hostile values never become a command line', async () => {
  const hostile = ['1.1.1.1;reboot', '1.1.1.1\nreboot', '$(reboot)', '`reboot`', '"', "'", '-f 1.1.1.1', '1.1.1', ''];
  for (const value of hostile) {
    await expect(pingIpTool('s1', 'G1', value)).rejects.toThrow(text('pingFailTip'));
    await expect(kestroPingDevice('s1', 'G1', value)).rejects.toThrow();
    await expect(kestroClearNetworkIdBand({ ...network, lnid: value })).rejects.toThrow();
    expect(await kestroSetProbeAddress('s1', 'G1', value as never, 'br-lan')).toMatchObject({ success: false });
    expect(await kestroSetProbeAddress('s1', 'G1', 'add', value as never)).toMatchObject({ success: false });
  }
  for (const demoCwmpUrl of ['', 'http://demo.example;reboot', 'ftp://demo.example', 'http://$(reboot)/']) {
    configure({ demoCwmpUrl });
    expect(await kestroChangeCwmpToDemo('s1', 'G1')).toMatchObject({ success: false });
  }
  expect(device.requests).toEqual([]);

  configure({ demoCwmpUrl: 'http://demo.example:8080' });
  device.answers = [{ code: 0 }];
  expect(await kestroChangeCwmpToDemo('s1', 'G1')).toMatchObject({ success: true });
  expect(device.requests[0]?.body).toMatchObject({
    params: {
      data: {
        cmd: 'uci set cwmp.@cwmp[0].ACSURL=http://demo.example:8080/service/acs;uci set cwmp.@cwmp[0].SimpleDataMode=0;uci commit cwmp;',
      },
    },
  });
  configure({ demoCwmpUrl: '' });
});
