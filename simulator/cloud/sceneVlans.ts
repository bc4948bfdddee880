import { countAddresses } from '../addresses';
import { logChange } from '../changeLog';
import { devicesOf, mayWrite, networkOf } from '../cloudWorld';
import { runCommand } from '../device/webApi';
import { Refusal, route } from '../routes';
import { isSwitch, switching } from '../site/switches';
import type { Device, Doc, Network, World } from '../world';
import { document, gatewayOf, INNER_VLAN, isGateway, poolsOf } from './smartScene';

// A network's VLANs with their address pools. They are interfaces of the gateway; what only the cloud keeps is in the
// network's documents `vlanNames`, `vlanMacs`, `vlanDns` and `switchPools`, each by VLAN.

const VLANS = '/service/api/smartscene/network/vlandhcpconf';

const isDefault = (vlan: unknown) => Number(vlan) === 1 || Number(vlan) === INNER_VLAN;

route('GET', VLANS, (request) => {
  const network = networkOf(request, request.query.group_id);
  const isPlanned = ({ vlanId, dhcpPoolEnable }: Doc) => dhcpPoolEnable || network.documents.vlanNames?.[vlanId];
  const pools = poolsOf(request.world, network);
  return { data: request.query.all_intf_ips === 'true' ? pools : pools.filter(isPlanned) };
});

export const saveDocument = (world: World, device: Device, method: string, module: string, data: Doc) => {
  const { code, error } = runCommand(world, device, method, { module, data });
  if (code) throw new Refusal(code, error);
};

const demandGateway = (world: World, network: Network): Device => {
  const gateway = gatewayOf(world, network);
  if (!gateway) throw new Refusal(37006, 'There is no gateway');
  return gateway;
};

const netOf = ({ ipaddr, netmask }: Doc) => {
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

const keep = (network: Network, name: string, vlan: unknown, value: unknown) => {
  network.documents[name] = { ...network.documents[name], [`${vlan}`]: value || undefined };
};

const servers = (world: World, network: Network) =>
  devicesOf(world, network).filter((device) => isGateway(device) || device.productType === 'FEP');

/** Keeps what the interface has no fields for. If a pool on a switch names none, the first managed switch gets it. */
export const keepPool = (world: World, network: Network, pool: Doc) => {
  const { vlanId, desc, vuxLanMac, swSviIpAddr, swDhcpPoolSn, swDns, gwDns } = pool;
  const aSwitch = () => servers(world, network).find((device) => !isGateway(device))?.serialNumber;
  keep(network, 'vlanNames', vlanId, desc);
  keep(network, 'vlanMacs', vlanId, vuxLanMac);
  keep(network, 'vlanDns', vlanId, swSviIpAddr ? swDns : gwDns);
  keep(network, 'switchPools', vlanId, swSviIpAddr && (swDhcpPoolSn || aSwitch()));
};

export const forgetPool = (network: Network, vlan: unknown) => {
  for (const name of ['vlanNames', 'vlanMacs', 'vlanDns', 'switchPools']) keep(network, name, vlan, undefined);
};

route('POST', VLANS, (request) => {
  const { world, body: pool } = request;
  const network = mayWrite(request, networkOf(request, request.query.group_id));
  const gateway = demandGateway(world, network);
  const { vlanId } = pool;
  if (!(vlanId > 1 && vlanId <= 4094) || isDefault(vlanId)) throw new Refusal(37022, `VLAN ${vlanId} can't be set`);
  const ownEntry = interfaceOf(pool);
  const settings = document(world, gateway, 'network');
  const otherEntries = (settings.lan as Doc[]).filter(({ vlanid }) => `${vlanid}` !== ownEntry.vlanid);
  const clash = otherEntries.find(
    (otherEntry) => ownEntry.ipaddr && otherEntry.ipaddr && netOf(otherEntry) === netOf(ownEntry),
  );
  if (clash) throw new Refusal(37021, `The addresses are those of VLAN ${clash.vlanid}`);
  saveDocument(world, gateway, 'devConfig.set', 'network', { ...settings, lan: [...otherEntries, ownEntry] });
  keepPool(world, network, pool);
  logChange(world, network, [gateway], 'VLAN', `VLAN ${vlanId}`);
  return {};
});

/** Makes the cloud read a switch's ports anew, after it has changed them itself. */
export const forgetPorts = ({ documents }: Device) => {
  documents.cloudPorts = undefined;
};

/** Moves the ports of a VLAN back to the default LAN. */
const freePorts = (world: World, network: Network, gateway: Device, vlan: number) => {
  const rows: Doc[] = document(world, gateway, 'vlan_port').list ?? [];
  const removedEntry = rows.find(({ vlanid }) => Number(vlanid) === vlan);
  const list = rows
    .filter((row) => row !== removedEntry)
    .map((row) => {
      const isHome = Number(row.vlanid) === INNER_VLAN;
      return {
        ...row,
        port: row.port.map((mark: string, i: number) => (isHome && removedEntry?.port[i] === '-1' ? '-1' : mark)),
      };
    });
  if (removedEntry) saveDocument(world, gateway, 'devSta.set', 'vlan_port', { list });
  for (const device of devicesOf(world, network).filter(isSwitch)) {
    const state = switching(device);
    state.vlans = state.vlans.filter((otherVlan) => otherVlan !== vlan);
    for (const port of device.ports) {
      port.tagged = port.tagged.filter((one) => one !== vlan);
      if (port.vlan === vlan) port.vlan = 1;
    }
    forgetPorts(device);
  }
};

route('DELETE', VLANS, (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.group_id);
  const gateway = demandGateway(world, network);
  const vlan = Number(request.body.vlanId);
  if (isDefault(vlan)) throw new Refusal(37023, 'The default LAN stays');
  const settings = document(world, gateway, 'network');
  const lan = (settings.lan as Doc[]).filter(({ vlanid }) => Number(vlanid) !== vlan);
  saveDocument(world, gateway, 'devConfig.set', 'network', { ...settings, lan });
  freePorts(world, network, gateway, vlan);
  forgetPool(network, vlan);
  const { vlanAcl } = network.documents;
  if (vlanAcl) {
    for (const name of ['rejectWanVlanIds', 'rejectLanVlanIds']) {
      vlanAcl[name] = (vlanAcl[name] ?? []).filter((one: number) => one !== vlan);
    }
  }
  logChange(world, network, [gateway], 'VLAN', `VLAN ${vlan}`);
  return {};
});

/** The devices that can give out addresses, managed switches among them. */
route('GET', '/service/api/sceneconfv2/:groupId/getdhcpabilitydevs', (request) => ({
  data: servers(request.world, networkOf(request, request.params.groupId)).map(({ serialNumber }) => ({
    serialNumber,
  })),
}));

/** Refuses VLANs that an Internet line uses. */
route('POST', '/service/api/smartscene/network/action/check_allow_vlan_add', (request) => {
  const network = mayWrite(request, networkOf(request, request.query.group_id));
  const gateway = gatewayOf(request.world, network);
  const lines: Doc[] = (gateway && document(request.world, gateway, 'network').wan) || [];
  const wanted = [request.body].flat().map(String);
  const takenEntry = lines.find(({ vlanid }) => vlanid && wanted.includes(`${vlanid}`));
  if (takenEntry) throw new Refusal(37020, `VLAN ${takenEntry.vlanid} belongs to an Internet line`);
  return {};
});
