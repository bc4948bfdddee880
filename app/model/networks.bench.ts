import axios from 'axios';
import { Urls } from '#/core/constants/Urls';
import { openVault } from '#/core/storage/secrets';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { TextStorage } from '#/platform/storage/types';
import { useSimulator } from '#/testing/simulator';
import { addDevice } from '../../simulator/site/make';
import { networkOf, signIn } from './signIn.fixture';
import { compare } from './stopwatch.fixture';
import { createNetworkStore } from './store/createNetworkStore';
import type { NetworkRecord } from './store/NetworkRecord';
import { buildTopoInfo } from './topology/buildTopoInfo';

const sim = useSimulator();

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

/** Networks as the synchronisation leaves them. Every tenth was set up on this phone and has passwords. */
const networks = Array.from(
  { length: 10_000 },
  (_, i): NetworkRecord => ({
    lnid: `network${i}`,
    networkName: `Network ${(i * 7919) % 10_000}`,
    createTime: (i * 104_729) % 1_000_003,
    syncNimboStatus: i % 50 ? 'SYNCOK' : 'NOSYNC',
    nimboUserId: i % 3 ? 'me' : 'you',
    productTypeCountList: ['VUX', 'FEP', 'LOQ', 'KIV', 'HUX'].map((productType) => ({
      ...{ productType, onlineCount: 3, offlineCount: 1, totalCount: 4, iconName: 'ap_new' },
    })),
    skills: ['reboot', 'configWifi', 'wanControl', 'lanControl', 'speedTest'],
    ...(i % 10 ? {} : { kestroPassword: `password ${i}`, ssidList: [{ ssidName: `Wi-Fi ${i}`, password: 'welcome' }] }),
  }),
);

/** As on the phone, an answer comes in a later task. */
const storageOf = (storedTexts: Map<string, string>): TextStorage => ({
  getItem: (key) => new Promise((resolve) => setImmediate(() => resolve(storedTexts.get(key) ?? null))),
  setItem: (key, value) => new Promise((resolve) => setImmediate(() => resolve(void storedTexts.set(key, value)))),
  removeItem: async (key) => void storedTexts.delete(key),
  getAllKeys: async () => [...storedTexts.keys()],
});
const storedTexts = new Map<string, string>();
const storage = storageOf(storedTexts);

test('10,000 networks', async () => {
  const networkStore = createNetworkStore(storage, openVault);
  await networkStore.importNetworks(networks);

  await compare(
    'reading 10,000 networks',
    () => createNetworkStore(storage, openVault).loading,
    async () => {
      for (const key of storedTexts.keys()) {
        const lines = (await storage.getItem(key))?.split('\n') ?? [];
        for (const line of lines) JSON.parse(line.split('\t')[0] ?? '');
      }
    },
  );

  await compare(
    'writing them, beside reading them',
    () => createNetworkStore(storageOf(new Map()), openVault).importNetworks(networks),
    () => createNetworkStore(storage, openVault).loading,
  );

  const isMine = ({ nimboUserId, syncNimboStatus }: NetworkRecord) =>
    nimboUserId === 'me' && syncNimboStatus !== 'DELETE';
  await compare(
    'filtering and sorting them',
    () => networkStore.queryNetwork({ filter: isMine, sort: { createTime: -1 } }),
    () => networks.filter(isMine).sort((a, b) => (b.createTime ?? 0) - (a.createTime ?? 0)),
  );
}, 120_000);

test('the topology of a network of 2,000 devices', async () => {
  await signIn();
  const hotel = networkOf(sim, 'harborview0001');
  const lan = sim.world.lans.find(({ id }) => id === 'hotel');
  if (!lan) throw new Error('The hotel is gone.');
  for (let i = 0; i < 2000; i++) {
    const device = addDevice(sim.world, lan, { productType: 'KIV', productClass: i % 2 ? 'KIV20' : 'KIV40' });
    device.networkId = hotel.lnid;
  }

  const { key } = store.getState().app.nimboAuth ?? {};
  const ask = (route: string) =>
    axios.post(`${Urls.nimbo}${Urls.nimboPath.proxy}`.replace('{key}', key ?? ''), {
      ...{ method: 'GET', route: `/service/api/${route}&access_token=`, timeout: 15000 },
    });
  await compare(
    'reading 2,000 devices into a topology',
    async () => {
      store.dispatch(appActions.clearCloudDeviceList());
      const topology = await buildTopoInfo(hotel);
      expect(topology).toMatchObject({ success: true, totalAp: 2024 });
    },
    async () => {
      const { data } = await ask(`maint/network/device/list?group_id=${hotel.nimboGroupId}`);
      await ask(`recommendUpgrade/devices?group_id=${hotel.nimboGroupId}&page=1&per_page=1000`);
      expect(data.list.length).toBeGreaterThan(2000);
    },
  );
}, 120_000);
