/*
 * Runs the VPN functions against a simulated cloud and router, over a line whose requests can be
 * refused, lost or cut. The simulated router's `documents` hold what it has stored, and
 * `line.requests` what was sent; tests check one or the other. Both are shared by all tests, so
 * they are reset before each one. `line.mend()` ends the fault and also empties the list of
 * requests, which is why tests call it right before the part whose requests they count.
 */
import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { hasProgramsOf, initSmartScene } from '#/model/scene/smart/initSmartScene';
import { networkOf, signIn } from '#/model/signIn.fixture';
import {
  endRemoteAccess,
  hasLostLine,
  readRemoteAccess,
  readVpnAccounts,
  type VpnAccounts,
  type VpnLan,
} from '#/model/vpn/remoteAccess';
import { useSimulator } from '#/testing/simulator';
import { refreshRouter } from './refreshRouter';
import { usersAtRouter } from './usersAtRouter';
import { changeVpn, proposeVpn, startVpn } from './vpnSettings';
import { changedUsers, changePassword, removeUser, sendUsers } from './vpnUsers';

const sim = useSimulator({ speed: 20 });
/**
 * `line.fault` is asked about each request: an object is the answer itself, a word such as 'lost'
 * or 'cut' names a disturbance, and `undefined` lets the request through.
 */
const line = useFaultyLine(sim);

/**
 * Looks the router up at each call, so tests read and change its live documents and not a copy.
 */
const router = () => {
  const foundDevice = sim.world.devices.find(({ hostName }) => hostName === 'Clinic-router');
  if (!foundDevice) throw new Error('no router');
  return foundDevice;
};

/**
 * Builds the network record that the functions under test get, with the simulated router as its
 * only gateway row. The router's `software` has to be passed under the name `softwareVersion`.
 */
const clinic = () => {
  const { serialNumber, productClass, software: softwareVersion, productType } = router();
  const row = { serialNumber, productClass, softwareVersion, productType };
  return Object.assign(networkOf(sim, 'riverside00001'), { gwLayerDevices: [row] });
};

const info = { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '192.168.30.1', secretKey: 'Clinic-Key' };
const user = (account: string, password = `${account}-2026`) => ({ account, password });
const refusal = { code: 9, msg: 'busy' };
/**
 * Everything but GET counts as a write, also the request by which `refreshRouter` has the cloud
 * read the router.
 */
const isWrite = ({ method }: { method: string }) => method !== 'GET';
const written = () => line.requests.filter(isWrite).map(({ data }) => data);

beforeAll(async () => {
  for (const name of ['log', 'debug', 'warn'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
// `vpn: undefined` stands for a router that has never had a VPN, the state from which `startVpn`
// must be able to begin.
beforeEach(() => {
  line.mend();
  Object.assign(router().documents, { vpn: undefined, vpnUsers: [] });
});

const lan = (ipAddr: string, more = {}) => ({ ipAddr, ipMask: '255.255.255.0', ...more }) as VpnLan;

test.each<[string, VpnLan[], object]>([
  ['one', [lan('192.168.1.1')], { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '8.8.8.8' }],
  ['wide', [lan('192.168.1.1', { ipMask: '255.255.252.0' })], { startAddr: '192.168.4.2' }],
  ['every', [lan('192.168.0.1', { ipMask: '255.255.0.0' })], { startAddr: '', endAddr: '' }],
  ['a', [lan('10.0.0.1'), lan('10.0.1.1', { dns: ' 10.0.1.1 8.8.4.4' })], { dns: '10.0.1.1' }],
])('the proposed addresses avoid %s network', (_, lans, expected) => {
  expect(proposeVpn(lans, [])).toMatchObject({ secretKey: '', ...expected });
});

test('the proposed addresses avoid the router in front, and a network with fixed addresses', async () => {
  const network = clinic();
  const interfaces = [{ vlanId: 2, desc: 'Servers', gwSviIpAddr: '192.168.2.1', gwSviMask: '255.255.255.0' }];
  // Replaces only the answer about the interfaces; the other reads still come from the simulator.
  line.fault = ({ route }) => (route.includes('vlandhcpconf') ? { code: 0, data: interfaces } : undefined);
  const { lanConfig } = await readRemoteAccess(network);
  const lines = [{ port: 4, type: 'WAN', name: 'WAN0', ipaddr: '192.168.1.20' }];
  expect(proposeVpn(lanConfig, lines).startAddr).toBe('192.168.3.2');
});

test('the VPN is switched on even if the answer is lost', async () => {
  const network = clinic();
  const { wanConfig, isOn } = await readRemoteAccess(network);
  expect(isOn).toBe(false);
  // A refusal is an answer, so its message must reach the caller.
  line.fault = (request) => (isWrite(request) ? refusal : undefined);
  await expect(startVpn(network, info, wanConfig[0])).rejects.toThrow('busy');
  // Now the router stores the settings but no answer arrives. `startVpn` succeeds only because
  // `writeVpn` reads them back and finds each field as written.
  line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
  await initSmartScene(network, true);
  await startVpn(network, info, wanConfig[0]);
  // The network's page asks again which of its programmes are in use.
  expect(hasProgramsOf(network, true)).toBe(false);
  // The pool and the tunnel's address both derive from `startAddr`. `toEqual` also fails on a
  // field too many.
  expect(router().documents.vpn).toEqual({
    vpdnEnalbe: true,
    forceIpsec: true,
    ipLocalPool: '192.168.2.2 192.168.2.254',
    tunnelIntfAddr: '192.168.2.2 255.255.255.0',
    ipcpDns: '192.168.30.1',
    ikePrePassword: 'Clinic-Key',
    ikePolicyEncryption: '3des',
    ikePolicyHash: 'md5',
    ikePolicyGroup: '1',
    transformSet1: 'esp-aes-128 esp-sha-hmac',
    transformSet2: 'esp-3des esp-md5-hmac',
    ipsecIntfAlais: wanConfig[0]?.alias,
  });
  expect(line.requests.findLast(isWrite)?.route).toContain('smartscene_conf_type=remote_work');
  // With the VPN off again, a call without a line must throw, since there is no interface to bind
  // the VPN to.
  router().documents.vpn = undefined;
  await expect(startVpn(network, info)).rejects.toThrow(I18n.t('vpnConfig.noLine'));
});

test('a VPN that a colleague has switched on meanwhile is left alone', async () => {
  const network = clinic();
  const { wanConfig } = await readRemoteAccess(network);
  await startVpn(network, { ...info, secretKey: "A colleague's" }, wanConfig[0]);
  line.mend();
  // By the incomplete answer, the VPN seems to be off.
  const isOfVpn = ({ route }: { route: string }) => route.includes('l2tp');
  // Only the first request about the VPN gets half an answer. The next one is complete and shows
  // the colleague's key, which differs from the one in `info`.
  line.fault = (request) => (isOfVpn(request) && line.requests.filter(isOfVpn).length === 1 ? 'half' : undefined);
  await expect(startVpn(network, info, wanConfig[0])).rejects.toThrow(I18n.t('vpnConfig.isOnAlready'));
  // The same settings as the colleague's are no conflict: there is no difference, so nothing is
  // written.
  await startVpn(network, { ...info, secretKey: "A colleague's" }, wanConfig[0]);
  expect(written()).toEqual([]);
});

test('a change keeps what a colleague has set meanwhile, and without a change nothing is sent', async () => {
  const network = clinic();
  // `own` is a field that the app doesn't know, and `ipcpDns` has a second server that the form
  // doesn't show. Both must survive a change, because `changeVpn` lays its changes over the
  // current fields.
  const vpn = { vpdnEnalbe: 1, ipLocalPool: '192.168.2.2 192.168.2.254', ipcpDns: '192.168.30.1 8.8.8.8', own: 'kept' };
  router().documents.vpn = { ...vpn, ikePrePassword: 'Clinic-Key' };
  const { vpnBaseInfo: firstVpn, isOn } = await readRemoteAccess(network);
  expect([firstVpn, isOn]).toEqual([info, true]);
  // The colleague moves the range after the form has opened. As the user changes only the key, the
  // range 192.168.9 must stay.
  router().documents.vpn.ipLocalPool = '192.168.9.2 192.168.9.99';
  await changeVpn(network, firstVpn, { ...firstVpn, secretKey: 'New-Key' });
  const changed = { ...vpn, ipLocalPool: '192.168.9.2 192.168.9.99', ikePrePassword: 'New-Key' };
  expect(router().documents.vpn).toEqual(changed);
  router().documents.vpn.tunnelIntfAddr = '192.168.9.2 255.255.255.0';
  // Now the user changes the end of the range himself. Start, end and tunnel address are written
  // together, so his 192.168.2 replaces the colleague's range as a whole.
  await changeVpn(network, firstVpn, { ...firstVpn, endAddr: '192.168.2.99' });
  Object.assign(changed, { ipLocalPool: '192.168.2.2 192.168.2.99', tunnelIntfAddr: '192.168.2.2 255.255.255.0' });
  expect(router().documents.vpn).toEqual(changed);
  line.mend();
  await startVpn(network, firstVpn, undefined, firstVpn);
  expect(written()).toEqual([]);
  await endRemoteAccess(network);
  expect(router().documents.vpn).toEqual({ ...changed, vpdnEnalbe: false });
  // A bare success code without data must not pass for a VPN that is off.
  line.fault = () => ({ code: 0 });
  await expect(endRemoteAccess(network)).rejects.toThrow();
});

test('a VPN whose Internet line is gone moves to the present one when its settings are saved', async () => {
  const network = clinic();
  const [wan] = (await readRemoteAccess(network)).wanConfig;
  await startVpn(network, info, wan);
  // 'Di7' is the alias of no present line, which is what `hasLostLine` has to notice.
  const onOldLine = () => Object.assign(router().documents.vpn, { ipsecIntfAlais: 'Di7' });
  onOldLine();
  expect(hasLostLine(await readRemoteAccess(network))).toBe(true);
  // The settings are the same before and after, so the different line alone must cause the write.
  await startVpn(network, info, wan, info);
  expect(hasLostLine(await readRemoteAccess(network))).toBe(false);
  onOldLine();
  await changeVpn(network, info, { ...info, secretKey: 'New-Key' }, {}, wan);
  expect(router().documents.vpn).toMatchObject({ ipsecIntfAlais: wan?.alias, ikePrePassword: 'New-Key' });
});

test('settings that the form has sent without an answer can be changed back by it', async () => {
  const network = clinic();
  const [wan] = (await readRemoteAccess(network)).wanConfig;
  const other = { ...info, secretKey: 'Other-Key' };
  // Passed to each call, as a form would keep it between tries. `startVpn` sets `isSent` in it
  // before it writes, so the note remains even if the call throws.
  const earlierSave = {};
  /** Sends settings without getting an answer. "lost": the router takes them; "cut": it doesn't. */
  const lose = async (end: 'lost' | 'cut', wantedVpn: VpnBaseArgs, firstVpn?: VpnBaseArgs) => {
    // Reads pass until the first write, and all later requests are cut. The check that follows a
    // lost answer therefore fails too, and the caller can't learn what the router has.
    let isSent = false;
    line.fault = (request) => {
      if (isSent) return 'cut';
      isSent = isWrite(request);
      return isSent ? end : undefined;
    };
    await expect(withShortTimeouts(() => startVpn(network, wantedVpn, wan, firstVpn, earlierSave))).rejects.toThrow();
    line.mend();
  };
  await lose('lost', info);
  await lose('cut', other);
  // The router has `info` from the first try. Without `isSent` this call would throw that the VPN
  // is on already; with it, the VPN counts as the form's own.
  await startVpn(network, { ...info, dns: '9.9.9.9' }, wan, undefined, earlierSave);
  expect(router().documents.vpn).toMatchObject({ ipcpDns: '9.9.9.9', ikePrePassword: 'Clinic-Key' });

  const first = { ...info, dns: '9.9.9.9' };
  await lose('lost', other, first);
  // `first` is both the old and the wanted state, so comparing these two would send nothing and
  // leave 'Other-Key'. After an earlier try, the comparison is with what the router has.
  await startVpn(network, first, wan, first, earlierSave);
  expect(router().documents.vpn).toMatchObject({ ipcpDns: '9.9.9.9', ikePrePassword: 'Clinic-Key' });
  line.mend();
  await startVpn(network, first, wan, first, earlierSave);
  expect(written()).toEqual([]);
});

test('only users who were changed are sent', async () => {
  const network = clinic();
  await sendUsers(network, [user('ann'), user('ben')]);
  const known = await readVpnAccounts(network);
  // Ann is unchanged, Ben has a new password and Eve is new. The user `old` has an empty password,
  // which can't be sent, so he is left out.
  const accounts = { ...known, ben: user('ben', 'New-2026'), eve: user('eve'), old: user('old', '') };
  const changed = changedUsers(known, accounts);
  expect(changed).toEqual([user('ben', 'New-2026'), user('eve')]);

  line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
  await sendUsers(network, changed);
  line.mend();
  // The first sending was stored although its answer was lost, so the second finds nothing unsaved
  // and writes nothing.
  await sendUsers(network, changed);
  expect(written()).toEqual([]);
  expect(await readVpnAccounts(network)).toEqual({ ann: user('ann'), ben: user('ben', 'New-2026'), eve: user('eve') });
});

test('a user that the form has sent can be sent again with another password', async () => {
  await sendUsers(clinic(), [user('ann')]);
  await sendUsers(clinic(), [user('ann', 'New-2026')]);
  expect(await readVpnAccounts(clinic())).toEqual({ ann: user('ann', 'New-2026') });
});

test('a user whom a colleague has added meanwhile appears in the list', async () => {
  await sendUsers(clinic(), [user('ben')]);
  let shownUsers: VpnAccounts = { ann: user('ann') };
  const { addAccCallBack } = usersAtRouter(clinic(), (change) => {
    shownUsers = change(shownUsers);
  });
  // Ben exists with the password 'ben-2026', so this isn't a repeated try of the same user. The
  // list is updated before the name is checked, which is why he appears although the call throws.
  const adding = addAccCallBack('ben', 'Other-2026');
  await expect(adding).rejects.toThrow(I18n.t('vpnConfig.existAccountErr', { account: 'ben' }));
  expect(shownUsers).toEqual({ ann: user('ann'), ben: user('ben') });
});

test('a user is changed even if the answer is lost; too many users are refused together', async () => {
  const network = clinic();
  await sendUsers(network, [user('ann'), user('ben')]);
  line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
  await changePassword(network, user('ann', 'New-2026'));
  await removeUser(network, 'ben');
  // Not every cloud returns the passwords.
  line.fault = (request) => {
    // Writes are stored without an answer, and reads give names only.
    if (isWrite(request)) return 'lost';
    const rows: { username: string }[] = router().documents.vpnUsers;
    return { code: 0, data: rows.map(({ username }) => ({ username })) };
  };
  await sendUsers(network, [user('eve')]);
  // Eve is there already, so her name proves nothing about the new password. As it can't be read
  // back, the call must reject.
  await expect(sendUsers(network, [user('eve', 'New-2026')])).rejects.toThrow();
  await removeUser(network, 'eve');
  // This time the router doesn't get the request: Ann is still there when the users are read back.
  line.fault = (request) => (isWrite(request) ? 'cut' : undefined);
  await expect(removeUser(network, 'ann')).rejects.toThrow();
  line.mend();
  // Sixteen users in one request are too many, and none of them may be stored.
  const crowd = Array.from({ length: 16 }, (_, index) => user(`user${index}`));
  await expect(sendUsers(network, crowd)).rejects.toThrow();
  expect(await readVpnAccounts(network)).toEqual({ ann: user('ann', 'New-2026') });
});

test('if the cloud refuses to read the router again, nothing throws', async () => {
  line.fault = (request) => (isWrite(request) ? refusal : undefined);
  await refreshRouter(clinic(), new AbortController().signal);
  // One request means that `refreshRouter` returned right after the refusal, without waiting for
  // the router to be read.
  expect(line.requests).toHaveLength(1);
});
