/*
 * Runs the port tools against a simulated site and checks both what they return and what the
 * simulated switch then holds. Many tests run twice, through the cloud and on site, because
 * `fromNimbo` selects different calls that have to give the same result. The simulator is shared
 * by the tests, so those that change ports, groups or routes put them back at their end. Checks of
 * conflicts, merging and choosing work on plain values without the simulator.
 */
import { deviceNamed } from '#/components/switch/openedSwitch.fixture';
import { panelOf, portsOf } from '#/components/switch/panel';
import * as navigation from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import { useSimulator } from '#/testing/simulator';
import { mediumOf, setMedium, setPortGroups, switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import { removeInterface, saveInterface, storeInterface } from './layer3/changeInterface';
import {
  entryOf,
  formOf,
  interfaceFault,
  isSaved,
  mergeForm,
  routedPortFault,
  routedPortRisk,
  secondaryFault,
} from './layer3/interfaceForm';
import { readLayer3 } from './layer3/interfaces';
import { listLongReach, saveLongReach, whyNoLongReach } from './longReach';
import { convertPorts, whyNotConverted } from './mediaType';
import { openedTool } from './openedTool.fixture';
import {
  cutsOff,
  lostRoutes,
  readRoutes,
  removeRoutes,
  routeFaults,
  type StaticRouteEntry,
  saveRoute,
  storeRoute,
  toggleRoute,
} from './staticRoutes/staticRoutes';

const sim = useSimulator({ speed: 100 });
/**
 * Can lose or refuse chosen requests. A test that sets a fault has to mend the line afterwards, or
 * the next tests would run with it.
 */
const line = useFaultyLine(sim);
const named = (hostName: string) => deviceNamed(sim, hostName);
const opened = (hostName: string, fromNimbo: boolean) => openedTool(sim, hostName, fromNimbo);
/**
 * Spread into the test tables; `way` fills `$way` in the names.
 */
const ways = [
  { way: 'through the cloud', fromNimbo: true },
  { way: 'on site', fromNimbo: false },
];

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

// Two ways for each of two switches make four runs.
test.each(
  ways.flatMap((way) => [
    { ...way, host: 'Core switch' },
    { ...way, host: 'Floor 1 switch' },
  ]),
)('$host, $way: long reach is turned on and off, and a port that is off stays off', async ({ host, fromNimbo }) => {
  // These are the simulator's own port objects, so the expectations see what was stored and not
  // what the app believes.
  const { ports } = named(host);
  const params = await opened(host, fromNimbo);
  const allPorts = portsOf(panelOf(params));
  const [a, b, c] = allPorts.slice(2, 5);
  if (!a || !b || !c) throw new Error('no ports');
  // If no port name ended in F, `a` would be used and the next expectation would fail, because `a`
  // may have long reach.
  const fibre = allPorts.find(({ portName }) => portName?.endsWith('F')) ?? a;
  // An empty text means that long reach is possible; any other text is the reason why not.
  expect([a, fibre].map(whyNoLongReach)).toEqual(['', expect.stringMatching(/./)]);
  const at = (port: { port: number }) => ports[port.port] as Device['ports'][number];
  // `b` starts switched off and `c` starts at speed 10, so the save has to keep the one and undo
  // the other.
  at(b).enabled = false;
  at(c).setSpeed = '10';
  // The second argument lists the ports to turn on, the third those to turn off.
  await saveLongReach(params, [a, b], [c]);
  expect([a, b, c].map((port) => at(port).setSpeed)).toEqual(['10', '10', 'auto']);
  expect([a, b, c].map((port) => at(port).enabled)).toEqual([true, false, true]);
  named(host).documents.cloudPorts = undefined;
  // The list holds port numbers. `c` is missing from it, as its speed is 'auto' again.
  expect(await listLongReach(params, portsOf(panelOf(await opened(host, fromNimbo))))).toEqual([a.port, b.port]);
  Object.assign(at(b), { enabled: true });
  await saveLongReach(params, [], [a, b]);
});

test.each(ways)(
  'a port that can’t have long reach is refused, and another user’s speed stays, $way',
  async ({ fromNimbo }) => {
    const device = named('Core switch');
    const params = await opened('Core switch', fromNimbo);
    const allPorts = portsOf(panelOf(params));
    const [a] = allPorts.slice(2);
    // A `media_flag` of 1 marks a port with two media.
    const combo = allPorts.find(({ media_flag }) => media_flag === 1);
    if (!a || !combo) throw new Error('no ports');
    const medium = mediumOf(device, combo.port);
    setMedium(device, combo.port, 2);
    // One unfit port is enough to reject the save, though `a` alone would be accepted.
    await expect(saveLongReach(params, [a, combo], [])).rejects.toThrow('refuses long reach');
    setMedium(device, combo.port, medium);
    // Set behind the app's back, after `params` was read. Turning long reach off may only undo a
    // speed of 10, so 100 with half duplex has to survive.
    const port = Object.assign(device.ports[a.port] as Device['ports'][number], { setSpeed: '100', duplex: 'half' });
    await saveLongReach(params, [], [a]);
    expect(port).toMatchObject({ setSpeed: '100', duplex: 'half' });
    Object.assign(port, { setSpeed: 'auto', duplex: 'full' });
  },
);

test.each(ways)('long reach is set for a whole group, $way', async ({ fromNimbo }) => {
  const device = named('Core switch');
  // Puts ports 5 and 6 into group 2.
  setPortGroups(sim.world, device, { 2: [5, 6] });
  device.documents.silentUntil = 0;
  device.documents.cloudPorts = undefined;
  const params = await opened('Core switch', fromNimbo);
  const members = portsOf(panelOf(params)).filter(({ aggregate_port }) => Number(aggregate_port) === 2);
  expect(members).toHaveLength(2);
  await saveLongReach(params, members, []);
  // The slice covers ports 4 to 7. Both members have speed 10, and their neighbours 4 and 7 are
  // untouched.
  expect(device.ports.slice(4, 8).map(({ setSpeed }) => setSpeed)).toEqual(['auto', '10', '10', 'auto']);
  await saveLongReach(params, [], members);
  setPortGroups(sim.world, device, {});
  device.documents.silentUntil = 0;
  device.documents.cloudPorts = undefined;
});

test.each(ways)('ports switch to the other medium and keep their descriptions, $way', async ({ fromNimbo }) => {
  const device = named('Core switch');
  device.documents.cloudPorts = undefined;
  const params = await opened('Core switch', fromNimbo);
  const allPorts = portsOf(panelOf(params));
  const two = allPorts.filter(({ media_flag }) => media_flag === 1);
  const [firstPort, second] = two;
  if (!firstPort || !second || !allPorts[0]) throw new Error('no ports with two media');
  const port = device.ports[firstPort.port] as Device['ports'][number];
  port.alias = 'To the tower';
  expect(whyNotConverted(firstPort, [second])).toBe('');
  // The changed fields are on a copy, so `firstPort` itself stays convertible for the steps below.
  expect(whyNotConverted({ ...firstPort, uplink: true, aggregate_port: 1 }, [])).toContain('uplink');
  expect(whyNotConverted(allPorts[0], [])).toContain('one medium');
  const before = mediumOf(device, firstPort.port);
  await convertPorts(params, two, { mtu: 2000 });
  // The media are numbered 1 and 2, so 3 minus the old one is the other: 3 - 1 = 2 and 3 - 2 = 1.
  expect(two.map((otherPort) => mediumOf(device, otherPort.port))).toEqual([3 - before, 3 - before]);
  expect(port.alias).toBe('To the tower');
  // The extra settings reach the switch's notes only on site; through the cloud no `mtu` is noted.
  expect(switchSettingsOf(device).notes[firstPort.port]?.mtu).toBe(fromNimbo ? undefined : 2000);
});

test('if the ports can’t be read, it isn’t known whether they were converted', async () => {
  const params = await opened('Core switch', true);
  const two = portsOf(panelOf(params)).filter(({ media_flag }) => media_flag === 1);
  // Loses the answer to each PUT and refuses reads of the slots, so neither the answer nor a later
  // look can tell whether the change took place. Other requests pass.
  line.fault = ({ method, route }) =>
    method === 'PUT' ? 'lost' : route.includes('/slots') ? { code: 9, msg: 'busy' } : undefined;
  // The line is mended when the conversion settles, even by a rejection, and thus before the
  // expectation can fail.
  const converting = withShortTimeouts(() => convertPorts(params, two, {})).finally(line.mend);
  await expect(converting).rejects.toThrow(I18n.t('common.notSeenYet'));
});

const vlan20: L3InterfaceEntry = {
  iftype: 'svi',
  vlanid: 20,
  proto: 'static',
  ipaddr: '10.20.0.1',
  netmask: '255.255.255.0',
  ignore: '0',
  ipstart: '10.20.0.10',
  limit: '50',
  leasetime: '480',
  secondary_ip: [{ ipaddr: '10.21.0.1', netmask: '255.255.255.0' }],
};

test.each(ways)('a layer-3 interface is added, changed and deleted, $way', async ({ fromNimbo }) => {
  // VLAN 1 exists too, but the first read expects only 20 and 30 on offer.
  switchSettingsOf(named('Core switch')).vlans = [1, 20, 30];
  const params = await opened('Core switch', fromNimbo);
  const ports = portsOf(panelOf(params));
  const read = () => readLayer3(params, ports);
  const onPressRefsh = jest.fn();
  const page = { routeName: 'DevDetailInfo', params: { onPressRefsh } };
  // Pretends that the device's page is open, so that a request to refresh it can be counted.
  const nav = jest.spyOn(navigation, 'currentNav').mockReturnValue({ routes: [page] } as never);
  expect(await read()).toMatchObject({ l3ConfigList: [], vlanList: [{ vlanId: 20 }, { vlanId: 30 }], totalIpNum: 0 });
  await saveInterface(params, vlan20);
  expect(onPressRefsh).not.toHaveBeenCalled();
  // `lpid` counts from 0, so 3 is shown as 'Port 4'.
  await saveInterface(params, { iftype: 'route', lpid: 3, proto: 'dhcp', ignore: '1' });
  // The cloud shows it as a port for VLANs until it reads the ports again.
  expect(onPressRefsh).toHaveBeenCalledTimes(fromNimbo ? 1 : 0);
  const { l3ConfigList, totalIpNum } = await read();
  const [vlan, port] = l3ConfigList;
  if (!vlan || !port) throw new Error('not there');
  expect([vlan, port]).toMatchObject([
    { ...vlan20, l3Name: 'VLAN20' },
    { l3Name: 'Port 4', aggregate: '-1' },
  ]);
  // Only the VLAN's 50 addresses count. The other interface has `ignore` '1' and adds none.
  expect(totalIpNum).toBe(50);
  await saveInterface(params, { ...vlan, limit: '60' });
  expect((await read()).totalIpNum).toBe(60);
  // The list is read once, before the first deletion, so the loop isn't disturbed by the shrinking
  // list.
  for (const entry of (await read()).l3ConfigList) await removeInterface(params, entry);
  expect((await read()).l3ConfigList).toEqual([]);
  // Deleting the routed port asks for one more refresh through the cloud. Deleting the VLAN
  // interface asks for none.
  expect(onPressRefsh).toHaveBeenCalledTimes(fromNimbo ? 2 : 0);
  nav.mockRestore();
});

test('a change of an interface that got no answer can be undone', async () => {
  const state = switchSettingsOf(named('Core switch'));
  state.vlans = [1, 20];
  const params = await opened('Core switch', true);
  const read = async () => (await readLayer3(params, [])).l3ConfigList[0];
  await saveInterface(params, vlan20);
  const before = await read();
  const form = formOf(before);
  const wider = form.secondaryIps.map((address) => ({ ...address, netmask: '255.255.0.0' }));
  for (const wish of [{ leasetime: '60', secondaryIps: wider }, { networkType: 'dhcp' } as const]) {
    await storeInterface(params, [], { ...form, ...wish }, before);
    expect(formOf(await read())).toMatchObject(wish);
    // The form equals the opened one again while the switch still holds `wish`. It has to be
    // written all the same, and not be taken for unchanged.
    await storeInterface(params, [], form, before, true);
    expect(await read()).toEqual(before);
  }
  state.interfaces = [];
});

test('an interface that conflicts with others is refused with a reason', () => {
  const others = [{ ...vlan20, l3Name: 'VLAN20', aggregate: '-1' }];
  // With `staticDhcpNum` at 100 and 50 addresses lent by VLAN 20, 50 are left. The 50 of `good`
  // just fit, and 51 are refused.
  const ability = { isSupport: true, intfNum: 8, staticDhcpNum: 100, ipv4RouteNum: 8 };
  const good = {
    ...formOf(),
    vlanId: 30,
    ipAddr: '10.30.0.1',
    mask: '255.255.255.0',
    enableDhcp: true,
    startIp: '10.30.0.2',
    ipNum: '50',
    leasetime: '60',
  };
  const cases: [Partial<typeof good>, RegExp | ''][] = [
    [{}, ''],
    [{ vlanId: 20 }, /VLAN20 has an interface/],
    [{ ipAddr: '10.30.0.0' }, /./],
    [{ ipAddr: '127.0.0.1' }, /reserved/],
    [{ mask: '255.0.255.0' }, /./],
    [{ ipAddr: '10.20.0.99' }, /overlaps with that of VLAN20/],
    [{ ipAddr: '10.21.0.99' }, /overlaps with that of VLAN20/],
    [{ secondaryIps: [{ ipaddr: '10.30.0.9', netmask: '255.255.255.0' }] }, /overlaps/],
    [{ startIp: '10.31.0.2' }, /from 10.30.0.2 on/],
    [{ startIp: '10.30.0.1' }, /includes 10.30.0.1/],
    [{ ipNum: '0' }, /at least 1/],
    [{ startIp: '10.30.0.250' }, /beyond/],
    [{ ipNum: '51' }, /hold 100 addresses\. 50 are left/],
    [{ leasetime: '' }, /lease/i],
    [{ networkType: 'dhcp', ipAddr: '', mask: '' }, ''],
  ];
  for (const [change, fault] of cases) {
    const said = interfaceFault({ ...good, ...change }, others, ability);
    if (fault) expect(said).toMatch(fault);
    else expect(said).toBe('');
  }
  const second = { ipaddr: '10.21.0.1', netmask: '255.255.255.0' };
  // The conflict is with the secondary address of VLAN 20, not with its main one.
  expect(secondaryFault(second, others)).toBe('The subnet of 10.21.0.1 overlaps with that of VLAN20');
  const port = { port: 2, order: 3, portName: 'Gi3', aggregate_port: -1 } as Parameters<typeof routedPortFault>[0];
  // An `ap` interface with the same `lpid` isn't in the way, but a `route` one is.
  expect(routedPortFault(port, [{ iftype: 'ap', lpid: 2 }])).toBe('');
  expect(routedPortFault(port, [{ iftype: 'route', lpid: 2 }])).toContain('Port 3');
  expect(routedPortFault({ ...port, uplink: true, aggregate_port: 1 }, [])).toContain('uplink');
  // The devices behind a port can't always be read.
  const linkedPort = { ...port, status: 'Up' as const };
  // A linked port without a list of devices isn't refused but gives a warning. An empty list is an
  // answer, so the warning goes.
  expect([routedPortFault(linkedPort, []), routedPortRisk(linkedPort)]).toEqual(['', I18n.t('switch.l3PortUnread')]);
  expect(routedPortRisk({ ...linkedPort, linkDevMacArray: [] })).toBe('');
});

test('only what the user changed of an interface is written, and a save whose answer got lost counts', () => {
  const current = { ...vlan20, id: 7, limit: '90', secondary_ip: [{ ipaddr: '10.22.0.1', netmask: '255.255.255.0' }] };
  const before = formOf(vlan20);
  const [mine] = before.secondaryIps;
  const added = { ipaddr: '10.23.0.1', netmask: '255.255.255.0' };
  const after = { ...before, leasetime: '60', secondaryIps: mine ? [mine, added] : [] };
  const secondary_ip = [...current.secondary_ip, added];
  expect(entryOf(mergeForm(before, after, formOf(current)), current)).toEqual({
    ...current,
    leasetime: '60',
    secondary_ip,
  });
  // The id that the switch adds, a VLAN number as text and an empty `lpid` don't make it another
  // interface.
  expect(isSaved(before, [{ ...vlan20, id: 7, vlanid: '20', lpid: '' }])).toBe(true);
  expect(isSaved(after, [vlan20])).toBe(false);
});

const way: StaticRouteEntry = { target: '10.9.0.0', netmask: '255.255.0.0', interface: '', gateway: '10.0.0.9' };

test.each(ways)('a static route is added, changed and deleted, $way', async ({ fromNimbo }) => {
  const params = await opened('Core switch', fromNimbo);
  const read = async () => (await readRoutes(params)).l3StaticRouteList;
  await saveRoute(params, way);
  await saveRoute(params, { ...way, target: '10.8.0.0' });
  const [firstRoute, second] = await read();
  if (!firstRoute || !second) throw new Error('not there');
  // The third argument makes this a change in place. Without it the null route would be added
  // beside the old one.
  await saveRoute(params, { ...firstRoute, interface: 'null0', gateway: '' }, firstRoute);
  // The changed route keeps its place, and the second one keeps its gateway.
  expect(await read()).toMatchObject([{ target: '10.9.0.0', interface: 'null0' }, { gateway: '10.0.0.9' }]);
  await removeRoutes(params, await read());
  expect(await read()).toEqual([]);
});

test('a route is found again after a save without an answer', async () => {
  const params = await opened('Core switch', true);
  const form = { target: '10.9.0.0', netmask: '255.255.0.0', gateway: '10.0.0.9', intf: '' };
  await storeRoute(params, form);
  const [before] = (await readRoutes(params)).l3StaticRouteList;
  const lostForm = { ...form, gateway: '10.0.0.7' };
  await storeRoute(params, lostForm, before);
  await storeRoute(params, form, before, lostForm);
  const { l3StaticRouteList } = await readRoutes(params);
  expect(l3StaticRouteList).toMatchObject([way]);
  await removeRoutes(params, l3StaticRouteList);
});

test('a changed interface breaks the routes whose next hop it reached', () => {
  const before = { ...vlan20, ipaddr: '10.0.0.1', netmask: '255.255.255.0' };
  const others = [
    { ...way, gateway: '10.0.1.9' },
    { ...way, gateway: '', interface: 'null0' },
  ];
  const routes = [way, ...others];
  // Without a third argument the interface is deleted.
  expect(lostRoutes(routes, before)).toEqual([way]);
  expect(lostRoutes(routes, before, { ...before, ipaddr: '10.0.5.1' })).toEqual([way]);
  expect(lostRoutes(routes, before, { ...before, ipaddr: '10.0.0.2' })).toEqual([]);
});

test('a route’s destination has to be a network, and no route can exist twice', () => {
  expect(routeFaults(way, [])).toEqual({});
  expect(routeFaults({ ...way, target: '0.0.0.0', netmask: '0.0.0.0' }, [way])).toEqual({});
  expect(routeFaults({ ...way, target: '10.9.1.1' }, []).target).toContain('10.9.0.0');
  // With a full mask the address is its own network, so a route to one host is valid.
  expect(routeFaults({ ...way, target: '10.9.1.1', netmask: '255.255.255.255' }, [])).toEqual({});
  expect(routeFaults({ ...way, netmask: '255.0.255.0' }, [])).toHaveProperty('netmask');
  for (const gateway of ['', '127.0.0.1', '255.255.255.255'])
    expect(routeFaults({ ...way, gateway }, [])).toHaveProperty('gateway');
  expect(routeFaults({ ...way, target: '127.0.0.0' }, [])).toHaveProperty('target');
  // A null route may stand beside a normal one to the same destination, because `isSameRoute`
  // tells the kinds apart.
  expect(routeFaults({ ...way, gateway: '', interface: 'null0' }, [way])).toEqual({});
  expect(routeFaults(way, [{ ...way }])).toHaveProperty('target');
  expect(
    [way, { ...way, target: '10.9.4.128', netmask: '255.255.255.128' }].map((route) => cutsOff(route, '10.9.4.2')),
  ).toEqual([false, true]);
});

test('routes to one destination are chosen together, and ten at most', () => {
  const all = Array.from({ length: 12 }, (_, i) => ({ ...way, target: `10.${i}.0.0` }));
  // Has the same destination as `all[9]`, so the two are chosen and dropped as a pair.
  const twin = { ...way, target: '10.9.0.0', interface: 'null0', gateway: '' };
  const list = [...all, twin];
  const nine = all.slice(0, 9);
  // The limit is checked before the pair is added: 9 is below 10, so both come in and make 11.
  const eleven = toggleRoute(nine, twin, list);
  expect(eleven).toHaveLength(11);
  expect(toggleRoute(eleven ?? [], all[10] as StaticRouteEntry, list)).toBeUndefined();
  // Pressing a chosen route works above the limit too, and takes its twin along: 11 - 2 = 9.
  expect(toggleRoute(eleven ?? [], all[9] as StaticRouteEntry, list)).toEqual(nine);
});
