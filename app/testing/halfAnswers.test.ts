import { getSegAllIpList } from '#/features/clients/ip/ipCells';
import { findTemplate, readSsids } from '#/features/netSettings/cloudWifi/cloudSsids';
import { readTargets } from '#/features/sceneApps/access/tunnels/targets';
import { checkUpdate } from '#/features/upgrade/cloud/cloudUpgradeApi';
import { getHighDensityDetail } from '#/features/wireless/density/room/service';
import { getAccessCtrlInCheck } from '#/model/clients/aclDocument';
import { readNetworkFilter } from '#/model/clients/staFilter';
import { useFaultyLine } from '#/model/faultyLine.fixture';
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
