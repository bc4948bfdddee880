/*
 * Runs `findAndConnect` against a mocked Wi-Fi library, with the phone's system, its current
 * network and the clock under the tests' control. Each test sets how the library answers, joins
 * through `join` and checks the result derived from that answer. The module keeps the name it
 * joined last from one test to the next, and `mockSsid` isn't reset either.
 */
import { Platform } from 'react-native';
import WifiManager from 'react-native-wifi-reborn';
import { isOnOwnWifi, wifi } from './index';

let mockSsid = 'Home';

jest.mock('react-native-wifi-reborn', () => ({
  connectToProtectedWifiSSID: jest.fn(),
  loadWifiList: jest.fn(),
  reScanAndLoadWifiList: jest.fn(),
  forceWifiUsageWithOptions: jest.fn(async () => {}),
}));
jest.mock('../netInfo', () => ({ NetInfo: { fetch: async () => ({ type: 'wifi', details: { ssid: mockSsid } }) } }));

const manager = jest.mocked(WifiManager);
const factory = { SSID: '@Tolvar-m7F3A', BSSID: '', capabilities: '', frequency: 2437, level: -50, timestamp: 0 };
const join = (password = '') => wifi.findAndConnect('@Tolvar-m7F3A', password);

beforeEach(() => {
  jest.useFakeTimers();
  jest.replaceProperty(Platform, 'OS', 'android');
  jest.spyOn(console, 'log').mockImplementation(() => {});
  manager.forceWifiUsageWithOptions.mockClear();
  manager.connectToProtectedWifiSSID.mockClear();
  // The last scan already lists the network, so joining goes ahead without a new scan unless a
  // test changes this.
  manager.loadWifiList.mockResolvedValue([factory]);
});
afterEach(() => jest.useRealTimers());

test('joining waits for the user, and leaves the cloud reachable', async () => {
  const settled = jest.fn();
  manager.connectToProtectedWifiSSID.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 90000));
    mockSsid = '@Tolvar-m7F3A';
  });
  const joined = join();
  void joined.then(settled);
  await jest.advanceTimersByTimeAsync(80000);
  expect(settled).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(20000);
  expect(await joined).toBe('joined');
  expect(manager.connectToProtectedWifiSSID.mock.calls[0]?.[0].timeout).toBeGreaterThan(90);
  // The single call is the release after joining: the mocked library ties nothing itself.
  expect(manager.forceWifiUsageWithOptions.mock.calls).toEqual([[false, expect.anything()]]);
  expect(await isOnOwnWifi()).toBe(true);
  // The module still remembers the joined name, but the phone now reports another, so the
  // comparison fails.
  mockSsid = 'Home';
  expect(await isOnOwnWifi()).toBe(false);
});

test('the user’s refusal and an impossible password give "refused", a missing permission throws', async () => {
  manager.connectToProtectedWifiSSID.mockRejectedValue(new Error('didNotFindNetwork'));
  expect(await join()).toBe('refused');
  // The library may have tied the application to a Wi-Fi that it then failed to join.
  expect(manager.forceWifiUsageWithOptions).toHaveBeenLastCalledWith(false, expect.anything());
  // The "ü" lies outside the accepted range from space to "~", so the library isn't called and its
  // count stays at 1.
  expect(await join('Schlüssel')).toBe('refused');
  expect(manager.connectToProtectedWifiSSID).toHaveBeenCalledTimes(1);
  // The scan is read before the `try` block, so its error reaches the caller instead of becoming
  // "refused".
  manager.loadWifiList.mockRejectedValue(new Error('Location permission is not granted'));
  await expect(join()).rejects.toThrow('Location permission');
});

test('a scan that never reports its end is given up', async () => {
  manager.loadWifiList.mockResolvedValue([]);
  // This promise never settles, so only the timeout of 10000 ms ends the race. The last scan is
  // then read again, and is still empty.
  manager.reScanAndLoadWifiList.mockReturnValue(new Promise(() => {}));
  const joined = join();
  await jest.advanceTimersByTimeAsync(10000);
  expect(await joined).toBe('notFound');
});

test('an iPhone that does not reach the Wi-Fi may try again, unless the user refuses', async () => {
  jest.replaceProperty(Platform, 'OS', 'ios');
  // Both failures carry the same message, so only `code` can tell them apart.
  const fail = (code: string) =>
    manager.connectToProtectedWifiSSID.mockRejectedValueOnce(Object.assign(new Error('Unable to connect'), { code }));
  fail('unableToConnect');
  expect(await join()).toBe('notReached');
  for (const code of ['userDenied', 'invalidPassphrase']) {
    fail(code);
    expect(await join()).toBe('refused');
  }
});
