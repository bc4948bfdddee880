import type { Device, Port, World } from './world';

/** Returns the speed of a port's link in Mbps, at most the configured one. */
export const rateOf = ({ speed, setSpeed }: Port): number =>
  setSpeed === 'auto' ? speed : Math.min(speed, Number(setSpeed));

const parentOf = (world: World, { parentSn }: Device) =>
  world.devices.find(({ serialNumber }) => serialNumber === parentSn);

/**
 * Returns the speed of the cable to the parent in Mbps: that of its slower port. A wireless link counts as infinite.
 */
export const uplinkRateOf = (world: World, device: Device): number => {
  const ownPort = device.ports.find(({ up, linkedTo }) => up && linkedTo && linkedTo === device.parentSn);
  const otherPort = parentOf(world, device)?.ports.find(({ up, name }) => up && name === device.parentPort);
  return Math.min(...[ownPort, otherPort].map((port) => (port && rateOf(port)) || Number.POSITIVE_INFINITY));
};

/** Returns the speed of the slowest cable between a device and the Internet, in Mbps. */
export const pathRateOf = (world: World, device: Device): number => {
  const parent = parentOf(world, device);
  return Math.min(uplinkRateOf(world, device), parent ? pathRateOf(world, parent) : Number.POSITIVE_INFINITY);
};
