import { addressAfter } from '../addresses';
import { deviceOf, devicesOf, lanOfNetwork, networkOf, onlineDevice, onlineStatus, writable } from '../cloudWorld';
import { portsInOrder } from '../device/gatewayPorts';
import { runCommand } from '../device/webApi';
import { Refusal, route } from '../routes';
import { isSwitch, switching } from '../site/switches';
import { unmanagedIn } from '../unmanaged';
import type { Device, Doc, Network, SsidEntry, World } from '../world';

const at = (start: string, last: number) => start.replace(/\d+$/, `${last}`);

export const isGateway = ({ productType }: Device) => /^(VUX|VU|ZOQ|GATEWAY)$/.test(productType);

export const document = (world: World, device: Device, module: string): Doc =>
  runCommand(world, device, 'devConfig.get', { module }).data ?? {};

export const gatewayOf = (world: World, network: Network): Device | undefined =>
  devicesOf(world, network).find(isGateway);

export const ssidsOf = (world: World, { lnid }: Network): SsidEntry[] =>
  lanOfNetwork(world, lnid)?.documents.wireless?.ssidList ?? [];

export const INNER_VLAN = 233;

/** Returns for each VLAN the marks of the gateway's LAN ports: "-1" untagged, "1" tagged, "0" no member. */
export const portVlansOf = (world: World, device: Device): { vlan: number; port: string[] }[] => {
  const ports = portsInOrder(device);
  const isLan = (_: unknown, i: number) => ports[i]?.name === 'LAN';
  const rows: Doc[] = document(world, device, 'vlan_port').list ?? [];
  return rows.map(({ vlanid, port }) => ({ vlan: Number(vlanid), port: port.filter(isLan) }));
};

/** Returns the switches with ports in a VLAN, and the unmanaged devices at such ports. */
const wiredIn = (world: World, network: Network, gateway: Device, vlan: number) => {
  const switches = devicesOf(world, network).filter(
    (device) => isSwitch(device) && switching(device).vlanMode !== 'FOOL',
  );
  const marks = portVlansOf(world, gateway).find((row) => row.vlan === (vlan === 1 ? INNER_VLAN : vlan))?.port ?? [];
  const swPortVlanSns = switches.filter(({ ports }) => ports.some((port) => port.vlan === vlan));
  const isIn = ({ parentSn, parentPortId }: Doc) => {
    if (parentSn === gateway.serialNumber) return marks[parentPortId - 1] === '-1';
    return switches.find(({ serialNumber }) => serialNumber === parentSn)?.ports[parentPortId - 1]?.vlan === vlan;
  };
  return {
    swPortVlanSns: swPortVlanSns.map(({ serialNumber }) => serialNumber),
    virtualSns: unmanagedIn(world, network)
      .filter(isIn)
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
 * Returns the VLANs of a network with their address pools: the gateway's interfaces, and the VLANs that only a Wi-Fi uses.
 * The network's document `switchPools` names the switches that give out addresses, by VLAN.
 */
export const poolsOf = (world: World, network: Network): Doc[] => {
  const gateway = gatewayOf(world, network);
  if (!gateway) return [];
  const interfaces: Doc[] = document(world, gateway, 'network').lan ?? [];
  const ssids = ssidsOf(world, network);
  const { vlanNames = {}, vlanMacs = {}, vlanDns = {}, switchPools = {} } = network.documents;
  const isMissing = ({ vlanId }: Doc) => vlanId && !interfaces.some(({ vlanid }) => `${vlanid}` === `${vlanId}`);
  const isTaken = (ip: string) => interfaces.some(({ ipaddr }) => at(`${ipaddr}`, 1) === ip);
  const given = wifiRanges.get(network) ?? new Map<string, string>();
  wifiRanges.set(network, given);
  const missing = [...new Set(ssids.filter(isMissing).map(({ vlanId }) => `${vlanId}`))].map((vlanid) => {
    const usual = `192.168.${vlanid}.1`;
    const known = given.get(vlanid) ?? usual;
    const ipaddr = isTaken(known) ? `172.16.${vlanid}.1` : known;
    given.set(vlanid, ipaddr);
    return { vlanid, ipaddr, netmask: '255.255.255.0', ipstart: at(ipaddr, 2), limit: '253', ignore: '0' };
  });
  return [...interfaces, ...missing].map(({ vlanid, ipaddr, netmask, ipstart, limit, ignore }) => {
    const users = ssids.filter(({ vlanId }) => `${vlanId || 1}` === `${vlanid}`);
    const hasPool = ignore !== '1';
    const onSwitch: string | undefined = switchPools[vlanid];
    const side = onSwitch ? 'sw' : 'gw';
    const { hasPorts, ...wired } = wiredIn(world, network, gateway, Number(vlanid));
    return {
      vlanId: Number(vlanid),
      desc: vlanNames[vlanid] ?? users[0]?.ssidName ?? 'LAN',
      networkType: useOf(users.length > 0, hasPorts),
      dhcpPoolEnable: hasPool,
      vuxLanMac: vlanMacs[vlanid] ?? '',
      [`${side}SviIpAddr`]: ipaddr,
      [`${side}SviMask`]: netmask,
      [`${side}Dns`]: vlanDns[vlanid] ?? ipaddr,
      [`${side}DhcpIpStart`]: hasPool ? ipstart : '',
      [`${side}DhcpIpEnd`]: hasPool ? addressAfter(ipstart, Number(limit) - 1) : '',
      [`${side}DhcpPoolSn`]: onSwitch ?? (hasPool || vlanNames[vlanid] ? gateway.serialNumber : ''),
      ...wired,
    };
  });
};

const MLLB = '/service/api/smartscene/network/kov/mllb';
route('GET', MLLB, (request) => ({
  data: document(request.world, deviceOf(request, request.query.sn), 'mllb').enable === '1' || undefined,
}));
route('POST', MLLB, (request) => {
  const device = writable(request, onlineDevice(request, request.query.sn));
  const currentEntry = document(request.world, device, 'mllb');
  const isOn = request.query.enable === 'true';
  const lines: Doc[] = document(request.world, device, 'network').wan ?? [];
  // The gateway may have got a line since the document was written.
  const isOld = isOn && Number(currentEntry.intf_cnt) !== lines.length;
  const weight_list = lines.map((_, i) => ({ ifname: `wan${i || ''}`, w: 1 }));
  const data = {
    ...currentEntry,
    ...(isOld && { mode: 'weight', intf_cnt: lines.length, weight_list }),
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
  const points = devicesOf(request.world, network).filter(
    (device) => device.productType === 'KIV' && onlineStatus(request.world, device) === 'ON',
  );
  const devConfs = points.slice(0, HALL_PLACES).map(({ serialNumber, hostName }, i) => ({
    locationId: i + 1,
    sn: serialNumber,
    groupId: network.groupId,
    devName: hostName,
  }));
  return { data: { placeMode: 'SQUARE', badStaAvgRate: 80, devConfs: points.length < HALL_PLACES ? [] : devConfs } };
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
