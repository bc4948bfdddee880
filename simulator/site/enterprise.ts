import { kumaFirmware } from '../models';
import type { World } from '../world';
import { addClients, addDevice, addLan, addNetwork, plug } from './make';

/** A network whose devices are all of the enterprise family, with cameras on one of its switches. */
export const enterprise = (world: World, tenantId: number) => {
  const name = 'Science Museum';
  const lan = addLan(world, { id: 'museum', name, gateway: '192.168.64.1', ssids: [{ name, password: 'Kuma-2026' }] });
  const software = kumaFirmware(31);
  const add = (productType: string, productClass: string, hostName: string) =>
    addDevice(world, lan, { productType, productClass, hostName, software });
  const router = add('GATEWAY', 'KOV200-P', 'Museum router');
  const core = add('SWITCH', 'TAZ806', 'Core chassis');
  const access = add('SWITCH', 'TAZ224-P', 'Gallery switch');
  plug(router, core);
  plug(core, access);
  const points = ['Planetarium', 'Entrance hall'].map((hostName) => {
    const point = add('AP', 'AP-K4', hostName);
    plug(access, point);
    return point;
  });
  addNetwork(world, [lan], { name, tenantId, lnid: 'sciencemuseum1' });
  addClients(world, lan, 20, points, [], 31);
  addClients(world, lan, 9, [], [access], 37);
  const cameras = world.clients.filter(({ lanId, kind }) => lanId === lan.id && kind === 'camera');
  // One becomes a recorder, one is slow, and one sends nothing.
  const [recorder, slow, silent] = cameras;
  if (recorder) Object.assign(recorder, { kind: 'nvr', name: 'Recorder' });
  Object.assign(access.ports.find(({ name }) => name === slow?.parentPort) ?? {}, { speed: 100 });
  for (const camera of cameras) {
    camera.online = camera !== silent;
    const port = access.ports.find(({ name }) => name === camera.parentPort);
    if (port) port.power = 4.8;
  }
};
