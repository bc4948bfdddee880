/*
 * Builds one site in the given world: a LAN with a gateway, a switch behind it and two access
 * points behind the switch. The calls depend on each other: devices need the LAN, plugs need both
 * devices, and the clients come last because they are spread over finished access points. The
 * gateway's network settings are written straight into its documents.
 */
import type { World } from '../world';
import { addClients, addDevice, addLan, addNetwork, plug } from './make';

/** Adds a depot with two Internet lines, and VLANs for the office and the warehouse. */
export const addTwoLineDepot = (world: World, tenantId: number) => {
  const name = 'Twin Rivers Depot';
  const lan = addLan(world, {
    id: 'depot',
    name,
    gateway: '192.168.70.1',
    ssids: [
      { name: 'TwinRivers', password: 'Rivers-2026' },
      { name: 'TwinRivers-Office', password: 'Office-2026', vlan: 71 },
    ],
  });
  const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU50-P', hostName: 'Depot gateway' });
  const accessSwitch = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ10-P', hostName: 'Depot switch' });
  plug(gateway, accessSwitch);
  const accessPoints = ['Office', 'Loading bay'].map((hostName) => {
    const accessPoint = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV24', hostName });
    plug(accessSwitch, accessPoint);
    return accessPoint;
  });
  const makeVlanInterface = (vlanid: string) => {
    // VLAN 1 is the plain LAN and keeps 70 as third number, matching the gateway address above.
    // Other VLANs use their own number, so "71" gives 192.168.71.1.
    const addressWith = (lastPart: number) => `192.168.${vlanid === '1' ? 70 : vlanid}.${lastPart}`;
    return {
      vlanid,
      ipaddr: addressWith(1),
      netmask: lan.mask,
      ipstart: addressWith(2),
      limit: '250',
      leasetime: '480',
      ignore: '0',
    };
  };
  // The two counts are texts written by hand, so they must be changed together with the lists
  // below.
  gateway.documents.network = {
    wanName: 'wan',
    wanNum: '2',
    lanNum: '3',
    wan: [
      { proto: 'dhcp', ifname: 'wan' },
      { proto: 'dhcp', ifname: 'wan1' },
    ],
    lan: ['1', '71', '72'].map(makeVlanInterface),
  };
  // The second line is plugged into the last port.
  Object.assign(gateway.ports.at(-1) ?? {}, { up: true, speed: 1000 });
  addNetwork(world, [lan], {
    name,
    tenantId,
    lnid: 'twinrivers0001',
    documents: { vlanNames: { 71: 'Office', 72: 'Warehouse' } },
  });
  addClients(world, lan, 18, accessPoints, { switches: [accessSwitch], seed: 41 });
};
