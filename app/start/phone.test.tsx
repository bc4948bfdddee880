import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { act, render, screen } from '@testing-library/react-native';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';

const silent = { remove: () => {} };

// Libraries that bring no mocks of their own.
jest.mock('react-native-safe-area-context', () => require('react-native-safe-area-context/jest/mock').default);
jest.mock('react-native-tcp-socket', () => ({}));
jest.mock('react-native-view-shot', () => ({}));
jest.mock('expo-media-library', () => ({}));
jest.mock('expo-notifications', () => ({
  setNotificationHandler: () => {},
  requestPermissionsAsync: async () => ({}),
  addNotificationReceivedListener: () => silent,
  addNotificationResponseReceivedListener: () => silent,
  getLastNotificationResponse: () => null,
}));
jest.mock('expo-screen-capture', () => ({ addScreenshotListener: () => silent }));
jest.mock('expo-sensors', () => ({ Accelerometer: { addListener: () => silent, setUpdateInterval: () => {} } }));
jest.mock('@react-native-community/netinfo', () => ({
  configure: () => {},
  fetch: async () => ({ type: 'wifi', isConnected: true, details: {} }),
  addEventListener: () => () => {},
}));
jest.mock('expo-sqlite/kv-store', () => {
  const storedTexts = new Map<string, string>();
  return {
    getItem: async (key: string) => storedTexts.get(key) ?? null,
    setItem: async (key: string, value: string) => void storedTexts.set(key, value),
    removeItem: async (key: string) => void storedTexts.delete(key),
  };
});

useSimulator();

test('the application starts on a phone that has none of our own native modules', async () => {
  const platform = join(__dirname, '../platform');
  for (const { name } of readdirSync(platform, { withFileTypes: true }).filter((entry) => entry.isDirectory())) {
    jest.doMock(`#/platform/${name}`, () => jest.requireActual(`${platform}/${name}/index`));
  }
  require('./main');
  const { Root } = require('./Root');
  render(<Root />);
  expect(await screen.findByText('Sign in', {}, { timeout: 20000 })).toBeTruthy();

  // Android may close the window and keep the application.
  await signIn();
  await act(async () => screen.unmount());
  const secondWindow = render(<Root />);
  expect(await screen.findAllByText('Projects', {}, { timeout: 20000 })).toBeTruthy();

  // Or it draws a new window, such as for another font size, before it closes the old one.
  render(<Root />);
  expect(await screen.findAllByText('Projects', {}, { timeout: 20000 })).toBeTruthy();
  await act(async () => secondWindow.unmount());
  expect(require('#/core/navigation').navigationRef.isReady()).toBe(true);
});
