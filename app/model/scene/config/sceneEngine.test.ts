import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { cacuVlanList, checkFlowCfg, checkItemParams } from './checkItems';
import { checkLoqSta, clearLoqPortSelectStatus, clearVirtualLinkedStatus, initVuPortLinked } from './portMarks';
import { updateGwConfig } from './pushRows';
import { checkNimboAllDevStatus, triggerPortAndSwitch } from './readiness';
import type { SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from './sceneDefaults';
import { setSceneTipStatus, updateSceneConfig } from './sceneRecords';
import {
  checkIpAndVlan,
  checkSetSceneCondition,
  checkTip,
  compareTwoConfig,
  configPortVlan,
  getOtherSwPortConfReqs,
  setMultLoqPortVlan,
  updateSwConfig,
} from './spare';
import { transNimboConfigToWorkConfig } from './transNimboConfigToWorkConfig';

const sim = useSimulator();
const line = useFaultyLine(sim);
const OFFICE = 'maplestreet001';

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});

const prepared = async (lnid: string) => {
  const network = networkOf(sim, lnid);
  await perpareCommonData(network, true, false);
  return network;
};

const range = (ipaddr: string, ipNum = '100') => ({ ipaddr, ipNum, netMask: '255.255.255.0', vuMac: 'aa' });
const wired = (change: Partial<SceneBusinessItem> = {}): SceneBusinessItem => ({
  ...structuredClone(defaultLineNetItem),
  keyId: 30,
  workName: 'Tills',
  isOpen: true,
  vlan: '30',
  ipRange: range('192.168.30.1'),
  ...change,
});
const wifi = (change: Partial<SceneBusinessItem> = {}): SceneBusinessItem => ({
  ...structuredClone(defaultWireItem),
  keyId: 31,
  workName: 'Guests',
  isOpen: true,
  vlan: '31',
  wireCfg: { wlanId: 8, ssidName: 'Guests', ssidPassword: 'Welcome-26' },
  ipRange: range('192.168.31.1'),
  ...change,
});

describe('an item beside the others', () => {
  const otherBusinesses = [
    wired(),
    wifi(),
    wifi({ keyId: 2, vlan: '1', wireCfg: { ssidName: 'Main', ssidPassword: '' }, ipRange: range('192.168.10.1') }),
  ];
  const own = { keyId: 40, vlan: '40', ipRange: range('192.168.40.1') };
  const text = (key: string, params?: object) => I18n.t(`sceneConfig.${key}`, params);

  test.each<[string, SceneBusinessItem, string]>([
    ['switched off, whatever it holds', wired({ workName: '', vlan: 'x', isOpen: false }), ''],
    ['fine', wired(own), ''],
    [
      'on the default VLAN, as others are',
      wifi({ ...own, vlan: '1', wireCfg: { ssidName: 'X', ssidPassword: '' } }),
      'inputLegalVlan',
    ],
    ['without a name', wired({ ...own, workName: '' }), 'emputyName'],
    ['on the VLAN of another', wired({ ...own, vlan: '31' }), 'existVlanTip'],
    ['on no VLAN', wired({ ...own, vlan: '5000' }), 'inputLegalVlan'],
    ['on the VLAN of an Internet line', wired({ ...own, vlan: '99' }), 'vlanUsedByWan'],
    [
      'with the name of another Wi-Fi',
      wifi({ ...own, wireCfg: { ssidName: ' Guests ', ssidPassword: '' } }),
      'sameSsidName',
    ],
    [
      'with a short password',
      wifi({ ...own, wireCfg: { ssidName: 'New', ssidPassword: 'short' } }),
      'SsidNameMsgError',
    ],
    ['without an address', wired({ ...own, ipRange: range('') }), 'ipNotLegal'],
    ['with more addresses than it holds', wired({ ...own, ipRange: range('192.168.40.1', '300') }), 'inputLegalIpNum'],
    ['in the default network', wired({ ...own, ipRange: range('192.168.10.200') }), 'ipIsRepeated'],
  ])('%s', (_, item, key) => {
    const verdict = checkItemParams(item, otherBusinesses, { needSetIp: true, wanVlanList: [{ vlanId: 99 }] });
    const params = { vlan: '99', networkNameEn: 'Main' };
    expect(verdict).toEqual(key ? { success: false, msg: text(key, params) } : { success: true, msg: '' });
  });

  test.each([
    ['192.168.40.0', 'Tills', 'createNet.IPCannotBeNetAddr'],
    ['192.168.40.255', 'Tills', 'createNet.IPCannotBeNetAddr'],
    ['192.168.40.1', 'IPTV', 'NetSceneSmart.nameOfTelevision'],
  ])('cables at %s with the name %s', (ipaddr, workName, key) => {
    const { msg } = checkItemParams(wired({ ...own, workName, ipRange: range(ipaddr) }), otherBusinesses);
    expect(msg).toBe(I18n.t(key, { name: workName }));
  });

  test('the present values of a Wi-Fi are not checked again', () => {
    const oldBusiness = wifi({ ...own, wireCfg: { ssidName: 'Guests', ssidPassword: 'f'.repeat(64) } });
    const twin = (change: object) => ({ ...oldBusiness, wireCfg: { ...oldBusiness.wireCfg, ...change } });
    const isFine = (item: SceneBusinessItem, before?: SceneBusinessItem) =>
      checkItemParams(item, otherBusinesses, { oldBusiness: before }).success;
    expect(isFine({ ...oldBusiness, vlan: '41' }, oldBusiness)).toBe(true);
    expect(isFine({ ...oldBusiness, vlan: '1' }, oldBusiness)).toBe(false);
    const atHome = { ...oldBusiness, vlan: '1', ipRange: range('192.168.10.1') };
    expect(isFine(atHome, atHome)).toBe(true);
    // In the default VLAN, the form shows no addresses.
    expect(isFine({ ...atHome, ipRange: wired().ipRange }, atHome)).toBe(true);
    expect(isFine(twin({ ssidPassword: 'Welcome-27' }), oldBusiness)).toBe(true);
    expect(isFine(twin({ ssidPassword: 'f'.repeat(65) }), oldBusiness)).toBe(false);
    expect(isFine(twin({ ssidPassword: 'Welcome-27' }))).toBe(false);
  });

  test('only the rates of the chosen mode are checked', () => {
    const flow = { ...wired().flowCfg, isLimit: true, downRateG: '', upRateG: '' };
    expect(checkFlowCfg(flow).success).toBe(true);
    expect(checkFlowCfg({ ...flow, mode: 'per_ip' }).success).toBe(false);
    expect(checkFlowCfg({ ...flow, mode: 'per_ip', isLimit: false }).success).toBe(true);
  });

  test('interfaces and VLANs of a small plan', () => {
    const reason = (addresses: string[], vlans: string[]) => checkIpAndVlan(addresses, vlans).reason;
    expect(reason(['192.168.2.1', ''], ['2', '4090', ''])).toBe('');
    expect(reason([], ['233'])).toBe(text('vlanRestriction'));
    expect(reason(['192.168.2.255'], [])).toBe(text('ipInputError'));
    expect(reason(['192.168.2.1', '192.168.2.9'], [])).toBe(text('ipCannotBeRepeated'));
    expect(reason([], ['20', ' 20'])).toBe(text('vlanCannotBeRepeated'));
    expect(cacuVlanList([wifi(), wifi({ vlan: '1' })], [wired({ enable: false })], [])).toEqual([31]);
  });
});

const port = (number: number, more: object = {}) => ({
  port: number,
  order: number + 1,
  alias: `Gi${number + 1}`,
  vlan: 1,
  portSelectStatus: -1,
  ...more,
});
const switchWith = (serialNumber: string, productClass: string, ports: object[]): SceneSwitch => ({
  serialNumber,
  productClass,
  loqPortsList: [{ slot: '1', status: 'ON', data: [[...(ports as never[]), {}]] }],
});

describe('what is sent to the devices', () => {
  test('reads back as it was sent, time after time', async () => {
    const network = await prepared(OFFICE);
    const sn = network.gwLayerDevices?.[0]?.serialNumber ?? '';
    const flowCfg = { ...wired().flowCfg, isLimit: true, downRate: '50', upRate: '' };
    let items = [wifi({ canGotoOtherLan: false, flowCfg, ipRange: range('192.168.31.1', '254') })];
    for (let round = 0; round < 3; round++) {
      let rows = [{ sn }];
      for (const item of items) rows = updateGwConfig(item.workType, item, rows);
      const [row] = rows as ReturnType<typeof updateGwConfig>;
      expect(row).toMatchObject({
        ssidReqs: [{ ssidName: 'Guests', vlanId: 31, wlanId: 8, isGuest: true, isOpen: false }],
        vlanDhcpConfReqs: [{ vlanId: 31, gwDhcpIpStart: '192.168.31.1', gwDhcpIpEnd: '192.168.31.254' }],
        vlanAclConf: { rejectWanVlanIds: [], rejectLanVlanIds: [31] },
        gwFlowIpPolicyReq: [{ maxAllDownRate: 50000, maxAllUpRate: 1000000, minAllDownRate: 1 }],
      });
      const list = [{ ...row, sn, nimboApSsidReqs: row?.ssidReqs }];
      const read = transNimboConfigToWorkConfig(network, { list, networkVlanDhcpList: row?.vlanDhcpConfReqs });
      items = (read?.defaultWireItems ?? []).filter(({ isOpen }) => isOpen);
      expect(items).toMatchObject([{ vlan: '31', canGotoOtherLan: false, ipRange: { ipNum: '254' } }]);
    }
  });

  test('two items in one VLAN send it once; the default one is never sent', () => {
    let rows: ReturnType<typeof updateGwConfig> = [{ sn: 'GW' }];
    for (const item of [wifi({ vlan: '30' }), wired(), wifi({ vlan: '1' })])
      rows = updateGwConfig(item.workType, item, rows);
    expect(rows[0]?.vlanDhcpConfReqs?.map(({ vlanId }) => vlanId)).toEqual([30]);
    expect(rows[0]?.ssidReqs).toHaveLength(2);
  });

  test('ports: access ports on managed switches, trunks otherwise; those of other items stay', () => {
    const ports = [
      port(0, { portSelectStatus: 40 }),
      port(1, { hasLinkTolvarDev: true }),
      port(2),
      port(3, { portSelectStatus: 50 }),
    ];
    const managed = switchWith('SW1', 'TAZ24', ports);
    const smart = switchWith('SW2', 'LQ10', ports);
    const item = wired({ devSelected: [managed, smart] as never });
    const before = { port: 3, alias: 'Gi4', description: 'Cameras', type: 'Access' as const, vlan: 70, vlanList: '70' };
    const rows = updateSwConfig('lineNet', item, [
      { sn: 'SW1', swPortConfReqs: [before] },
      { sn: 'SW2' },
      { sn: 'SW3' },
    ]);
    expect(rows[0]?.swPortConfReqs).toMatchObject([
      { port: 0, type: 'Access', vlan: 30, vlanList: '30', description: 'Tills' },
      { port: 1, type: 'Trunk', vlan: 1, vlanList: 'ALL' },
      { port: 2, type: 'Access', vlan: 1, vlanList: '1' },
      before,
    ]);
    expect(rows[1]?.swPortConfReqs).toMatchObject([
      { type: 'Trunk', vlan: 30, vlanList: 'ALL' },
      { vlan: 1 },
      { vlan: 1 },
    ]);
    expect(rows[2]).toEqual({ sn: 'SW3' });
    expect(getOtherSwPortConfReqs(managed).map((row) => row.port)).toEqual([1]);
    expect(getOtherSwPortConfReqs(managed, true).map((row) => row.port)).toEqual([1, 2]);
  });
});

describe('ports', () => {
  test('with our devices are marked, unless the cloud leaves out a switch', async () => {
    const network = await prepared(OFFICE);
    const device = sim.world.devices.find(
      ({ networkId, productType }) => networkId === OFFICE && productType === 'LOQ',
    );
    const otherDevice = switchWith(device?.serialNumber ?? '', 'LQ10', device?.ports.map((_, i) => port(i)) ?? []);
    const [marked] = await checkLoqSta([otherDevice], network);
    const links = marked?.loqPortsList?.[0]?.data?.[0]?.filter(
      (socket) => 'port' in socket && 'hasLinkTolvarDev' in socket,
    );
    expect(links).toHaveLength(device?.ports.length ?? 0);
    expect(await checkLoqSta([otherDevice, switchWith('NOBODY', 'LQ10', [port(0)])], network)).toEqual([]);
    const linked = await initVuPortLinked(network, true, [-1, -1, -1, -1]);
    expect(linked).toContain(1);
    // Unread ports don't count as free.
    line.fault = ({ route }) => (/webcli|portinfo/.test(route) ? { code: 9, msg: 'busy' } : undefined);
    for (const portInfo of [[], [{}]]) {
      await expect(initVuPortLinked(network, true, [-1, -1, -1, -1], portInfo)).rejects.toThrow('busy');
    }
    line.mend();
  });

  test('are freed with their item, and with the unmanaged devices that were connected to them', () => {
    const device = switchWith('SW1', 'LQ10', [port(0, { portSelectStatus: 15 }), port(1, { portSelectStatus: 16 })]);
    const marks = (switches: SceneSwitch[]) =>
      switches[0]?.loqPortsList?.[0]?.data?.[0]?.flatMap((socket) =>
        'portSelectStatus' in socket ? [socket.portSelectStatus] : [],
      );
    expect(marks(clearLoqPortSelectStatus([device], ['SW1'], 5))).toEqual([-1, 16]);
    expect(marks(clearLoqPortSelectStatus([device], ['SW2'], 5))).toEqual([15, 16]);
    const hung = { parentSn: 'SW1', parentPortId: 2, parentProductType: 'LOQ' };
    const atGateway = { parentSn: 'GW', parentPortId: 1, parentProductType: 'VUX' };
    const { swList, vuPortSelected } = clearVirtualLinkedStatus([device], [15, 15], [hung, atGateway] as never);
    expect([marks(swList), vuPortSelected]).toEqual([
      [15, -1],
      [-1, 15],
    ]);
  });

  test("the gateway's table for a wired network and television", () => {
    const plan = { lineVlan: 30, iptvVlan: 244, isOpenIPTV: true };
    const table = {
      list: [
        { vlanid: '1', port: ['0', '0', '0'] },
        { vlanid: '233', port: ['-1', '-1', '-1'] },
        { vlanid: '77', port: ['1', '1', '1'] },
      ],
    };
    const kept = [{ vlanid: 233 }, { vlanid: 30 }, { vlanid: 244 }];
    expect(configPortVlan(plan, table, [0, 1, 2], kept, [0, 1, 2]).list).toEqual([
      { vlanid: '1', port: ['0', '0', '0'] },
      { vlanid: '233', port: ['-1', '1', '1'] },
      { vlanid: '30', port: ['1', '-1', '1'] },
      { vlanid: '244', port: ['1', '1', '-1'] },
    ]);
  });
});

test('smart switches get their VLANs one after another, until one fails', async () => {
  const network = await onSite(sim, 'harborview0001');
  const device = sim.world.devices.find(({ hostName }) => hostName === 'Floor 2 switch');
  if (!device) throw new Error('no smart switch');
  const ports = [port(0, { vlan: 30 }), port(1, { vlan: 30 })];
  const otherDevice: SceneSwitch = {
    ...switchWith(device.serialNumber, 'LQ10', ports),
    softwareVersion: device.software,
    localIp: device.ip,
    loqVlanMode: '1',
    loqVlanList: [{ vlanId: 1 }],
  };
  const silent = { ...otherDevice, serialNumber: 'GONE', localIp: '10.9.9.9' };
  expect(await setMultLoqPortVlan([otherDevice], [1, 30], [30], network)).toMatchObject({ code: 0, success: true });
  expect(device.ports.slice(0, 3).map(({ vlan }) => vlan)).toEqual([30, 30, 1]);
  const result = await setMultLoqPortVlan([silent, otherDevice], [1, 40], [40], network);
  expect(result).toMatchObject({ code: -1, success: false });
  expect(device.ports[0]?.vlan).toBe(30);
});

test('a slow connection leaves no switch of a shared network half configured', async () => {
  const { world } = sim;
  const colleague = world.accounts.find(({ email }) => email === 'colleague@example.com');
  const accountId = colleague?.id ?? 0;
  const hotel = world.networks.find(({ lnid }) => lnid === 'harborview0001');
  hotel?.shares.push({ accountId, privilege: 'WRITE', shareCode: 'K1', since: 0 });
  await signIn('colleague@example.com');
  const ownTenant = world.tenants.find(({ memberIds }) => memberIds.includes(accountId));
  const device = world.devices.find(({ hostName }) => hostName === 'Floor 2 switch');
  const otherDevice: SceneSwitch = {
    ...switchWith(`${device?.serialNumber}`, 'LQ10', [port(0, { vlan: 50 })]),
    loqVlanMode: '1',
    loqVlanList: [{ vlanId: 1 }],
  };
  let isSlow = true;
  line.fault = ({ method }) => {
    if (!isSlow || method === 'GET') return undefined;
    isSlow = false;
    return () => {
      // Meanwhile, the phone works for the user's own projects: a tenant is held for three seconds only.
      void withTenant({ tenantId: ownTenant?.id }, async () => {});
      return new Promise((resolve) => setTimeout(resolve, 3200));
    };
  };
  const network = networkOf(sim, 'harborview0001');
  expect(await setMultLoqPortVlan([otherDevice], [1, 50], [50], network, true)).toMatchObject({
    code: 0,
    success: true,
  });
  expect(isSlow).toBe(false);
  expect(device?.ports[0]?.vlan).toBe(50);
  line.mend();
  await signIn();
}, 15000);

test('a network can take a scene if its gateway is new enough and all its devices are online', async () => {
  const network = await prepared(OFFICE);
  expect(await checkSetSceneCondition(network)).toEqual({ code: 0, msg: '' });
  const [gateway] = network.gwLayerDevices ?? [];
  const old = { ...network, gwLayerDevices: [{ ...gateway, softwareVersion: 'VU_3.0(1)B11P2, Release(06183102)' }] };
  expect(await checkSetSceneCondition(old as typeof network)).toMatchObject({ code: -1 });
  expect(await checkSetSceneCondition(await prepared('quarrylink0001'))).toMatchObject({ code: -2 });

  const device = sim.world.devices.find(({ networkId, productType }) => networkId === OFFICE && productType === 'LOQ');
  if (!device) throw new Error('no smart switch');
  expect(await checkNimboAllDevStatus(network, 0, 0)).toMatchObject({ code: 0 });
  device.status = 'OFF';
  expect(await checkNimboAllDevStatus(network, 0, 0)).toMatchObject({ code: -1, data: {} });
  device.status = 'ON';
  // Unread devices don't count as online.
  expect(await checkNimboAllDevStatus({ ...network, nimboGroupId: 1 }, 0, 0)).toMatchObject({ code: -1 });
  expect(await triggerPortAndSwitch(device.serialNumber, network)).toBe(true);
}, 60000);

test('the scene is stored on the phone and in the cloud; its record shows what has changed since', async () => {
  const network = { ...(await prepared(OFFICE)), networkScene: 'office' };
  const work = {
    lanCfg: [{ vlanid: 20, ipstart: '192.168.20.2', limit: 100, netmask: '255.255.255.0' }],
    vlanCfg: { officeVlan: 20 },
    ssidCfg: { guest: { vlanId: 80 } },
    wanCfg: [],
    aclCfg: [],
    udpFlowCfg: [],
  };
  expect(await checkTip(network)).toBe(true);
  setSceneTipStatus(network);
  await updateSceneConfig(network, work, {});
  expect(await checkTip(network)).toBe(false);
  const [stored] = (await kvStorage.readData<object[]>('localSceneCfgList')) ?? [];
  expect(stored).toMatchObject({
    scene: 'office',
    hasUpload: true,
    staRange: [
      { type: 'office', ipRange: [{ ipStart: '192.168.20.2', ipEnd: '192.168.20.101' }] },
      { type: 'impDev', ipRange: [{ ipStart: '192.168.20.101', ipEnd: '192.168.20.250' }] },
    ],
  });
  const last = { ...work, scene: 'office' };
  const lan = work.lanCfg.map((row) => ({ ...row, lastaddr: '192.168.20.7' }));
  expect(compareTwoConfig(network, last, { ...work, lanCfg: lan }).isChanged).toBe(false);
  expect(compareTwoConfig(network, last, { ...work, ssidCfg: {}, wanCfg: [{}] })).toEqual({
    isChanged: true,
    msg: I18n.t('sceneConfig.sceneInvalidMsgMulti', { nameTipEn: 'Wi-Fi, Internet' }),
  });
});
