/*
 * Saves, moves, renames and deletes wired networks in a simulated hotel, and checks which switches
 * the cloud collects and writes for that and when an offline switch stops a save. `open` reads
 * what a form would show and returns a `save` that turns chosen ports into the form's state before
 * and after. `sentTo` then evaluates the requests, and `vlansAt` the simulated ports. The tests
 * share one hotel, so a wired network made in a test is removed at its end, and a switch set
 * offline is brought back.
 */
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { portMarkOf, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import { newBusiness } from '../area/openBusiness';
import { inUse, readPlan } from '../area/readPlan';
import { saveWifi } from '../area/saveWifi';
import { type PortSituation, readMemberPorts } from './readPorts';
import { type Draft, removeWired, saveWired } from './saveWired';

// A hotel with four switches.

const HOTEL = 'harborview0001';
const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);

/**
 * Read from the simulated world on each call. The position in this list is the device number that
 * the tests use, so the 3 in `[3, 16]` means the fourth switch, “Floor 3 switch”.
 */
const switchesAtHotel = (): Device[] =>
  sim.world.devices.filter(({ networkId, productType }) => networkId === HOTEL && /LOQ|FEP/.test(productType));

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  for (const device of switchesAtHotel()) {
    switchSettingsOf(device).vlanMode = 'MANAGE';
    // A linked port is named after its own position, such as “to 0”, so that the first test can
    // tell whether saving a network leaves these remarks alone.
    for (const [position, port] of device.ports.entries()) if (port.linkedTo) port.alias = `to ${position}`;
  }
});
beforeEach(() => line.mend());

const readAll = async (network: NetworkRecord) => {
  const { wirelessList, lineNetList } = await readPlan(network);
  return inUse([...wirelessList, ...lineNetList]);
};

/** A port by the position of its switch among those of the hotel, and its own. */
type PortPlace = [device: number, port: number];

const portAt = ([device, port]: PortPlace) => {
  const foundPort = switchesAtHotel()[device]?.ports[port];
  if (!foundPort) throw new Error(`no port ${port}`);
  return foundPort;
};

/** Returns the ports after the user has chosen exactly these for a wired network, and this port of the gateway. */
const choose = (
  before: PortSituation,
  item: SceneBusinessItem,
  places: PortPlace[],
  lanPort?: number,
): PortSituation => {
  // Compares serial numbers, because the form may lack an offline switch, and then its list has
  // other positions than the hotel's.
  const isChosen = (sn: string, port: number) =>
    places.some(([device, position]) => switchesAtHotel()[device]?.serialNumber === sn && position === port);
  const mark = portMarkOf(item);
  // On the switches, a port that isn't chosen becomes -1, whatever mark it had. On the gateway,
  // only this business's own mark is cleared and the others stay. Without `lanPort` no position
  // matches, so the business gives up its gateway port.
  return {
    ...before,
    loqDevList: before.loqDevList.map((device) =>
      withPorts(device, (port) => ({
        ...port,
        portSelectStatus: isChosen(device.serialNumber, port.port) ? mark : -1,
      })),
    ),
    vuPortSelected: before.vuPortSelected.map((oldMark, position) =>
      position === lanPort ? mark : oldMark === mark ? -1 : oldMark,
    ),
  };
};

/** Opens the form of a new wired network, or of one with this name. */
const open = async (workName: string) => {
  const network = networkOf(sim, HOTEL);
  await perpareCommonData(network, true, false);
  const businesses = await readAll(network);
  const business = businesses.find((item) => item.workName === workName);
  // A name that exists leads to an edit, another one to a new wired network, and `isEdit` below
  // follows from that. So the same call creates “Tills” the first time and edits it later.
  const initState = business ?? { ...newBusiness(network, await readPlan(network), 'lineNet'), workName };
  const before = await readMemberPorts(network, businesses);
  // Shared by the saves of one opened form, so a save after a refused one goes on with the same
  // draft.
  const draft: Draft = {};
  // `places` is the whole choice, not an addition: a port left out is given up. `change` alters
  // the edited item but not `initState`, which stays as it was when the form opened.
  const save = (places: PortPlace[], lanPort?: number, change: Partial<SceneBusinessItem> = {}) =>
    withShortTimeouts(() =>
      saveWired(
        { network, isEdit: !!business, initState },
        { ...initState, ...change },
        { before, after: choose(before, initState, places, lanPort) },
        [],
        draft,
      ),
    );
  return { network, initState, save };
};
const remove = async (workName: string) => {
  // Opens the form anew, so that the deletion looks for the VLAN and name that were saved last.
  const { network, initState } = await open(workName);
  await withShortTimeouts(() => removeWired({ network, initState }));
};

/** Returns the positions of the switches that the cloud has collected and written, in the order of the hotel's. */
const sentTo = () => {
  const serials = switchesAtHotel().map(({ serialNumber }) => serialNumber);
  // Goes through the hotel's switches and not the requests, so order and repeats don't matter:
  // requests for the switches 3, 1 and 3 give [1, 3].
  const positionsOf = (snList: string[]) => serials.flatMap((sn, position) => (snList.includes(sn) ? [position] : []));
  const rows = line.requests.flatMap(({ method, route, data }) =>
    method === 'POST' && route.includes('swvlanport/batch')
      ? (Object.values(data) as { sn: string; swPortConfReqs: { port: number; description: string }[] }[])
      : [],
  );
  // The serial number is the third part from the end: a route that ends in `X/ports/trigger` gives
  // `X`.
  const collected = line.requests.flatMap(({ method, route }) =>
    method === 'POST' && route.endsWith('ports/trigger') ? (route.split('/').at(-3) ?? []) : [],
  );
  return { collected: positionsOf(collected), written: positionsOf(rows.map(({ sn }) => sn)), rows };
};

/**
 * Also empties the app's own device list, so that the app doesn't go on with the old status.
 */
const setOnline = (device: number, isOnline: boolean) => {
  Object.assign(switchesAtHotel()[device] ?? {}, { status: isOnline ? 'ON' : 'OFF' });
  store.dispatch(appActions.clearCloudDeviceList());
};

/** What the cloud shows of a port until it collects it again. */
const shownPort = ([device, port]: PortPlace) =>
  switchesAtHotel()[device]?.documents.cloudPorts.find((row: { port: number }) => row.port === port);
/**
 * Reads the simulated switches themselves, not what the cloud last collected from them.
 */
const vlansAt = (...places: PortPlace[]) => places.map((place) => portAt(place).vlan);
/**
 * Moves a business to VLAN 77 with an address to match; the rest of its address range stays.
 */
const elsewhere = ({ ipRange }: SceneBusinessItem) => ({
  vlan: '77',
  ipRange: { ...ipRange, ipaddr: '192.168.77.1' },
});

const ALL = [0, 1, 2, 3];
/**
 * `change` is what the user edits besides the ports. `prepare` alters the simulated hotel after
 * the form has opened, just before the save.
 */
type Case = [
  what: string,
  ports: PortPlace[],
  expected: { collected: number[]; written: number[] },
  change?: Partial<SceneBusinessItem>,
  prepare?: () => void,
];

// Each case starts from what the one before it has saved. Switch 1 gets its port in the second
// case, so a port more at switch 2 concerns only that switch, and dropping `[1, 20]` afterwards
// concerns only switch 1.
test('exactly the switches that are written are collected first', async () => {
  const cases: Case[] = [
    ['only a port of the gateway', [], { collected: [], written: [] }],
    ['the first port of a switch: all have to carry the VLAN', [[1, 20]], { collected: ALL, written: ALL }],
    [
      'a port more',
      [
        [1, 20],
        [2, 20],
      ],
      { collected: [2], written: [2] },
    ],
    ['a port less', [[2, 20]], { collected: [1], written: [1] }],
    ['a new remark', [[2, 20]], { collected: [], written: [] }, { workName: 'Tills' }],
    [
      'nothing, but the cloud’s old data lack the VLAN at a port to another switch',
      [[2, 20]],
      { collected: [3], written: [] },
      {},
      () => Object.assign(shownPort([3, 0]), { vlanList: '1' }),
    ],
    [
      'the same, and it does lack the VLAN',
      [[2, 20]],
      { collected: [3], written: [3] },
      {},
      () => {
        Object.assign(shownPort([3, 0]), { vlanList: '1' });
        // In the case before, only the cloud's copy was outdated, and collecting switch 3 showed
        // that nothing had to be written. With the port's own tagged VLANs gone, the switch has to
        // be written as well.
        portAt([3, 0]).tagged = [];
      },
    ],
  ];
  const results = [];
  for (const [what, ports, , change, prepare] of cases) {
    const { save } = await open('Tills');
    prepare?.();
    // Comes after opening the form and before saving, so that `sentTo` counts the requests of this
    // save alone.
    line.mend();
    await save(ports, 2, change);
    const { collected, written } = sentTo();
    results.push([what, { collected, written }]);
  }
  expect(results).toEqual(cases.map(([what, , expected]) => [what, expected]));
  // The ports to other devices keep their remarks.
  expect([portAt([1, 0]).alias, portAt([1, 1]).alias, portAt([3, 0]).alias]).toEqual(['to 0', 'to 1', 'to 0']);
  await remove('Tills');
});

test('a port of a switch that has gone offline since is refused', async () => {
  const chosenPorts: PortPlace[] = [
    [1, 20],
    [3, 16],
  ];
  const { save } = await open('Tills');
  setOnline(3, false);
  await expect(save(chosenPorts)).rejects.toThrow('“Floor 3 switch” is offline');
  setOnline(3, true);
  await save(chosenPorts);
  expect(vlansAt(...chosenPorts)).toEqual([21, 21]);

  // The same if it only has to follow the business to another VLAN.
  const edit = await open('Tills');
  setOnline(3, false);
  await expect(edit.save(chosenPorts, undefined, elsewhere(edit.initState))).rejects.toThrow('“Floor 3 switch”');
  // Only the name changes, and no port has to be written for that, so the switch may stay offline.
  await edit.save(chosenPorts, undefined, { workName: 'Desks' });

  // The form doesn't show a switch that was offline before it opened.
  const laterEdit = await open('Desks');
  // The user can't see the port of the offline switch in this form, so only the other one is
  // passed. It still has to move, as the last check shows.
  const move = () => laterEdit.save([[1, 20]], undefined, elsewhere(laterEdit.initState));
  await expect(move()).rejects.toThrow('“Floor 3 switch” is offline');
  // The refused move has changed neither port: the one on the reachable switch is still in VLAN
  // 21, too.
  expect(vlansAt(...chosenPorts)).toEqual([21, 21]);
  setOnline(3, true);
  await move();
  expect(vlansAt(...chosenPorts)).toEqual([77, 77]);
  await remove('Desks');
});

test('a switch that has just gone offline matters only if its ports change', async () => {
  const { save } = await open('Tills');
  const loseSwitch = async () => {
    setOnline(3, true);
    // The app still has the list of devices from before.
    await getDevicesList(networkOf(sim, HOTEL), true);
    // Set directly, because `setOnline` would empty the list that was just read while the switch
    // was online.
    Object.assign(switchesAtHotel()[3] ?? {}, { status: 'OFF' });
  };
  await loseSwitch();
  await expect(save([[3, 16]])).rejects.toThrow('“Floor 3 switch” is offline');
  await loseSwitch();
  // None of its ports is chosen now, so the unreachable switch doesn't stop the save.
  await save([[1, 20]]);
  expect(vlansAt([1, 20])).toEqual([21]);
  setOnline(3, true);
  await remove('Tills');
});

test('a new Wi-Fi names the switches that are offline', async () => {
  const network = networkOf(sim, HOTEL);
  await perpareCommonData(network, true, false);
  const wifi = { ...newBusiness(network, await readPlan(network), 'wireless'), workName: 'Staff' };
  const item = { ...wifi, wireCfg: { ...wifi.wireCfg, ssidName: 'Staff', ssidPassword: 'Staff-2026' } };
  setOnline(3, false);
  // Unlike a wired network with a port on the offline switch, the Wi-Fi is saved, and the user is
  // told which switch is missing.
  await withShortTimeouts(() => saveWifi({ network, isEdit: false, initState: item }, item, {}, {}));
  setOnline(3, true);
  // An overlay of another kind gives '', so the comparison also proves that this alert is the only
  // one open.
  const texts = overlays.list().map(({ entry }) => (entry.kind === 'alert' ? entry.message : ''));
  expect(texts).toEqual([expect.stringMatching(/Offline.*Floor 3/)]);
});
