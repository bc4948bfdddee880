/*
 * Lets a phone open a VPN connection by finding the switched-on gateway with the requested address
 * on a WAN interface, then comparing key, user and password with that router's stored documents.
 * The checks run in a fixed order, so the first that fails decides the refusal number.
 */
import { lanOf } from '../air';
import type { VpnUser } from '../cloud/vpn';
import { interfacesOf } from '../device/router';
import { phoneRoute, Refusal } from '../routes';
import type { Device, World } from '../world';

/** The router that has this address on the Internet. */
const routerAt = (world: World, server: unknown): Device | undefined =>
  world.devices.find(
    (device) =>
      device.productType === 'GATEWAY' &&
      device.status === 'ON' &&
      interfacesOf(lanOf(world, device), device).wan.some(({ ip }) => ip === server),
  );

/** Connects to a network from outside by L2TP over IPsec: `{server, key, user, password}`. */
phoneRoute('POST', '/vpn', ({ world, body }) => {
  const router = routerAt(world, body.server);
  // Without a router both values take their defaults, so the next check can cover an unknown
  // address and a disabled VPN alike.
  const { vpn, vpnUsers = [] } = router?.documents ?? {};
  if (!router || !vpn?.vpdnEnalbe) throw new Refusal(1, 'The server does not answer');
  if (vpn.ikePrePassword !== body.key) throw new Refusal(2, 'The pre-shared key is wrong');
  const isUser = (user: VpnUser) => user.username === body.user && user.pswPlaintext === body.password;
  if (!vpnUsers.some(isUser)) throw new Refusal(3, 'The user name or the password is wrong');
  return { address: `${vpn.ipLocalPool}`.split(' ')[0], dns: vpn.ipcpDns, network: lanOf(world, router).name };
});
