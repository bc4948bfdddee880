import { kumaFirmware } from '../models';
import type { Device, Lan, World } from '../world';
import { addCommunity } from './community';
import { addClients, addDevice, addLan, addNetwork, plug } from './make';

type KumaNetwork = { name: string; lnid: string; subnet: number; points: ('AP' | 'KIV')[]; hasController?: boolean };

const kumaNetworks: KumaNetwork[] = [
  { name: 'City Library', lnid: 'citylibrary001', subnet: 61, points: ['AP', 'AP', 'AP', 'AP'] },
  { name: 'Lakeside Campus', lnid: 'lakesidecamp01', subnet: 62, points: ['AP', 'AP', 'AP'], hasController: true },
  { name: 'Market Hall', lnid: 'markethall0001', subnet: 63, points: ['AP', 'AP', 'KIV', 'KIV'] },
];

/** Adds access points that belong to a controller. The cloud knows them only through it. */
const addLectureHalls = (world: World, lan: Lan, accessSwitch: Device, controller: Device) => {
  const accessPoints = ['ON', 'ON', 'ON', 'OFF', 'NEVER_ON'].map((status, index) => {
    const accessPoint = addDevice(world, lan, {
      productType: 'AP',
      productClass: 'AP-K4',
      hostName: `Lecture hall ${index + 1}`,
      software: kumaFirmware(31),
      status: status as Device['status'],
      networkId: controller.serialNumber,
    });
    plug(accessSwitch, accessPoint);
    return accessPoint;
  });
  addClients(world, lan, 30, accessPoints.slice(0, 3), { seed: 29 });
};

/**
 * Adds three networks with access points of the enterprise family, which the cloud optimises. One has only these, one
 * has a controller, too, and one also has access points of the other family.
 */
export const addKumaNetworks = (world: World, tenantId: number) => {
  for (const { name, lnid, subnet, points, hasController } of kumaNetworks) {
    const ssids = [{ name, password: 'Kuma-2026' }];
    const lan = addLan(world, { id: lnid, name, gateway: `192.168.${subnet}.1`, ssids });
    const main = addDevice(world, lan, { productType: 'VUX', productClass: 'VU32', hostName: 'Gateway' });
    const accessSwitch = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ10-P', hostName: 'Switch' });
    plug(main, accessSwitch);
    const controller =
      hasController &&
      addDevice(world, lan, {
        productType: 'AC',
        productClass: 'AC-K10',
        hostName: 'Controller',
        software: kumaFirmware(31),
      });
    if (controller) plug(accessSwitch, controller);
    const accessPoints = points.map((productType, index) => {
      const isKuma = productType === 'AP';
      const accessPoint = addDevice(world, lan, {
        productType,
        productClass: isKuma ? 'AP-K4' : 'KIV24',
        hostName: `Hall ${index + 1}`,
        ...(isKuma && { software: kumaFirmware(31) }),
      });
      plug(accessSwitch, accessPoint);
      return accessPoint;
    });
    const network = addNetwork(world, [lan], { name, tenantId, lnid, businessType: hasController ? 'AC' : '' });
    if (hasController) addCommunity(network, subnet, world.clock.now());
    addClients(world, lan, 12, accessPoints);
    if (controller) addLectureHalls(world, lan, accessSwitch, controller);
  }
};
