/*
 * Answers requests about a router's VPN settings and the users who may connect through it. Apart
 * from the fixed user limit, the handlers reach the device through `demandRouter`. They change the
 * device's own documents in place, so there is no separate step that saves.
 */
import { demandOnlineDevice, demandWritableDevice, deviceOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// The VPN of a command-line router, in its documents `vpn` and `vpnUsers`.

const BASE = '/service/api/gateway/conf/device/:sn';
const MAX_USERS = 16;

const demandRouter = (request: SimulatedCloudRequest) => {
  // Reading works while the router is offline, but a change needs it online. The right to write is
  // demanded below because `deviceOf` checks it only for PUT and DELETE, not for POST.
  const device = (request.method === 'GET' ? deviceOf : demandOnlineDevice)(request, request.params.sn);
  if (device.productType !== 'GATEWAY') throw new Refusal(37040, 'The device has no VPN');
  return request.method === 'GET' ? device : demandWritableDevice(request, device);
};

/** A user who may connect to the network from outside. */
export type VpnUser = { username: string; pswPlaintext: string };

const usersOf = (request: SimulatedCloudRequest): VpnUser[] => {
  const { documents } = demandRouter(request);
  documents.vpnUsers ??= [];
  return documents.vpnUsers;
};

const VPN = `${BASE}/l2tp/over/ipsec/vpn`;
route('GET', VPN, (request) => ({ data: demandRouter(request).documents.vpn ?? {} }));
route('POST', VPN, (request) => {
  const { documents } = demandRouter(request);
  documents.vpn = { ...documents.vpn, ...request.body };
  return {};
});

const USERS = `${BASE}/vpdn/user`;
route('GET', `${USERS}/maxlimit`, () => ({ data: MAX_USERS }));
route('GET', USERS, (request) => ({ data: usersOf(request) }));

const nameOf = ({ userName }: Doc) => `${userName ?? ''}`;
const demandUser = (request: SimulatedCloudRequest) => {
  const user = usersOf(request).find(({ username }) => username === nameOf(request.body));
  if (!user) throw new Refusal(37042, `There is no user ${nameOf(request.body)}`);
  return user;
};

/** Adds users, or changes their password if they exist. Refuses all if there would be too many. */
route('POST', `${USERS}/batch`, (request) => {
  const users = usersOf(request);
  const sentUsers = request.body as Doc[];
  // The set counts known and repeated names once: with 15 users, a known name and a new one make
  // 16 and pass, while two new ones make 17. The check precedes the loop, so a refusal changes
  // nothing.
  const names = new Set([...users.map(({ username }) => username), ...sentUsers.map(nameOf)]);
  if (names.size > MAX_USERS) throw new Refusal(37041, `The router takes ${MAX_USERS} users at most`);
  for (const sentUser of sentUsers) {
    const user = { username: nameOf(sentUser), pswPlaintext: sentUser.password };
    const knownUser = users.find(({ username }) => username === user.username);
    if (knownUser) Object.assign(knownUser, user);
    else users.push(user);
  }
  return {};
});
route('PUT', USERS, (request) => {
  demandUser(request).pswPlaintext = request.body.password;
  return {};
});
route('DELETE', USERS, (request) => {
  const users = usersOf(request);
  // `demandUser` throws before `splice` runs, so the index is never -1, which would remove the
  // last user.
  users.splice(users.indexOf(demandUser(request)), 1);
  return {};
});
