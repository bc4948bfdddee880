/*
 * Runs `_loginLoqDevice` and `askSwitch` against simulated switches, whose passwords and state the
 * tests set directly. The mocked password prompt takes its answers from `typedPasswords` and notes
 * its questions in `mockAsked`, so a test queues the answers before it logs in and can count the
 * questions afterwards. `line` can cut requests on their way and lists those that were sent, which
 * shows how many logins were really tried.
 */
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { loqTestPassword } from '#/services/switch/loq/loqCare';
import { useSimulator } from '#/testing/simulator';
import { firmware } from '../../../simulator/models';
import type { Device } from '../../../simulator/world';
import { askSwitch } from './askSwitch';
import { _loginLoqDevice } from './loginSwitch';

/**
 * The answers of the user, first in, first out. Undefined means that he cancels, and an empty
 * queue gives undefined, too: one question more than expected ends the login instead of hanging
 * the test.
 */
const typedPasswords: (string | undefined)[] = [];
const mockAsked: string[] = [];
jest.mock('#/model/onSite/askDevicePassword', () => ({
  askDevicePassword: async (question: string) => {
    mockAsked.push(question);
    return typedPasswords.shift();
  },
}));

const PASSWORD = 'Network-2026';
const network = { lnid: 'harborview0001', kestroPassword: PASSWORD };
const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/lan');
const shownOverlays = jest.spyOn(overlays, 'show').mockReturnValue({} as never);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;
/**
 * The item has no `kestroUserToken`, so a login with a new record can't lean on the session of an
 * earlier one.
 */
const record = ({ serialNumber, hostName, ip, productType, software }: Device) => ({
  serialNumber,
  hostName,
  ip,
  product: productType,
  softwareVersion: software,
});

test.each([
  { generation: 2, login: /^Network-2026$/ },
  { generation: 30, login: /^Digest username=/ },
])(
  'a smart switch of generation $generation with another password takes the network’s',
  async ({ generation, login }) => {
    const device = named('Floor 1 switch');
    // The quotes and the umlaut must survive both forms of login: the plain password and the
    // quoted fields of a Digest header.
    Object.assign(device, { software: firmware(generation), password: 'old "one" ü' });
    typedPasswords.push('a wrong one', 'old "one" ü');
    shownOverlays.mockClear();
    const item = record(device);
    expect(await _loginLoqDevice(item, network)).toMatchObject({
      code: 0,
      kestroUserToken: expect.stringMatching(login),
    });
    expect(device.password).toBe(PASSWORD);
    // Messages may tell the user that the password was changed, but must not show it.
    expect(JSON.stringify(shownOverlays.mock.calls)).not.toContain(PASSWORD);
    // The login is also written into the item that was passed in, where `askSwitch` looks for it.
    // It must fit the new password, not the typed one, which has just been replaced.
    const { kestroUserToken = '' } = item as { kestroUserToken?: string };
    expect((await loqTestPassword(device.ip, kestroUserToken)).code).toBe(0);
  },
);

test('a smart switch that could not take the network’s password gets it at the next login', async () => {
  const device = named('Floor 2 switch');
  device.password = 'its own';
  typedPasswords.push('its own');
  // Cuts only the change of the password. The login itself gets through and has to succeed with
  // the switch's own password.
  line.fault = ({ route }) => (route.includes('set_password') ? 'cut' : undefined);
  expect(await _loginLoqDevice(record(device), network)).toMatchObject({ code: 0 });
  expect(device.password).toBe('its own');
  line.mend();
  // Nothing was queued for this second login, so it must remember 'its own' from the first one to
  // get in and repeat the change.
  expect(await _loginLoqDevice(record(device), network)).toMatchObject({ code: 0 });
  expect(device.password).toBe(PASSWORD);
});

test('smart switches keep their password when the network has another one by now', async () => {
  const gateway = named('Hotel gateway');
  const allDevices = [gateway, ...['Floor 1 switch', 'Floor 2 switch'].map(named)];
  for (const device of allDevices) device.password = 'Changed-2027';
  // Both logins start with the outdated Network-2026 in `network`, yet the gateway may count only
  // one wrong password. What it said about that password for the first switch has to serve for the
  // second, too.
  for (const device of allDevices.slice(1)) {
    typedPasswords.push('Changed-2027');
    expect(await _loginLoqDevice(record(device), { ...network, lnid: 'unaware' })).toMatchObject({ code: 0 });
    expect(device.password).toBe('Changed-2027');
  }
  // The gateway counts wrong passwords.
  expect(gateway.failedLogins).toBe(1);
  for (const device of allDevices) device.password = PASSWORD;
});

test.each(['Floor 3 switch', 'Core switch'])('%s: a network without a known password gives it none', async (host) => {
  const device = named(host);
  typedPasswords.push('wrong', PASSWORD);
  mockAsked.length = 0;
  line.mend();
  // Without `kestroPassword` there is nothing to try first, so the prompt comes at once: 'wrong'
  // is refused, and the second question says so in a line of its own.
  expect(await _loginLoqDevice(record(device), {})).toMatchObject({ code: 0 });
  const question = `Password of ${host} (${device.serialNumber})`;
  expect(mockAsked).toEqual([question, expect.stringMatching(/\nwrong password$/i)]);
  expect(line.requests.filter(({ route }) => route.includes('set_password'))).toEqual([]);
  expect(device.password).toBe(PASSWORD);
});

test.each(['Floor 2 switch', 'Core switch'])(
  '%s: the login fails without an answer, and if the user cancels',
  async (host) => {
    const device = named(host);
    Object.assign(device, { password: 'another', status: 'OFF' });
    expect((await _loginLoqDevice(record(device), network)).code).toBe(-1001);
    device.status = 'ON';
    // A switch that is off gives a code, but a cancel rejects. `askSwitch` relies on this
    // difference to return the refusal when the user gives no password.
    typedPasswords.push(undefined);
    await expect(_loginLoqDevice(record(device), network)).rejects.toThrow('User canceled.');
  },
);

test('a switch’s own password is asked for once in a login, and no refused one sent again', async () => {
  const device = named('Core switch');
  Object.assign(device, { password: 'its own', failedLogins: 0 });
  const villa = { lnid: 'another', kestroPassword: PASSWORD };
  const logIn = async () => (await _loginLoqDevice(record(device), villa)).code;
  mockAsked.length = 0;
  typedPasswords.push('its own');
  line.mend();
  expect([await logIn(), await logIn(), await logIn()]).toEqual([0, 0, 0]);
  expect(mockAsked).toHaveLength(1);
  // The first login takes two requests, the network's password and then the typed one. The other
  // two send only the remembered password: 2 + 1 + 1 = 4.
  expect(line.requests.filter(({ route }) => route.includes('/auth'))).toHaveLength(4);
  // The next user of this phone may have the same network, and not its passwords.
  await signIn('colleague@example.com');
  // The cancel can reject only if the prompt is reached. With the first user's remembered
  // password, the login would give 0.
  typedPasswords.push(undefined);
  await expect(logIn()).rejects.toThrow('User canceled.');
  await signIn();
});

test('no request goes to a switch without a login, or with one that it refused', async () => {
  const device = named('Floor 2 switch');
  Object.assign(device, { password: PASSWORD, status: 'ON' });
  const item = record(device) as unknown as DeviceRecord;
  const logins: string[] = [];
  const ask = () =>
    askSwitch({ network: { ...network, lnid: 'asking' }, item }, (ip, login) => {
      // Notes the login of each request that really reaches this callback, to tell sent requests
      // from refusals that `askSwitch` makes up itself.
      logins.push(login);
      return loqTestPassword(ip, login);
    });
  expect((await ask()).code).toBe(0);
  device.password = 'Changed-2027';
  // One cancel for each of the two calls below, as both ask for the password.
  typedPasswords.push(undefined, undefined);
  expect([(await ask()).code, (await ask()).code]).toEqual([401, 401]);
  // The first call sends one request after its login. The second sends the old login, is refused
  // and drops it from the item. The third has none left, so it returns 401 without sending: 1 + 1
  // + 0 = 2.
  expect(logins).toHaveLength(2);
  expect(logins).not.toContain('');
  device.password = PASSWORD;
});

test('requests at the same time share one login', async () => {
  const device = named('Core switch');
  Object.assign(device, { password: 'its own', failedLogins: 0 });
  const item = record(device) as unknown as DeviceRecord;
  const together = { network: { ...network, lnid: 'together' }, item };
  mockAsked.length = 0;
  typedPasswords.push('its own');
  line.mend();
  // All three start before the item has a login. If each signed in for itself, the second prompt
  // would find the queue empty, and its request would end in a refusal.
  const answers = await Promise.all([1, 2, 3].map(() => askSwitch(together, async () => ({ code: 0 }))));
  expect(answers).toEqual([{ code: 0 }, { code: 0 }, { code: 0 }]);
  expect(mockAsked).toHaveLength(1);
  // The network's password, which is refused, and the typed one, once for all three requests.
  expect(line.requests.filter(({ route }) => route.includes('/auth'))).toHaveLength(2);
});

test('a locked switch says so, and asks for no password', async () => {
  const device = named('Core switch');
  // The lock ends by the simulator's clock, so it has to be set from that clock, too.
  Object.assign(device, { password: PASSWORD, lockedUntil: sim.world.clock.now() + 60000 });
  mockAsked.length = 0;
  expect((await _loginLoqDevice(record(device), { kestroPassword: PASSWORD })).msg).toMatch(/Try again in \d+ s/);
  device.lockedUntil = 0;
  expect(mockAsked).toEqual([]);
});

test('another network’s switch, at the same address and with the same password, is not worked with', async () => {
  const device = named('Core switch');
  // Only the serial number differs from the switch that answers. `toEqual` also makes sure that no
  // `kestroUserToken` comes with the failure, though the password was right.
  const login = await _loginLoqDevice({ ...record(device), serialNumber: 'ours' }, network);
  expect(login).toEqual({ code: -1001, msg: I18n.t('errorCode.authWrongLnid') });
});
