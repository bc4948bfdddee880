import type { Device, Port, World } from './world';

/** Mbps at which a port links: no more than was asked for. */
export const rateOf = ({ speed, setSpeed }: Port): number =>
  setSpeed === 'auto' ? speed : Math.min(speed, Number(setSpeed));

const parentOf = (world: World, { parentSn }: Device) =>
  world.devices.find(({ serialNumber }) => serialNumber === parentSn);

/** A cable is as fast as the slower of its two ports, in Mbps; infinite over the air. */
export const uplinkRate = (world: World, device: Device): number => {
  const own = device.ports.find(({ up, linkedTo }) => up && linkedTo && linkedTo === device.parentSn);
  const other = parentOf(world, device)?.ports.find(({ up, name }) => up && name === device.parentPort);
  return Math.min(...[own, other].map((port) => (port && rateOf(port)) || Number.POSITIVE_INFINITY));
};

/** What all cables between a device and the way out of its place carry. */
export const pathRate = (world: World, device: Device): number => {
  const parent = parentOf(world, device);
  return Math.min(uplinkRate(world, device), parent ? pathRate(world, parent) : Number.POSITIVE_INFINITY);
};
