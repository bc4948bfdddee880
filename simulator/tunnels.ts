import { isUp } from './air';
import type { Device, World } from './world';

/** The cloud's end of every tunnel; each has a port of its own there. */
export const TUNNEL_HOST = '10.200.0.1';

/** The device whose web service an open tunnel leads to, null when there is none. */
export const tunnelTo = (world: World, host: string, port: number): Device | null => {
  if (host !== TUNNEL_HOST) return null;
  const tunnel = world.tunnels.find((one) => one.port === port && !one.closed && one.readyAt <= world.clock.now());
  const device = tunnel && world.devices.find(({ serialNumber }) => serialNumber === tunnel.targetSn);
  return device && isUp(world, device) ? device : null;
};
