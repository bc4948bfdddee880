import type { Answer, SimulatedRequest } from './routes';
import { isClosed, TUNNEL_HOST } from './tunnels';
import { card, html, list, row, sayTo, webPage } from './webPage';

/** Returns the web page of a client, such as a recorder, that a tunnel leads to, or null if there is none. */
export const clientPageOf = (request: SimulatedRequest, host: string, port: number): Answer | null => {
  const { world } = request;
  const tunnel =
    host === TUNNEL_HOST &&
    world.tunnels.find(
      (otherTunnel) => otherTunnel.port === port && !isClosed(world, otherTunnel) && !otherTunnel.failCode,
    );
  const client = tunnel && world.clients.find(({ ip, online }) => ip === tunnel.remoteHost && online);
  if (!client) return null;
  const name = client.name || client.vendor;
  const say = sayTo(request);
  return webPage(
    request,
    { title: name },
    list(name, [
      row({ name: say('Address', 'IP 地址'), value: client.ip }),
      row({ name: say('Maker', '厂商'), value: client.vendor }),
    ]),
    card(
      say('Sign in', '登录'),
      html`<label>${say('User name', '用户名')}<input></label><label>${say('Password', '密码')}<input type="password"></label>`,
    ),
  );
};
