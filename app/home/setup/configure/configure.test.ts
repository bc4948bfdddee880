import { Urls } from '#/core/constants/Urls';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { createNewHomeNetwork } from '#/model/create/homeCreation';
import { perpareCreateHomeNetData } from '#/model/create/homeDiscovery';
import { phoneZone } from '#/model/create/phoneZone';
import type { NetworkData } from '#/model/create/types';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import type { HeardWifi } from '#/services/device/repeater';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../../simulator/air';
import { addDevice, addLan } from '../../../../simulator/site/make';
import type { Device, Lan } from '../../../../simulator/world';
import { prepareHome } from '../../project/homes/prepareHome';
import { readRepeaterAway } from '../../project/page/RepeaterAway';
import { createHome, findFormerHome, findHome, type Stage } from './createHome';
import { dialInSettingsFor, isAccountRefused } from './dialIn';
import { isCutOff } from './isCutOff';
import { findFault, isLongWifiName, settingsOf, type Wishes, withUpstream } from './newWifi';

const sim = useSimulator({ speed: 20, edition: 'homeIntl' });
const line = useFaultyLine(sim, '/lan');

beforeAll(async () => {
  for (const kind of ['log', 'debug'] as const) jest.spyOn(console, kind).mockImplementation(() => {});
  await signIn('owner@example.com');
});
beforeEach(() => line.mend());

const lanCalled = (id: string) => sim.world.lans.find((lan) => lan.id === id) as Lan;
const [blank, ids] = [
  { g2WifiName: 'Birch', wifiPassword: 'flat white 7', isSameWfiPsd: false, kestroPassword: 'Birch-2027' },
  { networkId: 'birch00001', timeStamp: 1700000000 },
];

/** Connects the phone to a new router's Wi-Fi, and finds the router. */
const find = async (ssidName: string): Promise<{ ssidName: string; networkData: NetworkData }> => {
  sim.world.newPhone.ssid = ssidName;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssidName);
  const { network } = await perpareCreateHomeNetData(Urls.kestro, 'pelvo', ssidName, () => {});
  if (!network) throw new Error('not found');
  return { ssidName, networkData: network };
};

const create = async (plan: Parameters<typeof createHome>[0], wishes: Wishes = blank, ownIds = ids) => {
  const stages: Stage[] = [];
  const created = await createHome(plan, wishes, ownIds, (stage) => stages.push(stage));
  return { ...created, stages };
};
const phoneSsids = () => [...sim.world.phones.values()].map(({ ssid }) => ssid);

const isWifi = ({ method, params }: Record<string, unknown>) =>
  method === 'acConfig.set' && (params as { module: string }).module === 'wireless';

test('a new router becomes a home in the cloud, even if the answer to its last setting is lost', async () => {
  const found = await find('@Tolvar-m2B90');
  line.fault = ({ data }) => (isWifi(data) ? 'lost' : undefined);
  expect(await create(found)).toEqual({ isSyncOK: true, stages: ['router', 'wifi', 'cloud'] });
  expect(phoneSsids()).toContain('Birch');
  const [router] = devicesAt(sim.world, 'new-router') as [Device];
  expect(router).toMatchObject({ networkId: 'birch00001', networkName: 'Birch', password: 'Birch-2027' });
  // After a reset, the router would become another home. The former one is found even if the router has been offline.
  const home = findHome('birch00001') as NetworkRecord;
  router.status = 'OFF';
  await prepareHome(home);
  router.status = 'ON';
  expect(home.mainDeviceSn).toBe('');
  expect(findFormerHome(router.serialNumber, 'another0001')).toMatchObject({ networkName: 'Birch' });
  // The router has the phone's time zone, because children's times go by its clock.
  const room = sim.world.lans.find(({ id }) => id === 'new-router');
  expect(room?.documents.timezone).toMatchObject(phoneZone());
  await syncNetworks();
  expect(findHome('birch00001')?.timezone).toBe(phoneZone().zonename);
  expect(sim.world.networks.find(({ lnid }) => lnid === 'birch00001')).toMatchObject({ sceneType: 'DEWELLING' });
});

test('a setup that has failed at the Wi-Fi is completed the next time', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9A10', { ...ids, networkId: 'halfway001' }];
  const lan = addLan(sim.world, { id: 'halfway', name: 'Halfway', ssids: [{ name: ssid }] });
  addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const wishes = { ...blank, g2WifiName: 'Halfway' };
  const { networkData } = await find(ssid);
  line.fault = ({ data }) => (isWifi(data) ? { code: 3, error: 'busy' } : undefined);
  const request = { ...settingsOf(wishes, ownIds.networkId, 'Halfway'), wanConfigMap: {}, currentRoute: 1 };
  const router = [
    Urls.kestro,
    networkData,
    ownIds.networkId,
    ownIds.timeStamp,
    `${networkData.kestroUserToken}`,
  ] as const;
  expect(await createNewHomeNetwork(...router, request)).toMatchObject({ code: 1003 });
  line.mend();
  // If the application is closed here, the next synchronisation still tells the cloud that this is a home.
  await syncNetworks();
  expect(sim.world.networks.find(({ lnid }) => lnid === 'halfway001')).toMatchObject({ sceneType: 'DEWELLING' });

  const again = await find(ssid);
  expect(again.networkData.networkToJoin).toMatchObject({ networkId: 'halfway001', networkName: 'Halfway' });
  expect(await create(again, wishes, ownIds)).toMatchObject({ isSyncOK: true });
  expect(phoneSsids()).toContain('Halfway');
  const whole = await perpareCreateHomeNetData(Urls.kestro, 'Birch-2027', 'Halfway', () => {});
  expect(whole).toMatchObject({ isNewNetwork: false });
});

test('a router that refuses its Wi-Fi is not ready, even if the old router next to it has the same Wi-Fi', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9A12', { ...ids, networkId: 'replaces01' }];
  const lan = addLan(sim.world, { id: 'replaces', name: 'Replaces', ssids: [{ name: ssid }] });
  addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  const old = addLan(sim.world, { id: 'old', name: 'Old', ssids: [{ name: 'Elm', password: blank.wifiPassword }] });
  addDevice(sim.world, old, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id, old.id);
  const found = await find(ssid);
  line.fault = ({ data }) => (isWifi(data) ? { code: 3, error: 'busy' } : undefined);
  await expect(create(found, { ...blank, g2WifiName: 'Elm' }, ownIds)).rejects.toThrow(I18n.t('domain.wifiNotSet'));
});

test('the setup is completed even if the router ends its session half-way', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9A11', { ...ids, networkId: 'forgets001' }];
  const lan = addLan(sim.world, { id: 'forgets', name: 'Forgets', ssids: [{ name: ssid }] });
  const router = addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const found = await find(ssid);
  let isNew = true;
  line.fault = ({ data }) => {
    const { module } = (data.params ?? {}) as { module?: string };
    if (isNew && module === 'network_group') {
      isNew = false;
      router.sessions.clear();
    }
    return undefined;
  };
  expect(await create(found, { ...blank, g2WifiName: 'Forgets' }, ownIds)).toMatchObject({ isSyncOK: true });
  expect([isNew, router.networkId]).toEqual([false, 'forgets001']);
});

test('the setup is completed even if the time zone can’t be read or set', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9A13', { ...ids, networkId: 'timeless01' }];
  const lan = addLan(sim.world, { id: 'timeless', name: 'Timeless', ssids: [{ name: ssid }] });
  addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const found = await find(ssid);
  const isZone = (params: unknown) => (params as { module?: string } | undefined)?.module === 'timezone';
  line.fault = ({ data }) => (isZone(data.params) ? { code: 3, error: 'busy' } : undefined);
  expect(await create(found, { ...blank, g2WifiName: 'Timeless' }, ownIds)).toMatchObject({ isSyncOK: true });
});

test('a home without a router gets one that dials in with an account, and keeps its name', async () => {
  const curNetWork = await networkStore.createNetwork({ lnid: 'linden0001', networkName: 'Linden Street' });
  const found = await find('@Tolvar-m6C18');
  const account = { user: 'linden@isp', password: 'Dial-2026' };
  expect(await isAccountRefused(found.networkData, { ...account, password: 'Dial' })).toBe(true);
  expect(await isAccountRefused(found.networkData, account)).toBe(false);
  const plan = { ...found, isCreateAtcurNet: true, curNetWork, isNeedConfigWan: true };
  const wanconfig = dialInSettingsFor(found.networkData, account);
  const ownIds = { ...ids, networkId: 'linden0001' };
  expect(await create({ ...plan, wanconfig }, { ...blank, g2WifiName: 'Linden' }, ownIds)).toMatchObject({
    isSyncOK: true,
  });
  expect(lanCalled('new-pppoe').internet).toBe(true);
  const same = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === 'linden0001' });
  expect(same).toMatchObject([{ networkName: 'Linden Street', ssidList: [{ ssidName: 'Linden' }] }]);
});

const heard = { ssid: 'BirchRoad7', authMode: 'WPA2PSK', type: '5G', rssi: -50, bssid: '', channel: '36' } as HeardWifi;

test('a router without a cable takes its Internet from another Wi-Fi, and a refusal is no success', async () => {
  store.dispatch(appActions.setDefaultTenant({ id: 1, ovraParentGroupId: '77' }));
  const plan = { ...(await find('@Tolvar-m3E51')), isRepeaterConfig: true };
  const wishes = { ...withUpstream(blank, heard), wifiPassword: 'Birch-2026' };
  const ownIds = { ...ids, networkId: 'repeater01' };
  line.fault = ({ data }) => (data.method === 'setRepeater' ? { code: 3, error: 'busy' } : undefined);
  await expect(create(plan, wishes, ownIds)).rejects.toThrow('busy');
  line.mend();
  expect(await create(plan, wishes, ownIds)).toEqual({ isSyncOK: false, stages: ['router', 'wifi'] });
  expect(lanCalled('new-mesh').internet).toBe(true);
  expect(phoneSsids()).toContain('BirchRoad7_plus');
  // The user has mistyped the other Wi-Fi's password and corrects it, on the same page. By then, the router already has
  // its own new password, and the phone is on its new Wi-Fi.
  await create(plan, { ...wishes, wifiPassword: 'Birch-2062' }, ownIds);
  expect(lanCalled('new-mesh').internet).toBe(false);
  // The new Wi-Fi has the same name, but another password. The phone has joined it again.
  expect([...sim.world.phones.values()].map(({ known }) => known.BirchRoad7_plus)).toContain('Birch-2062');
  // Later the phone still knows the password that it has given the router.
  const remainingResult = await perpareCreateHomeNetData(Urls.kestro, 'pelvo', 'BirchRoad7_plus', () => {});
  expect(remainingResult).toMatchObject({ isNewNetwork: false, error: 'portDown', mainNetworkId: ownIds.networkId });
  // The phone may know it as a home by then.
  const home = await networkStore.createNetwork({ lnid: ownIds.networkId, kestroPassword: 'Birch-2062' });
  await create({ ...plan, ssidName: 'BirchRoad7_plus' }, wishes, ownIds);
  expect(lanCalled('new-mesh').internet).toBe(true);
  expect(home).toMatchObject({ kestroPassword: blank.kestroPassword, mainSsid: 'BirchRoad7_plus' });
});

test('whether a new router has Internet is checked with the password that it was given, without asking the user', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9B13', { ...ids, networkId: 'followed01' }];
  const lan = addLan(sim.world, { id: 'followed', name: 'Followed', ssids: [{ name: ssid }] });
  const router = addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const plan = { ...(await find(ssid)), isRepeaterConfig: true };
  await create(plan, { ...withUpstream(blank, heard), g2WifiName: 'Followed', wifiPassword: 'Birch-2026' }, ownIds);
  const show = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  // Its record comes from the cloud.
  const home = await networkStore.createNetwork({ lnid: ownIds.networkId });
  expect(await isCutOff(home)).toBe(false);
  expect(home).toMatchObject({ kestroPassword: blank.kestroPassword });
  // Another user changes its password.
  router.password = 'Elm-2028';
  router.sessions.clear();
  await expect(isCutOff(home)).rejects.toThrow();
  expect(show).not.toHaveBeenCalled();
  show.mockRestore();
});

test('a router with a mistyped password gets the right one once it can be reached', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9B11', { ...ids, networkId: 'mistyped01' }];
  const lan = addLan(sim.world, { id: 'mistyped', name: 'Mistyped', ssids: [{ name: ssid }] });
  const router = addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const plan = { ...(await find(ssid)), isRepeaterConfig: true };
  const wishes = { ...withUpstream(blank, heard), g2WifiName: 'Mistyped', isSameWfiPsd: true };
  await create(plan, { ...wishes, wifiPassword: 'Birch-2062' }, ownIds);
  expect(await readRepeaterAway()).toEqual({ ssid: 'Mistyped', isLate: false });
  const right = { ...wishes, wifiPassword: 'Birch-2026' };
  line.fault = () => 'cut';
  await expect(create(plan, right, ownIds)).rejects.toThrow(I18n.t('common.noAccess'));
  line.mend();
  const isLogin = ({ route }: { route: string }) => route.endsWith('/api/auth');
  line.fault = (request) => (isLogin(request) && line.requests.filter(isLogin).length === 1 ? 'lost' : undefined);
  await create(plan, right, ownIds);
  expect(router.password).toBe('Birch-2026');
});

test('a router that repeats another Wi-Fi is awaited even if the application ends while the phone joins', async () => {
  const ssid = '@Tolvar-m9B14';
  const lan = addLan(sim.world, { id: 'ended', name: 'Ended', ssids: [{ name: ssid }] });
  addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const plan = { ...(await find(ssid)), isRepeaterConfig: true };
  const wishes = { ...withUpstream(blank, heard), g2WifiName: 'Ended', wifiPassword: 'Birch-2026' };
  const end = (stage: string) => {
    if (stage === 'wifi') throw new Error('ended');
  };
  await expect(createHome(plan, wishes, { ...ids, networkId: 'ended01' }, end)).rejects.toThrow('ended');
  expect(await readRepeaterAway()).toMatchObject({ ssid: 'Ended' });
});

test('the phone can still log in to a router that refuses a corrected password', async () => {
  const [ssid, ownIds] = ['@Tolvar-m9B12', { ...ids, networkId: 'refusing01' }];
  const lan = addLan(sim.world, { id: 'refusing', name: 'Refusing', ssids: [{ name: ssid }] });
  addDevice(sim.world, lan, { productType: 'WIM', productClass: 'ZO-K1' });
  for (const phone of sim.world.phones.values()) phone.near.push(lan.id);
  const plan = { ...(await find(ssid)), isRepeaterConfig: true };
  const wishes = { ...withUpstream(blank, heard), g2WifiName: 'Refusing', isSameWfiPsd: true };
  await create(plan, { ...wishes, wifiPassword: 'Birch-2062' }, ownIds);
  line.fault = ({ data }) => (data.method === 'setRepeater' ? { code: 3, error: 'busy' } : undefined);
  await expect(create(plan, { ...wishes, wifiPassword: 'Birch-2026' }, ownIds)).rejects.toThrow('busy');
  expect((await find('Refusing')).networkData.kestroPassword).toBe('Birch-2062');
});

test.each<[string, Partial<Wishes>, string | undefined]>([
  ['all is well', {}, undefined],
  ['no name', { g2WifiName: ' ' }, 'name'],
  ['a short password', { wifiPassword: '1234567' }, 'wifiPassword'],
  ['the factory password', { kestroPassword: 'pelvo-2026' }, 'kestroPassword'],
  ['one password for both', { kestroPassword: '', isSameWfiPsd: true }, undefined],
  [
    'behind an open Wi-Fi the router needs its own',
    { upstream: { ...heard, authMode: 'OPEN' }, kestroPassword: '', isSameWfiPsd: true },
    'kestroPassword',
  ],
  ['two names, of which one is too long', { upstream: heard, g2WifiName: 'a'.repeat(30) }, 'name'],
])('%s', (_, changes, field) => expect(findFault({ ...blank, ...changes })?.field).toBe(field));

test('behind an open Wi-Fi, the password of an earlier choice is forgotten, and the router has its own', () => {
  const open = { ...heard, authMode: 'OPEN' };
  const wishes = withUpstream({ ...blank, isSameWfiPsd: true, wifiPassword: 'of-another' }, open);
  expect(settingsOf(wishes, 'a', 'b')).toMatchObject({
    networkMgrPwd: 'Birch-2027',
    ssidList: [{ password: '' }, { password: '', ssidName: 'BirchRoad7_plus_5G' }],
    repeaterConfig: {
      pwd: 'Birch-2027',
      host: { radio: '5G', wifi: { key: '' }, repeater: { ssidPwd: '', kestroPassword: 'Birch-2027' } },
    },
  });
});

test.each([
  ['a'.repeat(24), false],
  ['a'.repeat(25), true],
  ['楼下咖啡馆的网', false],
  ['楼下咖啡馆的无线网', true],
])('%s is too long to be extended: %s', (ssid, isLong) => expect(isLongWifiName({ ...heard, ssid })).toBe(isLong));
