/*
 * Works out which addresses are used, bound or in conflict by joining the stored ranges, remarks
 * and bindings with the world's clients. The small accessors create their store in `documents` on
 * first use and hand out the stored object itself, so the routes change state by writing into it.
 * Routes that change bindings ask for an online device first and then for write access to its
 * network. The summary of ranges and the detail list share `addressRowsOf`, which keeps them
 * consistent.
 */
import { demandOnlineDevice, demandWriting, deviceOf, devicesOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Client, Device, Doc, Network, World } from '../world';
import { aliasOf } from './clients';

// Address ranges, and clients that are bound to an address. The ranges are stored with the network, the bindings with
// its gateway.

const isGateway = ({ productType }: Device) => /^(VUX|VU|ZOQ|KIV)$/.test(productType);
/**
 * Takes the first device that matches. The result is undefined in a network without a gateway,
 * which `bindingsOf` accepts.
 */
const gatewayOf = (world: World, network: Network) => devicesOf(world, network).find(isGateway);
const rangesOf = (network: Network): Doc[] => {
  network.documents.ipRanges ??= [];
  return network.documents.ipRanges;
};
/** Returns the MAC addresses to which the gateway binds IP addresses. */
const bindingsOf = (device: Device | undefined): Record<string, Doc> => {
  // Without a gateway the result is a new object that is stored nowhere, so it is fit only for
  // reading; a write to it would be lost.
  if (!device) return {};
  device.documents.ipBindings ??= {};
  return device.documents.ipBindings;
};
/** Returns the user's remarks on addresses. */
const remarksOf = (network: Network): Doc => {
  network.documents.ipNames ??= {};
  return network.documents.ipNames;
};
const demandNetworkOfDevice = (request: SimulatedCloudRequest, { networkId }: Device) => {
  // A device refers to its network by `lnid`, not by the group id that the paths use.
  const network = request.world.networks.find(({ lnid }) => lnid === networkId);
  if (!network) throw new Refusal(4, 'The device has no network');
  return demandWriting(request, network);
};

const lastPartOf = (ip: string) => Number(ip.split('.')[3]);
const isInRange = (ip: string, { startIp, endIp }: Doc) =>
  ip.replace(/\d+$/, '') === startIp.replace(/\d+$/, '') &&
  lastPartOf(ip) >= lastPartOf(startIp) &&
  lastPartOf(ip) <= lastPartOf(endIp);

const clientsInRange = (world: World, network: Network, range: Doc) => {
  const lanId = lanOfNetwork(world, network.lnid)?.id;
  return world.clients.filter((client) => client.lanId === lanId && isInRange(client.ip, range));
};

/** Returns a client as the lists of addresses show it. */
const clientInfoOf = (world: World, client: Client): Doc => {
  // A client without an `ssid` counts as wired. It gets a switch and port, a wireless one gets its
  // Wi-Fi, and the other list stays empty.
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

/** Returns the addresses in a range that clients use or that have a remark, with their clients and bindings. */
const addressRowsOf = (world: World, network: Network, range: Doc): Doc[] => {
  const bindings = bindingsOf(gatewayOf(world, network));
  // Clients are grouped by address, so each address gives one row however many clients claim it.
  // The map keeps the order of insertion: addresses with a remark come first, then the others in
  // the order of the clients.
  const clientsByIp = new Map<string, Client[]>();
  // An address with a remark is listed even if no client has it.
  for (const ip of Object.keys(remarksOf(network))) if (isInRange(ip, range)) clientsByIp.set(ip, []);
  for (const client of clientsInRange(world, network, range)) {
    // Appends to the list that a remark or an earlier client began. Two clients on one address
    // thus end up in the same row, which makes it `conflicted`.
    clientsByIp.set(client.ip, [...(clientsByIp.get(client.ip) ?? []), client]);
  }
  return [...clientsByIp].map(([ip, clients]) => {
    // A binding with `only_bind_arp` sets `arpBinded` alone, and one without it sets `binded` as
    // well. With no binding both are false and `arpBindMac` is empty.
    const binding = bindings[ip];
    return {
      ip,
      type: range.type === 'STATIC' ? 'SOLID' : 'DHCP',
      mac: clients.map(({ mac }) => mac).join(','),
      arpBindMac: binding?.mac ?? '',
      arpBinded: !!binding,
      binded: !!binding && !binding.only_bind_arp,
      conflicted: clients.length > 1,
      onlineStatus: clients.some(({ online }) => online) ? 'ON' : 'OFF',
      remark: remarksOf(network)[ip] ?? '',
      poolName: '',
      clientInfoList: clients.map((client) => clientInfoOf(world, client)),
    };
  });
};

route('GET', '/service/api/ipmanager/ip_segs/group/:groupId', (request) => {
  const network = networkOf(request, request.params.groupId);
  // Count and conflict are computed anew for each request and not stored, so they follow the
  // clients and remarks at once.
  const data = rangesOf(network).map((range) => {
    const records = addressRowsOf(request.world, network, range);
    return { ...range, ipUsedCount: records.length, existConflict: records.some(({ conflicted }) => conflicted) };
  });
  return { data };
});

route('POST', '/service/api/ipmanager/ip_seg/device/:sn', (request) => {
  const device = deviceOf(request, request.params.sn);
  const network = demandNetworkOfDevice(request, device);
  const segs = (request.body.segs ?? []) as Doc[];
  // VLAN and segment together identify a pool. The VLAN is compared as text, so 1 and '1' are the
  // same.
  const isOfPool = (range: Doc) =>
    segs.some(({ vlan, netSegment }) => `${vlan}` === `${range.vlan}` && netSegment === range.netSegment);
  const otherRanges = rangesOf(network).filter((range) => !isOfPool(range));
  // The ranges sent replace all ranges of their pools. If a pool holds ranges 7 and 8 and only 7
  // is sent, 8 is dropped; pools that aren't mentioned stay, and an empty `segs` changes nothing.
  // A range that brings an id keeps it, a new one gets the next free id.
  network.documents.ipRanges = [
    ...otherRanges,
    ...segs.map((range) => ({ ...range, id: range.id ?? request.world.nextId(), sn: device.serialNumber })),
  ];
  return {};
});

/** Returns the address range in the request's path, with its network. Throws if it doesn't exist. */
const demandRange = (request: SimulatedCloudRequest) => {
  const { world, params } = request;
  // The path holds only the id of the range, so every network may have to be searched. Ids are
  // compared as text because the parameter is text.
  const network = world.networks.find((otherNetwork) => rangesOf(otherNetwork).some(({ id }) => `${id}` === params.id));
  if (!network) throw new Refusal(4, 'The range does not exist');
  return {
    network: networkOf(request, network.groupId),
    range: rangesOf(network).find(({ id }) => `${id}` === params.id) as Doc,
  };
};

route('DELETE', '/service/api/ipmanager/ip_seg/:id', (request) => {
  const { network, range } = demandRange(request);
  // Compares by identity, which works because `demandRange` returns the stored object and not a
  // copy.
  network.documents.ipRanges = rangesOf(network).filter((otherRange) => otherRange !== range);
  return {};
});

route('GET', '/service/api/ipmanager/ip_segs/:id/ip_detail', (request) => {
  const { network, range } = demandRange(request);
  const gateway = gatewayOf(request.world, network);
  return {
    data: addressRowsOf(request.world, network, range),
    gateway: { ip: request.query.gateway_ip, mac: gateway?.mac ?? '', conflicted: false, clientInfoList: [] },
  };
});

route('POST', '/service/api/ipmanager/group/:groupId/action/trigger_refresh_ip', (request) => {
  networkOf(request, request.params.groupId);
  return {};
});

route('GET', '/service/api/ipmanager/device/:sn/conflict_info', (request) => {
  const device = deviceOf(request, request.params.sn);
  // A missing parameter becomes a list with one empty text, not an empty list.
  const macs = `${request.query.macs ?? ''}`.split(',');
  const bindings = Object.values(bindingsOf(device));
  const data = request.world.clients
    .filter(({ mac }) => macs.includes(mac))
    .map((client) => {
      // The bind route accepts either case and stores the MAC address as sent, so both sides are
      // lowered here. A client without a binding gets no `bindType` at all.
      const binding = bindings.find(({ mac }) => `${mac}`.toLowerCase() === client.mac.toLowerCase());
      return {
        ...clientInfoOf(request.world, client),
        ...(binding && { bindType: binding.only_bind_arp ? 'ARP' : 'IP_MAC' }),
      };
    });
  return { data };
});

route('POST', '/service/api/ipmanager/group/:groupId/action/upd_ip_remark', (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  for (const { ip, remark } of (request.body.ipRemarks ?? []) as Doc[]) remarksOf(network)[ip] = remark;
  return {};
});

route('POST', '/service/api/ipmanager/device/:sn/net_segs/bind_info', (request) => {
  const bindings = Object.keys(bindingsOf(deviceOf(request, request.params.sn)));
  const data = ((request.body.list ?? []) as Doc[]).map((pool) => {
    // Compares only the first three parts, so the last part of the pool's address doesn't matter.
    const isInPool = (ip: string) => ip.replace(/\d+$/, '') === `${pool.ip}`.replace(/\d+$/, '');
    // A set, so that an address shared by several clients counts once.
    const usedIps = new Set(
      request.world.clients.filter(({ ip, online }) => online && isInPool(ip)).map(({ ip }) => ip),
    );
    // Bound addresses count even if no client uses them, unbound ones only while a client is
    // online. With bindings for .5 and .6, and clients online at .6, .7 and .7, the counts are 2
    // bound and 1 not bound.
    const ipBindedCount = bindings.filter(isInPool).length;
    return { ...pool, ipBindedCount, ipNotBindedCount: [...usedIps].filter((ip) => !bindings.includes(ip)).length };
  });
  return { data };
});

route('POST', '/service/api/ipbindmanager/device/:sn/action/bind', (request) => {
  const device = demandOnlineDevice(request, request.params.sn);
  demandNetworkOfDevice(request, device);
  for (const entity of (request.body.bindEntityList ?? []) as Doc[]) {
    // Demands six pairs of hexadecimal digits with colons between them, in either case. Hyphens
    // are refused.
    if (!/^[\da-f]{2}(:[\da-f]{2}){5}$/i.test(entity.mac)) throw new Refusal(3, `no MAC address: ${entity.mac}`);
    // The key is the IP address, so a new binding for an address replaces the old one.
    bindingsOf(device)[entity.ip] = entity;
  }
  return {};
});
route('POST', '/service/api/ipbindmanager/device/:sn/action/unbind', (request) => {
  const device = demandOnlineDevice(request, request.params.sn);
  demandNetworkOfDevice(request, device);
  // An address that has no binding is passed over without an error.
  for (const ip of (request.body.unbindIpList ?? []) as string[]) delete bindingsOf(device)[ip];
  return {};
});

const STRICT = '/service/api/ipbindmanager/device/:sn/action/strict_verification';
route('GET', STRICT, (request) => ({ data: !!deviceOf(request, request.params.sn).documents.refusesUnbound }));
route('POST', STRICT, (request) => {
  const device = demandOnlineDevice(request, request.params.sn);
  demandNetworkOfDevice(request, device);
  // The query holds text: just 'true' switches this on, and any other value or none switches it
  // off.
  device.documents.refusesUnbound = request.query.enable === 'true';
  return {};
});

route('POST', '/logbiz/api/terminal/info', ({ world, body }) => {
  for (const { mac, clientType } of (body.list ?? []) as Doc[]) {
    const client = world.clients.find((otherClient) => otherClient.mac === mac);
    // Unknown MAC addresses are skipped. The kind set here is what `clientInfoOf` later shows in
    // upper case.
    if (client) client.kind = clientType;
  }
  return {};
});
