import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import type { Lan } from '../../../simulator/world';
import { writeDeviceConfig } from './deviceConfig';
import { getWireless } from './getWireless';
import { mergeSsidLists } from './mergeSsidLists';
import { getWirelessPortalInfo, setWirelessPortalInfo } from './portal';
import { setNetworkName } from './setNetworkName';
import { setNetworkPassword } from './setNetworkPassword';
import { setRestoreNetConf } from './setRestoreNetConf';
import { setWireless } from './setWireless';
import { getNetworkUser, getWan } from './spare';
import { setWan } from './wan';
import { setWirelessConfig } from './wirelessConfigApi';

const sim = useSimulator();
const line = useFaultyLine(sim);
const LNID = 'harborview0001';
let hotel: NetworkRecord;
const stored = () => networkStore.queryNetwork({ filter: ({ lnid }) => lnid === LNID })[0];
const ssid = (more: Partial<Ssid> = {}): Ssid => ({ ssidName: 'New', password: 'welcome-2026', ...more });
const site = () => sim.world.lans.find(({ id }) => id === 'hotel') as Lan;
/** The Wi-Fi as the hotel's devices have it. */
const onDevices = (): Ssid[] => site().documents.wireless.ssidList;
let wirelessAtFirst: object;
const namesOf = (list: Ssid[]) => list.map(({ ssidName }) => ssidName);
const mainDevice = () => sim.world.devices.find(({ networkId }) => networkId === LNID);
/** The requests to the cloud, without those that switch the tenant. */
const requestsToServices = () => line.requests.filter(({ route }) => !route.includes('/account/switch/'));

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await withTenant({}, async () => {});
  wirelessAtFirst = site().documents.wireless;
});
beforeEach(async () => {
  configure({ edition: 'intl' });
  line.mend();
  site().documents.wireless = structuredClone(wirelessAtFirst);
  site().airBefore = null;
  hotel = { ...networkOf(sim, LNID), tenantName: 'Brightline Networks', kestroUserToken: 'session' };
  await networkStore.clearNetworks();
  await networkStore.createNetwork(hotel);
});

test('the edited SSIDs reach the devices and the record, those left out go, and the limits hold', async () => {
  const list = await getWireless(hotel, true, true);
  expect([list.length, stored()?.mainSsid]).toEqual([2, list[0]?.ssidName]);
  await setWireless(hotel, [{ ...(list[1] as Ssid), ssidName: 'Staff' }]);
  const edited = [...(await getWireless(hotel)), ssid({ isGuest: 'true' })];
  await setWireless(hotel, edited);
  expect(onDevices()).toMatchObject([
    { ssidName: 'Staff', wlanId: '1' },
    { ssidName: 'New', wlanId: '8', guest: 'true' },
  ]);
  expect(stored()).toMatchObject({ mainSsid: 'Staff', ssidList: [{ ssidName: 'Staff' }, { ssidName: 'New' }] });
  expect(line.requests.find(({ data }) => data.list)?.data).toMatchObject({ type: 'full', editData: {} });

  const twoGuests = [ssid({ isGuest: 'true' }), ssid({ isGuest: 'true' })];
  await expect(setWireless(hotel, twoGuests)).rejects.toThrow(I18n.t('wifi.onlyOneGuestWifi'));
  const many = (count: number) => Array.from({ length: count }, (_, i) => ssid({ ssidName: `Wi-Fi ${i}` }));
  for (const remote of [true, false]) {
    await expect(setWireless(hotel, [], remote)).rejects.toThrow(I18n.t('wifi.minNumber', { number: 1 }));
  }
  await expect(setWireless(hotel, many(9))).rejects.toThrow(I18n.t('wifi.maxNumber', { number: 8 }));
  hotel.mixSceneData = { kumaApOnline: 1 } as NetworkRecord['mixSceneData'];
  const accessPoint = sim.world.devices.find(({ lanId, productType }) => lanId === 'hotel' && productType === 'KIV');
  Object.assign(accessPoint ?? {}, { productType: 'AP' });
  await setWireless(hotel, many(16));
  await expect(setWireless(hotel, many(17))).rejects.toThrow(I18n.t('wifi.maxNumber', { number: 16 }));

  // The `kuma` access point is offline by now.
  hotel.mixSceneData = undefined;
  const currentSsids = await getWireless(hotel);
  const tooMany = I18n.t('wifi.tooMany', { count: 16, number: 8 });
  await expect(
    setWireless(hotel, currentSsids.with(0, ssid({ ...currentSsids[0], password: 'Other-2027' }))),
  ).rejects.toThrow(tooMany);
  await setWireless(hotel, currentSsids.slice(1));
  expect(await getWireless(hotel)).toHaveLength(15);
});

test('a list that is written through the cloud as it is updates the Wi-Fi names on the record', async () => {
  const [firstSsid, ...otherSsids] = await getWireless(hotel);
  expect(await setWirelessConfig(hotel, true, [{ ...firstSsid, ssidName: 'Family' }, ...otherSsids])).toMatchObject({
    code: 0,
  });
  expect(stored()).toMatchObject({ mainSsid: 'Family', ssidList: [{ ssidName: 'Family' }, ...otherSsids] });
});

test('a Wi-Fi that a colleague has renamed is kept on the record once it was read', async () => {
  const site = await onSite(sim, LNID);
  for (const remote of [true, false]) {
    const name = `Renamed ${remote}`;
    Object.assign(onDevices()[0] as Ssid, { ssidName: name });
    await getWireless(site, remote, true);
    expect(stored()).toMatchObject({ mainSsid: name, ssidList: [{ ssidName: name }, {}] });
  }
});

test('nothing is written when the present SSIDs cannot be read, and a failed write changes no record', async () => {
  const edited = [...(await getWireless(hotel)), ssid()];
  const before = structuredClone(onDevices());
  for (const fault of ['cut', { code: 5, msg: 'busy' }, '<html>'] as const) {
    line.fault = ({ method, route }) => (method === 'GET' && /wifi/.test(route) ? fault : undefined);
    await expect(getWireless(hotel)).rejects.toThrow();
    await expect(setWireless(hotel, edited)).rejects.toThrow();
  }
  // An incomplete answer.
  line.fault = ({ method, route }) => (method === 'GET' && /wifi/.test(route) ? { code: 0 } : undefined);
  await expect(setWireless(hotel, edited)).rejects.toThrow();
  line.fault = ({ data }) => (data.list ? { code: 3, msg: 'refused' } : undefined);
  await expect(setWireless(hotel, edited)).rejects.toThrow('refused');
  expect(onDevices()).toEqual(before);
  expect(namesOf(stored()?.ssidList ?? [])).not.toContain('New');
});

test('a network of another tenant is reached whatever the phone did last, and an old copy overwrites nothing', async () => {
  const cafe = networkOf(sim, 'oldtowncafe001');
  await networkStore.createNetwork({ ...cafe, kestroPassword: 'newer' });
  const copy = { ...cafe, kestroPassword: 'older' };
  await withTenant({}, async () => {});
  const [list] = await Promise.all([getWireless(copy), getWireless(hotel)]);
  expect(namesOf(list)).toEqual(['OldTown-Cafe']);
  await setWireless(copy, [...list, ssid()]);
  await setNetworkName(copy, 'New Town Café');
  expect(await getNetworkUser(copy)).toMatchObject({ success: true, wirelessUserList: [{ ssid: 'OldTown-Cafe' }] });
  const [record] = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === cafe.lnid });
  expect(record).toMatchObject({ networkName: 'New Town Café', mainSsid: 'OldTown-Cafe', kestroPassword: 'newer' });

  await withTenant({}, async () => {});
  line.fault = ({ route }) => (/switch/.test(route) ? { code: 19, msg: 'No longer shared' } : undefined);
  await expect(setNetworkName(copy, 'Café')).rejects.toThrow('no longer shared');
  expect(await getNetworkUser(copy)).toEqual({ success: false, msg: expect.stringContaining('no longer shared') });
});

test('on site the main device is asked, and the cloud shows what it was told', async () => {
  hotel = await onSite(sim, LNID);
  const list = await getWireless(hotel, false);
  await setWireless(hotel, [...list, ssid({ ssidName: 'Roof' })], false);
  expect(namesOf(await getWireless(hotel))).toEqual([...namesOf(list), 'Roof']);
  const guests = ['Guests', 'Visitors'].map((ssidName) => ssid({ ssidName, isGuest: 'true' }));
  await expect(setWireless(hotel, [...list, ...guests], false)).rejects.toThrow(I18n.t('wifi.onlyOneGuestWifi'));

  await setWan(hotel, { proto: 'pppoe', adsl_user: 'hotel', adsl_pass: 'secret' }, false);
  await getWan(hotel, false);
  expect(stored()?.wanInfo).toMatchObject({ proto: 'pppoe', username: 'hotel' });
  for (const refused of [getWan(hotel), setWan(hotel, { proto: 'dhcp' })]) {
    await expect(refused).rejects.toThrow(I18n.t('common.notSupport'));
  }
  await expect(getWireless({ ...hotel, kestroUserToken: 'ended' }, false)).rejects.toMatchObject({ code: 401 });
});

test('how an edited SSID is laid over the cloud’s', () => {
  const inCloud = [ssid({ wlanId: 1, ssidName: 'Old', ...{ band: 'kept' }, upRate: '5', authEnable: 'false' })];
  const edited = ssid({ wlanId: 1, password: '', encryptionMode: 'wpa3', upRate: 0, authEntity: {}, ...{ extra: 1 } });
  const common = {
    ssidName: 'New',
    password: '',
    band: 'kept',
    extra: 1,
    vlanId: '1',
    enable: 'true',
    isGuest: 'false',
  };
  expect(mergeSsidLists(inCloud, [edited])).toEqual([
    expect.objectContaining({
      ...common,
      encryptionMode: 'wpa3',
      upRate: '',
      authEnable: 'false',
      ppskEnable: 'false',
    }),
  ]);
  configure({ edition: 'default' });
  expect(mergeSsidLists(inCloud, [edited])).toEqual([
    expect.objectContaining({ ...common, encryptionMode: 'open', upRate: '5', authEnable: 'false' }),
  ]);
  // An SSID that loses its password is open.
  const [opened] = mergeSsidLists(inCloud, [{ wlanId: 1, ssidName: 'New' }]);
  expect(opened).toMatchObject({ encryptionMode: 'open', password: undefined });
  const unknown = ssid({ wlanId: 5 });
  const guest = ssid({ isGuest: 'true' });
  expect(mergeSsidLists(inCloud, [unknown, guest])).toEqual([unknown, { ...guest, wlanId: 8 }]);
  const onlyOne = I18n.t('wifi.onlyOneGuestWifi');
  expect(() => mergeSsidLists([{ ...guest, wlanId: 8 }], [ssid({ isGuest: 'true' })])).toThrow(onlyOne);
  expect(() => mergeSsidLists([], [ssid({ isGuest: 'true' }), ssid({ isGuest: 'true' })])).toThrow(onlyOne);
});

test.each<[edition: 'intl' | 'default', inCloud: Partial<Ssid>, edits: Partial<Ssid>, mode: string]>([
  ['default', { encryptionMode: 'wpa2-enterprise', password: '' }, { ishidden: 'true' }, 'wpa2-enterprise'],
  ['default', { encryptionMode: 'wpa2_wpa3-psk' }, { ishidden: 'true' }, 'wpa2_wpa3-psk'],
  ['default', { encryptionMode: 'wpa2_wpa3-psk' }, { password: 'another-2026' }, 'wpa_wpa2-psk'],
  ['default', { encryptionMode: 'wpa2-enterprise', password: '' }, { encryptionMode: 'open' }, 'open'],
  ['default', { encryptionMode: 'wpa_wpa2-psk' }, { encryptionMode: 'open' }, 'open'],
  ['default', { encryptionMode: 'open', password: '' }, { password: 'another-2026' }, 'wpa_wpa2-psk'],
  // An editor that does not know this mode.
  ['intl', { encryptionMode: 'wpa2-enterprise', password: '' }, { encryptionMode: undefined }, 'wpa2-enterprise'],
])(
  'a Wi-Fi stays as protected as it was unless the user changes that: %s, %j with %j',
  (edition, knownSsid, edits, mode) => {
    configure({ edition });
    const inCloud = ssid({ wlanId: 1, ...knownSsid });
    expect(mergeSsidLists([inCloud], [{ ...inCloud, ...edits }])[0]?.encryptionMode).toBe(mode);
  },
);

test('a network is renamed in the cloud or not at all', async () => {
  hotel.cloudResetName = 'Harbor View Hotel';
  expect(await setNetworkName(hotel, 'Harbor View Hotel')).toBe(true);
  await expect(setNetworkName(hotel, 'Grand Hotel', false)).rejects.toThrow(I18n.t('sync.noSync'));
  await expect(setNetworkName({ ...hotel, nimboGroupId: undefined }, 'Grand')).rejects.toThrow(I18n.t('sync.noSync'));
  expect(line.requests).toEqual([]);
  await expect(setNetworkName(hotel, 'Maple Street Office')).rejects.toThrow('Another network has this name');
  line.fault = () => ({ code: 2, msg: 'access_token missing' });
  await expect(setNetworkName(hotel, 'Grand Hotel')).rejects.toMatchObject({ kind: 'session' });
  expect(stored()).toMatchObject({ networkName: 'Harbor View Hotel', cloudResetName: 'Harbor View Hotel' });
  line.mend();
  await setNetworkName(hotel, 'Grand Hotel');
  expect(stored()).toMatchObject({ networkName: 'Grand Hotel', cloudResetName: '' });
});

test('a new device password ends the old sessions, through the cloud and on site', async () => {
  hotel = await onSite(sim, LNID);
  await setNetworkPassword(hotel, 'old', 'Better-2026');
  expect(stored()).toMatchObject({ kestroPassword: 'Better-2026', kestroUserToken: '' });
  expect(mainDevice()?.password).toBe('Better-2026');
  expect(overlays.list().at(-1)?.entry).toMatchObject({ title: I18n.t('kestroPassword.success') });

  await expect(setNetworkPassword(hotel, 'Better-2026', 'Lost-2026', false)).rejects.toMatchObject({ code: 401 });
  await expect(setNetworkPassword({ lnid: 'new' }, '', 'Lost-2026')).rejects.toThrow(I18n.t('sync.noSync'));
  line.fault = ({ method }) => (method === 'PUT' ? { code: 7, msg: 'too simple' } : undefined);
  await expect(setNetworkPassword(hotel, 'Better-2026', 'Lost-2026')).rejects.toThrow('too simple');
  expect(stored()?.kestroPassword).toBe('Better-2026');
});

test('the portal of an SSID', async () => {
  expect(await setWirelessPortalInfo(hotel, 2, ' Guests ', { portalId: 'p1' })).toMatchObject({ success: true });
  const zonePo = { ssid: 'Guests', seamless: 2, portalId: 'p1', zoneId: '' };
  expect(await getWirelessPortalInfo(hotel, 2)).toMatchObject({ success: true, zonePo });
  line.mend();
  expect(await setWirelessPortalInfo({ ...hotel, tenantId: undefined }, 2, 'Guests')).toBeUndefined();
  await getNetworkUser(hotel);
  expect(requestsToServices()[0]).toMatchObject({
    route: '/cloud/cx/tools/app/feedback',
    data: { source: 'appDovUrlMonitor' },
  });
  line.fault = () => 'cut';
  expect(await getWirelessPortalInfo(hotel, 2)).toMatchObject({ success: false, msg: I18n.t('common.noAccess') });
});

test('a reset through the cloud resets the whole network, and succeeds only if the main device takes it', async () => {
  const main = mainDevice();
  hotel.mainDeviceSn = main?.serialNumber;
  const reset = () => setRestoreNetConf(hotel, ['SN2'], 'false');
  Object.assign(main ?? {}, { status: 'OFF' });
  await expect(reset()).rejects.toThrow(I18n.t('sceneConfig.controlTimeout'));
  Object.assign(main ?? {}, { status: 'ON' });
  line.fault = ({ route }) => (/execcli/.test(route) ? { code: 1, msg: 'no' } : undefined);
  await expect(reset()).rejects.toThrow('no');
  await expect(setRestoreNetConf({ ...hotel, mainDeviceSn: '' }, [], 'true')).rejects.toThrow();
  const masterList = [
    { serialNumber: 'OTHER', productType: 'VUX', onlineStatus: 'OFF' },
  ] as NetworkRecord['masterList'];
  await expect(setRestoreNetConf({ ...hotel, masterList }, [], 'true')).rejects.toThrow('offline');
  expect(main?.networkId).toBe(LNID);
  line.mend();
  await reset();
  expect(requestsToServices().map(({ data }) => data)).toMatchObject([
    { snList: [main?.serialNumber], commands: [`dev_sta set -m devReset '{"sn":[], "reboot":"true"}'`], timeOut: 15 },
  ]);
  expect(sim.world.devices.filter(({ networkId }) => networkId === LNID)).toEqual([]);
});

test("a user who may only look can't change devices through the cloud", async () => {
  const cafe = sim.world.networks.find(({ lnid }) => lnid === 'oldtowncafe001');
  const main = sim.world.devices.find(({ networkId }) => networkId === cafe?.lnid);
  const shared: NetworkRecord = {
    ...networkOf(sim, 'oldtowncafe001'),
    ...{ syncNimboStatus: 'SYNCOK', mainDeviceSn: main?.serialNumber },
  };
  for (const share of cafe?.shares ?? []) share.privilege = 'READ';
  const refusal = I18n.t('common.noPrermission');
  await expect(setRestoreNetConf(shared, [], 'true')).rejects.toThrow(refusal);
  const device = { sn: main?.serialNumber } as Parameters<typeof writeDeviceConfig>[3];
  await expect(writeDeviceConfig(shared, true, {}, device)).rejects.toThrow(refusal);
  expect(main?.networkId).toBe(cafe?.lnid);
  for (const share of cafe?.shares ?? []) share.privilege = 'WRITE';
  await setRestoreNetConf(shared, [], 'true');
  expect(main?.networkId).not.toBe(cafe?.lnid);
});
