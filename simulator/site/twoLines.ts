import type { World } from '../world';
import { addClients, addDevice, addLan, addNetwork, plug } from './make';

/** A depot with two Internet lines, and VLANs for the office and the warehouse. */
export const twoLines = (world: World, tenantId: number) => {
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
  const access = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ10-P', hostName: 'Depot switch' });
  plug(gateway, access);
  const points = ['Office', 'Loading bay'].map((hostName) => {
    const point = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV24', hostName });
    plug(access, point);
    return point;
  });
  const range = (vlanid: string) => {
    const address = (last: number) => `192.168.${vlanid === '1' ? 70 : vlanid}.${last}`;
    return {
      vlanid,
      ipaddr: address(1),
      netmask: lan.mask,
      ipstart: address(2),
      limit: '250',
      leasetime: '480',
      ignore: '0',
    };
  };
  gateway.documents.network = {
    wanName: 'wan',
    wanNum: '2',
    lanNum: '3',
    wan: [
      { proto: 'dhcp', ifname: 'wan' },
      { proto: 'dhcp', ifname: 'wan1' },
    ],
    lan: ['1', '71', '72'].map(range),
  };
  Object.assign(gateway.ports.at(-1) ?? {}, { up: true, speed: 1000 });
  addNetwork(world, [lan], {
    name,
    tenantId,
    lnid: 'twinrivers0001',
    documents: { vlanNames: { 71: 'Office', 72: 'Warehouse' } },
  });
  addClients(world, lan, 18, points, [access], 41);
};
