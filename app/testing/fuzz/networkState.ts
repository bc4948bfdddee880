import { gatewayOf, poolsOf, portVlansOf, readDocument, ssidsOf } from '../../../simulator/cloud/smartScene';
import { lanOfNetwork } from '../../../simulator/cloudWorld';
import { lineAt } from '../../../simulator/internetLines';
import { GUEST_WLAN_ID } from '../../../simulator/site/make';
import { isSwitch, switchSettingsOf } from '../../../simulator/site/switches';
import type { Device, Doc, Network, Port, World } from '../../../simulator/world';

// The settings of a network's devices. They are read from the simulated world, never through the application.

/** In kbit/s for all clients together. `isShare` is false for a guarantee. */
export type Limit = { first: string; last: string; down: number; up: number; isShare: boolean };

export type Vlan = {
  vlan: number;
  name: string;
  address: string;
  mask: string;
  /** The first address that it gives out; empty if it gives none. */
  first: string;
  last: string;
  /** Its untagged ports, such as "Office switch Gi5". */
  cables: string[];
};

export type Wifi = {
  id: number;
  name: string;
  password: string;
  vlan: number;
  isGuests: boolean;
  /** The clients that alone may join it, or may not. */
  listed: string;
  /** The Wi-Fi's name on its login page; empty without a page. */
  page: string;
  hasPoster: boolean;
  settings: Doc;
};

/** A port between the gateway and an access point, and whether it lets a VLAN through. */
type Passage = { port: string; passes: (vlan: number) => boolean };

export type NetworkState = {
  wifis: Wifi[];
  /** Empty if the router isn't one of the project's devices. */
  vlans: Vlan[];
  /** The gateway's LAN ports, each with the VLANs in which it is untagged. */
  lanPorts: { name: string; vlans: number[] }[];
  /** Ports in the default VLAN, such as "gateway LAN2". */
  free: string[];
  /** The ways from the gateway to the access points. */
  ways: { to: string; passages: Passage[] }[];
  limits: Limit[];
  /** Whether limits are on. */
  isLimiting: boolean;
  /** VLANs that can't reach the others. */
  closed: number[];
  /** Whether only clients with a bound address are let in. */
  isStrict: boolean;
  /** How many ranges its addresses are divided into. */
  ranges: number;
  /** Ranges of addresses for which applications are blocked. */
  blocked: { first: string; last: string }[];
  /** Networks that use only one Internet line: the gateway's address in them, and the line. */
  routed: { ip: string; line: string }[];
  /** Which protections are on at each switch, by its name. */
  guards: Record<string, string>;
  /** How many Internet lines the gateway has. */
  lines: number;
  /** The VLANs that access points pass on at their own ports, as for television. */
  passedOn: number[];
  /** The project's type. */
  purpose?: string;
};

/** Names a wired network apart from a Wi-Fi, which may have the same name. */
export const asCables = (name: string) => `${name} (cables)`;

const INTERNAL_DEFAULT_VLAN = 233;
/** Returns 1 for the default VLAN, which has two numbers. */
const plainVlanOf = (vlan: unknown) => (!Number(vlan) || Number(vlan) === INTERNAL_DEFAULT_VLAN ? 1 : Number(vlan));

const passageAt = (device: Device, port: Port): Passage => ({
  port: `${device.hostName} ${port.name}`,
  passes: (vlan) => {
    const { vlanMode, vlans } = switchSettingsOf(device);
    return vlanMode === 'FOOL' || (vlans.includes(vlan) && port.tagged.includes(vlan) && port.vlan !== vlan);
  },
});

const wayTo = ({ devices }: World, point: Device): Passage[] => {
  const parent = devices.find(({ serialNumber }) => serialNumber === point.parentSn);
  if (!parent || !isSwitch(parent)) return [];
  const linked = [point.serialNumber, parent.parentSn];
  const ports = parent.ports.filter(({ linkedTo }) => linkedTo && linked.includes(linkedTo));
  return [...wayTo({ devices } as World, parent), ...ports.map((port) => passageAt(parent, port))];
};

const guardsOf = (device: Device) => {
  const { guard, snooping } = switchSettingsOf(device);
  return [guard.enable && 'loops', snooping.enable && 'addresses'].filter(Boolean).join(' and ') || 'nothing';
};

/** Returns the gateway's LAN ports, each with the VLANs in which it is untagged. */
const lanPortsOf = (world: World, gateway: Device): NetworkState['lanPorts'] => {
  const table = portVlansOf(world, gateway);
  const lanInterfaces = gateway.ports.filter(({ name }) => name.startsWith('LAN') && !lineAt(gateway, name));
  return lanInterfaces.map((_, index) => ({
    name: `LAN${index}`,
    vlans: table.flatMap(({ vlan, port }) => (Number(port[index]) === -1 ? [plainVlanOf(vlan)] : [])),
  }));
};

/**
 * Returns the untagged ports of a VLAN at the gateway and the switches, such as "gateway LAN2" or "Office switch Gi5".
 */
const cablesIn = (vlan: number, lanPorts: NetworkState['lanPorts'], devices: Device[]): string[] => {
  const atGateway = lanPorts.filter(({ vlans }) => vlans.includes(vlan)).map(({ name }) => `gateway ${name}`);
  const switches = devices.filter((device) => isSwitch(device) && switchSettingsOf(device).vlanMode === 'MANAGE');
  const atSwitches = switches.flatMap(({ hostName, ports }) =>
    ports.filter((port) => port.vlan === vlan).map((port) => `${hostName} ${port.name}`),
  );
  return [...atGateway, ...atSwitches];
};

/** Returns the Wi-Fis with all that belongs to them: allowed clients, login page, poster. */
const wifisOf = (world: World, network: Network): Wifi[] => {
  const filters: Doc[] = lanOfNetwork(world, network.lnid)?.documents.ssidMacFilter?.list ?? [];
  const filterTextOf = (wlanId: unknown) =>
    filters
      .filter((entry) => `${entry.wlanId}` === `${wlanId}`)
      .flatMap(({ type, macList = [] }) => macList.map(({ mac }: Doc) => `${type} ${mac}`))
      .join(', ');
  const { portal = {}, posters = [] } = network.documents;
  return ssidsOf(world, network).map(
    ({ wlanId, ssidName, password = '', encryptionMode, vlanId, id: _, ...settings }: Doc) => ({
      id: Number(wlanId),
      name: ssidName,
      password: encryptionMode === 'open' ? '' : password,
      vlan: plainVlanOf(vlanId),
      isGuests: Number(wlanId) === GUEST_WLAN_ID,
      listed: filterTextOf(wlanId),
      page: portal[wlanId]?.portalId ? portal[wlanId].ssid : '',
      hasPoster: posters.some((entry: Doc) => Number(entry.wlanId) === Number(wlanId)),
      // The defaults of fields that a Wi-Fi leaves out.
      settings: { mode: 'ap', fowardType: 'bridge', ...settings },
    }),
  );
};

const limitsOf = ({ documents }: Network): Limit[] =>
  ((documents.flowPolicies ?? []) as Doc[])
    .filter(({ isEnable }) => isEnable)
    .map(({ ipStart, ipEnd, mode, ...rates }) => ({
      first: ipStart,
      last: ipEnd,
      isShare: mode !== 'per_ip',
      down: mode === 'per_ip' ? rates.minAllDownRate : rates.maxAllDownRate,
      up: mode === 'per_ip' ? rates.minAllUpRate : rates.maxAllUpRate,
    }));

/** Returns the ranges of addresses for which the gateway blocks applications. */
const blockedRangesOf = (gateway: Device): NetworkState['blocked'] => {
  const policies: Doc[] = gateway.documents.appPolicies ?? [];
  const slots: string[] = policies.flatMap(({ ip_slots = [] }) => ip_slots);
  return slots.map((slot) => {
    const [first = '', last = first] = slot.split('-');
    return { first, last };
  });
};

/**
 * Returns the settings of a network as its simulated devices and the cloud have them. `lnid` is the network's id on the
 * phone.
 */
export const networkStateOf = (world: World, lnid: string): NetworkState => {
  const network = world.networks.find((otherNetwork) => otherNetwork.lnid === lnid);
  if (!network) throw new Error(`There is no network ${lnid}.`);
  const gateway = gatewayOf(world, network);
  const devices = world.devices.filter(({ networkId }) => networkId === lnid);
  const lanPorts = gateway ? lanPortsOf(world, gateway) : [];
  const vlans = poolsOf(world, network).map((pool): Vlan => {
    const side = pool.swSviIpAddr ? 'sw' : 'gw';
    const vlan = plainVlanOf(pool.vlanId);
    return {
      vlan,
      name: pool.desc,
      address: pool[`${side}SviIpAddr`] ?? '',
      mask: pool[`${side}SviMask`] ?? '',
      first: pool[`${side}DhcpIpStart`] ?? '',
      last: pool[`${side}DhcpIpEnd`] ?? '',
      cables: vlan === 1 ? [] : cablesIn(vlan, lanPorts, devices),
    };
  });
  const accessPoints = devices.filter(
    ({ productType, status }) => /^(KIV|HUX|AP)$/.test(productType) && status === 'ON',
  );
  const { vlanAcl, policyRoutes = [], apLanVlans = [] } = network.documents;
  return {
    wifis: wifisOf(world, network),
    free: cablesIn(1, lanPorts, devices),
    vlans,
    lanPorts,
    ways: accessPoints.map((accessPoint) => ({ to: accessPoint.hostName, passages: wayTo(world, accessPoint) })),
    limits: limitsOf(network),
    isLimiting: !!gateway && readDocument(world, gateway, 'flowctrl').tcSwitch === 'on',
    closed: (vlanAcl?.rejectLanVlanIds ?? []).map(plainVlanOf),
    isStrict: !!gateway?.documents.refusesUnbound,
    ranges: network.documents.ipRanges?.length ?? 0,
    blocked: gateway ? blockedRangesOf(gateway) : [],
    routed: policyRoutes.map(({ lanIp, wanAlias }: Doc) => ({ ip: lanIp, line: wanAlias })),
    guards: Object.fromEntries(devices.filter(isSwitch).map((device) => [device.hostName, guardsOf(device)])),
    lines: gateway?.ports.filter(({ name }) => lineAt(gateway, name)).length ?? 0,
    passedOn: apLanVlans.map(({ vlanId }: Doc) => plainVlanOf(vlanId)),
    purpose: network.sceneType,
  };
};

/** Sorts the fields of an object, because their order doesn't matter. */
const inOrder = (_: string, value: unknown) =>
  value && typeof value === 'object' && !Array.isArray(value)
    ? Object.fromEntries(Object.entries(value).sort(([one], [other]) => one.localeCompare(other)))
    : value;
const linesOf = (value: unknown): string[] => [value].flat().map((element) => JSON.stringify(element, inOrder));

/** Returns the differences between two networks, one per line. */
export const differencesOf = (wanted: NetworkState, found: NetworkState): string[] =>
  (Object.keys(wanted) as (keyof NetworkState)[]).flatMap((name) => {
    const [was, is] = [linesOf(wanted[name]), linesOf(found[name])];
    return [
      ...was.filter((wa) => !is.includes(wa)).map((wa) => `${name} lacks ${wa}`),
      ...is.filter((one) => !was.includes(one)).map((one) => `${name} has ${one}, which is too much`),
    ];
  });
