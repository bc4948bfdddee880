import { isUp, lanOf } from '../air';
import { deviceOf, devicesOf, dotted, lanOfNetwork, networkOf } from '../cloudWorld';
import { cutOffAt } from '../guarding';
import { isThere } from '../hours';
import { type CloudAsk, Refusal, route } from '../routes';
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
  const there = devicesOf(world, network).filter((device) => isUp(world, device));
  const own = new Set(there.map(({ serialNumber }) => serialNumber));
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

route('GET', '/logbiz/api/network/current/user/detail/all', (ask) => {
  const { world, query } = ask;
  const network = networkOf(ask, query.group_id);
  const list = [...ownRows(world, network), ...clientsOfNetwork(world, network).map(rowIn(world))];
  return { list, totalCount: list.length };
});

const ofDevice = (ask: CloudAsk, sn: unknown) => {
  const { serialNumber } = deviceOf(ask, sn);
  return ask.world.clients.filter((client) => client.parentSn === serialNumber && isThere(ask.world, client));
};
route('GET', '/logbiz/api/sta/device/currentuser', (ask) => {
  const rowOf = rowIn(ask.world);
  // In Kbps: `avgDownRate` is the traffic, the other two are the link rate.
  const list = ofDevice(ask, ask.query.sn).map((client) => {
    const agreed = (client.band === '5G' ? 866700 : 144400) - Math.max(-55 - client.rssi, 0) * 4000;
    const avgDownRate = Math.round(client.downRate / 1000);
    return { ...rowOf(client), avgDownRate, downlinkRate: agreed, uplinkRate: agreed };
  });
  return { list, totalCount: list.length };
});
route('GET', '/logbiz/api/sta/device/currentuser/ratecount', (ask) => {
  const all = ofDevice(ask, ask.query.sn);
  // In KB/s.
  const limit = Number(ask.query.low_rate_limit ?? 80) * 8000;
  const low = all.filter(({ downRate }) => downRate < limit).length;
  return { data: { total: all.length, lowRateCount: low, highRateCount: all.length - low } };
});
route('GET', '/logbiz/api/sta/device/user/count', (ask) => ({
  dataList: `${ask.query.sn_list ?? ''}`
    .split(',')
    .filter(Boolean)
    .map((sn) => ({ sn, total: ofDevice(ask, sn).length })),
}));

/** The clients of each Wi-Fi. */
route('GET', '/logbiz/api/network/wireless/users', (ask) => {
  const rowOf = rowIn(ask.world);
  const ssids = new Map<string, Doc[]>();
  for (const client of clientsOfNetwork(ask.world, networkOf(ask, ask.query.group_id))) {
    if (client.ssid) ssids.set(client.ssid, [...(ssids.get(client.ssid) ?? []), rowOf(client)]);
  }
  return { wirelessUserList: [...ssids].map(([ssid, list]) => ({ ssid, list })) };
});

const CLIENT_REPORT_MS = 1500;

route('GET', '/service/api/wim/trigger_network_user', (ask) => {
  networkOf(ask, ask.query.groupId).documents.usersAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/wim/network_user', (ask) => {
  const { world } = ask;
  const network = networkOf(ask, ask.query.groupId);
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
      const client = world.clients.find((one) => sameMac(one.mac, mac));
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
const shared = (ask: CloudAsk, module: string, fresh: Doc): Doc => {
  const lan = lanOfNetwork(ask.world, networkOf(ask, ask.params.groupId).lnid);
  const documents = lan?.documents ?? networkOf(ask, ask.params.groupId).documents;
  documents[module] ??= fresh;
  return documents[module];
};
const GROUP = '/service/api/ovra/conf/group/:groupId';

route('GET', `${GROUP}/led`, (ask) => ({ enable: shared(ask, 'led', { enable: true }).enable }));
route('PUT', `${GROUP}/led`, (ask) => {
  shared(ask, 'led', {}).enable = ask.body.enable;
  return {};
});

const rules = (ask: CloudAsk) => shared(ask, 'accessCtrl', { version: '1.0.0', configId: 0, list: [] });
const readRules = (ask: CloudAsk) => {
  const wanted = (ask.body.macList ?? []) as string[];
  const { list, ...more } = rules(ask);
  return {
    info: { ...more, list: list.filter(({ mac }: Doc) => !wanted.length || wanted.some((one) => sameMac(one, mac))) },
  };
};
route('POST', `${GROUP}/accessCtrl`, readRules);
route('POST', `${GROUP}/accessCtrl/overview`, readRules);
route('PUT', `${GROUP}/accessCtrl`, (ask) => {
  Object.assign(rules(ask), ask.body);
  return {};
});

route('PUT', `${GROUP}/password`, (ask) => {
  const network = networkOf(ask, ask.params.groupId);
  const password = `${ask.body.password ?? ''}`;
  if (password.length < 5) throw new Refusal(3, 'The password is too short');
  for (const device of devicesOf(ask.world, network)) {
    device.password = password;
    device.sessions.clear();
  }
  return {};
});

route('GET', '/service/api/ovra/conf/device/:sn/wan', (ask) => {
  const device = deviceOf(ask, ask.params.sn);
  return {
    data: (device.documents.network?.wan ?? [{ proto: 'dhcp', ifname: 'wan' }]).map((line: Doc) => ({
      tag: '-1',
      vlanid: '',
      ...line,
    })),
    internet: lanOf(ask.world, device).internet,
  };
});
