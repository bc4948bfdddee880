import { restart } from '../device/life';
import { Refusal } from '../routes';
import type { Device, Doc, Port, World } from '../world';

/** The settings of a switch beside those of its ports. Ports count from 0, groups from 1. */
type SwitchSettings = {
  vlanMode: 'MANAGE' | 'FOOL';
  vlans: number[];
  groups: Record<number, number[]>;
  guard: { enable: boolean; off: number[] };
  snooping: { enable: boolean; option82: boolean; ports: number[] };
  /** By port: the type of device there, as the user has chosen it. */
  marks: Record<number, Doc>;
  /** By port: remark, medium, size of frames. */
  notes: Record<number, Doc>;
  /** Layer 3, with the field names of the switch; those of the cloud differ. */
  interfaces: Doc[];
  routes: Doc[];
  cables: { since: number; ports: number[] };
};

export const MAX_GROUPS = 8;
const MAX_VLANS = { LOQ: 16, FEP: 4094, SWITCH: 4094 };

export const switchSettingsOf = (device: Device): SwitchSettings => {
  device.documents.switching ??= {
    vlanMode: device.productType === 'LOQ' ? 'FOOL' : 'MANAGE',
    vlans: [1],
    groups: {},
    guard: { enable: false, off: [] },
    snooping: { enable: false, option82: false, ports: [] },
    marks: {},
    notes: {},
    interfaces: [],
    routes: [],
    cables: { since: 0, ports: [] },
  } satisfies SwitchSettings;
  return device.documents.switching;
};

export const isSwitch = ({ productType }: Device) => productType in MAX_VLANS;

export const groupOf = (device: Device, port: number): number =>
  Number(Object.entries(switchSettingsOf(device).groups).find(([, members]) => members.includes(port))?.[0] ?? -1);

/** Returns the port number of a group. */
export const positionOfGroup = (device: Device, group: number) => device.ports.length + group - 1;

export const portAt = (device: Device, position: unknown): Port => {
  const port = device.ports[Number(position)];
  if (!port || position === '' || position === undefined) throw new Refusal(7003, `there is no port ${position}`);
  return port;
};

/** Whether a cable leads from that port back into the network. */
export const isLooped = (device: Device, position: number): boolean =>
  device.documents.loop === device.ports[position]?.name;

/** Returns the ports for a port number: a single one, or the members of a group. */
export const positionsAt = (device: Device, position: unknown): number[] => {
  const group = Number(position) - device.ports.length + 1;
  if (group >= 1 && group <= MAX_GROUPS) return switchSettingsOf(device).groups[group] ?? [];
  portAt(device, position);
  return [Number(position)];
};

/** Returns the cloud's name of a port: "Gi5", or "Ag2" for a group. */
export const portNameOf = (device: Device, position: number): string =>
  device.ports[position]?.name ?? `Ag${position - device.ports.length + 1}`;
export const positionOf = (device: Device, name: string): number => {
  const group = Number(/^Ag(\d+)$/.exec(name)?.[1]);
  const position = group ? positionOfGroup(device, group) : device.ports.findIndex((port) => port.name === name);
  if (position < 0) throw new Refusal(7003, `there is no port ${name}`);
  return position;
};

/** Returns the port numbers of the groups that have members. */
export const positionsOfGroups = (device: Device): number[] =>
  Object.entries(switchSettingsOf(device).groups).flatMap(([group, { length }]) =>
    length ? [positionOfGroup(device, Number(group))] : [],
  );

const SILENCE_MS = 4000;
const MAX_GROUP_MEMBERS = 8;

/** Replaces the groups of ports. The switch then answers nothing for some seconds, not even this command. */
export const setPortGroups = (world: World, device: Device, groups: Record<number, number[]>) => {
  const members = Object.values(groups).flat();
  for (const position of members) portAt(device, position);
  if (new Set(members).size < members.length) throw new Refusal(7401, 'a port can be in one group only');
  if (Object.keys(groups).some((group) => !(Number(group) >= 1 && Number(group) <= MAX_GROUPS)))
    throw new Refusal(7402, 'no such group');
  if (Object.values(groups).some(({ length }) => length > MAX_GROUP_MEMBERS))
    throw new Refusal(7403, 'too many members');
  switchSettingsOf(device).groups = groups;
  device.documents.silentUntil = world.clock.now() + SILENCE_MS;
};

const COPPER = 1;
const FIBRE = 2;

/** Tells whether a port takes fibre and copper, as the first two fibre ports of a managed switch do. */
export const hasTwoMedia = (device: Device, position: number): boolean => {
  const first = device.ports.findIndex(({ name }) => name.endsWith('F'));
  return device.productType !== 'LOQ' && first >= 0 && position >= first && position < first + 2;
};
export const mediumOf = (device: Device, position: number): number =>
  switchSettingsOf(device).notes[position]?.media_type ?? (device.ports[position]?.name.endsWith('F') ? FIBRE : COPPER);
export const setMedium = (device: Device, position: number, medium: unknown) => {
  if (Number(medium) === mediumOf(device, position)) return;
  if (!hasTwoMedia(device, position)) throw new Refusal(7302, 'the port has one medium only');
  switchSettingsOf(device).notes[position] = {
    ...switchSettingsOf(device).notes[position],
    media_type: Number(medium),
  };
};

/** `speed` is in Mbps or "auto". 10 Mbps in full duplex is for long cables, of copper only. */
export const setSpeed = (device: Device, position: number, speed: string, duplex?: 'full' | 'half') => {
  const port = portAt(device, position);
  const newDuplex = duplex ?? port.duplex;
  if (speed === '10' && newDuplex === 'full' && mediumOf(device, position) === FIBRE)
    throw new Refusal(7300, 'fibre ports have no long reach');
  Object.assign(port, { setSpeed: speed, duplex: newDuplex });
};

export const isUplink = (device: Device, port: Port) => !!device.parentSn && port.linkedTo === device.parentSn;

/** The VLANs that a port carries, its native one among them. */
export const vlansOf = ({ vlan, tagged }: Port) => [...new Set([vlan, ...tagged])].sort((a, b) => a - b);

/** Returns the numbers in a text such as "1,10-12". */
export const parseNumbers = (text: unknown): number[] =>
  `${text ?? ''}`
    .split(',')
    .filter(Boolean)
    .flatMap((part) => {
      const [first = 0, last = first] = part.split('-').map(Number);
      return Array.from({ length: last - first + 1 }, (_, i) => first + i);
    });

export const rangesTextOf = (numbers: number[]): string => {
  const ranges: number[][] = [];
  for (const number of [...numbers].sort((a, b) => a - b)) {
    const range = ranges.at(-1);
    if (range && number === (range[1] ?? 0) + 1) range[1] = number;
    else ranges.push([number, number]);
  }
  return ranges.map(([first, last]) => (first === last ? first : `${first}-${last}`)).join(',');
};

/** Returns the VLANs of a port in the fields of the cloud. */
export const vlanFieldsOf = (port: Port) => {
  const vlans = vlansOf(port);
  return { type: vlans.length > 1 ? 'Trunk' : 'Access', vlan: port.vlan, vlanList: rangesTextOf(vlans) };
};

/** `errorIfExists`: the error code for an existing VLAN, in which the cloud and the devices differ. */
export const addVlan = (device: Device, vlan: number, errorIfExists: number) => {
  const { vlans } = switchSettingsOf(device);
  if (!(vlan >= 1 && vlan <= 4094)) throw new Refusal(7501, 'VLAN id out of range');
  if (vlans.includes(vlan)) throw new Refusal(errorIfExists, 'VLAN exists');
  if (vlans.length >= (MAX_VLANS[device.productType as 'LOQ'] ?? 16)) throw new Refusal(7502, 'too many VLANs');
  vlans.push(vlan);
  vlans.sort((a, b) => a - b);
};

/** Tells whether a VLAN has an interface of its own. It can't be removed then. */
export const isRouted = (device: Device, vlan: number) =>
  switchSettingsOf(device).interfaces.some(({ iftype, vlanid }) => iftype === 'svi' && Number(vlanid) === vlan);

/** Removes a VLAN. On a managed switch, trunks still name it. */
export const removeVlan = (device: Device, vlan: number) => {
  if (vlan === 1) throw new Refusal(7503, 'VLAN 1 stays');
  const state = switchSettingsOf(device);
  if (isRouted(device, vlan)) throw new Refusal(7508, 'an interface uses the VLAN');
  state.vlans = state.vlans.filter((otherVlan) => otherVlan !== vlan);
  for (const port of device.ports) {
    if (device.productType === 'LOQ') port.tagged = port.tagged.filter((otherVlan) => otherVlan !== vlan);
    if (port.vlan === vlan) port.vlan = 1;
  }
};

/** Sets the VLANs of ports and groups. On managed switches, `permittedVlans` may name VLANs that don't exist yet. */
export const setVlans = (device: Device, positions: number[], nativeVlan: number, permittedVlans: number[]) => {
  if (!positions.length) throw new Refusal(7505, 'the ports are missing');
  const knownVlans = switchSettingsOf(device).vlans;
  const namedVlans = device.productType === 'LOQ' ? [nativeVlan, ...permittedVlans] : [nativeVlan];
  if (!namedVlans.every((vlan) => knownVlans.includes(vlan))) throw new Refusal(7504, 'no such VLAN');
  for (const position of positions.flatMap((otherPosition) => positionsAt(device, otherPosition))) {
    const port = portAt(device, position);
    port.vlan = nativeVlan;
    port.tagged = permittedVlans.filter((vlan) => vlan !== nativeVlan);
  }
};

const deviceAtPort = (world: World, port: Port) =>
  world.devices.find(({ serialNumber }) => serialNumber === port.linkedTo);

const setDeviceOnline = (world: World, port: Port, isOn: boolean) => {
  const device = deviceAtPort(world, port);
  if (!device || device.status === 'NEVER_ON') return;
  if (isOn && device.status === 'OFF') restart(world, device, 30);
  device.status = isOn ? 'ON' : 'OFF';
  port.up = isOn;
};

export const enablePort = (world: World, port: Port, isOn: boolean) => {
  if (port.enabled === isOn) return;
  port.enabled = isOn;
  setDeviceOnline(world, port, isOn);
};

const DEVICE_WATTS = 6.4;

/** Returns the power that the switch can supply to all its ports, and the present power, in watts. */
export const powerOf = ({ ports }: Device) => {
  const count = ports.filter(({ poe }) => poe).length;
  return { most: count > 8 ? 370 : count ? 110 : 0, used: ports.reduce((sum, { power }) => sum + power, 0) };
};

export const setPower = (world: World, port: Port, isOn: boolean) => {
  if (!port.poe) throw new Refusal(7301, 'the port gives no power');
  if (port.poeEnabled === isOn) return;
  port.poeEnabled = isOn;
  const isPowered = /^(KIV|HUX|AP|PYK)$/.test(deviceAtPort(world, port)?.productType ?? '');
  if (!isPowered) return;
  port.power = isOn ? DEVICE_WATTS : 0;
  setDeviceOnline(world, port, isOn);
};

const START_SECONDS = 30;

/**
 * Switches the power of a port off and on again, which restarts the device or camera there. Does nothing if nothing
 * draws power there. Throws if the port can't supply power, or if the user has switched that off.
 */
export const cyclePower = (world: World, port: Port) => {
  if (!port.poe || !port.poeEnabled) throw new Refusal(7301, 'the port gives no power');
  if (!port.power) return;
  const device = deviceAtPort(world, port);
  if (device) {
    // That ends the fault of a device that has hung.
    if (device.documents.fault) device.status = 'ON';
    delete device.documents.fault;
    restart(world, device, START_SECONDS);
  }
  const camera = world.clients.find(({ mac }) => mac === port.linkedTo);
  if (!camera) return;
  const setCameraOn = (isOn: boolean) => {
    camera.online = isOn;
    port.up = isOn;
  };
  setCameraOn(false);
  world.clock.after(START_SECONDS * 1000, () => setCameraOn(true));
};

/** Returns the traffic of a port: bit/s now, bytes and packets so far. */
export const trafficOf = (world: World, device: Device, port: Port) => {
  if (!port.up || !port.enabled) return { rx: 0, tx: 0, rxBytes: 0, txBytes: 0, rxGood: 0, txGood: 0 };
  const position = device.ports.indexOf(port) + 1;
  const seconds = Math.floor((world.clock.now() - device.startTime) / 1000);
  const [rx, tx] = [position * 24_000, position * 96_000];
  const [rxBytes, txBytes] = [(rx / 8) * seconds, (tx / 8) * seconds];
  return { rx, tx, rxBytes, txBytes, rxGood: Math.floor(rxBytes / 900), txGood: Math.floor(txBytes / 900) };
};

/** Returns the devices and clients behind a switch, with their ports. */
export const macsBehind = (world: World, device: Device): { mac: string; port: number; product: string }[] =>
  device.ports.flatMap((port, position) => {
    if (!port.up || !port.linkedTo) return [];
    const linkedDevice = deviceAtPort(world, port);
    return [{ mac: linkedDevice?.mac ?? port.linkedTo, port: position, product: linkedDevice?.productType ?? '' }];
  });

const CABLE_TEST_MS = 5000;

export const testCables = (world: World, device: Device, ports: number[]) => {
  switchSettingsOf(device).cables = { since: world.clock.now(), ports };
};
export const isCableTestDone = (world: World, device: Device) => {
  const { since, ports } = switchSettingsOf(device).cables;
  return world.clock.now() - since >= ports.length * CABLE_TEST_MS;
};
/** Returns "normal" or "open", unless the port's notes say otherwise. */
export const cableStatusOf = (device: Device, position: number): string =>
  switchSettingsOf(device).notes[position]?.cable ?? (device.ports[position]?.up ? 'normal' : 'open');
