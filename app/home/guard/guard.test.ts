import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type AclStaInfo, getAclStaInfoList, readGuarded } from '#/model/clients/aclClients';
import { ALWAYS, currentAccessOf, newRule } from '#/model/clients/aclRules';
import { renameClient } from '#/model/clients/renameClient';
import { saveRules } from '#/model/clients/saveRules';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { isCutOff } from '../../../simulator/guarding';
import type { Client, Lan, Network } from '../../../simulator/world';
import {
  allowApps,
  blockWebsite,
  endGuard,
  renameGuarded,
  setTemporaryAccess,
  startGuard,
  type TemporaryAccess,
} from './changeGuard';
import { hasGuardService } from './guarded';
import { withGuards } from './useGuarded';
import { websiteOf } from './websites/website';

test.each([
  ['example.com', 'example.com'],
  [' https://Play.Example.com:8080/top?x=1#y ', 'play.example.com'],
  ['example', ''],
  ['not a site.com', ''],
  ['192.168.1.1', ''],
  ['-a.com', ''],
])('%s is the website "%s"', (typed, website) => {
  expect(websiteOf(typed)).toBe(website);
});

test('clients that come and go keep their limits and their place, and are offline once they have left', () => {
  const tablet = {
    mac: '3a:62:0c:00:05:63',
    alias: 'Leo',
    onlineStatus: 'ON',
    isConfigAcl: true,
    nowAppGroup: '网络游戏',
  };
  const phone = { mac: '3a62.0c00.0564', alias: 'Mia', onlineStatus: 'OFF', isConfigAcl: true };
  const lamp = { mac: '3a62.0c00.0565', onlineStatus: 'ON' };
  const list = withGuards([lamp, { mac: phone.mac, alias: "Mia's phone" }], [phone, tablet]);
  expect(list).toMatchObject([
    { alias: 'Leo', onlineStatus: 'OFF', isConfigAcl: true },
    { alias: "Mia's phone", onlineStatus: 'ON', isConfigAcl: true },
    { mac: lamp.mac, isConfigAcl: false },
  ]);
});

describe('a child’s tablet', () => {
  const sim = useSimulator({ speed: 50 });
  const line = useFaultyLine(sim);
  let home: NetworkRecord;
  let lan: Lan;
  let tablet: Client;
  let group: Network;

  const homeOf = (lnid: string): NetworkRecord => {
    const router = sim.world.devices.find(({ networkId }) => networkId === lnid);
    const { serialNumber, productType, software: softwareVersion } = router ?? {};
    const masterList = [{ serialNumber, productType, softwareVersion, onlineStatus: 'ON' }];
    return { ...networkOf(sim, lnid), masterList } as unknown as NetworkRecord;
  };
  /** The tablet as the application knows it now. It is connected to the mesh node in the study. */
  const readTablet = async (network = home) => {
    const client: AclStaInfo = { mac: tablet.mac, sn: tablet.parentSn, onlineStatus: 'ON' };
    const [foundClient = client] = await readGuarded(network, [client]);
    return foundClient;
  };

  const access = async (network = home) => currentAccessOf((await readTablet(network)).guardInfo);

  beforeAll(async () => {
    jest.spyOn(console, 'log').mockImplementation(() => {});
    jest.spyOn(console, 'debug').mockImplementation(() => {});
    await signIn('owner@example.com');
    home = homeOf('birchroad00007');
    lan = sim.world.lans.find(({ id }) => id === 'home') as Lan;
    tablet = sim.world.clients.find(({ name }) => name === "Leo's tablet") as Client;
    tablet.parentSn = sim.world.devices.filter(({ lanId }) => lanId === 'home').at(-1)?.serialNumber ?? '';
    group = sim.world.networks.find(({ lnid }) => lnid === home.lnid) as Network;
  });
  beforeEach(() => {
    line.mend();
    group.documents.guards = [];
    lan.documents.accessCtrl = undefined;
  });

  test('is guarded by the home’s router, also when the answer gets lost, and is free again without a trace', async () => {
    line.fault = ({ route }) => (/action/.test(route) ? 'lost' : undefined);
    await withShortTimeouts(async () => startGuard(home, { ...(await readTablet()), name: "Leo's tablet" }));
    expect(group.documents.guards).toMatchObject([{ sn: home.masterList?.[0]?.serialNumber }]);
    line.mend();
    // It keeps its name while it is away.
    expect(await readGuarded(home, [])).toMatchObject([{ alias: "Leo's tablet", onlineStatus: 'OFF' }]);

    await renameGuarded(home, await readTablet(), 'Leo');
    expect(group.documents.guards[0].name).toBe('Leo');
    // Lists that were read before the guards don't mark the tablet as guarded.
    await renameGuarded(home, { mac: tablet.mac } as AclStaInfo, 'Leon');
    expect(group.documents.guards[0].name).toBe('Leon');
    await allowApps(home, await readTablet(), '网络游戏', false);
    await blockWebsite(home, await readTablet(), 'play.example.com', true);
    const policy = { appFbtList: ['网络游戏'], urlFbtEnable: true, urlFbtList: ['play.example.com'] };
    expect((await readTablet()).guardInfo?.auditPolicy).toMatchObject(policy);

    lan.documents.accessCtrl = { list: [{ mac: tablet.mac, type: 'cycle', target: 'REJECT', tmngtName: '周末' }] };
    line.fault = ({ route }) => (/del_user/.test(route) ? 'lost' : undefined);
    await withShortTimeouts(async () => endGuard(home, await readTablet()));
    expect(group.documents.guards).toEqual([]);
    expect(lan.documents.accessCtrl.list).toEqual([]);
    expect(await readTablet()).toMatchObject({ isConfigAcl: false, guardInfo: undefined });
  });

  test('goes off at once for some minutes, and is let through whatever its times say', async () => {
    await startGuard(home, await readTablet());
    await setTemporaryAccess(home, await readTablet(), { minutes: 30 });
    expect(await access()).toBe('off');
    expect(isCutOff(sim.world, tablet)).toBe(true);
    sim.world.clock.moveTo(sim.world.clock.now() + 31 * 60000);
    expect(await access()).toBe('usual');
    expect(isCutOff(sim.world, tablet)).toBe(false);

    lan.documents.accessCtrl = { list: [{ mac: tablet.mac, type: 'cycle', target: 'REJECT', tmngtName: '所有时段' }] };
    expect(isCutOff(sim.world, tablet)).toBe(true);
    await setTemporaryAccess(home, await readTablet(), 'unlimited');
    expect(await access()).toBe('free');
    expect(isCutOff(sim.world, tablet)).toBe(false);
    await setTemporaryAccess(home, await readTablet(), null);
    expect(isCutOff(sim.world, tablet)).toBe(true);
  });

  test('goes off by plain rules where the router is older, and its weekly times outlive them', async () => {
    const older = homeOf('gardenstreet03');
    const garden = sim.world.lans.find(({ id }) => id === 'garden') as Lan;
    const weekly = { mac: tablet.mac, type: 'cycle', target: 'REJECT', tmngtName: 'SELF_DEFINED', time: {} };
    garden.documents.accessCtrl = { list: [weekly] };
    expect(hasGuardService(older)).toBe(false);
    const set = async (current: TemporaryAccess) =>
      withShortTimeouts(async () => setTemporaryAccess(older, await readTablet(older), current));
    await set({ minutes: 30 });
    expect(await access(older)).toBe('off');
    await set('unlimited');
    expect(await access(older)).toBe('free');
    await set(null);
    expect(garden.documents.accessCtrl.list).toMatchObject([{ type: 'cycle' }]);

    // The router would let it through again a week later.
    await set('unlimited');
    garden.documents.accessCtrl.configTime -= 7 * 86400;
    await withShortTimeouts(async () => {
      expect(await access(older)).toBe('free');
      while (garden.documents.accessCtrl.list.length > 1) await new Promise((resolve) => setTimeout(resolve));
    });
    expect(await access(older)).toBe('usual');
  });

  test.each(['GMT-12:00', 'GMT+14:00'])('is let through for a day of its home (%s)', async (timezone) => {
    const older = { ...homeOf('gardenstreet03'), timezone };
    const garden = sim.world.lans.find(({ id }) => id === 'garden') as Lan;
    const group = sim.world.networks.find(({ lnid }) => lnid === older.lnid) as Network;
    Object.assign(group, { timezone });
    // Phone and router have the same day.
    sim.world.clock.moveTo(Date.now());
    const always = (mac: string) => newRule({ mac, type: 'cycle', tmngtName: ALWAYS });
    garden.documents.accessCtrl = { list: [always(tablet.mac)] };
    await withShortTimeouts(async () => setTemporaryAccess(older, await readTablet(older), 'unlimited'));
    // A phone that doesn't know the home's time zone.
    const add = always('a45e.6000.0001');
    await withShortTimeouts(() =>
      saveRules({ network: { ...older, timezone: undefined }, fromNimbo: true, newRule: add }),
    );
    expect(garden.documents.accessCtrl.list).toHaveLength(3);
    expect(await access(older)).toBe('free');
    expect(isCutOff(sim.world, { ...tablet, lanId: 'garden' })).toBe(false);
  });

  test('keeps the limits that another user has set meanwhile', async () => {
    const free = await readTablet();
    await startGuard(home, free);
    line.mend();
    await startGuard(home, free);
    expect(line.requests.some(({ route }) => route.includes('action/init'))).toBe(false);
  });

  test('gets no limits back that another user has removed meanwhile', async () => {
    await startGuard(home, await readTablet());
    const seenClient = await readTablet();
    group.documents.guards = [];
    const gone = I18n.t('guardKid.limitsGone');
    await expect(allowApps(home, seenClient, '网络游戏', false)).rejects.toThrow(gone);
    await expect(setTemporaryAccess(home, seenClient, { minutes: 30 })).rejects.toThrow(gone);
    expect(group.documents.guards).toEqual([]);
  });

  test('keeps the name that another user has given it meanwhile', async () => {
    const seenBefore = { ...(await readTablet()), name: "Leo's tablet", alias: '' };
    await renameClient(home, tablet.mac, 'Leo');
    await startGuard(home, seenBefore);
    expect(await readGuarded(home, [])).toMatchObject([{ alias: 'Leo' }]);
  });

  test('is guarded by the home’s new router once the old one has been replaced', async () => {
    await startGuard(home, await readTablet());
    group.documents.guards[0].sn = 'REPLACED';
    await allowApps(home, await readTablet(), '网络游戏', false);
    expect((await readTablet()).guardInfo?.auditPolicy).toMatchObject({ appFbtList: ['网络游戏'] });
  });

  test('stays guarded when the guards can’t be read', async () => {
    const client = { mac: tablet.mac, isConfigAcl: true } as AclStaInfo;
    line.fault = ({ route }) => (/guard_detail|accessCtrl/.test(route) ? { code: 5, msg: 'busy' } : undefined);
    await expect(readGuarded(home, [client])).rejects.toThrow('busy');
    expect(await getAclStaInfoList(home, true)).toMatchObject({ success: true, isUnmarked: true });
    // With two main routers, neither can be asked.
    line.mend();
    const masterList = [...(home.masterList ?? []), ...(home.masterList ?? [])];
    const { staList, isUnmarked } = await getAclStaInfoList({ ...home, masterList }, true);
    expect([!!staList?.length, isUnmarked]).toEqual([true, true]);
  });

  test('can’t be guarded by a user who may only look', async () => {
    store.dispatch(appActions.setDefaultTenant({ id: home.tenantId ?? 0, userType: 'ROOT' }));
    const parents = { ...homeOf('milllane000012'), isShared: true, syncNimboStatus: 'SYNCOK' } as NetworkRecord;
    await expect(startGuard(parents, await readTablet())).rejects.toThrow(I18n.t('common.noPrermission'));
    expect(line.requests.some(({ method, route }) => method !== 'GET' && /child_guard/.test(route))).toBe(false);
  });
});
