/*
 * These tests drive the access to a network's bridges against a simulated world in which the phone
 * can join Wi-Fis and bridges have passwords and sessions. Most open a target with `openBridges`,
 * run commands through `atBridge`, and then check which bridge answered and which questions the
 * user got. Questions and the change of Wi-Fi are mocks, so each test scripts the user's answers
 * in advance. Several tests put passwords, shares or the signed-in user back at their end, for the
 * sake of those that follow.
 */
import { ask } from '#/components/overlay/ask';
import { Canceled } from '#/core/changes/Canceled';
import { commonDelay } from '#/core/helpers/time';
import { isOpen } from '#/core/navigation';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import * as sharing from '#/model/share/isShared';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbGetSysinfo } from '#/services/device/bridges/bridgeCare';
import { nbSetPykCountryCode } from '#/services/device/bridges/bridgeDocuments';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import { switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import { changePassword } from '../device/changePassword';
import type { BridgeTarget } from './BridgeAccess';
import { whyFixed } from './belonging';
import { accessOf, atBridge } from './bridgeSession';
import { isWrite, PASSWORD, useBridgeWorld } from './bridges.fixture';
import { openBridges, withCurrentRight } from './openBridges';

jest.mock('#/components/overlay/ask', () => ({ ask: jest.fn() }));
jest.mock('#/model/onSite/askDevicePassword', () => ({ askDevicePassword: jest.fn() }));
// Only the state of the navigation is replaced. `isOpen` tells the code whether the user is still
// on the page, which the last test denies.
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  currentNav: () => ({ index: 0, routes: [{ routeName: 'BridgeNetworkDetail', key: 'bridges' }] }),
  isOpen: jest.fn(),
}));
jest.mock('#/services/device/phoneWifi', () => ({
  ...jest.requireActual('#/services/device/phoneWifi'),
  switchWifiAndReadSsid: jest.fn(),
}));

const { sim, line, named, join } = useBridgeWorld();
/**
 * `more` is spread last, so a test can override the bridge flag and the password too.
 */
const record = (lnid: string, more: Partial<NetworkRecord> = {}): NetworkRecord => ({
  ...{ ...networkOf(sim, lnid), isBridgeProject: true, kestroPassword: PASSWORD },
  ...more,
});

/** The user chooses these Wi-Fis in the phone's settings, one at a time, then cancels. */
const willJoin = (...ssids: string[]) => {
  const asked: string[] = [];
  jest.mocked(switchWifiAndReadSsid).mockImplementation(async () => join(ssids.shift() ?? ''));
  // With one Wi-Fi left the second button is pressed, which leads to the switch above; with none
  // left the first one cancels. Two names thus allow two switches, and a third question is
  // canceled.
  jest.mocked(ask).mockImplementation(({ message = '', buttons }) => {
    asked.push(message);
    buttons[ssids.length ? 1 : 0]?.onPress?.();
    return 0;
  });
  // The array goes on filling after the return, so tests look at it once the work is done.
  return asked;
};
/**
 * The serial number proves which bridge has answered; without a target the result is undefined.
 */
const serial = (target: BridgeTarget | undefined) =>
  target && atBridge(target, nbGetSysinfo).then(({ serial_num }) => serial_num);

/**
 * After a canceled question, commands fail for a while without asking again. Tests wait this long
 * before they expect the next question.
 */
const afterPause = () => commonDelay(1500);

beforeEach(() => {
  // Clearing forgets the calls but keeps the implementations, so the defaults are set again below.
  jest.clearAllMocks();
  jest.mocked(isOpen).mockReturnValue(true);
  jest.mocked(askDevicePassword).mockResolvedValue(undefined);
  // Without names, every question about the Wi-Fi is canceled.
  willJoin();
});

test('through the cloud one bridge answers for all, also when the cloud has an old password', async () => {
  const network = record('harbourwall001');
  const target = await openBridges(network, true);
  const head = named('Harbour office');
  expect(target).toMatchObject({ fromNimbo: true, deviceInfo: { sn: head.serialNumber, kestroPsd: PASSWORD } });
  expect(await serial(target)).toBe(head.serialNumber);
  // A session that has ended is renewed without a question.
  head.sessions.clear();
  expect(await Promise.all([serial(target), serial(target)])).toEqual([head.serialNumber, head.serialNumber]);
  // The first command after the tunnels have closed fails, and the next one must get through
  // again.
  for (const tunnel of sim.world.tunnels) tunnel.closed = true;
  await expect(serial(target)).rejects.toThrow('No answer');
  expect(await serial(target)).toBe(head.serialNumber);
  expect(askDevicePassword).not.toHaveBeenCalled();
});

test('bridges of a project that is shared read-only cannot be changed', async () => {
  const { world } = sim;
  const guest = world.accounts.find(({ account }) => account === 'colleague@example.com');
  const project = world.networks.find(({ lnid }) => lnid === 'harbourwall001');
  if (!guest || !project) throw new Error('nobody to share with');
  project.shares = [{ accountId: guest.id, privilege: 'READ', shareCode: '', since: 0 }];
  await signIn(guest.account);
  const network = record(project.lnid, { isShared: true, syncNimboStatus: 'SYNCOK' });
  const bridge = { networkId: project.lnid, networkName: project.name };
  // Each call opens the bridges anew, so it sees the right as it is at that moment.
  const reasons = async () => whyFixed(bridge, (await openBridges(network, true)) as BridgeTarget);
  expect(await reasons()).toContain('change nothing');
  project.shares[0] = { accountId: guest.id, privilege: 'WRITE', shareCode: '', since: 0 };
  expect(await reasons()).toBe('');
  // The user loses the right while the page is open.
  const open = (await openBridges(network, true)) as BridgeTarget;
  // `open` was made while the user could still write, so the refusal must come from a check at the
  // time of the change.
  project.shares[0] = { accountId: guest.id, privilege: 'READ', shareCode: '', since: 0 };
  await expect(changePassword((work) => atBridge(open, work), open, 'Guest-2026', [])).rejects.toThrow('may not');
  const shown = await withCurrentRight(open);
  expect(whyFixed(bridge, shown)).toContain('change nothing');
  // If the right can't be read, the target must stay as it was, here read-only.
  jest.spyOn(sharing, 'isSurelyReadOnly').mockRejectedValueOnce(new Error('No answer'));
  expect(await withCurrentRight(shown)).toEqual(shown);
  expect(named('Harbour office').password).toBe(PASSWORD);
  project.shares = [];
  await signIn();
});

test('opening the bridges fails if none is online in the cloud', async () => {
  const bridges = ['Gatehouse', 'Crane'].map(named);
  for (const device of bridges) device.status = 'OFF';
  await expect(openBridges(record('quarrylink0001'), true)).rejects.toThrow('online');
  // They must be online again, or the next failure could come from their status.
  for (const device of bridges) device.status = 'ON';
  // A refusal doesn't mean that no bridge is online.
  await expect(openBridges(record('quarrylink0001', { nimboGroupId: 1 }), true)).rejects.toThrow('does not exist');
});

test('on site the phone needs a Wi-Fi on which a bridge answers', async () => {
  const network = record('quarrylink0001');
  // Without any Wi-Fi the result is undefined and nothing is asked. On a Wi-Fi without bridges
  // there is one question, and canceling it throws.
  for (const ssid of ['', 'CedarLane']) {
    join(ssid);
    // A home router answers as well.
    const asked = willJoin();
    const opening = openBridges({ ...network }, false);
    if (ssid) await expect(opening).rejects.toThrow(Canceled);
    else expect(await opening).toBeUndefined();
    expect(asked).toHaveLength(ssid ? 1 : 0);
  }
  willJoin('@Tolvar-b6E24');
  expect(await serial(await openBridges(network, false))).toBe(named('Crane').serialNumber);
});

test("a phone that reaches another project's bridge during a change is led back", async () => {
  join('@Tolvar-b6E10');
  const ssidList = [{ ssidName: '@Tolvar-b6E10' }, { ssidName: '@Tolvar-b6E24' }];
  const target = (await openBridges(record('quarrylink0001', { ssidList }), false)) as BridgeTarget;
  const asked = willJoin('@Tolvar-b6E24');
  // The other project's bridge has the same password.
  const ways = ['@Tolvar-b8D41'];
  const { serial_num } = await atBridge(target, (weburl, sid) => {
    // `splice(0)` empties the list, so only the first run moves the phone to the other project.
    // When `atBridge` repeats the work after leading the phone back, it stays on the right Wi-Fi.
    ways.splice(0).forEach((ssid) => void join(ssid));
    return nbGetSysinfo(weburl, sid);
  });
  expect([serial_num, asked.length]).toEqual([named('Crane').serialNumber, 1]);
});

test('a phone that has left the Wi-Fi of the bridges is led back to it', async () => {
  join('@Tolvar-b6E10');
  const network = record('quarrylink0001', {
    ssidList: [{ ssidName: '@Tolvar-b6E10' }, { ssidName: '@Tolvar-b6E24' }],
  });
  const target = (await openBridges(network, false)) as BridgeTarget;
  join('CedarLane');
  // The first choice has no bridge of the project, so a second question must follow.
  const asked = willJoin('HarborView-Staff', '@Tolvar-b6E24');
  // Both commands find the phone on the wrong Wi-Fi at once but must share the questions: two in
  // all, one for each choice, not four.
  const answers = await Promise.all([serial(target), serial(target)]);
  expect(answers).toEqual([named('Crane').serialNumber, named('Crane').serialNumber]);
  expect(asked).toEqual([expect.stringContaining('@Tolvar-b6E10'), expect.stringContaining('@Tolvar-b6E10')]);
  // The phone came back through another bridge, so the remembered access must now be that one's.
  expect(accessOf(target).sn).toBe(named('Crane').serialNumber);

  join('CedarLane');
  willJoin();
  await expect(serial(target)).rejects.toThrow(Canceled);
  // The screen below reads again, but doesn't repeat the question.
  const again = willJoin('@Tolvar-b6E24');
  await expect(serial(target)).rejects.toThrow('Connect the phone');
  expect(again).toEqual([]);
  await afterPause();
  join('@Tolvar-b6E24');

  // Another user has changed the password.
  await atBridge(target, (weburl, sid) =>
    nbSetWebPassword(weburl, sid, true, { lnid: network.lnid, newPassword: 'Other-2026' }),
  );
  // The remembered password no longer fits, and the mocked question returns undefined, which
  // counts as canceling.
  await expect(serial(target)).rejects.toThrow(Canceled);
  await afterPause();
  // The bridge refuses the first answer, so the question must come a second time.
  jest.mocked(askDevicePassword).mockResolvedValueOnce('wrong').mockResolvedValueOnce('Other-2026');
  expect(await serial(target)).toBe(named('Crane').serialNumber);

  // The phone's own change got no answer, so its record holds both passwords.
  network.triedPassword = 'Third-2026';
  for (const device of ['Gatehouse', 'Crane'].map(named)) {
    device.password = network.triedPassword;
    // Without sessions the next command must log in, and of the known passwords only the tried one
    // fits.
    device.sessions.clear();
  }
  expect(await serial(target)).toBe(named('Crane').serialNumber);
  // One canceled question and two answers make three; the login with the tried password has added
  // none.
  expect(askDevicePassword).toHaveBeenCalledTimes(3);
});

test('a project with other devices has Wi-Fis that lead to no bridge', async () => {
  join('@Tolvar-b8D41');
  // The listed Wi-Fi isn't the one the phone is on, yet the bridge that answers there is accepted
  // without a question.
  const network = record('harbourwall001', { isBridgeProject: false, ssidList: [{ ssidName: 'CedarLane' }] });
  expect(await serial(await openBridges(network, false))).toBe(named('Harbour office').serialNumber);
  expect(ask).not.toHaveBeenCalled();
});

test('a Wi-Fi of the same name does not lead to bridges of another project', async () => {
  join('@Tolvar-b8D41');
  const ssidList = [{ ssidName: 'Bridges' }, { ssidName: '@Tolvar-b8D41' }];
  const target = (await openBridges(record('harbourwall001', { ssidList }), false)) as BridgeTarget;
  const quarry = sim.world.lans.find(({ id }) => id === 'quarry');
  // The quarry's network now has an open Wi-Fi with a name that the harbour project lists too.
  Object.assign(quarry?.documents.wireless.ssidList[0], { ssidName: 'Bridges', encryptionMode: 'open', password: '' });
  // With equal passwords a successful login can't tell the two projects apart; the bridge's own
  // network has to.
  for (const device of ['Gatehouse', 'Crane'].map(named)) device.password = PASSWORD;
  join('Bridges');
  const asked = willJoin('@Tolvar-b8D41');
  const write = atBridge(target, (weburl, sid) => nbSetPykCountryCode(weburl, sid, 'JP'));
  expect(await write).toBe(true);
  expect(asked).toEqual([expect.stringContaining('Quarry camera link')]);
  // The write must have reached the harbour's bridge alone, after the phone was led back.
  expect(['Gatehouse', 'Harbour office'].map((name) => !!named(name).documents.country_code)).toEqual([false, true]);
  // The phone joins the other Wi-Fi just when its own bridges get the password of the others.
  line.fault = (request) =>
    isWrite(request, 'acConfig.set', 'kestro_password') ? async () => void join('Bridges') : undefined;
  const change = changePassword((work) => atBridge(target, work), target, PASSWORD, []);
  await expect(change).rejects.toThrow('Quarry camera link');
  // The failed change must not leave the quarry's bridge as the remembered access.
  expect(accessOf(target).sn).toBe(named('Harbour office').serialNumber);
});

test('a phone that loses the Wi-Fi while the password changes keeps both passwords', async () => {
  const wifi = join('@Tolvar-b6E10');
  const gatehouse = named('Gatehouse');
  const target = (await openBridges(
    record('quarrylink0001', { ssidList: [{ ssidName: wifi }] }),
    false,
  )) as BridgeTarget;
  // The bridge takes the new password, but the connection is cut before the phone learns of it.
  // Other requests get undefined and pass unharmed.
  line.fault = async (request) => {
    if (!isWrite(request, 'acConfig.set', 'kestro_password')) return undefined;
    gatehouse.password = 'Taken-2026';
    gatehouse.sessions.clear();
    join('CedarLane');
    return 'cut';
  };
  await expect(changePassword((work) => atBridge(target, work), target, 'Taken-2026', [])).rejects.toThrow(wifi);
  line.mend();
  join(wifi);
  // The phone can't know which password holds, so it must have kept both to get in without asking.
  expect(await serial(target)).toBe(gatehouse.serialNumber);
  expect(askDevicePassword).not.toHaveBeenCalled();
  // Other tests log in to this bridge with the usual password.
  gatehouse.password = PASSWORD;
});

test('the next user cannot use the former access to the bridges', async () => {
  join('@Tolvar-b8D41');
  const target = (await openBridges(record('harbourwall001'), false)) as BridgeTarget;
  // The empty access shows that `accessOf` answers from what it remembers for the network, not
  // from the target it is given.
  const next: BridgeTarget = { ...target, deviceInfo: { weburl: '' } };
  expect(accessOf(next)).toMatchObject({ kestroPsd: PASSWORD });
  await signIn('colleague@example.com');
  // After the change of user the remembered access is gone, and the target's own empty one is
  // returned.
  expect(accessOf(next)).toEqual({ weburl: '' });
  await signIn();
});

test('a user who has left the page is asked for nothing', async () => {
  jest.mocked(isOpen).mockReturnValue(false);
  join('@Tolvar-b6E10');
  // With the page left, a wrong password ends in an error instead of a question.
  await expect(openBridges(record('quarrylink0001', { kestroPassword: 'wrong' }), false)).rejects.toThrow('password');
  join('CedarLane');
  // This target is built by hand, because `openBridges` would already fail on this Wi-Fi.
  const target: BridgeTarget = { network: record('quarrylink0001'), fromNimbo: false, deviceInfo: { weburl: '' } };
  await expect(serial(target)).rejects.toThrow('Wi-\u2060Fi');
  expect(askDevicePassword).not.toHaveBeenCalled();
  expect(ask).not.toHaveBeenCalled();
});
