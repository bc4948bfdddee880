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
