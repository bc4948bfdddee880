import { movesOf } from '../needs/limitsAfter';
import { addressChangeOf, buildScenePush } from './buildScenePush';
import { rangeOf } from './cloudVlans';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneVlanDhcpConf } from './SceneCloudConfig';
import { type SceneSwitch, withPorts } from './SceneSwitch';
import type { FlowItem, IptvItem, SceneBusinessItem } from './SceneWorkConfig';
import { allSceneConfig, defaultLineNetItem, defaultWireItem, sceneDns } from './sceneDefaults';

const pool = (vlanId: number, change: Partial<SceneVlanDhcpConf> = {}): SceneVlanDhcpConf => ({
  vlanId,
  desc: `Network ${vlanId}`,
  dhcpPoolEnable: true,
  gwSviIpAddr: `192.168.${vlanId}.1`,
  gwSviMask: '255.255.255.0',
  gwDhcpIpStart: `192.168.${vlanId}.100`,
  gwDhcpIpEnd: `192.168.${vlanId}.149`,
  gwDns: `192.168.${vlanId}.5`,
  gwDhcpPoolSn: 'GW',
  ...change,
});

const limit = (ipStart: string) => ({
  isEnable: true,
  ipStart,
  ipEnd: ipStart.replace(/\d+$/, '149'),
  mode: 'share',
  comment: '',
  maxAllDownRate: 512,
  maxAllUpRate: 1500,
  minAllDownRate: 1,
  minAllUpRate: 1,
  intf: 'br-allwan',
});

/** What the devices have. The page shows neither VLAN 90 nor the Wi-Fi "Staff". */
const current = (): SceneChange['current'] => ({
  gateway: {
    sn: 'GW',
    nimboApSsidReqs: [
      { wlanId: 1, ssidName: 'Main', password: 'Maple-2026', vlanId: 1, isOpen: false },
      { wlanId: 8, ssidName: 'Guests', password: '', vlanId: 30, isOpen: true },
      { wlanId: 3, ssidName: 'Staff', password: 'By-a-colleague', vlanId: 95, isOpen: false },
    ],
    vlanAclConf: { rejectWanVlanIds: [90, 95], rejectLanVlanIds: [30] },
    gwFlowIpPolicyReq: [limit('192.168.60.100'), limit('192.168.90.100')],
    gwAuthFlowPolicyReq: [{ enable: false, upwidth: 0, downwidth: 0 }],
    kivSingleLanVlan: [],
  },
  switches: [{ sn: 'SW', swEnableLgpReq: true, swEnalbeDhcpSnoopingReq: false }],
  vlans: [pool(1), pool(30), pool(60), pool(90), pool(95)],
  ports: [
    { vlan: 1, port: ['-1', '0', '-1'] },
    { vlan: 60, port: ['1', '-1', '0'] },
  ],
});

const newRange = (vlan: string) => ({
  ipaddr: `192.168.${vlan}.1`,
  ipNum: '50',
  netMask: '255.255.255.0',
  vuMac: '',
});
const range = (vlan: string) => ({ ...newRange(vlan), first: `192.168.${vlan}.100` });
const item = (kind: SceneBusinessItem, keyId: number, vlan: string, change: Partial<SceneBusinessItem> = {}) => ({
  ...structuredClone(kind),
  keyId,
  vlan,
  workName: `Network ${vlan}`,
  isOpen: true,
  ipRange: range(vlan),
  ...change,
});
const wifi = (wlanId: number, ssidName: string, ssidPassword = '') => ({ wlanId, ssidName, ssidPassword });

const panel = (marks: number[]): SceneSwitch[] => [
  {
    serialNumber: 'SW',
    productClass: 'TAZ24',
    loqPortsList: [
      {
        slot: '1',
        status: 'ON',
        data: [
          marks.map(
            (portSelectStatus, port) => ({ port, order: port + 1, alias: `Gi${port + 1}`, portSelectStatus }) as never,
          ),
        ],
      },
    ],
  },
];

const tills = item(defaultLineNetItem, 10, '60');
const view = (change: Partial<SceneView> = {}): SceneView => ({
  wirelessList: [
    item(defaultWireItem, 2, '1', { wireCfg: wifi(1, 'Main', 'Maple-2026') }),
    item(defaultWireItem, 3, '30', { wireCfg: wifi(8, 'Guests') }),
  ],
  lineNetList: [tills],
  applicationList: structuredClone(allSceneConfig.defaultApplications),
  loqDevList: panel([20, -1, -1]),
  vuPortSelected: [-1, -1, -1],
  ...change,
});
const push = (after: Partial<SceneView>, at = current()) =>
  buildScenePush({ before: view(), after: view(after), current: at });

test('unchanged settings are sent as the devices have them', () => {
  const { gateway, vlans, ports } = current();
  const { nimboApSsidReqs, ...rest } = gateway;
  const [sentConfig, access] = push({});
  expect(sentConfig).toMatchObject({
    ...rest,
    ssidReqs: nimboApSsidReqs,
    vlanDhcpConfReqs: vlans.slice(1),
    vuVlanPorts: ports,
  });
  expect(access).toEqual({ sn: 'SW', swEnableLgpReq: true, swEnalbeDhcpSnoopingReq: false });
});

test('a new Wi-Fi is added with its limits, and a changed one keeps its addresses', () => {
  const before = view();
  const [main, guests] = before.wirelessList as [SceneBusinessItem, SceneBusinessItem];
  const flowCfg = { ...guests.flowCfg, isLimit: true, downRate: '20', upRate: '' };
  const terrace = item(defaultWireItem, 31, '31', {
    wireCfg: wifi(5, 'Terrace', 'Sunshine-26'),
    canGotoOtherLan: false,
  });
  const changed = { ...guests, flowCfg, wireCfg: wifi(8, 'Visitors', 'Welcome-26') };
  const [sentConfig] = push({ wirelessList: [main, changed, terrace] });
  expect(sentConfig?.ssidReqs?.map(({ ssidName }) => ssidName)).toEqual(['Main', 'Visitors', 'Staff', 'Terrace']);
  expect(sentConfig?.vlanDhcpConfReqs).toEqual([...current().vlans.slice(1), expect.objectContaining({ vlanId: 31 })]);
  expect(sentConfig?.vlanAclConf).toEqual({ rejectWanVlanIds: [90, 95], rejectLanVlanIds: [30, 31] });
  expect(sentConfig?.gwFlowIpPolicyReq).toHaveLength(3);
  expect(sentConfig?.gwFlowIpPolicyReq?.[2]).toMatchObject({ ipStart: '192.168.30.100', maxAllDownRate: 20000 });
});

test('a new business takes the addresses of the VLAN that it joins, or brings its own', () => {
  const joining = (ipRange: SceneBusinessItem['ipRange']) => {
    const staff = item(defaultWireItem, 31, '90', { workName: 'Staff', ipRange, wireCfg: wifi(5, 'Staff') });
    const [sentConfig] = push({ wirelessList: [...view().wirelessList, staff] });
    return sentConfig?.vlanDhcpConfReqs?.find(({ vlanId }) => vlanId === 90);
  };
  expect(joining(rangeOf(pool(90)))).toEqual({ ...pool(90), desc: 'Staff' });
  expect(joining(newRange('91'))).toMatchObject({ gwSviIpAddr: '192.168.91.1', gwDhcpIpStart: '192.168.91.1' });
});

test('a VLAN keeps the new addresses of one Wi-Fi when another one in it gets a new name', () => {
  const [main, guests] = view().wirelessList as [SceneBusinessItem, SceneBusinessItem];
  const staff = item(defaultWireItem, 31, '30', { wireCfg: wifi(3, 'Staff') });
  const before = view({ wirelessList: [main, guests, staff] });
  const wirelessList = [main, { ...guests, ipRange: newRange('35') }, { ...staff, workName: 'Crew' }];
  const [sentConfig] = buildScenePush({ before, after: view({ wirelessList }), current: current() });
  expect(sentConfig?.vlanDhcpConfReqs?.[0]).toMatchObject({ vlanId: 30, desc: 'Crew', gwSviIpAddr: '192.168.35.1' });
});

test('a pool keeps its DNS server', () => {
  const served = { ...tills, dhcpPosition: 'SW' as const, dhcpPoolSn: 'SW', ipRange: { ...range('60'), ipNum: '20' } };
  const at = current();
  at.vlans = [
    pool(60, { swSviIpAddr: '192.168.60.1', swDns: '192.168.60.9', gwSviIpAddr: undefined, gwDns: undefined }),
  ];
  const [withServer] = push({ lineNetList: [served] }, at);
  expect(withServer?.vlanDhcpConfReqs?.find(({ vlanId }) => vlanId === 60)).toMatchObject({ swDns: '192.168.60.9' });
});

test('a pool keeps its addresses when it moves to a switch and back, or to another VLAN', () => {
  const [onGateway, onSwitch] = [
    { ...tills, dhcpPoolSn: 'GW' },
    { ...tills, dhcpPosition: 'SW' as const },
  ];
  const move = (oldBusiness: SceneBusinessItem, newBusiness: SceneBusinessItem, vlan: SceneVlanDhcpConf) => {
    const [before, after] = [oldBusiness, newBusiness].map((business) => view({ lineNetList: [business] })) as [
      SceneView,
      SceneView,
    ];
    const [sentConfig] = buildScenePush({ before, after, current: { ...current(), vlans: [vlan] } });
    return sentConfig?.vlanDhcpConfReqs?.find(({ vlanId }) => vlanId === 60) as SceneVlanDhcpConf;
  };
  const existingVlanRecord = move(onGateway, { ...onGateway, dhcpPosition: 'SW' }, pool(60));
  expect(existingVlanRecord).toMatchObject({
    swDhcpIpStart: '192.168.60.100',
    swDns: '192.168.60.5',
    swDhcpPoolSn: '',
  });
  expect(existingVlanRecord).not.toHaveProperty('gwSviIpAddr');
  const back = move({ ...onSwitch, dhcpPoolSn: 'SW' }, { ...onGateway, dhcpPoolSn: 'SW' }, existingVlanRecord);
  expect(back).toMatchObject(pool(60));
  expect(back).not.toHaveProperty('swSviIpAddr');
  const [sentConfig] = push({ lineNetList: [{ ...onGateway, vlan: '61' }] });
  expect(sentConfig?.vlanDhcpConfReqs?.at(-1)).toMatchObject({ ...pool(60), vlanId: 61 });
  // The gateway itself is the DNS server.
  const named = pool(60, { gwDns: '192.168.60.1' });
  expect(move(onGateway, { ...onGateway, ipRange: range('62') }, named)).toMatchObject({ gwDns: '192.168.62.1' });
  expect(move(onGateway, { ...onGateway, dhcpPosition: 'SW' }, named)).toMatchObject({ swDns: sceneDns() });
});

test('deleting a business removes all its settings and frees its ports', () => {
  const [sentConfig, access] = push({ lineNetList: [], loqDevList: panel([-1, -1, -1]) });
  expect(sentConfig?.vlanDhcpConfReqs?.map(({ vlanId }) => vlanId)).toEqual([30, 90, 95]);
  expect(sentConfig?.gwFlowIpPolicyReq?.map(({ ipStart }) => ipStart)).toEqual(['192.168.90.100']);
  expect(sentConfig?.vuVlanPorts?.map((row) => (row as { vlan: number }).vlan)).toEqual([1]);
  expect(access?.swPortConfReqs).toMatchObject([{ port: 0, vlan: 1, type: 'Access' }]);
});

test('a wired network that is switched off gives up its ports, though the page keeps them for it', () => {
  const [, access] = push({ lineNetList: [{ ...tills, isOpen: false }] });
  expect(access?.swPortConfReqs).toMatchObject([{ port: 0, vlan: 1, type: 'Access' }]);
});

test('a wired network in the VLAN of a Wi-Fi keeps all but the limit when the Wi-Fi moves or is deleted', () => {
  const at = { ...current(), vlans: [pool(1), pool(70, { swPortList: [{ sn: 'SW', list: [2] }] })] };
  const flowCfg = { ...defaultWireItem.flowCfg, enable: true, isLimit: true };
  const doorbells = item(defaultWireItem, 21, '70', { wireCfg: wifi(4, 'Doorbells'), flowCfg, canGotoExtNet: false });
  const before = view({ wirelessList: [doorbells], lineNetList: [] });
  const moved = [{ ...doorbells, vlan: '71', ipRange: newRange('71') }];
  const pushed = (wirelessList: SceneBusinessItem[], comment: string) => {
    const gwFlowIpPolicyReq = [{ ...limit('192.168.70.100'), comment }];
    at.gateway = { ...at.gateway, vlanAclConf: { rejectWanVlanIds: [70] }, gwFlowIpPolicyReq };
    const change = { before, after: { ...before, wirelessList }, current: at };
    const [sentConfig] = buildScenePush(change);
    const moves = movesOf(addressChangeOf(change, sentConfig?.vlanDhcpConfReqs ?? []));
    return { ...sentConfig, limits: sentConfig?.gwFlowIpPolicyReq?.map(({ ipStart }) => ipStart), moves };
  };
  expect(pushed([], 'Doorbells')).toMatchObject({
    ...{ vlanDhcpConfReqs: [at.vlans[1]], vlanAclConf: { rejectWanVlanIds: [70] } },
    ...{ limits: [], moves: [] },
  });
  expect(pushed([], 'Network 70').limits).toEqual(['192.168.70.100']);
  expect(pushed(moved, 'Doorbells')).toMatchObject({
    ...{ vlanDhcpConfReqs: [at.vlans[1] ?? {}, { vlanId: 71, desc: 'Doorbells' }] },
    ...{ limits: ['192.168.71.1'], moves: [] },
  });
});

test('a Wi-Fi that moves takes its limit along', () => {
  const flowCfg = { ...defaultWireItem.flowCfg, enable: true, isLimit: true };
  const bar = item(defaultWireItem, 21, '90', { wireCfg: wifi(4, 'Bar'), flowCfg });
  const before = view({ wirelessList: [bar] });
  const after = { ...before, wirelessList: [{ ...bar, vlan: '91', ipRange: newRange('91') }] };
  const [sentConfig] = buildScenePush({ before, after, current: current() });
  expect(sentConfig?.gwFlowIpPolicyReq?.map(({ ipStart }) => ipStart)).toEqual(['192.168.60.100', '192.168.91.1']);
});

test('a business that moves to another VLAN takes its ports along', () => {
  const moved = { ...tills, vlan: '61', ipRange: range('61') };
  const [sentConfig, access] = push({
    lineNetList: [moved],
    loqDevList: panel([20, 20, -1]),
    vuPortSelected: [-1, -1, 20],
  });
  expect(sentConfig?.vlanDhcpConfReqs?.map(({ vlanId }) => vlanId)).toEqual([30, 90, 95, 61]);
  expect(access?.swPortConfReqs?.map(({ port, vlan }) => [port, vlan])).toEqual([
    [0, 61],
    [1, 61],
  ]);
  const marks = Object.fromEntries(
    ((sentConfig?.vuVlanPorts ?? []) as { vlan: number; port: string[] }[]).map((row) => [row.vlan, row.port]),
  );
  // Other ports of the old VLAN become free.
  expect(marks).toMatchObject({ 1: ['-1', '-1', '0'], 61: ['1', '1', '-1'] });
});

test('ports to other devices carry the VLANs that a switch gets; in plug-and-play mode they do so anyway', () => {
  const cafe = item(defaultWireItem, 31, '31', { wireCfg: wifi(4, 'Café') });
  const withPort = { loqDevList: panel([20, 20, -1]) };
  const withWifi = { wirelessList: [...view().wirelessList, cafe] };
  const links = (loqVlanMode: '0' | '1', vlanList: string, after: Partial<SceneView>) => {
    const settle = (list: SceneSwitch[]) =>
      list.map((device) => ({
        ...withPorts(device, (port) =>
          port.port === 2 ? { ...port, vlan: 5, vlanList, hasLinkTolvarDev: true } : port,
        ),
        loqVlanMode,
      }));
    const was = view();
    const is = view(after);
    const change = {
      before: { ...was, loqDevList: settle(was.loqDevList) },
      after: { ...is, loqDevList: settle(is.loqDevList) },
    };
    const rows = buildScenePush({ ...change, current: current() })[1]?.swPortConfReqs ?? [];
    return rows.filter(({ port }) => port === 2).map(({ type, vlan, vlanList: all }) => [type, vlan, all]);
  };
  const all = [['Trunk', 5, 'ALL']];
  expect([links('0', '5', withPort), links('1', '5,60', withPort), links('1', '5,60', withWifi)]).toEqual([
    all,
    all,
    all,
  ]);
  expect([links('0', '5', withWifi), links('1', '1-4094', withPort), links('1', '5', {})]).toEqual([[], [], []]);
});

test('a free port to which an access point has moved carries its Wi-Fis after the next push', () => {
  const loqDevList = panel([20, -1, -1]).map((device) => ({
    ...withPorts(device, (port) =>
      port.port === 2 ? { ...port, vlan: 1, vlanList: '1', hasLinkTolvarDev: true } : port,
    ),
    loqVlanMode: '1' as const,
  }));
  expect(push({ loqDevList })[1]?.swPortConfReqs).toMatchObject([{ port: 2, type: 'Trunk', vlan: 1, vlanList: 'ALL' }]);
});

test('free ports of a switch that leaves plug-and-play mode still carry all VLANs', () => {
  const smart = (marks: number[]) =>
    panel(marks).map((device) => ({ ...device, productClass: 'LQ10', loqVlanMode: '0' as const }));
  const [before, after] = [
    [-1, -1, -1],
    [20, -1, -1],
  ].map((marks) => view({ loqDevList: smart(marks) })) as [SceneView, SceneView];
  const at = current();
  const ports = () =>
    buildScenePush({ before, after, current: at })[1]?.swPortConfReqs?.map(({ port, vlan, vlanList }) => [
      port,
      vlan,
      vlanList,
    ]);
  expect(ports()).toEqual([
    [0, 60, 'ALL'],
    [1, 1, 'ALL'],
    [2, 1, 'ALL'],
  ]);
});

test('a switch also gets the VLANs that a switch behind it gets', () => {
  const between = (vlanList: string, known: number[]): SceneSwitch[] =>
    panel([-1]).map((device) => ({
      ...withPorts(device, (port) => ({ ...port, vlanList, hasLinkTolvarDev: true })),
      serialNumber: 'BETWEEN',
      loqVlanMode: '1',
      loqVlanList: known.map((vlanId) => ({ vlanId })),
    }));
  const links = (vlanList: string, known: number[]) => {
    const [before, after] = [panel([20, -1, -1]), panel([20, 20, -1])].map((behind) =>
      view({ loqDevList: [...behind, ...between(vlanList, known)] }),
    ) as [SceneView, SceneView];
    const row = buildScenePush({ before, after, current: current() }).at(-1);
    return [
      row?.swPortConfReqs?.map(({ vlanList: all }) => all),
      row?.vlanDhcpConfReqs?.some((vlanRecord) => vlanRecord.vlanId === 60),
    ];
  };
  expect(links('1,30', [1, 30, 60])).toEqual([['ALL'], true]);
  expect(links('1-4094', [1, 30, 95])).toEqual([['ALL'], true]);
  // The Wi-Fi "Staff" was added elsewhere. The next push tells the switch its VLAN.
  expect(links('1-4094', [1, 30, 60])).toEqual([['ALL'], true]);
  expect(links('1-4094', [1, 30, 60, 95])).toEqual([undefined, undefined]);
});

test('a Wi-Fi that joins or leaves a VLAN does not change its limit, and only guests block it from other networks', () => {
  const limited = { ...defaultWireItem.flowCfg, isLimit: true };
  const apart = { canGotoOtherLan: false, flowCfg: limited };
  const guests = item(defaultWireItem, 3, '60', { ...apart, wireCfg: wifi(8, 'Guests') });
  const terrace = item(defaultWireItem, 21, '60', { ...apart, wireCfg: wifi(3, 'Terrace') });
  const added = item(defaultWireItem, 22, '60', { wireCfg: wifi(5, 'Garden') });
  const at = current();
  at.gateway.vlanAclConf = { rejectWanVlanIds: [], rejectLanVlanIds: [60] };
  const before = view({ wirelessList: [guests, terrace], lineNetList: [] });
  const rulesFor = (wirelessList: SceneBusinessItem[]) => {
    const [sentConfig] = buildScenePush({ before, after: { ...before, wirelessList }, current: at });
    return [sentConfig?.vlanAclConf?.rejectLanVlanIds, sentConfig?.gwFlowIpPolicyReq?.map(({ ipStart }) => ipStart)];
  };
  const both = ['192.168.60.100', '192.168.90.100'];
  expect(rulesFor([terrace])).toEqual([[], both]);
  const to30 = { vlan: '30', ipRange: range('30') };
  const withNext = [...both, '192.168.30.100'];
  expect(rulesFor([{ ...guests, ...to30 }, terrace])).toEqual([[30], withNext]);
  expect(rulesFor([guests, { ...terrace, ...to30 }])).toEqual([[60], withNext]);
  expect(rulesFor([guests, terrace, added])).toEqual([[60], both]);
  expect(rulesFor([])).toEqual([[], ['192.168.90.100']]);
});

test('guests who are blocked from other networks stay so in their next VLAN, but never block the default one', () => {
  const before = view({
    wirelessList: [item(defaultWireItem, 3, '60', { wireCfg: wifi(8, 'Guests') })],
    lineNetList: [],
  });
  const moveTo = (vlan: string, rejected: number[], canGotoOtherLan: boolean) => {
    const at = current();
    at.gateway.vlanAclConf = { rejectWanVlanIds: [], rejectLanVlanIds: rejected };
    const [guests] = before.wirelessList.map((business) => ({ ...business, canGotoOtherLan }));
    const was = { ...before, wirelessList: [guests as SceneBusinessItem] };
    const after = { ...was, wirelessList: [{ ...guests, vlan } as SceneBusinessItem] };
    return buildScenePush({ before: was, after, current: at })[0]?.vlanAclConf?.rejectLanVlanIds;
  };
  expect(moveTo('61', [60], false)).toEqual([61]);
  // The default VLAN is never blocked.
  expect(moveTo('1', [60], false)).toEqual([]);
});

test('the first own VLAN of guests is blocked from other networks', () => {
  const guests = (vlan: string) => [item(defaultWireItem, 3, vlan, { wireCfg: wifi(8, 'Guests') })];
  const closed = (before: SceneBusinessItem[], after: SceneBusinessItem[]) => {
    const at = current();
    at.gateway.vlanAclConf = { rejectWanVlanIds: [], rejectLanVlanIds: [] };
    const change = { before: view({ wirelessList: before }), after: view({ wirelessList: after }), current: at };
    return buildScenePush(change)[0]?.vlanAclConf?.rejectLanVlanIds;
  };
  expect(closed([], guests('80'))).toEqual([80]);
  expect(closed(guests('1'), guests('80'))).toEqual([80]);
  // Another user has lifted the block.
  expect(closed(guests('80'), guests('80'))).toEqual([]);
  expect(closed(guests('80'), guests('81'))).toEqual([]);
});

test('a port of the gateway is untagged in one VLAN only, also when it becomes free', () => {
  const ports = [
    { vlan: 233, port: ['1', '-1', '-1'] },
    { vlan: 1, port: ['0', '0', '0'] },
    { vlan: 60, port: ['-1', '1', '1'] },
  ];
  const before = view({ vuPortSelected: [20, -1, -1] });
  const after = { ...before, vuPortSelected: [-1, -1, 20] };
  const [sentConfig] = buildScenePush({ before, after, current: { ...current(), ports } });
  expect(sentConfig?.vuVlanPorts).toEqual([
    { vlan: 233, port: ['-1', '-1', '1'] },
    { vlan: 1, port: ['0', '0', '0'] },
    { vlan: 60, port: ['1', '1', '-1'] },
  ]);
});

test('television is sent to access points, and the bandwidth in kbps', () => {
  const applicationList = view().applicationList.map((application) => {
    if (application.key === 'iptv') return { ...application, isOpen: true, kivSelected: ['AP1'] } satisfies IptvItem;
    if (application.key !== 'flowCtrl') return application;
    return {
      ...application,
      isOpen: true,
      flowCfg: { ...application.flowCfg, totalUp: '40', totalDown: '300' },
    } satisfies FlowItem;
  });
  const [sentConfig] = push({ applicationList });
  expect(sentConfig?.kivSingleLanVlan).toEqual([{ applySn: 'AP1', vlanId: 244, portId: '1', transmode: 'bridge' }]);
  expect(sentConfig?.vlanDhcpConfReqs?.at(-1)).toMatchObject({
    vlanId: 244,
    dhcpPoolEnable: false,
    gwDhcpPoolSn: 'GW',
  });
  expect(sentConfig?.gwAuthFlowPolicyReq).toEqual([{ enable: true, upwidth: 40000, downwidth: 300000 }]);
});
