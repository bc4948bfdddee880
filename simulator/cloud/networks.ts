/*
 * Answers the cloud's requests about networks: their list, registration, names, removal, key-value
 * pairs, scores and Wi-Fis. The networks themselves are in `world.networks`, while traffic and
 * Wi-Fis come from the network's main device, which lanOfNetwork finds by `lnid`. So a change of
 * name or Wi-Fis has to be written to the devices, too. Routes that change an existing network
 * pass it through demandWriting before they touch anything.
 */
import {
  countDevicesByType,
  demandWriting,
  devicesOf,
  lanOfNetwork,
  NO_NETWORK,
  networkOf,
  networksOf,
  onlineStatusOf,
  pageOf,
} from '../cloudWorld';
import { freeNumberAt, setWireless } from '../device/config';
import { trafficAt } from '../device/state';
import { isThere } from '../hours';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc, Network, SsidEntry, World } from '../world';

/** Puts new networks first. */
const compareAge = (a: Network, b: Network) => b.createTime - a.createTime;

/** Networks that were created on the cloud's own pages have no `lnid`. */
const lnidOf = ({ lnid, documents }: Network) => (documents.isNameless ? undefined : lnid);

/**
 * A network without a main device has no traffic, which is not an error.
 */
export const trafficOf = (world: World, network: Network) => {
  const lan = lanOfNetwork(world, network.lnid);
  return lan ? trafficAt(world, lan) : { up: 0, down: 0 };
};

/**
 * A client knows only the serial number of its device, so the map leads from there to the network.
 * One pass over all clients serves the whole list. Networks without present clients are missing
 * from the result, so readers need a default of 0.
 */
const countClientsByNetwork = (world: World) => {
  const networkIds = new Map(world.devices.map(({ serialNumber, networkId }) => [serialNumber, networkId]));
  const counts = new Map<string, number>();
  for (const client of world.clients) {
    const lnid = networkIds.get(client.parentSn);
    if (lnid && isThere(world, client)) counts.set(lnid, (counts.get(lnid) ?? 0) + 1);
  }
  return counts;
};

route('POST', '/networks/list/key/:key', (request) => {
  const { world, body } = request;
  const allNetworks = networksOf(request).sort(compareAge);
  const counts = countDevicesByType(world);
  const clients = countClientsByNetwork(world);
  return {
    totalCount: allNetworks.length,
    groupList: pageOf(allNetworks, body, 200).map((network) => {
      // Traffic is worked out only where clients are present; an empty network shows 0 for both
      // directions.
      const { up, down } = clients.get(network.lnid) ? trafficOf(world, network) : { up: 0, down: 0 };
      return {
        groupId: network.groupId,
        lnid: lnidOf(network),
        lgid: network.lgid,
        name: network.name,
        timezone: network.timezone,
        businessType: network.businessType,
        createTime: network.createTime,
        staCount: clients.get(network.lnid) ?? 0,
        upRate: up,
        downRate: down,
        ...(body.devTypeDetail ? { devTypeDetail: counts.get(network.lnid) ?? [] } : {}),
      };
    }),
  };
});

/** Returns the wished name, with the next free number if another network of this tenant has it. */
const freeNameFor = (request: SimulatedCloudRequest, wishedName: string, ownNetwork?: Network) => {
  // On a rename, the network's own name must not count as taken, or keeping the name would be
  // refused.
  const takenNames = new Set(networksOf(request).flatMap((network) => (network === ownNetwork ? [] : [network.name])));
  let name = wishedName;
  // If “Hotel” and “Hotel_1” are taken, the result is “Hotel_2”. The number is added to the wished
  // name each time, so “Hotel_1_2” can't come about.
  for (let i = 1; takenNames.has(name); i++) name = `${wishedName}_${i}`;
  return name;
};

/**
 * Adds to the simulated cloud a network that was set up with a phone, and returns its id there. `lnid`: the id that the
 * phone gave it. If the account has it already, only returns the id; throws if another account has it.
 * `resetNetworkName`: the network's new name if the account had one of the wished name, else empty.
 */
const registerNetwork = (
  request: SimulatedCloudRequest,
  { lnid, name, ...fields }: { lnid: string; name: string } & Partial<Network>,
) => {
  const { world } = request;
  // '0' is the `networkId` of devices that have left their network (see the DELETE route), so no
  // network may register with it.
  if (!lnid || lnid === '0' || !name) throw new Refusal(3, 'lnid or name is missing');
  // Searches the networks of all accounts, because a network of another account has to lead to the
  // refusal below instead of a second entry.
  const knownNetwork = world.networks.find((network) => network.lnid === lnid);
  // The answer to an earlier push may have been lost.
  if (knownNetwork && knownNetwork.tenantId === request.tenantId)
    return { groupId: knownNetwork.groupId, resetNetworkName: '' };
  if (knownNetwork) throw new Refusal(2036, 'The devices belong to the network of another account');
  const unusedName = freeNameFor(request, name);
  // `fields` comes last and replaces the defaults. A key with the value undefined would replace
  // them as well, so callers must leave a key out or give it a value.
  const network: Network = {
    groupId: world.nextId(),
    lnid,
    lgid: '0',
    name: unusedName,
    tenantId: request.tenantId,
    createTime: world.clock.now(),
    timezone: 'GMT+08:00',
    businessType: '',
    // The user has not chosen a scene yet.
    sceneType: '',
    keyValues: {},
    shares: [],
    demo: false,
    documents: {},
    ...fields,
  };
  world.networks.push(network);
  return { groupId: network.groupId, resetNetworkName: unusedName === name ? '' : unusedName };
};

route('POST', '/networks/push', (request) => {
  const { lnid, lgid, name, timezone, businessType } = request.body;
  // The defaults are repeated here because an undefined field would overwrite those of
  // registerNetwork.
  return registerNetwork(request, {
    lnid,
    name,
    lgid: lgid ?? '0',
    timezone: timezone ?? 'GMT+08:00',
    businessType: businessType ?? '',
  });
});
route('POST', '/service/api/ovra/app/network/sync', (request) =>
  registerNetwork(request, { lnid: request.body.lnid, name: request.body.networkName }),
);

/**
 * The callers look through the networks of all accounts, so the right to this one is checked here,
 * before the splice. If a check throws, the list stays as it was.
 */
const removeNetwork = (request: SimulatedCloudRequest, network: Network | undefined) => {
  if (!network) throw new Refusal(NO_NETWORK, 'The network does not exist');
  demandWriting(request, networkOf(request, network.groupId));
  request.world.networks.splice(request.world.networks.indexOf(network), 1);
  return {};
};
route('DELETE', '/service/api/ovra/app/network/:lnid', (request) => {
  const { lnid } = request.params;
  // Runs before the loop, so a refusal leaves the devices in their network.
  const answer = removeNetwork(
    request,
    request.world.networks.find((network) => network.lnid === lnid),
  );
  // Devices that are online leave the network.
  for (const device of request.query.clear_config === 'true' ? request.world.devices : []) {
    // Offline devices can't hear of the removal and keep their old `networkId`.
    if (device.networkId === lnid && onlineStatusOf(request.world, device) === 'ON')
      Object.assign(device, { networkId: '0', networkName: 'default' });
  }
  return answer;
});
// Unlike the route above, this one finds the network by its number in the cloud and leaves the
// devices as they are.
route('DELETE', '/service/api/group/:groupId', (request) =>
  removeNetwork(
    request,
    request.world.networks.find(({ groupId }) => `${groupId}` === request.params.groupId),
  ),
);

route('POST', '/networks/name', (request) => {
  const network = demandWriting(request, networkOf(request, request.body.groupId));
  const name = `${request.body.name ?? ''}`.trim();
  if (!name) throw new Refusal(3, 'The name is missing');
  // Registration evades a taken name with a number, but a rename is refused, since here the user
  // has typed the name himself and can choose another.
  if (freeNameFor(request, name, network) !== name) throw new Refusal(2012, 'Another network has this name');
  network.name = name;
  // The name is kept in three places: the network, each of its devices, and the main device's
  // `network_group` document. They have to change together.
  for (const device of devicesOf(request.world, network)) device.networkName = name;
  const group = lanOfNetwork(request.world, network.lnid)?.documents.network_group;
  if (group) group.networkName = name;
  return {};
});

route('GET', '/service/api/ovra/app/network/kv', (request) => {
  const { groupId, keyValues } = networkOf(request, request.query.group_id);
  // Without a key in the request, all pairs are returned.
  const wantedKey = request.query.key;
  return {
    list: Object.entries(keyValues)
      .filter(([key]) => !wantedKey || key === wantedKey)
      .map(([key, value]) => ({ networkId: groupId, groupId, key, value })),
  };
});
route('POST', '/service/api/ovra/app/network/kv', (request) => {
  const network = demandWriting(request, networkOf(request, request.body.groupId));
  // Values are kept as text, so true becomes 'true'. Keys that the request doesn't name keep their
  // values.
  for (const { key, value } of (request.body.list ?? []) as Doc[]) network.keyValues[key] = `${value}`;
  return {};
});

// Scenes and scores of networks.
const answerScenes = (request: SimulatedCloudRequest) => ({
  list: pageOf(networksOf(request).sort(compareAge), request.query, 300).map(({ groupId, sceneType }) => ({
    buildingId: groupId,
    sceneType,
  })),
});
route('GET', '/service/api/smartscene/networks', answerScenes);
route('POST', '/service/api/smartscene/networks', answerScenes);

/**
 * Sums up the devices that are not online over all types: with 4 of 5 access points and 2 of 2
 * switches online, it returns 1. Callers with many networks pass `counts`, so that the devices are
 * not counted again for each of them.
 */
const countOfflineDevices = (world: World, network: Network, counts = countDevicesByType(world)) => {
  const rows = counts.get(network.lnid) ?? [];
  return rows.reduce((sum, row) => sum + row.totalCount - row.onlineCount, 0);
};

route('POST', '/ovraapp/networks/quality', (request) => {
  const counts = countDevicesByType(request.world);
  // `riskNum` depends on the id alone, so it is from 0 to 2 and stays the same from request to
  // request.
  return {
    groupList: pageOf(networksOf(request).sort(compareAge), request.query, 30).map((network) => ({
      lnid: lnidOf(network),
      groupId: network.groupId,
      issueNum: countOfflineDevices(request.world, network, counts),
      riskNum: network.groupId % 3,
    })),
  };
});

/**
 * What each offline device takes from a network's score.
 */
export const POINTS_FOR_OFFLINE_DEVICE = 7;

/**
 * Starts at 96, so two offline devices give 82. From the eighth on, the score stays at 40.
 */
export const scoreOf = (world: World, network: Network): number =>
  Math.max(40, 96 - POINTS_FOR_OFFLINE_DEVICE * countOfflineDevices(world, network));

route('GET', '/networks/:groupId/score', (request) => {
  const totalScore = scoreOf(request.world, networkOf(request, request.params.groupId));
  // With none offline the level is A (96), with one to three B (89 to 75), and from four on C (68
  // or less).
  return { totalScore, totalLevel: totalScore >= 90 ? 'A' : totalScore >= 75 ? 'B' : 'C' };
});

// The network's Wi-Fis, from the main device's document. Its `guest` is `isGuest` in the cloud.

/** The cloud's id of an SSID is its `wlanId` plus this. */
export const SSID_ID_OFFSET = 7000;

/** Returns the network's Wi-Fis as the cloud shows them, with ids of its own. */
export const wifiRowsOf = (world: World, { lnid }: Network): SsidEntry[] => {
  // Without a main device or its `wireless` document, the network has no Wi-Fis.
  const ssidList: SsidEntry[] = lanOfNetwork(world, lnid)?.documents.wireless?.ssidList ?? [];
  return ssidList.map(({ guest = 'false', ...ssid }): SsidEntry => {
    const wlanId = Number(ssid.wlanId);
    // The device keeps `wlanId` as text, the cloud as a number: '3' becomes the `id` 3 and the
    // `ssid_id` 7003. The clone keeps changes to a row away from the device's document.
    return { ...structuredClone(ssid), ssid_id: SSID_ID_OFFSET + wlanId, id: wlanId, wlanId, isGuest: guest };
  });
};

/** Replaces all Wi-Fis of a network, on its devices, too. New ones get a free number. */
export const replaceWifis = (request: SimulatedCloudRequest, network: Network, newSsids: SsidEntry[]) => {
  demandWriting(request, network);
  const lan = lanOfNetwork(request.world, network.lnid);
  if (!lan) throw new Refusal(4005, 'The network has no main device');
  if (!newSsids.length) throw new Refusal(3, 'A network needs at least one Wi-Fi');
  // New Wi-Fis have no usable number yet and add only NaN or 0 here.
  const takenWlanIds = newSsids.map(({ wlanId }) => Number(wlanId));
  const takeFreeWlanId = () => {
    const wlanId = freeNumberAt(request.world, lan, takenWlanIds);
    // Without this, two new Wi-Fis in one request could get the same number.
    takenWlanIds.push(wlanId);
    return wlanId;
  };
  // The way back from wifiRowsOf: the cloud's ids are dropped, `isGuest` becomes `guest`, and
  // `wlanId` is text again. Values from the request replace the three defaults. A `wlanId` that is
  // missing, 0 or not a number gets a free one.
  const ssidList = newSsids.map(
    ({ id: _id, ssid_id: _, wlanId, isGuest = 'false', ...ssid }): SsidEntry => ({
      mode: 'ap',
      relatedRadio: '1,2',
      enable: 'true',
      ...ssid,
      guest: isGuest,
      wlanId: `${Number(wlanId) || takeFreeWlanId()}`,
    }),
  );
  // The spread keeps the other wireless settings; only the list is replaced.
  setWireless(request.world, lan, { ...lan.documents.wireless, ssidList });
  return {};
};

const WIFI = '/networks/:groupId/wifi';
route('GET', WIFI, (request) => ({ list: wifiRowsOf(request.world, networkOf(request, request.params.groupId)) }));
// A missing list is treated as an empty one, which replaceWifis refuses, so a request can't delete
// all Wi-Fis by accident.
route('POST', WIFI, (request) =>
  replaceWifis(request, networkOf(request, request.params.groupId), request.body.list ?? []),
);
