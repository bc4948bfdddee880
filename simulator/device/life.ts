import { devicesAt } from '../air';
import { makeWirelessDocument } from '../site/make';
import type { Device, World } from '../world';

/** Restarts a device. It doesn't answer meanwhile, and forgets its sessions. */
export const restart = (world: World, device: Device, seconds = 40) => {
  const now = world.clock.now();
  // The answer to this command is still sent.
  device.awayUntil = now + seconds * 1000;
  device.startTime = device.awayUntil;
  device.sessions.clear();
  delete device.documents.uploadedImage;
};

const FACTORY_STATE = { networkId: '0', networkName: 'default', groupId: '0', groupName: 'default', relayMode: 'none' };

/**
 * Resets a device to factory state and restarts it. A main device then sends its setup Wi-Fi in place of the network's
 * Wi-Fis. Another device sends one only if devices of a network are beside it.
 */
export const toFactory = (world: World, device: Device) => {
  const lan = world.lans.find(({ id }) => id === device.lanId);
  Object.assign(device, FACTORY_STATE, {
    password: world.factoryPassword,
    hostName: device.productClass,
    documents: {},
    failedLogins: 0,
  });
  const end = device.mac.replaceAll(':', '').slice(-4);
  if (lan?.mainSn === device.serialNumber) {
    lan.documents = { wireless: makeWirelessDocument(world, [{ name: `@Tolvar-m${end}` }]) };
  } else if (device.radios.length) {
    const isBesideNetwork = devicesAt(world, device.lanId).some(({ networkId }) => networkId !== '0');
    device.setupSsid = isBesideNetwork ? `@Tolvar-s${end}` : '';
  }
  restart(world, device);
};
