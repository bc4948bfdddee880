import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { initSmartSceneGwInfo } from '#/model/scene/smart/initSmartSceneGwInfo';
import { gatewayOf } from '#/model/settings/deviceConfig';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifiFindAndConnect } from '#/services/device/phoneWifi';
import { useSimulator } from '#/testing/simulator';
import { addDevice, addLan } from '../../../simulator/site/make';
import { gatewaySnOf } from './gatewaySnOf';
import { hasHomeWifis, isLedBy, isLedByHomeRouter, leaderOf } from './leader';

const sim = useSimulator();
const OFFICE = 'maplestreet001';

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

/** Device types, online first as the cloud's list is sorted; `-` before the type: offline, `?`: never online. */
const ledBy = (...types: string[]): NetworkRecord => ({
  lnid: 'some',
  masterList: types.map((text) => ({
    ...{ serialNumber: text, productType: text.replace(/\W/, ''), productClass: '', devMode: 'ROUTER' },
    onlineStatus: text.startsWith('-') ? 'OFF' : text.startsWith('?') ? 'NEVER_ONLINE' : 'ON',
  })),
});

test.each<[string[], leader: string, isHome: boolean]>([
  [['WIM', '-VUX'], '-VUX', false],
  [['PEQ', '-GATEWAY'], '-GATEWAY', false],
  [['-VUX', 'VUX'], 'VUX', false],
  [['ZOQ', '?VUX'], 'ZOQ', false],
  [['-WIM', 'KIV'], '-WIM', true],
  [['PEQ'], 'PEQ', true],
])('of the main devices %j, %s leads', (types, leader, isHome) => {
  const network = ledBy(...types);
  expect(leaderOf(network)?.serialNumber).toBe(leader);
  expect(isLedByHomeRouter(network)).toBe(isHome);
});

test('without main devices the counts decide', () => {
  const home = { productTypeCountList: [{ productType: 'KIV' }, { productType: 'WIM' }] };
  expect([isLedBy(home, 'WIM', 'PEQ'), hasHomeWifis(home), isLedBy(home, 'PEQ')]).toEqual([true, true, false]);
  expect([leaderOf({}), isLedBy({}, 'WIM')]).toEqual([undefined, false]);
});

test('a second router is never taken for the gateway, also while that is offline', async () => {
  const lan = addLan(sim.world, { id: 'annex', name: 'Annex', ssids: [{ name: 'Annex', password: 'Annex-2026' }] });
  const router = addDevice(sim.world, lan, { productType: 'ZOQ', productClass: 'ZOQ12', networkId: OFFICE });
  const gateway = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  if (!gateway) throw new Error('the office has no gateway');
  // The cloud names it first.
  sim.world.devices.unshift(...sim.world.devices.splice(sim.world.devices.indexOf(router), 1));
  const office = networkOf(sim, OFFICE);
  const read = async () => {
    store.dispatch(appActions.clearCloudDeviceList());
    await perpareCommonData(office, true, false);
    return [gatewaySnOf(office), gatewayOf(office).sn, (await initSmartSceneGwInfo(office)).gateWayInfo?.serialNumber];
  };
  const { serialNumber: sn } = gateway;
  expect(await read()).toEqual([sn, sn, sn]);
  expect(office.masterList).toHaveLength(2);
  gateway.status = 'OFF';
  expect(await read()).toEqual([sn, sn, undefined]);
  expect(office.mainDeviceSn).toBe(router.serialNumber);
});

test('an office stays one while the phone is at a home router of its second place', async () => {
  const ssid = { name: 'Workshop', password: 'Workshop-2026' };
  const lan = addLan(sim.world, { id: 'workshop', name: 'Workshop', ssids: [ssid] });
  const home = { productType: 'WIM', productClass: 'WIM30', networkId: OFFICE, password: 'Network-2026' };
  const router = addDevice(sim.world, lan, home);
  store.dispatch(appActions.clearCloudDeviceList());
  const office = networkOf(sim, OFFICE);
  await perpareCommonData(office, true, false);
  for (const phone of [sim.world.newPhone, ...sim.world.phones.values()]) phone.near = [lan.id];
  await wifiFindAndConnect(ssid.name, ssid.password);
  Object.assign(office, await onSite(sim, OFFICE));
  await perpareCommonData(office, false, false);
  expect(office.masterList?.map(({ serialNumber }) => serialNumber)).toEqual([router.serialNumber]);
  expect([hasHomeWifis(office), isLedByHomeRouter(office)]).toEqual([false, false]);
});
