/*
 * Helps to tune a network for phones that move between access points. One route matches the radios
 * that a phone has received with those of the network, others keep recorded walks and an account's
 * feedback questions. For the optimisation, the `ability` route offers groupings, groups and
 * levels, and a client then sends its choice for each access point. `groupingsFor` serves both
 * steps, so that what was offered is accepted later. The choice is kept in the network's document
 * `roaming`, on which the switch and the state routes rely.
 */
import { bssidOf, radiosOf } from '../air';
import { demandWriting, devicesOf, lanOfNetwork, networkOf, onlineStatusOf } from '../cloudWorld';
import { Refusal, route } from '../routes';
import type { Doc, SsidEntry } from '../world';

/** Returns the network's radios among those that a phone has received. */
route('POST', '/service/api/roaming/group/:groupId/scan', (request) => {
  const network = networkOf(request, request.params.groupId);
  const ssids: SsidEntry[] = lanOfNetwork(request.world, network.lnid)?.documents.wireless?.ssidList ?? [];
  // A BSSID depends on the device, the Wi-Fi and the radio, so this lists the combinations before
  // it compares them with what the phone sent. Devices without radios, such as plain switches, add
  // nothing.
  const ownRadios = devicesOf(request.world, network)
    .filter(({ radios }) => radios.length)
    .flatMap((device) =>
      ssids.flatMap((ssid) =>
        radiosOf(ssid).map((radio) => ({ device, ssid, radio, bssid: bssidOf(device, ssid, radio) })),
      ),
    );
  // Received radios that match none of the network's vanish from the answer. `radio` counts from
  // 1, hence the index `radio - 1`. The frequency in MHz follows from the channel: 6 gives 2407 +
  // 30 = 2437 in the 2.4 GHz band, 36 gives 5000 + 180 = 5180 in the 5 GHz band.
  return {
    list: ((request.body.list ?? []) as Doc[]).flatMap(({ BSSID, level }) =>
      ownRadios
        .filter(({ bssid }) => bssid === BSSID)
        .map(({ device, ssid, radio, bssid }) => ({
          sn: device.serialNumber,
          name: device.hostName,
          productClass: device.productClass,
          mac: device.mac,
          bssid,
          rssi: level,
          cw: device.radios[radio - 1]?.bandwidth,
          channel: device.radios[radio - 1]?.channel,
          type: radio > 1 ? '5G' : '2.4G',
          ssid: ssid.ssidName,
          frequency: (radio > 1 ? 5000 : 2407) + 5 * (device.radios[radio - 1]?.channel ?? 0),
        })),
    ),
  };
});

/** Keeps the walks that phones send. With the world's document `roamsFail` it refuses them. */
route(
  'POST',
  '/nimbolog/api/upload/measure/roam/test',
  ({ world, body }) => {
    if (world.documents.roamsFail) throw new Refusal(5, 'Busy');
    // Appends to a list of the whole world, so the walks of several uploads add up, whichever
    // network they come from.
    world.documents.roams = [...(world.documents.roams ?? []), ...(body.eventList ?? [])];
    return {};
  },
  { open: true },
);

const feedbackOf = (account: Doc): Doc[] => {
  // Gives the account one unread question on first use. Later calls return the same array, so what
  // the route below sets in a question is kept.
  account.documents.roamingFeedback ??= [{ id: 1, title: 'Do calls still drop when people walk around?', read: false }];
  return account.documents.roamingFeedback;
};

route('GET', '/service/api/roaming/feedback', ({ account }) => {
  const list = feedbackOf(account);
  const readCnt = list.filter(({ read }) => read).length;
  return { data: { unReadCnt: list.length - readCnt, readCnt, allCnt: list.length, list } };
});

route('POST', '/service/api/roaming/feedback/:id/:act', ({ account, params, body }) => {
  const feedback = feedbackOf(account).find(({ id }) => `${id}` === params.id);
  if (!feedback) return { code: 5, msg: 'The question does not exist' };
  // Any act marks the question as read, and `finish` also stores the body as its answer.
  feedback.read = true;
  if (params.act === 'finish') feedback.answer = body;
  return {};
});

type Groups = Record<string, [name: string, desc: string]>;

const areaGroups: Groups = {
  open: ['Open areas', 'Halls, lobbies and corridors, where people walk'],
  rooms: ['Rooms', 'Behind walls, where people stay'],
};
const mountingGroups: Groups = {
  ceiling: ['On the ceiling', 'Reaches all around'],
  wall: ['In the wall', 'Made for one room'],
  outdoor: ['Outdoors', 'Terraces and yards'],
};

/** Returns the ways to group the access points of a scene. */
const groupingsFor = (scene: string): Record<string, { name: string; groups: Groups }> =>
  scene === 'home'
    ? { mounting: { name: 'By mounting', groups: mountingGroups } }
    : { area: { name: 'By area', groups: areaGroups }, mounting: { name: 'By mounting', groups: mountingGroups } };

// `kind` decides how far the choice has come: `groupType` returns the groupings of a scene,
// `group` the groups of one grouping, and any other kind the levels for one group. Each step needs
// the earlier choices in its query.
route('GET', '/service/api/roaming/group/:groupId/ability/:kind', (request) => {
  const { scene = '', group_type = '', group = '' } = request.query;
  networkOf(request, request.params.groupId);
  const sceneGroupings = groupingsFor(scene);
  if (request.params.kind === 'groupType') {
    return { data: Object.fromEntries(Object.entries(sceneGroupings).map(([key, { name }]) => [key, name])) };
  }
  // A grouping must belong to the scene: `home` has no `area`, so asking for the groups of `area`
  // there is refused.
  const groups = sceneGroupings[group_type]?.groups;
  if (!groups) throw new Refusal(4000, 'This place has no such groups');
  if (request.params.kind === 'group') {
    return { data: Object.fromEntries(Object.entries(groups).map(([key, [name, desc]]) => [key, { name, desc }])) };
  }
  if (!groups[group]) throw new Refusal(4000, 'There is no such group');
  // The keys are values for `level`, which the optimisation accepts from 1 to 10.
  return { data: { 1: 'One room', 5: 'Next rooms', 10: 'Far' } };
});

const OPTIMISATION = '/service/api/roaming/group/:groupId/optimize';

/** The access points take their settings one after the other. */
const MS_PER_ACCESS_POINT = 700;

route('GET', OPTIMISATION, (request) => ({
  data: networkOf(request, request.params.groupId).documents.roaming ?? { enable: false, isOpen: false, list: [] },
}));

route('POST', OPTIMISATION, (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  const { scene, groupType, list } = request.body;
  const groups = groupingsFor(scene)[groupType]?.groups;
  const ownDevices = devicesOf(request.world, network);
  for (const { sn, group, level } of list as Doc[]) {
    const device = ownDevices.find(({ serialNumber }) => serialNumber === sn);
    // The range is tested as a negation so that a missing level fails too: comparisons with
    // undefined are false.
    if (!device || !groups?.[group] || !(level >= 1 && level <= 10)) throw new Refusal(4000, 'Wrong settings');
    // Level 5 gives a power of 50. Level 4 gives 40, which is below the limit of `weakDevicesOf`,
    // so the risk check then reports the access point. A device that is offline keeps its power
    // but stays in the stored list.
    if (onlineStatusOf(request.world, device) === 'ON') for (const radio of device.radios) radio.power = level * 10;
  }
  network.documents.roaming = { enable: true, isOpen: true, scene, groupType, list, sentAt: request.world.clock.now() };
  return {};
});

route('PUT', `${OPTIMISATION}/switch`, (request) => {
  const { roaming } = networkOf(request, request.params.groupId).documents;
  if (!roaming) throw new Refusal(4000, 'Nothing is set yet');
  // Changes just this flag: the stored list and the power of the radios stay. Any value but `true`
  // switches off.
  roaming.isOpen = request.body.isOpen === true;
  return {};
});

route('GET', `${OPTIMISATION}/state`, (request) => {
  // Before any settings were sent the list is empty, and so is the answer.
  const { list = [], sentAt = 0 } = networkOf(request, request.params.groupId).documents.roaming ?? {};
  return {
    data: (list as Doc[]).map(({ sn }, index) => {
      // No progress is stored, it follows from the position in the list: the third access point
      // waits until 2100 ms after `sentAt`. Whether it then succeeded depends on its being online
      // at the time of this request.
      if (request.world.clock.now() < sentAt + (index + 1) * MS_PER_ACCESS_POINT) return { sn, state: 'WAIT' };
      const device = request.world.devices.find(({ serialNumber }) => serialNumber === sn);
      const isOnline = device && onlineStatusOf(request.world, device) === 'ON';
      return isOnline ? { sn, state: 'OK' } : { sn, state: 'FAILED', reason: 'It is offline' };
    }),
  };
});
