import { Answer } from './routes';
import { isClosed, TUNNEL_HOST } from './tunnels';
import type { World } from './world';

/** Returns the web page of a client, such as a recorder, that a tunnel leads to, or null if there is none. */
export const clientPageOf = (world: World, host: string, port: number): Answer | null => {
  const tunnel =
    host === TUNNEL_HOST &&
    world.tunnels.find(
      (otherTunnel) => otherTunnel.port === port && !isClosed(world, otherTunnel) && !otherTunnel.failCode,
    );
  const client = tunnel && world.clients.find(({ ip, online }) => ip === tunnel.remoteHost && online);
  if (!client) return null;
  const name = client.name || client.vendor;
  return new Answer(
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${name}</title>` +
      `<h1>${name}</h1><form><p><input placeholder="User name"></p><p><input type="password" placeholder="Password"></p></form>`,
  );
};
