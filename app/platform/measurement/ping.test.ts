/*
 * Checks which outcomes of a connection count as an answer to a ping, and how the port is chosen.
 * A fake socket notes each attempt in `mockNet` and answers as the current test decides, while
 * fake timers make the delays exact. The ports that `ping` has learned outlive a call, and the
 * last test relies on this.
 */
import { ping } from './ping';

type Answer = 'connect' | 'refused' | 'unreachable' | 'nothing';
type Knock = { host: string; port: number; connectTimeout: number };

/**
 * Jest moves `jest.mock` calls to the top and lets their factories use outer variables only if the
 * names begin with "mock".
 */
const mockNet = { knocks: [] as Knock[], open: 0, answer: (_: Knock): Answer => 'nothing' };
const { knocks } = mockNet;

/** Behaves like the library: an error closes the socket, and silence lasts until the timeout. */
jest.mock('react-native-tcp-socket', () => ({
  Socket: class {
    told: Record<string, (error?: string) => void> = {};
    on = (event: string, listener: () => void) => {
      this.told[event] = listener;
    };
    destroy = () => {
      // Only an accepted connection raises the count, so destroying a socket after an error or
      // silence would make it negative and fail the check in `send`.
      mockNet.open -= 1;
    };
    connect = (knock: Knock) => {
      mockNet.knocks.push(knock);
      const answer = mockNet.answer(knock);
      const errors = {
        refused: 'isConnected failed: ECONNREFUSED (Connection refused)',
        unreachable: 'No route to host',
      };
      if (answer === 'connect') mockNet.open += 1;
      if (answer !== 'nothing') {
        setTimeout(() => (answer === 'connect' ? this.told.connect?.() : this.told.error?.(errors[answer])), 30);
      }
    };
  },
}));
jest.mock('../wifi/overWifi', () => ({
  overWifi: (speak: () => unknown) => speak(),
  overInternet: (speak: () => unknown) => speak(),
}));

beforeEach(() => {
  jest.useFakeTimers();
  // Emptied in place, because `knocks` and `mockNet.knocks` are the same array.
  knocks.length = 0;
});
afterEach(() => jest.useRealTimers());

const send = async (address: string, count: number, answer: typeof mockNet.answer) => {
  mockNet.answer = answer;
  const result = ping(address, count, 1);
  // Packets start one second apart, and a silent connection is given up after 2.5 seconds. With
  // three packets the last ends at 4.5 seconds, within the 6 allowed here.
  await jest.advanceTimersByTimeAsync(count * 1000 + 3000);
  expect(mockNet.open).toBe(0);
  return result;
};

test('an accepted or refused connection is an answer; silence and unreachable hosts are losses', async () => {
  const reachable = { address: '10.44.77.253', pingOk: true, lossRate: 0, delay: 30 };
  const unreachable = { address: '10.44.77.253', pingOk: false, lossRate: 100, delay: -1 };
  expect(await send('10.44.77.253', 3, () => 'connect')).toEqual(reachable);
  expect(await send('10.44.77.253', 3, () => 'refused')).toEqual(reachable);
  expect(await send('10.44.77.253', 3, () => 'unreachable')).toEqual(unreachable);
  expect(await send('10.44.77.253', 3, () => 'nothing')).toEqual(unreachable);
  expect(await send('', 3, () => 'connect')).toEqual({ ...unreachable, address: '' });
});

test('an address that answers at only one port is found, and asked there from then on', async () => {
  const nameServer = ({ port }: Knock) => (port === 53 ? 'connect' : 'nothing');
  // The first packet tries port 443 and is lost, the second tries 53 and is answered: 50 percent.
  // The next call starts with 53 and loses nothing.
  expect(await send('1.1.1.1', 2, nameServer)).toMatchObject({ pingOk: true, lossRate: 50 });
  expect(await send('1.1.1.1', 2, nameServer)).toMatchObject({ pingOk: true, lossRate: 0 });
  // Many gateways without Internet answer at port 80.
  expect(knocks.every(({ port }) => port === 53 || port === 443)).toBe(true);
});
