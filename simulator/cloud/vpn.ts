import { deviceOf, onlineDevice, writable } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// The VPN of a command-line router, in its documents `vpn` and `vpnUsers`.

const BASE = '/service/api/gateway/conf/device/:sn';
const MAX_USERS = 16;

const routerOf = (request: SimulatedCloudRequest) => {
  const device = (request.method === 'GET' ? deviceOf : onlineDevice)(request, request.params.sn);
  if (device.productType !== 'GATEWAY') throw new Refusal(37040, 'The device has no VPN');
  return request.method === 'GET' ? device : writable(request, device);
};

const usersOf = (request: SimulatedCloudRequest): Doc[] => {
  const { documents } = routerOf(request);
  documents.vpnUsers ??= [];
  return documents.vpnUsers;
};

const VPN = `${BASE}/l2tp/over/ipsec/vpn`;
route('GET', VPN, (request) => ({ data: routerOf(request).documents.vpn ?? {} }));
route('POST', VPN, (request) => {
  const { documents } = routerOf(request);
  documents.vpn = { ...documents.vpn, ...request.body };
  return {};
});

const USERS = `${BASE}/vpdn/user`;
route('GET', `${USERS}/maxlimit`, () => ({ data: MAX_USERS }));
route('GET', USERS, (request) => ({ data: usersOf(request) }));

const nameOf = ({ userName }: Doc) => `${userName ?? ''}`;
const userOf = (request: SimulatedCloudRequest) => {
  const user = usersOf(request).find(({ username }) => username === nameOf(request.body));
  if (!user) throw new Refusal(37042, `There is no user ${nameOf(request.body)}`);
  return user;
};

/** Adds users, or changes their password if they exist. Refuses all if there would be too many. */
route('POST', `${USERS}/batch`, (request) => {
  const users = usersOf(request);
  const givenEntries = request.body as Doc[];
  const names = new Set([...users.map(({ username }) => username), ...givenEntries.map(nameOf)]);
  if (names.size > MAX_USERS) throw new Refusal(37041, `The router takes ${MAX_USERS} users at most`);
  for (const row of givenEntries) {
    const user = { username: nameOf(row), pswPlaintext: row.password };
    const knownEntry = users.find(({ username }) => username === user.username);
    if (knownEntry) Object.assign(knownEntry, user);
    else users.push(user);
  }
  return {};
});
route('PUT', USERS, (request) => {
  userOf(request).pswPlaintext = request.body.password;
  return {};
});
route('DELETE', USERS, (request) => {
  const users = usersOf(request);
  users.splice(users.indexOf(userOf(request)), 1);
  return {};
});
