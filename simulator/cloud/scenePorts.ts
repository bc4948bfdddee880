import { logChange } from '../changeLog';
import { deviceOf, devicesOf, mayWrite, networkOf } from '../cloudWorld';
import { portsInOrder } from '../device/gatewayPorts';
import { type CloudAsk, Refusal, route } from '../routes';
import { isSwitch, isUplink, setVlans, switching } from '../site/switches';
import type { Device, Doc, Network } from '../world';
import { forgetPorts, saveDocument } from './sceneVlans';
import { gatewayOf, poolsOf, portVlansOf } from './smartScene';

// The VLANs of ports. Those of the LAN ports of access points are in the network's document `apLanVlans`.

const BASE = '/service/api/smartscene/network';

const writableDevice = (ask: CloudAsk): { device: Device; network: Network } => {
  const device = deviceOf(ask, ask.query.sn);
  const network = ask.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (!network) throw new Refusal(4004, 'The device belongs to no network');
  return { device, network: mayWrite(ask, network) };
};

route('GET', `${BASE}/vu/portvlan`, (ask) => ({ data: portVlansOf(ask.world, deviceOf(ask, ask.query.sn)) }));

/** Throws unless each port is untagged in exactly one VLAN. */
const checkTable = (rows: Doc[]) => {
  for (const [i] of (rows[0]?.port ?? []).entries()) {
    const own = rows.filter(({ port }) => Number(port[i]) === -1);
    if (own.length !== 1) throw new Refusal(37030, `LAN port ${i + 1} is untagged in ${own.length} VLANs`);
  }
};

route('POST', `${BASE}/vu/portvlan`, (ask) => {
  const { device, network } = writableDevice(ask);
  const rows: Doc[] = Array.isArray(ask.body) ? ask.body : [];
  if (!rows.length) throw new Refusal(3, 'The table is missing');
  checkTable(rows);
  const lines = portsInOrder(device).filter(({ name }) => name !== 'LAN');
  const list = rows.map(({ vlan, port }) => ({
    vlanid: `${vlan}`,
    port: [...port.map(String), ...lines.map(() => '0')],
  }));
  saveDocument(ask.world, device, 'devSta.set', 'vlan_port', { list });
  logChange(ask.world, network, [device], 'Ports');
  return {};
});

route('GET', `${BASE}/swvlanport`, (ask) => {
  networkOf(ask, ask.query.group_id);
  const device = deviceOf(ask, ask.query.sn);
  return {
    data: device.ports.map((port, place) => ({
      port: place,
      alias: port.name,
      type: port.tagged.length ? 'Trunk' : 'Access',
      vlan: port.vlan,
      vlanList: port.tagged.join(','),
      isAutoRecognition: ask.world.devices.some(({ serialNumber }) => serialNumber === port.linkedTo),
      isUplink: isUplink(device, port),
    })),
  };
});

const setPorts = (ask: CloudAsk, network: Network, device: Device, rows: Doc[]) => {
  const state = switching(device);
  const planned = poolsOf(ask.world, network).map(({ vlanId }) => Number(vlanId));
  state.vlanMode = 'MANAGE';
  state.vlans = [...new Set([...state.vlans, ...planned])].sort((a, b) => a - b);
  for (const { port, vlan, vlanList, description } of rows) {
    setVlans(device, [port], Number(vlan), vlanList === 'ALL' ? state.vlans : [Number(vlanList)]);
    state.notes[port] = { ...state.notes[port], description };
  }
  forgetPorts(device);
  logChange(ask.world, network, [device], 'VLAN', `${rows.length} ports`);
};

route('POST', `${BASE}/swvlanport`, (ask) => {
  const { device, network } = writableDevice(ask);
  setPorts(ask, network, device, ask.body as Doc[]);
  return {};
});

route('POST', `${BASE}/swvlanport/batch`, (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.query.group_id));
  for (const { sn, swPortConfReqs } of ask.body as Doc[]) setPorts(ask, network, deviceOf(ask, sn), swPortConfReqs);
  return {};
});

route('GET', `${BASE}/ovra/aplanvlan`, (ask) => {
  const { networkId } = deviceOf(ask, ask.query.sn);
  const network = ask.world.networks.find(({ lnid }) => lnid === networkId);
  return { data: network?.documents.apLanVlans ?? [] };
});

route('POST', `${BASE}/ovra/aplanvlan`, (ask) => {
  const { network } = writableDevice(ask);
  const rows: Doc[] = Array.isArray(ask.body) ? ask.body : [];
  network.documents.apLanVlans = rows;
  const points = new Set(rows.map(({ applySn }) => applySn));
  const devices = devicesOf(ask.world, network).filter(({ serialNumber }) => points.has(serialNumber));
  logChange(ask.world, network, devices, 'LAN port');
  return {};
});

route('GET', '/service/api/smartscene/iptv/config', (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const vlanDhcp = poolsOf(ask.world, network).find(({ desc }) => desc === (ask.query.iptv_desc || 'IPTV'));
  const points: Doc[] = network.documents.apLanVlans ?? [];
  return { data: { vlanDhcp, apLanVlans: points.filter(({ vlanId }) => vlanId === vlanDhcp?.vlanId) } };
});

/** Returns the switches with ports in the television VLAN. */
const televisionOf = (ask: CloudAsk, network: Network): Device[] => {
  const vlan = poolsOf(ask.world, network).find(({ desc }) => desc === 'IPTV')?.vlanId;
  return devicesOf(ask.world, network).filter((one) => isSwitch(one) && one.ports.some((port) => port.vlan === vlan));
};

const IGMP = `${BASE}/switch/igmp/config`;
route('GET', IGMP, (ask) => ({
  data: televisionOf(ask, networkOf(ask, ask.query.group_id)).map(({ serialNumber: sn, documents }) => ({
    sn,
    igmpSnoopingEnable: !!documents.igmp,
  })),
}));
route('POST', IGMP, (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.query.group_id));
  for (const { sn, igmpSnoopingEnable } of ask.body as Doc[]) {
    const device = deviceOf(ask, sn);
    device.documents.igmp = igmpSnoopingEnable;
    logChange(ask.world, network, [device], 'IGMP');
  }
  return {};
});

/** Tells whether a switch has DHCP snooping. Small smart switches don't. */
const canSnoop = ({ productType, productClass }: Device) =>
  productType !== 'LOQ' || /^LQ(1[68]|2\d)/.test(productClass);

route('GET', `${BASE}/loopprotect/dhcpsnooping/status`, (ask) => {
  const switches = devicesOf(ask.world, networkOf(ask, ask.query.group_id)).filter(isSwitch);
  const states = switches.map(switching);
  return {
    data: {
      isSupportLoopProtect: switches.length > 0,
      loopProtectEnable: states.some(({ guard }) => guard.enable),
      isSupportDhcpsnooping: switches.some(canSnoop),
      dhcpsnoopingEnable: states.some(({ snooping }) => snooping.enable),
    },
  };
});

export const hasTelevision = (ask: CloudAsk, network: Network) =>
  !!gatewayOf(ask.world, network) && poolsOf(ask.world, network).some(({ desc }) => desc === 'IPTV');
