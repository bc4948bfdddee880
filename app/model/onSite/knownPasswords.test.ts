import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../simulator/world';
import { deviceAt, WrongPassword } from './deviceAccess';
import { forgetRefusals, openUnasked, openWithPassword } from './knownPasswords';

const sim = useSimulator();

/** A device that records the passwords that it is sent. */
const deviceWith = (right: string) => {
  const sentPasswords: string[] = [];
  const open = async (password: string) => {
    sentPasswords.push(password);
    if (password !== right) throw new WrongPassword();
    return 'session';
  };
  return { sentPasswords, open };
};

const network = { kestroPassword: 'old', triedPassword: 'new' };
const typing =
  (...answers: string[]) =>
  async () =>
    answers.shift();

test.each([
  ['the one on record', 'old', network, [], ['old']],
  ['one that the devices were sent, and perhaps took', 'new', network, [], ['old', 'new']],
  [
    'one that is typed, each wrong one once',
    'right',
    network,
    ['old', 'typo', 'typo', 'right'],
    ['old', 'new', 'typo', 'right'],
  ],
  ['none without an empty one', 'right', { kestroPassword: '' }, [], []],
])('a device is opened with %s', async (_, right, record, typed, expected) => {
  const { open, sentPasswords } = deviceWith(right);
  const login = await openWithPassword(record, open, typing(...typed));
  expect(login?.password).toBe(expected.at(-1));
  expect(sentPasswords).toEqual(expected);
});

test('background work sends no refused password again', async () => {
  const { open, sentPasswords } = deviceWith('newest');
  const look = (record: object) => openUnasked(record, '10.0.0.1', open);
  expect([await look(network), await look(network)]).toEqual([undefined, undefined]);
  expect(await look({ ...network, kestroPassword: 'newest' })).toBe('session');
  expect(sentPasswords).toEqual(['old', 'new', 'newest']);
});

test('a refusal counts only in its network, until the next login there', async () => {
  const { open, sentPasswords } = deviceWith('other');
  const look = (lnid: string) => openUnasked({ lnid, kestroPassword: 'own' }, '10.0.0.1', open);
  for (const lnid of ['office', 'office', 'villa']) await look(lnid);
  expect(sentPasswords).toHaveLength(2);
  forgetRefusals({ lnid: 'office' });
  await look('office');
  await look('villa');
  expect(sentPasswords).toHaveLength(3);
});

test('a lock tells for how long, and says nothing about the password', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  const point = sim.world.devices.find(
    ({ lanId, productType }) => lanId === 'hotel' && productType === 'KIV',
  ) as Device;
  const hotel = { lnid: 'harborview0001', kestroPassword: point.password };
  const { open } = deviceAt(point.ip);
  point.lockedUntil = sim.world.clock.now() + 60000;
  await expect(openUnasked(hotel, point.ip, open)).rejects.toThrow(/\d+ s\./);
  await expect(openWithPassword(hotel, open)).rejects.toThrow(/\d+ s\./);
  point.lockedUntil = 0;
  expect(await openUnasked(hotel, point.ip, open)).toBeTruthy();
});
