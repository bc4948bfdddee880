/*
 * Runs the save, failure and cable-test code for switch ports against a simulated site, and checks
 * the outcome on the simulated device itself, not only on what the calls return. A test usually
 * opens a switch, reads a port into a form, and hands `savePort` that form together with a changed
 * copy. Writing to `socket` or `device` directly plays another user or prepares the port.
 * `line.fault` decides for each request whether it gets through, and `line.mend()` has to follow
 * before later requests can work normally. The simulator and the signed-in account are shared by
 * the tests, so several of them put back what they changed.
 */
import { openedSwitch } from '#/components/switch/openedSwitch.fixture';
import { tellIfUnreachable } from '#/components/switch/switchPage';
import { HalfMade, NothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import * as navigation from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { faultOfPermitted, formOf, mergeForm, type PortForm, ratesOf } from '#/model/switch/portForm';
import { savePort } from '#/model/switch/savePort';
import { readSwitchVlans, readVlanMode } from '#/model/switch/vlans';
import { vlansIn } from '#/services/switch/vlanText';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import { beforeNextSave } from './beforeNextSave';
import { toShownPort } from './shownPort';
import { cableOf, canTest, testCables } from './testCables';

// Shortens waits by the speed of the simulated clock.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  // The divisor matches the simulator's speed below, so both have to change together. The wait of
  // 10000 ms in `testOnSite` takes 100 ms here.
  commonDelay: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / 100)),
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

/** Returns a switch as its page passes it to a port's screens, with its present ports. */
const open = async (host: string, fromNimbo: boolean) => {
  // `ports` reads the switch anew at each call. A port or form kept from an earlier call stays as
  // it was, which the tests with a second user depend on.
  const { device, params, slots } = await openedSwitch(sim, host, fromNimbo);
  const ports = async () => portObjChangeToArray(await slots()).map((port) => toShownPort(port, params));
  return { device, params, ports };
};

/**
 * Both switches are reached both ways, because the cloud and the switch itself are asked with
 * different requests.
 */
const faces = [
  { host: 'Core switch', fromNimbo: true },
  { host: 'Core switch', fromNimbo: false },
  { host: 'Floor 2 switch', fromNimbo: true },
  { host: 'Floor 2 switch', fromNimbo: false },
];

test('a managed switch gets the whole change, even if its session ends in between', async () => {
  const { device, params, ports } = await open('Core switch', false);
  const socket = device.ports[5] as Device['ports'][number];
  switchSettingsOf(device).vlans = [1, 30];
  // Each pass ends the session one request later: before the first, then before the second, and so
  // on. The loop stops when a save finishes before its turn to be struck comes, so every request
  // of the save has been tried.
  let isStruck = true;
  for (let spared = 0; isStruck; spared++) {
    // Without this reset, the values from the previous pass would already be there, and the check
    // after the save would pass even if nothing had been written.
    Object.assign(socket, { vlan: 1, tagged: [], setSpeed: 'auto', duplex: 'full' });
    const port = (await ports()).find((otherPort) => otherPort.port === 5);
    if (!port) throw new Error('no port');
    isStruck = false;
    let left = spared;
    line.fault = async () => {
      // With `spared` at 2, two requests pass and the third finds its session gone.
      if (left-- > 0) return undefined;
      isStruck = true;
      // Removes the fault before the session ends, so that it strikes once in each pass. Otherwise
      // the renewed session would be ended again at the next request.
      line.mend();
      device.sessions.clear();
      return undefined;
    };
    const before = formOf(port);
    await savePort(params, port, before, { ...before, vlan: 30, speed: '100M', duplex: 'Full' });
    expect(socket).toMatchObject({ vlan: 30, setSpeed: '100' });
    line.mend();
  }
});

describe.each(faces)('$host, through the cloud: $fromNimbo', ({ host, fromNimbo }) => {
  const PORT = 5;

  test('only the user’s changes are written, and another user’s changes stay', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    const socket = device.ports[PORT] as Device['ports'][number];
    switchSettingsOf(device).vlans = [1, 10, 20, 30, 40];
    Object.assign(socket, {
      vlan: 1,
      tagged: [10, 20],
      alias: 'Reception',
      setSpeed: 'auto',
      duplex: 'full',
      enabled: true,
    });
    const port = (await ports()).find((otherPort) => otherPort.port === PORT);
    if (!port) throw new Error('no port');
    const before = formOf(port);
    expect(before).toMatchObject({ isTrunk: true, permitted: '1,10,20', enable: true, speed: 'Auto' });

    // Another user adds VLAN 40 after the form was read. `before` still holds 1,10,20, so the save
    // below amounts to "remove 10, add 30". Applied to 10,20,40 this gives 20,30,40. Writing the
    // user's list as it stands would lose 40.
    socket.tagged = [10, 20, 40];
    if (fromNimbo) await ports();
    await savePort(params, port, before, { ...before, permitted: '1,30,20' });
    expect(socket).toMatchObject({
      vlan: 1,
      tagged: [20, 30, 40],
      alias: 'Reception',
      setSpeed: 'auto',
      enabled: true,
    });

    // `before` is out of date by now, but its VLAN fields are the same in both forms. Only the
    // rate counts as changed, and the VLANs of the port must stay.
    await savePort(params, port, before, { ...before, speed: '100M', duplex: 'Half' });
    expect(socket).toMatchObject({ tagged: [20, 30, 40], setSpeed: '100', duplex: 'half', enabled: true });
    await savePort(params, port, before, { ...before, enable: false });
    expect(socket).toMatchObject({ tagged: [20, 30, 40], setSpeed: '100', duplex: 'half', enabled: false });
    // As an access port it has no tagged VLANs left. It also stays switched off, although both
    // forms say `enable: true`.
    await savePort(params, port, before, { ...before, isTrunk: false, vlan: 30 });
    expect(socket).toMatchObject({ vlan: 30, tagged: [], enabled: false });
    socket.enabled = true;

    if (params.isLoq && !fromNimbo) return;
    Object.assign(socket, { poe: true, poeEnabled: true });
    // `poe` is set in both forms, because `before` was read before the port was made to supply
    // power. The save only sees a change if the two differ.
    await savePort(params, port, { ...before, poe: true }, { ...before, poe: false });
    expect(socket).toMatchObject({ poeEnabled: false, vlan: 30, enabled: true });
  });

  test('a refusal and a switch that is offline give different errors', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    const port = (await ports()).find((otherPort) => otherPort.port === PORT);
    if (!port) throw new Error('no port');
    const before = formOf(port);
    // Resolves to the error if the save fails, so checking for an `Error` also proves that it did
    // fail.
    const save = (change: Partial<PortForm>) =>
      savePort(params, port, before, { ...before, ...change }).catch((error) => error);
    const refusal = await save({ isTrunk: false, vlan: 77 });
    expect(refusal).toBeInstanceOf(Error);
    // The switch has answered, even if with a refusal. `Unanswered` would make `beforeNextSave`
    // clear the changed fields.
    expect(refusal).not.toBeInstanceOf(Unanswered);
    device.status = 'OFF';
    const failures = [await save({ enable: !before.enable }), await save({ isTrunk: false, vlan: 77 })];
    // Switched on again before the checks, so that a failing one doesn't leave the switch offline
    // for the tests after it.
    device.status = 'ON';
    const page = { routeName: 'DevDetailInfo', params: { item: params.item } };
    const nav = jest.spyOn(navigation, 'currentNav').mockReturnValue({ routes: [page] } as never);
    for (const failure of failures) {
      expect(failure).toBeInstanceOf(Error);
      // Only a switch that is asked directly is reported as unreachable. Through the cloud, the
      // same failure must not be explained that way.
      expect(await tellIfUnreachable(params, failure)).toBe(!fromNimbo);
    }
    nav.mockRestore();
  });

  test('a cable test has a result for each port', async () => {
    const { device, params, ports } = await open(host, fromNimbo);
    const [free, linked] = [PORT, device.ports.findIndex(({ up }) => up)];
    switchSettingsOf(device).notes[free] = { cable: 'short' };
    const tested = (await ports()).filter(({ port }) => port === free || port === linked);
    const cables = await testCables(params, tested, { stop: false });
    const words = tested.map((port) => [port.port, cableOf(port, cables).statusText]);
    expect(Object.fromEntries(words)).toEqual({ [free]: 'Short circuit', [linked]: 'Normal' });
    // A stop flag that is set gives undefined, whether the test underneath succeeds or throws.
    expect(await testCables(params, tested, { stop: true })).toBeUndefined();
  });
});

test.each([true, false])('a refused save can be undone (through the cloud: %s)', async (fromNimbo) => {
  const { device, params, ports } = await open('Core switch', fromNimbo);
  switchSettingsOf(device).vlans = [1, 10, 20];
  const port = (await ports()).find((otherPort) => otherPort.portType === 'portG' && !otherPort.uplink);
  if (!port) throw new Error('no fibre');
  const before = formOf(port);
  const wanted = { ...before, vlan: 10, isTrunk: false, speed: '10M', duplex: 'Full' };
  // The VLAN goes out first, and is there.
  const error = await savePort(params, port, before, wanted).catch((failure) => failure);
  expect(error).toBeInstanceOf(HalfMade);
  expect(device.ports[port.port]).toMatchObject({ vlan: 10, setSpeed: 'auto' });
  // The form from before the save is now the wanted one. Compared with itself it would show no
  // change, and VLAN 10 would stay. `HalfMade` makes `beforeNextSave` clear the VLAN and rate
  // fields, so they differ and are sent.
  await savePort(params, port, beforeNextSave(before, wanted, error), before);
  expect(device.ports[port.port]).toMatchObject({ vlan: before.vlan });
});

test('what another user changes while the phone is off the Wi-Fi stays', async () => {
  const { device, params, ports } = await open('Core switch', false);
  switchSettingsOf(device).vlans = [1, 10, 20, 30];
  const socket = device.ports[5] as Device['ports'][number];
  Object.assign(socket, { vlan: 1, tagged: [10], enabled: true });
  const port = (await ports()).find((otherPort) => otherPort.port === 5);
  if (!port) throw new Error('no port');
  const before = formOf(port);
  // A single setting, another one, and both together: nothing has been sent in any of these cases,
  // so none may clear a field.
  for (const change of [{ enable: false }, { permitted: '1,10,20' }, { enable: false, permitted: '1,10,20' }]) {
    const after = { ...before, ...change };
    line.fault = () => 'cut';
    const error = await savePort(params, port, before, after).catch((failure) => failure);
    line.mend();
    expect(error).toBeInstanceOf(NothingSent);
    // The other user's change, made between the failed save and the next. As `before` comes back
    // unchanged, the next save only adds 20 to 10,30, and VLAN 30 survives.
    socket.tagged = [10, 30];
    await savePort(params, port, beforeNextSave(before, after, error), after);
  }
  expect(socket).toMatchObject({ tagged: [10, 20, 30], enabled: false });
  socket.enabled = true;
});

test.each([true, false])(
  'once the VLAN has arrived, a cut save is half made (through the cloud: %s)',
  async (fromNimbo) => {
    const { device, params, ports } = await open('Core switch', fromNimbo);
    switchSettingsOf(device).vlans = [1, 20];
    const socket = device.ports[5] as Device['ports'][number];
    Object.assign(socket, { vlan: 1, tagged: [], enabled: true });
    const port = (await ports()).find((otherPort) => otherPort.port === 5);
    if (!port) throw new Error('no port');
    const before = formOf(port);
    // The fault depends on the state of the switch: requests pass until VLAN 20 is stored, and are
    // cut from then on. The request that would switch the port off never arrives, so `enabled`
    // stays true.
    line.fault = () => (socket.vlan === 20 ? 'cut' : undefined);
    const save = savePort(params, port, before, { ...before, isTrunk: false, vlan: 20, enable: false });
    await expect(save).rejects.toThrow(HalfMade);
    line.mend();
    expect(socket).toMatchObject({ vlan: 20, enabled: true });
  },
);

test('each request renews a session that has ended', async () => {
  const { device, params, ports } = await open('Core switch', false);
  const port = (await ports()).find((otherPort) => otherPort.port === 5);
  if (!port) throw new Error('no port');
  const before = formOf(port);
  // Functions rather than promises, so that each request starts only after the sessions have been
  // cleared for it.
  const works = [
    () => readSwitchVlans(params),
    () => savePort(params, port, before, { ...before, vlan: 20, isTrunk: false }),
    () => savePort(params, port, before, { ...before, speed: '100M', duplex: 'Full' }),
    () => testCables(params, [port], { stop: false }),
  ];
  for (const work of works) {
    device.sessions.clear();
    await work();
  }
  expect(device.ports[5]).toMatchObject({ vlan: 20, setSpeed: '100' });
});

test.each([true, false])('the last port of many is waited for (through the cloud: %s)', async (fromNimbo) => {
  const { params, ports } = await open('Core switch', fromNimbo);
  const copper = (await ports()).filter(canTest);
  // From now on the phone uses the simulated clock.
  const [start, from] = [performance.now(), sim.world.clock.now()];
  // 10 ms of real time count as one second. For 24 ports the limit is max(24 × 5, 120) + 30 = 150
  // s, which passes in 1.5 s, in step with the shortened waits.
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => from + (performance.now() - start) * 100);
  // The simulated world follows the same clock, so both sides agree on how long a test has been
  // running. `from` has to be read before this, or it would come from the replaced clock.
  const world = jest.spyOn(sim.world.clock, 'now').mockImplementation(() => Date.now());
  // The clocks are restored even if the test throws, since later tests use them too.
  const cables = await testCables(params, copper, { stop: false }).finally(() => {
    clock.mockRestore();
    world.mockRestore();
  });
  expect([copper.length, cables?.size]).toEqual([24, 24]);
});

test('a user who may only read can’t test cables, which would cut links', async () => {
  const { device, params, ports } = await open('Core switch', true);
  const tested = (await ports()).filter(({ port }) => port === 5);
  const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
  const shared = sim.world.networks.find(({ lnid }) => lnid === device.networkId);
  shared?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(guest?.account);
  const network = { ...params.network, isShared: true, syncNimboStatus: 'SYNCOK' as const };
  expect(await readVlanMode({ ...params, network })).toBe('onlyRead');
  // `testInCloud` asks for the right to write before it sends anything, so no link is cut.
  await expect(testCables({ ...params, network }, tested, { stop: false })).rejects.toThrow('may not');
  // Returns to the usual account, which the other tests expect.
  await signIn();
});

test('if no answer comes, a cable test isn’t called failed', async () => {
  const { params, ports } = await open('Core switch', true);
  const tested = (await ports()).filter(({ port }) => port === 5);
  // Only the request that starts the test loses its answer. The test may be running all the same,
  // so the message must not say that it failed.
  line.fault = ({ method, route }) => (method === 'POST' && route.includes('/cable') ? 'lost' : undefined);
  await expect(testCables(params, tested, { stop: false })).rejects.toThrow(I18n.t('common.notSeenYet'));
  line.mend();
});

const FREE_PORT = 7;
test.each(faces.filter((face) => !face.fromNimbo))(
  '$host: a change that cuts the phone’s connection counts if the port has it',
  async ({ host, fromNimbo }) => {
    const { device, params, ports } = await open(host, fromNimbo);
    switchSettingsOf(device).vlans = [1, 10, 20];
    const port = (await ports()).find((otherPort) => otherPort.port === FREE_PORT);
    if (!port) throw new Error('no port');
    const before = formOf(port);
    const writes = /port_conf|vlan_p|"devConfig.update"/;
    const cut = (how: 'lost' | 'cut') => {
      let isCut = false;
      line.fault = ({ route, data }) => {
        // Strikes the first write only. Reads pass, and so does everything after it, so the port
        // can be read back to see whether the change is there.
        if (isCut || !writes.test(route + JSON.stringify(data))) return undefined;
        isCut = true;
        return how;
      };
    };
    // The opposite of the present mode, so the VLAN settings change whichever mode the port starts
    // in.
    const isTrunk = !before.isTrunk;
    const change = { isTrunk, vlan: 10, permitted: '1,20', speed: '100M', duplex: 'Full' };
    cut('lost');
    await savePort(params, port, before, { ...before, ...change });
    expect(device.ports[FREE_PORT]).toMatchObject({ vlan: 10, tagged: isTrunk ? [1, 20] : [], setSpeed: '100' });
    // This time the write doesn't reach the port. Reading it back shows the old rate, so the save
    // has certainly failed, which differs from `Unanswered`.
    cut('cut');
    const failure = await savePort(params, port, before, { ...before, speed: '10M', duplex: 'Half' }).catch(
      (error) => error,
    );
    line.mend();
    expect(failure).toBeInstanceOf(Error);
    expect(failure).not.toBeInstanceOf(Unanswered);
  },
);

const trunk: PortForm = {
  enable: true,
  poe: false,
  speed: 'Auto',
  duplex: 'Auto',
  isTrunk: true,
  vlan: 1,
  permitted: '1,10-20',
};

test('reversed ranges and repeated VLANs are corrected', () => {
  expect(vlansIn('30-28, 5,5,29')).toEqual([5, 28, 29, 30]);
  expect(vlansIn(['12-10', 3])).toEqual([3, 10, 11, 12]);
  // The port has become an access port meanwhile, while the user edited only the list of a trunk.
  // The list has no use without the mode, so the merged form must be a trunk again.
  const current = { ...trunk, isTrunk: false, permitted: '7', vlan: 7 };
  expect(mergeForm(trunk, { ...trunk, permitted: '20-10,1,30' }, current)).toMatchObject({ isTrunk: true });
});

// Some rows break two rules, which fixes the order of the checks: 5000 doesn't exist on the switch
// either, but its range is named first, and "10" is a single VLAN, but the missing VLAN 1 is named
// first.
test.each([
  { permitted: '', fault: /Enter the VLANs/ },
  { permitted: '1,5000', fault: /1 to 4094/ },
  { permitted: '10', fault: /always stays/ },
  { permitted: '1,99', fault: /doesn't have VLAN 99/ },
  { permitted: '1', fault: /more than one/ },
  { permitted: '20-10,1', fault: undefined },
])('a trunk that lets "$permitted" through', ({ permitted, fault }) => {
  const vlans = [1, ...vlansIn('10-20')];
  const found = faultOfPermitted({ ...trunk, permitted }, trunk, vlans, false);
  if (fault) expect(found).toMatch(fault);
  else expect(found).toBeUndefined();
});

test('a port whose power has just been switched off no longer seems to supply any', async () => {
  const { params, ports } = await open('Core switch', true);
  const port = (await ports()).find(({ poeStatus }) => poeStatus === 'On');
  if (!port) throw new Error('No port supplies power.');
  expect(port.portStatus).toContain('normal');
  // Only the setting changes here; `poeStatus` still says "On". What is shown has to follow the
  // setting, without waiting for a new status.
  const currentPort = toShownPort({ ...port, poeAdminStatus: 'Off' }, params);
  expect([currentPort.portStatus.includes('normal'), currentPort.powerUsed]).toEqual([false, 0]);
});

test('a gigabit port isn’t offered half duplex at 1000M', async () => {
  const { ports } = await open('Floor 2 switch', false);
  const [port] = await ports();
  const rates = port ? ratesOf(port, true).map(({ speed, duplex }) => `${speed} ${duplex}`) : [];
  expect(rates).toEqual(['Auto Auto', '10M Half', '10M Full', '100M Half', '100M Full', '1000M Full']);
});
