import { addressAfter } from '../addresses';
import {
  demandOnlineDevice,
  demandWritableDevice,
  deviceOf,
  devicesOf,
  lanOfNetwork,
  networkOf,
  onlineStatusOf,
} from '../cloudWorld';
import { numberedPortsOf } from '../device/gatewayPorts';
import { runCommand } from '../device/webApi';
import { Refusal, route } from '../routes';
import { isSwitch, switchSettingsOf } from '../site/switches';
import { unmanagedIn } from '../unmanaged';
import type { Device, Doc, Network, SsidEntry, World } from '../world';

/** Returns the address with another last part. */
const addressWith = (start: string, lastPart: number) => start.replace(/\d+$/, `${lastPart}`);

export const isGateway = ({ productType }: Device) => /^(VUX|VU|ZOQ|GATEWAY)$/.test(productType);

/** Reads a document of a device, such as "network", through its web API. It is empty if the device has none. */
export const readDocument = (world: World, device: Device, module: string): Doc =>
  runCommand(world, device, 'devConfig.get', { module }).data ?? {};

export const gatewayOf = (world: World, network: Network): Device | undefined =>
  devicesOf(world, network).find(isGateway);

export const ssidsOf = (world: World, { lnid }: Network): SsidEntry[] =>
  lanOfNetwork(world, lnid)?.documents.wireless?.ssidList ?? [];

export const INNER_VLAN = 233;

/** Returns for each VLAN the marks of the gateway's LAN ports: "-1" untagged, "1" tagged, "0" no member. */
export const portVlansOf = (world: World, device: Device): { vlan: number; port: string[] }[] => {
  const ports = numberedPortsOf(device);
  const isLan = (_: unknown, i: number) => ports[i]?.name === 'LAN';
  const rows: Doc[] = readDocument(world, device, 'vlan_port').list ?? [];
  return rows.map(({ vlanid, port }) => ({ vlan: Number(vlanid), port: port.filter(isLan) }));
};

/**
 * Returns what is cabled to a VLAN: the switches with ports in it, and the unmanaged devices at such ports. `hasPorts`:
 * whether the gateway or a switch has a port in it.
 */
const wiredMembersOf = (world: World, network: Network, gateway: Device, vlan: number) => {
  const switches = devicesOf(world, network).filter(
    (device) => isSwitch(device) && switchSettingsOf(device).vlanMode !== 'FOOL',
  );
  // The marks of the gateway's ports: "-1" is untagged.
  const gatewayVlan = vlan === 1 ? INNER_VLAN : vlan;
  const marks = portVlansOf(world, gateway).find((portVlan) => portVlan.vlan === gatewayVlan)?.port ?? [];
  const swPortVlanSns = switches.filter(({ ports }) => ports.some((port) => port.vlan === vlan));
  const isInVlan = ({ parentSn, parentPortId }: Doc) => {
    if (parentSn === gateway.serialNumber) return marks[parentPortId - 1] === '-1';
    return switches.find(({ serialNumber }) => serialNumber === parentSn)?.ports[parentPortId - 1]?.vlan === vlan;
  };
  return {
    swPortVlanSns: swPortVlanSns.map(({ serialNumber }) => serialNumber),
    virtualSns: unmanagedIn(world, network)
      .filter(isInVlan)
      .map(({ nodeSn }) => nodeSn),
    hasPorts: marks.includes('-1') || swPortVlanSns.length > 0,
  };
};

const useOf = (isWireless: boolean, isWired: boolean) => {
  if (isWireless) return isWired ? 'ALL' : 'WIRELESS';
  return isWired ? 'WIRED' : 'NO_USED';
};

/** The address of each VLAN that only a Wi-Fi uses. It stays when the LAN moves. */
const wifiRanges = new WeakMap<Network, Map<string, string>>();

/**
 * Returns interfaces for the VLANs that only a Wi-Fi uses, so that the gateway has none. The cloud makes up their
 * addresses.
 */
const wifiInterfacesOf = (network: Network, ssids: SsidEntry[], interfaces: Doc[]): Doc[] => {
  const isMissing = ({ vlanId }: SsidEntry) => vlanId && !interfaces.some(({ vlanid }) => `${vlanid}` === `${vlanId}`);
  const isTaken = (ip: string) => interfaces.some(({ ipaddr }) => addressWith(`${ipaddr}`, 1) === ip);
  const addressesByVlan = wifiRanges.get(network) ?? new Map<string, string>();
  wifiRanges.set(network, addressesByVlan);
  const vlans = new Set(ssids.filter(isMissing).map(({ vlanId }) => `${vlanId}`));
  return [...vlans].map((vlanid) => {
    const formerAddress = addressesByVlan.get(vlanid) ?? `192.168.${vlanid}.1`;
    const ipaddr = isTaken(formerAddress) ? `172.16.${vlanid}.1` : formerAddress;
    addressesByVlan.set(vlanid, ipaddr);
    return { vlanid, ipaddr, netmask: '255.255.255.0', ipstart: addressWith(ipaddr, 2), limit: '253', ignore: '0' };
  });
};

/**
 * Returns the VLANs of a network as the cloud shows them: name, who uses them, and the addresses that they give out.
 * The fields of the addresses begin with "sw" if a switch gives them out, else with "gw". What only the cloud knows is
 * in the network's documents, by VLAN.
 */
export const poolsOf = (world: World, network: Network): Doc[] => {
  const gateway = gatewayOf(world, network);
  if (!gateway) return [];
  const interfaces: Doc[] = readDocument(world, gateway, 'network').lan ?? [];
  const ssids = ssidsOf(world, network);
  const { vlanNames = {}, vlanMacs = {}, vlanDns = {}, switchPools = {} } = network.documents;
  /** Returns a VLAN as the cloud shows it, from the gateway's interface in that VLAN. */
  const poolOf = ({ vlanid, ipaddr, netmask, ipstart, limit, ignore }: Doc): Doc => {
    const ownSsids = ssids.filter(({ vlanId }) => `${vlanId || 1}` === `${vlanid}`);
    const hasPool = ignore !== '1';
    const switchSn: string | undefined = switchPools[vlanid];
    const side = switchSn ? 'sw' : 'gw';
    const { hasPorts, ...wiredMembers } = wiredMembersOf(world, network, gateway, Number(vlanid));
    return {
      vlanId: Number(vlanid),
      desc: vlanNames[vlanid] ?? ownSsids[0]?.ssidName ?? 'LAN',
      networkType: useOf(ownSsids.length > 0, hasPorts),
      dhcpPoolEnable: hasPool,
      vuxLanMac: vlanMacs[vlanid] ?? '',
      [`${side}SviIpAddr`]: ipaddr,
      [`${side}SviMask`]: netmask,
      [`${side}Dns`]: vlanDns[vlanid] ?? ipaddr,
      [`${side}DhcpIpStart`]: hasPool ? ipstart : '',
      [`${side}DhcpIpEnd`]: hasPool ? addressAfter(ipstart, Number(limit) - 1) : '',
      [`${side}DhcpPoolSn`]: switchSn ?? (hasPool || vlanNames[vlanid] ? gateway.serialNumber : ''),
      ...wiredMembers,
    };
  };
  return [...interfaces, ...wifiInterfacesOf(network, ssids, interfaces)].map(poolOf);
};

const MLLB = '/service/api/smartscene/network/kov/mllb';
route('GET', MLLB, (request) => ({
  data: readDocument(request.world, deviceOf(request, request.query.sn), 'mllb').enable === '1' || undefined,
}));
route('POST', MLLB, (request) => {
  const device = demandWritableDevice(request, demandOnlineDevice(request, request.query.sn));
  const before = readDocument(request.world, device, 'mllb');
  const isOn = request.query.enable === 'true';
  const lines: Doc[] = readDocument(request.world, device, 'network').wan ?? [];
  // The gateway may have got a line since the document was written.
  const isOutdated = isOn && Number(before.intf_cnt) !== lines.length;
  const weight_list = lines.map((_, i) => ({ ifname: `wan${i || ''}`, w: 1 }));
  const data = {
    ...before,
    ...(isOutdated && { mode: 'weight', intf_cnt: lines.length, weight_list }),
    enable: isOn ? '1' : '0',
  };
  const { code, error } = runCommand(request.world, device, 'devConfig.set', { module: 'mllb', data });
  if (code) throw new Refusal(code, error);
  return {};
});

const HALL_PLACES = 4;

/** A hall in a hotel, with an access point at each of its places. */
route('GET', '/service/api/highdensitywifi/conf', (request) => {
  const network = networkOf(request, request.query.group_id);
  const accessPoints = devicesOf(request.world, network).filter(
    (device) => device.productType === 'KIV' && onlineStatusOf(request.world, device) === 'ON',
  );
  const devConfs = accessPoints.slice(0, HALL_PLACES).map(({ serialNumber, hostName }, i) => ({
    locationId: i + 1,
    sn: serialNumber,
    groupId: network.groupId,
    devName: hostName,
  }));
  return {
    data: { placeMode: 'SQUARE', badStaAvgRate: 80, devConfs: accessPoints.length < HALL_PLACES ? [] : devConfs },
  };
});

route('GET', '/service/api/highdensitywifi/conf/radio/ssid', (request) => {
  const network = networkOf(request, request.query.group_id);
  const [ssid]: SsidEntry[] = lanOfNetwork(request.world, network.lnid)?.documents.wireless?.ssidList ?? [];
  return {
    data: deviceOf(request, request.query.sn).radios.map(({ radioId, channel, power, bandwidth }) => ({
      radioId,
      channel,
      pwr: power,
      bandwith: bandwidth,
      ssid: ssid?.ssidName ?? '',
    })),
  };
});

/** Keeps what a main device sees around it. */
route('POST', '/service/api/sceneconfv2/neibor/:sn/:type/:same', (request) => {
  const device = deviceOf(request, request.params.sn);
  device.documents.neighbours = request.body;
  return {};
});
