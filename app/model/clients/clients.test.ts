/*
 * These tests run client listing, blocking and per-SSID filters against a simulated site, once
 * through the cloud and once directly on the devices. Signing in fills two records of the same
 * network, `cloud` and `local`, and each test reads or changes through one of them and compares
 * the outcome with the simulator's own world. That world, the store and the faulty line are
 * shared, so a test that changes them must restore what the later ones rely on. Only the cached
 * report and the two filter documents are reset before each test.
 */
import { macKey } from '#/core/helpers/mac';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { addClients } from '../../../simulator/site/make';
import type { Client, Device, Lan } from '../../../simulator/world';
import { setBlocked } from './blackList';
import { getStaInfoList, type StaInfo } from './getStaInfoList';
import { renameClient } from './renameClient';
import { searchClients } from './searchClients';
import { addStaToBlackList, getDeviceIsBlack, removeDeviceFromBlack } from './spare';
import {
  entryOf,
  getAllWirelessStaFilter,
  type MacEntry,
  type StaFilter,
  type StaFilterChange,
  saveFilter,
  setAllWirelessStaFilter,
  withOthersEdits,
} from './staFilter';

// The rest of the time module stays real; only `commonDelay` is shortened, to half the time asked
// for, so a pause of 1000 ms takes 500.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: (time: number) => new Promise((resolve) => setTimeout(resolve, time / 2)),
}));

const sim = useSimulator({ speed: 20 });
const line = useFaultyLine(sim, '/');
let cloud: NetworkRecord;
let local: NetworkRecord;
let lan: Lan;
/**
 * A function and not a constant, because tests switch clients off, add some and even replace the
 * whole array; each call has to look at the world anew.
 */
const current = () => sim.world.clients.filter(({ lanId, online }) => lanId === 'hotel' && online);
/**
 * The first online client with an SSID, so a wireless one. Once it goes offline, the next call
 * returns another client: keep the result in a variable where the same one is needed later.
 */
const phone = () => current().find(({ ssid }) => ssid) as Client;
/**
 * Brings MACs to one notation and sorts them, so lists compare regardless of order and spelling.
 * Duplicates stay in, so a client that is reported twice makes a comparison fail. A missing list
 * counts as empty.
 */
const keysOf = (list: { mac: string }[] = []) => list.map(({ mac }) => macKey(mac)).sort();

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  lan = sim.world.lans.find(({ id }) => id === 'hotel') as Lan;
  cloud = networkOf(sim, 'harborview0001');
  const masters = await getMasterInfo(cloud, true);
  // Both records need the master list: the cloud read takes from it whom to ask for a report, and
  // the on-site read takes the software version that decides whether the gateway is asked too.
  Object.assign(cloud, masters);
  local = { ...(await onSite(sim, 'harborview0001')), ...masters };
});
beforeEach(() => {
  // A report is reused for 5 seconds, so without this a test could get the clients of the previous
  // one.
  store.dispatch(appActions.clearCloudStaList());
  Object.assign(lan.documents, { wirelessMacFilter: { type: 'deny', macList: [] }, ssidMacFilter: { list: [] } });
});

describe('the clients on the network', () => {
  test('the main device reports everybody once, and screens share its report for a moment', async () => {
    const early = jest.fn();
    const { success, staList = [] } = await getStaInfoList(cloud, true, undefined, false, early);
    expect(early).toHaveBeenCalledTimes(1);
    expect([success, keysOf(staList)]).toEqual([true, keysOf(current())]);
    const macsOf = (list: StaInfo[]) => list.map(({ mac }) => macKey(mac));
    // Compared without sorting on purpose: the final list must keep the order of the early one, so
    // that rows don't jump on the screen when the report arrives.
    expect(macsOf(staList)).toEqual(macsOf(early.mock.lastCall[0]));
    const [firstClient] = staList;
    const client = current().find(({ mac }) => macKey(mac) === macKey(firstClient?.mac ?? ''));
    const onlineMs = sim.world.clock.now() - (client?.since ?? 0);
    // `activeTime` must be in milliseconds here, though the report has seconds. For a client that
    // came two hours ago, an unconverted 7200 would be far from 7200000; a minute of tolerance
    // covers the time the read takes.
    expect(Math.abs((firstClient?.activeTime ?? 0) - onlineMs)).toBeLessThan(60000);

    const sn = phone().parentSn;
    const before = keysOf(current().filter(({ parentSn }) => parentSn === sn));
    // The phone is offline now, yet the next read falls within the 5 seconds of the shared report
    // and still contains it. That is why `before` was taken first, and it shows that the filter by
    // device works on a shared report as well.
    phone().online = false;
    expect(keysOf((await getStaInfoList(cloud, true, { sn })).staList)).toEqual(before);
  });

  test('a site with more clients than the report can hold is read from the cloud, weakest signal first', async () => {
    const points = sim.world.devices.filter(
      ({ lanId, radios, status }) => lanId === 'hotel' && radios[0] && status === 'ON',
    );
    // 1800 more clients take the site over the limit that the cloud states for a report, so the
    // main device must not be asked.
    addClients(sim.world, lan, 1800, points);
    const { staList = [] } = await getStaInfoList(cloud, true);
    expect(keysOf(staList)).toEqual(keysOf(current()));
    // Signal strength is in dBm, where weaker means more negative: -80 comes before -50. The
    // values may be strings, hence the conversion.
    expect(Number(staList[0]?.rssi)).toBeLessThan(Number(staList[500]?.rssi));
    // An empty cache proves that no report was fetched, since one with clients would have been
    // stored.
    expect(store.getState().cloudStaList.cloudStaList).toEqual({});
    // The later tests share this world, so it is cut back to its first 200 clients.
    sim.world.clients = sim.world.clients.filter((_, index) => index < 200);
  });

  test('on site the gateway adds wired clients; for one device, only its own', async () => {
    const { staList = [] } = await getStaInfoList(local, false);
    expect(keysOf(staList)).toEqual(keysOf(current()));
    expect(new Set(staList.map(({ connectType }) => connectType))).toEqual(new Set(['wireless', 'wire']));
    const sn = phone().parentSn;
    const clientsOfDevice = await getStaInfoList(local, false, { sn });
    expect(keysOf(clientsOfDevice.staList)).toEqual(keysOf(current().filter(({ parentSn }) => parentSn === sn)));
    expect(await getStaInfoList({ ...local, kestroUserToken: 'old' }, false)).toMatchObject({ success: false });
  });

  test("if the gateway isn't the main device, its session is renewed, or its clients are reported as missing", async () => {
    const [gateway] = local.masterList ?? [];
    const { password } = sim.world.devices.find(({ serialNumber }) => serialNumber === gateway?.serialNumber) as Device;
    // Makes a network whose main device is an access point, so the gateway needs a session of its
    // own. The one given here is outdated, and only the right password can renew it.
    const behind = (kestroPassword: string): NetworkRecord => ({
      ...local,
      kestroPassword,
      mainDeviceSn: phone().parentSn,
      gwLayerDevices: [{ ...gateway, kestroSid: 'old' }] as NetworkRecord['gwLayerDevices'],
    });
    const allClients = await getStaInfoList(behind(password), false);
    expect([allClients.isPartial, keysOf(allClients.staList)]).toEqual([false, keysOf(current())]);
    const someClients = await getStaInfoList(behind('Wrong-2026'), false);
    // A gateway that refuses the password doesn't fail the read: the main device's clients are
    // still returned, marked as partial. Only the wireless ones remain then.
    expect([someClients.success, someClients.isPartial]).toEqual([true, true]);
    expect(keysOf(someClients.staList)).toEqual(keysOf(current().filter(({ ssid }) => ssid)));
  });

  test.each([/\/wim\//, /deviceclass\/ability/])(
    'a home router that does not report is no empty network: %s fails',
    async (service) => {
      // A single master of type WIM counts as a home router, for which the cloud's list isn't read
      // first. It must then serve as the fallback, both when the report fails and when the report
      // limit can't be read.
      const masterList = cloud.masterList?.map((main) => ({ ...main, productType: 'WIM' }));
      const home = { ...cloud, masterList } as NetworkRecord;
      line.fault = ({ route }) => (service.test(route) ? { code: 500, msg: 'busy' } : undefined);
      const { staList } = await getStaInfoList(home, true);
      expect(keysOf(staList)).toEqual(keysOf(current()));
      // Now the cloud's own list fails along with the report, so no source is left. The result
      // must say so, because an empty list with `success` would look like a network without
      // clients.
      line.fault = ({ route }) => (/ability|trigger|current|user/.test(route) ? { code: 500, msg: 'busy' } : undefined);
      expect(await getStaInfoList(home, true)).toMatchObject({ success: false });
      // The answers lack their content.
      line.fault = ({ route }) => (/ability|trigger|current|user/.test(route) ? { code: 0 } : undefined);
      expect(await getStaInfoList(home, true)).toMatchObject({ success: false });
      line.mend();
    },
  );

  test('they are found by name, address, Wi-Fi and MAC in any notation', () => {
    const list: StaInfo[] = [
      { mac: 'aabb.ccdd.ee01', alias: 'Bar printer', userIp: '10.0.0.7', ssid: 'Staff' },
      { mac: 'aabb.ccdd.ee02', alias: 'Emma', userIp: '10.0.0.8', ssid: 'Guest' },
    ];
    const findNames = (typed: string) => searchClients(list, true, typed).map(({ alias }) => alias);
    // Blanks around the text and its case don't matter, and a MAC typed with colons finds one
    // stored with dots. A lone hyphen must find nobody, although nothing of it would remain in a
    // MAC stripped of its separators.
    expect([' PRINT', '0.8', 'guest', 'AA:BB:CC:DD:EE:01', '-'].map(findNames)).toEqual([
      ['Bar printer'],
      ['Emma'],
      ['Emma'],
      ['Bar printer'],
      [],
    ]);
  });
});

test("a user who may only look at a shared project can't rename clients", async () => {
  const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
  const shared = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid);
  shared?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(guest?.account);
  const network: NetworkRecord = { ...cloud, isShared: true, syncNimboStatus: 'SYNCOK' };
  await expect(renameClient(network, phone().mac, 'Nobody')).rejects.toThrow('may not');
  // Signs the usual user in again, since the tests below need an account that may write.
  await signIn();
});

describe('the filters of a Wi-Fi', () => {
  // A function because the body of `describe` runs before `beforeAll`, when `cloud` and `local`
  // have no value yet.
  const roads = () => [
    { network: cloud, fromNimbo: true },
    { network: local, fromNimbo: false },
  ];

  test('a client that is blocked on site can be let in through the cloud, and the other way round', async () => {
    for (const [firstTarget, secondTarget] of [roads(), roads().reverse()]) {
      // Satisfies the type checker only: both orders have two entries.
      if (!firstTarget || !secondTarget) continue;
      const client = phone();
      const entry = entryOf(client.mac, client.name);
      expect(await setBlocked(firstTarget.network, firstTarget.fromNimbo, entry, true)).toMatchObject({
        success: true,
      });
      expect(client.online).toBe(false);
      // Asked in lower case, to show that the notation of the MAC doesn't matter.
      expect(await getDeviceIsBlack(cloud, client.mac.toLowerCase())).toBe(true);
      expect(await setBlocked(secondTarget.network, secondTarget.fromNimbo, entry, false)).toMatchObject({
        success: true,
      });
      expect(client.online).toBe(true);
    }
  });

  const isWrite = ({ method, route }: { method: string; route: string }) =>
    method === 'PUT' && /mac_filter$/.test(route);
  const names = () => (lan.documents.wirelessMacFilter.macList as MacEntry[]).map(({ name }) => name).sort();
  const [emma, till] = [entryOf('aa:bb:cc:dd:ee:01', 'Emma'), entryOf('aa:bb:cc:dd:ee:02', 'Till')];

  test('two users who block clients at the same moment keep both changes', async () => {
    let writes = 0;
    line.fault = async (request) => {
      // Only writes are counted, because `&&` stops at other requests. The second write is held
      // for 400 ms so that the two changes overlap, and the later one may carry a list without the
      // other client.
      if (isWrite(request) && ++writes === 2) await new Promise((resolve) => setTimeout(resolve, 400));
      return undefined;
    };
    await Promise.all([emma, till].map((client) => setBlocked(cloud, true, client, true)));
    line.mend();
    expect(names()).toEqual(['Emma', 'Till']);
  });

  test('a form can change what it has sent, even if no answer came', async () => {
    const before: StaFilter = { type: 'deny', macList: [] };
    // Shared by all three saves: it carries over what the form has already sent, while `before`
    // stays the empty list that the form was opened with.
    const draft = {};
    const save = (...macList: MacEntry[]) =>
      saveFilter({ network: cloud, fromNimbo: true }, before, { type: 'deny', macList }, draft);
    let isCut = false;
    line.fault = (request) => {
      if (isCut) return 'cut';
      // The first write reaches the gateway but its answer is lost, and every request after it is
      // cut off. The form therefore can't find out whether its change was saved.
      isCut = isWrite(request);
      return isCut ? 'lost' : undefined;
    };
    expect(await withShortTimeouts(() => save(emma, till))).toMatchObject({ success: false });
    line.mend();
    expect(names()).toEqual(['Emma', 'Till']);
    // Compared with the empty `before` alone, Emma would look like another user's addition and
    // would be kept. The draft shows that she came from this form, so leaving her out removes her.
    expect(await save(till)).toMatchObject({ success: true });
    expect(names()).toEqual(['Till']);
    expect(await save(emma, till)).toMatchObject({ success: true });
    expect(names()).toEqual(['Emma', 'Till']);
  });

  test('no client is blocked where only listed ones may join: that would lock these out', async () => {
    const macList = current().map(({ mac, name }) => entryOf(mac, name));
    lan.documents.wirelessMacFilter = { type: 'allow', macList };
    const refused = { success: false, msg: I18n.t('StaBlackWhiteDetail.onlyListed') };
    const [entry] = macList;
    for (const { network, fromNimbo } of roads()) {
      expect(await setBlocked(network, fromNimbo, entry ?? entryOf('', ''), true)).toEqual(refused);
    }
    expect(await addStaToBlackList(cloud, true, macList)).toEqual(refused);
    expect(await removeDeviceFromBlack(cloud, '', entry?.mac ?? '')).toBe(false);
    // Refusing isn't enough: the allow list must also be unchanged after all these attempts.
    expect(lan.documents.wirelessMacFilter).toEqual({ type: 'allow', macList });
  });

  test('the filter of one SSID leaves those of the others as they are', async () => {
    const otherFilter = { wlanId: '8', type: 'allow', macList: [{ mac: '02:00:00', name: 'Tills' }] };
    const entry = entryOf('AABB.CCDD.EE01', `Emma's "phone"`);
    const templateId = (cloud.nimboGroupId ?? 0) + 500000;
    for (const { network, fromNimbo } of roads()) {
      // A fresh copy for each road, so that nothing written to the simulator can alter
      // `otherFilter`, which is also the expected value.
      lan.documents.ssidMacFilter = { list: [structuredClone(otherFilter)] };
      const change: StaFilterChange = { wlanId: 2, templateId, type: 'deny', macList: [entry] };
      expect(await setAllWirelessStaFilter(network, fromNimbo, change)).toMatchObject({ code: 0 });
      const { ssidMacList, globalData } = await getAllWirelessStaFilter(network, fromNimbo);
      expect(ssidMacList).toEqual([
        otherFilter,
        { wlanId: 2, type: 'deny', macList: [{ mac: 'AA:BB:CC:DD:EE:01', name: "Emma's phone" }] },
      ]);
      expect(globalData).toEqual({ type: 'deny', macList: [] });
    }
    // A session that has ended is renewed.
    expect(await getAllWirelessStaFilter({ ...local, kestroUserToken: 'old' }, false)).toMatchObject({ success: true });
  });

  test('what others change while a filter is edited stays, and lets no blocked client in', () => {
    const [a, b, c, d] = ['aa', 'bb', 'cc', 'dd'].map((byte) => entryOf(`${byte}:00:00`, byte)) as [
      MacEntry,
      MacEntry,
      MacEntry,
      MacEntry,
    ];
    const deny = (...macList: MacEntry[]): StaFilter => ({ type: 'deny', macList });
    const allow = (...macList: MacEntry[]): StaFilter => ({ type: 'allow', macList });
    const renamed = { mac: 'BB:00:00', name: 'Bar' };
    // Each case holds its name, the filter as the form read it, the user's edit, the filter as it
    // is now, and the expected merge; `undefined` means that the edits can't be merged. In the
    // first, the user drops a, renames b and adds c while somebody else adds d, which gives the
    // renamed b, c and d. The upper-case MAC still counts as b.
    const cases: [string, StaFilter, StaFilter, StaFilter, StaFilter | undefined][] = [
      ['one removed, one added', deny(a, b), deny(renamed, c), deny(b, d), deny(renamed, c, d)],
      ['one removed', deny(a, b), deny(a, b), deny(b), deny(b)],
      ['an allow list in its place', deny(a), allow(b), deny(a), allow(b)],
      ['that, while another was blocked', deny(), allow(b), deny(a), undefined],
      ['that, by another', deny(a), deny(a, b), allow(c), undefined],
      ['the last that was allowed removed', allow(a), allow(a), allow(), undefined],
    ];
    for (const [name, before, edited, currentFilter, after] of cases) {
      // The name is compared too, so that a failure shows which case it was.
      expect([name, withOthersEdits(before, edited, currentFilter)]).toEqual([name, after]);
    }
  });

  test('a list that is missing once is read again, and loses nothing; an empty list may be a record', async () => {
    const stored = { type: 'deny', macList: [entryOf('aa:bb:cc:dd:ee:02', 'Kept')] };
    const entry = entryOf('aa:bb:cc:dd:ee:01', 'Emma');
    Object.assign(lan.documents, { wirelessMacFilter: stored, ssidMacFilter: { list: [{ wlanId: 1, ...stored }] } });
    let cloudReads = 0;
    // Cloud reads 0, 2, 4 and so on come back without content and the ones between succeed, so a
    // single repetition is enough. On site every read lacks its content, so repeating can't help
    // there.
    const isFirstRead = () => cloudReads++ % 2 === 0;
    line.fault = ({ method, route, data }) =>
      data.method === 'acConfig.get' || (method === 'GET' && /mac_filter$/.test(route) && isFirstRead())
        ? { code: 0 }
        : undefined;
    expect(await getAllWirelessStaFilter(cloud, true)).toMatchObject({ globalData: stored, ssidMacList: [stored] });
    expect(await setBlocked(local, false, entry, true)).toMatchObject({ success: false });
    expect(await getAllWirelessStaFilter(local, false)).toMatchObject({ success: false });
    const change: StaFilterChange = { wlanId: 2, type: 'deny', macList: [entry] };
    const busy = { success: false, msg: I18n.t('utils.deviceBusy') };
    expect(await setAllWirelessStaFilter(local, false, change)).toMatchObject(busy);
    line.mend();
    // `toMatchObject` wants arrays of equal length, so this also proves that no entry was added
    // for Wi-Fi 2 and that Emma isn't in the global list.
    expect(lan.documents).toMatchObject({ wirelessMacFilter: stored, ssidMacFilter: { list: [{ wlanId: 1 }] } });

    line.fault = ({ data: { method, params } }) => {
      const { module } = (params ?? {}) as { module?: string };
      if (method !== 'acConfig.get') return undefined;
      // Here the lists are present, but as `{}` instead of `[]`. That has to be read as an empty
      // list, unlike the missing content above, which is a failure.
      return { code: 0, data: JSON.stringify(module === 'ssidMacFilter' ? { list: {} } : { macList: {} }) };
    };
    expect(await getAllWirelessStaFilter(local, false)).toMatchObject({ globalData: { macList: [] }, ssidMacList: [] });
    line.mend();
  });
});
