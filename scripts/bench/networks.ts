// npx tsx scripts/bench/networks.ts: how quick ten thousand networks and two thousand devices are handled, each figure
// beside the plain cost of the same work in the same run.
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { TextStorage } from '#/platform/storage/types';

const ROUNDS = 15;
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0;
const timed = async (work: () => unknown) => {
  const start = performance.now();
  await work();
  return performance.now() - start;
};

const compare = async (what: string, ours: () => unknown, plain: () => unknown) => {
  const times: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    times[0].push(await timed(ours));
    times[1].push(await timed(plain));
  }
  const [our, other] = times.map((each) => `${median(each).toFixed(2)} ms`.padStart(10));
  console.log(`${what.padEnd(56)}${our}   plain ${other}`);
};

const main = async () => {
  Object.assign(globalThis, { __DEV__: true });
  const { decipher, encipher } = await import('#/core/textCipher');
  const { createNetworkStore } = await import('#/model/store/createNetworkStore');
  const { topologyOf } = await import('#/model/topology/topologyOf');

  const kept = new Map<string, string>();
  const storage: TextStorage = {
    // As on the phone, an answer comes in a later task.
    getItem: (key) => new Promise((resolve) => setImmediate(() => resolve(kept.get(key) ?? null))),
    setItem: async (key, value) => void kept.set(key, value),
    removeItem: async (key) => void kept.delete(key),
    getAllKeys: async () => [...kept.keys()],
    multiGet: async (keys) => keys.map((key) => kept.get(key) ?? null),
    multiSet: async (entries) => entries.forEach(([key, value]) => void kept.set(key, value)),
    multiRemove: async (keys) => keys.forEach((key) => void kept.delete(key)),
  };
  const key = new Uint8Array(32);
  const openStore = () =>
    createNetworkStore(storage, async () => ({
      seal: (text) => encipher(text, key),
      unseal: (text) => decipher(text, key),
    }));

  const types = ['VUX', 'FEP', 'LOQ', 'KIV', 'HUX', 'AP'];
  const networks = Array.from(
    { length: 10_000 },
    (_, i): NetworkRecord => ({
      lnid: `network${i}`,
      networkName: `Network ${(i * 7919) % 10_000}`,
      createTime: (i * 104_729) % 1_000_003,
      syncNimboStatus: i % 50 ? 'SYNCOK' : 'NOSYNC',
      nimboUserId: i % 3 ? 'me' : 'you',
      kestroPassword: `password ${i}`,
      ssidList: [{ ssidName: `Wi-Fi ${i}`, password: 'welcome', wlanId: 1 }],
      productTypeCountList: types.map((productType) => ({
        ...{ productType, onlineCount: 3, offlineCount: 1, totalCount: 4, iconName: 'ap_new' },
      })),
      skills: ['reboot', 'configWifi', 'wanControl', 'lanControl', 'speedTest'],
    }),
  );

  const store = openStore();
  await store.importNetworks(networks);

  const isMine = (record: NetworkRecord) => record.nimboUserId === 'me' && record.syncNimboStatus !== 'DELETE';
  const newest = (a: NetworkRecord, b: NetworkRecord) => (b.createTime ?? 0) - (a.createTime ?? 0);
  await compare(
    'query and sort 10,000 networks',
    () => store.queryNetwork({ filter: isMine, sort: { createTime: -1 } }),
    () => networks.filter(isMine).sort(newest),
  );

  const one = networks[5000] as NetworkRecord;
  const plainTexts = new Map(networks.map((record) => [record.lnid, JSON.stringify(record)]));
  await compare(
    'store one change (plain: its JSON alone)',
    () => {
      one.itemClickNum = (one.itemClickNum ?? 0) + 1;
      return store.updateNetwork(one);
    },
    () => plainTexts.set(one.lnid, JSON.stringify(one)),
  );

  let held = 0;
  await compare(
    'read 10,000 networks (plain: JSON without secrets)',
    async () => {
      let last = performance.now();
      const watch = setInterval(() => {
        held = Math.max(held, performance.now() - last);
        last = performance.now();
      }, 1);
      await openStore().loading;
      clearInterval(watch);
    },
    () => [...plainTexts.values()].map((text) => JSON.parse(text)),
  );
  console.log(`  longest wait of others meanwhile: ${held.toFixed(1)} ms`);

  const modes = ['ROUTER', 'SWITCH', 'SWITCH', 'AP', 'AP', 'AP'];
  const devices = Array.from(
    { length: 2000 },
    (_, i): DeviceRecord => ({
      serialNumber: `sn${i}`,
      productType: types[i % 6] as string,
      productClass: `${types[i % 6]}${i % 40}`,
      devMode: modes[i % 6] as string,
      onlineStatus: i % 9 ? 'ON' : 'OFF',
    }),
  );
  await compare(
    'topology of 2,000 devices (plain: counted once by hand)',
    () => topologyOf(devices),
    () => {
      const counts = new Map<string, { online: number; total: number }>();
      for (const { productType, productClass, devMode, onlineStatus } of devices) {
        for (const name of [productType, devMode, `${devMode} ${productClass}`]) {
          const count = counts.get(name) ?? { online: 0, total: 0 };
          count.total++;
          if (onlineStatus === 'ON') count.online++;
          counts.set(name, count);
        }
      }
    },
  );
};

void main();
