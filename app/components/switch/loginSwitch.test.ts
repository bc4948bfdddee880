/*
 * Tests the login to simulated switches: with a password that differs from the network's, with no
 * known network password, and with a question called off or a switch that is off. The password
 * dialog is replaced by a queue of answers, and the simulator's devices show which password a
 * switch holds afterwards.
 */
import { overlays } from '#/core/overlays';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { loqTestPassword } from '#/services/switch/loq/loqCare';
import { useSimulator } from '#/testing/simulator';
import { firmware } from '../../../simulator/models';
import type { Device } from '../../../simulator/world';
import { _loginLoqDevice } from './loginSwitch';

/**
 * The answers that the user will give, in order. Each question takes one, and an empty queue gives
 * `undefined`, which counts as calling the question off.
 */
const typed: (string | undefined)[] = [];
const mockAsked: string[] = [];
jest.mock('#/components/overlay/askDevicePassword', () => ({
  askDevicePassword: async (question: string) => {
    mockAsked.push(question);
    return typed.shift();
  },
}));

const PASSWORD = 'Network-2026';
const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/lan');
const told = jest.spyOn(overlays, 'show').mockReturnValue({} as never);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;
const record = ({ serialNumber, ip, productType, software }: Device) => ({
  serialNumber,
  ip,
  product: productType,
  softwareVersion: software,
});

// The firmware decides the form of the login: for generation 2 it is the password itself, for
// generation 30 a digest header.
test.each([
  { generation: 2, login: /^Network-2026$/ },
  { generation: 30, login: /^Digest username=/ },
])(
  'a smart switch of generation $generation with another password takes the network’s',
  async ({ generation, login }) => {
    const device = named('Floor 1 switch');
    Object.assign(device, { software: firmware(generation), password: 'old "one" ü' });
    // The network's password is tried first and refused, then "a wrong one" is refused, and the
    // third attempt gets in.
    typed.push('a wrong one', 'old "one" ü');
    told.mockClear();
    const item = record(device);
    expect(await _loginLoqDevice(item, PASSWORD)).toMatchObject({
      code: 0,
      kestroUserToken: expect.stringMatching(login),
    });
    expect(device.password).toBe(PASSWORD);
    expect(JSON.stringify(told.mock.calls)).not.toContain(PASSWORD);
    // The login is also written to the record that was passed in, whose type here lacks that
    // field.
    const { kestroUserToken = '' } = item as { kestroUserToken?: string };
    expect((await loqTestPassword(device.ip, kestroUserToken)).code).toBe(0);
  },
);

test.each(['Floor 3 switch', 'Core switch'])('%s: a network without a known password gives it none', async (host) => {
  const device = named(host);
  typed.push('wrong', PASSWORD);
  mockAsked.length = 0;
  line.mend();
  expect(await _loginLoqDevice(record(device), '')).toMatchObject({ code: 0 });
  // The second question's own wording contains "wrong"; the typed password is not passed to it.
  expect(mockAsked).toEqual(["Enter the switch's password", expect.stringContaining('wrong')]);
  expect(line.asked.filter(({ route }) => route.includes('set_password'))).toEqual([]);
  expect(device.password).toBe(PASSWORD);
});

test.each(['Floor 2 switch', 'Core switch'])('%s: a question called off and no answer are no login', async (host) => {
  const device = named(host);
  device.password = 'another';
  typed.push(undefined);
  await expect(_loginLoqDevice(record(device), PASSWORD)).rejects.toThrow('User canceled.');
  device.status = 'OFF';
  // No answer is queued here, so a question would end in a rejection instead of this code.
  expect((await _loginLoqDevice(record(device), PASSWORD)).code).toBe(-1001);
});
