/*
 * Reads and sets the VLANs of ports on gateways, switches and access points, and the television
 * settings that build on them. A route that writes finds the network, by a device's serial number
 * or by `group_id`, passes it through `demandWriting`, changes the state and notes that in the
 * change log. A switch keeps its VLANs in its own ports and settings, a gateway in its document
 * `vlan_port`. The television VLAN is known by the description `IPTV` among the network's pools,
 * so another description hides it from the routes that look for it.
 */
import { logChange } from '../changeLog';
import { demandWriting, deviceOf, devicesOf, networkOf } from '../cloudWorld';
import { numberedPortsOf } from '../device/gatewayPorts';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { isSwitch, isUplink, portAt, setVlans, switchSettingsOf } from '../site/switches';
import type { Device, Doc, Network } from '../world';
import { saveDocument, showWrittenPorts } from './sceneVlans';
import { gatewayOf, poolsOf, portVlansOf } from './smartScene';

// The VLANs of ports. Those of the LAN ports of access points are in the network's document `apLanVlans`.

const SCENE = '/service/api/smartscene/network';

/**
 * Finds the network through the device, as the request names just a serial number. Callers should
 * change the network that this returns, since it has passed `demandWriting`.
 */
const demandWritableDevice = (request: SimulatedCloudRequest): { device: Device; network: Network } => {
  const device = deviceOf(request, request.query.sn);
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (!network) throw new Refusal(4004, 'The device belongs to no network');
  return { device, network: demandWriting(request, network) };
};

route('GET', `${SCENE}/vu/portvlan`, (request) => ({
  data: portVlansOf(request.world, deviceOf(request, request.query.sn)),
}));

/** Throws unless each port is untagged in exactly one VLAN. */
const demandOneUntaggedVlan = (rows: Doc[]) => {
  // The first row tells how many ports there are. With the marks [-1, 1] for VLAN 1 and [0, -1]
  // for VLAN 60, port 1 is untagged in VLAN 1 and port 2 in VLAN 60, so both pass. A port with no
  // -1 at all is refused like one with two.
  for (const [i] of (rows[0]?.port ?? []).entries()) {
    const untaggedRows = rows.filter(({ port }) => Number(port[i]) === -1);
    if (untaggedRows.length !== 1)
      throw new Refusal(37030, `LAN port ${i + 1} is untagged in ${untaggedRows.length} VLANs`);
  }
};

/**
 * Replaces the gateway's port table. It has a row for each VLAN, with a mark for each LAN port: -1 untagged, 1 tagged,
 * 0 no member.
 */
route('POST', `${SCENE}/vu/portvlan`, (request) => {
  const { device, network } = demandWritableDevice(request);
  const rows: Doc[] = Array.isArray(request.body) ? request.body : [];
  // An empty table has to be refused here, because the check below would find no ports in it and
  // let it pass.
  if (!rows.length) throw new Refusal(3, 'The table is missing');
  demandOneUntaggedVlan(rows);
  const lines = numberedPortsOf(device).filter(({ name }) => name !== 'LAN');
  // The request has marks for the LAN ports alone, so the device's other ports get a 0 at the end
  // of each row. With one such port, [-1, 1] is saved as ['-1', '1', '0'].
  const list = rows.map(({ vlan, port }) => ({
    vlanid: `${vlan}`,
    port: [...port.map(String), ...lines.map(() => '0')],
  }));
  saveDocument(request.world, device, 'devSta.set', 'vlan_port', { list });
  logChange(request.world, network, [device], 'Ports');
  return {};
});

route('GET', `${SCENE}/swvlanport`, (request) => {
  networkOf(request, request.query.group_id);
  const device = deviceOf(request, request.query.sn);
  // A port is named by its position, counted from 0. One with the tagged VLANs 60 and 70 is a
  // `Trunk` with the list `60,70`, one without any is `Access`.
  return {
    data: device.ports.map((port, position) => ({
      port: position,
      alias: port.name,
      type: port.tagged.length ? 'Trunk' : 'Access',
      vlan: port.vlan,
      vlanList: port.tagged.join(','),
      isAutoRecognition: request.world.devices.some(({ serialNumber }) => serialNumber === port.linkedTo),
      isUplink: isUplink(device, port),
    })),
  };
});

/**
 * Both routes that write switch ports end here, for one switch at a time. The caller must have
 * demanded writing before, as this function doesn't.
 */
const setSwitchPorts = (request: SimulatedCloudRequest, network: Network, device: Device, rows: Doc[]) => {
  const state = switchSettingsOf(device);
  const plannedVlans = poolsOf(request.world, network).map(({ vlanId }) => Number(vlanId));
  state.vlanMode = 'MANAGE';
  // Adds the network's planned VLANs to those that the switch has, each once. This has to come
  // before the loop, where `ALL` stands for the whole list. The comparison sorts by number, as the
  // default order would put 10 before 2.
  state.vlans = [...new Set([...state.vlans, ...plannedVlans])].sort((a, b) => a - b);
  for (const { port, vlan, vlanList, description } of rows) {
    setVlans(device, [port], Number(vlan), vlanList === 'ALL' ? state.vlans : [Number(vlanList)]);
    portAt(device, port).alias = description;
  }
  // Picks the rows of the ports that were just written, so it has to follow the loop.
  showWrittenPorts(device, (row) => rows.some(({ port }) => port === row.port));
  logChange(request.world, network, [device], 'VLAN', `${rows.length} ports`);
};

route('POST', `${SCENE}/swvlanport`, (request) => {
  const { device, network } = demandWritableDevice(request);
  setSwitchPorts(request, network, device, request.body as Doc[]);
  return {};
});

// Demands writing once for the network, then handles the switches in turn. Each gets its own entry
// in the change log.
route('POST', `${SCENE}/swvlanport/batch`, (request) => {
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  for (const { sn, swPortConfReqs } of request.body as Doc[])
    setSwitchPorts(request, network, deviceOf(request, sn), swPortConfReqs);
  return {};
});

route('GET', `${SCENE}/ovra/aplanvlan`, (request) => {
  const { networkId } = deviceOf(request, request.query.sn);
  const network = request.world.networks.find(({ lnid }) => lnid === networkId);
  // A device without a network gives an empty list here, whereas the route that writes refuses it
  // with 4004.
  return { data: network?.documents.apLanVlans ?? [] };
});

route('POST', `${SCENE}/ovra/aplanvlan`, (request) => {
  const { network } = demandWritableDevice(request);
  const rows: Doc[] = Array.isArray(request.body) ? request.body : [];
  // Replaces the whole list, so an access point that the request leaves out loses its entry.
  network.documents.apLanVlans = rows;
  // An access point may have several rows, one for each port for example. The set makes the change
  // log name it once.
  const points = new Set(rows.map(({ applySn }) => applySn));
  const devices = devicesOf(request.world, network).filter(({ serialNumber }) => points.has(serialNumber));
  logChange(request.world, network, devices, 'LAN port');
  return {};
});

route('GET', '/service/api/smartscene/iptv/config', (request) => {
  const network = networkOf(request, request.query.group_id);
  // `||` lets an empty description fall back to `IPTV` too, which `??` wouldn't.
  const vlanDhcp = poolsOf(request.world, network).find(({ desc }) => desc === (request.query.iptv_desc || 'IPTV'));
  const points: Doc[] = network.documents.apLanVlans ?? [];
  return { data: { vlanDhcp, apLanVlans: points.filter(({ vlanId }) => vlanId === vlanDhcp?.vlanId) } };
});

/** Returns the switches with ports in the television VLAN. */
const televisionSwitchesOf = (request: SimulatedCloudRequest, network: Network): Device[] => {
  // Looks at the untagged VLAN of the ports. A switch that carries television just as a tagged
  // VLAN, on a trunk for instance, isn't returned.
  const vlan = poolsOf(request.world, network).find(({ desc }) => desc === 'IPTV')?.vlanId;
  return devicesOf(request.world, network).filter(
    (device) => isSwitch(device) && device.ports.some((port) => port.vlan === vlan),
  );
};

const IGMP = `${SCENE}/switch/igmp/config`;
// Lists just the switches that have a television port now. A switch whose IGMP setting was never
// written reads as false.
route('GET', IGMP, (request) => ({
  data: televisionSwitchesOf(request, networkOf(request, request.query.group_id)).map(
    ({ serialNumber: sn, documents }) => ({
      sn,
      igmpSnoopingEnable: !!documents.igmp,
    }),
  ),
}));
route('POST', IGMP, (request) => {
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  for (const { sn, igmpSnoopingEnable } of request.body as Doc[]) {
    const device = deviceOf(request, sn);
    device.documents.igmp = igmpSnoopingEnable;
    logChange(request.world, network, [device], 'IGMP');
  }
  return {};
});

/** Tells whether a switch has DHCP snooping. Small smart switches don't. */
const canSnoop = ({ productType, productClass }: Device) =>
  productType !== 'LOQ' || /^LQ(1[68]|2\d)/.test(productClass);

route('GET', `${SCENE}/loopprotect/dhcpsnooping/status`, (request) => {
  const switches = devicesOf(request.world, networkOf(request, request.query.group_id)).filter(isSwitch);
  // The answer sums up all switches: one with loop protection on is enough to report it as
  // enabled, even if two others have it off. The same goes for DHCP snooping.
  const states = switches.map(switchSettingsOf);
  return {
    data: {
      isSupportLoopProtect: switches.length > 0,
      loopProtectEnable: states.some(({ guard }) => guard.enable),
      isSupportDhcpsnooping: switches.some(canSnoop),
      dhcpsnoopingEnable: states.some(({ snooping }) => snooping.enable),
    },
  };
});

/**
 * Needs both a gateway and the pool: a network of switches alone has no television, whatever its
 * pools are called.
 */
export const hasTelevision = (request: SimulatedCloudRequest, network: Network) =>
  !!gatewayOf(request.world, network) && poolsOf(request.world, network).some(({ desc }) => desc === 'IPTV');
