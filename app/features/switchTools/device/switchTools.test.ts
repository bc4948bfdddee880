/*
 * Runs the VLAN and aggregate port changes of the switch tools against a simulated network, and
 * tests the rules and warnings that go with them. Tests that change a switch open it with `open`,
 * put the simulator's state in place, call the tool and compare that state, not what the app
 * believes. They share `sim`, so what one leaves at a switch is still there for the next. A test
 * sets `line.fault` to spoil chosen requests, and `line.mend` ends that.
 */
import { lostWifis } from '#/components/switch/lostWifis';
import { openedSwitch } from '#/components/switch/openedSwitch.fixture';
import { linkedOf } from '#/components/switch/panel';
import { HalfMade, NothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { setGuarding } from '#/model/switch/loopGuard';
import { flatten, formateSwitchPortInfoPre, type ShownPort } from '#/model/switch/panelRows';
import { addVlan } from '#/model/switch/vlans';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import { changeGroups } from './changeSwitch';
import { addGroup, readShownGroups, removeGroup } from './groups';
import { refusalToJoin, riskOfParting } from './joinRules';
import { putIntoVlans, removeVlan } from './vlanMembers';

// Shortens waits by the speed of the simulated clock.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  // A wait of 5000 ms takes 50 ms here. The divisor must stay equal to the `speed` given to
  // `useSimulator`, or waits no longer fit what the simulated switch does.
  commonDelay: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / 100)),
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());

/** Returns a switch as its page passes it to its tools, with its present ports. */
const open = async (host: string, fromNimbo: boolean) => {
  const { device, params, slots } = await openedSwitch(sim, host, fromNimbo);
  // Reads the slots anew at each call, so a test can take the ports, change the switch, and pass
  // the outdated ports to a tool as an open page would.
  const ports = async (): Promise<ShownPort[]> =>
    (await slots()).flatMap(({ data }) => flatten(formateSwitchPortInfoPre(data)));
  return { device, params, ports };
};

/**
 * Reads the simulator's ports: the own VLAN comes first, then the tagged ones. VLAN 1 with 20 and
 * 30 tagged gives [1, 20, 30].
 */
const vlansAt = ({ ports }: Device, ...places: number[]) =>
  places.map((position) => [ports[position]?.vlan, ...(ports[position]?.tagged ?? [])]);

const faces = [
  { host: 'Core switch', fromNimbo: true },
  { host: 'Core switch', fromNimbo: false },
  { host: 'Floor 2 switch', fromNimbo: true },
  { host: 'Floor 2 switch', fromNimbo: false },
];

describe.each(faces)('$host, through the cloud: $fromNimbo', ({ host, fromNimbo }) => {
  test('ports of a deleted VLAN go back to the default one, also if they have become trunks', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    const state = switchSettingsOf(device);
    Object.assign(state, { vlanMode: 'MANAGE', vlans: [1, 20, 30], groups: {} });
    const put = (position: number, vlan: number, tagged: number[]) =>
      Object.assign(device.ports[position] ?? {}, { vlan, tagged });
    // Port 12 has VLAN 20 as its own, 13 lets it through as a trunk, 14 becomes a trunk later on,
    // and 15 isn't in it and must stay as it is.
    put(12, 20, []);
    put(13, 1, [20, 30]);
    put(14, 20, []);
    put(15, 30, []);
    if (!params.isLoq) {
      state.groups = { 3: [16, 17] };
      for (const position of [16, 17]) put(position, 20, [30]);
    }
    const seenPorts = await ports();
    // `seenPorts` still shows port 14 as an access port. Its new settings have to come from what
    // the switch has now, or VLAN 30 would be lost.
    put(14, 20, [30]);
    // The ports have left it, but it can't be deleted.
    line.fault = ({ method, route, data }) =>
      method === 'DELETE' || /vlan_entry_del|devConfig\.del/.test(route + JSON.stringify(data))
        ? { code: 1, msg: 'busy', error: 'busy', result: 'busy' }
        : undefined;
    // Only the deletion is refused, after the ports' own writes got through, so the error has to
    // tell that something has changed already.
    await expect(removeVlan(params, 20, seenPorts)).rejects.toThrow(HalfMade);
    line.mend();
    // The outdated ports are passed again. Those that went to VLAN 1 in the first try need no new
    // settings, so just the deletion is left.
    await removeVlan(params, 20, seenPorts);
    expect(state.vlans).toEqual([1, 30]);
    // Trunks of a managed switch keep it in their lists.
    const left = params.isLoq ? [1, 30] : [1, 20, 30];
    // Port 12 falls back to VLAN 1 alone. Port 14 swaps its own VLAN 20 for 1 and keeps 30, and so
    // ends like port 13.
    expect(vlansAt(device, 12, 13, 14, 15)).toEqual([[1], left, left, [30]]);
    if (!params.isLoq) expect(vlansAt(device, 16, 17)).toEqual([left, left]);
    // Another user has deleted it already.
    await removeVlan(params, 20, seenPorts);
    if (fromNimbo) {
      // This answer reports success but holds no VLANs. Taken as an empty list, it would mean that
      // VLAN 30 is gone already.
      line.fault = ({ route }) => (/\/vlan$/.test(route) ? { code: 0 } : undefined);
      await expect(removeVlan(params, 30, seenPorts)).rejects.toThrow();
    }
    state.groups = {};
  });

  test('ports get a VLAN that the switch has already, and none that it refuses', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    Object.assign(switchSettingsOf(device), { vlanMode: 'MANAGE', vlans: [1, 30] });
    for (const position of [12, 13]) Object.assign(device.ports[position] ?? {}, { vlan: 1, tagged: [] });
    const chosenPorts = (await ports()).filter(({ port }) => port === 12 || port === 13);
    await addVlan(params, 30);
    await putIntoVlans(params, chosenPorts, { isTrunk: false, vlan: 30, permitted: '' });
    expect(vlansAt(device, 12, 13)).toEqual([[30], [30]]);
    // No answer came, and the user restores the old VLAN.
    await putIntoVlans(params, chosenPorts, { isTrunk: false, vlan: 1, permitted: '' }, true);
    // `chosenPorts` still says VLAN 1, so an ordinary save would see no change and leave the ports
    // in 30. With `isRepeated` the whole form is written.
    expect(vlansAt(device, 12, 13)).toEqual([[1], [1]]);
    await expect(addVlan(params, 5000)).rejects.toThrow();
  });

  test('after a try without an answer a trunk gets the list that the form shows', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    Object.assign(switchSettingsOf(device), { vlanMode: 'MANAGE', vlans: [1, 20, 30, 40, 50], groups: {} });
    Object.assign(device.ports[12] ?? {}, { vlan: 1, tagged: [20, 30] });
    const chosenPorts = (await ports()).filter(({ port }) => port === 12);
    // The first wish is an ordinary save, the others count as repeats. `chosenPorts` stays as it
    // was before the first save, so the second and fourth wish equal it and would do nothing
    // without `isRepeated`.
    const wishes = [
      { isTrunk: true, vlan: 40, permitted: '1,20' },
      { isTrunk: true, vlan: 1, permitted: '1,20,30' },
      { isTrunk: false, vlan: 30, permitted: '1,20,30' },
      { isTrunk: true, vlan: 1, permitted: '1,20,30' },
    ];
    const left = [];
    for (const wish of wishes) {
      await putIntoVlans(params, chosenPorts, wish, left.length > 0);
      left.push(...vlansAt(device, 12));
    }
    // The list `1,20` takes 30 from the trunk, and the own VLAN 40 needn't be listed. For the
    // access port the permitted list has no effect.
    expect(left).toEqual([[40, 1, 20], [1, 20, 30], [30], [1, 20, 30]]);
  });

  test('another user’s changes stay, and a lost answer is no failure', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    const state = switchSettingsOf(device);
    Object.assign(state, { vlanMode: 'MANAGE', vlans: [1, 20, 30, 40], groups: {} });
    const put = (position: number, vlan: number, tagged: number[]) =>
      Object.assign(device.ports[position] ?? {}, { vlan, tagged });
    put(12, 1, [20]);
    for (const position of [13, 14, 15]) put(position, 1, []);
    const seenPorts = await ports();
    const at = (...places: number[]) => seenPorts.filter(({ port }) => places.includes(port));
    // Finds the requests that change ports on both ways: a PUT through the cloud, or a route or
    // command with one of these words at the switch itself.
    const isWrite = ({ method, route, data }: (typeof line.requests)[number]) =>
      method === 'PUT' || /vlan_p|devConfig.update/.test(route + JSON.stringify(data));

    put(12, 1, [20, 30]);
    line.mend();
    await putIntoVlans(params, at(12), { isTrunk: true, vlan: 40, permitted: '1,20' });
    // `1,20` is the list that the user was shown, so it is no wish to remove 30, which was let
    // through later. The merge just changes the own VLAN from 1 to 40.
    expect(vlansAt(device, 12)).toEqual([[40, 1, 20, 30]]);
    if (fromNimbo) expect(line.requests.find(isWrite)?.data).toMatchObject({ vlan: 40, vlanList: '1,20,30,40' });

    if (!params.isLoq) state.groups = { 3: [13, 14] };
    line.mend();
    // The write is carried out and only its answer is missing, so the tool has to learn from the
    // switch that it worked.
    line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
    await putIntoVlans(params, at(13, 15), { isTrunk: false, vlan: 20, permitted: '' });
    // Port 14 wasn't chosen but follows port 13, its partner in group 3. On a smart switch no
    // group was made, so it stays in VLAN 1.
    expect(vlansAt(device, 13, 14, 15)).toEqual([[20], params.isLoq ? [1] : [20], [20]]);
    line.fault = (request) => (isWrite(request) ? 'cut' : undefined);
    // `cut` keeps the write from arriving. The error is caught as a value for two checks; a save
    // that resolved would give `undefined` and fail the first.
    const failure = await putIntoVlans(params, at(15), { isTrunk: false, vlan: 30, permitted: '' }).catch((e) => e);
    expect(failure).toBeInstanceOf(Error);
    expect(failure).not.toBeInstanceOf(Unanswered);
    state.groups = {};
  });
});

describe.each([true, false])('aggregate ports, through the cloud: %s', (fromNimbo) => {
  test('a group is added and deleted, and the others stay', async () => {
    const { device, params, ports } = await open('Core switch', fromNimbo);
    const state = switchSettingsOf(device);
    state.groups = { 1: [10, 11] };
    const free = (await ports()).filter(({ port }) => port === 20 || port === 21);
    // Another user joins ports while this screen is open.
    state.groups[2] = [12, 13];
    await addGroup(params, 4, free);
    expect(state.groups).toEqual({ 1: [10, 11], 2: [12, 13], 4: [20, 21] });
    await new Promise((resolve) => setTimeout(resolve, 60));
    await expect(addGroup(params, 2, free)).rejects.toThrow('exists already');
    // `free` still shows ports 20 and 21 without a group, so the refusal must rest on the groups
    // that the switch has now.
    await expect(addGroup(params, 5, free)).rejects.toThrow('aggregate port 4');

    // An `ap` interface whose `lpid` is 2 sets `isL3Ag` for aggregate port 2, and not for 1 and 4.
    state.interfaces = [{ id: 1, iftype: 'ap', lpid: 2 }];
    const routeAbility = { isSupport: true, intfNum: 1, staticDhcpNum: 0, ipv4RouteNum: 0 };
    const shown = await readShownGroups({ ...params, routeAbility });
    expect(shown.map(({ aggregateport, isL3Ag }) => [aggregateport, isL3Ag])).toEqual([
      [1, false],
      [2, true],
      [4, false],
    ]);
    state.interfaces = [];
    await removeGroup(params, 4);
    expect(state.groups).toMatchObject({ 1: [10, 11], 2: [12, 13] });
    // A deleted group may be missing or be left without ports; both count as gone.
    expect(state.groups[4] ?? []).toEqual([]);
    await new Promise((resolve) => setTimeout(resolve, 60));
  });
});

describe('two users save at the same time', () => {
  test('both groups are there', async () => {
    const { device, params, ports } = await open('Core switch', true);
    const state = switchSettingsOf(device);
    state.groups = {};
    const allPorts = await ports();
    const join = (number: number, ...places: number[]) =>
      addGroup(
        params,
        number,
        allPorts.filter(({ port }) => places.includes(port)),
      );
    // Both calls are under way at once. If both worked from the empty groups of the start, the
    // later write could wipe out the earlier one.
    await Promise.all([join(1, 10, 11), join(2, 20, 21)]);
    expect(state.groups).toEqual({ 1: [10, 11], 2: [20, 21] });
    await Promise.all([removeGroup(params, 1), join(3, 12, 13)]);
    expect(state.groups).toEqual({ 2: [20, 21], 3: [12, 13] });
    state.groups = {};
  });

  test.each(faces)(
    'a trunk of $host lets both VLANs through, by the cloud: $fromNimbo',
    async ({ host, fromNimbo }) => {
      const { device, params, ports } = await open(host, fromNimbo);
      Object.assign(switchSettingsOf(device), { vlanMode: 'MANAGE', vlans: [1, 302, 303, 304], groups: {} });
      Object.assign(device.ports[12] ?? {}, { vlan: 1, tagged: [304] });
      const trunk = (await ports()).filter(({ port }) => port === 12);
      // Both forms start from the same outdated port with VLANs 1 and 304, and neither names the
      // other's VLAN. So 302 and 303 stay together only if the second write builds on the first.
      const letThrough = (vlan: number) =>
        putIntoVlans(params, trunk, { isTrunk: true, vlan: 1, permitted: `1,${vlan},304` });
      await Promise.all([letThrough(302), letThrough(303)]);
      expect(vlansAt(device, 12)).toEqual([[1, 302, 303, 304]]);
    },
  );
});

test('a group is called unsent if the phone has left the Wi-Fi before', async () => {
  const { params, ports } = await open('Core switch', false);
  const free = (await ports()).filter(({ port }) => port === 20 || port === 21);
  // Reads are cut as well as writes, so nothing can have reached the switch.
  line.fault = () => 'cut';
  await expect(addGroup(params, 2, free)).rejects.toThrow(NothingSent);
  line.mend();
});

test('groups that can’t be read are not overwritten', async () => {
  const { device, params, ports } = await open('Core switch', true);
  const state = switchSettingsOf(device);
  state.groups = { 1: [10, 11] };
  const free = (await ports()).filter(({ port }) => port === 20 || port === 21);
  // Just the reading of the groups fails; a PUT would get through. Written without knowledge of
  // group 1, the groups could lose it.
  line.fault = ({ method, route }) => (method === 'GET' && route.endsWith('/aggregate') ? { code: 9 } : undefined);
  await expect(addGroup(params, 2, free)).rejects.toThrow();
  await expect(removeGroup(params, 1)).rejects.toThrow();
  expect(line.requests.some(({ method }) => method === 'PUT')).toBe(false);
  line.mend();
  // Done, though the answer got lost.
  line.fault = ({ method }) => (method === 'PUT' ? 'lost' : undefined);
  await addGroup(params, 2, free);
  expect(state.groups).toEqual({ 1: [10, 11], 2: [20, 21] });
  state.groups = {};
});

// Neither answer lists the permitted VLANs. Without them a save can't keep those that others have
// let through, so it has to stop before writing.
test.each([{}, { type: 'Trunk', vlan: 1 }])(
  'a port for which the cloud returns only %j is not changed',
  async (portConf) => {
    const { params, ports } = await open('Core switch', true);
    const chosenPorts = (await ports()).filter(({ port }) => port === 12);
    line.fault = ({ route }) => (route.includes('/ports/conf') ? { code: 0, portConf } : undefined);
    await expect(putIntoVlans(params, chosenPorts, { isTrunk: true, vlan: 1, permitted: '1,20' })).rejects.toThrow();
    expect(line.requests.some(({ method }) => method === 'PUT')).toBe(false);
  },
);

test('until a page knows the devices on its ports, each port with a link counts', () => {
  const ports = [
    { port: 1, status: 'Up' },
    { port: 2, status: 'Down' },
  ] as ShownPort[];
  const counted = (data: ShownPort[]) =>
    linkedOf(ports, { portList: [{ slot: 1, status: 'ON', data: [data] }] }).length;
  store.dispatch(appActions.setPortData([]));
  expect(counted(ports)).toBe(1);
  // An empty list means that no device is there, a missing one that nothing is known yet. Port 1
  // is up in both cases but counts only in the second.
  expect(counted(ports.map((port) => ({ ...port, linkDevMacArray: [] })))).toBe(0);
});

test('separating the uplink warns that the switch itself needs it', () => {
  // `port` is 12 but `order` is 13, and the warning has to name the latter.
  const [free, linked] = [{ port: 11 }, { port: 12, order: 13, linkDevMacArray: ['06:5B:20:00:00:01'] }] as ShownPort[];
  const uplink = { ...linked, port: 0, uplink: true } as ShownPort;
  store.dispatch(appActions.setPortData([]));
  const riskOf = (...members: (ShownPort | undefined)[]) => riskOfParting(members as ShownPort[], { portList: [] });
  expect(riskOf(free)).toMatch('single again');
  expect(riskOf(free, linked)).toMatch('connected to port 13');
  expect(riskOf(free, uplink)).toMatch('The switch itself');
});

test('taking a VLAN from a port names the Wi-Fis that had their network there', () => {
  const ssidList = [
    { ssidName: 'Staff', vlanId: '1' },
    { ssidName: 'Guests', vlanId: '20' },
    { ssidName: 'Cash', vlanId: '30' },
  ];
  const trunk = { isTrunk: true, vlan: 1, permitted: '1-4094' };
  const lost = (before: typeof trunk, after: typeof trunk) =>
    lostWifis({ network: { ssidList } } as never, [before], after);
  // Narrowing 1-4094 to 1 and 30 takes away VLAN 20. The pattern runs from the colon to the final
  // stop, so no second Wi-Fi may be named.
  expect(lost(trunk, { ...trunk, permitted: '1,30' })).toMatch(/: Guests\.$/);
  // An access port carries just its own VLAN 1, although `permitted` still says 1-4094.
  expect(lost(trunk, { ...trunk, isTrunk: false })).toMatch('Guests, Cash');
  expect(lost({ ...trunk, isTrunk: false }, trunk)).toBe('');
  expect(lost(trunk, { ...trunk, permitted: '1,20,30' })).toBe('');
});

test('only like ports are joined, as many as the switch can', async () => {
  const allPorts = await (await open('Core switch', true)).ports();
  const [copper, otherPort] = allPorts.filter(({ port }) => port === 20 || port === 21) as [ShownPort, ShownPort];
  const fibre = allPorts.find(({ portName }) => portName === 'Gi25F') as ShownPort;
  const uplink = allPorts.find((port) => port.uplink) as ShownPort;
  expect(refusalToJoin(copper, [otherPort])).toBe('');
  expect(refusalToJoin(fibre, [copper])).toMatch('Copper and fibre');
  expect(refusalToJoin(uplink, [])).toMatch('uplink');
  expect(refusalToJoin({ ...copper, aggregate_port: 3 }, [])).toMatch('aggregate port 3');
  expect(refusalToJoin(copper, [otherPort, otherPort], 2)).toMatch('at most 2');
  // Eight ports are the limit even if the switch is said to take 20. The list repeats one port, as
  // only its length matters here.
  expect(refusalToJoin(copper, Array(8).fill(otherPort), 20)).toMatch('At most 8');
});

test('loop prevention is turned on again after the second try, unless the user has turned it off', async () => {
  const { params } = await open('Core switch', true);
  // Calls `setGuarding` as turning it on would, and returns its promise, so that the test can wait
  // for the end of it.
  const antiLoop = jest.fn(() => setGuarding(params, true));
  const isEnableLoop = jest.fn().mockResolvedValue(false);
  // Each opening of the tool makes new parameters.
  const join = (change: () => Promise<void>) =>
    changeGroups({ ...params, portList: [], isFep: true, isEnableLoop, antiLoop }, 'aggregationSet', change);
  const joinInVain = async () => {
    // The try ends it.
    isEnableLoop.mockResolvedValueOnce(true);
    await expect(join(() => Promise.reject(new Unanswered()))).rejects.toThrow();
  };
  await joinInVain();
  expect(antiLoop).not.toHaveBeenCalled();
  // Loop prevention reads as off by now. That it was on must be remembered from the first try,
  // outside the parameters, which are new.
  await join(async () => {});
  await antiLoop.mock.results[0]?.value;
  await join(async () => {});
  expect(antiLoop.mock.calls).toEqual([[false, false]]);

  await joinInVain();
  // The user's own choice replaces what was remembered, so the next change mustn't turn it on.
  await setGuarding(params, false);
  await join(async () => {});
  expect(antiLoop).toHaveBeenCalledTimes(1);

  // The next change begins before loop prevention is on again, and ends it once more.
  isEnableLoop.mockResolvedValueOnce(true);
  await join(async () => {});
  // This change lasts until the second `antiLoop` call is done. `isEnableLoop` says false, so only
  // that unfinished call shows that loop prevention has to come on once more.
  await join(() => antiLoop.mock.results[1]?.value);
  expect(antiLoop).toHaveBeenCalledTimes(3);
  await antiLoop.mock.results[2]?.value;
});
