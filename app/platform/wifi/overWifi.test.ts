import { Platform } from 'react-native';
import { overWifi } from './overWifi';

const mockPhone = { used: 'cellular', tied: Promise.resolve(), done: [] as string[] };
const { done } = mockPhone;

jest.mock('../netInfo', () => ({ NetInfo: { fetch: async () => ({ type: mockPhone.used }) } }));
jest.mock('./index', () => ({
  wifi: {
    getIP: async () => '192.168.1.5',
    forceWifiUsage: (on: boolean) => {
      mockPhone.done.push(on ? 'tie' : 'loosen');
      return on ? mockPhone.tied : Promise.resolve();
    },
  },
}));

beforeEach(() => {
  jest.useFakeTimers();
  jest.replaceProperty(Platform, 'OS', 'android');
  done.length = 0;
});
afterEach(() => jest.useRealTimers());

const speak = (name: string, time: number) =>
  overWifi(async () => {
    done.push(name);
    await new Promise((resolve) => setTimeout(resolve, time));
    return name;
  });

test('the application is tied to a Wi-Fi without Internet while connections to its devices are opened', async () => {
  const [slow, quick] = [speak('slow', 5000), speak('quick', 10)];
  await jest.advanceTimersByTimeAsync(500);
  expect(done).toEqual(['tie', 'tie', 'slow', 'quick']);
  await jest.advanceTimersByTimeAsync(600);
  expect(done.slice(4)).toEqual(['loosen']);
  await jest.advanceTimersByTimeAsync(4000);
  expect(await Promise.all([slow, quick])).toEqual(['slow', 'quick']);
  expect(done).toHaveLength(5);
});

test('a phone that is tied too late is let go again, and one that uses its Wi-Fi anyway never tied', async () => {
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
