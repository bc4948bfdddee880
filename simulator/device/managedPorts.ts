/*
 * Answers the commands that read and change the ports of a managed switch, along with its VLANs,
 * port groups, loop guard, cable test, DHCP snooping, routed interfaces and static routes. Loading
 * the module registers the handlers; they hold no state themselves but work on the device's ports,
 * its `documents` and the record from `switchSettingsOf`. Port lists are built anew for a request
 * by `portListCommand`, while changes walk through the sent rows and answer with code 0. An `lpid`
 * can stand for a port or for a group of ports, so a handler either resolves it to member ports or
 * deliberately uses it as sent.
 */
import { rateOf } from '../cables';
import { boardsOf } from '../models';
import { Refusal } from '../routes';
import {
  addVlan,
  cableStatusOf,
  cyclePower,
  enablePort,
  groupOf,
  hasTwoMedia,
  isCableTestDone,
  isLooped,
  isRouted,
  MAX_GROUPS,
  macsBehind,
  mediumOf,
  parseNumbers,
  portAt,
  portNameOf,
  positionOfGroup,
  positionsAt,
  positionsOfGroups,
  powerOf,
  rangesTextOf,
  removeVlan,
  setMedium,
  setPortGroups,
  setPower,
  setSpeed,
  setVlans,
  switchSettingsOf,
  testCables,
  trafficOf,
  vlansOf,
} from '../site/switches';
import type { Doc, Port } from '../world';
import { type Call, switchCommand as command } from './webApi';

// The ports of managed switches. Their number is `lpid`, which counts from 0.

const success = () => ({ code: 0 });
/**
 * The rows come under `data` or `list`, as a list or as one bare record; `flat` turns both forms
 * into a list, and a command without rows gives an empty one.
 */
const sentRowsOf = ({ data }: Call): Doc[] => [data.data ?? data.list ?? []].flat();
/**
 * Takes one position or a list, as numbers or text: '3' gives [3] and ['1', 2] gives [1, 2]. A
 * missing value would give [NaN], which is why callers with an optional field pass `?? []`.
 */
const positionsIn = (lpid: unknown): number[] => [lpid].flat().map(Number);

/**
 * Returns the positions of the ports that a command names, with the members of groups in place of the groups. Throws if
 * it names none.
 */
const realPositionsFor = (call: Call, lpid: unknown): number[] => {
  const positions = positionsIn(lpid);
  if (!positions.length) throw new Refusal(7003, 'the ports are missing');
  // One sent position can become several here, so the callers loop over the result and not over
  // the sent `lpid`.
  return positions.flatMap((position) => positionsAt(call.device, position));
};

/**
 * Makes the fields of one row. In the row of a group, `port` is the group's first member but
 * `lpid` is the position of the group itself, so whatever is looked up by `lpid` belongs to the
 * group.
 */
type PortRow = (port: Port, call: Call, lpid: number) => Doc;

/**
 * Adds a command that answers with a row for each port of a switch, as `rowOf` makes it. `withGroups`: also with one
 * for each group of ports, taken from its first member.
 */
const portListCommand = (
  method: string,
  module: string,
  rowOf: PortRow,
  listName: 'data' | 'list' = 'data',
  otherFieldsOf?: (call: Call) => Doc,
  withGroups = false,
) =>
  command(method, module, (call) => {
    const { device } = call;
    // `rowOf` comes after `lpid` in the record, so a row that has an `lpid` field of its own would
    // replace the position.
    const ports = device.ports.map((port, lpid) => ({ lpid, ...rowOf(port, call, lpid) }));
    const groups = positionsOfGroups(device).map((lpid) => {
      // A group without members falls back to the port at position 0, so that `rowOf` still gets a
      // port.
      const firstMember = positionsAt(device, lpid)[0] ?? 0;
      return { lpid, ...rowOf(portAt(device, firstMember), call, lpid) };
    });
    return { [listName]: withGroups ? [...ports, ...groups] : ports, ...otherFieldsOf?.(call) };
  });

// The last slot is empty.
command('devSta.get', 'slot_status', ({ device }) => ({
  data: [
    ...boardsOf(device.productClass).map(({ slot }) => ({ slot, status: 'ON' })),
    { slot: '3', status: 'NEVER_ONLINE' },
  ],
}));

// Shows the speed and duplex that were set, not those in use: a port set to 'auto' says 'Auto' for
// both, whatever its link runs at.
portListCommand(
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
  // Fields that a row leaves out keep their present value, so a client can send `enable` alone.
  for (const { lpid, enable, c_speed, c_duplex } of sentRowsOf(call)) {
    for (const position of realPositionsFor(call, lpid)) {
      const port = portAt(call.device, position);
      // The check comes before the port is touched. A number passes as well as text, because
      // `test` turns it into text first.
      if (c_speed !== undefined && !/^(Auto|\d+)$/.test(c_speed)) throw new Refusal(7301, `unknown speed ${c_speed}`);
      // The client writes 'Auto' but the port stores 'auto', the form that the list above compares
      // with. Without a sent speed the stored one is set again, so that the duplex can change
      // alone.
      const speed = `${c_speed ?? port.setSpeed}`.toLowerCase();
      // Without `c_duplex` its empty value is handed on in place of 'half' or 'full'. Texts other
      // than 'Half' count as full.
      setSpeed(call.device, position, speed, c_duplex && (c_duplex === 'Half' ? 'half' : 'full'));
      if (enable !== undefined) enablePort(call.world, port, Number(enable) === 1);
    }
  }
  return success();
});

// The order of the fields matters: stored notes override the defaults, such as an `mtu` of 1500,
// and `media_type` comes last so that it shows the medium of the port and not a note.
portListCommand('devConfig.get', 'port_phy', (port, { device }, lpid) => ({
  eee: 0,
  mtu: 1500,
  description: port.alias,
  ...switchSettingsOf(device).notes[lpid],
  media_type: mediumOf(device, lpid),
}));
command('devConfig.update', 'port_phy', (call) => {
  // `description` and `media_type` have their own places in the state. The remaining fields of the
  // row are collected in `notes` and come back unchanged when the list is read.
  for (const { lpid, description, media_type, ...notes } of sentRowsOf(call)) {
    for (const position of realPositionsFor(call, lpid)) {
      const port = portAt(call.device, position);
      if (description !== undefined) port.alias = description;
      if (media_type !== undefined) setMedium(call.device, position, media_type);
      // New notes are laid over the old ones, so a row that sends only `eee` doesn't lose an `mtu`
      // set earlier.
      switchSettingsOf(call.device).notes[position] = { ...switchSettingsOf(call.device).notes[position], ...notes };
    }
  }
  return success();
});

// `status` is 'on' only for a port that has a link and is enabled; `speed` looks at the link alone
// and is empty without one.
portListCommand('devSta.get', 'port_info', (port, { device }, lpid) => ({
  status: port.up && port.enabled ? 'on' : 'off',
  speed: port.up ? `${rateOf(port)}` : '',
  duplex: port.duplex === 'half' ? 'Half' : 'Full',
  media_flag: Number(hasTwoMedia(device, lpid)),
  media_type_real: mediumOf(device, lpid),
}));

// Directions are seen from the switch: what it sends (`tx`) is output, what it receives (`rx`) is
// input.
portListCommand('devSta.get', 'flow_status', (port, { world, device }) => {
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

// The mode isn't read from a stored field but follows from the number of VLANs: a port with VLANs
// 1 and 20 is a trunk, one with VLAN 1 alone is an access port.
portListCommand(
  'devConfig.get',
  'port_vlan',
  (port) => ({
    mode: vlansOf(port).length > 1 ? 'trunk' : 'access',
    pvid: port.vlan,
    permitvlan: rangesTextOf(vlansOf(port)),
  }),
  'list',
  undefined,
  true,
);
command('devConfig.update', 'port_vlan', (call) => {
  for (const { lpid, pvid, permitvlan, mode } of sentRowsOf(call)) {
    // The mode is checked first, because it decides whether `permitvlan` is needed at all.
    if (mode !== 'access' && mode !== 'trunk') throw new Refusal(7506, `unknown mode ${mode}`);
    if (mode === 'trunk' && !permitvlan) throw new Refusal(7505, 'the permitted VLANs are missing');
    // Positions go on as sent, so a group's position reaches `setVlans` unresolved. An access port
    // passes an empty list of permitted VLANs, and a sent `permitvlan` is then ignored.
    setVlans(call.device, positionsIn(lpid), Number(pvid), mode === 'access' ? [] : parseNumbers(permitvlan));
  }
  return success();
});

portListCommand('devConfig.get', 'poe_port', (port) => ({ poe: Number(port.poeEnabled) }));
command('devConfig.update', 'poe_port', (call) => {
  // A value of `poe` other than 1, a missing one included, switches the power off.
  for (const { lpid, poe } of sentRowsOf(call)) {
    for (const position of realPositionsFor(call, lpid))
      setPower(call.world, portAt(call.device, position), Number(poe) === 1);
  }
  return success();
});
// The totals of the whole switch stand beside the rows; they come from `powerOf` and aren't summed
// up here.
portListCommand(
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
  // A missing or empty `rebootList` ends in refusal 7003, not in a success that does nothing.
  for (const position of realPositionsFor(call, call.data.rebootList ?? []))
    cyclePower(call.world, portAt(call.device, position));
  return success();
});

portListCommand(
  'devSta.get',
  'lgp_port_status',
  (_, { device }, lpid) => ({ loop: Number(isLooped(device, lpid)) }),
  'list',
);
// This switch turns the loop guard on or off for the whole device, while `lgp_port` below handles
// single positions.
command('devConfig.get', 'lgp', ({ device }) => ({ enable: Number(switchSettingsOf(device).guard.enable) }));
command('devConfig.set', 'lgp', ({ device, data }) => {
  switchSettingsOf(device).guard.enable = Number(data.enable) === 1;
  return success();
});
portListCommand(
  'devConfig.get',
  'lgp_port',
  (_, { device }, lpid) => {
    // `guard.off` lists the exceptions, so a position that was never configured counts as on.
    // Groups are looked up by their own position, not by those of their members.
    const isOn = !switchSettingsOf(device).guard.off.includes(lpid);
    return { detect_enable: Number(isOn), detect_action: isOn ? 3 : 0 };
  },
  'list',
  undefined,
  true,
);
command('devConfig.update', 'lgp_port', (call) => {
  const { guard } = switchSettingsOf(call.device);
  for (const { lpid, detect_enable } of sentRowsOf(call)) {
    for (const position of positionsIn(lpid)) {
      // The position is removed before it may be added again, so repeated commands don't pile up
      // duplicates. Positions are stored as sent, which matches how the list above looks up
      // groups.
      guard.off = guard.off.filter((otherPosition) => otherPosition !== position);
      if (!Number(detect_enable)) guard.off.push(position);
    }
  }
  return success();
});

/**
 * Cuts one page out of a list. Pages count from 1: index 2 with size 10 takes the elements 10 to
 * 19. `total` is the length before the cut, and a page past the end is empty.
 */
const pageOf = <T>(list: T[], { index = 1, size = 10 }: Doc) => ({
  total: list.length,
  list: list.slice((index - 1) * size, index * size),
});

command('devSta.get', 'show_mac', ({ world, device, data }) => {
  // With `macaddr` the list holds exact matches only, so `total` counts those and not the whole
  // table.
  const macs = macsBehind(world, device).filter(({ mac }) => !data.macaddr || mac === data.macaddr);
  return pageOf(
    macs.map(({ mac, port }) => {
      const group = groupOf(device, port);
      // An address behind a member of a group is reported at the group's position. Groups count
      // from 1, so a number above 0 means that the port is in one.
      const l = group > 0 ? positionOfGroup(device, group) : port;
      return { m: mac, i: portNameOf(device, l).toLowerCase(), l };
    }),
    data,
  );
});

command('devSta.get', 'vlan_port', ({ device, data }) => {
  const { vlans, groups } = switchSettingsOf(device);
  // Members of groups are left out of the single ports and stand in the list as their group. With
  // ports 2 and 3 in group 1, a VLAN lists the position of group 1 in place of 2 and 3.
  const groupedPorts = Object.values(groups).flat();
  const portsIn = (vlan: number) => [
    ...device.ports.flatMap((port, lpid) =>
      !groupedPorts.includes(lpid) && vlansOf(port).includes(vlan) ? [lpid] : [],
    ),
    ...Object.entries(groups).flatMap(([group, [first = -1]]) => {
      const port = device.ports[first];
      return port && vlansOf(port).includes(vlan) ? [positionOfGroup(device, Number(group))] : [];
    }),
  ];
  return pageOf(
    vlans.map((v) => ({ v, l: rangesTextOf(portsIn(v)), f: Number(isRouted(device, v)) })),
    data,
  );
});
command('devConfig.get', 'vlan', ({ device }) => ({
  list: switchSettingsOf(device).vlans.map((v) => ({ v, n: `VLAN${v}` })),
}));
/**
 * A command can send rows or a single `v` at its top level; both end up in one list.
 */
const sentVlansOf = (call: Call) => sentRowsOf(call).concat(call.data.v ? [call.data] : []);
command('devConfig.add', 'vlan', (call) => {
  for (const { v } of sentVlansOf(call)) addVlan(call.device, Number(v), 7507);
  return success();
});
command('devConfig.del', 'vlan', (call) => {
  // `v` may itself be a list here; `positionsIn` serves merely to turn it into numbers.
  for (const { v } of sentVlansOf(call)) for (const vlan of positionsIn(v)) removeVlan(call.device, vlan);
  return success();
});

// Has a row for each possible group, counted from 1, with an empty `lpid` for those that aren't in
// use.
command('devConfig.get', 'aggregate_port', ({ device }) => ({
  data: Array.from({ length: MAX_GROUPS }, (_, i) => ({
    aggregateport: i + 1,
    lpid: switchSettingsOf(device).groups[i + 1] ?? [],
  })),
}));
command('devConfig.update', 'aggregate_port', (call) => {
  // Works on a copy, so a refusal in a later row leaves the present groups as they were. Groups
  // that aren't named stay in the copy, because `setPortGroups` is given the full set.
  const groups = { ...switchSettingsOf(call.device).groups };
  for (const { lpid, aggregateport } of sentRowsOf(call)) {
    if (!positionsIn(lpid ?? []).length) throw new Refusal(7404, 'a group needs members');
    groups[Number(aggregateport)] = positionsIn(lpid);
  }
  setPortGroups(call.world, call.device, groups);
  return success();
});
command('devConfig.del', 'aggregate_port', ({ world, device, data }) => {
  // Keys of a record are text, so the sent numbers are turned into text before they are compared.
  const deletedGroups = [data.del_ap ?? []].flat().map(String);
  const { groups } = switchSettingsOf(device);
  setPortGroups(
    world,
    device,
    Object.fromEntries(Object.entries(groups).filter(([group]) => !deletedGroups.includes(group))),
  );
  return success();
});

// The first request begins the test, later ones return the result.
/** Answers the command that tests cables: the first request begins the test, later ones return the result. */
const answerCableTest = ({ world, device, data }: Call) => {
  const { cables: test } = switchSettingsOf(device);
  const positions = positionsIn(data.lpid ?? []);
  // A test begins if none has run, if the ports differ or if the client sends another `uuid`. The
  // lists are compared as text, '1,2' against '1,2', so the same ports in another order begin a
  // new test.
  if (test.since === 0 || `${test.ports}` !== `${positions}` || device.documents.cableTest !== data.uuid) {
    device.documents.cableTest = data.uuid;
    testCables(world, device, positions);
  }
  // An empty list tells the client that the test is still running and that it should ask again.
  if (!isCableTestDone(world, device)) return { data: [] };
  return { data: positions.map((lpid) => ({ lpid, status: cableStatusOf(device, lpid) })) };
};
command('devSta.get', 'line_detect', answerCableTest);
command('devSta.get', 'checkNet', answerCableTest);

command('devConfig.get', 'dhcp_snooping', ({ device }) => {
  const { enable, option82, ports } = switchSettingsOf(device).snooping;
  return { enable: Number(enable), lpid: ports, option82: Number(option82) };
});
command('devConfig.set', 'dhcp_snooping', ({ device, data }) => {
  // The whole record is replaced: a field that isn't sent becomes off, or an empty list of ports.
  switchSettingsOf(device).snooping = {
    enable: Number(data.enable) === 1,
    option82: Number(data.option82) === 1,
    ports: positionsIn(data.lpid ?? []),
  };
  return success();
});

/**
 * An interface is known by its type and its VLAN, or by its port if it has no VLAN. Text is
 * compared, so 10 and '10' are the same.
 */
const isSameInterface = (a: Doc, b: Doc) =>
  a.iftype === b.iftype && `${a.vlanid ?? a.lpid}` === `${b.vlanid ?? b.lpid}`;
command('devConfig.get', 'l3_interface', ({ device }) => ({ list: switchSettingsOf(device).interfaces }));
command('devConfig.update', 'l3_interface', (call) => {
  const state = switchSettingsOf(call.device);
  // The id is written into the sent row itself. The second loop meets the same records again, so
  // they carry their ids when they are stored.
  for (const row of sentRowsOf(call)) row.id ??= call.world.nextId();
  for (const row of sentRowsOf(call))
    state.interfaces = [...state.interfaces.filter((entry) => !isSameInterface(entry, row)), row];
  return success();
});
command('devConfig.del', 'l3_interface', (call) => {
  const state = switchSettingsOf(call.device);
  // Interfaces are matched by type and VLAN or port, so the client needn't send ids.
  state.interfaces = state.interfaces.filter((entry) => !sentRowsOf(call).some((row) => isSameInterface(entry, row)));
  return success();
});

/**
 * Destination, mask and gateway together identify a route, so two routes to one destination
 * through different gateways stay apart.
 */
const isSameRoute = (a: Doc, b: Doc) => a.target === b.target && a.netmask === b.netmask && a.gateway === b.gateway;
command('devConfig.get', 'static_route', ({ device }) => ({ list: switchSettingsOf(device).routes }));
command('devConfig.add', 'static_route', (call) => {
  switchSettingsOf(call.device).routes.push(...sentRowsOf(call));
  return success();
});
command('devConfig.update', 'static_route', ({ world, device, data }) => {
  const state = switchSettingsOf(device);
  const { old_route: before, new_route: route } = data;
  if (!route?.target || !route.netmask) throw new Refusal(7602, 'the destination is missing');
  // Without an old one the new route is added.
  const index = before?.target ? state.routes.findIndex((entry) => isSameRoute(entry, before)) : state.routes.length;
  if (index < 0) throw new Refusal(7601, 'no such route');
  // A replaced route keeps its id and a new one gets the next. Sent fields come last and so
  // override both defaults.
  state.routes[index] = { id: state.routes[index]?.id ?? world.nextId(), effective: '1', ...route };
  return success();
});
command('devConfig.del', 'static_route', (call) => {
  const state = switchSettingsOf(call.device);
  state.routes = state.routes.filter((entry) => !sentRowsOf(call).some((row) => isSameRoute(entry, row)));
  return success();
});
