import { WrongPassword } from './deviceAccess';
import { openUnasked, openWithPassword } from './knownPasswords';

/** A device that counts what it is sent. */
const deviceWith = (right: string) => {
  const sent: string[] = [];
  const open = async (password: string) => {
    sent.push(password);
    if (password !== right) throw new WrongPassword();
    return 'session';
  };
  return { sent, open };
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
])('a device is opened with %s', async (_, right, known, typed, expected) => {
  const { open, sent } = deviceWith(right);
  const login = await openWithPassword(known, open, typing(...typed));
  expect(login?.password).toBe(expected.at(-1));
  expect(sent).toEqual(expected);
});

test('what goes on by itself sends no refused password again', async () => {
  const { open, sent } = deviceWith('newest');
  const look = (known: object) => openUnasked(known, '10.0.0.1', open);
  expect([await look(network), await look(network)]).toEqual([undefined, undefined]);
  expect(await look({ ...network, kestroPassword: 'newest' })).toBe('session');
  expect(sent).toEqual(['old', 'new', 'newest']);
});
