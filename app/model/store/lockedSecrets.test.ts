import { developmentSettings } from '#/core/settings';
import { secureStore } from '#/platform/secureStore';
import { storage } from '#/platform/storage';
import { useSimulator } from '#/testing/simulator';

const sim = useSimulator();

/** Restarts the application on the same phone. */
const start = async () => {
  jest.resetModules();
  jest.doMock('#/platform/storage', () => ({ storage }));
  jest.doMock('#/platform/secureStore', () => ({ secureStore }));
  const { configure }: typeof import('#/core/settings') = require('#/core/settings');
  configure(developmentSettings(sim.url));
  const { networkStore }: typeof import('./networkStore') = require('./networkStore');
  await networkStore.loading;
  const { signIn }: typeof import('../signIn.fixture') = require('../signIn.fixture');
  const { syncNetworks }: typeof import('../sync/syncNetworks') = require('../sync/syncNetworks');
  return { networkStore, signIn, syncNetworks };
};

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

const ssidList = [{ ssidName: 'office', password: 'welcome-2026' }];

test('a network goes to the cloud only with its Wi-Fi passwords', async () => {
  const first = await start();
  const network = { lnid: 'made-on-site', networkName: 'Site', syncNimboStatus: 'NOSYNC', ssidList } as const;
  await first.networkStore.createNetwork({ ...network });

  const locked = jest.spyOn(secureStore, 'getItem').mockRejectedValue(new Error('locked'));
  const { networkStore, signIn, syncNetworks } = await start();
  const isInCloud = () => sim.world.networks.some(({ lnid }) => lnid === 'made-on-site');
  const made = () => networkStore.queryNetwork({ filter: ({ lnid }) => lnid === 'made-on-site' })[0];
  await signIn();
  await syncNetworks();
  expect([made()?.syncNimboStatus, isInCloud()]).toEqual(['NOSYNC', false]);

  locked.mockRestore();
  await networkStore.flushDb();
  await syncNetworks();
  expect([made()?.syncNimboStatus, isInCloud()]).toEqual(['SYNCOK', true]);
  expect(made()?.ssidList).toEqual(ssidList);
});

test('a network with lost Wi-Fi passwords reports it, and goes to the cloud when they are read again', async () => {
  const first = await start();
  const network = { lnid: 'lost', networkName: 'Lost', syncNimboStatus: 'NOSYNC', mainSsid: 'office' } as const;
  await first.networkStore.createNetwork({ ...network, ssidPassword: 'welcome-2026', ssidList });
  await secureStore.removeItem('atRest');

  const { networkStore, signIn, syncNetworks } = await start();
  const inCloud = () => sim.world.networks.find(({ lnid }) => lnid === 'lost');
  const record = () => networkStore.queryNetwork({ filter: ({ lnid }) => lnid === 'lost' })[0];
  await networkStore.updateNetwork({ lnid: 'lost', kestroUserToken: 'session', kestroPassword: 'typed' });
  await signIn();
  await syncNetworks();
  expect(inCloud()).toBeUndefined();
  expect(record()).toMatchObject({ syncNimboStatus: 'SYNCERR', syncErrorMsg: expect.stringContaining('passwords') });

  // As when the project is opened on site.
  await networkStore.updateNetwork({ lnid: 'lost', ssidList });
  await syncNetworks();
  expect([record()?.syncNimboStatus, !!inCloud()]).toEqual(['SYNCOK', true]);
});
