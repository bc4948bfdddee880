/*
 * Records in `done` the order in which the phone is tied to its Wi-Fi, used and released, and
 * compares it with the expected one. `speak` passes a task to `overWifi` or `overInternet`; the
 * task notes its name when it starts, then takes the given time. The tests set the phone's state
 * in `mockPhone` and move a mocked clock.
 */
import { Platform } from 'react-native';
import { overInternet, overWifi } from './overWifi';

const mockPhone = { used: 'cellular', isOnOwnWifi: false, tied: Promise.resolve(), done: [] as string[] };
/**
 * The same array as in `mockPhone`, so it is emptied through its length: a new array would leave
 * this name on the old one.
 */
const { done } = mockPhone;

jest.mock('../netInfo', () => ({ NetInfo: { fetch: async () => ({ type: mockPhone.used }) } }));
jest.mock('./index', () => ({
  isOnOwnWifi: async () => mockPhone.isOnOwnWifi,
  wifi: {
    getIP: async () => '192.168.1.5',
    forceWifiUsage: (isOn: boolean) => {
      mockPhone.done.push(isOn ? 'tie' : 'loosen');
      return isOn ? mockPhone.tied : Promise.resolve();
    },
  },
}));

beforeEach(() => {
  jest.useFakeTimers();
  jest.replaceProperty(Platform, 'OS', 'android');
  Object.assign(mockPhone, { used: 'cellular', isOnOwnWifi: false, tied: Promise.resolve() });
  done.length = 0;
});
afterEach(() => jest.useRealTimers());

const speak = (name: string, time: number, over = overWifi) =>
  over(async () => {
    done.push(name);
    await new Promise((resolve) => setTimeout(resolve, time));
    return name;
  });

test('the application is tied to a Wi-Fi without Internet while connections to its devices are opened', async () => {
  const [slow, quick] = [speak('slow', 5000), speak('quick', 10)];
  await jest.advanceTimersByTimeAsync(500);
  expect(done).toEqual(['tie', 'tie', 'slow', 'quick']);
  await jest.advanceTimersByTimeAsync(600);
  // At 1100 ms the slow task still has 3900 ms to go, yet the phone is already released: the tie
  // covers the opening, not the whole task.
  expect(done.slice(4)).toEqual(['loosen']);
  await jest.advanceTimersByTimeAsync(4000);
  expect(await Promise.all([slow, quick])).toEqual(['slow', 'quick']);
  expect(done).toHaveLength(5);
});

test('a phone that is tied too late is released again, and one that uses its Wi-Fi anyway is never tied', async () => {
  // Tying takes 3000 ms, but the task has run and ended by 2000 ms. The second "loosen" follows
  // once the late tie has taken effect.
  mockPhone.tied = new Promise((resolve) => setTimeout(resolve, 3000));
  const late = speak('late', 10);
  await jest.advanceTimersByTimeAsync(2000);
  expect(await late).toBe('late');
  expect(done).toEqual(['tie', 'late', 'loosen']);
  await jest.advanceTimersByTimeAsync(2000);
  expect(done.slice(3)).toEqual(['loosen']);

  mockPhone.used = 'wifi';
  done.length = 0;
  void speak('plain', 10);
  await jest.advanceTimersByTimeAsync(100);
  expect(done).toEqual(['plain']);
});

test('device and cloud are reached in turns on a phone that holds a second Wi-Fi for the device', async () => {
  Object.assign(mockPhone, { used: 'wifi', isOnOwnWifi: true });
  void speak('device', 400);
  await jest.advanceTimersByTimeAsync(50);
  void speak('cloud', 400, overInternet);
  await jest.advanceTimersByTimeAsync(50);
  void speak('device again', 400);
  await jest.advanceTimersByTimeAsync(5000);
  // The cloud asked at 50 ms and the second device task at 100 ms, yet the latter goes first,
  // while the first device task is running. The cloud starts only after the release.
  expect(done).toEqual(['tie', 'device', 'tie', 'device again', 'loosen', 'cloud']);

  done.length = 0;
  void speak('cloud', 400, overInternet);
  await jest.advanceTimersByTimeAsync(50);
  void speak('device', 400);
  await jest.advanceTimersByTimeAsync(5000);
  expect(done).toEqual(['cloud', 'tie', 'device', 'loosen']);
});
