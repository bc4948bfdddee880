import { Platform } from 'react-native';
import { configure, type Edition } from '#/core/settings';
import { appInstaller } from './index';

const mockSystem: { intents: unknown[] } = { intents: [] };

jest.mock('expo-file-system/legacy', () => ({
  getContentUriAsync: async (path: string) => path.replace('file:///data/cache', 'content://files/cached'),
}));
jest.mock('expo-intent-launcher', () => ({
  startActivityAsync: async (...intent: unknown[]) => void mockSystem.intents.push(intent),
}));

test("the system's installer may read the package that it's given", async () => {
  await appInstaller.install('file:///data/cache/update-2.0.apk');
  const [[action, { data, type, flags }]] = mockSystem.intents as [[string, Record<string, number | string>]];
  expect([action, data, type]).toEqual([
    'android.intent.action.VIEW',
    'content://files/cached/update-2.0.apk',
    'application/vnd.android.package-archive',
  ]);
  expect(Number(flags) & 1).toBe(1);
});

test('only Android installs packages, and not in the editions that come from its store', () => {
  const canInstall = (system: 'android' | 'ios', edition: Edition) => {
    jest.replaceProperty(Platform, 'OS', system);
    configure({ edition });
    return appInstaller.canInstall;
  };
  expect([canInstall('android', 'default'), canInstall('android', 'homeDefault')]).toEqual([true, true]);
  expect([canInstall('android', 'intl'), canInstall('android', 'homeIntl')]).toEqual([false, false]);
  expect(canInstall('ios', 'default')).toBe(false);
});
