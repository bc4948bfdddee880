/*
 * Joins address pools, port VLANs, Wi-Fis and faults into one view per VLAN. `vlanOf` does this
 * for both the detail route and the web page, so the two show the same data. The faults are the
 * only state kept here: `faultsOf` creates them at the first use and hands out the stored object,
 * which the repair route then changes. The list route reads the same object for its status.
 */
import { logChange } from '../changeLog';
import { demandWriting, deviceRowOf, devicesOf, networkOf, networkOfPage } from '../cloudWorld';
import { numberedPortsOf } from '../device/gatewayPorts';
import { Refusal, route } from '../routes';
import { GUEST_WLAN_ID } from '../site/make';
import { isSwitch } from '../site/switches';
import { list, pictureOf, row, sayTo, webPage } from '../webPage';
import type { Device, Doc, Network, World } from '../world';
import { gatewayOf, INNER_VLAN, poolsOf, portVlansOf, ssidsOf } from './smartScene';

// The map of a network's VLANs, with their members and faults. The network's document `abnormalities` has the faults by
// VLAN; at first the guests' addresses are nearly used up.

const MAP = '/service/api/bizmap';

/**
 * The serial number names the device to repair. `ONEKEY` is what the restore route demands before
 * it removes a fault.
 */
const addressesNearlyUsedUp = (sn: string) => ({
  type: 'DHCP_POOL_FULL',
  desc: 'Nearly all addresses are given out',
  advise: 'Let addresses return sooner',
  sn,
  resolveType: 'ONEKEY',
});

type Fault = ReturnType<typeof addressesNearlyUsedUp>;

/** Returns the faults in a network by VLAN. At the first request it has one, in the VLAN of the guests' Wi-Fi. */
export const faultsOf = (world: World, network: Network): Record<string, Fault[]> => {
  const gateway = gatewayOf(world, network);
  // The VLAN of the guests' Wi-Fi decides where the first fault appears. The ID is converted
  // because it may be stored as text.
  const guestVlan = ssidsOf(world, network).find(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID)?.vlanId;
  // Stored even when empty, so this choice is made once. A repaired fault does not come back, and
  // a guest Wi-Fi that is added later brings none.
  network.documents.abnormalities ??=
    gateway && guestVlan ? { [guestVlan]: [addressesNearlyUsedUp(gateway.serialNumber)] } : {};
  return network.documents.abnormalities;
};

route('GET', `${MAP}/list`, (request) => {
  const network = networkOf(request, request.query.group_id);
  const faults = faultsOf(request.world, network);
  // One row per address pool. Faults in a VLAN without a pool do not show up.
  return {
    data: poolsOf(request.world, network).map(({ vlanId, desc }) => ({
      vlanId,
      desc,
      status: faults[vlanId]?.length ? 'abnormal' : 'normal',
    })),
  };
});

/** Returns the device's ports in the VLAN. */
const portsIn = (world: World, device: Device, vlan: number) => {
  // Switch ports carry their VLAN themselves and are numbered by position from 0. The gateway's
  // ports are numbered from 1 below.
  if (isSwitch(device)) {
    return device.ports.flatMap((port, position) => (port.vlan === vlan ? [{ port: position, up: port.up }] : []));
  }
  // VLAN 1 is listed under `INNER_VLAN` in the gateway's port table. A VLAN that is missing there
  // has no marks and therefore no ports.
  const marks =
    portVlansOf(world, device).find((portVlan) => portVlan.vlan === (vlan === 1 ? INNER_VLAN : vlan))?.port ?? [];
  const lan = numberedPortsOf(device).filter(({ name }) => name === 'LAN');
  // Marks and LAN ports are matched by position, so WAN ports must be filtered out first. Marks of
  // '-1', '2', '-1' give the ports 1 and 3.
  return lan.flatMap(({ port }, i) => (marks[i] === '-1' ? [{ port: i + 1, up: port.up }] : []));
};

/** Returns what belongs to a VLAN: its addresses, Wi-Fis, devices and faults. */
const vlanOf = (world: World, network: Network, vlan: number) => {
  const pool = poolsOf(world, network).find(({ vlanId }) => vlanId === vlan);
  // A VLAN exists only through its address pool. Port or Wi-Fi settings alone are not enough.
  if (!pool) throw new Refusal(37026, `There is no VLAN ${vlan}`);
  const abnormalList = faultsOf(world, network)[vlan] ?? [];
  // Chooses the set of pool fields: with 'sw' the start address comes from `swDhcpIpStart`, with
  // 'gw' from `gwDhcpIpStart`.
  const side = pool.swDhcpPoolSn ? 'sw' : 'gw';
  const members = devicesOf(world, network).filter(
    (device) => isSwitch(device) || device === gatewayOf(world, network),
  );
  // The number of used addresses is not counted from clients: it is 248 while the VLAN has a fault
  // and 12 otherwise. A Wi-Fi without a VLAN belongs to VLAN 1.
  return {
    dhcpInfo: pool.dhcpPoolEnable
      ? [
          {
            svi: pool[`${side}SviIpAddr`],
            sn: pool[`${side}DhcpPoolSn`],
            startIp: pool[`${side}DhcpIpStart`],
            endIp: pool[`${side}DhcpIpEnd`],
            dhcpUsedNum: abnormalList.length ? 248 : 12,
            runningOutOfDhcp: abnormalList.length > 0,
            leaseMins: 480,
          },
        ]
      : [],
    abnormalList,
    wirelessInfo: ssidsOf(world, network)
      .filter(({ vlanId }) => Number(vlanId || 1) === vlan)
      .map(({ ssidName }) => ({ ssid: ssidName })),
    deviceList: members.flatMap((device): Doc[] => {
      const ports = portsIn(world, device, vlan);
      const faults = abnormalList.filter(({ sn }) => sn === device.serialNumber);
      // A device with a fault stays in the list even if none of its ports is in the VLAN.
      if (!ports.length && !faults.length) return [];
      const portList = ports.map(({ port, up }) => ({ port, status: up ? 'Up' : 'Down' }));
      // Without faults the length 0 is spread, which adds nothing, so the row has no
      // `abnormalList` at all. The page relies on this to leave out its fault label.
      return [{ ...deviceRowOf(world, device, network), portList, ...(faults.length && { abnormalList: faults }) }];
    }),
  };
};

route('GET', `${MAP}/detail`, (request) =>
  vlanOf(request.world, networkOf(request, request.query.group_id), Number(request.query.vlan)),
);

route('GET', `${MAP}/support_abnormal`, () => ({ data: ['DHCP_POOL_FULL', 'LOOP', 'IP_CONFLICT'] }));

route('POST', `${MAP}/abnormal/action/restore`, (request) => {
  const { vlanId, sn, type } = request.body;
  // Write access is demanded before the faults are looked up, so a mere reader changes nothing.
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  const faults = faultsOf(request.world, network);
  const fault = faults[vlanId]?.find((otherFault) => otherFault.type === type && otherFault.sn === sn);
  // Also refuses when no fault matches, because the type is undefined then.
  if (fault?.resolveType !== 'ONEKEY') throw new Refusal(37027, 'The cloud can not repair this');
  // Written into the stored object. With the last fault gone, the list route reports the VLAN as
  // normal and the used addresses fall to 12.
  faults[vlanId] = (faults[vlanId] ?? []).filter((otherFault) => otherFault !== fault);
  // Fetched only for the change log. The repair does not alter the device.
  const devices = devicesOf(request.world, network).filter(({ serialNumber }) => serialNumber === sn);
  logChange(request.world, network, devices, 'Repair');
  return {};
});

/** The map of one VLAN. A press on a device tells the application to open it. */
route('GET', '/pages/view/bizmap', (request) => {
  const { world, query } = request;
  const say = sayTo(request);
  // An unknown VLAN in the address is refused here just as in the detail route.
  const { wirelessInfo, deviceList } = vlanOf(world, networkOfPage(request), Number(query.vlan));
  const deviceRows = deviceList.map(({ sn, name, productClass, productType, portList, abnormalList }) =>
    row({
      name,
      note: `${productClass} · ${say(`ports: ${portList.length}`, `${portList.length} 个端口`)}`,
      picture: pictureOf(productType),
      value: abnormalList && say('Fault', '异常'),
      tone: 'danger',
      message: { command: 'clickVlanDevice', payload: { params: { sn } } },
    }),
  );
  return webPage(
    request,
    { title: `VLAN ${query.vlan}` },
    list(
      'Wi-Fi',
      wirelessInfo.map(({ ssid }) => row({ name: ssid })),
      say('No Wi-Fi leads into this VLAN.', '没有 Wi-Fi 使用此 VLAN。'),
    ),
    list(say('Devices', '设备'), deviceRows, say('No device has a port in this VLAN.', '没有设备端口属于此 VLAN。')),
  );
});
