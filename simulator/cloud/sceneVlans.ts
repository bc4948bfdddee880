import { countAddresses } from '../addresses';
import { logChange } from '../changeLog';
import { demandWriting, devicesOf, networkOf } from '../cloudWorld';
import { runCommand } from '../device/webApi';
import { Refusal, route } from '../routes';
import { isSwitch, parseNumbers, switchSettingsOf, vlanFieldsOf } from '../site/switches';
import type { Device, Doc, Network, World } from '../world';
import { gatewayOf, INNER_VLAN, isGateway, poolsOf, readDocument } from './smartScene';

// A network's VLANs with their address pools. They are interfaces of the gateway; what only the cloud keeps is in the
// network's documents `vlanNames`, `vlanMacs`, `vlanDns` and `switchPools`, each by VLAN.

const VLANS = '/service/api/smartscene/network/vlandhcpconf';

const isDefaultVlan = (vlan: unknown) => Number(vlan) === 1 || Number(vlan) === INNER_VLAN;

route('GET', VLANS, (request) => {
  const network = networkOf(request, request.query.group_id);
  const isPlanned = ({ vlanId, dhcpPoolEnable }: Doc) => dhcpPoolEnable || network.documents.vlanNames?.[vlanId];
  const pools = poolsOf(request.world, network);
  return { data: request.query.all_intf_ips === 'true' ? pools : pools.filter(isPlanned) };
});

/** Writes a document of a device, such as "network", through its web API. Throws if the device refuses it. */
export const saveDocument = (world: World, device: Device, method: string, module: string, data: Doc) => {
  const { code, error } = runCommand(world, device, method, { module, data });
  if (code) throw new Refusal(code, error);
};

/** Returns the network's gateway. Throws if there is none. */
const demandGateway = (world: World, network: Network): Device => {
  const gateway = gatewayOf(world, network);
  if (!gateway) throw new Refusal(37006, 'There is no gateway');
  return gateway;
};

/** Returns the first address of an interface's subnet. */
const subnetOf = ({ ipaddr, netmask }: Doc) => {
  const mask = `${netmask}`.split('.').map(Number);
  return `${ipaddr}`
    .split('.')
    .map((part, i) => Number(part) & (mask[i] ?? 0))
    .join('.');
};

/** Returns the gateway's interface for a pool, from the fields `sw…` or `gw…`, whichever have addresses. */
export const interfaceOf = (pool: Doc): Doc => {
  const side = pool.swSviIpAddr ? 'sw' : 'gw';
  const [start, end] = [pool[`${side}DhcpIpStart`], pool[`${side}DhcpIpEnd`]];
  const hasPool = pool.dhcpPoolEnable && start && end;
  return {
    vlanid: `${pool.vlanId}`,
    ipaddr: pool[`${side}SviIpAddr`] ?? '',
    netmask: pool[`${side}SviMask`] ?? '255.255.255.0',
    ipstart: hasPool ? start : '',
    limit: hasPool ? `${countAddresses(start, end)}` : '0',
    leasetime: '480',
    ignore: hasPool ? '0' : '1',
  };
};

/** Keeps something about a VLAN in one of the network's documents. */
const keepForVlan = (network: Network, name: string, vlan: unknown, value: unknown) => {
  network.documents[name] = { ...network.documents[name], [`${vlan}`]: value || undefined };
};

/** Returns the devices that can give out addresses: the gateway and the managed switches. */
const addressServersOf = (world: World, network: Network) =>
  devicesOf(world, network).filter((device) => isGateway(device) || device.productType === 'FEP');

/** Keeps what the interface has no fields for. If a pool on a switch names none, the first managed switch gets it. */
export const keepPool = (world: World, network: Network, pool: Doc) => {
  const { vlanId, desc, vuxLanMac, swSviIpAddr, swDhcpPoolSn, swDns, gwDns } = pool;
  const findSwitch = () => addressServersOf(world, network).find((device) => !isGateway(device))?.serialNumber;
  keepForVlan(network, 'vlanNames', vlanId, desc);
  keepForVlan(network, 'vlanMacs', vlanId, vuxLanMac);
  keepForVlan(network, 'vlanDns', vlanId, swSviIpAddr ? swDns : gwDns);
  keepForVlan(network, 'switchPools', vlanId, swSviIpAddr && (swDhcpPoolSn || findSwitch()));
};

/** Forgets all that the network's documents have about a VLAN. */
export const forgetPool = (network: Network, vlan: unknown) => {
  for (const name of ['vlanNames', 'vlanMacs', 'vlanDns', 'switchPools']) keepForVlan(network, name, vlan, undefined);
};

route('POST', VLANS, (request) => {
  const { world, body: pool } = request;
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  const gateway = demandGateway(world, network);
  const { vlanId } = pool;
  if (!(vlanId > 1 && vlanId <= 4094) || isDefaultVlan(vlanId)) throw new Refusal(37022, `VLAN ${vlanId} can't be set`);
  const newInterface = interfaceOf(pool);
  const settings = readDocument(world, gateway, 'network');
  const otherInterfaces = (settings.lan as Doc[]).filter(({ vlanid }) => `${vlanid}` !== newInterface.vlanid);
  const clashingInterface = otherInterfaces.find(
    (otherInterface) =>
      newInterface.ipaddr && otherInterface.ipaddr && subnetOf(otherInterface) === subnetOf(newInterface),
  );
  if (clashingInterface) throw new Refusal(37021, `The addresses are those of VLAN ${clashingInterface.vlanid}`);
  saveDocument(world, gateway, 'devConfig.set', 'network', { ...settings, lan: [...otherInterfaces, newInterface] });
  keepPool(world, network, pool);
  logChange(world, network, [gateway], 'VLAN', `VLAN ${vlanId}`);
  return {};
});

/**
 * Shows the present VLANs and remarks of those ports of a switch that the cloud has just written. What was changed at
 * the switch itself, the cloud knows only when it next collects the ports.
 */
export const showWrittenPorts = ({ documents, ports }: Device, isWritten: (row: Doc) => boolean) => {
  for (const row of documents.cloudPorts ?? []) {
    const port = ports[row.port];
    if (port && isWritten(row)) Object.assign(row, vlanFieldsOf(port), { description: port.alias });
  }
};

/** Takes the gateway's ports out of a VLAN. Those that were untagged there go back to the default LAN. */
const removeVlanFromGateway = (world: World, gateway: Device, vlan: number) => {
  const rows: Doc[] = readDocument(world, gateway, 'vlan_port').list ?? [];
  const removedRow = rows.find(({ vlanid }) => Number(vlanid) === vlan);
  if (!removedRow) return;
  // The marks of the ports: "-1" is untagged.
  const addFreePorts = (marks: string[]) => marks.map((mark, i) => (removedRow.port[i] === '-1' ? '-1' : mark));
  const list = rows
    .filter((row) => row !== removedRow)
    .map((row) => (Number(row.vlanid) === INNER_VLAN ? { ...row, port: addFreePorts(row.port) } : row));
  saveDocument(world, gateway, 'devSta.set', 'vlan_port', { list });
};

/** Removes a VLAN from a switch. Ports that were untagged there go back to VLAN 1. */
const removeVlanFromSwitch = (device: Device, vlan: number) => {
  const settings = switchSettingsOf(device);
  settings.vlans = settings.vlans.filter((otherVlan) => otherVlan !== vlan);
  for (const port of device.ports) {
    port.tagged = port.tagged.filter((otherVlan) => otherVlan !== vlan);
    if (port.vlan === vlan) port.vlan = 1;
  }
  showWrittenPorts(device, ({ vlanList }) => parseNumbers(vlanList).includes(vlan));
};

route('DELETE', VLANS, (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.group_id);
  const gateway = demandGateway(world, network);
  const vlan = Number(request.body.vlanId);
  if (isDefaultVlan(vlan)) throw new Refusal(37023, 'The default LAN stays');
  const settings = readDocument(world, gateway, 'network');
  const lan = (settings.lan as Doc[]).filter(({ vlanid }) => Number(vlanid) !== vlan);
  saveDocument(world, gateway, 'devConfig.set', 'network', { ...settings, lan });
  removeVlanFromGateway(world, gateway, vlan);
  for (const device of devicesOf(world, network).filter(isSwitch)) removeVlanFromSwitch(device, vlan);
  forgetPool(network, vlan);
  const { vlanAcl } = network.documents;
  if (vlanAcl) {
    for (const name of ['rejectWanVlanIds', 'rejectLanVlanIds']) {
      vlanAcl[name] = (vlanAcl[name] ?? []).filter((otherVlan: number) => otherVlan !== vlan);
    }
  }
  logChange(world, network, [gateway], 'VLAN', `VLAN ${vlan}`);
  return {};
});

/** The devices that can give out addresses, managed switches among them. */
route('GET', '/service/api/sceneconfv2/:groupId/getdhcpabilitydevs', (request) => ({
  data: addressServersOf(request.world, networkOf(request, request.params.groupId)).map(({ serialNumber }) => ({
    serialNumber,
  })),
}));

/** Refuses VLANs that an Internet line uses. */
route('POST', '/service/api/smartscene/network/action/check_allow_vlan_add', (request) => {
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  const gateway = gatewayOf(request.world, network);
  const lines: Doc[] = (gateway && readDocument(request.world, gateway, 'network').wan) || [];
  const wantedVlans = [request.body].flat().map(String);
  const lineWithVlan = lines.find(({ vlanid }) => vlanid && wantedVlans.includes(`${vlanid}`));
  if (lineWithVlan) throw new Refusal(37020, `VLAN ${lineWithVlan.vlanid} belongs to an Internet line`);
  return {};
});
