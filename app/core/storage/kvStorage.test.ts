import { secureStore } from '#/platform/secureStore';

/** Restarts the application on the same phone. */
const start = () => {
  jest.resetModules();
  jest.doMock('#/platform/secureStore', () => ({ secureStore }));
  const { kvStorage }: typeof import('./kvStorage') = require('./kvStorage');
  return kvStorage;
};

test('an encrypted value does not count as missing while its key cannot be read', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await start().save('localSceneCfgList', ['unsent']);

  const kvStorage = start();
  const locked = jest.spyOn(secureStore, 'getItem').mockRejectedValue(new Error('locked'));
  const add = () => kvStorage.update<string[]>('localSceneCfgList', (list = []) => [...list, 'new']);
  await expect(add()).rejects.toThrow('secure storage');
  locked.mockRestore();
  expect(await add()).toEqual(['unsent', 'new']);
});
