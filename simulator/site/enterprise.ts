/*
 * Builds one museum from the wiring outwards and then gives three of its cameras special states.
 * Devices are plugged in and the network is added before `addClients` runs. The camera steps come
 * last, because they pick from the clients that those calls put into the world.
 */
import { kumaFirmware } from '../models';
import type { World } from '../world';
import { addClients, addDevice, addLan, addNetwork, plug } from './make';

/**
 * Adds a museum, whose devices are all of the enterprise family. On one switch a camera is slow, and one sends nothing.
 */
export const addMuseum = (world: World, tenantId: number) => {
  const name = 'Science Museum';
  const lan = addLan(world, { id: 'museum', name, gateway: '192.168.64.1', ssids: [{ name, password: 'Kuma-2026' }] });
  const software = kumaFirmware(31);
  const addMuseumDevice = (productType: string, productClass: string, hostName: string) =>
    addDevice(world, lan, { productType, productClass, hostName, software });
  const router = addMuseumDevice('GATEWAY', 'KOV200-P', 'Museum router');
  const coreSwitch = addMuseumDevice('SWITCH', 'TAZ806', 'Core chassis');
  const gallerySwitch = addMuseumDevice('SWITCH', 'TAZ224-P', 'Gallery switch');
  plug(router, coreSwitch);
  plug(coreSwitch, gallerySwitch);
  const accessPoints = ['Planetarium', 'Entrance hall'].map((hostName) => {
    const accessPoint = addMuseumDevice('AP', 'AP-K4', hostName);
    plug(gallerySwitch, accessPoint);
    return accessPoint;
  });
  addNetwork(world, [lan], { name, tenantId, lnid: 'sciencemuseum1' });
  addClients(world, lan, 20, accessPoints, { seed: 31 });
  addClients(world, lan, 9, [], { switches: [gallerySwitch], seed: 37 });
  // `world.clients` also holds the clients of other places, so the LAN id keeps their cameras out.
  // With fewer than three cameras the missing roles are undefined, and their changes have no
  // effect.
  const cameras = world.clients.filter(({ lanId, kind }) => lanId === lan.id && kind === 'camera');
  // One becomes a recorder, one is slow, and one sends nothing.
  const [recorder, slowCamera, silentCamera] = cameras;
  if (recorder) Object.assign(recorder, { kind: 'nvr', name: 'Recorder' });
  Object.assign(gallerySwitch.ports.find(({ name }) => name === slowCamera?.parentPort) ?? {}, { speed: 100 });
  // The silent camera goes offline while its port still gets the same power as the others.
  for (const camera of cameras) {
    camera.online = camera !== silentCamera;
    const port = gallerySwitch.ports.find(({ name }) => name === camera.parentPort);
    if (port) port.power = 4.8;
  }
};
