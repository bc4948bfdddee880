import { deviceOf, onlineDevice, writable } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

// The VPN of a command-line router, in its documents `vpn` and `vpnUsers`.

const BASE = '/service/api/gateway/conf/device/:sn';
const MAX_USERS = 16;

const routerOf = (ask: CloudAsk) => {
  const device = (ask.method === 'GET' ? deviceOf : onlineDevice)(ask, ask.params.sn);
  if (device.productType !== 'GATEWAY') throw new Refusal(37040, 'The device has no VPN');
  return ask.method === 'GET' ? device : writable(ask, device);
};

const usersOf = (ask: CloudAsk): Doc[] => {
  const { documents } = routerOf(ask);
  documents.vpnUsers ??= [];
  return documents.vpnUsers;
};

const VPN = `${BASE}/l2tp/over/ipsec/vpn`;
route('GET', VPN, (ask) => ({ data: routerOf(ask).documents.vpn ?? {} }));
route('POST', VPN, (ask) => {
  const { documents } = routerOf(ask);
  documents.vpn = { ...documents.vpn, ...ask.body };
  return {};
});

const USERS = `${BASE}/vpdn/user`;
route('GET', `${USERS}/maxlimit`, () => ({ data: MAX_USERS }));
route('GET', USERS, (ask) => ({ data: usersOf(ask) }));

const nameOf = ({ userName }: Doc) => `${userName ?? ''}`;
const userOf = (ask: CloudAsk) => {
  const user = usersOf(ask).find(({ username }) => username === nameOf(ask.body));
  if (!user) throw new Refusal(37042, `There is no user ${nameOf(ask.body)}`);
  return user;
};

/** Adds users, or changes their password if they exist. Refuses all if there would be too many. */
route('POST', `${USERS}/batch`, (ask) => {
  const users = usersOf(ask);
  const given = ask.body as Doc[];
  const names = new Set([...users.map(({ username }) => username), ...given.map(nameOf)]);
  if (names.size > MAX_USERS) throw new Refusal(37041, `The router takes ${MAX_USERS} users at most`);
  for (const row of given) {
    const user = { username: nameOf(row), pswPlaintext: row.password };
    const known = users.find(({ username }) => username === user.username);
    if (known) Object.assign(known, user);
    else users.push(user);
  }
  return {};
});
route('PUT', USERS, (ask) => {
  userOf(ask).pswPlaintext = ask.body.password;
  return {};
});
route('DELETE', USERS, (ask) => {
  const users = usersOf(ask);
  users.splice(users.indexOf(userOf(ask)), 1);
  return {};
});
