import {
  devicesOf,
  lanOfNetwork,
  mayWrite,
  NO_NETWORK,
  networkOf,
  networksOf,
  onlineStatus,
  paged,
  typeCounts,
} from '../cloudWorld';
import { setWireless } from '../device/config';
import { trafficNow } from '../device/state';
import { isThere } from '../hours';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc, Network, World } from '../world';

const GUEST_WLAN_ID = 8;

const byAge = (a: Network, b: Network) => b.createTime - a.createTime;

/** Networks that were created on the cloud's own pages have no `lnid`. */
const lnidOf = ({ lnid, documents }: Network) => (documents.isNameless ? undefined : lnid);

export const trafficOf = (world: World, network: Network) => {
  const lan = lanOfNetwork(world, network.lnid);
  return lan ? trafficNow(world, lan) : { up: 0, down: 0 };
};

const clientsIn = (world: World) => {
  const networks = new Map(world.devices.map(({ serialNumber, networkId }) => [serialNumber, networkId]));
  const counts = new Map<string, number>();
  for (const client of world.clients) {
    const lnid = networks.get(client.parentSn);
    if (lnid && isThere(world, client)) counts.set(lnid, (counts.get(lnid) ?? 0) + 1);
  }
  return counts;
};

route('POST', '/networks/list/key/:key', (ask) => {
  const { world, body } = ask;
  const all = networksOf(ask).sort(byAge);
  const counts = typeCounts(world);
  const clients = clientsIn(world);
  return {
    totalCount: all.length,
    groupList: paged(all, body, 200).map((network) => {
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

/** Returns the name, with the next free number if it is taken in this tenant. */
const freeName = (ask: CloudAsk, wanted: string, own?: Network) => {
  const taken = new Set(networksOf(ask).flatMap((network) => (network === own ? [] : [network.name])));
  let name = wanted;
  for (let i = 1; taken.has(name); i++) name = `${wanted}_${i}`;
  return name;
};

const register = (ask: CloudAsk, { lnid, name, ...more }: { lnid: string; name: string } & Partial<Network>) => {
  const { world } = ask;
  if (!lnid || lnid === '0' || !name) throw new Refusal(3, 'lnid or name is missing');
  const known = world.networks.find((network) => network.lnid === lnid);
  // The answer to an earlier push may have been lost.
  if (known && known.tenantId === ask.tenantId) return { groupId: known.groupId, resetNetworkName: '' };
  if (known) throw new Refusal(2036, 'The devices belong to the network of another account');
  const given = freeName(ask, name);
  const network: Network = {
    groupId: world.nextId(),
    lnid,
    lgid: '0',
    name: given,
    tenantId: ask.tenantId,
    createTime: world.clock.now(),
    timezone: 'GMT+08:00',
    businessType: '',
    // The user has not chosen a scene yet.
    sceneType: '',
    keyValues: {},
    shares: [],
    demo: false,
    documents: {},
    ...more,
  };
  world.networks.push(network);
  return { groupId: network.groupId, resetNetworkName: given === name ? '' : given };
};

route('POST', '/networks/push', (ask) => {
  const { lnid, lgid, name, timezone, businessType } = ask.body;
  return register(ask, {
    lnid,
    name,
    lgid: lgid ?? '0',
    timezone: timezone ?? 'GMT+08:00',
    businessType: businessType ?? '',
  });
});
route('POST', '/service/api/ovra/app/network/sync', (ask) =>
  register(ask, { lnid: ask.body.lnid, name: ask.body.networkName }),
);

const remove = (ask: CloudAsk, network: Network | undefined) => {
  if (!network) throw new Refusal(NO_NETWORK, 'The network does not exist');
  mayWrite(ask, networkOf(ask, network.groupId));
  ask.world.networks.splice(ask.world.networks.indexOf(network), 1);
  return {};
};
route('DELETE', '/service/api/ovra/app/network/:lnid', (ask) => {
  const { lnid } = ask.params;
  const answer = remove(
    ask,
    ask.world.networks.find((one) => one.lnid === lnid),
  );
  // Devices that are online leave the network.
  for (const one of ask.query.clear_config === 'true' ? ask.world.devices : []) {
    if (one.networkId === lnid && onlineStatus(ask.world, one) === 'ON')
      Object.assign(one, { networkId: '0', networkName: 'default' });
  }
  return answer;
});
route('DELETE', '/service/api/group/:groupId', (ask) =>
  remove(
    ask,
    ask.world.networks.find(({ groupId }) => `${groupId}` === ask.params.groupId),
  ),
);

route('POST', '/networks/name', (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.body.groupId));
  const name = `${ask.body.name ?? ''}`.trim();
  if (!name) throw new Refusal(3, 'The name is missing');
  if (freeName(ask, name, network) !== name) throw new Refusal(2012, 'Another network has this name');
  network.name = name;
  for (const device of devicesOf(ask.world, network)) device.networkName = name;
  const group = lanOfNetwork(ask.world, network.lnid)?.documents.network_group;
  if (group) group.networkName = name;
  return {};
});

route('GET', '/service/api/ovra/app/network/kv', (ask) => {
  const { groupId, keyValues } = networkOf(ask, ask.query.group_id);
  const wanted = ask.query.key;
  return {
    list: Object.entries(keyValues)
      .filter(([key]) => !wanted || key === wanted)
      .map(([key, value]) => ({ networkId: groupId, groupId, key, value })),
  };
});
route('POST', '/service/api/ovra/app/network/kv', (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.body.groupId));
  for (const { key, value } of (ask.body.list ?? []) as Doc[]) network.keyValues[key] = `${value}`;
  return {};
});

// Scenes and scores of networks.
const scenes = (ask: CloudAsk) => ({
  list: paged(networksOf(ask).sort(byAge), ask.query, 300).map(({ groupId, sceneType }) => ({
    buildingId: groupId,
    sceneType,
  })),
});
route('GET', '/service/api/smartscene/networks', scenes);
route('POST', '/service/api/smartscene/networks', scenes);

const offlineIn = (world: World, network: Network, counts = typeCounts(world)) => {
  const rows = counts.get(network.lnid) ?? [];
  return rows.reduce((sum, row) => sum + row.totalCount - row.onlineCount, 0);
};

route('POST', '/ovraapp/networks/quality', (ask) => {
  const counts = typeCounts(ask.world);
  return {
    groupList: paged(networksOf(ask).sort(byAge), ask.query, 30).map((network) => ({
      lnid: lnidOf(network),
      groupId: network.groupId,
      issueNum: offlineIn(ask.world, network, counts),
      riskNum: network.groupId % 3,
    })),
  };
});

route('GET', '/networks/:groupId/score', (ask) => {
  const network = networkOf(ask, ask.params.groupId);
  const totalScore = Math.max(40, 96 - 7 * offlineIn(ask.world, network));
  return { totalScore, totalLevel: totalScore >= 90 ? 'A' : totalScore >= 75 ? 'B' : 'C' };
});

// The network's Wi-Fis, from the main device's document. Its `guest` is `isGuest` in the cloud.

/** The cloud's id of an SSID is its `wlanId` plus this. */
export const SSID_ID_OFFSET = 7000;

export const wifiRows = (world: World, { lnid }: Network): Doc[] => {
  const ssidList: Doc[] = lanOfNetwork(world, lnid)?.documents.wireless?.ssidList ?? [];
  return ssidList.map(({ guest = 'false', ...ssid }) => {
    const wlanId = Number(ssid.wlanId);
    return { ...structuredClone(ssid), ssid_id: SSID_ID_OFFSET + wlanId, id: wlanId, wlanId, isGuest: guest };
  });
};

/** Replaces all Wi-Fis of a network. */
export const writeWifi = (ask: CloudAsk, network: Network, given: Doc[]) => {
  mayWrite(ask, network);
  const lan = lanOfNetwork(ask.world, network.lnid);
  if (!lan) throw new Refusal(4005, 'The network has no main device');
  if (!given.length) throw new Refusal(3, 'A network needs at least one Wi-Fi');
  const taken = new Set(given.map(({ wlanId }) => Number(wlanId)));
  const next = () => {
    let free = 1;
    while (taken.has(free) || free === GUEST_WLAN_ID) free++;
    taken.add(free);
    return free;
  };
  const ssidList = given.map(({ id: _id, ssid_id: _, wlanId, isGuest = 'false', ...ssid }) => ({
    mode: 'ap',
    relatedRadio: '1,2',
    enable: 'true',
    ...ssid,
    guest: isGuest,
    wlanId: `${Number(wlanId) || next()}`,
  }));
  setWireless(ask.world, lan, { ...lan.documents.wireless, ssidList });
  return {};
};

const wifi = '/networks/:groupId/wifi';
route('GET', wifi, (ask) => ({ list: wifiRows(ask.world, networkOf(ask, ask.params.groupId)) }));
route('POST', wifi, (ask) => writeWifi(ask, networkOf(ask, ask.params.groupId), ask.body.list ?? []));
