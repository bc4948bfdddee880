/*
 * Answers questions about clients, their names and the settings that a network's devices share.
 * Most client lists choose the online clients first, by network or by device, and pass them
 * through one row function from `prepareRows`, to which single routes add their own fields.
 * Aliases belong to the whole world and are keyed by dotted MAC address. Shared settings are
 * stored with the LAN, or with the network if it has none, and the routes change the stored
 * objects in place.
 */
import { isUp, lanOf } from '../air';
import { deviceOf, devicesOf, dottedMacOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { prepareCutOffTest } from '../guarding';
import { isThere } from '../hours';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Client, Device, Doc, Network, World } from '../world';

/**
 * Brings both sides into dotted form, so that different spellings of one address match.
 */
const isSameMac = (a: unknown, b: unknown) => dottedMacOf(`${a}`) === dottedMacOf(`${b}`);

/** The names that users have given to clients, for the whole cloud. */
const aliasesIn = (world: World): Record<string, string> => {
  // Created at the first use and returned itself, so writing into the result stores the alias.
  world.documents.aliases ??= {};
  return world.documents.aliases;
};

/** Returns the name that a user has given to a client, or an empty text. */
export const aliasOf = (world: World, { mac }: Client): string => aliasesIn(world)[dottedMacOf(mac)] ?? '';

/**
 * Returns a function that makes a client's row in the cloud's lists. Devices, and the rules that keep clients off the
 * Internet, are looked up only once for all rows.
 */
const prepareRows = (world: World) => {
  // The map holds the devices present at this moment. Make a new row function for each request, or
  // later devices are missing from the rows.
  const devices = new Map(world.devices.map((device) => [device.serialNumber, device]));
  const cutOffTests = new Map<string, ReturnType<typeof prepareCutOffTest>>();
  return (client: Client): Doc => {
    const mac = dottedMacOf(client.mac);
    const parent = devices.get(client.parentSn);
    // Relies on the order of the radios: 5 GHz is at index 1, anything else is taken from index 0.
    const radio = parent?.radios[client.band === '5G' ? 1 : 0];
    const time = world.clock.now() - client.since;
    // The test is made when the first client of a LAN comes up and reused for the others, since
    // clients may be in different LANs.
    const isCutOff = cutOffTests.get(client.lanId) ?? prepareCutOffTest(world, client.lanId);
    cutOffTests.set(client.lanId, isCutOff);
    // A client that is cut off shows no current traffic, but keeps its byte totals.
    const { upRate, downRate } = isCutOff(client) ? { upRate: 0, downRate: 0 } : client;
    // The rates are divided by 1000. `activeTime` is a duration in milliseconds, `onlineTime` the
    // moment it began. A client without a name appears as '-' in one field and as 'unknown' in the
    // other.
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
      alias: aliasesIn(world)[mac] ?? '',
      clientType: client.ssid ? 'wireless' : 'wire',
      manufacture: client.vendor,
      staType: client.kind,
      onlineStatus: 'ON',
      updateTime: world.clock.now(),
    };
  };
};

/** Returns the online clients of a network's running devices. */
export const clientsOfNetwork = (world: World, network: Network) => {
  // Clients of a device that is not up are left out, even if they are there themselves.
  const existingDevices = devicesOf(world, network).filter((device) => isUp(world, device));
  const serialNumbers = new Set(existingDevices.map(({ serialNumber }) => serialNumber));
  return world.clients.filter((client) => serialNumbers.has(client.parentSn) && isThere(world, client));
};

/** The cloud lists the network's own access points among the clients. */
const accessPointRowOf = ({ mac, ip, parentSn, hostName }: Device): Doc => ({
  mac: dottedMacOf(mac),
  ip,
  sn: parentSn,
  userName: hostName,
  clientType: 'wire',
  manufacture: 'Tolvar',
  onlineStatus: 'ON',
});

/**
 * Only devices with radios that are online and hang on another device are listed, as the row names
 * the parent under `sn`.
 */
const accessPointRowsOf = (world: World, network: Network) =>
  devicesOf(world, network)
    .filter((device) => device.radios.length && device.parentSn && device.status === 'ON')
    .map(accessPointRowOf);

route('GET', '/logbiz/api/network/current/user/detail/all', (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.group_id);
  // Access points come first and count towards the total, so it can exceed the number of real
  // clients.
  const list = [...accessPointRowsOf(world, network), ...clientsOfNetwork(world, network).map(prepareRows(world))];
  return { list, totalCount: list.length };
});

/** Returns the online clients at one device. */
const clientsOfDevice = (request: SimulatedCloudRequest, sn: unknown) => {
  // The lookup goes through the request first, and the clients are then matched by the serial
  // number of the device found.
  const { serialNumber } = deviceOf(request, sn);
  return request.world.clients.filter((client) => client.parentSn === serialNumber && isThere(request.world, client));
};
route('GET', '/logbiz/api/sta/device/currentuser', (request) => {
  const rowOf = prepareRows(request.world);
  // In Kbps: `avgDownRate` is the traffic, the other two are the link rate.
  const list = clientsOfDevice(request, request.query.sn).map((client) => {
    // The link rate falls by 4000 for each dB below -55. At 5 GHz, -60 gives 866700 - 5 * 4000 =
    // 846700, and -55 or better gives the full rate. Clients that are not on 5 GHz start from
    // 144400.
    const linkRate = (client.band === '5G' ? 866700 : 144400) - Math.max(-55 - client.rssi, 0) * 4000;
    const avgDownRate = Math.round(client.downRate / 1000);
    // The link rate must come after the row's fields, because it replaces the traffic rates that
    // the row has under the same names.
    return { ...rowOf(client), avgDownRate, downlinkRate: linkRate, uplinkRate: linkRate };
  });
  return { list, totalCount: list.length };
});
route('GET', '/logbiz/api/sta/device/currentuser/ratecount', (request) => {
  const allClients = clientsOfDevice(request, request.query.sn);
  // In KB/s.
  const limit = Number(request.query.low_rate_limit ?? 80) * 8000;
  // The limit of 80 becomes 640000 bits per second. A client exactly at the limit counts as high,
  // so low and high add up to the total.
  const low = allClients.filter(({ downRate }) => downRate < limit).length;
  return { data: { total: allClients.length, lowRateCount: low, highRateCount: allClients.length - low } };
});
route('GET', '/logbiz/api/sta/device/user/count', (request) => ({
  dataList: `${request.query.sn_list ?? ''}`
    .split(',')
    .filter(Boolean)
    .map((sn) => ({ sn, total: clientsOfDevice(request, sn).length })),
}));

/** The clients of each Wi-Fi. */
route('GET', '/logbiz/api/network/wireless/users', (request) => {
  const rowOf = prepareRows(request.world);
  // Grouped by name in the order in which the names first occur. A Wi-Fi without online clients
  // has no entry.
  const ssids = new Map<string, Doc[]>();
  for (const client of clientsOfNetwork(request.world, networkOf(request, request.query.group_id))) {
    // Wired clients have no Wi-Fi name and are skipped.
    if (client.ssid) ssids.set(client.ssid, [...(ssids.get(client.ssid) ?? []), rowOf(client)]);
  }
  return { wirelessUserList: [...ssids].map(([ssid, list]) => ({ ssid, list })) };
});

const CLIENT_REPORT_MS = 1500;

// Only notes the time. The GET below derives from it whether the new report has arrived.
route('GET', '/service/api/wim/trigger_network_user', (request) => {
  networkOf(request, request.query.groupId).documents.usersAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/wim/network_user', (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.groupId);
  // Up to 1500 ms after the trigger, `updateTime` lies five minutes before it, afterwards 1500 ms
  // behind it. A caller can therefore tell a fresh report by `updateTime` being later than
  // `triggerTime`. Only this time differs: the rows show the present clients in both cases.
  const triggerTime: number = network.documents.usersAsked ?? 0;
  // Until the new report arrives, the cloud shows the last one, which is some minutes old.
  const updateTime = triggerTime + (world.clock.now() < triggerTime + CLIENT_REPORT_MS ? -300000 : CLIENT_REPORT_MS);
  const rowOf = prepareRows(world);
  const list = clientsOfNetwork(world, network).map((client) => {
    const row = rowOf(client);
    // This list gives the duration in seconds, unlike the other ones: 90000 ms become 90. The
    // common `updateTime` replaces the one of the row.
    return { ...row, activeTime: Math.round(row.activeTime / 1000), updateTime };
  });
  const accessPointRows = accessPointRowsOf(world, network).map((row) => ({ ...row, updateTime }));
  return { list: [...list, ...accessPointRows], triggerTime, updateTime };
});

route('POST', '/service/api/terminal/alias', ({ world, body }) => {
  // A missing alias is stored as an empty text, which reads the same as no alias at all.
  aliasesIn(world)[dottedMacOf(`${body.mac}`)] = `${body.alias ?? ''}`;
  return {};
});
route('GET', '/logbiz/api/terminal/alias/oui', ({ world, query }) => ({
  list: `${query.mac_list ?? ''}`
    .split(',')
    .filter(Boolean)
    .map((mac) => {
      // Searches the clients of the whole world, not of one network. An unknown address still gets
      // a row, with an empty vendor.
      const client = world.clients.find((otherClient) => isSameMac(otherClient.mac, mac));
      const vendor = client?.vendor ?? '';
      return {
        mac,
        organization: vendor,
        organizationCn: vendor,
        manufactureCn: vendor,
        alias: aliasesIn(world)[dottedMacOf(mac)] ?? '',
      };
    }),
}));

// Documents that the network's devices share.
/**
 * Returns a document that the network's devices share, such as "led". Creates it from `defaultDocument` at the first
 * request.
 */
const sharedDocumentOf = (request: SimulatedCloudRequest, module: string, defaultDocument: Doc): Doc => {
  // The LAN's documents come first, so that the cloud and whatever else reads the LAN see one
  // setting.
  const lan = lanOfNetwork(request.world, networkOf(request, request.params.groupId).lnid);
  const documents = lan?.documents ?? networkOf(request, request.params.groupId).documents;
  // The default is used only while nothing is stored. The result is the stored object itself, and
  // the PUT routes depend on this to save their changes.
  documents[module] ??= defaultDocument;
  return documents[module];
};
const GROUP = '/service/api/ovra/conf/group/:groupId';

route('GET', `${GROUP}/led`, (request) => ({ enable: sharedDocumentOf(request, 'led', { enable: true }).enable }));
route('PUT', `${GROUP}/led`, (request) => {
  // The empty default is enough here, because the only field is set at once.
  sharedDocumentOf(request, 'led', {}).enable = request.body.enable;
  return {};
});

const accessRulesOf = (request: SimulatedCloudRequest) =>
  sharedDocumentOf(request, 'accessCtrl', { version: '1.0.0', configId: 0, list: [] });
/** Answers with the access rules, all or only those for the MAC addresses in the request. */
const answerRules = (request: SimulatedCloudRequest) => {
  const macs = (request.body.macList ?? []) as string[];
  // Splits off the list so that the version and the configuration ID go out unfiltered. A missing
  // or empty `macList` selects all rules.
  const { list, ...more } = accessRulesOf(request);
  return {
    info: {
      ...more,
      list: list.filter(({ mac }: Doc) => !macs.length || macs.some((otherMac) => isSameMac(otherMac, mac))),
    },
  };
};
route('POST', `${GROUP}/accessCtrl`, answerRules);
route('POST', `${GROUP}/accessCtrl/overview`, answerRules);
route('PUT', `${GROUP}/accessCtrl`, (request) => {
  // Merges by field: a `list` in the request replaces the whole list of rules, while fields that
  // are not sent keep their values.
  Object.assign(accessRulesOf(request), request.body);
  return {};
});

route('PUT', `${GROUP}/password`, (request) => {
  const network = networkOf(request, request.params.groupId);
  const password = `${request.body.password ?? ''}`;
  // Checked before the loop, so a short or missing password changes no device.
  if (password.length < 5) throw new Refusal(3, 'The password is too short');
  // All devices of the network get the password, whether they are online or not.
  for (const device of devicesOf(request.world, network)) {
    device.password = password;
    // Sessions that began with the old password end here, so everyone has to sign in again.
    device.sessions.clear();
  }
  return {};
});

route('GET', '/service/api/ovra/conf/device/:sn/wan', (request) => {
  const device = deviceOf(request, request.params.sn);
  // A device without stored lines is shown with one DHCP line. The defaults stand before the
  // line's own fields, so a stored `tag` or `vlanid` wins over them.
  return {
    data: (device.documents.network?.wan ?? [{ proto: 'dhcp', ifname: 'wan' }]).map((line: Doc) => ({
      tag: '-1',
      vlanid: '',
      ...line,
    })),
    internet: lanOf(request.world, device).internet,
  };
});
