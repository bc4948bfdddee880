import { commonDelay } from '#/core/helpers/time';
import { decipher, encipher } from '#/core/textCipher';
import type { TextStorage } from '#/platform/storage/types';
import { createNetworkStore } from './createNetworkStore';
import type { NetworkRecord } from './NetworkRecord';

/** Work that the stores have put off; the tests run it. */
const mockLater = new Set<() => Promise<unknown>>();
jest.mock('#/core/storage/untilDone', () => ({
  untilDone: (work: () => Promise<unknown>) => () => void mockLater.add(work),
}));
beforeEach(() => mockLater.clear());

/** Storage that can fail, or lose writes as when the phone is switched off. */
const phone = () => {
  const kept = new Map<string, string>();
  const state = { failing: false, off: false, writes: 0, locked: false, key: 'the key', pause: 0 };
  /**
   * After this many changes, storage refuses them (`failing`), or loses them as if the application had ended (`off`).
   */
  const end = { after: Number.POSITIVE_INFINITY, how: 'off' as 'off' | 'failing' };
  const count = () => {
    if (end.after-- <= 0) state[end.how] = true;
  };
  const endAfter = (after: number, how = end.how) => {
    Object.assign(state, { off: false, failing: false });
    Object.assign(end, { after, how });
  };
  const unreadable = new Set<string>();
  const answer = () => (state.pause ? commonDelay(state.pause) : undefined);
  const storage: TextStorage = {
    getItem: async (key) => {
      await answer();
      if (unreadable.has(key)) throw new Error('disk error');
      return kept.get(key) ?? null;
    },
    setItem: async (key, value) => {
      await answer();
      count();
      if (state.failing) throw new Error('disk full');
      state.writes++;
      if (!state.off) kept.set(key, value);
    },
    removeItem: async (key) => {
      count();
      if (state.failing) throw new Error('disk error');
      if (!state.off) kept.delete(key);
    },
    getAllKeys: async () => [...kept.keys()],
  };
  /** The keys of the networks. */
  const parts = () => [...kept.keys()].filter((key) => key.startsWith('networks:'));
  /** Makes all stored networks unreadable. */
  const block = () => parts().forEach((key) => void unreadable.add(key));
  const open = () =>
    createNetworkStore(storage, async () => {
      if (state.locked) throw new Error('locked');
      const { key } = state;
      const unseal = (text: string) => {
        try {
          return decipher(text, key);
        } catch {
          return null;
        }
      };
      return { seal: (text) => encipher(text, key), unseal };
    });
  const start = async () => {
    const store = open();
    await store.loading;
    return store;
  };
  /** Restores an earlier state of the storage. */
  const putBack = (before: Map<string, string>) => {
    kept.clear();
    for (const [key, text] of before) kept.set(key, text);
  };
  return { state, open, start, kept, unreadable, block, endAfter, putBack };
};

const network = (lnid: string, more: Partial<NetworkRecord> = {}): NetworkRecord => ({
  lnid,
  networkName: `network ${lnid}`,
  createTime: 1,
  syncNimboStatus: 'SYNCOK',
  ...more,
});
const isOf = (owner: string) => (record: NetworkRecord) => record.nimboUserId === owner;
type Store = ReturnType<typeof createNetworkStore>;
const names = (records: NetworkRecord[]) => records.map(({ lnid }) => lnid);

/** Expects that each user sees his networks, which are given in the order of their ids. */
const expectNetworks = async (open: () => Promise<Store>, networks: Record<string, NetworkRecord[]>) => {
  for (const [owner, ownNetworks] of Object.entries(networks)) {
    const store = await open();
    await store.showTo(isOf(owner));
    const expected = ownNetworks.map((record) => ({ ...record, nimboUserId: owner }));
    expect(store.queryNetwork({ sort: { lnid: 1 } })).toEqual(expected);
  }
};

let error: jest.SpyInstance;
beforeEach(() => {
  error = jest.spyOn(console, 'error').mockImplementation(() => {});
  jest.spyOn(console, 'log').mockImplementation(() => {});
});
afterEach(() => error.mockRestore());

test('the store hands out its own records, and changes on them outlast a restart', async () => {
  const { start } = phone();
  const store = await start();
  const created = await store.createNetwork(network('a', { syncNimboStatus: 'NOSYNC', kestroPassword: 'old' }));
  expect(store.queryNetwork()[0]).toBe(created);

  created.itemClickNum = 3;
  created.ssidList = [{ ssidName: 'office' }];
  await store.flushDb();
  await store.updateNetwork({ ...created, kestroPassword: 'new' });
  expect(created.kestroPassword).toBe('new');

  store.upsertNetworkInMem({ lnid: 'a', sceneType: 'HOTEL' }, true);
  store.upsertNetworkInMem(network('b'));
  await store.flushDb();
  await store.updateNetwork(network('gone'));

  const again = await start();
  expect(again.queryNetwork({ sort: { lnid: 1 } })).toEqual([created, network('b')]);
  expect(created).toMatchObject({ sceneType: 'HOTEL', itemClickNum: 3, kestroPassword: 'new' });

  await again.clearNetworks();
  expect((await start()).getNetworkCount()).toBe(0);
});

test('queries filter and sort; states are counted and mapped', async () => {
  const store = await phone().start();
  await store.importNetworks([
    network('old', { createTime: 1, syncNimboStatus: 'NOSYNC' }),
    network('new', { createTime: 9, tenantId: 5 }),
    network('shared', { createTime: 5, tenantId: 5, isShared: true }),
    network('deleted', { createTime: 7, tenantId: 5, syncNimboStatus: 'DELETE' }),
  ]);
  expect(names(store.queryNetwork({ sort: { createTime: -1 } }))).toEqual(['new', 'deleted', 'shared', 'old']);
  expect(
    names(
      store.queryNetwork({
        filter: (record) => record.syncNimboStatus !== 'DELETE',
        sort: (a, b) => Number(a.syncNimboStatus === 'SYNCOK') - Number(b.syncNimboStatus === 'SYNCOK'),
      }),
    )[0],
  ).toBe('old');
  expect([...store.networkListToMap(5, 'SYNCOK').keys()]).toEqual(['new']);
  expect([...store.networkListShareToMap('SYNCOK').keys()]).toEqual(['shared']);
  expect(store.hasUnSyncNetwork()).toBe(true);
  store.upsertNetworkInMem({ lnid: 'old', syncNimboStatus: 'SYNCERR' });
  expect(store.hasUnSyncNetwork()).toBe(false);
});

test('each operation announces one change', async () => {
  const store = await phone().start();
  const seen: number[] = [];
  const listener = store.addListener('change', () => seen.push(store.getNetworkCount()));
  await store.importNetworks([network('a'), network('b'), network('c')]);
  store.upsertNetworkInMem(network('d'));
  store.upsertNetworkInMem(network('e'));
  await store.flushDb();
  await store.batchDeleteNetworks([network('a'), network('b')]);
  await store.clearNetworks();
  listener.remove();
  await store.createNetwork(network('f'));
  expect(seen).toEqual([3, 5, 3, 0]);
});

test("passwords and sessions are stored sealed, and survive while their key can't be read", async () => {
  const { start, kept, state } = phone();
  const store = await start();
  const secrets = network('a', {
    kestroPassword: 'hush-1',
    kestroUserToken: 'hush-2',
    passwordsTaken: { office: 'hush-6' },
    extendGroup: { area: { token: 'hush-7' } },
    ssidList: [{ ssidName: 'office', password: 'hush-3' }, { ssidName: 'open' }],
    wanInfo: { proto: 'pppoe', ...{ adsl_pass: 'hush-4' } },
    gwLayerDevices: [
      {
        serialNumber: 's',
        productType: 'GATEWAY',
        productClass: 'KOV100',
        devMode: 'ROUTER',
        onlineStatus: 'ON',
        kestroSid: 'hush-5',
      },
    ],
  });
  await store.createNetwork(structuredClone(secrets));
  expect([...kept.values()].join()).toContain('office');
  expect([...kept.values()].join()).not.toContain('hush');

  state.locked = true;
  const locked = await start();
  const [record] = locked.queryNetwork() as [NetworkRecord];
  expect(record.kestroPassword).toBeUndefined();
  expect([store.isUnlocked(record), locked.isUnlocked(record)]).toEqual([true, false]);
  // A field that held a password may change meanwhile.
  const changes = { itemClickNum: 1, gwLayerDevices: [], extendGroup: { area: 'hall' } };
  await locked.updateNetwork({ lnid: 'a', ...changes });
  state.locked = false;
  expect((await start()).queryNetwork()).toEqual([{ ...secrets, ...changes }]);

  state.locked = true;
  await locked.updateNetwork({ lnid: 'a', kestroPassword: 'new' });
  expect((await start()).queryNetwork()[0]?.kestroPassword).toBeUndefined();
  state.locked = false;
  expect((await start()).queryNetwork()).toEqual([{ ...secrets, ...changes }]);
  await locked.flushDb();
  expect(locked.isUnlocked(record)).toBe(true);
  for (const { queryNetwork } of [locked, await start()]) {
    expect(queryNetwork()).toEqual([{ ...secrets, ...changes, kestroPassword: 'new' }]);
  }
});

const wifi = {
  mainSsid: 'office',
  ssidPassword: 'hush',
  ssidList: [
    { ssidName: 'office', encryptionMode: 'wpa2-psk', password: 'hush' },
    { ssidName: 'hall', encryptionMode: 'open' },
  ],
};

test.each<[string, Partial<NetworkRecord>, (on: ReturnType<typeof phone>) => void]>([
  ['the key to them is gone', wifi, ({ state }) => Object.assign(state, { key: 'another' })],
  ['they were never sealed', wifi, () => {}],
  [
    'there is one Wi-Fi',
    { mainSsid: 'office', ssidPassword: 'hush' },
    ({ state }) => Object.assign(state, { key: 'another' }),
  ],
])('Wi-Fi passwords count as lost until they are set again: %s', async (how, secrets, lose) => {
  const device = phone();
  const { start, state } = device;
  state.locked = how.includes('never');
  await (await start()).createNetwork(network('a', structuredClone(secrets)));
  state.locked = false;
  lose(device);

  const store = await start();
  // The user signs in to the device, which gives new secrets.
  await store.updateNetwork({ lnid: 'a', kestroPassword: 'typed', kestroUserToken: 'session' });
  const again = await start();
  for (const one of [store, again])
    expect([one.isUnlocked({ lnid: 'a' }), one.isWifiLost({ lnid: 'a' })]).toEqual([false, true]);
  expect(again.queryNetwork()[0]?.kestroPassword).toBe('typed');

  await again.updateNetwork({ lnid: 'a', ssidList: structuredClone(wifi.ssidList) });
  for (const one of [again, await start()]) expect(one.isUnlocked({ lnid: 'a' })).toBe(true);
});

test('a network of another user is hidden and keeps its secrets over restarts, until its id is taken', async () => {
  const { start, state, kept } = phone();
  const remainingNetwork = network('a', {
    nimboUserId: 'first',
    syncNimboStatus: 'NOSYNC',
    kestroPassword: 'hush',
    staCount: 3,
  });
  await (await start()).createNetwork(structuredClone(remainingNetwork));

  // Its secrets can't be read just now.
  state.locked = true;
  const locked = await start();
  await locked.showTo(isOf('second'));
  expect([locked.queryNetwork(), locked.getNetworkCount(), locked.hasUnSyncNetwork()]).toEqual([[], 0, false]);
  state.locked = false;
  for (let i = 0; i < 2; i++) {
    const store = await start();
    expect(store.queryNetwork()).toEqual([]);
    await store.showTo(isOf('first'));
    expect(store.queryNetwork()).toEqual([remainingNetwork]);
    expect((await start()).queryNetwork()).toEqual([remainingNetwork]);
    await store.showTo(isOf('second'));
  }
  expect([...kept.values()].join()).not.toContain('hush');

  // The cloud lists it among the present user's networks.
  const store = await start();
  store.upsertNetworkInMem(network('a', { nimboUserId: 'second' }));
  await store.flushDb();
  for (const one of [store, await start()]) {
    expect(one.queryNetwork()).toEqual([network('a', { nimboUserId: 'second' })]);
  }
});

test.each(['off', 'failing'] as const)('hidden networks survive an interrupted change of user: %s', async (how) => {
  const remainingNetworks = Array.from({ length: 100 }, (_, i) =>
    network(`n${i}`, { nimboUserId: 'first', syncNimboStatus: 'NOSYNC', kestroPassword: `hush ${i}` }),
  );
  const { start, state, kept, endAfter, putBack } = phone();
  await (await start()).importNetworks(structuredClone(remainingNetworks));
  const before = new Map(kept);
  for (let writes = 0, hasEnded = true; hasEnded; writes += 7) {
    putBack(before);
    const store = await start();
    endAfter(writes, how);
    await store.showTo(isOf('second'));
    await store.createNetwork(network('new', { nimboUserId: 'second' }));
    hasEnded = state[how];
    endAfter(Number.POSITIVE_INFINITY);

    const again = await start();
    await again.showTo(isOf('first'));
    expect([writes, again.getNetworkCount()]).toEqual([writes, remainingNetworks.length]);
    expect(again.queryNetwork()).toEqual(expect.arrayContaining(remainingNetworks));
  }
});

test('a network that the phone refuses to store is reported, and stored by a later flush', async () => {
  const { start, state } = phone();
  const store = await start();
  const isKept = async () => [!store.isRefused({ lnid: 'a' }), (await start()).getNetworkCount() === 1];
  state.failing = true;
  await store.createNetwork(network('a', { kestroPassword: 'hush' }));
  expect(await isKept()).toEqual([false, false]);
  await store.flushDb();
  expect(await isKept()).toEqual([false, false]);
  state.failing = false;
  await store.flushDb();
  expect(await isKept()).toEqual([true, true]);

  // The record is stored, but without its password, which only the phone knows.
  state.locked = true;
  await store.createNetwork(network('b', { kestroPassword: 'hush' }));
  expect(store.isRefused({ lnid: 'b' })).toBe(true);
  state.locked = false;
  await store.flushDb();
  expect(store.isRefused({ lnid: 'b' })).toBe(false);
});

test('a new network is not reported as refused before the phone has tried to store it', async () => {
  const store = await phone().start();
  const reports: boolean[] = [];
  store.addListener('change', () => reports.push(store.isRefused({ lnid: 'a' })));
  store.upsertNetworkInMem(network('a'));
  await store.flushDb();
  expect([...new Set(reports)]).toEqual([false]);
});

test("while stored networks can't be read, nothing stored changes, and later changes wait in memory", async () => {
  const { start, kept, unreadable, block } = phone();
  const own = () => ['a', 'b'].map((lnid) => network(lnid, { nimboUserId: 'first' }));
  await (await start()).importNetworks(own());
  const before = new Map(kept);
  block();
  const store = await start();
  await store.importNetworks(own());
  await store.showTo(isOf('second'));
  await store.showTo(isOf('first'));
  await store.deleteNetwork('a');
  expect(kept).toEqual(before);
  expect([store.isRefused({ lnid: 'b' }), store.isOutdated({ lnid: 'a' })]).toEqual([true, true]);

  unreadable.clear();
  await store.flushDb();
  expect([store.isRefused({ lnid: 'b' }), store.isOutdated({ lnid: 'a' })]).toEqual([false, false]);
  for (const one of [store, await start()]) expect(names(one.queryNetwork())).toEqual(['b']);
});

test("a flush writes only what changed, and a record that can't be stored doesn't stop the others", async () => {
  const { start, state, kept } = phone();
  await (await start()).importNetworks(
    Array.from({ length: 500 }, (_, i) => network(`n${i}`, i % 20 ? {} : { kestroPassword: 'p' })),
  );

  const store = await start();
  state.writes = 0;
  await store.flushDb();
  expect(state.writes).toBe(0);

  for (const record of store.queryNetwork()) Object.assign(record, { syncNimboTime: 1e12, lastAccessTime: 1e12 });
  const before = new Map(kept);
  await store.flushDb();
  const written = [...kept].filter(([key, text]) => before.get(key) !== text);
  expect(written.join().length / 500).toBeLessThan(60);
  expect((await start()).queryNetwork({ filter: ({ syncNimboTime }) => syncNimboTime === 1e12 })).toHaveLength(500);

  state.writes = 0;
  const [circular, good] = store.queryNetwork() as [NetworkRecord, NetworkRecord];
  Object.assign(circular, { itself: circular });
  good.networkName = 'renamed';
  await store.flushDb();
  expect(state.writes).toBe(1);
  expect((await start()).queryNetwork({ filter: (record) => record.networkName === 'renamed' })).toHaveLength(1);
});

test('thousands of networks are read and written together, as the application may end right after', async () => {
  const { open, state } = phone();
  state.pause = 10;
  const time = async (work: () => Promise<unknown>) => {
    const startedAt = Date.now();
    await work();
    return Date.now() - startedAt;
  };
  const oneByOne = await time(async () => {
    for (let i = 0; i < 64; i++) await commonDelay(state.pause);
  });
  const store = open();
  const writing = await time(() => store.importNetworks(Array.from({ length: 2000 }, (_, i) => network(`${i}`))));
  const reading = await time(() => open().loading);
  expect(writing / oneByOne).toBeLessThan(1);
  expect(reading / oneByOne).toBeLessThan(0.5);
});

test('a write that fails is made up for by the next one', async () => {
  const { start, state } = phone();
  const store = await start();
  await store.importNetworks([network('a'), network('b')]);
  state.failing = true;
  await store.createNetwork(network('c'));
  await store.deleteNetwork('a');
  expect(names(store.queryNetwork())).toEqual(['b', 'c']);
  state.failing = false;
  await store.updateNetwork(network('b'));
  expect(names((await start()).queryNetwork({ sort: { lnid: 1 } }))).toEqual(['b', 'c']);
});

test('a phone that goes off during a write loses at most that write', async () => {
  const { start, state } = phone();
  const store = await start();
  await store.importNetworks(Array.from({ length: 40 }, (_, i) => network(`n${i}`)));
  state.off = true;
  await store.batchDeleteNetworks([network('n0'), network('n39')]);
  state.off = false;
  expect((await start()).getNetworkCount()).toBe(40);
});

test.each([1, 2, 3, 4])('a network that is created again replaces the old one: off after %d writes', async (after) => {
  const { start, endAfter } = phone();
  const store = await start();
  // Both are stored in the same place.
  await store.importNetworks([network('a'), network('AB')]);
  endAfter(after);
  await Promise.all([
    store.updateNetwork({ lnid: 'AB', networkName: 'renamed' }),
    store.createNetwork(network('a', { networkName: 'anew' })),
  ]);
  endAfter(Number.POSITIVE_INFINITY);
  expect((await start()).getNetworkCount()).toBe(2);
});

test('an unreadable text or line costs only the networks in it', async () => {
  const { start, unreadable, kept } = phone();
  await (await start()).importNetworks(Array.from({ length: 40 }, (_, i) => network(`n${i}`)));
  const damaged = '{"lnid":"n1"';
  const [key, text] = [...kept].find(([, one]) => one.includes(damaged)) as [string, string];

  unreadable.add(key);
  const part = await start();
  expect(part.getNetworkCount()).toBeLessThan(40);
  await part.createNetwork(network('new'));
  unreadable.clear();
  expect((await start()).getNetworkCount()).toBe(41);

  kept.set(key, text.replace(damaged, '{"lni'));
  expect((await start()).getNetworkCount()).toBe(40);
});

test('networks that could not be read are read later, and what has changed meanwhile is newer', async () => {
  const { start, kept, unreadable, block } = phone();
  await (await start()).importNetworks([network('a', { kestroPassword: 'mine' }), network('b'), network('c')]);
  const before = new Map(kept);
  block();
  const store = await start();
  expect(store.getNetworkCount()).toBe(0);
  // The cloud lists them again, and the user removes one.
  store.upsertNetworkInMem(network('a', { networkName: 'renamed' }));
  store.upsertNetworkInMem(network('b'));
  await store.flushDb();
  await store.deleteNetwork('b');
  // If the application ends now, nothing stored is lost.
  expect(kept).toEqual(before);

  unreadable.clear();
  for (const work of mockLater) await work();
  const expected = [network('a', { networkName: 'renamed', kestroPassword: 'mine' }), network('c')];
  for (const one of [store, await start()]) expect(one.queryNetwork({ sort: { lnid: 1 } })).toEqual(expected);
});

test.each<[string, (store: Store) => Promise<unknown>, NetworkRecord[]]>([
  ['deleted', (store) => store.deleteNetwork('a'), [network('b')]],
  ['cleared', (store) => store.clearNetworks(), []],
  ['replaced', (store) => store.createNetwork(network('a')), [network('a'), network('b')]],
  [
    'deleted and found again',
    (store) => store.deleteNetwork('a').then(() => store.upsertNetwork(network('a'))),
    [network('a'), network('b')],
  ],
])('a network that was %s while it could not be read gets no old values back', async (_, change, expected) => {
  const { start, unreadable, block } = phone();
  await (await start()).importNetworks([network('a', { kestroPassword: 'old', sceneType: 'HOTEL' }), network('b')]);
  block();
  const store = await start();
  await change(store);
  unreadable.clear();
  await store.flushDb();
  for (const one of [store, await start()]) expect(one.queryNetwork({ sort: { lnid: 1 } })).toEqual(expected);
});

describe('the fields that every synchronisation changes', () => {
  const networksOf = (nimboUserId: string, lnids: string[], staCount: number) =>
    lnids.map((lnid) => network(lnid, { nimboUserId, staCount, syncNimboTime: 1e12, lastAccessTime: 2, upRate: 4 }));
  const networks = { second: networksOf('second', ['c', 'd'], 7), first: networksOf('first', ['AB', 'a', 'b'], 3) };

  /** Returns a phone with these networks, on which the first user is signed in. */
  const filledPhone = async () => {
    const device = phone();
    const store = await device.start();
    for (const [owner, ownNetworks] of Object.entries(networks)) {
      await store.showTo(isOf(owner));
      await store.importNetworks(structuredClone(ownNetworks));
    }
    return device;
  };

  test.each(['off', 'failing'] as const)('outlast a change of user, whichever write is the last: %s', async (how) => {
    const { start, state, kept, endAfter, putBack } = await filledPhone();
    const before = new Map(kept);
    for (let writes = 0, hasEnded = true; hasEnded; writes++) {
      putBack(before);
      const store = await start();
      endAfter(writes, how);
      await store.showTo(isOf('second'));
      await store.flushDb();
      hasEnded = state[how];
      endAfter(Number.POSITIVE_INFINITY);
      await expectNetworks(start, networks);
    }
  });

  test('are added once they can be read, but not over newer ones', async () => {
    const { start, kept, unreadable } = await filledPhone();
    const key = 'networks:frequent';
    const before = kept.get(key);
    unreadable.add(key);
    for (const owner of ['second', 'first']) {
      const store = await start();
      await store.showTo(isOf(owner));
      await store.flushDb();
      expect(kept.get(key)).toBe(before);
    }
    mockLater.clear(); // The application ends.

    const store = await start();
    await store.updateNetwork({ lnid: 'a', staCount: 30 });
    const newNetwork = await store.createNetwork(network('b', { nimboUserId: 'first' }));
    expect([store.isRefused({ lnid: 'a' }), store.isRefused({ lnid: 'b' })]).toEqual([false, false]);
    unreadable.clear();
    for (const work of mockLater) await work();
    const [neighbor, changedNetwork] = networks.first as [NetworkRecord, NetworkRecord];
    const first = [neighbor, { ...changedNetwork, staCount: 30 }, newNetwork];
    for (const open of [async () => store, start]) await expectNetworks(open, { ...networks, first });
  });
});

test('changes made while the records are still being read are kept', async () => {
  const { open, start } = phone();
  await (await start()).importNetworks([network('a'), network('b'), network('c')]);

  const store = open();
  void store.deleteNetwork('a');
  await store.createNetwork(network('b', { networkName: 'mine' }));
  const expected = [network('b', { networkName: 'mine' }), network('c')];
  expect(store.queryNetwork({ sort: { lnid: 1 } })).toEqual(expected);
  expect((await start()).queryNetwork({ sort: { lnid: 1 } })).toEqual(expected);

  const cleared = open();
  await Promise.all([cleared.clearNetworks(), cleared.importNetworks([network('d')])]);
  expect(names((await start()).queryNetwork())).toEqual(['d']);
});
