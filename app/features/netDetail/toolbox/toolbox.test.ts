import { ask } from '#/components/overlay/ask';
import { commonDelay } from '#/core/helpers/time';
import { navigate, navigateByName } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { DENSITY_TEST_AP_MODELS } from '#/model/catalog/models';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { isReadOnly, mayWrite } from '#/model/share/isShared';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import { withTenant } from '#/services/cloud/tenants';
import { RequestError } from '#/services/RequestError';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { isHindered, standingsFor } from './conditions';
import { openUpgrade } from './networkActions';
import { pressTool } from './pressTool';
import { getSceneFeature, initSceneListName, type LegacySceneConfig } from './spare';
import type { Job } from './Toolbox';
import { tilesOf } from './tilesOf';
import { getToolMenu, type ToolMenuEntry } from './toolMenu';

jest.mock('#/components/overlay/ask', () => ({ ask: jest.fn() }));
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: jest.fn(),
  navigateByName: jest.fn(() => true),
}));
const asked = jest.mocked(ask);

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim, '/');
const LNID = 'maplestreet001';

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => {
  jest.clearAllMocks();
  for (const { id } of overlays.list()) overlays.close(id);
});

const hotel = (fields?: Partial<NetworkRecord>): NetworkRecord => ({
  ...networkOf(sim, 'harborview0001'),
  skills: getToolMenu().map(({ requiredSkill }) => requiredSkill),
  ...fields,
});

const press = (key: string, network: NetworkRecord, fromNimbo = true, cloudFault?: Error) => {
  const jobs: Job[] = [];
  const tool = getToolMenu().find((otherTool) => otherTool.key === key) as ToolMenuEntry;
  const run = (job: Job) => void jobs.push(job);
  const toolbox = { network, fromNimbo, cloudFault, run, showGateways: jest.fn() };
  pressTool(tool, toolbox);
  const answer = (index: number) => asked.mock.lastCall?.[0].buttons[index]?.onPress?.();
  return { jobs, answer, isPale: tilesOf(toolbox).tileOf(tool).pale };
};
/**
 * A tool that cuts power first reads whether firmware is being installed, and asks only if the user still waits then.
 */
const pressRisky = async (key: string, network: NetworkRecord, fromNimbo?: boolean) => {
  asked.mockClear();
  const pressed = press(key, network, fromNimbo);
  const askUser = await pressed.jobs.shift()?.();
  expect(asked).not.toHaveBeenCalled();
  askUser?.();
  return pressed;
};
const told = () =>
  overlays.list().map(({ entry }) => {
    if (entry.kind === 'toast') return entry.text;
    return entry.kind === 'alert' ? entry.message : entry.kind;
  });

test('a restart runs only after a yes, and succeeds only if the cloud confirms it', async () => {
  const { jobs, answer } = await pressRisky('networkRestart', hotel());
  answer(0);
  expect(jobs).toEqual([]);
  answer(1);
  const follow = await jobs[0]?.();
  expect(asked).toHaveBeenCalledTimes(1);
  follow?.();
  expect(asked).toHaveBeenCalledTimes(2);

  const unknown = await pressRisky('networkRestart', hotel({ nimboGroupId: undefined }));
  unknown.answer(1);
  await expect(unknown.jobs[0]?.()).rejects.toThrow('not confirmed');
});

test.each<[string, string, Partial<NetworkRecord>, boolean, string, string[]]>([
  [
    'a reset of a network that was not set up from afar',
    'networkReset',
    {},
    true,
    'only on site',
    ['Opened resetting the network'],
  ],
  ['a tool that no device offers here', 'wanSet', { skills: [] }, true, 'through the cloud', []],
  ['a device added on site', 'addDevice', {}, false, 'only through the cloud', ['Opened adding devices']],
  ['a test on site', 'netTest', {}, true, 'only on site', ['Opened the walking test']],
  [
    'a tool for the cloud',
    'channelOptimize',
    { nimboGroupId: undefined },
    false,
    "isn't in",
    ['Opened the optimization'],
  ],
])('%s leads to a question or says why not', (_, key, fields, fromNimbo, text, loggedEvents) => {
  const { jobs } = press(key, hotel(fields), fromNimbo);
  expect(jobs).toEqual([]);
  expect([asked.mock.lastCall?.[0].message, ...told()].join()).toMatch(new RegExp(text));
  const operations = jest.mocked(console.log).mock.calls.filter(([kind]) => kind === 'operation log');
  expect(operations.map(([, , event]) => event)).toEqual(loggedEvents);
});

const gateway = { serialNumber: 'G1', productType: 'VUX', productClass: 'VU32', softwareVersion: 'VU_3.0(1)B62P2' };

test.each<[string, string, string, string[]]>([
  ['networkTimeRestart', 'cloud', 'NetTimedReboot', ['fromNimbo']],
  ['wifiManage', 'site', 'NetWifiList', ['fromNimbo']],
  ['devManagePsw', 'site', 'EditKestroPassword', ['fromNimbo']],
  ['appBlock', 'site', 'AppBlockList', ['fromNimbo']],
  ['accessControl', 'site', 'AclUserList', ['fromNimbo', 'loadData']],
  ['wanSet', 'site', 'MultiWanConfig', ['fromNimbo']],
  ['lanSet', 'site', 'EditLan', ['fromNimbo']],
  ['loopState', 'cloud', 'LoopSwitch', ['fromNimbo', 'updateDataFunc']],
  ['dhcp_snooping', 'cloud', 'DhcpSnooping', ['checkDhcpOpenStatus', 'fromNimbo', 'isNewSwitchSnList', 'loqDevList']],
  ['alarmOnOff', 'cloud', 'EditAlarmOnOff', ['fromNimbo']],
  ['countryCode', 'cloud', 'ChannelWidthSettings', ['fromNimbo']],
  ['cloudPrint', 'cloud', 'CloudPrinter', []],
  ['openKestro', 'site', 'OpenKestro', ['fromNimbo']],
  ['netTest', 'site', 'NetCheckIndex', ['topoInfo', 'topoType']],
  ['netRoaming', 'site', 'NetRoamingIndex', ['topoInfo', 'topoType']],
  ['fiveGfirst', 'site', 'FiveGfirstIndex', ['fromNimbo']],
  ['roamingTuning', 'cloud', 'RoamOptimizeStart', ['topoInfo', 'topoType']],
  ['highDensityEnvTesting', 'site', 'HighDensityInstructions', ['fromNimbo']],
  ['channelOptimize', 'cloud', 'ChannelOptimize', ['fromNimbo']],
  ['smartCheck', 'cloud', 'SmartCheckIndex', []],
  ['deliveryReport', 'cloud', 'DeliveryReportIndex', []],
  ['shareNet', 'cloud', 'NetShareIndex', ['fromNimbo']],
  ['sendNet', 'cloud', 'NetSend', []],
  ['iptv', 'site', 'NetIPTVSet', ['fromNimbo']],
])('%s (%s) opens %s', async (key, way, screen, params) => {
  const master = { ...gateway, onlineStatus: 'ON' } as DeviceRecord;
  const lists = { masterList: [master], gwLayerDevices: [master] };
  const { jobs, answer } = press(key, hotel(lists), way === 'cloud');
  (await jobs[0]?.())?.();
  answer(1);
  const [opened] = [...jest.mocked(navigateByName).mock.calls, ...jest.mocked(navigate).mock.calls] as [
    string,
    object,
  ][];
  expect([opened?.[0], Object.keys(opened?.[1] ?? {}).sort()]).toEqual([screen, [...params, 'network'].sort()]);
});

describe("what can't run now is pale, and says why", () => {
  const tileOf = (key: string, network: NetworkRecord, fromNimbo = true) => {
    const tool = getToolMenu().find((otherTool) => otherTool.key === key) as ToolMenuEntry;
    return { isHindered: isHindered(tool, network, fromNimbo), ...press(key, network, fromNimbo) };
  };
  const router = { ...gateway, productClass: 'KOV200', softwareVersion: 'KUMA KOV_3.0(1)B31P2' } as DeviceRecord;
  const layers = (productType: string, deviceType: string) =>
    [
      {
        name: productType === 'KIV' ? 'apLayer' : 'switchLayer',
        totalCount: 1,
        members: [{ productType, deviceType, onlineCount: 1, totalCount: 1 }],
      },
    ] as NetworkRecord['layers'];

  test.each<[string, Partial<NetworkRecord>, string | false]>([
    ['vpnConfig', { gwLayerDevices: [gateway as DeviceRecord] }, "don't offer this tool"],
    ['vpnConfig', { gwLayerDevices: [router] }, false],
    ['dhcp_snooping', { layers: layers('LOQ', 'LQ8') }, 'needs a switch that offers it'],
    ['dhcp_snooping', { layers: layers('LOQ', 'QK-LQ24') }, false],
    ['staBwList', { layers: layers('KIV', 'KIV40') }, 'access point for walls'],
    ['staBwList', { layers: layers('HUX', 'HUX30') }, false],
    ['appBlock', { gwLayerDevices: [{ ...router, productType: 'ZOQ' }] }, 'needs a gateway'],
    ['highDensityEnvTesting', { layers: layers('KIV', 'KIV24') }, 'can make the test'],
  ])('%s with %j: %s', (key, fields, reason) => {
    expect(tileOf(key, hotel(fields)).isHindered).toBe(!!reason);
    if (reason) expect(told().join()).toMatch(new RegExp(reason));
    else expect(told()).toEqual([]);
  });

  test.each<[string, Partial<NetworkRecord>, boolean, string]>([
    ['wanSet', { gwLayerDevices: [{ ...router, onlineStatus: 'ON' }] }, true, 'on site only'],
    ['lanSet', { gwLayerDevices: [], masterList: [router] }, true, 'KOV200 .* on site only'],
    ['networkRestart', { layers: layers('LOQ', 'LQ8') }, true, 'On site all devices'],
    ['loopState', { layers: layers('SWITCH', 'FEP24') }, false, 'through the cloud only'],
  ])('%s with %j leads to the other way of managing', (key, fields, fromNimbo, reason) => {
    const standingOf = standingsFor(hotel(fields), fromNimbo);
    expect(standingOf(getToolMenu().find((tool) => tool.key === key) as ToolMenuEntry)).toBe('elsewhere');
    press(key, hotel(fields), fromNimbo);
    const { message, buttons = [] } = asked.mock.lastCall?.[0] ?? {};
    expect([message, buttons[1]?.text]).toEqual([expect.stringMatching(reason), 'Switch over']);
  });

  test.each<[string, Partial<NetworkRecord>, string]>([
    ['set up from afar', { isTunnelCreateNet: true }, 'here'],
    ['set up from afar, its devices not read yet', { isTunnelCreateNet: true, skills: undefined, layers: [] }, 'here'],
    ['set up on site', {}, 'elsewhere'],
  ])('through the cloud, only a network that was set up there can be reset: %s', (_, fields, standing) => {
    const reset = getToolMenu().find(({ key }) => key === 'networkReset') as ToolMenuEntry;
    expect(standingsFor(hotel(fields), true)(reset)).toBe(standing);
  });

  test('on site, tools that need the cloud say so, and offer to sign in', async () => {
    const keys = ['deliveryReport', 'fiveGfirst', 'roamingTuning'];
    const areHindered = (network: NetworkRecord) => keys.map((key) => tileOf(key, network, false).isHindered);
    expect(areHindered(hotel())).toEqual([false, false, false]);
    expect(areHindered(hotel({ nimboGroupId: undefined }))).toEqual([true, true, true]);
    expect(told().join()).toMatch(/wait for the synchronisation/);

    store.dispatch(appActions.setNimboAuth({ account: '' }));
    expect(areHindered(hotel())).toEqual([true, true, true]);
    const offersLogin = () => asked.mock.lastCall?.[0].buttons.some(({ text }) => text === 'Sign in');
    expect(offersLogin()).toBe(true);
    // A tool that runs only through the cloud.
    const { jobs, answer } = press('toggleIpc', hotel({ skills: [] }), false);
    expect(offersLogin()).toBe(false);
    answer(1);
    expect([offersLogin(), jobs]).toEqual([true, []]);
    await signIn();
  });

  test.each<[string, string]>([
    ['sendNet', 'NetSend'],
    ['deliveryReport', 'DeliveryReportIndex'],
    ['shareNet', 'NetShareIndex'],
    ['alarmOnOff', 'EditAlarmOnOff'],
    ['topo', 'OvraViewCommon'],
    ['addDevice', 'Switch over'],
  ])('on site, %s says that the phone doesn’t reach the cloud, until it does', async (key, next) => {
    // With a new login, the phone asks the cloud again.
    await signIn();
    line.fault = ({ route }) => (route.includes('/account/switch') ? 'cut' : undefined);
    const { jobs, isPale } = press(key, hotel(), false, new RequestError('No answer', 0, 'offline'));
    expect([isPale, told()]).toEqual([true, []]);
    const goOn = async () => {
      (await jobs[0]?.())?.();
      await commonDelay(0);
    };
    const reactions = () => [
      ...told(),
      ...[...jest.mocked(navigate).mock.calls, ...jest.mocked(navigateByName).mock.calls].map(([screen]) => screen),
      ...asked.mock.calls.map(([{ buttons }]) => buttons[1]?.text),
    ];
    await goOn();
    expect(reactions()).toEqual([I18n.t('NetInfoDetail.cloudUnreached')]);
    line.mend();
    await goOn();
    expect(reactions()).toEqual([I18n.t('NetInfoDetail.cloudUnreached'), next]);
  });

  test.each<[string, boolean]>([
    ['addDevice', false],
    ['networkTimeRestart', true],
    ['fiveGfirst', true],
    ['upgrade', false],
  ])('if the login ends while %s asks the cloud, the user can sign in', async (key, fromNimbo) => {
    const { jobs, answer } = press(key, hotel(), fromNimbo);
    // Switches over.
    if (key === 'addDevice') answer(1);
    asked.mockClear();
    store.dispatch(appActions.setNimboAuth({ account: '' }));
    (await jobs[0]?.())?.();
    expect(asked.mock.calls.map(([{ buttons }]) => buttons[1]?.text)).toEqual(['Sign in']);
    await signIn();
  });

  test.each<[string, boolean]>([
    ['networkRestart', true],
    ['networkTimeRestart', true],
    ['staBwList', true],
    ['dhcp_snooping', true],
    // They open, and say themselves what they lack.
    ['wifiManage', false],
    ['wanSet', false],
  ])('from afar, without a login or the cloud, %s is pale: %s', async (key, isPale) => {
    const master = { ...gateway, onlineStatus: 'ON' } as DeviceRecord;
    const network = hotel({ gwLayerDevices: [master], layers: undefined });
    expect(press(key, network).isPale).toBe(false);
    expect(press(key, network, true, new Error('No answer')).isPale).toBe(isPale);
    store.dispatch(appActions.setNimboAuth({ account: '' }));
    asked.mockClear();
    expect(press(key, network).isPale).toBe(isPale);
    expect(asked.mock.calls.map(([{ buttons }]) => buttons[1]?.text)).toEqual(isPale ? ['Sign in'] : []);
    await signIn();
  });

  test('the user can stop waiting for the upgrade while the cloud is silent, and nothing opens then', async () => {
    await signIn();
    line.fault = ({ route }) => (route.includes('/account/switch') ? 'cut' : undefined);
    const run = jest.fn();
    openUpgrade({ network: hotel(), fromNimbo: true, run, showGateways: jest.fn() });
    const [[job, changes]] = run.mock.calls as [[Job, boolean?]];
    expect(changes).toBeFalsy();
    const next = await job();
    expect(navigate).not.toHaveBeenCalled();
    next?.();
    expect([told(), run.mock.calls.length]).toEqual([[I18n.t('NetInfoDetail.cloudUnreached')], 1]);
    line.mend();
  });

  test('a tool that no device has on site either is not offered there', () => {
    const density = getToolMenu().find(({ key }) => key === 'highDensityEnvTesting') as ToolMenuEntry;
    // Without skills, as while its devices restart.
    for (const fields of [{}, { skills: [] }]) {
      const standingWith = (model: string) =>
        standingsFor(hotel({ ...fields, layers: layers('KIV', model) }), true)(density);
      expect(['KIV24', DENSITY_TEST_AP_MODELS[0] ?? ''].map(standingWith)).toEqual(['nowhere', 'elsewhere']);
    }
  });

  test('users who may only read keep the tools that show something', async () => {
    const { accounts, networks } = sim.world;
    const guest = accounts.find(({ account }) => account === 'colleague@example.com');
    const site = networks.find(({ lnid }) => lnid === 'harborview0001');
    site?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
    await signIn(guest?.account);
    const shared = hotel({ isShared: true, syncNimboStatus: 'SYNCOK' });
    expect(mayWrite(shared)).toBeUndefined();
    expect(tileOf('networkRestart', shared).isHindered).toBe(false);
    await withTenant(shared, () => isReadOnly(shared));
    expect(mayWrite(shared)).toBe(false);
    asked.mockClear();
    for (const key of ['networkRestart', 'deliveryReport', 'sendNet'])
      expect(tileOf(key, shared).isHindered).toBe(true);
    expect(asked).not.toHaveBeenCalled();
    // Two say the same.
    expect(overlays.list()).toHaveLength(2);
    for (const key of ['wifiManage', 'smartCheck']) expect(tileOf(key, shared).isHindered).toBe(false);
    // Nor can they reset a network that was set up from afar.
    expect(press('networkReset', { ...shared, isTunnelCreateNet: true }).jobs).toEqual([]);
    // On site the devices ask for their own password, but not for what runs through the cloud.
    expect(tileOf('networkRestart', shared, false).isHindered).toBe(false);
    for (const skills of [shared.skills, []]) {
      expect(tileOf('addDevice', { ...shared, skills }, false).isHindered).toBe(true);
      expect(asked).not.toHaveBeenCalled();
    }
    await signIn();
    expect(mayWrite(shared)).not.toBe(false);
  });
});

test('switching flow control on in the toolbox updates its programme, too', () => {
  const updateApplyStatus = jest.fn();
  const tool = getToolMenu().find(({ key }) => key === 'flowCtrl') as ToolMenuEntry;
  const page = { network: hotel({ onlineGateway: 1 }), fromNimbo: true, updateApplyStatus };
  pressTool(tool, { ...page, run: jest.fn(), showGateways: jest.fn() });
  const [screen, params] = jest.mocked(navigateByName).mock.lastCall ?? [];
  (params as { refresh: (isOn: boolean) => void }).refresh(true);
  expect([screen, updateApplyStatus.mock.calls]).toEqual([
    'EditIntFlowCtrl',
    [[{ name: 'smart_flow_control', status: true }]],
  ]);
});

test.each<[string, Partial<NetworkRecord>]>([
  ['WifiListACEn', { businessType: 'AC', onlineAc: 1 }],
  ['WifiListEn', { mixSceneData: { kumaApTotal: 2 } as NetworkRecord['mixSceneData'] }],
  ['NetWifiList', { mixSceneData: { kumaApTotal: 2, vanloApTotal: 1 } as NetworkRecord['mixSceneData'] }],
])('%s shows the Wi-Fis of a network that was made in the cloud as %j', (screen, fields) => {
  press('wifiManage', hotel({ lnid: 'old_17', ...fields }));
  const opened = [...jest.mocked(navigateByName).mock.calls, ...jest.mocked(navigate).mock.calls];
  expect(opened.map(([name]) => name)).toEqual([screen]);
});

test.each<[string, string[]]>([
  ['HomeWifiList', ['WIM', 'KIV']],
  ['NetWifiList', ['WIM', 'VUX']],
])('%s shows the Wi-Fis of a network with the main devices %j', (screen, types) => {
  press('wifiManage', hotel({ masterList: types.map((productType) => ({ productType }) as DeviceRecord) }));
  expect(jest.mocked(navigate).mock.calls.map(([name]) => name)).toEqual([screen]);
});

test('5 GHz is preferred only where an access point can do it', async () => {
  const bridges = { ...networkOf(sim, 'quarrylink0001'), skills: hotel().skills };
  (await press('fiveGfirst', bridges).jobs[0]?.())?.();
  expect(asked.mock.lastCall?.[0].message).toMatch(/^This project can't prefer 5 GHz: no access point/);
  expect(navigateByName).not.toHaveBeenCalled();
});

describe('before roaming is optimised', () => {
  const OLD = 'KIV_3.0(1)B62P2, Release(06186202)';
  const NEW = 'KIV_3.0(1)B72P2, Release(07207202)';
  test.each([
    ['nothing newer is there', OLD, OLD, /no newer one/, []],
    ['all can be upgraded', OLD, NEW, /need newer firmware/, ['Upgrade first']],
    ['one is new enough', NEW, NEW, /left out/, ['Upgrade first', 'Go on']],
    ['one is new enough, the others stay old', NEW, OLD, /left out/, ['Go on']],
  ])('the user reads about old access points: %s', async (_, first, recommended, message, ways) => {
    const points = sim.world.devices.filter(
      ({ networkId, productType }) => networkId === LNID && productType === 'KIV',
    );
    for (const point of points) Object.assign(point, { productClass: 'KIV20', software: OLD, recommended });
    Object.assign(points[0] ?? {}, { software: first });
    store.dispatch(appActions.clearCloudDeviceList());
    (await press('roamingTuning', { ...networkOf(sim, LNID), skills: hotel().skills }).jobs[0]?.())?.();
    const question = asked.mock.lastCall?.[0];
    const told = overlays.list().map(({ entry }) => (entry.kind === 'alert' ? entry.message : ''));
    expect([question?.message, ...told].join('')).toMatch(message);
    expect((question?.buttons ?? []).slice(1).map(({ text }) => text)).toEqual(ways);
  });
});

test('items of a scene say what they do, and the user’s own replace built-in ones', () => {
  const config: LegacySceneConfig = {
    udpFlowCfg: [
      { comment: 'guest', enable: 'on', downRate: '2048' },
      { comment: 'guest', enable: 'off', downRate: 1 },
      { comment: 'important', enable: 'on', downRateG: 1500 },
    ],
    lanCfg: [{ vlanid: '10', limit: '200' }],
    vlanCfg: { officeVlan: 10, iptvVlan: 30 },
    portVlan: { list: [{ vlanid: 30, port: ['-1', '0', '0', '-1'] }] },
    apLanCfg: [{ vlanId: '30', snList: ['a', 'b'] }],
    userDefineItems: [{ key: 'guest', workName: 'Lobby', workType: 'wireless', canGotoOtherLan: false }],
  };
  expect(getSceneFeature('guest', config)).toEqual([
    'At most 2.048 Mbps for each client',
    'At most 2.048 Mbps for each client',
    'No way into the other networks',
  ]);
  expect(getSceneFeature('impDev', config)).toEqual(['Room for 50 fixed addresses', 'At least 1.5 Mbps']);
  expect(getSceneFeature('iptvVlan', config)).toEqual(['Ports: LAN0 LAN3', '2 access points']);
  expect(getSceneFeature('iptvVlan', { ...config, lanCfg: undefined })).toEqual([]);
  expect(initSceneListName('guest', null, [], {}, config)).toEqual({
    sceneName: 'Lobby',
    sceneNameTips: 'Wi-Fi',
    isOpenScene: true,
  });
  expect(initSceneListName('customize', null, [], {}, {})).toMatchObject({ sceneName: 'Your own', isOpenScene: false });
});

test('devices that can’t move to the demo cloud are named, and an ended session is renewed', async () => {
  configure({ demoCwmpUrl: 'http://demo.example' });
  // They were restarted before.
  for (const device of sim.world.devices) device.awayUntil = 0;
  const network = { ...(await onSite(sim, 'harborview0001')), kestroUserToken: 'ended' };
  const { jobs, answer } = press('changeDemo', network, false);
  answer(1);
  const isOff = ({ networkId, status }: Device) => networkId === network.lnid && status !== 'ON';
  const off = sim.world.devices.filter(isOff).map(({ hostName }) => hostName);
  const fault = await jobs[0]?.().catch((error: Error) => error.message.split('\n').at(-1));
  expect(fault).toBe(off.join(', '));
});

test('before a reset, the user reads that it leaves out offline devices', async () => {
  const network = await onSite(sim, 'harborview0001');
  for (const offlineCount of [0, 2]) {
    const layers = [{ onlineCount: 1, offlineCount, totalCount: 1 + offlineCount, members: [] }] as never;
    await pressRisky('networkReset', { ...network, skills: hotel().skills, layers }, false);
    expect(`${asked.mock.lastCall?.[0].message}`.includes(I18n.t('NetInfoDetail.resetAway'))).toBe(offlineCount > 0);
  }
});

test('a phone that has joined another main device than the leader resets only if the cloud can’t be asked', async () => {
  const network = { ...(await onSite(sim, 'harborview0001')), skills: hotel().skills, mainDeviceSn: 'SECOND' };
  await pressRisky('networkReset', network, false);
  expect(overlays.list()).toMatchObject([{ entry: { message: expect.stringContaining('Hotel') } }]);
  expect(asked).not.toHaveBeenCalled();
  for (const key of ['networkReset', 'networkRestart']) {
    await pressRisky(key, { ...network, nimboGroupId: undefined }, false);
    expect(asked.mock.lastCall?.[0].message).toContain('Not included: Hotel gateway');
  }
});

test('a reset on site without an answer may have been done', async () => {
  const network = { ...(await onSite(sim, 'harborview0001')), skills: hotel().skills };
  line.fault = ({ data }) => (JSON.stringify(data).includes('devReset') ? 'cut' : undefined);
  const { jobs, answer } = await pressRisky('networkReset', network, false);
  answer(1);
  await expect(jobs[0]?.()).rejects.toThrow('may be going back');
  line.mend();
});

test("on another network's Wi-Fi, nothing is reset or restarted, and the user reads that", async () => {
  const network = { ...(await onSite(sim, 'harborview0001')), skills: hotel().skills };
  const join = (ssid: string) => {
    for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  };
  join('MapleStreet');
  for (const key of ['networkReset', 'networkRestart']) {
    const { jobs, answer } = await pressRisky(key, network, false);
    answer(1);
    await expect(jobs[0]?.()).rejects.toThrow('HarborView-Staff');
  }
  join('HarborView-Staff');
});

test('a project is deleted only after its devices have accepted the reset', async () => {
  const network = hotel({ isTunnelCreateNet: true, mainDeviceSn: 'NOBODY' });
  await networkStore.upsertNetwork(network);
  const stored = () => networkStore.queryNetwork({ filter: ({ lnid }) => lnid === network.lnid })[0]?.syncNimboStatus;
  const before = stored();
  const refused = await pressRisky('networkReset', network);
  refused.answer(1);
  await expect(refused.jobs[0]?.()).rejects.toThrow('The project stays');
  expect(stored()).toBe(before);

  const main = sim.world.lans.find(({ mainSn }) => sim.world.devices.some((device) => device.serialNumber === mainSn));
  const done = await pressRisky('networkReset', { ...network, mainDeviceSn: main?.mainSn });
  done.answer(1);
  await done.jobs[0]?.();
  expect(stored()).toBe('DELETE');
  await commonDelay(0);
  await syncEnd();
});
