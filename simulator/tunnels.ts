import { isUp } from './air';
import type { Device, Tunnel, World } from './world';

/** The cloud's end of all tunnels. Each has a port of its own. */
export const TUNNEL_HOST = '10.200.0.1';

export const HOUR = 3600 * 1000;

/** Returns when a tunnel closes that is opened now. */
export const tunnelEndAfter = (world: World, hours = 1) => world.clock.now() + hours * HOUR;

export const isClosed = (world: World, { closed, until }: Tunnel) => closed || until <= world.clock.now();

/** Returns the first port from `first` on that no open tunnel uses. */
export const freePortFrom = (world: World, first: number): number => {
  const takenPorts = new Set(world.tunnels.filter((tunnel) => !isClosed(world, tunnel)).map(({ port }) => port));
  let port = first;
  while (takenPorts.has(port)) port++;
  return port;
};

/** Returns the device that an open tunnel leads to, or null if there is none. */
export const deviceBehindTunnel = (world: World, host: string, port: number): Device | null => {
  if (host !== TUNNEL_HOST) return null;
  const tunnel = world.tunnels.find(
    (otherTunnel) =>
      otherTunnel.port === port && !isClosed(world, otherTunnel) && otherTunnel.readyAt <= world.clock.now(),
  );
  const device = tunnel && world.devices.find(({ serialNumber }) => serialNumber === tunnel.targetSn);
  return device && isUp(world, device) ? device : null;
};
