import { commonDelay } from '#/core/helpers/time';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import { useSimulator } from '#/testing/simulator';
import { initNewItem } from '../config/initNewItem';
import { FREE_PORT, portMarkOf, portsOf, withPorts } from '../config/SceneSwitch';
import type { IptvItem, SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneDns } from '../config/sceneDefaults';
import { isPortIn } from '../needs/gatewayPorts';
import { addressesIn } from '../needs/limitRules';
import { readVlanPools, runAllSteps } from './asking';
import { limitedBusinessesOf } from './businessChange';
import { basicCheck, checkUnusedVlan } from './checks';
import { readPortVlans } from './gatewayMarks';
import { getSmartSceneIptvInfo } from './getSmartSceneIptvInfo';
import { getSmartSceneLineNetList } from './getSmartSceneLineNetList';
import { getSmartSceneWirelessList } from './getSmartSceneWirelessList';
import { getVlanBusinessList } from './getVlanBusinessList';
import { initSmartSceneGwInfo } from './initSmartSceneGwInfo';
import { deleteSmartSceneIptv } from './iptvWrites';
import { changeLimitsSteps } from './limitSteps';
import { freePortsSteps, moveLanPortsSteps } from './memberPorts';
import {
  deleteSmartSceneLineNet,
  deleteSmartSceneWireless,
  setPolicyRouter,
  setSmartSceneIptv,
  setSmartSceneLineNet,
  setSmartSceneWireless,
} from './spare';
import { getSwDevPanel, initSmartSceneSwList } from './switchPanels';
import { getItemStartEndIp } from './vlanPools';

const sim = useSimulator();
const line = useFaultyLine(sim);
const OFFICE = 'maplestreet001';
const VILLA = 'cedarlane00001';

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());

const prepared = async (lnid: string): Promise<NetworkRecord> => {
  const network = networkOf(sim, lnid);
  await perpareCommonData(network, true, false);
  return network;
};
const documents = (lnid: string) => sim.world.networks.find((network) => network.lnid === lnid)?.documents ?? {};
const ssidsIn = (id: string) =>
  (sim.world.lans.find((lan) => lan.id === id)?.documents.wireless.ssidList ?? []) as Record<string, string>[];
const vlansOf = async (network: NetworkRecord) => (await readVlanPools(network, true)).map(({ vlanId }) => vlanId);
const done = { code: 0, msg: '' };
const range = (ipaddr: string, ipNum = '100') => ({ ipaddr, ipNum, netMask: '255.255.255.0', vuMac: '' });
const writes = ({ method, route }: SentRequest) => method !== 'GET' && route.includes('/smartscene/');

const newWifi = (items: SceneBusinessItem[], vlan = '40'): SceneBusinessItem => ({
  ...initNewItem('wireless', items, []),
  workName: 'Tablets',
  vlan,
  wireCfg: { wlanId: 5, ssidName: 'Tablets', ssidPassword: 'Tablet-2026' },
  flowCfg: { ...(items[0] as SceneBusinessItem).flowCfg, isLimit: true, downRate: '20', upRate: '' },
  ipRange: range(`192.168.${vlan}.10`),
});

describe('Wi-Fis of a scene', () => {
  test('are read with their VLAN, their addresses and whether they are blocked', async () => {
    const network = await prepared(OFFICE);
    documents(OFFICE).vlanAcl = { rejectLanVlanIds: [30] };
    const [main, guests] = await getSmartSceneWirelessList(network);
    expect(main).toMatchObject({ isOpen: true, vlan: '1', wireCfg: { wlanId: 1, ssidName: 'MapleStreet' } });
    // The default LAN's own pool.
    expect(main?.ipRange).toMatchObject({ ipaddr: '192.168.10.2', ipNum: '250' });
    expect(guests).toMatchObject({
      vlan: '30',
      canGotoOtherLan: false,
      wireCfg: { wlanId: 8, ssidName: 'MapleStreet-Visitors', ssidPassword: '' },
      flowCfg: { isLimit: false },
    });
  });

  test.each(['vlandhcpconf', 'network/ssid', 'acl/config'])('are unknown, not missing, without %s', async (route) => {
    const network = await prepared(OFFICE);
    line.fault = (request) => (request.route.includes(route) ? { code: 9, msg: 'busy' } : undefined);
    await expect(getSmartSceneWirelessList(network)).rejects.toThrow('busy');
  });

  test('are added, moved to another VLAN and deleted, each time with their settings', async () => {
    const network = await prepared(OFFICE);
    const items = await getSmartSceneWirelessList(network);
    expect(await setSmartSceneWireless(network, newWifi(items), items)).toEqual(done);
    const allBusinesses = await getSmartSceneWirelessList(network);
    const ownBusiness = allBusinesses.at(-1) as SceneBusinessItem;
    expect(ownBusiness).toMatchObject({
      workName: 'Tablets',
      vlan: '40',
      wireCfg: { wlanId: 5, ssidPassword: 'Tablet-2026' },
      flowCfg: { isLimit: true, downRate: '20', upRate: '1000' },
      ipRange: { ipaddr: '192.168.40.10', ipNum: '100' },
    });
    expect(ssidsIn('office')).toHaveLength(3);

    // The new VLAN has the same addresses as the old one.
    const moved = { ...ownBusiness, vlan: '41', wireCfg: { ...ownBusiness.wireCfg, ssidName: 'Tills' } };
    expect(await setSmartSceneWireless(network, moved, allBusinesses, ownBusiness)).toEqual(done);
    expect(await vlansOf(network)).toEqual(expect.arrayContaining([41]));
    expect(await vlansOf(network)).not.toContain(40);
    expect(documents(OFFICE).flowPolicies).toMatchObject([
      { comment: 'Tills', maxAllDownRate: 20000, minAllUpRate: 1 },
    ]);

    // Undoing a new rate brings back the old one.
    const current = addressesIn(await readVlanPools(network, true));
    const faster = { ...moved, flowCfg: { ...moved.flowCfg, downRate: '50' } };
    const steps = await changeLimitsSteps(network, {
      currentSubnets: current,
      nextSubnets: current,
      ...limitedBusinessesOf(faster, moved, []),
    });
    const back = steps.flatMap(({ undo }) => undo ?? []);
    await runAllSteps([...steps]);
    expect(documents(OFFICE).flowPolicies).toMatchObject([{ maxAllDownRate: 50000 }]);
    await runAllSteps([...back]);
    expect(documents(OFFICE).flowPolicies).toMatchObject([{ maxAllDownRate: 20000 }]);

    expect((await deleteSmartSceneWireless(network, moved, allBusinesses)).code).toBe(0);
    expect(await vlansOf(network)).not.toContain(41);
    expect(documents(OFFICE).flowPolicies).toEqual([]);
    expect(ssidsIn('office').map(({ wlanId }) => wlanId)).toEqual(['1', '8']);
  });

  test('get a DNS server at their new addresses', async () => {
    const network = await prepared(OFFICE);
    const items = await getSmartSceneWirelessList(network);
    const guests = items[1] as SceneBusinessItem;
    const dns = async () => (await readVlanPools(network, true)).find(({ vlanId }) => vlanId === 30)?.gwDns;
    expect(await dns()).toBe('192.168.30.1');
    const moved = { ...guests, ipRange: range('192.168.35.10') };
    expect(await setSmartSceneWireless(network, moved, items, guests)).toEqual(done);
    expect(await dns()).toBe('192.168.35.1');
    expect(await setSmartSceneWireless(network, guests, items, moved)).toEqual(done);
  });

  test('keep their limit when another one leaves the VLAN', async () => {
    const network = await prepared(OFFICE);
    const read = () => getSmartSceneWirelessList(network);
    const find = (items: SceneBusinessItem[], id: number) =>
      items.find(({ wireCfg }) => wireCfg.wlanId === id) as SceneBusinessItem;
    const limited = async () =>
      (await read()).filter(({ flowCfg }) => flowCfg.isLimit).map(({ wireCfg }) => wireCfg.wlanId);
    for (const wlanId of [5, 6]) {
      const items = await read();
      const wireCfg = { wlanId, ssidName: `Tablets ${wlanId}`, ssidPassword: 'Tablet-2026' };
      expect(await setSmartSceneWireless(network, { ...newWifi(items), wireCfg }, items)).toEqual(done);
    }
    let items = await read();
    const lastBusiness = find(items, 6);
    const moved = { ...lastBusiness, vlan: '41', ipRange: range('192.168.41.10') };
    expect(await setSmartSceneWireless(network, moved, items, lastBusiness)).toEqual(done);
    expect(await limited()).toEqual([5, 6]);
    items = await read();
    const free = { ...lastBusiness, flowCfg: { ...lastBusiness.flowCfg, isLimit: false } };
    expect(await setSmartSceneWireless(network, lastBusiness, items, find(items, 6))).toEqual(done);
    items = await read();
    const away = { ...free, vlan: '41', ipRange: range('192.168.41.10') };
    expect(await setSmartSceneWireless(network, away, items, find(items, 6))).toEqual(done);
    expect(await limited()).toEqual([5]);
    items = await read();
    expect(await setSmartSceneWireless(network, lastBusiness, items, find(items, 6))).toEqual(done);
    items = await read();
    expect((await deleteSmartSceneWireless(network, find(items, 6), items)).code).toBe(0);
    expect(await limited()).toEqual([5]);
    expect((await deleteSmartSceneWireless(network, find(items, 5), await read())).code).toBe(0);
    expect(documents(OFFICE).flowPolicies).toEqual([]);
  });

  test('stay as they were when the network has no room for the VLAN, or its addresses are taken', async () => {
    const network = await prepared(OFFICE);
    const items = await getSmartSceneWirelessList(network);
    const before = structuredClone(ssidsIn('office'));
    line.fault = ({ route }) => (route.includes('check_allow') ? { code: 37020, msg: 'taken' } : undefined);
    expect(await setSmartSceneWireless(network, newWifi(items), items)).toEqual({ code: 37020, msg: 'taken' });
    expect(line.requests.filter(writes).map(({ route }) => route)).toEqual([expect.stringContaining('check_allow')]);

    line.mend();
    const guests = items[1] as SceneBusinessItem;
    // The default LAN's addresses.
    const clash = { ...guests, vlan: '31', ipRange: range('192.168.10.50') };
    expect(await setSmartSceneWireless(network, clash, items, guests)).toMatchObject({ code: 37021 });
    expect(ssidsIn('office')).toEqual(before);
    expect(await setSmartSceneWireless(network, { ...newWifi(items), ipRange: clash.ipRange }, items)).toMatchObject({
      code: 37021,
    });
    expect(ssidsIn('office')).toEqual(before);
  });

  test("a new one doesn't replace one that another user has just added", async () => {
    const network = await prepared(OFFICE);
    const items = await getSmartSceneWirelessList(network);
    const late = { ...newWifi(items), wireCfg: { wlanId: 8, ssidName: 'Mine', ssidPassword: '' } };
    expect((await setSmartSceneWireless(network, late, items)).code).toBe(-1);
    expect(ssidsIn('office').map(({ ssidName }) => ssidName)).toEqual(['MapleStreet', 'MapleStreet-Visitors']);
  });

  test('one whose password the cloud leaves out is not opened to everybody', async () => {
    const network = await prepared(OFFICE);
    const [main] = ssidsIn('office') as [{ password?: string }];
    const { password } = main;
    main.password = undefined;
    const items = await getSmartSceneWirelessList(network);
    const [item] = items as [SceneBusinessItem];
    expect(await setSmartSceneWireless(network, { ...item, workName: 'Main' }, items, item)).toMatchObject({
      code: -1,
    });
    expect(ssidsIn('office')[0]?.encryptionMode).not.toBe('open');
    main.password = password;
  });

  test('guests are blocked from other networks, the default VLAN stays, and lost answers are no failures', async () => {
    const network = await prepared(OFFICE);
    documents(OFFICE).vlanAcl = undefined;
    const items = await getSmartSceneWirelessList(network);
    const [main, guests] = items as [SceneBusinessItem, SceneBusinessItem];
    line.fault = (request) => (writes(request) && /network\/(ssid|vlandhcp)/.test(request.route) ? 'lost' : undefined);
    const limited = { ...guests, flowCfg: { ...guests.flowCfg, isLimit: true } };
    expect(await setSmartSceneWireless(network, limited, items, guests)).toEqual(done);
    expect(documents(OFFICE).vlanAcl).toMatchObject({ rejectLanVlanIds: [30] });
    expect((await getSmartSceneWirelessList(network))[1]?.flowCfg.isLimit).toBe(true);

    // The user may give up after a refusal, so guests must not be in a VLAN that isn't blocked yet.
    line.fault = ({ route }) => (route.includes('/acl/change') ? { code: 9, msg: 'busy' } : undefined);
    const elsewhere = { ...guests, vlan: '51', ipRange: range('192.168.51.2') };
    expect(await setSmartSceneWireless(network, elsewhere, items, guests)).toMatchObject({ code: 9 });
    expect(ssidsIn('office')[1]?.vlanId).toBe('30');
    line.mend();
    expect(await setSmartSceneWireless(network, elsewhere, items, guests)).toEqual(done);
    expect(await setSmartSceneWireless(network, guests, items, elsewhere)).toEqual(done);

    const apart = { ...main, vlan: '50', ipRange: range('192.168.50.2') };
    expect(await setSmartSceneWireless(network, apart, items, main)).toEqual(done);
    const back = { ...apart, vlan: '1' };
    expect(await setSmartSceneWireless(network, back, items, apart)).toEqual(done);
    expect((await vlansOf(network)).sort()).toEqual([1, 30]);
  });
});

describe('wired networks', () => {
  test('behind switches: ports join and leave, the uplink carries their VLAN, and no other port changes', async () => {
    const network = await prepared(OFFICE);
    const { code, loqDevList, lineNetList } = await initSmartSceneSwList(network);
    expect([code, lineNetList]).toEqual([0, []]);
    const device = sim.world.devices.find(({ serialNumber }) => serialNumber === loqDevList[0]?.serialNumber);
    const free = device?.ports.flatMap(({ linkedTo, name }, i) => (linkedTo || name.endsWith('F') ? [] : [i])) ?? [];
    const [first = -1, second = -1] = free;
    const item: SceneBusinessItem = {
      ...initNewItem('lineNet', [], []),
      workName: 'Tills',
      vlan: '60',
      ipRange: range('192.168.60.10'),
    };
    const marked = (places: number[]) =>
      loqDevList.map((panel) =>
        withPorts(panel, (port) => ({
          ...port,
          portSelectStatus: places.includes(port.port) ? portMarkOf(item) : FREE_PORT,
        })),
      );
    const vlans = () => device?.ports.flatMap(({ vlan }, i) => (vlan === 60 ? [i] : []));
    const uplink = () => device?.ports.find(({ linkedTo }) => linkedTo === device.parentSn);
    const before = structuredClone(uplink());

    expect(await setSmartSceneLineNet(network, item, undefined, { loqDevList: marked([first, second]) })).toEqual(done);
    expect(vlans()).toEqual([first, second]);
    // The interface of a new VLAN may be no DNS server.
    expect(await readVlanPools(network, true)).toContainEqual(
      expect.objectContaining({ vlanId: 60, gwDns: sceneDns() }),
    );
    const again = await initSmartSceneSwList(network);
    const [ownBusiness] = again.lineNetList as [SceneBusinessItem];
    expect(ownBusiness).toMatchObject({
      workName: 'Tills',
      vlan: '60',
      ipRange: { ipaddr: '192.168.60.10', ipNum: '100' },
    });
    expect(ownBusiness.devSelected).toMatchObject([
      { serialNumber: device?.serialNumber, loqPortsList: expect.any(Array) },
    ]);
    const has = again.loqDevList.flatMap(portsOf).filter((port) => port.portSelectStatus === portMarkOf(ownBusiness));
    expect(has.map(({ port }) => port)).toEqual([first, second]);

    const less = again.loqDevList.map((panel) =>
      withPorts(panel, (port) => (port.port === second ? { ...port, portSelectStatus: FREE_PORT } : port)),
    );
    expect(await setSmartSceneLineNet(network, ownBusiness, ownBusiness, { loqDevList: less }, [ownBusiness])).toEqual(
      done,
    );
    expect(vlans()).toEqual([first]);
    // The other networks need the uplink, too.
    expect(uplink()).toEqual({ ...before, tagged: [30, 60] });

    const sharing = { ...ownBusiness, key: 'other', workName: 'Lounge' };
    expect(await deleteSmartSceneLineNet(network, ownBusiness, [ownBusiness, sharing])).toMatchObject({
      code: -1010,
      msg: expect.stringMatching(/Lounge$/),
    });
    const [main] = ssidsIn('office') as [Record<string, string>];
    const { vlanId } = main;
    main.vlanId = '60';
    expect(await deleteSmartSceneLineNet(network, ownBusiness, [ownBusiness])).toMatchObject({ code: -1010 });
    Object.assign(main, { vlanId });
    expect((await deleteSmartSceneLineNet(network, ownBusiness, [ownBusiness])).code).toBe(0);
    expect(vlans()).toEqual([]);
  });

  test('one of our devices in their VLAN moves along to another one', async () => {
    const network = await prepared(OFFICE);
    const { loqDevList } = await initSmartSceneSwList(network);
    const device = sim.world.devices.find(({ serialNumber }) => serialNumber === loqDevList[0]?.serialNumber);
    const index = device?.ports.findIndex(({ linkedTo }) => linkedTo && linkedTo !== device.parentSn) ?? -1;
    const free = device?.ports.findIndex(({ linkedTo }) => !linkedTo) ?? -1;
    const item = { ...initNewItem('lineNet', [], []), workName: 'Tills', vlan: '60', ipRange: range('192.168.60.10') };
    const marked = async () =>
      (await initSmartSceneSwList(network)).loqDevList.map((panel) =>
        withPorts(panel, (port) => ({ ...port, portSelectStatus: port.port === free ? portMarkOf(item) : FREE_PORT })),
      );
    expect(await setSmartSceneLineNet(network, item, undefined, { loqDevList: await marked() })).toEqual(done);
    Object.assign(device?.ports[index] ?? {}, { vlan: 60, tagged: [] });
    if (device) device.documents.cloudPorts = undefined;
    const moved = { ...item, vlan: '61', ipRange: range('192.168.61.10') };
    expect(await setSmartSceneLineNet(network, moved, item, { loqDevList: await marked() }, [item])).toEqual(done);
    expect([index, free].map((port) => device?.ports[port]?.vlan)).toEqual([61, 61]);
    expect((await deleteSmartSceneLineNet(network, moved, [moved])).code).toBe(0);
  });

  test('their speed limit follows them to other addresses, and ends with them', async () => {
    const network = await prepared(OFFICE);
    const limits = () => documents(OFFICE).flowPolicies.map(({ ipStart, ipEnd }: IpFlowPolicy) => [ipStart, ipEnd]);
    const others = limits();
    const item = { ...initNewItem('lineNet', [], []), workName: 'Tills', vlan: '60', ipRange: range('192.168.60.10') };
    expect(await setSmartSceneLineNet(network, item, undefined, {})).toEqual(done);
    documents(OFFICE).flowPolicies.push({ isEnable: true, comment: 'Tills', ...getItemStartEndIp(item) });
    const moved = { ...item, vlan: '61', ipRange: range('192.168.61.10') };
    expect(await setSmartSceneLineNet(network, moved, item, {}, [item])).toEqual(done);
    expect(limits()).toEqual([...others, ['192.168.61.10', '192.168.61.109']]);
    expect((await deleteSmartSceneLineNet(network, moved, [moved])).code).toBe(0);
    expect(limits()).toEqual(others);
  });

  test('behind a command-line router, television uses ports of switches and is sent only there', async () => {
    const network = await prepared(OFFICE);
    const [gateway] = network.gwLayerDevices ?? [];
    network.gwLayerDevices = gateway && [{ ...gateway, productType: 'GATEWAY' }];
    const { loqDevList } = await initSmartSceneSwList(network);
    const iptv: IptvItem = { ...(await getSmartSceneIptvInfo(network)), isOpen: true };
    const chosenPanels = loqDevList.map((panel) =>
      withPorts(panel, (port) => (port.port === 8 ? { ...port, portSelectStatus: portMarkOf(iptv) } : port)),
    );
    expect(await setSmartSceneIptv(network, true, iptv, undefined, { loqDevList: chosenPanels })).toEqual(done);
    const open = await getSmartSceneIptvInfo(network);
    const [{ serialNumber } = { serialNumber: '' }] = loqDevList;
    expect(open).toMatchObject({ isOpen: true, isOpenIgmp: true, devSelected: [{ serialNumber }] });
    // Its port counts as taken.
    const takenPorts = (await initSmartSceneSwList(network, true, [])).loqDevList.flatMap(portsOf);
    expect(takenPorts.flatMap((port) => (port.portSelectStatus === FREE_PORT ? [] : [port.port]))).toEqual([8]);
    expect((await setSmartSceneIptv(network, true, { ...open, isOpen: false }, open, {})).code).toBe(0);
    expect((await getSmartSceneIptvInfo(network)).isOpen).toBe(false);
  });

  test('a switch that can not be read is an error, not a switch without ports', async () => {
    const network = await prepared(OFFICE);
    line.fault = ({ route }) => (route.includes('/slots') ? { code: 9, msg: 'busy' } : undefined);
    expect(await initSmartSceneSwList(network)).toMatchObject({ code: -1, msg: expect.stringMatching(/./) });
    const device = (await prepared(OFFICE)).gwLayerDevices?.[0];
    expect(device && (await getSwDevPanel(device, network)).code).toBe(-1003);
  });
});

describe('at a gateway without switches', () => {
  test('a business and television get ports of their own, and free them again', async () => {
    const network = await prepared(VILLA);
    const { vuPortSelected = [], ...gateway } = await initSmartSceneGwInfo(network);
    expect(gateway).toMatchObject({ code: 0, lanPortIdList: vuPortSelected.map((_, i) => i) });
    expect(new Set(vuPortSelected)).toEqual(new Set([FREE_PORT]));
    const item = { ...initNewItem('lineNet', [], []), workName: 'Desk', vlan: '70', ipRange: range('192.168.70.2') };
    const marks = vuPortSelected.map((_, i) => (i === 1 ? portMarkOf(item) : FREE_PORT));
    expect(await setSmartSceneLineNet(network, item, undefined, { vuPortSelected: marks })).toEqual(done);
    const [ownBusiness] = (await getSmartSceneLineNetList(network)) as [SceneBusinessItem];
    expect(ownBusiness.devSelected[0]?.vuPorts).toEqual(marks.map((_, i) => Number(i === 1)));

    const closed = await getSmartSceneIptvInfo(network);
    expect(closed).toMatchObject({ enable: true, isOpen: false });
    const current = (await initSmartSceneGwInfo(network)).vuPortSelected ?? [];
    expect(current).toEqual(vuPortSelected.map((_, i) => (i === 1 ? portMarkOf(ownBusiness) : FREE_PORT)));
    const point = sim.world.devices.find(({ lanId, productType }) => lanId === 'villa' && productType === 'KIV');
    const iptv: IptvItem = { ...closed, isOpen: true, kivSelected: [point?.serialNumber ?? ''] };
    const withTv = current.map((mark, i) => (i === 2 ? 2 : mark));
    expect(await setSmartSceneIptv(network, true, iptv, undefined, { vuPortSelected: withTv })).toEqual(done);
    const open = await getSmartSceneIptvInfo(network);
    expect(open).toMatchObject({ isOpen: true, vlan: '244', kivSelected: iptv.kivSelected, isOpenIgmp: false });
    expect((await initSmartSceneGwInfo(network)).vuPortSelected).toEqual(withTv);
    // Television isn't listed as a wired network.
    expect(await getSmartSceneLineNetList(network)).toHaveLength(1);

    // Another user has added a Wi-Fi to its VLAN.
    const wifis = ssidsIn('villa');
    wifis.push({ ...wifis[0], wlanId: '9', ssidName: 'Suites', vlanId: '244' });
    expect(await deleteSmartSceneIptv(network, open)).toMatchObject({ msg: 'This VLAN is also used by Suites' });
    wifis.pop();

    // After a refusal half-way, the user can try again.
    line.fault = ({ method, route }) =>
      method === 'POST' && route.includes('aplanvlan') ? { code: 9, msg: 'busy' } : undefined;
    expect(await deleteSmartSceneIptv(network, open)).toMatchObject({ code: 9 });
    line.mend();
    expect(await getSmartSceneIptvInfo(network)).toMatchObject({ isOpen: true });
    expect((await deleteSmartSceneIptv(network, open)).code).toBe(0);
    expect((await deleteSmartSceneLineNet(network, ownBusiness, [ownBusiness])).code).toBe(0);
    expect((await initSmartSceneGwInfo(network)).vuPortSelected).toEqual(vuPortSelected);
    expect(documents(VILLA).apLanVlans).toEqual([]);
  });

  test('two users who assign ports at the same time do not undo each other', async () => {
    const network = await prepared(VILLA);
    const { vuPortSelected = [] } = await initSmartSceneGwInfo(network);
    const steps = await Promise.all(
      [1, 2].map((position) => {
        const marks = vuPortSelected.map((_, index) => (index === position ? 5 : -2));
        return moveLanPortsSteps(network, marks, { mark: 5, name: 'Desk', vlan: 70 + position }, 'lineNet');
      }),
    );
    let writing = 0;
    line.fault = async ({ method, route }) => {
      if (method !== 'GET' && route.includes('portvlan') && ++writing === 2) await commonDelay(300);
      return undefined;
    };
    await Promise.all(steps.flat().map(({ run }) => run()));
    line.mend();
    const table = await readPortVlans(network, gatewaySnOf(network));
    expect([isPortIn(table, 71, 1), isPortIn(table, 72, 2)]).toEqual([true, true]);
    for (const position of [1, 2]) await runAllSteps(freePortsSteps(network, [position], 70 + position, 'lineNet'));
  });

  test('one that can not be read is an error, not a gateway without ports', async () => {
    const network = await prepared(VILLA);
    line.fault = ({ route }) => (route.includes('portvlan') ? { code: 9, msg: 'busy' } : undefined);
    expect(await initSmartSceneGwInfo(network)).toMatchObject({ code: -1102, msg: 'busy' });
    await expect(getSmartSceneLineNetList(network)).rejects.toThrow('busy');
    line.fault = ({ route }) => (route.includes('intf/info') ? { code: 9, msg: 'busy' } : undefined);
    expect(await initSmartSceneGwInfo(network)).toMatchObject({ code: -1102 });
  });
});

test('addresses begin with the first one, and must not overlap others', () => {
  const item = (ipaddr: string, ipNum = '100', vlan = '30') => ({ vlan, ipRange: range(ipaddr, ipNum) });
  expect(getItemStartEndIp(item('192.168.30.10'))).toEqual({ ipStart: '192.168.30.10', ipEnd: '192.168.30.109' });
  expect(getItemStartEndIp(item('192.168.30.200')).ipEnd).toBe('192.168.30.254');
  const lan = { vlanId: 1, desc: '', gwSviIpAddr: '192.168.10.1', gwSviMask: '255.255.255.0' };
  expect(basicCheck(item('192.168.10.9'), [lan])).toBe(false);
  expect(basicCheck(item('192.168.10.9', '1', '1'), [lan])).toBe(true);
  expect(basicCheck(item('192.168.11.9'), [lan])).toBe(true);
  const unused = [
    { ...lan, vlanId: 30 },
    { ...lan, vlanId: 31 },
  ];
  expect(checkUnusedVlan(item('192.168.10.9'), unused)).toMatchObject({ code: -1, msg: expect.stringContaining('31') });
  expect(checkUnusedVlan(item('192.168.10.9', '1', '31'), unused.slice(1)).code).toBe(0);
  expect(checkUnusedVlan(item(''), unused).code).toBe(0);
});

test('a network gets another line to the Internet, and unwanted routes are deleted', async () => {
  const network = await prepared(OFFICE);
  const to = (lanIp: string, wanIp: string, wanAlias = 'WAN') => ({
    sn: 'GW',
    wanAlias,
    wanIp,
    lanIp,
    lanMask: '255.255.255.0',
    lanDesc: '',
  });
  const routes = () =>
    documents(OFFICE).policyRoutes.map((policyRoute: Record<string, string>) => [policyRoute.lanIp, policyRoute.wanIp]);
  expect((await setPolicyRouter(network, [to('10.1.0.0', '1.1.1.1'), to('10.2.0.0', '1.1.1.1')])).code).toBe(0);
  line.fault = (request) => (writes(request) ? 'lost' : undefined);
  expect((await setPolicyRouter(network, [to('10.1.0.0', '2.2.2.2'), to('10.2.0.0', '', '')])).code).toBe(0);
  expect(routes()).toEqual([
    ['10.1.0.0', '1.1.1.1'],
    ['10.1.0.0', '2.2.2.2'],
  ]);
});

test('the list of businesses by VLAN leaves television out', async () => {
  const network = await prepared(OFFICE);
  const { businessList, deviceList } = await getVlanBusinessList(network);
  expect(businessList.map(({ vlanId }) => vlanId)).toEqual([1, 30]);
  expect(deviceList).toHaveLength(5);
});
