import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { getSegAllIpList } from '#/features/clients/ip/ipCells';
import { type IpPool, itemsOf, newRange } from '#/features/clients/ip/ipRanges';
import { readRanges, saveRanges } from '#/features/clients/ip/saveRanges';
import { poolsToManage } from '#/features/netDetail';
import { findTemplate, readSsids } from '#/features/netSettings/cloudWifi/cloudSsids';
import { readTargets } from '#/features/sceneApps/access/tunnels/targets';
import { checkUpdate } from '#/features/upgrade/cloud/cloudUpgradeApi';
import { getHighDensityDetail } from '#/features/wireless/density/room/service';
import { getAccessCtrlInCheck } from '#/model/clients/aclDocument';
import { newRule, timesOf } from '#/model/clients/aclRules';
import { setBlocked } from '#/model/clients/blackList';
import { saveRules } from '#/model/clients/saveRules';
import { readNetworkFilter } from '#/model/clients/staFilter';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { readVlanPools } from '#/model/scene/smart/asking';
import { getWireless } from '#/model/settings/getWireless';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIpSegs, type IpSegment } from '#/services/cloud/ipManagement';
import { useSimulator } from '#/testing/simulator';

// The cloud may leave out empty lists. If a list is missing, the application asks again before it shows nothing.

const sim = useSimulator();
const line = useFaultyLine(sim);
const gateway = '192.168.110.1';
const range: IpSegment = {
  ...{ id: 7, vlan: 1, netSegment: gateway, type: 'DHCP', remark: 'Guests' },
  ...{ startIp: '192.168.110.2', endIp: '192.168.110.251' },
};

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  for (const { lnid, documents } of sim.world.networks) if (lnid === 'harborview0001') documents.ipRanges = [range];
});

type Row = [string, RegExp, (hotel: NetworkRecord) => Promise<unknown>];

/** What the cloud may leave out although it has answered in full, because there is nothing. */
const emptyLists: Row[] = [
  ['the ranges of addresses', /ip_segs\/group/, async (hotel) => (await getSmartSceneIpSegs(hotel, 1, gateway)).data],
  ['the clients that may not join', /mac_filter/, async (hotel) => (await readNetworkFilter(hotel, true)).macList],
  ['the rules for clients', /accessCtrl/, async (hotel) => (await getAccessCtrlInCheck(hotel)).ruleList],
  ['remote access', /custom_terminal\/list/, readTargets],
];

test.each<Row>([
  ['the Wi-Fis', /wifi$/, (hotel) => getWireless(hotel)],
  ['the Wi-Fis of its template', /ssids$/, async (hotel) => readSsids(hotel, await findTemplate(hotel))],
  ['new firmware', /recommendUpgrade\/devices/, async (hotel) => (await checkUpdate(hotel)).status],
  ['the clients of a range of addresses', /ip_detail/, (hotel) => getSegAllIpList(hotel, range)],
  ['a crowded room', /highdensitywifi\/conf/, getHighDensityDetail],
  ...emptyLists,
])('%s: half an answer is asked for again', async (_, route, read) => {
  const hotel = networkOf(sim, 'harborview0001');
  const whole = await read(hotel);
  let isHalved = false;
  line.fault = (request) => {
    if (isHalved || !route.test(request.route)) return undefined;
    isHalved = true;
    return 'half';
  };
  expect(await read(hotel)).toEqual(whole);
  expect(isHalved).toBe(true);
});

test.each(emptyLists)('%s: there is nothing if the list is missing twice', async (_, route, read) => {
  line.mend();
  line.fault = (request) => (route.test(request.route) ? 'half' : undefined);
  expect(await read(networkOf(sim, 'harborview0001'))).toEqual([]);
  expect(line.requests.filter((request) => route.test(request.route))).toHaveLength(2);
});

type Page = {
  /** How many entries it shows. */
  count: number;
  /** Adds an entry, as the user does on the page. */
  add: () => Promise<unknown>;
};

let lastMac = 10;
const nextMac = () => `aa:bb:cc:00:00:${++lastMac}`;

const openRules = async (network: NetworkRecord): Promise<Page> => {
  const time = timesOf(['mon'], '08:00', '09:00');
  const add = () =>
    saveRules({
      network,
      fromNimbo: true,
      newRule: newRule({ mac: nextMac(), type: 'cycle', target: 'REJECT', time }),
    });
  return { count: (await getAccessCtrlInCheck(network)).ruleList.length, add };
};

const openBlockedClients = async (network: NetworkRecord): Promise<Page> => {
  const add = () => ensureSuccess(setBlocked(network, true, { mac: nextMac(), name: '' }, true));
  return { count: (await readNetworkFilter(network, true)).macList.length, add };
};

const openRanges = async (network: NetworkRecord): Promise<Page> => {
  const [wholePool] = poolsToManage(await readVlanPools(network, true)) as IpPool[];
  if (!wholePool) throw new Error('The office gives no addresses.');
  const addressOf = (host: number) => wholePool.gwIpAddr.replace(/\d+$/, `${host}`);
  const sn = wholePool.sn ?? network.mainDeviceSn;
  const pool: IpPool = { ...wholePool, sn, startIp: addressOf(100), endIp: addressOf(200) };
  const { data: ranges = [] } = await ensureSuccess(readRanges(network, pool));
  const items = ranges.length ? itemsOf(ranges, pool) : [];
  const newItem = newRange(items, pool);
  if (!newItem) throw new Error('There is no room for a range.');
  const firstHost = 10 * (ranges.length + 1);
  const addresses = { startIp: addressOf(firstHost), endIp: addressOf(firstHost + 5) };
  return {
    count: ranges.length,
    add: () => saveRanges(network, pool, [...items, { ...newItem, ...addresses, type: 'STATIC' }], ranges),
  };
};

test.each<[string, RegExp, (network: NetworkRecord) => Promise<Page>]>([
  ['the rules for clients', /accessCtrl/, openRules],
  ['the blocked clients', /\/mac_filter/, openBlockedClients],
  ['the ranges of addresses', /ip_segs\/group/, openRanges],
])('%s: a new entry never replaces the others because they are missing in answers', async (_, route, open) => {
  const office = networkOf(sim, 'maplestreet001');
  /** Leaves the list out of answers, as long as `isLeftOut` says so. */
  const leaveOut = (isLeftOut: () => boolean) => {
    line.mend();
    line.fault = ({ method, route: sentRoute }) =>
      method !== 'PUT' && route.test(sentRoute) && isLeftOut() ? 'half' : undefined;
  };
  const isWritten = () => line.requests.some(({ method, route }) => method === 'PUT' || /ip_seg\//.test(route));

  // The cloud leaves out a list that is really empty.
  leaveOut(() => !isWritten());
  const emptyPage = await open(office);
  expect(emptyPage.count).toBe(0);
  await withShortTimeouts(emptyPage.add);
  line.mend();
  await withShortTimeouts((await open(office)).add);

  const page = await open(office);
  expect(page.count).toBe(2);
  let answers = 0;
  leaveOut(() => answers++ < 2);
  await withShortTimeouts(page.add);
  line.mend();

  const fullPage = await open(office);
  expect(fullPage.count).toBe(3);
  leaveOut(() => true);
  await expect(withShortTimeouts(fullPage.add)).rejects.toThrow('incomplete');
  line.mend();
  expect((await open(office)).count).toBe(3);
});
