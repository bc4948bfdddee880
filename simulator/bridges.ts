import { devicesAt, isUp } from './air';
import { Refusal } from './routes';
import type { Device, Doc, World } from './world';

/** The wireless bridges of a place that hear each other. */
export const bridgesAt = (world: World, lanId: string) =>
  devicesAt(world, lanId).filter((one) => one.productType === 'PYK' && isUp(world, one));

/** Pairs by their links, the end at the recorder first; a bridge without its partner stands alone. */
export const bridgePairs = (world: World, lanId: string): Device[][] => {
  const bridges = bridgesAt(world, lanId);
  const isFar = ({ parentSn }: Device) => bridges.some(({ serialNumber }) => serialNumber === parentSn);
  return bridges
    .filter((one) => !isFar(one))
    .map((near) => [near, ...bridges.filter(({ parentSn }) => parentSn === near.serialNumber)]);
};

/** The end of a link that says on which channel it runs. */
export const headOf = (world: World, device: Device) =>
  world.devices.find(({ serialNumber }) => serialNumber === device.parentSn) ?? device;

/**
 * Whom a call means: `sn` names others than the bridge that is reached. An empty list in a write means all bridges of its
 * network.
 */
export const meantBridges = (world: World, device: Device, method: string, module: string, data: Doc): Device[] => {
  const { sn } = data;
  if (!Array.isArray(sn) || (!sn.length && method.endsWith('.get'))) return [device];
  const bridges = bridgesAt(world, device.lanId);
  if (!sn.length) {
    const isAlone = module === 'kestro_password' && `${data.networkId ?? '0'}` === '0';
    return isAlone ? [device] : bridges.filter(({ networkId }) => networkId === device.networkId);
  }
  const meant = bridges.filter(({ serialNumber }) => sn.includes(serialNumber));
  if (!meant.length) throw new Refusal(4, 'device is offline');
  return meant;
};
