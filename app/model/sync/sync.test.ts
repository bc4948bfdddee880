import axios from 'axios';
import { entries } from 'idb-keyval';
import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { configure, type Edition } from '#/core/settings';
import { kvStorage } from '#/core/storage/kvStorage';
import { openVault } from '#/core/storage/secrets';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { noteReadWay } from '#/model/devices/lastReadWay';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { getWireless } from '#/model/settings/getWireless';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { importShareNet } from '#/model/share/importShareNet';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { createNetworkStore } from '#/model/store/createNetworkStore';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { storage } from '#/platform/storage';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { pushNetworkToServer } from './pushNetworkToServer';
import { isListWhole, syncNetworks, syncShareNetworks } from './syncNetworks';
import { isSyncing } from './syncRun';
import { syncSceneConfig } from './syncSceneConfig';

const sim = useSimulator();
const line = useFaultyLine(sim);

const INSTALLER = 'installer@example.com';
const COLLEAGUE = 'colleague@example.com';
const PASSWORD = 'Network-2026';

const find = (lnid: string) => networkStore.queryNetwork({ filter: (record) => record.lnid === lnid })[0];
const inCloud = (lnid: string) => sim.world.networks.find((network) => network.lnid === lnid);
const remove = (lnid: string) => networkStore.updateNetwork({ lnid, syncNimboStatus: 'DELETE' });
const create = (lnid: string, more: Partial<NetworkRecord> = {}) =>
  networkStore.createNetwork({
    ...{ lnid, lgid: '0', networkName: `Site ${lnid}`, nimboUserId: INSTALLER, syncNimboStatus: 'NOSYNC' },
    ...{ kestroPassword: PASSWORD, createTime: Date.now(), syncNimboTime: Date.now() },
    ...more,
  });
const signOut = async () => {
  store.dispatch(appActions.clearAccount());
  await networkStore.clearNetworks();
};
const setEdition = (edition: Edition) => configure({ edition });

const readStorage = async () => new Map(await entries<string, string>());
/** Restarts the application with what was in storage when it was killed. */
const restart = async (kept: Awaited<ReturnType<typeof readStorage>>) => {
  const getItem = async (key: string) => kept.get(key) ?? null;
  const getAllKeys = async () => [...kept.keys()];
  const unchanged = async () => {};
  const started = createNetworkStore({ getItem, getAllKeys, setItem: unchanged, removeItem: unchanged }, openVault);
  await started.loading;
  await networkStore.clearNetworks();
  await networkStore.importNetworks(started.queryNetwork());
  for (const [key, text] of kept) if (text && key.startsWith('kv:')) await storage.setItem(key, text);
};

let networksBefore: string;
beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  networksBefore = JSON.stringify(sim.world.networks);
});
beforeEach(async () => {
  setEdition('intl');
  sim.world.networks.splice(0, Number.POSITIVE_INFINITY, ...JSON.parse(networksBefore));
  line.mend();
  await signOut();
  await signIn(INSTALLER);
  line.mend();
  for (const { id } of overlays.list()) overlays.close(id);
});

describe('whatever fails, nothing is lost', () => {
  /** Sets up whatever could get lost: networks of each kind with their devices' passwords, a removal and a scene. */
  const prepare = async () => {
    await syncNetworks();
    await syncShareNetworks();
    for (const record of networkStore.queryNetwork()) record.kestroPassword = PASSWORD;
    await create('made-on-site');
    await remove('cedarlane00001');
    await kvStorage.save('localSceneCfgList', [{ lnid: 'made-on-site', scene: 'hotel', hasUpload: false }]);
    await networkStore.flushDb();
    line.mend();
  };
  const keptLnids = ['harborview0001', 'maplestreet001', 'made-on-site'];
  const shared = () => networkStore.queryNetwork({ filter: ({ isShared }) => isShared });
  const lost = async () => {
    const scenes = await kvStorage.readData<{ lnid: string }[]>('localSceneCfgList').catch(() => []);
    return [
      ...keptLnids.filter((lnid) => find(lnid)?.kestroPassword !== PASSWORD),
      ...(shared().length === 1 && shared()[0]?.kestroPassword === PASSWORD ? [] : ['the shared network']),
      ...(inCloud('cedarlane00001') && find('cedarlane00001')?.syncNimboStatus !== 'DELETE' ? ['the deletion'] : []),
      ...(scenes.some(({ lnid }) => lnid === 'made-on-site') ? [] : ['the scene']),
    ];
  };

  const faults: (Fault | 'killed')[] = [
    'cut',
    'lost',
    'silent',
    'killed',
    { code: 5001, msg: 'busy' },
    { code: 0 },
    '<html>',
  ];
  const editions: Edition[] = ['intl', 'homeIntl'];
  const cases = editions.flatMap((edition) => faults.map((fault) => [edition, fault] as const));
  test.each(cases)('%s: each request in turn fails: %j', async (edition, fault) => {
    setEdition(edition);
    for (let failing = 0, allDone = false; !allDone; failing++) {
      sim.world.networks.splice(0, Number.POSITIVE_INFINITY, ...JSON.parse(networksBefore));
      await networkStore.clearNetworks();
      await prepare();
      let failed = '';
      let kept: Awaited<ReturnType<typeof readStorage>> | undefined;
      line.fault = async (request) => {
        if (kept) return 'cut';
        if (request.count !== failing) return undefined;
        failed = `${request.method} ${request.route}`;
        if (fault !== 'killed') return fault;
        kept = await readStorage();
        return 'lost';
      };
      await withShortTimeouts(() => syncNetworks());
      if (kept) await restart(kept);
      allDone = !failed;
      // The network that the cloud refused to delete is back on the list.
      const isRefusal = typeof fault === 'object' && failed.startsWith('DELETE');
      expect([failed, await lost()]).toEqual([failed, isRefusal ? ['the deletion'] : []]);
      expect(isSyncing()).toBe(false);

      line.mend();
      await syncNetworks();
      expect([failed, await lost()]).toEqual([failed, isRefusal ? ['the deletion'] : []]);
      expect(find('made-on-site')).toMatchObject({ syncNimboStatus: 'SYNCOK', nimboGroupId: expect.any(Number) });
      expect(sim.world.networks.filter(({ lnid }) => lnid === 'made-on-site')).toHaveLength(1);
      if (!isRefusal) expect([inCloud('cedarlane00001'), find('cedarlane00001')]).toEqual([undefined, undefined]);
    }
  });

  test.each([COLLEAGUE, INSTALLER])('%s signs in at any point of a run: the run leaves no trace', async (next) => {
    for (let ending = 0, allDone = false; !allDone; ending++) {
      await signOut();
      await signIn();
      await create('made-on-site');
      line.mend();
      let hasEnded = false;
      line.fault = async ({ count }) => {
        if (count !== ending) return undefined;
        hasEnded = true;
        await signOut();
        await signIn(next);
        await networkStore.flushDb();
        return undefined;
      };
      await syncNetworks();
      allDone = !hasEnded;
      if (hasEnded) expect([ending, networkStore.queryNetwork()]).toEqual([ending, []]);
    }
  });
});

test.each<Fault>(['cut', { code: 5001 }])(
  'a kind of place that did not reach the cloud is sent again: %j',
  async (fault) => {
    await create('made-on-site', { placeDue: { scene: 'HOTEL', alias: '' } });
    line.fault = ({ route }) => (route.includes('updscene') ? fault : undefined);
    await syncNetworks();
    expect(inCloud('made-on-site')?.sceneType).not.toBe('HOTEL');
    line.mend();
    await syncNetworks();
    expect(inCloud('made-on-site')?.sceneType).toBe('HOTEL');
    expect(find('made-on-site')?.placeDue).toBeUndefined();
  },
);

test('a kind of place that a colleague has set in the cloud meanwhile stays', async () => {
  await create('made-on-site', { placeDue: { scene: 'HOTEL', alias: '' } });
  line.fault = ({ route }) => (route.includes('updscene') ? 'cut' : undefined);
  await syncNetworks();
  Object.assign(inCloud('made-on-site') ?? {}, { sceneType: 'SMB' });
  line.mend();
  await syncNetworks();
  expect(inCloud('made-on-site')?.sceneType).toBe('SMB');
  expect(find('made-on-site')?.placeDue).toBeUndefined();
});

const bothLists = [syncNetworks, syncShareNetworks];
const noList = /never/;
test.each<[string, Fault, typeof bothLists, RegExp]>([
  ['is ailing and lists nothing', { code: 5001, msg: 'busy' }, bothLists, noList],
  ['asks for patience and lists nothing', { code: 429, msg: 'too many requests' }, bothLists, noList],
  ['breaks down and lists nothing', { code: 500, msg: 'internal error' }, bothLists, noList],
  ['refuses everything and lists nothing', { code: 4711, msg: 'no' }, [syncNetworks], noList],
  ['only lists what others share', { code: 4711, msg: 'no' }, [syncNetworks], /share.list/],
])('a cloud that %s takes nothing off the phone', async (_, fault, syncs, goodList) => {
  await syncNetworks();
  await syncShareNetworks();
  for (const record of networkStore.queryNetwork()) record.kestroPassword = PASSWORD;
  const before = networkStore.queryNetwork().map(({ lnid }) => lnid);
  expect(networkStore.networkListShareToMap('SYNCOK').size).toBeGreaterThan(0);
  line.fault = ({ route }) => {
    if (goodList.test(route)) return undefined;
    if (/networks.list/.test(route)) return { code: 0, groupList: [] };
    if (/share.list/.test(route)) return { code: 0, groups: [] };
    return /network.kv/.test(route) ? fault : undefined;
  };
  for (const sync of syncs) {
    await sync();
    expect(before.filter((lnid) => find(lnid)?.kestroPassword !== PASSWORD)).toEqual([]);
  }
});

/** Several phones with records of their own, used one at a time. */
const pockets = new Map<string, NetworkRecord[]>();
const takeUp = async (phone: string, account = INSTALLER) => {
  const records = pockets.get(phone) ?? [];
  const putAway = structuredClone(networkStore.queryNetwork());
  const before = [...pockets].find(([, held]) => held === inHand)?.[0];
  if (before) pockets.set(before, putAway);
  await signOut();
  await signIn(account);
  await networkStore.importNetworks(records);
  pockets.set(phone, records);
  inHand = records;
  line.mend();
};
let inHand: NetworkRecord[] | undefined;

const once = (fault: Fault, route: RegExp) => {
  let isDue = true;
  line.fault = (request) => {
    if (!isDue || !route.test(`${request.method} ${request.route}`)) return undefined;
    isDue = false;
    return fault;
  };
};

test('a network travels to the cloud, to a second phone and back, over a bad line', async () => {
  await takeUp('first');
  await create('site');
  once('lost', /networks.push/);
  await syncNetworks();
  expect(find('site')).toMatchObject({ syncNimboStatus: 'SYNCOK', kestroPassword: PASSWORD });

  await takeUp('second');
  once('cut', /networks.list/);
  await syncNetworks();
  expect(find('site')).toBeUndefined();
  await syncNetworks();
  const existingNetwork = find('site') as NetworkRecord;
  expect([existingNetwork.networkName, existingNetwork.kestroPassword]).toEqual(['Site site', undefined]);
  existingNetwork.kestroPassword = 'typed again';
  (inCloud('site') as { name: string }).name = 'Renamed';

  await takeUp('first');
  once('<html>', /networks.list/);
  await syncNetworks();
  await syncNetworks();
  expect(find('site')).toMatchObject({ networkName: 'Renamed', kestroPassword: PASSWORD });

  await takeUp('second');
  expect(find('site')?.kestroPassword).toBe('typed again');
  await remove('site');
  once('lost', /DELETE/);
  await syncNetworks();
  expect([inCloud('site'), find('site')?.syncNimboStatus]).toEqual([undefined, 'DELETE']);
  expect(line.requests.some(({ route }) => /networks.list/.test(route))).toBe(true);
  await syncNetworks();
  expect(find('site')).toBeUndefined();

  await takeUp('first');
  await syncNetworks();
  expect(find('site')).toBeUndefined();
});

test('a shared network keeps its password through a refusal, a silence and the hand-over of the rights', async () => {
  await takeUp('own');
  await syncNetworks();
  const hotel = find('harborview0001') as NetworkRecord;
  const { shareCode } = await shareNetToOthers(hotel.nimboGroupId);

  await takeUp('of the colleague', COLLEAGUE);
  await syncNetworks();
  expect(await importShareNet(shareCode as string)).toMatchObject({ success: true });
  await syncShareNetworks();
  expect(find(hotel.lnid)).toMatchObject({
    isShared: true,
    tenantId: hotel.tenantId,
    tenantName: 'Brightline Networks',
  });
  (find(hotel.lnid) as NetworkRecord).kestroPassword = PASSWORD;
  for (const fault of ['cut', 'lost', { code: 5001, msg: 'busy' }] as Fault[]) {
    once(fault, /share.list/);
    await syncShareNetworks();
    expect(find(hotel.lnid)?.kestroPassword).toBe(PASSWORD);
  }
  // It becomes the colleague's own, then the installer's again, shared with the colleague.
  const network = inCloud(hotel.lnid) as { tenantId: number; shares: unknown[] };
  const { shares } = network;
  Object.assign(network, { tenantId: store.getState().app.defaultTenantId, shares: [] });
  for (const [sync, isShared] of [[syncShareNetworks, true] as const, [syncNetworks, false] as const]) {
    await sync();
    expect(find(hotel.lnid)).toMatchObject({ isShared, kestroPassword: PASSWORD });
  }
  Object.assign(network, { tenantId: hotel.tenantId, shares });
  once({ code: 5001, msg: 'busy' }, /share.list/);
  for (const isShared of [false, true]) {
    await syncNetworks();
    expect(find(hotel.lnid)).toMatchObject({ isShared, kestroPassword: PASSWORD });
  }
  // The share ends, whatever the cloud calls that.
  sim.world.networks.forEach((otherNetwork) => {
    otherNetwork.shares = [];
  });
  const isAboutIt = (route: string) => /network.kv/.test(route) || route.includes(`/switch/${hotel.tenantId}`);
  line.fault = ({ route }) => (isAboutIt(route) ? { code: 4711, msg: 'no longer shared' } : undefined);
  await syncShareNetworks();
  expect(find(hotel.lnid)).toBeUndefined();
});

test('a network that was refused once, and is removed while it is pushed again, goes from the cloud too', async () => {
  for (const answer of [undefined, 'lost'] as const) {
    await create('moment', { syncNimboStatus: 'SYNCERR' });
    line.fault = async ({ route }) => {
      if (!/networks.push/.test(route)) return undefined;
      await remove('moment');
      // The application may be closed before the answer comes.
      expect(find('moment')?.syncNimboStatus).toBe('DELETE');
      return answer;
    };
    await syncNetworks();
    expect([inCloud('moment'), find('moment')]).toEqual([undefined, undefined]);
  }
});

/** From now on, another phone with the same login works in that tenant. */
const workElsewhere = async (tenantId: number) => {
  const { key } = store.getState().app.nimboAuth as NimboAuth;
  const route = `/service/api/org/account/switch/${tenantId}?access_token=`;
  const { data } = await axios.post(`${sim.url}/cloud/proxy/nimbo/key/${key}`, { method: 'GET', route });
  expect(data).toMatchObject({ code: 0 });
};

test('another phone with the same login in another tenant: nothing is lost, and new networks go to their owner', async () => {
  await syncNetworks();
  await create('first');
  await create('second');
  for (const record of networkStore.queryNetwork()) record.kestroPassword = PASSWORD;
  const before = networkStore.queryNetwork().map(({ lnid }) => lnid);
  const { tenantId = 0 } = inCloud('oldtowncafe001') ?? {};
  let last = '';
  const faults: (typeof line.fault)[] = [
    // The other phone lets only one request pass after each of our switches, or switches just when we read the list.
    async ({ route }) => {
      if (!/switch/.test(last)) await workElsewhere(tenantId);
      last = route;
      return undefined;
    },
    async ({ route }) => {
      if (/networks.list/.test(route)) await workElsewhere(tenantId);
      return undefined;
    },
  ];
  for (const fault of [...faults, ...faults]) {
    line.fault = fault;
    await syncNetworks();
    expect(before.filter((lnid) => find(lnid)?.kestroPassword !== PASSWORD)).toEqual([]);
    expect(inCloud('first')?.tenantId).toBe(store.getState().app.defaultTenantId);
    expect(inCloud('second')?.tenantId).toBe(store.getState().app.defaultTenantId);
  }
});

test("the present user gets his own network, without its password, if another user's on this phone has its id", async () => {
  await create('harborview0001', { nimboUserId: COLLEAGUE, syncNimboStatus: 'SYNCERR' });
  await syncNetworks();
  expect(find('harborview0001')).toMatchObject({ nimboUserId: INSTALLER, syncNimboStatus: 'SYNCOK' });
  expect(find('harborview0001')).not.toHaveProperty('kestroPassword');
});

test('a synchronisation delays neither a write nor a read in another tenant', async () => {
  await syncNetworks();
  const ownNetwork = find('harborview0001') as NetworkRecord;
  let hasEnded = false;
  let ssids: Ssid[] = [];
  line.fault = ({ route, data }) => {
    if (!/networks.list/.test(route) || data.page !== 1) return undefined;
    return async () => {
      await setNetworkName(ownNetwork, 'Grand Hotel');
      void getWireless(networkOf(sim, 'oldtowncafe001')).then((list) => {
        if (!hasEnded) ssids = list;
      });
    };
  };
  await syncNetworks();
  hasEnded = true;
  expect(find('harborview0001')?.networkName).toBe('Grand Hotel');
  expect(ssids).toMatchObject([{ ssidName: 'OldTown-Cafe' }]);
});

test('an empty list removes all networks except one that was only just pushed', async () => {
  await syncNetworks();
  sim.world.networks.splice(0);
  await create('site');
  line.fault = ({ route }) => {
    if (/networks.list/.test(route)) return { code: 0, groupList: [] };
    return /network.kv/.test(route) ? { code: 31017, msg: 'no such network' } : undefined;
  };
  await syncNetworks();
  expect(networkStore.queryNetwork({ filter: ({ isShared }) => !isShared })).toMatchObject([{ lnid: 'site' }]);
});

test('a project of bridges that the cloud has never heard can still be managed on site', async () => {
  await create('quarry', { isBridgeProject: true });
  await syncNetworks();
  expect(find('quarry')).toMatchObject({ syncNimboStatus: 'SYNCOK', productTypeCountList: [], isBridgeProject: true });
});

test('a network that is created again during its deletion stays', async () => {
  await create('site', { syncNimboStatus: 'DELETE' });
  line.fault = async ({ method }) => {
    if (method === 'DELETE') await create('site');
    return undefined;
  };
  await syncNetworks();
  expect(find('site')?.syncNimboStatus).toBe('NOSYNC');
});

test.each([
  ['a synchronisation', () => syncNetworks()],
  ['one that only pushes', () => syncNetworks(true)],
  ['the wizard', () => pushNetworkToServer(find('site') as NetworkRecord, store.getState().app.nimboAuth as NimboAuth)],
])('a network that was reset and set up again keeps its name when %s pushes it', async (_, handOver) => {
  await syncNetworks();
  await remove('cedarlane00001');
  const networkName = 'Cedar Lane Villa';
  await create('site', { networkName });
  await handOver();
  expect(find('site')).toMatchObject({ networkName, syncNimboStatus: 'SYNCOK' });
  expect([find('cedarlane00001'), inCloud('cedarlane00001')]).toEqual([undefined, undefined]);
});

test('a network that belongs to another user in the cloud can be removed here', async () => {
  await syncNetworks();
  const { defaultTenantId } = store.getState().app;
  const foreign = sim.world.networks.find(({ shares, tenantId }) => !shares.length && tenantId !== defaultTenantId);
  const { lnid } = await create(foreign?.lnid as string);
  await syncNetworks();
  expect(find(lnid)?.syncNimboStatus).toBe('SYNCERR');
  await remove(lnid);
  await syncNetworks();
  expect([find(lnid), !!inCloud(lnid)]).toEqual([undefined, true]);
});

test('a removed network that belongs to another user by now is not deleted, even when it comes back', async () => {
  await syncNetworks();
  const villa = inCloud('cedarlane00001') as { lnid: string; tenantId: number };
  const { tenantId } = villa;
  const accountId = sim.world.accounts.find(({ email }) => email === INSTALLER)?.id as number;
  const share = { accountId, privilege: 'WRITE' as const, shareCode: '', since: 0 };
  Object.assign(villa, { tenantId: inCloud('oldtowncafe001')?.tenantId, shares: [share] });
  await remove(villa.lnid);
  await syncNetworks();
  expect(find(villa.lnid)).toMatchObject({ isShared: true, syncNimboStatus: 'SYNCOK' });
  Object.assign(villa, { tenantId, shares: [] });
  await syncNetworks();
  expect(inCloud(villa.lnid)).toBeDefined();
});

test.each([
  ['', /DELETE/],
  [', even if the list fails afterwards', /DELETE|networks.list/],
])('the user is told once that the cloud refused to remove a network, which is back%s', async (_, refusedRoutes) => {
  const shownMessages = () => overlays.list().map(({ entry }) => ('message' in entry ? entry.message : ''));
  await syncNetworks();
  await remove('cedarlane00001');
  line.fault = ({ method, route }) =>
    refusedRoutes.test(`${method} ${route}`) ? { code: 5001, msg: 'busy' } : undefined;
  await syncNetworks();
  await syncNetworks();
  expect(find('cedarlane00001')?.syncNimboStatus).toBe('SYNCOK');
  const reason = '(5001) busy';
  expect(shownMessages()).toEqual([I18n.t('sync.notRemoved', { networkName: 'Cedar Lane Villa', reason })]);
});

test('a network that is removed while the list is on its way does not come back', async () => {
  await syncNetworks();
  line.fault = async ({ route, data }) => {
    if (/networks.list/.test(route) && data.page === 1) void networkStore.deleteNetwork('cedarlane00001');
    return undefined;
  };
  await syncNetworks();
  expect(find('cedarlane00001')).toBeUndefined();
});

test('what was read from devices on site during a synchronisation stays', async () => {
  await syncNetworks();
  const lan = sim.world.lans.find(({ id }) => id === 'office');
  if (lan) lan.internet = false;
  const office = find('maplestreet001') as NetworkRecord;
  const seenState = { skills: ['wanControl'], onlineGateway: 1, onlineCount: 5 };
  line.fault = async ({ route, data }) => {
    if (/networks.list/.test(route) && data.page === 1) Object.assign(office, seenState);
    return undefined;
  };
  noteReadWay(office, false);
  await syncNetworks();
  expect(find(office.lnid)).toMatchObject(seenState);
  line.mend();
  await syncNetworks();
  expect(find(office.lnid)).toMatchObject({ onlineGateway: 0, onlineCount: 0 });
  // Values that a page has read from the cloud are replaced.
  line.fault = async ({ route, data }) => {
    if (/networks.list/.test(route) && data.page === 1) Object.assign(office, structuredClone(seenState));
    return undefined;
  };
  noteReadWay(office, true);
  await syncNetworks();
  expect(find(office.lnid)).toMatchObject({ onlineGateway: 0, onlineCount: 0 });
  line.mend();
  if (lan) lan.internet = true;
});

describe('a long list', () => {
  beforeEach(async () => {
    const [model] = sim.world.networks;
    for (let i = 0; i < 450; i++) {
      sim.world.networks.push({
        ...structuredClone(model),
        groupId: 90000 + i,
        lnid: `many${i}`,
        name: `Many ${i}`,
        createTime: i,
      } as never);
    }
    await syncNetworks();
    line.mend();
  });

  test('each network gets its scene and quality, and no page is asked for in vain', async () => {
    const ownNetworks = networkStore.queryNetwork({ filter: ({ isShared }) => !isShared });
    for (const { lnid, sceneType, riskNum, nimboGroupId = 0 } of ownNetworks) {
      expect([sceneType, riskNum]).toEqual([inCloud(lnid)?.sceneType, nimboGroupId % 3]);
    }
    await syncNetworks();
    const pagesOf = (perPage: number) => Math.ceil(ownNetworks.length / perPage) + 1;
    const countRequests = (route: RegExp) => line.requests.filter((request) => route.test(request.route)).length;
    expect([/networks.list/, /smartscene/, /quality/].map(countRequests)).toEqual([200, 300, 30].map(pagesOf));
  });

  test('counts as incomplete after its second page was refused or lost, until it is read whole', async () => {
    for (const fault of [{ code: 5001, msg: 'busy' }, 'cut'] as const) {
      line.fault = ({ route, data }) => (/networks.list/.test(route) && data.page === 2 ? fault : undefined);
      await syncNetworks();
      expect(isListWhole('own')).toBe(false);
      line.mend();
      await syncNetworks();
      expect(isListWhole('own')).toBe(true);
    }
  });

  test('loses nothing when a network of an earlier page is deleted elsewhere meanwhile', async () => {
    const countOwnNetworks = () => networkStore.queryNetwork({ filter: ({ isShared }) => !isShared }).length;
    const countBefore = countOwnNetworks();
    line.fault = ({ route, data }) => {
      if (/networks.list/.test(route) && data.page === 2) {
        const index = sim.world.networks.findIndex(({ lnid }) => lnid === 'many440');
        if (index >= 0) sim.world.networks.splice(index, 1);
      }
      return undefined;
    };
    await syncNetworks();
    expect(countOwnNetworks()).toBe(countBefore);
    await syncNetworks();
    expect([countOwnNetworks(), find('many440')]).toEqual([countBefore - 1, undefined]);
  });
});

test('the user’s own networks are not taken for shared ones when the cloud gives the tenant as a text', async () => {
  setEdition('default');
  const { defaultTenantId } = sim.world.accounts.find(({ email }) => email === INSTALLER) ?? {};
  once({ code: 0, defaultTenant: `${defaultTenantId}` }, /account.info/);
  await create('site');
  await syncNetworks();
  expect(find('site')).toMatchObject({ isShared: false, tenantId: defaultTenantId });
});

test('a network that is pushed twice at the same time goes out once', async () => {
  const network = await create('site');
  const { nimboAuth } = store.getState().app;
  await Promise.all([syncNetworks(), pushNetworkToServer(network, nimboAuth as NimboAuth)]);
  expect(line.requests.filter(({ route }) => /networks.push/.test(route))).toHaveLength(1);
  expect(network.syncNimboStatus).toBe('SYNCOK');
});

test('the phone has stored the list before it reads the details, which may take minutes', async () => {
  await syncNetworks();
  Object.assign(inCloud('harborview0001') ?? {}, { name: 'Harbor Inn' });
  let kept = await readStorage();
  const store = async () => {
    await networkStore.flushed();
    kept = await readStorage();
  };
  line.fault = ({ route }) => (/quality/.test(route) ? store : undefined);
  await syncNetworks();
  await restart(kept);
  expect(find('harborview0001')?.networkName).toBe('Harbor Inn');
});

test('two starts make one run', async () => {
  await Promise.all([syncNetworks(), syncNetworks(), syncShareNetworks()]);
  expect(line.requests.filter(({ route }) => /networks.list/.test(route))).toHaveLength(2);
});

test('a scene configuration is sent when its network is in the cloud, again after a failure, and only for its owner', async () => {
  const due = () =>
    kvStorage
      .readData<{ lnid: string; hasUpload?: boolean }[]>('localSceneCfgList')
      .then((list) => list.filter(({ hasUpload }) => !hasUpload).map(({ lnid }) => lnid));
  const settled = async () => {
    await syncSceneConfig();
    await commonDelay(100);
    return due();
  };
  await kvStorage.save('localSceneCfgList', [
    { lnid: 'site', scene: 'hotel', hasUpload: false },
    { lnid: 'of somebody else', scene: 'home', hasUpload: false },
    { lnid: 'gone', scene: 'home', hasUpload: true },
  ]);
  await create('site');
  expect(await settled()).toEqual(['site', 'of somebody else']);
  expect(line.requests).toEqual([]);

  await syncNetworks();
  for (const request of [/network.kv/, /upsertConfig/]) {
    once('cut', request);
    expect(await settled()).toEqual(['site', 'of somebody else']);
  }
  line.mend();
  expect(await settled()).toEqual(['of somebody else']);
  expect(inCloud('site')?.keyValues).toEqual({ networkScene: 'hotel' });
  expect(JSON.stringify(line.requests)).not.toContain('somebody else');
  expect(await kvStorage.readData('localSceneCfgList')).toHaveLength(2);
});

test('what the cloud answers to a push and to a deletion', async () => {
  line.fault = ({ route }) => (/networks.push/.test(route) ? { code: 2036, msg: 'taken' } : undefined);
  await create('site', { networkName: 'Maple Street Office', mainProductType: 'vux' });
  await create('known', { nimboGroupId: 1 });
  await create('foreign', { nimboUserId: COLLEAGUE });
  await syncNetworks(true);
  const pushes = line.requests.filter(({ route }) => /networks/.test(route));
  expect(pushes.map(({ data }) => data)).toEqual([
    expect.objectContaining({
      ...{ lnid: 'site', lgid: '0', password: '', fowardType: 'bridge', ssidList: [], extraList: [] },
      device: { productClass: 'VU32', productType: 'VUX' },
    }),
  ]);
  expect(find('site')).toMatchObject({ syncNimboStatus: 'SYNCERR', syncErrorMsg: 'taken' });

  line.mend();
  await syncNetworks();
  const name = 'Maple Street Office_1';
  expect(find('site')).toMatchObject({ networkName: name, cloudResetName: name, syncNimboStatus: 'SYNCOK' });
  expect(find('site')?.syncErrorMsg).toContain('Maple Street Office');

  for (const code of [5, 31017, 2047, 1]) {
    await remove('site');
    line.fault = ({ method }) => (method === 'DELETE' ? { code, msg: 'no' } : method === 'POST' ? 'cut' : undefined);
    await syncNetworks();
    if (code !== 1) expect(find('site')).toBeUndefined();
    else expect(find('site')).toMatchObject({ syncNimboStatus: 'SYNCOK' });
    await networkStore.upsertNetwork({ lnid: 'site', networkName: name, nimboGroupId: 1 });
  }
  await create('old_77', { nimboGroupId: 77, syncNimboStatus: 'DELETE' });
  line.mend();
  await syncNetworks();
  expect(line.requests.map(({ method, route }) => `${method} ${route}`)).toContain('DELETE /service/api/group/77');
});
