import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setAccessCtrl } from '#/services/cloud/accessControl';
import { addEditPrinter } from '#/services/cloud/printers';
import type { Ssid } from '#/services/device/wireless';
import type { Flag } from '#/services/Flag';
import { useSimulator } from '#/testing/simulator';
import { homeGroupsOf } from '../shared/homeGroups';
import { closeScene } from './closeScene';
import { setHealthTimes } from './health/healthTimes';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);
let home: NetworkRecord;

beforeAll(async () => {
  for (const method of ['log', 'debug', 'warn'] as const) jest.spyOn(console, method).mockImplementation(() => {});
  await signIn('owner@example.com');
  const main = sim.world.devices.find(({ lanId }) => lanId === 'home');
  const { serialNumber = '', software: softwareVersion = '' } = main ?? {};
  const masterList = [
    { serialNumber, softwareVersion, productType: 'WIM', productClass: 'ZO-K1', devMode: 'ROUTER', onlineStatus: 'ON' },
  ];
  home = { ...networkOf(sim, 'birchroad00007'), masterList, fromNimbo: true };
});
afterEach(() => line.mend());

type Row = { ssidName: string; enable: string; xpressEnable: string };
const storedSsids = (): Row[] => sim.world.lans.find(({ id }) => id === 'home')?.documents.wireless.ssidList ?? [];
const documents = () => sim.world.networks.find(({ lnid }) => lnid === home.lnid)?.documents ?? {};

test('a Wi-Fi that is switched off keeps its settings, and the others their own', async () => {
  const before = structuredClone(storedSsids());
  await closeScene(home, 'smart_home');
  const isSmart = ({ ssidName }: Row) => ssidName.endsWith('Smart');
  expect(storedSsids()).toMatchObject(before.map((ssid) => (isSmart(ssid) ? { ...ssid, enable: 'false' } : ssid)));
  // "Studio" is stored only on the main device, so these pages don't change it.
  for (const ssid of storedSsids()) ssid.xpressEnable = 'true';
  await closeScene(home, 'game');
  expect(storedSsids().filter(({ xpressEnable }) => xpressEnable === 'true')).toMatchObject([{ ssidName: 'Studio' }]);
});

test('behind a gateway the first Wi-Fi that is not for guests is the family one, whatever its number', () => {
  const masterList = [{ productType: 'VUX', serialNumber: 'G' }] as NetworkRecord['masterList'];
  const wifi = (wlanId: number, isGuest: Flag = 'false') => ({
    wlanId,
    isGuest,
    ssidName: `W${wlanId}`,
    relatedRadio: '1,2',
  });
  const groups = homeGroupsOf({ ...home, masterList }, [wifi(8, 'true'), wifi(4), wifi(3)]);
  const names = groups.map(({ type, ssidList }) => [type, ...ssidList.map(({ ssidName }) => ssidName)]);
  expect(names).toEqual([['master', 'W3'], ['guest', 'W8'], ['smart']]);

  // On site the number says who the guests are. `guest` also separates the clients of other Wi-Fis.
  const onSite: Ssid[] = [
    { wlanId: '1', ssidName: 'Separated', relatedRadio: '1,2', guest: 'true' },
    { wlanId: '8', ssidName: 'Visitors', relatedRadio: '1,2', guest: 'false' },
  ];
  expect(homeGroupsOf({ ...home, masterList }, onSite)).toMatchObject([
    { type: 'master', ssidList: [{ ssidName: 'Separated' }] },
    { type: 'guest', ssidList: [{ ssidName: 'Visitors' }] },
    { type: 'smart', ssidList: [] },
  ]);
});

test('behind a gateway no Wi-Fi counts as that of smart devices', async () => {
  const before = structuredClone(storedSsids());
  const masterList = [
    { productType: 'VUX', serialNumber: 'G' },
    ...(home.masterList ?? []),
  ] as NetworkRecord['masterList'];
  await closeScene({ ...home, masterList }, 'smart_home');
  expect(storedSsids()).toEqual(before);
});

test('two Wi-Fis that are switched off at once both stay off', async () => {
  for (const ssid of storedSsids()) ssid.enable = 'true';
  await Promise.all([closeScene(home, 'smart_home'), setHealthTimes(home, 0, {}), closeScene(home, 'guest_ssid')]);
  const off = storedSsids().filter(({ enable }) => enable === 'false');
  expect(off.map(({ ssidName }) => ssidName)).toEqual(['BirchRoad7-Smart', 'BirchRoad7-Guests']);
  expect(off).toMatchObject([{ tmngt: { tmmode: 'def' } }, { tmngt: { tmmode: 'def' } }]);
  await setHealthTimes(home, 0);
});

test('when the Wi-Fi can’t be read, nothing is written', async () => {
  const before = structuredClone(storedSsids());
  line.fault = ({ method, route }) =>
    method === 'GET' && route.includes('/wifi') ? { code: 5, msg: 'Busy' } : undefined;
  await expect(closeScene(home, 'guest_ssid')).rejects.toThrow('Busy');
  expect(storedSsids()).toEqual(before);
});

test('the guard ends for every client, with its times', async () => {
  const [tablet, phone] = sim.world.clients.filter(({ lanId }) => lanId === 'home').map(({ mac }) => mac);
  documents().guards = [{ mac: tablet, sn: home.masterList?.[0]?.serialNumber, pause: 0, disconnect: 0 }];
  const rule = { type: 'cycle', ruleName: 'bed', target: 'REJECT', mac: phone ?? '', tmngtName: '工作日' } as const;
  await setAccessCtrl(home.nimboGroupId, { version: '1', list: [rule] });
  await closeScene(home, 'online_guard');
  expect(documents().guards).toEqual([]);
  expect(sim.world.lans.find(({ id }) => id === 'home')?.documents.accessCtrl.list).toEqual([]);
});

test('a printer that can’t be removed is named, and the rest stay', async () => {
  for (const label of ['Study', 'Hall', 'Attic'])
    await addEditPrinter({ groupId: home.nimboGroupId, model: 'JetDesk 310', label });
  let removals = 0;
  line.fault = ({ method }) => (method === 'DELETE' && ++removals === 2 ? { code: 7, msg: 'Not now' } : undefined);
  await expect(closeScene(home, 'cloud_print')).rejects.toThrow('“Hall” could not be removed.\nNot now');
  expect(documents().printers).toMatchObject([{ label: 'Hall' }, { label: 'Attic' }]);
});

test('clearing the black list keeps a list of allowed clients', async () => {
  const lan = sim.world.lans.find(({ id }) => id === 'home');
  const filter = { type: 'allow', macList: [{ mac: '00:11:22:33:44:55', name: 'Laptop' }] };
  Object.assign(lan?.documents ?? {}, { wirelessMacFilter: structuredClone(filter) });
  await closeScene(home, 'blacklist');
  expect(lan?.documents.wirelessMacFilter).toEqual(filter);
  Object.assign(lan?.documents.wirelessMacFilter, { type: 'deny' });
  await closeScene(home, 'blacklist');
  expect(lan?.documents.wirelessMacFilter.macList).toEqual([]);
});
