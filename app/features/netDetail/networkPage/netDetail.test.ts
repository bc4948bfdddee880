import { renderHook, waitFor } from '@testing-library/react-native';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { findHiddenSwitch } from '#/features/upgrade';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isUnderWay } from '#/model/devices/sentAway';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { noteWifi } from '#/model/onSite/whyNotOnWifi';
import { findNetworkScene } from '#/model/prepare/networkScene';
import { listShareNetworks } from '#/model/share/listShareNetworks';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncShareNetworks } from '#/model/sync/syncNetworks';
import { useSimulator } from '#/testing/simulator';
import { beforeFirstVisit } from './beforeFirstVisit';
import { changePurpose } from './changePurpose';
import { enterOnSite, OtherWifi } from './enterOnSite';
import { leaveIfGone, useLeaveIfGone } from './leaveIfGone';
import { chooseProgram, chosenProgram, programsOf, updateApplyStatus } from './programs';
import { readNetwork } from './readNetwork';
import { rebootNetwork } from './rebootNetwork';

const sim = useSimulator();
const programs = () => programsOf(store.getState().internet.smartSceneArray);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

test('a restart is under way until all devices are back, or for some minutes', () => {
  const ago = (minutes: number) => ({ at: Date.now() - minutes * 60000, online: 27 });
  // The cloud needs a while to notice.
  expect(isUnderWay(ago(0), 27)).toBe(true);
  expect(isUnderWay(ago(2), 27)).toBe(false);
  expect(isUnderWay(ago(2), 8)).toBe(true);
  expect(isUnderWay(ago(2), undefined)).toBe(true);
  expect(isUnderWay(ago(7), 8)).toBe(false);
});

test('a network without an id is replaced by the one that the cloud knows by now', async () => {
  const cafe = networkOf(sim, 'harborview0001');
  const nameless: NetworkRecord = { ...cafe, lnid: `old_${cafe.nimboGroupId}`, kestroPassword: 'known' };
  await networkStore.createNetwork(nameless);
  expect(await beforeFirstVisit({ ...nameless, itemClickNum: 1 })).toMatchObject({ lnid: nameless.lnid });
  expect(await beforeFirstVisit(nameless)).toMatchObject({ lnid: 'harborview0001', kestroPassword: 'known' });
  expect(networkStore.queryNetwork().filter(({ nimboGroupId }) => nimboGroupId === cafe.nimboGroupId)).toHaveLength(1);
  expect(sim.world.networks.some(({ lnid }) => lnid === 'harborview0001')).toBe(true);
});

test('a switch that an old main device doesn’t list is found if there is newer firmware', async () => {
  const office = networkOf(sim, 'maplestreet001');
  const foundDevice = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  const main = {
    serialNumber: foundDevice?.serialNumber ?? '',
    productType: 'VUX',
    productClass: 'VU32',
    devMode: 'ROUTER',
    onlineStatus: 'ON',
    hardwareVersion: '1.10',
    softwareVersion: 'VU_3.0(1)B11P55, Release(06181507)',
  };
  const versionCode = 'VU_3.0(1)B62P99, Release(09181507)';
  const newer = { devType: 'VU', supportPids: 'VU32::1.xx', versionCode, fileName: 'vu.bin', fileSize: 1 };
  expect(await findHiddenSwitch({ ...office, masterList: [main] }, true)).toBe(false);
  store.dispatch(appActions.setDevFirmwareList([newer]));
  expect(await findHiddenSwitch({ ...office, masterList: [main] }, true)).toBe(true);
  sim.world.newPhone.ssid = 'MapleStreet';
  const here = { ...(await onSite(sim, 'maplestreet001')), masterList: [main] };
  expect(await findHiddenSwitch(here, false)).toBe(true);
  const recent = { ...main, softwareVersion: 'VU_3.0(1)B16P2, Release(06181507)' };
  expect(await findHiddenSwitch({ ...office, masterList: [recent] }, true)).toBe(false);
});

test("a network that was created on the cloud's pages has its switches on site, too", async () => {
  sim.world.newPhone.ssid = 'MapleStreet';
  const { lnid, ...office } = await onSite(sim, 'maplestreet001');
  const nameless = { ...office, lnid: `old_${office.nimboGroupId}` };
  await enterOnSite(nameless, true);
  const { deviceList } = await getDevicesList(nameless, false, { productType: 'LOQ' });
  expect(deviceList).toContainEqual(expect.objectContaining({ networkId: lnid }));
  // Another one with the same Wi-Fi and password is not taken for it.
  const { nimboGroupId } = networkOf(sim, 'harborview0001');
  const hotel: NetworkRecord = { ...office, lnid: `old_${nimboGroupId}`, nimboGroupId };
  await expect(enterOnSite(hotel, true)).rejects.toThrow();
  expect(hotel.idAtDevices).toBeUndefined();
});

test('a phone that opens a network for the first time notices that it is at another one', async () => {
  const villa = networkOf(sim, 'cedarlane00001');
  await expect(enterOnSite(await beforeFirstVisit(villa))).rejects.toThrow(OtherWifi);
  const sure = enterOnSite({ ...villa, kestroPassword: 'Network-2026' }, true);
  await expect(sure).rejects.toMatchObject({ isOthers: true });
});

test('the page opens on a Wi-Fi that another user has renamed', async () => {
  const known = { mainSsid: 'Former name', ssidList: [{ ssidName: 'Former name' }] as NetworkRecord['ssidList'] };
  const office = { ...(await onSite(sim, 'maplestreet001')), ...known };
  expect(await enterOnSite(office)).toEqual({ entered: true });
  expect(office.mainSsid).toBe('MapleStreet');
  noteWifi(office, 'MapleStreet', false);
  // The phone has no Internet.
  const afar = { ...office, ...known, nimboGroupId: undefined };
  await expect(enterOnSite({ ...afar, kestroUserToken: 'over' })).rejects.toThrow(OtherWifi);
  expect(await enterOnSite(afar)).toEqual({ entered: true });
  expect(afar.mainSsid).toBe('MapleStreet');
  // Once it has opened there, it does so without a session, too.
  expect(await enterOnSite({ ...afar, ...known, kestroUserToken: 'over' })).toEqual({ entered: true });
});

test('an ended session is not renewed on another Wi-Fi, whose devices would get the password', async () => {
  const names = {
    lnid: 'afar',
    nimboGroupId: undefined,
    mainSsid: 'Afar',
    ssidList: [{ ssidName: 'Afar' }] as NetworkRecord['ssidList'],
  };
  const away = { ...(await onSite(sim, 'maplestreet001')), ...names };
  const refused = readAtMainDevice(away, async () => ({ success: false }));
  await expect(refused).rejects.toThrow('Afar');
});

test('the page of a project that was deleted on another phone closes, and no other', async () => {
  const villa = networkOf(sim, 'cedarlane00001');
  const leave = jest.fn();
  await leaveIfGone(villa, leave);
  // Another phone with the same login opens a shared project.
  const { key = '' } = store.getState().app.nimboAuth ?? {};
  const account = sim.world.accounts.find(({ keys }) => keys.has(key));
  account?.tenants.set(key, networkOf(sim, 'oldtowncafe001').tenantId as number);
  await leaveIfGone(villa, leave);
  expect(leave).not.toHaveBeenCalled();
  sim.world.networks = sim.world.networks.filter(({ lnid }) => lnid !== villa.lnid);
  await leaveIfGone(villa, leave);
  expect(leave).toHaveBeenCalledTimes(1);
});

test('the page of a shared project stays when its owner changes, and closes when the sharing ends', async () => {
  await syncShareNetworks();
  const [cafe] = listShareNetworks() as [NetworkRecord];
  const inCloud = sim.world.networks.find(({ lnid }) => lnid === cafe.lnid);
  const leave = jest.fn();
  const tenantId = sim.world.accounts.find(({ email }) => email === 'owner@example.com')?.defaultTenantId;
  Object.assign(inCloud ?? {}, { tenantId });
  await leaveIfGone(cafe, leave);
  expect([cafe.tenantId, leave.mock.calls]).toEqual([tenantId, []]);
  Object.assign(inCloud ?? {}, { shares: [] });
  await expect(rebootNetwork(cafe, true)).rejects.toThrow(`${cafe.networkName} is no longer shared with you`);
  const error = await readNetwork(cafe, true).catch((reason) => reason);
  renderHook(() => useLeaveIfGone(cafe, true, error, leave));
  await waitFor(() => expect(leave).toHaveBeenCalledTimes(1));
});

test('another scene is known at once, before the page is read again', async () => {
  const office = networkOf(sim, 'maplestreet001');
  await findNetworkScene(office, true);
  expect(office.networkScene).not.toBe('hotel');
  await changePurpose(office, 'HOTEL');
  expect(office.networkScene).toBe('hotel');
});

test('one scene programme is chosen, and tells whether it is open', () => {
  const office = networkOf(sim, 'maplestreet001');
  const sub = (name: string) => ({ lnid: office.lnid, name, key: name, isOpen: false });
  store.dispatch(
    appActions.setSmartSceneArray([
      { ...sub('base'), isChecked: true },
      { ...sub('wan'), subList: [{ ...sub('mllb'), isChecked: true }, sub('route')] },
      sub('iptv'),
      { ...sub('cctv'), subList: [{ ...sub('loops'), isChecked: true }, sub('nvr')] },
    ]),
  );
  chooseProgram(office, 'route', 'sub');
  expect(chosenProgram(programs())?.name).toBe('route');
  updateApplyStatus(office, { status: 'false' });
  expect(programs()[1]).toMatchObject({ isOpen: true, subList: [{ isOpen: false }, { isOpen: true }] });
  updateApplyStatus(office, { name: 'iptv' });
  expect(programs()[2]?.isOpen).toBe(true);
  chooseProgram(office, 'iptv');
  updateApplyStatus(office, { status: 'false' });
  expect(programs()[2]?.isOpen).toBe(false);
  // The other group is unchanged.
  chooseProgram(office, 'cctv');
  expect(chosenProgram(programs())).toMatchObject({ name: 'loops', isOpen: false });
});
