/*
 * Runs `kestroReLogin` against a simulated site and checks what goes out, what the user is asked
 * and what lands on the record. The phone's Wi-Fi decides which main device answers, and the
 * `failedLogins` count of `gateway` shows how many wrong passwords reached it. `userWho` plays the
 * user, while the spy on `updateNetwork` catches what would be saved. Refused passwords are
 * remembered between logins, so the setup before each test has to clear them along with the
 * device's counters.
 */
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { readState } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import * as login from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import type { Device, Lan } from '../../../simulator/world';
import { kestroSetKestroPassword } from './adminPassword';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';
import { forgetRefusals } from './knownPasswords';
import { kestroReLogin, type PasswordScreen } from './reLogin';

const sim = useSimulator();
const stored = jest.spyOn(networkStore, 'updateNetwork').mockResolvedValue();
const lnid = 'harborview0001';
let gateway: Device;

const joinWifi = (ssid: string) => {
  // Phones that exist already move along with `newPhone`, so a test can change the Wi-Fi between
  // two logins.
  for (const phone of [sim.world.newPhone, ...sim.world.phones.values()]) phone.ssid = ssid;
};

beforeEach(() => {
  joinWifi('HarborView-Staff');
  jest.spyOn(console, 'log').mockImplementation(() => {});
  stored.mockClear();
  const wifis = ['HarborView-Staff', 'HarborView-Guest'];
  // Refusals are kept by network and address, and the text must equal the address that
  // `kestroReLogin` looks up. If they stayed, a later test's 'old' would be skipped and its count
  // of failed logins would be too low. `{}` stands for the tests whose record has no `lnid`.
  for (const network of [{}, { lnid }]) for (const wifi of wifis) forgetRefusals(network, `main device on ${wifi}`);
  gateway = mainDeviceOf(sim.world, sim.world.lans[0] as Lan) as Device;
  Object.assign(gateway, { password: 'Network-2026', failedLogins: 0, lockedUntil: 0 });
});

/** A user who answers each question with the next of these; null cancels. */
const userWho = (...answers: (string | null)[]) => {
  const screen: PasswordScreen & { promptCount: number } = {
    promptCount: 0,
    onInputPwdCancel: jest.fn(),
    setState: ({ onInputPwdConfirm, onInputPwdCancel }) => {
      // Closing the prompt also calls `setState`, with both callbacks undefined. Without this
      // check, each closing would use up an answer and count as a question.
      if (!onInputPwdConfirm) return;
      screen.promptCount += 1;
      const answer = answers.shift();
      // An empty string is still an answer. When the answers have run out, `shift` gives
      // undefined, which cancels like null, so an unexpected question can't leave the login
      // waiting.
      if (typeof answer === 'string') onInputPwdConfirm(answer);
      else onInputPwdCancel?.();
    },
  };
  return screen;
};

// 'old' and 'typo' are refused, then 'Network-2026' is accepted, which sets the device's count
// back to 0. Only the password that had been stored becomes a former one; 'typo' leaves no trace.
// Password and session arrive in a single update.
test('a typed password replaces the stored one only once the device took it', async () => {
  const network: OnSiteNetwork = { lnid, kestroPassword: 'old' };
  const screen = userWho('typo', 'Network-2026');
  const sid = await kestroReLogin(network, 3, { stop: false }, screen);
  expect(screen.promptCount).toBe(2);
  expect(gateway.failedLogins).toBe(0);
  const learnt = { kestroPassword: 'Network-2026', formerPasswords: ['old'] };
  expect(stored.mock.calls).toEqual([[{ lnid, ...learnt, kestroUserToken: sid }]]);
});

test('where no password can be read, the user is asked before the device is', async () => {
  const login = (screen?: PasswordScreen) => kestroReLogin({ lnid }, 3, { stop: false }, screen);
  // With neither a password nor a screen, the login gives up before it sends anything.
  expect(await login()).toBeUndefined();
  // After an empty answer the question comes again.
  expect(await login(userWho('', 'Network-2026'))).toBeTruthy();
  expect(gateway.failedLogins).toBe(0);
});

// Refusals don't count towards `tryLimit`, but cancellations do. 'old' and 'typo' make two failed
// logins, then the first null is failure 1 and brings the question back after a second, and the
// next null is failure 2, which sets the flag and throws.
test('canceling keeps the stored password, which is not tried again', async () => {
  const network: OnSiteNetwork = { kestroPassword: 'old' };
  const flag = { stop: false };
  const screen = userWho('typo', null, null);
  await expect(kestroReLogin(network, 2, flag, screen)).rejects.toThrow(I18n.t('utils.reLoginFail'));
  expect(screen.onInputPwdCancel).toHaveBeenCalledTimes(2);
  expect(gateway.failedLogins).toBe(2);
  expect(flag.stop).toBe(true);
  expect(network).toEqual({ kestroPassword: 'old' });
});

test('the user is not asked after the login was stopped', async () => {
  const flag = { stop: false };
  const screen = userWho('Network-2026');
  const login = kestroReLogin({ kestroPassword: 'old' }, 3, flag, screen);
  // The login is still waiting for the main device's address here, so its loop finds the flag set
  // before the first round.
  flag.stop = true;
  expect(await login).toBeUndefined();
  expect(screen.promptCount).toBe(0);
});

test('a password that is typed after the login was stopped is neither tried nor stored', async () => {
  const flag = { stop: false };
  const user = userWho('typo');
  const slow: PasswordScreen = {
    ...user,
    // The flag is set while the question is open. 'old' has gone out by then, hence one failed
    // login; 'typo' is queued, but the loop ends before sending it.
    setState: (prompt) => {
      flag.stop = true;
      user.setState(prompt);
    },
  };
  const network: OnSiteNetwork = { lnid, kestroPassword: 'old' };
  expect(await kestroReLogin(network, 3, flag, slow)).toBeUndefined();
  expect(gateway.failedLogins).toBe(1);
  expect([network.kestroPassword, stored.mock.calls]).toEqual(['old', []]);
});

test("another network's main device is not taken for the network's own", async () => {
  const office = { lnid: 'maplestreet001', kestroPassword: 'Office-2026' };
  const login = (network: OnSiteNetwork) => kestroReLogin(network, 3, { stop: false }, userWho('Network-2026'));
  // 'Office-2026' is refused and the typed password is accepted, but the device then proves to
  // belong to another network. That throws before anything is kept, so the record still has its
  // own password.
  await expect(login(office)).rejects.toThrow(I18n.t('errorCode.authWrongLnid'));
  expect([office.kestroPassword, stored.mock.calls]).toEqual(['Office-2026', []]);
  // The devices don't know what the cloud calls a network without an id of its own.
  expect(await login({ lnid: 'old_7' })).toBeTruthy();
});

test('a password that was changed meanwhile stays', async () => {
  const network: OnSiteNetwork = { lnid, kestroPassword: 'Network-2026' };
  const login = kestroReLogin(network, 1, { stop: false });
  // The login copied the record before its first wait, so it still sends 'Network-2026'. As that
  // equals the copy's password, only the session is written and 'changed' survives.
  network.kestroPassword = 'changed';
  const kestroUserToken = await login;
  expect(network.kestroPassword).toBe('changed');
  expect(stored.mock.calls).toEqual([[{ lnid, kestroUserToken }]]);
});

test('without a question, a refused password ends the login', async () => {
  const network = { kestroPassword: 'old', formerPasswords: ['older'] };
  expect(await kestroReLogin(network, 3, { stop: false }, undefined, false)).toBeUndefined();
  expect(gateway.failedLogins).toBe(1);
});

// Every login here has a `tryLimit` of 1, so a single null ends it, and the catch turns the error
// into undefined.
test('a refused password goes out again only if the user types it, the network gets it, or on another Wi-Fi', async () => {
  const network: OnSiteNetwork = { lnid, kestroPassword: 'old' };
  const login = (...typed: (string | null)[]) =>
    kestroReLogin(network, 1, { stop: false }, userWho(...typed)).catch(() => undefined);
  // The first round sends 'old' and the count becomes 1. The second skips it as refused and goes
  // straight to the question, so the count stays at 1.
  for (const failed of [1, 1]) {
    expect(await login(null)).toBeUndefined();
    expect(gateway.failedLogins).toBe(failed);
  }
  joinWifi('HarborView-Guest');
  await login(null);
  expect(gateway.failedLogins).toBe(2);
  gateway.password = 'old';
  // Typed passwords aren't checked against the refusals, so 'old' goes out although this Wi-Fi has
  // refused it. Its success clears the refusals here, and the next login can send it unasked.
  expect(await login('old')).toBeTruthy();
  await login();
  expect(gateway.failedLogins).toBe(0);
  await keepOnRecord(network, { kestroPassword: 'new' }, false);
  await login(null);
  gateway.password = 'new';
  // Writing the same password again must lift its refusal: the login below has no typed answer, so
  // it succeeds only if 'new' is sent once more.
  await keepOnRecord(network, { kestroPassword: 'new' }, false);
  expect(await login()).toBeTruthy();
});

test('each place of a project may have a password of its own, and is asked for it only once', async () => {
  const [, lan] = sim.world.lans as [Lan, Lan];
  const flat = mainDeviceOf(sim.world, lan) as Device;
  // The second main device joins the same network, so both places share one record but not one
  // password.
  Object.assign(flat, { networkId: lnid, password: 'Network-2026', failedLogins: 0, lockedUntil: 0 });
  const mastersInCloud = [gateway, flat].map(({ serialNumber }) => ({ serialNumber })) as DeviceRecord[];
  const network: NetworkRecord = { lnid, kestroPassword: 'Network-2026', mastersInCloud };
  const signIns = jest.spyOn(login, 'kestroSignIn');
  /** Opens the project's page on that Wi-Fi. Returns how many passwords have gone out. */
  const openOn = async (ssid: string, ...typed: (string | null)[]) => {
    joinWifi(ssid);
    const screen = userWho(...typed);
    signIns.mockClear();
    const sid = await kestroReLogin(network, 1, { stop: false }, screen).catch(() => undefined);
    // A session is expected unless the user cancels, and exactly as many questions as there are
    // typed answers. A call without answers therefore demands a silent login.
    expect([!!sid, screen.promptCount]).toEqual([!typed.includes(null), typed.length]);
    if (sid) await readState(network, false);
    return signIns.mock.calls.length;
  };
  const flatWifi = lan.documents.wireless.ssidList[0].ssidName;

  // However often one place changes its password, the other keeps the one that it has.
  flat.password = 'Colleague-1';
  await openOn(flatWifi, 'Colleague-1');
  // Four changes are more than the three passwords that a login sends unasked. If simply the
  // newest went first, the gateway's 'Network-2026' would no longer be among them.
  for (const newPassword of ['Flat-1', 'Flat-2', 'Flat-3', 'Flat-4']) {
    await kestroSetKestroPassword(network, { newPassword });
    expect(flat.password).toBe(newPassword);
    await openOn(flatWifi);
  }
  for (const ssid of ['HarborView-Staff', flatWifi, 'HarborView-Guest', flatWifi]) await openOn(ssid);

  // What a colleague has changed is asked for, and no wrong password goes out twice.
  gateway.password = 'Hotel-2';
  expect(await openOn('HarborView-Staff', null)).toBeLessThan(5);
  await openOn(flatWifi);
  // Refused passwords are dropped before the limit of three applies, so 0 means that the earlier
  // visit had tried all that the record offers here. The login at the other place must not have
  // cleared these refusals.
  expect(await openOn('HarborView-Staff', null)).toBe(0);
  await openOn('HarborView-Staff', 'Hotel-2');
  for (const ssid of [flatWifi, 'HarborView-Staff']) await openOn(ssid);
});

// 'old' and 'tried' go out, which makes two failures; 'older' and 'oldest' stay unsent because the
// record lists no further main devices.
test('a network with one main device sends only its own password, and what it may have been given', async () => {
  const network = { lnid, kestroPassword: 'old', triedPassword: 'tried', formerPasswords: ['older', 'oldest'] };
  await expect(kestroReLogin(network, 1, { stop: false }, userWho(null))).rejects.toThrow();
  expect(gateway.failedLogins).toBe(2);
});
