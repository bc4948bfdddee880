import { Constant } from '#/core/constants/Constant';
import { changedIn } from '#/core/helpers/changedIn';
import { isBridgeRestarting } from '#/model/devices/sentAway';
import { withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getPykDeviceDetail } from '#/services/device/bridges/bridgeLists';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import type { Device } from '../../../../simulator/world';
import type { BridgeTarget } from '../access/BridgeAccess';
import { accessOf, atBridge } from '../access/bridgeSession';
import { moduleOf, PASSWORD, stored, useBridgeWorld } from '../access/bridges.fixture';
import { openBridges } from '../access/openBridges';
import { loadBridges } from '../network/loadBridges';
import { readAddress, saveAddress } from './addressForm';
import { readBandWidth, saveBandWidthConfig } from './bandWidth';
import { changePassword } from './changePassword';
import { entriesOf, readValues } from './configEntries';
import { readMgrWifi, riskOfWifi, saveMgrWifi } from './mgrWifi';
import { readRadioChoice, saveRadioChoice } from './radioChoices';
import { restartBridge } from './restartBridge';
import { saveNames } from './saveNames';

const { sim, line, named, join, loseAnswer } = useBridgeWorld();

/** Opens a network's bridges with the phone on one of their Wi-Fis. */
const at = async (ssid: string, lnid: string, password = '') => {
  join(ssid, password);
  const bridges = sim.world.devices.filter(({ networkId }) => networkId === lnid);
  const ssidList = [...bridges.map(({ mac }) => ({ ssidName: getWifiName(mac) })), { ssidName: ssid }];
  if (!stored(lnid)) {
    const own = { isBridgeProject: true, kestroPassword: PASSWORD, ssidList };
    await networkStore.createNetwork({ ...networkOf(sim, lnid), ...own });
  }
  const target = (await openBridges({ ...stored(lnid) }, false)) as BridgeTarget;
  return { target, ask: <T>(work: (weburl: string, sid: string) => Promise<T>) => atBridge(target, work) };
};
const harbour = () => at('@Tolvar-b8D41', 'harbourwall001');

const domestic = () => jest.spyOn(Constant, 'isIntlVersion').mockReturnValue(false);

test('the settings of a bridge, and the end of the link that sets them', async () => {
  const { ask } = await harbour();
  const { values, fault } = await readValues(ask, named('Pier').serialNumber);
  expect([values, fault]).toEqual([
    {
      ...{ networkConfig: 'Fixed', chanelConfig: 'Automatic', txpowerConfig: 'Automatic', distanceConfig: '1\u00a0km' },
      ...{ bandWidthConfig: '40\u00a0MHz', countryConfig: '' },
    },
    undefined,
  ]);
  const keys = (role: string, dev_type: string) =>
    entriesOf({ role, dev_type }, values).wifiConfig.map(({ key, needConfig }) => key + (needConfig ? '' : ' afar'));
  const far = ['chanelConfig afar', 'bandWidthConfig afar', 'txpowerConfig', 'distanceConfig', 'countryConfig afar'];
  expect(keys('cpe', 'PYK300')).toEqual(far);
  domestic();
  expect(keys('ap', 'PYK01')).toEqual(['chanelConfig', 'bandWidthConfig', 'txpowerConfig']);

  // What comes after something that can't be read stays unread.
  line.fault = (request) => (moduleOf(request) === 'radio' ? { code: 5, error: 'Busy.' } : undefined);
  expect(await readValues(ask, named('Pier').serialNumber)).toEqual({
    values: { networkConfig: 'Fixed' },
    fault: 'Channel and power could not be read. Busy.',
  });
});

test('one setting of the radio is changed, and the others stay', async () => {
  const { ask } = await harbour();
  const { serialNumber: sn, productClass: dev_type, documents } = named('Harbour office');
  const read = (key: 'chanelConfig' | 'distanceConfig') => readRadioChoice(ask, { sn, dev_type }, key);
  await saveRadioChoice(ask, sn, 'distance', '2400');
  const { choices, currentValue } = await read('distanceConfig');
  expect([choices.length, choices[0], choices.at(-1), currentValue]).toEqual([
    16,
    { value: 'auto', text: 'Automatic' },
    { value: '15000', text: '15\u00a0km' },
    '2000',
  ]);
  const lost = loseAnswer('devConfig.set', 'radio');
  await saveRadioChoice(ask, sn, 'channel', '161');
  expect(lost).toHaveLength(1);
  expect(documents.radio.radioList[0]).toMatchObject({ channel: '161', distance: '2400' });

  // What the bridge can't say is known by its model and its edition.
  line.fault = (request) =>
    request.data.method === 'devCap.get' || moduleOf(request) === 'country_channel'
      ? { code: 3, error: 'unknown' }
      : undefined;
  expect((await read('distanceConfig')).choices.map(({ text }) => text)).toEqual(
    [1, 2, 3, 4, 5, 6].map((km) => `${km}\u00a0km`),
  );
  const fixed = await read('chanelConfig');
  expect([fixed.choices.length, fixed.currentValue]).toEqual([14, '161']);
});

test('width and country', async () => {
  const { ask } = await harbour();
  const { serialNumber: sn, documents, radios } = named('Harbour office');
  const country = () => documents.country_code?.radioList?.[0]?.country;
  const read = () => readBandWidth(ask, sn);
  // No country has been chosen yet.
  expect(await read()).toMatchObject({ choices: ['20', '40', '80'], bandWidth: '40', code: undefined, country: 'US' });

  // Without the list of countries none can be chosen, and none is written.
  line.fault = (request) => (moduleOf(request) === 'country_channel' ? { code: 3, error: 'unknown' } : undefined);
  expect(await read()).toMatchObject({ countries: [] });
  expect(await read()).not.toHaveProperty('country');
  await saveBandWidthConfig(ask, sn, { bandWidth: '80' });
  expect([radios[1]?.bandwidth, country()]).toEqual([80, undefined]);
  domestic();
  expect(await read()).toMatchObject({ countries: [], country: 'CN' });

  const lost = loseAnswer('devConfig.set', 'country_code');
  await saveBandWidthConfig(ask, sn, { bandWidth: '20', country: 'DE' });
  expect([lost.length, radios[1]?.bandwidth, country()]).toEqual([1, 20, 'DE']);
  // What is set already isn't written again, which would interrupt the links.
  line.mend();
  await saveBandWidthConfig(ask, sn, { bandWidth: '20', country: 'DE' });
  expect(line.requests.filter(({ data }) => data.method === 'devConfig.set')).toEqual([]);
  // One bridge was off when the country was set.
  const pier = named('Pier').documents;
  pier.country_code = { radioList: [] };
  loseAnswer('devConfig.set', 'country_code');
  await saveBandWidthConfig(ask, sn, { country: 'DE' });
  expect(pier.country_code).toMatchObject({ radioList: [{ country: 'DE' }, { country: 'DE' }] });
});

test('an address for one bridge', async () => {
  const { ask } = await harbour();
  const { serialNumber: sn, documents } = named('Pier');
  const form = await readAddress(ask, sn);
  expect(form).toMatchObject({ ipType: 'static', mask: '255.255.255.0', gateway: '192.168.63.1', dns: '' });
  const lost = loseAnswer('devConfig.set', 'network');
  await saveAddress(ask, sn, { ...form, ip: '192.168.63.20', dns: '8.8.8.8 1.1.1.1' });
  expect([lost.length, documents.network.wan[0]]).toEqual([
    1,
    { proto: 'static', ipaddr: '192.168.63.20', netmask: form.mask, gateway: form.gateway, dns: '8.8.8.8 1.1.1.1' },
  ]);
  // Another user has changed the address since the form was opened.
  Object.assign(documents.network.wan[0], { ipaddr: '10.0.0.20', gateway: '10.0.0.1' });
  await expect(saveAddress(ask, sn, { gateway: '192.168.63.2' })).rejects.toThrow('same network');
  await saveAddress(ask, sn, { dns: '9.9.9.9' });
  expect(documents.network.wan[0]).toMatchObject({ ipaddr: '10.0.0.20', gateway: '10.0.0.1', dns: '9.9.9.9' });
  await saveAddress(ask, sn, { ipType: 'dynamic' });
  expect(documents.network.wan).toEqual([{ proto: 'dhcp' }]);
});

test('a bridge restarts, also when its answer is lost', async () => {
  const { ask, target } = await harbour();
  const { network } = target;
  const far = named('Lighthouse');
  const read = async () => {
    const { data } = await ask((weburl, sid) => getPykDeviceDetail(weburl, sid, null, far.serialNumber));
    if (!data) throw new Error('the bridge is missing');
    return data;
  };
  const bridge = await read();
  line.fault = (request) => (moduleOf(request) === 'wds_reboot' ? 'cut' : undefined);
  await expect(restartBridge(network, ask, bridge)).rejects.toThrow('did not restart');
  // Questions that get no answer are repeated.
  line.mend();
  line.fault = ({ count }) => (count < 3 ? 'cut' : undefined);
  await expect(withShortTimeouts(() => restartBridge(network, ask, bridge))).rejects.toThrow('did not restart');
  loseAnswer('devSta.set', 'wds_reboot');
  await restartBridge(network, ask, bridge);
  await expect(read()).rejects.toThrow('missing');
  const isMissing = (...presentSns: string[]) => isBridgeRestarting(network.lnid, presentSns);
  expect([isMissing(), isMissing(far.serialNumber)]).toEqual([true, false]);
});

test('names, and the bridges that do not take theirs', async () => {
  const { ask } = await harbour();
  const [pier, dock] = [named('Pier'), named('Fuel dock')];
  const off = named('Lighthouse');
  off.status = 'OFF';
  loseAnswer('devConfig.set', 'hostName');
  const refused = await saveNames(ask, {
    [pier.serialNumber]: 'Long pier',
    [off.serialNumber]: 'Tower',
    [dock.serialNumber]: 'Dock 2',
  });
  off.status = 'ON';
  expect(refused).toEqual({ [off.serialNumber]: 'Not saved. device is offline' });
  expect([pier, off, dock].map(({ hostName }) => hostName)).toEqual(['Long pier', 'Lighthouse', 'Dock 2']);
});

test('a phone can change the shared Wi-Fi that it is on', async () => {
  const { target, ask } = await at('Quarry-Bridges', 'quarrylink0001', 'Quarry-2026');
  const before = await readMgrWifi(ask);
  expect(before).toEqual({ isOpenWifi: true, ssidName: 'Quarry-Bridges', password: 'Quarry-2026', isHideWifi: false });
  loseAnswer('acConfig.set', 'wireless');
  const wanted = { ...before, ssidName: 'Yard', isHideWifi: true };
  await saveMgrWifi(ask, target, changedIn(wanted, before));
  expect(await readMgrWifi(ask)).toEqual(wanted);
  expect(await readCurrentSsid()).toBe('@Tolvar-b6E10');
  const names = () => stored('quarrylink0001').ssidList?.map(({ ssidName }) => ssidName);
  expect(names()).toEqual(['@Tolvar-b6E10', '@Tolvar-b6E24', 'Yard']);

  // Another user has changed the password since the form was opened.
  const [shared] = sim.world.lans.find(({ id }) => id === 'quarry')?.documents.wireless.ssidList ?? [];
  shared.password = 'Colleague-1';
  await saveMgrWifi(ask, target, changedIn({ ...wanted, isHideWifi: false }, wanted));
  expect(await readMgrWifi(ask)).toEqual({ ...wanted, isHideWifi: false, password: 'Colleague-1' });
  await saveMgrWifi(ask, target, { isOpenWifi: false });
  expect(names()).toEqual(['@Tolvar-b6E10', '@Tolvar-b6E24']);
  expect(await readMgrWifi(ask)).toMatchObject({ isOpenWifi: false, ssidName: 'Yard', password: 'Colleague-1' });
});

test('several Wi-Fis of a project are never merged into one', async () => {
  const { target, ask } = await at('@Tolvar-b6E10', 'quarrylink0001');
  const { ssidList } = sim.world.lans.find(({ id }) => id === 'quarry')?.documents.wireless ?? {};
  ssidList.push({ ...ssidList[0], wlanId: '2', ssidName: 'Quarry staff', password: 'Staff-2026' });
  const before = structuredClone(ssidList);
  const change = saveMgrWifi(ask, target, { isOpenWifi: true, ssidName: 'Bridges', password: '' });
  await expect(change).rejects.toThrow(/several Wi-.?Fis: .*Quarry staff/);
  expect(ssidList).toEqual(before);
  ssidList.pop();
  // With only one, the user has to agree, unless the phone knows that there are only bridges.
  const wifi = await readMgrWifi(ask);
  const bridges = [{ productType: 'PYK' }] as NetworkRecord['productTypeCountList'];
  expect(riskOfWifi(target.network, wifi)).toContain(wifi.ssidName);
  expect(riskOfWifi({ ...target.network, productTypeCountList: bridges }, wifi)).toBeUndefined();
});

test('all bridges get another password, and the phone stays signed in', async () => {
  const { target, ask } = await at('@Tolvar-b6E10', 'quarrylink0001');
  const bridges = ['Gatehouse', 'Crane'].map(named);
  const all = bridges.map(({ serialNumber, hostName }) => ({ sn: serialNumber, name: hostName }));
  const passwords = () => [...bridges, named('Old mill')].map(({ password }) => password);

  line.fault = (request) => (moduleOf(request) === 'kestro_password' ? { code: 1, error: 'Not accepted.' } : undefined);
  await expect(changePassword(ask, target, 'Other-2026', all)).rejects.toThrow('Not accepted.');
  expect([stored('quarrylink0001').kestroPassword, ...passwords()]).toEqual([
    PASSWORD,
    PASSWORD,
    PASSWORD,
    'Mill-2026',
  ]);

  loseAnswer('acConfig.set', 'kestro_password');
  await changePassword(ask, target, 'Other-2026', all);
  expect(passwords()).toEqual(['Other-2026', 'Other-2026', 'Mill-2026']);
  expect(stored('quarrylink0001')).toMatchObject({ kestroPassword: 'Other-2026', triedPassword: PASSWORD });
  expect(accessOf(target).kestroPsd).toBe('Other-2026');
  expect((await readMgrWifi(ask)).ssidName).toBeTruthy();

  // A bridge that is off keeps its old password through two changes, and so does the phone. It isn't asked.
  const [, crane] = bridges as [Device, Device];
  crane.status = 'OFF';
  line.mend();
  for (const next of ['Later-2026', 'Next-2026']) {
    await expect(changePassword(ask, target, next, all)).rejects.toThrow('old password: Crane.');
  }
  expect(JSON.stringify(line.requests)).not.toContain(crane.serialNumber);
  crane.status = 'ON';
  expect(passwords().slice(0, 2)).toEqual(['Next-2026', 'Other-2026']);
  join('@Tolvar-b6E24');
  const alone = (await openBridges({ ...stored('quarrylink0001') }, false)) as BridgeTarget;
  await loadBridges(alone);
  expect(stored('quarrylink0001')).toMatchObject({ kestroPassword: 'Other-2026', triedPassword: 'Next-2026' });
  // The next attempt reaches it.
  join('@Tolvar-b6E10');
  await changePassword(ask, target, 'Next-2026', all);
  expect(passwords().slice(0, 2)).toEqual(['Next-2026', 'Next-2026']);

  // In a project with other devices, the record's password is theirs.
  const mixed = { ...target, network: { ...target.network, isBridgeProject: false } };
  await changePassword(ask, mixed, 'Third-2026', all);
  expect(passwords()[0]).toBe('Third-2026');
  expect(stored('quarrylink0001')).toMatchObject({ kestroPassword: 'Next-2026', triedPassword: 'Third-2026' });
});
