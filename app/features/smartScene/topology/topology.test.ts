/*
 * Runs the functions for VLANs against a simulator: finding devices, repairing a fault, changing
 * addresses and deleting. The tests that need a network get it from `prepared`, change it through
 * `saveWifi`, `savePool`, `repair` or `deleteVlanBusinesses`, and then read it back to see what
 * has really changed. Some set `line.fault` to make chosen requests fail, call `line.mend`, and
 * repeat the call with the same draft object, which has to finish what the first call began.
 */
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { newBusiness } from '../area/openBusiness';
import { readPlan } from '../area/readPlan';
import { saveWifi } from '../area/saveWifi';
import { findDevice, readDetail, repair } from './businessMap';
import { businessesInVlan, deleteVlanBusinesses, savePool } from './changeBusiness';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);
const OFFICE = 'maplestreet001';
const VISITORS_VLAN = 30;

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});

const prepared = async (): Promise<NetworkRecord> => {
  const network = networkOf(sim, OFFICE);
  await perpareCommonData(network, true, false);
  return network;
};
const numbers = async (network: NetworkRecord) => (await readPlan(network)).vlans.map(({ vlanId }) => vlanId);

test('a device is found among unmanaged devices, members of the VLAN, and all devices', () => {
  const node = (nodeSn: string, swType: string) => ({ nodeSn, swType, name: nodeSn }) as never;
  const nodes = [node('A', 'FOOL'), node('B', 'LOQ')];
  const members = [{ sn: 'B', portList: [{ port: 3, status: 'Up' }] }];
  // B is in all three lists. As a node it isn't 'FOOL', so the search goes on to the members,
  // whose entry with ports comes before the one in `devices`.
  const devices = [{ serialNumber: 'B' }, { serialNumber: 'C', productClass: 'KIV24' }] as never;
  const find = (sn: string) => findDevice(sn, nodes, members, devices);
  expect(find('A')).toMatchObject({ commonType: 'FOOL', productClass: 'UNKNOWN' });
  expect(find('B')).toMatchObject({ serialNumber: 'B', portList: [{ port: 3 }] });
  expect(find('C')).toMatchObject({ productClass: 'KIV24' });
  expect(find('D')).toEqual({});
});

test('a fault is repaired, and one that another user has repaired is no failure', async () => {
  const network = await prepared();
  const [fault] = (await readDetail(network, VISITORS_VLAN)).abnormalList;
  // If the VLAN had no fault to begin with, the empty list expected below would prove nothing.
  if (!fault) throw new Error('nothing is wrong');
  await repair(network, VISITORS_VLAN, fault);
  expect((await readDetail(network, VISITORS_VLAN)).abnormalList).toEqual([]);
  // The fault is already gone here. If the cloud answers that the repair failed, `repair` reads
  // the VLAN again and throws only if that reading fails or still has a fault with the same `type`
  // and `sn`.
  await repair(network, VISITORS_VLAN, fault);
});

test('a VLAN gets other addresses, and is deleted with its businesses, but not with the main Wi-Fi', async () => {
  const network = await prepared();
  const plan = await readPlan(network);
  const [visitors] = businessesInVlan(plan, VISITORS_VLAN) as [SceneBusinessItem];
  const item = newBusiness(network, plan, 'wireless');
  const wireCfg = { ssidName: 'Lobby', ssidPassword: 'Lobby-2026' };
  const lobby = { ...item, workName: 'Lobby', wireCfg, vlan: visitors.vlan, ipRange: visitors.ipRange };
  await saveWifi({ network, isEdit: false, initState: item, allItemList: [visitors] }, lobby, {}, {});

  // The 50 addresses include the first, so the last one is 100 + 50 - 1 = 149.
  const ipRange = { ...visitors.ipRange, ipaddr: '192.168.30.100', ipNum: '50' };
  await savePool(network, visitors, { ipRange }, {});
  expect((await readDetail(network, VISITORS_VLAN)).dhcpInfo).toMatchObject([
    { startIp: '192.168.30.100', endIp: '192.168.30.149' },
  ]);

  // Read again now that Lobby exists: `plan` is older, and a business that is missing from the
  // shown ones would stop the deletion.
  const shownBusinesses = businessesInVlan(await readPlan(network), VISITORS_VLAN);
  // Only the deletion of one Wi-Fi fails. The text "only in part" is added from the second step
  // on, so the error expected below also shows that a first business was deleted before.
  line.fault = ({ method, route }) =>
    method === 'DELETE' && route.includes('wlan_id=2&') ? { code: 9, msg: 'busy' } : undefined;
  // Both calls get this same object. It keeps the finished steps, so the second call goes on after
  // them.
  const removal = {};
  const deletion = () => deleteVlanBusinesses(network, VISITORS_VLAN, shownBusinesses, removal);
  await expect(deletion()).rejects.toThrow(/only in part.*busy/);
  line.mend();
  await deletion();
  expect(await numbers(network)).not.toContain(VISITORS_VLAN);
  expect((await readPlan(network)).wirelessList.map(({ wireCfg: { ssidName } }) => ssidName)).not.toContain('Lobby');
  // The old `plan` will do here, because the main Wi-Fi is looked for before the names are
  // compared. The refusal comes before any step is planned, so the Wi-Fi is still there
  // afterwards.
  await expect(deleteVlanBusinesses(network, 1, businessesInVlan(plan, 1))).rejects.toThrow();
  expect((await readDetail(network, 1)).wirelessInfo).toHaveLength(1);
});

test('a limit that two Wi-Fis share follows their new addresses, also at a second try', async () => {
  const network = await prepared();
  const plan = await readPlan(network);
  const item = newBusiness(network, plan, 'wireless');
  const place = { vlan: '63', ipRange: { ...item.ipRange, ipaddr: '192.168.63.2' } };
  for (const [ssidName, isLimit] of [
    ['Alpha', false],
    ['Beta', true],
  ] as const) {
    const wireCfg = { ssidName, ssidPassword: 'Lobby-2026' };
    const wifi = { ...item, ...place, workName: ssidName, wireCfg, flowCfg: { ...item.flowCfg, isLimit } };
    // Read anew in each round, so that Beta is saved with Alpha in its list.
    const allItemList = businessesInVlan(await readPlan(network), 63);
    await saveWifi({ network, isEdit: false, initState: item, allItemList }, wifi, {}, {});
  }
  const limits = () => sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents.flowPolicies;
  expect(limits()).toMatchObject([{ comment: 'Beta', ipStart: '192.168.63.2' }]);

  // The change is made to Alpha, though the limit bears Beta's name: saving either Wi-Fi has to
  // move the limit that both share.
  const [alpha] = businessesInVlan(await readPlan(network), 63) as [SceneBusinessItem];
  const pool = { ipRange: { ...alpha.ipRange, ipaddr: '192.168.63.100', ipNum: '50' } };
  const draft = {};
  // Reading still works, and only writing the limit fails. The second call with the same `draft`
  // must still bring the limit to the new addresses.
  line.fault = ({ method, route }) =>
    method !== 'GET' && route.includes('flowctrl') ? { code: 9, msg: 'busy' } : undefined;
  await expect(savePool(network, alpha, pool, draft)).rejects.toThrow('busy');
  line.mend();
  await savePool(network, alpha, pool, draft);
  expect(limits()).toMatchObject([{ ipStart: '192.168.63.100', ipEnd: '192.168.63.149' }]);
});

test('a VLAN that a colleague uses now is not deleted, nor a Wi-Fi that has moved', async () => {
  const network = await prepared();
  const make = async (vlan: string, ssidName: string) => {
    const plan = await readPlan(network);
    const ownBusiness = newBusiness(network, plan, 'wireless');
    const ipRange = { ...ownBusiness.ipRange, ipaddr: `192.168.${vlan}.2` };
    const wireCfg = { ssidName, ssidPassword: 'Lobby-2026' };
    const item = { ...ownBusiness, workName: ssidName, wireCfg, vlan, ipRange };
    await saveWifi({ network, isEdit: false, initState: item }, item, {}, {});
    return businessesInVlan(await readPlan(network), Number(vlan));
  };
  // This list goes stale on purpose: below, Bar moves to VLAN 62 and Kitchen takes its place in
  // 61, while `bar` and the list still show the old state.
  const shownBusinesses = await make('61', 'Bar');
  const [bar] = shownBusinesses as [SceneBusinessItem];
  const ipRange = { ...bar.ipRange, ipaddr: '192.168.62.2' };
  await saveWifi({ network, isEdit: true, initState: bar }, { ...bar, vlan: '62', ipRange }, {}, {});
  await make('61', 'Kitchen');
  await expect(savePool(network, bar, { ipRange: { ...bar.ipRange, ipNum: '50' } }, {})).rejects.toThrow('VLAN 62');
  await expect(deleteVlanBusinesses(network, 61, shownBusinesses)).rejects.toThrow('Kitchen');
  expect(await numbers(network)).toEqual(expect.arrayContaining([61, 62]));
});
