import { isUp, lanOf } from '../air';
import { deviceOf, devicesOf, dotted, lanOfNetwork, networkOf } from '../cloudWorld';
import { cutOffAt } from '../guarding';
import { isThere } from '../hours';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Client, Device, Doc, Network, World } from '../world';

const sameMac = (a: unknown, b: unknown) => dotted(`${a}`) === dotted(`${b}`);

/** The names that users have given to clients, for the whole cloud. */
const aliases = (world: World): Record<string, string> => {
  world.documents.aliases ??= {};
  return world.documents.aliases;
};

export const aliasOf = (world: World, { mac }: Client): string => aliases(world)[dotted(mac)] ?? '';

/** Returns a function that makes a client's row. */
const rowIn = (world: World) => {
  const devices = new Map(world.devices.map((device) => [device.serialNumber, device]));
  const places = new Map<string, ReturnType<typeof cutOffAt>>();
  return (client: Client): Doc => {
    const mac = dotted(client.mac);
    const parent = devices.get(client.parentSn);
    const radio = parent?.radios[client.band === '5G' ? 1 : 0];
    const time = world.clock.now() - client.since;
    const isCutOff = places.get(client.lanId) ?? cutOffAt(world, client.lanId);
    places.set(client.lanId, isCutOff);
    const { upRate, downRate } = isCutOff(client) ? { upRate: 0, downRate: 0 } : client;
    return {
      mac,
      ip: client.ip,
      userIp: client.ip,
      sn: client.parentSn,
      deviceName: parent?.hostName ?? '',
      ssid: client.ssid,
      band: client.band,
      channel: radio ? `${radio.channel}` : '',
      rssi: client.ssid ? `${client.rssi}` : '',
      activeTime: time,
      onlineTime: client.since,
      uplinkRate: Math.round(upRate / 1000),
      downlinkRate: Math.round(downRate / 1000),
      wifiUp: client.upBytes,
      wifiDown: client.downBytes,
      flowUp: client.upBytes,
      flowDown: client.downBytes,
      userName: client.name || '-',
      name: client.name || 'unknown',
      alias: aliases(world)[mac] ?? '',
      clientType: client.ssid ? 'wireless' : 'wire',
      manufacture: client.vendor,
      staType: client.kind,
      onlineStatus: 'ON',
      updateTime: world.clock.now(),
    };
  };
};

export const clientsOfNetwork = (world: World, network: Network) => {
  const existingDevices = devicesOf(world, network).filter((device) => isUp(world, device));
  const own = new Set(existingDevices.map(({ serialNumber }) => serialNumber));
  return world.clients.filter((client) => own.has(client.parentSn) && isThere(world, client));
};

/** The cloud lists the network's own access points among the clients. */
const ownRow = ({ mac, ip, parentSn, hostName }: Device): Doc => ({
  mac: dotted(mac),
  ip,
  sn: parentSn,
  userName: hostName,
  clientType: 'wire',
  manufacture: 'Tolvar',
  onlineStatus: 'ON',
});

const ownRows = (world: World, network: Network) =>
  devicesOf(world, network)
    .filter((device) => device.radios.length && device.parentSn && device.status === 'ON')
    .map(ownRow);

route('GET', '/logbiz/api/network/current/user/detail/all', (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.group_id);
  const list = [...ownRows(world, network), ...clientsOfNetwork(world, network).map(rowIn(world))];
  return { list, totalCount: list.length };
});

const ofDevice = (request: SimulatedCloudRequest, sn: unknown) => {
  const { serialNumber } = deviceOf(request, sn);
  return request.world.clients.filter((client) => client.parentSn === serialNumber && isThere(request.world, client));
};
route('GET', '/logbiz/api/sta/device/currentuser', (request) => {
  const rowOf = rowIn(request.world);
  // In Kbps: `avgDownRate` is the traffic, the other two are the link rate.
  const list = ofDevice(request, request.query.sn).map((client) => {
    const agreed = (client.band === '5G' ? 866700 : 144400) - Math.max(-55 - client.rssi, 0) * 4000;
    const avgDownRate = Math.round(client.downRate / 1000);
    return { ...rowOf(client), avgDownRate, downlinkRate: agreed, uplinkRate: agreed };
  });
  return { list, totalCount: list.length };
});
route('GET', '/logbiz/api/sta/device/currentuser/ratecount', (request) => {
  const allClients = ofDevice(request, request.query.sn);
  // In KB/s.
  const limit = Number(request.query.low_rate_limit ?? 80) * 8000;
  const low = allClients.filter(({ downRate }) => downRate < limit).length;
  return { data: { total: allClients.length, lowRateCount: low, highRateCount: allClients.length - low } };
});
route('GET', '/logbiz/api/sta/device/user/count', (request) => ({
  dataList: `${request.query.sn_list ?? ''}`
    .split(',')
    .filter(Boolean)
    .map((sn) => ({ sn, total: ofDevice(request, sn).length })),
}));

/** The clients of each Wi-Fi. */
route('GET', '/logbiz/api/network/wireless/users', (request) => {
  const rowOf = rowIn(request.world);
  const ssids = new Map<string, Doc[]>();
  for (const client of clientsOfNetwork(request.world, networkOf(request, request.query.group_id))) {
    if (client.ssid) ssids.set(client.ssid, [...(ssids.get(client.ssid) ?? []), rowOf(client)]);
  }
  return { wirelessUserList: [...ssids].map(([ssid, list]) => ({ ssid, list })) };
});

const CLIENT_REPORT_MS = 1500;

route('GET', '/service/api/wim/trigger_network_user', (request) => {
  networkOf(request, request.query.groupId).documents.usersAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/wim/network_user', (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.groupId);
  const triggerTime: number = network.documents.usersAsked ?? 0;
  // Until the new report arrives, the cloud shows the last one, which is some minutes old.
  const updateTime = triggerTime + (world.clock.now() < triggerTime + CLIENT_REPORT_MS ? -300000 : CLIENT_REPORT_MS);
  const rowOf = rowIn(world);
  const list = clientsOfNetwork(world, network).map((client) => {
    const row = rowOf(client);
    return { ...row, activeTime: Math.round(row.activeTime / 1000), updateTime };
  });
  const own = ownRows(world, network).map((row) => ({ ...row, updateTime }));
  return { list: [...list, ...own], triggerTime, updateTime };
});

route('POST', '/service/api/terminal/alias', ({ world, body }) => {
  aliases(world)[dotted(`${body.mac}`)] = `${body.alias ?? ''}`;
  return {};
});
route('GET', '/logbiz/api/terminal/alias/oui', ({ world, query }) => ({
  list: `${query.mac_list ?? ''}`
    .split(',')
    .filter(Boolean)
    .map((mac) => {
      const client = world.clients.find((otherClient) => sameMac(otherClient.mac, mac));
      const vendor = client?.vendor ?? '';
      return {
        mac,
        organization: vendor,
        organizationCn: vendor,
        manufactureCn: vendor,
        alias: aliases(world)[dotted(mac)] ?? '',
      };
    }),
}));

// Documents that the network's devices share.
const shared = (request: SimulatedCloudRequest, module: string, fresh: Doc): Doc => {
  const lan = lanOfNetwork(request.world, networkOf(request, request.params.groupId).lnid);
  const documents = lan?.documents ?? networkOf(request, request.params.groupId).documents;
  documents[module] ??= fresh;
  return documents[module];
};
const GROUP = '/service/api/ovra/conf/group/:groupId';

route('GET', `${GROUP}/led`, (request) => ({ enable: shared(request, 'led', { enable: true }).enable }));
route('PUT', `${GROUP}/led`, (request) => {
  shared(request, 'led', {}).enable = request.body.enable;
  return {};
});

const rules = (request: SimulatedCloudRequest) =>
  shared(request, 'accessCtrl', { version: '1.0.0', configId: 0, list: [] });
const readRules = (request: SimulatedCloudRequest) => {
  const wanted = (request.body.macList ?? []) as string[];
  const { list, ...more } = rules(request);
  return {
    info: { ...more, list: list.filter(({ mac }: Doc) => !wanted.length || wanted.some((one) => sameMac(one, mac))) },
  };
};
route('POST', `${GROUP}/accessCtrl`, readRules);
route('POST', `${GROUP}/accessCtrl/overview`, readRules);
route('PUT', `${GROUP}/accessCtrl`, (request) => {
  Object.assign(rules(request), request.body);
  return {};
});

route('PUT', `${GROUP}/password`, (request) => {
  const network = networkOf(request, request.params.groupId);
  const password = `${request.body.password ?? ''}`;
  if (password.length < 5) throw new Refusal(3, 'The password is too short');
  for (const device of devicesOf(request.world, network)) {
    device.password = password;
    device.sessions.clear();
  }
  return {};
});

route('GET', '/service/api/ovra/conf/device/:sn/wan', (request) => {
  const device = deviceOf(request, request.params.sn);
  return {
    data: (device.documents.network?.wan ?? [{ proto: 'dhcp', ifname: 'wan' }]).map((line: Doc) => ({
      tag: '-1',
      vlanid: '',
      ...line,
    })),
    internet: lanOf(request.world, device).internet,
  };
});
