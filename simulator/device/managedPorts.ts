import { rateOf } from '../cables';
import { boardsOf } from '../models';
import { Refusal } from '../routes';
import {
  addVlan,
  cableOf,
  cablesAreTested,
  cyclePower,
  enablePort,
  groupOf,
  groupPort,
  groupPorts,
  hasTwoMedia,
  isLooped,
  isRouted,
  joinPorts,
  MAX_GROUPS,
  macsBehind,
  mediumOf,
  nameOf,
  numbersOf,
  placesAt,
  portAt,
  powerOf,
  removeVlan,
  setMedium,
  setSpeed,
  setVlans,
  supply,
  switching,
  testCables,
  textOf,
  trafficOf,
  vlansOf,
} from '../site/switches';
import type { Doc, Port } from '../world';
import { type Call, switchCommand as command } from './webApi';

// The ports of managed switches. Their number is `lpid`, which counts from 0.

const done = () => ({ code: 0 });
const rows = ({ data }: Call): Doc[] => [data.data ?? data.list ?? []].flat();
const places = (lpid: unknown): number[] => [lpid].flat().map(Number);

/** Returns the ports for `lpid`, with the members of groups in place of the groups. */
const realPlaces = (call: Call, lpid: unknown): number[] => {
  const given = places(lpid);
  if (!given.length) throw new Refusal(7003, 'the ports are missing');
  return given.flatMap((place) => placesAt(call.device, place));
};

type Look = (port: Port, call: Call, lpid: number) => Doc;

/** Adds a list with a row of `look` for each port. `withGroups`: also one for each group, taken from its first member. */
const perPort = (
  method: string,
  module: string,
  look: Look,
  list: 'data' | 'list' = 'data',
  more?: (call: Call) => Doc,
  withGroups = false,
) =>
  command(method, module, (call) => {
    const { device } = call;
    const ports = device.ports.map((port, lpid) => ({ lpid, ...look(port, call, lpid) }));
    const groups = groupPorts(device).map((lpid) => {
      const first = placesAt(device, lpid)[0] ?? 0;
      return { lpid, ...look(portAt(device, first), call, lpid) };
    });
    return { [list]: withGroups ? [...ports, ...groups] : ports, ...more?.(call) };
  });

// The last slot is empty.
command('devSta.get', 'slot_status', ({ device }) => ({
  data: [
    ...boardsOf(device.productClass).map(({ slot }) => ({ slot, status: 'ON' })),
    { slot: '3', status: 'NEVER_ONLINE' },
  ],
}));

perPort(
  'devSta.get',
  'port_base',
  (port) => ({
    enable: Number(port.enabled),
    c_duplex: port.setSpeed === 'auto' ? 'Auto' : port.duplex === 'half' ? 'Half' : 'Full',
    c_speed: port.setSpeed === 'auto' ? 'Auto' : port.setSpeed,
    c_flowcontrol: 0,
  }),
  'data',
  undefined,
  true,
);
command('devConfig.update', 'port_base', (call) => {
  for (const { lpid, enable, c_speed, c_duplex } of rows(call)) {
    for (const place of realPlaces(call, lpid)) {
      const port = portAt(call.device, place);
      if (c_speed !== undefined && !/^(Auto|\d+)$/.test(c_speed)) throw new Refusal(7301, `unknown speed ${c_speed}`);
      const speed = `${c_speed ?? port.setSpeed}`.toLowerCase();
      setSpeed(call.device, place, speed, c_duplex && (c_duplex === 'Half' ? 'half' : 'full'));
      if (enable !== undefined) enablePort(call.world, port, Number(enable) === 1);
    }
  }
  return done();
});

perPort('devConfig.get', 'port_phy', (port, { device }, lpid) => ({
  eee: 0,
  mtu: 1500,
  description: port.alias,
  ...switching(device).notes[lpid],
  media_type: mediumOf(device, lpid),
}));
command('devConfig.update', 'port_phy', (call) => {
  for (const { lpid, description, media_type, ...notes } of rows(call)) {
    for (const place of realPlaces(call, lpid)) {
      const port = portAt(call.device, place);
      if (description !== undefined) port.alias = description;
      if (media_type !== undefined) setMedium(call.device, place, media_type);
      switching(call.device).notes[place] = { ...switching(call.device).notes[place], ...notes };
    }
  }
  return done();
});

perPort('devSta.get', 'port_info', (port, { device }, lpid) => ({
  status: port.up && port.enabled ? 'on' : 'off',
  speed: port.up ? `${rateOf(port)}` : '',
  duplex: port.duplex === 'half' ? 'Half' : 'Full',
  media_flag: Number(hasTwoMedia(device, lpid)),
  media_type_real: mediumOf(device, lpid),
}));

perPort('devSta.get', 'flow_status', (port, { world, device }) => {
  const { rx, tx, rxBytes, txBytes, rxGood, txGood } = trafficOf(world, device, port);
  return {
    output_rate: tx,
    input_rate: rx,
    output: txBytes,
    input: rxBytes,
    output_packet: txGood,
    input_packet: rxGood,
  };
});

perPort(
  'devConfig.get',
  'port_vlan',
  (port) => ({
    mode: vlansOf(port).length > 1 ? 'trunk' : 'access',
    pvid: port.vlan,
    permitvlan: textOf(vlansOf(port)),
  }),
  'list',
  undefined,
  true,
);
command('devConfig.update', 'port_vlan', (call) => {
  for (const { lpid, pvid, permitvlan, mode } of rows(call)) {
    if (mode !== 'access' && mode !== 'trunk') throw new Refusal(7506, `unknown mode ${mode}`);
    if (mode === 'trunk' && !permitvlan) throw new Refusal(7505, 'the permitted VLANs are missing');
    setVlans(call.device, places(lpid), Number(pvid), mode === 'access' ? [] : numbersOf(permitvlan));
  }
  return done();
});

perPort('devConfig.get', 'poe_port', (port) => ({ poe: Number(port.poeEnabled) }));
command('devConfig.update', 'poe_port', (call) => {
  for (const { lpid, poe } of rows(call)) {
    for (const place of realPlaces(call, lpid)) supply(call.world, portAt(call.device, place), Number(poe) === 1);
  }
  return done();
});
perPort(
  'devSta.get',
  'poe',
  ({ power }) => ({ poe_status: power ? 'on' : 'off', power }),
  'data',
  ({ device }) => {
    const { most, used } = powerOf(device);
    return { power_total: most, power_cons: used, off_reason: '' };
  },
);
command('devSta.set', 'poe', (call) => {
  for (const place of realPlaces(call, call.data.rebootList ?? [])) cyclePower(call.world, portAt(call.device, place));
  return done();
});

perPort('devSta.get', 'lgp_port_status', (_, { device }, lpid) => ({ loop: Number(isLooped(device, lpid)) }), 'list');
command('devConfig.get', 'lgp', ({ device }) => ({ enable: Number(switching(device).guard.enable) }));
command('devConfig.set', 'lgp', ({ device, data }) => {
  switching(device).guard.enable = Number(data.enable) === 1;
  return done();
});
perPort(
  'devConfig.get',
  'lgp_port',
  (_, { device }, lpid) => {
    const isOn = !switching(device).guard.off.includes(lpid);
    return { detect_enable: Number(isOn), detect_action: isOn ? 3 : 0 };
  },
  'list',
  undefined,
  true,
);
command('devConfig.update', 'lgp_port', (call) => {
  const { guard } = switching(call.device);
  for (const { lpid, detect_enable } of rows(call)) {
    for (const place of places(lpid)) {
      guard.off = guard.off.filter((one) => one !== place);
      if (!Number(detect_enable)) guard.off.push(place);
    }
  }
  return done();
});

const page = <T>(list: T[], { index = 1, size = 10 }: Doc) => ({
  total: list.length,
  list: list.slice((index - 1) * size, index * size),
});

command('devSta.get', 'show_mac', ({ world, device, data }) => {
  const all = macsBehind(world, device).filter(({ mac }) => !data.macaddr || mac === data.macaddr);
  return page(
    all.map(({ mac, port }) => {
      const group = groupOf(device, port);
      const l = group > 0 ? groupPort(device, group) : port;
      return { m: mac, i: nameOf(device, l).toLowerCase(), l };
    }),
    data,
  );
});

command('devSta.get', 'vlan_port', ({ device, data }) => {
  const { vlans, groups } = switching(device);
  const grouped = Object.values(groups).flat();
  const members = (vlan: number) => [
    ...device.ports.flatMap((port, lpid) => (!grouped.includes(lpid) && vlansOf(port).includes(vlan) ? [lpid] : [])),
    ...Object.entries(groups).flatMap(([group, [first = -1]]) => {
      const port = device.ports[first];
      return port && vlansOf(port).includes(vlan) ? [groupPort(device, Number(group))] : [];
    }),
  ];
  return page(
    vlans.map((v) => ({ v, l: textOf(members(v)), f: Number(isRouted(device, v)) })),
    data,
  );
});
command('devConfig.get', 'vlan', ({ device }) => ({
  list: switching(device).vlans.map((v) => ({ v, n: `VLAN${v}` })),
}));
const vlansIn = (call: Call) => rows(call).concat(call.data.v ? [call.data] : []);
command('devConfig.add', 'vlan', (call) => {
  for (const { v } of vlansIn(call)) addVlan(call.device, Number(v), 7507);
  return done();
});
command('devConfig.del', 'vlan', (call) => {
  for (const { v } of vlansIn(call)) for (const vlan of places(v)) removeVlan(call.device, vlan);
  return done();
});

command('devConfig.get', 'aggregate_port', ({ device }) => ({
  data: Array.from({ length: MAX_GROUPS }, (_, i) => ({
    aggregateport: i + 1,
    lpid: switching(device).groups[i + 1] ?? [],
  })),
}));
command('devConfig.update', 'aggregate_port', (call) => {
  const groups = { ...switching(call.device).groups };
  for (const { lpid, aggregateport } of rows(call)) {
    if (!places(lpid ?? []).length) throw new Refusal(7404, 'a group needs members');
    groups[Number(aggregateport)] = places(lpid);
  }
  joinPorts(call.world, call.device, groups);
  return done();
});
command('devConfig.del', 'aggregate_port', ({ world, device, data }) => {
  const gone = [data.del_ap ?? []].flat().map(String);
  const { groups } = switching(device);
  joinPorts(world, device, Object.fromEntries(Object.entries(groups).filter(([group]) => !gone.includes(group))));
  return done();
});

// The first request begins the test, later ones return the result.
const cables = ({ world, device, data }: Call) => {
  const { cables: test } = switching(device);
  const wanted = places(data.lpid ?? []);
  if (test.since === 0 || `${test.ports}` !== `${wanted}` || device.documents.cableTest !== data.uuid) {
    device.documents.cableTest = data.uuid;
    testCables(world, device, wanted);
  }
  if (!cablesAreTested(world, device)) return { data: [] };
  return { data: wanted.map((lpid) => ({ lpid, status: cableOf(device, lpid) })) };
};
command('devSta.get', 'line_detect', cables);
command('devSta.get', 'checkNet', cables);

command('devConfig.get', 'dhcp_snooping', ({ device }) => {
  const { enable, option82, ports } = switching(device).snooping;
  return { enable: Number(enable), lpid: ports, option82: Number(option82) };
});
command('devConfig.set', 'dhcp_snooping', ({ device, data }) => {
  switching(device).snooping = {
    enable: Number(data.enable) === 1,
    option82: Number(data.option82) === 1,
    ports: places(data.lpid ?? []),
  };
  return done();
});

const sameInterface = (a: Doc, b: Doc) => a.iftype === b.iftype && `${a.vlanid ?? a.lpid}` === `${b.vlanid ?? b.lpid}`;
command('devConfig.get', 'l3_interface', ({ device }) => ({ list: switching(device).interfaces }));
command('devConfig.update', 'l3_interface', (call) => {
  const state = switching(call.device);
  for (const row of rows(call)) row.id ??= call.world.nextId();
  for (const row of rows(call))
    state.interfaces = [...state.interfaces.filter((entry) => !sameInterface(entry, row)), row];
  return done();
});
command('devConfig.del', 'l3_interface', (call) => {
  const state = switching(call.device);
  state.interfaces = state.interfaces.filter((entry) => !rows(call).some((row) => sameInterface(entry, row)));
  return done();
});

const sameRoute = (a: Doc, b: Doc) => a.target === b.target && a.netmask === b.netmask && a.gateway === b.gateway;
command('devConfig.get', 'static_route', ({ device }) => ({ list: switching(device).routes }));
command('devConfig.add', 'static_route', (call) => {
  switching(call.device).routes.push(...rows(call));
  return done();
});
command('devConfig.update', 'static_route', ({ world, device, data }) => {
  const state = switching(device);
  const { old_route: before, new_route: route } = data;
  if (!route?.target || !route.netmask) throw new Refusal(7602, 'the destination is missing');
  // Without an old one the new route is added.
  const known = before?.target ? state.routes.findIndex((entry) => sameRoute(entry, before)) : state.routes.length;
  if (known < 0) throw new Refusal(7601, 'no such route');
  state.routes[known] = { id: state.routes[known]?.id ?? world.nextId(), effective: '1', ...route };
  return done();
});
command('devConfig.del', 'static_route', (call) => {
  const state = switching(call.device);
  state.routes = state.routes.filter((entry) => !rows(call).some((row) => sameRoute(entry, row)));
  return done();
});
