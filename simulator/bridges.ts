import { devicesAt, isUp } from './air';
import { Refusal } from './routes';
import type { Device, Doc, World } from './world';

/** Returns the wireless bridges at a place that are running. */
export const bridgesAt = (world: World, lanId: string) =>
  devicesAt(world, lanId).filter((device) => device.productType === 'PYK' && isUp(world, device));

/**
 * Groups the bridges at a place by link, the head (at the recorder) first. A bridge without a partner is a group of its
 * own.
 */
export const bridgeLinksAt = (world: World, lanId: string): Device[][] => {
  const bridges = bridgesAt(world, lanId);
  const isFarEnd = ({ parentSn }: Device) => bridges.some(({ serialNumber }) => serialNumber === parentSn);
  return bridges
    .filter((device) => !isFarEnd(device))
    .map((head) => [head, ...bridges.filter(({ parentSn }) => parentSn === head.serialNumber)]);
};

/** Returns the bridge that heads the link and sets its channel. */
export const headOf = (world: World, device: Device) =>
  world.devices.find(({ serialNumber }) => serialNumber === device.parentSn) ?? device;

/**
 * Returns the bridges that a command is for: those in the list `sn`, else `device`. In a write, an empty list means all
 * bridges of the device's network. But a password for a bridge without a network is for `device` alone.
 */
export const bridgesForCommand = (
  world: World,
  device: Device,
  method: string,
  module: string,
  data: Doc,
): Device[] => {
  const { sn } = data;
  if (!Array.isArray(sn) || (!sn.length && method.endsWith('.get'))) return [device];
  const bridges = bridgesAt(world, device.lanId);
  if (!sn.length) {
    const isAlone = module === 'kestro_password' && `${data.networkId ?? '0'}` === '0';
    return isAlone ? [device] : bridges.filter(({ networkId }) => networkId === device.networkId);
  }
  const namedBridges = bridges.filter(({ serialNumber }) => sn.includes(serialNumber));
  if (!namedBridges.length) throw new Refusal(4, 'device is offline');
  return namedBridges;
};
