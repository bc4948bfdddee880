import { deviceOf, devicesOf, lanOfNetwork, mayWrite, networkOf, onlineDevice } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Client, Device, Doc, Network, World } from '../world';
import { aliasOf } from './clients';

// Address ranges, and clients that are bound to an address. The ranges are stored with the network, the bindings with its
// gateway.

const isGateway = ({ productType }: Device) => /^(VUX|VU|ZOQ|KIV)$/.test(productType);
const gatewayOf = (world: World, network: Network) => devicesOf(world, network).find(isGateway);
const rangesOf = (network: Network): Doc[] => {
  network.documents.ipRanges ??= [];
  return network.documents.ipRanges;
};
const boundBy = (device: Device | undefined): Record<string, Doc> => {
  if (!device) return {};
  device.documents.ipBindings ??= {};
  return device.documents.ipBindings;
};
const namesOf = (network: Network): Doc => {
  network.documents.ipNames ??= {};
  return network.documents.ipNames;
};
const networkOfDevice = (request: SimulatedCloudRequest, { networkId }: Device) => {
  const network = request.world.networks.find(({ lnid }) => lnid === networkId);
  if (!network) throw new Refusal(4, 'The device has no network');
  return mayWrite(request, network);
};

const number = (ip: string) => Number(ip.split('.')[3]);
const isWithin = (ip: string, { startIp, endIp }: Doc) =>
  ip.replace(/\d+$/, '') === startIp.replace(/\d+$/, '') &&
  number(ip) >= number(startIp) &&
  number(ip) <= number(endIp);

const clientsAt = (world: World, network: Network, range: Doc) => {
  const lanId = lanOfNetwork(world, network.lnid)?.id;
  return world.clients.filter((client) => client.lanId === lanId && isWithin(client.ip, range));
};

const infoOf = (world: World, client: Client): Doc => {
  const isWired = !client.ssid;
  return {
    mac: client.mac,
    alias: aliasOf(world, client) || client.name,
    type: isWired ? 'WIRED_STA' : 'WIRELESS_STA',
    linkedSsidInfo: isWired ? [] : [{ ssid: client.ssid }],
    linkedSwInfo: isWired ? [{ sn: client.parentSn, port: client.parentPort }] : [],
    clientType: client.kind.toUpperCase(),
  };
};

const recordsOf = (world: World, network: Network, range: Doc): Doc[] => {
  const bindings = boundBy(gatewayOf(world, network));
  const byIp = new Map<string, Client[]>();
  // An address with a remark is listed even if no client has it.
  for (const ip of Object.keys(namesOf(network))) if (isWithin(ip, range)) byIp.set(ip, []);
  for (const client of clientsAt(world, network, range)) {
    byIp.set(client.ip, [...(byIp.get(client.ip) ?? []), client]);
  }
  return [...byIp].map(([ip, clients]) => {
    const bound = bindings[ip];
    return {
      ip,
      type: range.type === 'STATIC' ? 'SOLID' : 'DHCP',
      mac: clients.map(({ mac }) => mac).join(','),
      arpBindMac: bound?.mac ?? '',
      arpBinded: !!bound,
      binded: !!bound && !bound.only_bind_arp,
      conflicted: clients.length > 1,
      onlineStatus: clients.some(({ online }) => online) ? 'ON' : 'OFF',
      remark: namesOf(network)[ip] ?? '',
      poolName: '',
      clientInfoList: clients.map((client) => infoOf(world, client)),
    };
  });
};

route('GET', '/service/api/ipmanager/ip_segs/group/:groupId', (request) => {
  const network = networkOf(request, request.params.groupId);
  const data = rangesOf(network).map((range) => {
    const records = recordsOf(request.world, network, range);
    return { ...range, ipUsedCount: records.length, existConflict: records.some(({ conflicted }) => conflicted) };
  });
  return { data };
});

route('POST', '/service/api/ipmanager/ip_seg/device/:sn', (request) => {
  const device = deviceOf(request, request.params.sn);
  const network = networkOfDevice(request, device);
  const segs = (request.body.segs ?? []) as Doc[];
  const isOfPool = (range: Doc) =>
    segs.some(({ vlan, netSegment }) => `${vlan}` === `${range.vlan}` && netSegment === range.netSegment);
  const otherEntries = rangesOf(network).filter((range) => !isOfPool(range));
  network.documents.ipRanges = [
    ...otherEntries,
    ...segs.map((range) => ({ ...range, id: range.id ?? request.world.nextId(), sn: device.serialNumber })),
  ];
  return {};
});

const rangeOf = (request: SimulatedCloudRequest) => {
  const { world, params } = request;
  const network = world.networks.find((otherNetwork) => rangesOf(otherNetwork).some(({ id }) => `${id}` === params.id));
  if (!network) throw new Refusal(4, 'The range does not exist');
  return {
    network: networkOf(request, network.groupId),
    range: rangesOf(network).find(({ id }) => `${id}` === params.id) as Doc,
  };
};

route('DELETE', '/service/api/ipmanager/ip_seg/:id', (request) => {
  const { network, range } = rangeOf(request);
  network.documents.ipRanges = rangesOf(network).filter((entry) => entry !== range);
  return {};
});

route('GET', '/service/api/ipmanager/ip_segs/:id/ip_detail', (request) => {
  const { network, range } = rangeOf(request);
  const gateway = gatewayOf(request.world, network);
  return {
    data: recordsOf(request.world, network, range),
    gateway: { ip: request.query.gateway_ip, mac: gateway?.mac ?? '', conflicted: false, clientInfoList: [] },
  };
});

route('POST', '/service/api/ipmanager/group/:groupId/action/trigger_refresh_ip', (request) => {
  networkOf(request, request.params.groupId);
  return {};
});

route('GET', '/service/api/ipmanager/device/:sn/conflict_info', (request) => {
  const device = deviceOf(request, request.params.sn);
  const macs = `${request.query.macs ?? ''}`.split(',');
  const bindings = Object.values(boundBy(device));
  const data = request.world.clients
    .filter(({ mac }) => macs.includes(mac))
    .map((client) => {
      const bound = bindings.find(({ mac }) => `${mac}`.toLowerCase() === client.mac.toLowerCase());
      return { ...infoOf(request.world, client), ...(bound && { bindType: bound.only_bind_arp ? 'ARP' : 'IP_MAC' }) };
    });
  return { data };
});

route('POST', '/service/api/ipmanager/group/:groupId/action/upd_ip_remark', (request) => {
  const network = mayWrite(request, networkOf(request, request.params.groupId));
  for (const { ip, remark } of (request.body.ipRemarks ?? []) as Doc[]) namesOf(network)[ip] = remark;
  return {};
});

route('POST', '/service/api/ipmanager/device/:sn/net_segs/bind_info', (request) => {
  const bindings = Object.keys(boundBy(deviceOf(request, request.params.sn)));
  const data = ((request.body.list ?? []) as Doc[]).map((pool) => {
    const own = (ip: string) => ip.replace(/\d+$/, '') === `${pool.ip}`.replace(/\d+$/, '');
    const current = new Set(request.world.clients.filter(({ ip, online }) => online && own(ip)).map(({ ip }) => ip));
    const ipBindedCount = bindings.filter(own).length;
    return { ...pool, ipBindedCount, ipNotBindedCount: [...current].filter((ip) => !bindings.includes(ip)).length };
  });
  return { data };
});

route('POST', '/service/api/ipbindmanager/device/:sn/action/bind', (request) => {
  const device = onlineDevice(request, request.params.sn);
  networkOfDevice(request, device);
  for (const entity of (request.body.bindEntityList ?? []) as Doc[]) {
    if (!/^[\da-f]{2}(:[\da-f]{2}){5}$/i.test(entity.mac)) throw new Refusal(3, `no MAC address: ${entity.mac}`);
    boundBy(device)[entity.ip] = entity;
  }
  return {};
});
route('POST', '/service/api/ipbindmanager/device/:sn/action/unbind', (request) => {
  const device = onlineDevice(request, request.params.sn);
  networkOfDevice(request, device);
  for (const ip of (request.body.unbindIpList ?? []) as string[]) delete boundBy(device)[ip];
  return {};
});

const STRICT = '/service/api/ipbindmanager/device/:sn/action/strict_verification';
route('GET', STRICT, (request) => ({ data: !!deviceOf(request, request.params.sn).documents.refusesUnbound }));
route('POST', STRICT, (request) => {
  const device = onlineDevice(request, request.params.sn);
  networkOfDevice(request, device);
  device.documents.refusesUnbound = request.query.enable === 'true';
  return {};
});

route('POST', '/logbiz/api/terminal/info', ({ world, body }) => {
  for (const { mac, clientType } of (body.list ?? []) as Doc[]) {
    const client = world.clients.find((otherClient) => otherClient.mac === mac);
    if (client) client.kind = clientType;
  }
  return {};
});
