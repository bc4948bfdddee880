/*
 * Builds a table of changes to wireless bridges and hands it to `testEveryCut`. An entry's `open`
 * brings the simulated world and the stored project into the starting state, and resolves to a
 * function that makes the change. What is read in `open` is therefore read once and kept for later
 * tries, while what stands inside the returned function is done again on each call. The helpers
 * `atHarbour`, `atUnfinishedProject` and `atOlder` prepare three different starting states, and
 * take the change itself as a callback.
 */
import type { BridgeTarget } from '#/features/bridges/access/BridgeAccess';
import { atBridge } from '#/features/bridges/access/bridgeSession';
import { openBridges } from '#/features/bridges/access/openBridges';
import { saveAddress } from '#/features/bridges/device/addressForm';
import { saveBandWidthConfig } from '#/features/bridges/device/bandWidth';
import { changePassword, type NamedBridge } from '#/features/bridges/device/changePassword';
import { saveMgrWifi } from '#/features/bridges/device/mgrWifi';
import { saveRadioChoice } from '#/features/bridges/device/radioChoices';
import { saveNames } from '#/features/bridges/device/saveNames';
import { createNetAndConfig, doDeleteNetwork } from '#/features/bridges/network/createNetAndConfig';
import { examineBridge } from '#/features/bridges/network/examineBridge';
import { loadBridges } from '#/features/bridges/network/loadBridges';
import { mergeBridges } from '#/features/bridges/network/mergeBridges';
import type { NewBridges } from '#/features/bridges/routes';
import { nbDbAddBridgeProject, nbDbdeleteProject } from '#/features/legacyBridges/projects/nbDb';
import { atOlderBridge, type RunAtBridge } from '#/features/legacyBridges/projects/olderBridge';
import { applyChanges } from '#/features/legacyBridges/setup/applyChanges';
import { pairBridge, readDetails } from '#/features/legacyBridges/setup/pairBridge';
import { readAddress } from '#/features/legacyBridges/setup/settings';
import { storeUnfinishedProject } from '#/model/create/unfinishedProjects';
import { networkOf } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import type { Change } from './Change';
import { testEveryCut } from './everyCut';

/**
 * Its end, 4A21, belongs to the bridge whose MAC ends in 4A:21, which `atUnfinishedProject` looks
 * up in the world. The two must change together.
 */
const NEW_BRIDGE_WIFI = '@Tolvar-b4A21';

/**
 * Selects both the simulated devices and the network record, so that the form and the world
 * describe the same project.
 */
const HARBOUR = 'harbourwall001';

/**
 * The password in the stored project record. `atUnfinishedProject` also writes it to one device,
 * so the two agree there.
 */
const PASSWORD = 'Network-2026';

/** The cloud gets the missing records with the next synchronisation. */
const harmless = /^networks/;

/**
 * What `atHarbour` prepares once and passes to an action, which takes out only the fields that it
 * needs.
 */
type Opened = {
  target: BridgeTarget;
  /**
   * Runs `work` at the opened target. The type parameter belongs to the call, so each request
   * keeps its own result type.
   */
  ask: <T>(work: (weburl: string, sid: string) => Promise<T>) => Promise<T>;
  /** The serial number of the bridge at the harbour's office. */
  office: string;
  /** The serial number of its partner. */
  pier: string;
  /** All bridges of the project. */
  named: NamedBridge[];
};

/**
 * Changes the wireless bridges of the project "Harbour", with the phone on the Wi-Fi of one, or through the cloud
 * (`fromNimbo`).
 */
const atHarbour = (act: (form: Opened) => Promise<unknown>, fromNimbo = false): Change => ({
  site: 'bridges',
  wifi: '@Tolvar-b8D41',
  password: PASSWORD,
  // Everything up to the returned function happens once. Later calls of `act` share the same
  // `form`, with the names and serial numbers from before the change.
  open: async (sim) => {
    const bridges = sim.world.devices.filter(({ networkId }) => networkId === HARBOUR);
    const ssidList = bridges.map(({ mac }) => ({ ssidName: getWifiName(mac) }));
    // The later fields win over those from `networkOf`, so the record is a bridge project with
    // this password whatever the fixture says.
    const record = { ...networkOf(sim, HARBOUR), isBridgeProject: true, kestroPassword: PASSWORD, ssidList };
    const network = await networkStore.createNetwork(record);
    // Passes a shallow copy, so fields set on the argument don't reach `network`.
    const target = await openBridges({ ...network }, fromNimbo);
    if (!target) throw new Error('Nobody answers at the harbour.');
    // Gives an empty string if no bridge has that name, so a renamed host in the world shows up
    // only in the action, not here.
    const serialOf = (name: string) => bridges.find(({ hostName }) => hostName === name)?.serialNumber ?? '';
    const ask: Opened['ask'] = (work) => atBridge(target, work);
    const renamedBridges = bridges.map(({ serialNumber, hostName }) => ({ sn: serialNumber, name: hostName }));
    const form = { target, ask, office: serialOf('Harbour office'), pier: serialOf('Pier'), named: renamedBridges };
    return () => act(form);
  },
});

/**
 * Goes on with a project whose creation failed halfway: one of its two bridges has the new password already. The form
 * stays open after a failure.
 */
const atUnfinishedProject = (act: (found: NewBridges) => Promise<unknown>): Change => ({
  harmless,
  site: 'bridges',
  wifi: NEW_BRIDGE_WIFI,
  open: async ({ world }) => {
    // Finds the bridges by the end of their MAC, in this order: the first is the head bridge, the
    // second its partner. A missing one is undefined, and the `?? {}` below then writes to an
    // object that nobody keeps.
    const [headBridge, farBridge] = ['4A:21', '4A:22'].map((end) => world.devices.find(({ mac }) => mac.endsWith(end)));
    const networkId = `${headBridge?.serialNumber}-begun`;
    for (const device of [headBridge, farBridge]) Object.assign(device ?? {}, { networkId, networkName: 'Mast' });
    // Only the far bridge gets the new password. The head bridge keeps its own, which makes the
    // project half created.
    Object.assign(farBridge ?? {}, { password: PASSWORD });
    const project = { networkId, networkName: 'Mast', networkMgrPwd: PASSWORD, isFixed: false };
    // The unfinished project must be stored before `examineBridge` runs below, so that the search
    // starts with this record in place. Its `networkId` is the one just written to both devices.
    await storeUnfinishedProject({
      ...project,
      mainDeviceSn: `${headBridge?.serialNumber}`,
      kestroPassword: 'pelvo',
      foundOn: NEW_BRIDGE_WIFI,
    });
    // The search runs once, while opening. Each later try gets the same `result.found`, unlike the
    // entry for two new bridges, which searches again.
    const result = await examineBridge(NEW_BRIDGE_WIFI);
    if (result.kind !== 'new') throw new Error(result.kind);
    return () => act(result.found);
  },
});

/**
 * Ends in 3C:31, like the Wi-Fi name in `atOlder`.
 */
const OLDER_BRIDGE_MAC = '16:B9:60:00:3C:31';

/** Changes an older bridge, whose project only the phone knows. */
const atOlder = (act: (ask: RunAtBridge) => Promise<() => Promise<unknown>>): Change => ({
  site: 'bridges',
  wifi: '@Tolvar-b3C31',
  // Not async itself: it returns the promise of `act`. The callback has two stages, the outer one
  // for reading while the form opens, the inner one for the change.
  open: () => {
    // `takeNewPhone` leaves the list of these projects.
    nbDbdeleteProject('p');
    // The ids 'p' and 'g' are the ones that `setUp` passes on as `projectId` and `groupId`. The
    // deletion comes first, so that a project left by an earlier run is gone before this one is
    // added.
    nbDbAddBridgeProject('p', 'Yard', 'g', 'Gate');
    return act((work) => atOlderBridge({ mac: OLDER_BRIDGE_MAC }, work));
  },
});

/**
 * Reads the bridge while the form opens, and returns the pairing as the step to try. A second try
 * still compares with the details in `before` from the first reading.
 */
const setUp = async (ask: RunAtBridge) => {
  // The array's elements are awaited in order: the address is asked for only after the details
  // have arrived.
  const [before, current] = [await ask(readDetails), await ask(readAddress)];
  const bridge = { mac: OLDER_BRIDGE_MAC, sn: '', deviceType: 'PYK01' };
  // Replaces the IP alone; the other address settings stay as the bridge reported them.
  const address = { ...current, ip: '192.168.62.77' };
  const chosen = { address, validCameraIP: [], name: 'Tower', channel: '157', password: 'Yard2026' };
  return () => pairBridge(ask, bridge, { projectId: 'p', groupId: 'g' }, before, chosen);
};

const setChannel = ({ ask, office }: Opened) => saveRadioChoice(ask, office, 'channel', '161');

const setWidth = ({ ask, office }: Opened) => saveBandWidthConfig(ask, office, { bandWidth: '20', country: 'DE' });

/**
 * The new password differs from `PASSWORD`, with which the project was opened. `named` comes along
 * with the serial number and name of each bridge in the project.
 */
const setPassword = ({ target: place, ask, named }: Opened) => changePassword(ask, place, 'Seaside-2027', named);

/**
 * `saveNames` reports refusals in its result, by value, so a resolved promise alone doesn't mean
 * success. The first reason is thrown to make the try fail: `{ [pier]: 'busy' }` becomes the error
 * 'busy', and an empty object passes.
 */
const nameBoth = async ({ ask, office, pier }: Opened) => {
  const refused = await saveNames(ask, { [office]: 'Office', [pier]: 'Jetty' });
  // The page shows the reason, and keeps the names in its form.
  const [reason] = Object.values(refused);
  if (reason) throw new Error(reason);
};

testEveryCut({
  'two new bridges become a project': {
    harmless,
    site: 'bridges',
    wifi: NEW_BRIDGE_WIFI,
    password: PASSWORD,
    // The form closes after a failure, and the next try begins with the search.
    open: async () => async () => {
      // Searching inside the returned function lets each try see what the last one left behind. If
      // the result is no longer 'new', the try ends without creating anything.
      const examined = await examineBridge(NEW_BRIDGE_WIFI);
      if (examined.kind === 'new') await createNetAndConfig(examined.found, 'New link', PASSWORD);
    },
  },
  'a bridge project that broke off is finished, with another password': atUnfinishedProject((found) =>
    createNetAndConfig(found, 'Gate mast', 'Seaside-2027'),
  ),
  'a bridge project that broke off is taken back': atUnfinishedProject(doDeleteNetwork),
  'a new bridge joins the project of the bridges that it is linked to': {
    site: 'bridges',
    wifi: '@Tolvar-b6E10',
    password: PASSWORD,
    orders: /networkId_merge/,
    // The place is opened once, but the list of bridges is loaded on each call.
    open: async (sim) => {
      const network = { ...networkOf(sim, 'quarrylink0001'), isBridgeProject: true, kestroPassword: PASSWORD };
      const place = await openBridges(await networkStore.createNetwork(network), false);
      if (!place) throw new Error('Nobody answers at the quarry.');
      // The page reads the bridges again after each try, and shows the button only if there are new ones.
      return async () => {
        const bridges = await loadBridges(place);
        // With an empty list of new bridges the call succeeds without a merge, as after a try that
        // has already brought the bridge in.
        if (bridges.newSnList.length) await mergeBridges(place, bridges);
      };
    },
    // The bridge joins after a while.
    harmless: /cannot be seen/,
  },
  'bridges get another password': atHarbour(setPassword),
  'bridges get another password from afar': atHarbour(setPassword, true),
  'bridges get other names': atHarbour(nameBoth),
  'bridges get other names from afar': atHarbour(nameBoth, true),
  'a link takes another channel': atHarbour(setChannel),
  'a link takes another channel from afar': atHarbour(setChannel, true),
  'a link gets another width and country': atHarbour(setWidth),
  'a link gets another width and country from afar': atHarbour(setWidth, true),
  'an older bridge is set up': atOlder(setUp),
  'an older bridge gets another name': atOlder(
    async (ask) => () => applyChanges(ask, OLDER_BRIDGE_MAC, { name: 'Tower' }),
  ),
  'a bridge gets another address': atHarbour(({ ask, pier }) => saveAddress(ask, pier, { ip: '192.168.63.77' })),
  'bridges get a Wi-Fi of their own': atHarbour(({ ask, target: place }) =>
    saveMgrWifi(ask, place, { isOpenWifi: true, ssidName: 'Harbour-care', password: 'Care-2026', isHideWifi: false }),
  ),
});
