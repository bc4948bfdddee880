import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { kestroAcRadioSet } from '#/services/device/country';
import { kestroLoginDev } from '#/services/device/login';
import { kestroDevRadioSet } from '#/services/device/radio';
import { kestroPykwirelessSet } from '#/services/device/spare/bridgeLink';
import { kestroNetworkSet, kestroNewWan } from '#/services/device/spare/ports';
import { kestroNewWireless, kestroRadioSet } from '#/services/device/spare/wireless';
import { checkNeedSetWireless, kestroGetWireless, type Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import type { Device, Lan } from '../../../simulator/world';
import { kestroSetKestroPassword } from './adminPassword';
import type { OnSiteNetwork } from './keepOnRecord';
import { kestroReLogin } from './reLogin';
import { kestroSetLan, kestroSetWanAndLan, kestroSetWirelessFowardType } from './spare';
import { kestroSetWan } from './wan';
import { kestroSetWireless } from './wireless';

const sim = useSimulator();
const stored = jest.spyOn(networkStore, 'updateNetwork').mockResolvedValue();
let lan: Lan;
let gateway: Device;
let onAir: NonNullable<Lan['airBefore']>['ssidList'];
let network: OnSiteNetwork;

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  stored.mockClear();
  lan = sim.world.lans[0] as Lan;
  gateway = mainDeviceOf(sim.world, lan) as Device;
  // The phone stays on the Wi-Fi that it began with, though earlier tests have changed the settings.
  onAir ??= lan.documents.wireless.ssidList;
  lan.airBefore = { ssidList: onAir, until: Number.POSITIVE_INFINITY };
  network = { lnid: 'harborview0001', lgid: 'g7', kestroPassword: gateway.password };
  await kestroReLogin(network, 1, { stop: false });
  stored.mockClear();
});

const endSession = () => gateway.sessions.clear();

describe('Wi-Fi', () => {
  test('SSIDs are merged by id, and unknown fields stay', async () => {
    Object.assign(lan.documents.wireless, { xMode: 'keep' });
    Object.assign(lan.documents.wireless.ssidList[0], { wlanId: 1, axMode: 'keep' });
    const [guest, staff] = (await kestroGetWireless(network)).ssidList ?? [];
    const newSsids: Ssid[] = [
      { wlanId: '1', ssidName: 'Harbour' },
      { ssidName: 'Visitors', isGuest: 'true' },
      { ssidName: 'Bar', encryptionMode: 'open' },
    ];
    await kestroSetWireless(network, newSsids, [
      { radioIndex: '2', type: '5G', country: 'DE' },
      { radioIndex: '3', type: '5G', country: 'DE' },
    ]);

    const { wireless } = lan.documents;
    expect(staff).toBeDefined();
    expect(wireless.ssidList).toEqual([
      { ...guest, wlanId: '1', ssidName: 'Harbour', axMode: 'keep' },
      { ssidName: 'Visitors', isGuest: 'true', wlanId: '8' },
      { ssidName: 'Bar', encryptionMode: 'open', wlanId: '2' },
    ]);
    expect(wireless).toMatchObject({ xMode: 'keep', networkId: 'harborview0001', groupId: 'g7' });
    expect(wireless.radioList.map(({ country }: { country: string }) => country)).toEqual(['CN', 'DE']);
    expect(network).toMatchObject({ wirelessConfigId: wireless.configId - 2, mainSsid: 'Harbour' });
    const [changed] = stored.mock.lastCall ?? [];
    expect(network).toMatchObject(changed as object);
    expect(changed).not.toHaveProperty('kestroPassword');
  });

  test('what the device refuses is a failure, and the record tells what it has', async () => {
    const before = structuredClone(lan.documents.wireless);
    const short = [{ wlanId: '1', ssidName: 'Harbour', encryptionMode: 'wpa_wpa2-psk', password: 'short' }];
    await expect(kestroSetWireless(network, short)).rejects.toMatchObject({
      message: 'the password needs at least 8 characters',
      code: 3,
    });
    endSession();
    await expect(kestroSetWireless(network, [{ wlanId: '1', ssidName: 'Harbour' }])).rejects.toMatchObject({
      message: I18n.t('utils.kestroLoginExpireTip'),
      code: 401,
    });
    expect(lan.documents.wireless).toEqual(before);
    const { ssidList } = before;
    expect(network).toMatchObject({ mainSsid: ssidList[0].ssidName, ssidList });
    expect(stored.mock.lastCall).toMatchObject([{ mainSsid: ssidList[0].ssidName, ssidList }]);
  });

  test('a document is written where it was read', async () => {
    const { ip } = sim.world.devices.find(({ productType }) => productType === 'KIV') as Device;
    const sidOfPoint = await kestroLoginDev(ip, 'admin', gateway.password, 1, { stop: false });
    endSession();
    expect(await kestroSetWirelessFowardType({ mainDeviceUrl: ip, kestroUserToken: sidOfPoint }, 'nat')).toBe(true);
    for (const ssid of lan.documents.wireless.ssidList) expect(ssid.fowardType).toBe('nat');
  });

  test('a new network keeps what the device has', async () => {
    const document = await kestroNewWireless(network, 'New', 'Secret-2026', 1700000000);
    const [first, ...others] = lan.documents.wireless.ssidList;
    const access = { ssidName: 'New', password: 'Secret-2026', encryptionMode: 'wpa_wpa2-psk' };
    expect(document.ssidList).toEqual([{ ...first, ...access }, ...others]);
    expect(document.configId).toBe(1700000000);

    lan.documents.wireless.ssidList = [];
    const [made] = (await kestroNewWireless(network, 'New', undefined, 1)).ssidList ?? [];
    expect(made).toMatchObject({ ssidName: 'New', encryptionMode: 'open', relatedRadio: '1, 2' });
    expect(made).not.toHaveProperty('password');

    lan.documents.wireless.radioList = [];
    const fresh = await kestroNewWireless(network, 'New', '', 1);
    expect(fresh).toMatchObject({ version: '1.0.0', networkId: 'harborview0001', ssidList: [{ password: '' }] });
    expect(fresh.radioList).toHaveLength(2);
    lan.documents.wireless = { ...lan.documents.wireless, ssidList: [first, ...others], radioList: fresh.radioList };
  });

  test('a network without a group leaves the one that the device knows', async () => {
    lan.documents.wireless.groupId = 'g9';
    const { ssidList = [] } = await kestroGetWireless(network);
    await kestroSetWireless({ kestroUserToken: network.kestroUserToken }, ssidList);
    expect(lan.documents.wireless.groupId).toBe('g9');
  });

  test('country and width go to the radios that the device has', async () => {
    await kestroAcRadioSet(network, [
      { radioIndex: '1', type: '2.4G', bandWidth: '40', country: 'FR', enable: 'true' },
      { radioIndex: '3', type: '5G', bandWidth: '80', country: 'FR', enable: 'true' },
    ]);
    const { radioList } = lan.documents.wireless;
    expect(radioList).toHaveLength(2);
    expect(radioList[0]).toMatchObject({ bandWidth: '40', country: 'FR', channel: 'auto' });
    expect(radioList[1].country).not.toBe('FR');
  });
});

describe('WAN and LAN', () => {
  test('a new WAN line replaces the first whole and leaves the rest', async () => {
    const pppoe = { proto: 'pppoe', adsl_user: 'me', adsl_pass: 'pw', macaddr: '', tag: '-1', vlanid: '' };
    expect(await kestroSetWan(network, pppoe, true)).toEqual({ code: 0, isSignleAp: false, isSetWireless: false });
    const line = { proto: 'pppoe', username: 'me', password: 'pw', tag: '-1', vlanid: '' };
    expect(gateway.documents.network.wan).toEqual([line]);
    expect(gateway.documents.network.lan[0].limit).toBe('250');
    expect(stored).toHaveBeenCalledWith(expect.objectContaining({ wanInfo: line }));

    gateway.documents.network.wan.push({ proto: 'static', ipaddr: '10.0.0.9' });
    await kestroSetWan(network, { proto: 'dhcp' });
    expect(gateway.documents.network.wan).toEqual([{ proto: 'dhcp' }, { proto: 'static', ipaddr: '10.0.0.9' }]);
  });

  test('a single access point that starts to route takes its Wi-Fi along', async () => {
    const kind = gateway.productType;
    gateway.productType = 'KIV';
    gateway.documents.network.wan = [{ proto: 'dhcp' }];
    const written = await kestroSetWan(network, { proto: 'static', static_ip: '10.0.0.2', static_dns1: '10.0.0.1' });
    expect(written).toEqual({ code: 0, isSignleAp: true, isSetWireless: true });
    expect(gateway.documents.network.wan).toEqual([{ proto: 'static', ipaddr: '10.0.0.2', dns: '10.0.0.1' }]);
    for (const ssid of lan.documents.wireless.ssidList) expect(ssid.fowardType).toBe('nat');
    expect(network.fowardType).toBe('nat');

    const check = await checkNeedSetWireless(network, 'pppoe', 'static', 1);
    expect(check).toMatchObject({ isSignleAp: false, needSetWireless: false });
    gateway.productType = kind;
  });

  test('the first LAN entry and both lists', async () => {
    const entry = { ...gateway.documents.network.lan[0], limit: '100' };
    await kestroSetLan('192.168.110.1', network.kestroUserToken, network, entry, true);
    expect(gateway.documents.network.lan).toEqual([entry]);
    expect(network.lanInfo).toEqual(entry);

    const wan = [{ proto: 'dhcp' }, { proto: 'dhcp', macaddr: '00:11:22:33:44:55' }];
    expect(await kestroSetWanAndLan(network, { wan, lan: [entry] })).toMatchObject({ code: 0 });
    expect(gateway.documents.network).toMatchObject({ wan, lan: [entry], wanNum: '2', lanNum: '1', groupId: 'g7' });
  });

  test('the one line of a new network', async () => {
    const stamps = { configId: 5, configTime: 5, currentTime: 5, networkId: 'n2', groupId: '0' };
    const kestroSid = `${network.kestroUserToken}`;
    const document = await kestroNewWan({ ...stamps, kestroSid, proto: 'dhcp' });
    expect(document).toMatchObject({ ...stamps, wanName: 'wan', wanNum: '1', wan: [{ proto: 'dhcp' }] });
    expect(document).not.toHaveProperty('kestroSid');
    expect(await kestroNewWan({ ...stamps, kestroSid, proto: 'none' })).toBeUndefined();
  });
});

test('the administrator password changes on all devices, and on the record after that', async () => {
  await expect(kestroSetKestroPassword(network, { newPassword: 'no' }, false)).rejects.toThrow(
    I18n.t('utils.oldPasswordIncorrect'),
  );
  expect(network).toMatchObject({ kestroPassword: 'Network-2026', triedPassword: undefined });
  await kestroSetKestroPassword(network, { newPassword: 'Ключ "2026"' }, false);
  expect(network.kestroPassword).toBe('Ключ "2026"');
  expect(stored).not.toHaveBeenCalled();
  expect(await kestroReLogin(network, 1, { stop: false })).toBeTruthy();
  await kestroSetKestroPassword(network, { newPassword: 'Network-2026' });
});

test("a device's own radios, ports and bridge links", async () => {
  const sid = network.kestroUserToken;
  gateway.radios = [1, 2].map((radioId) => ({ radioId, channel: 1, bandwidth: 20, power: 100, chutil: 5 }));
  const current = { channel: '6', txpower: '80' };
  await kestroRadioSet(sid, { ...current, radioIndex: '1', type: '2.4G', channel5g: '149' });
  expect(gateway.documents.radio.radioList).toMatchObject([{ ...current, assoc_rssi: '-95' }, { txpower: '100' }]);
  await kestroDevRadioSet('192.168.110.1', sid, { type: '2.4G', type5g: '5G', channel5g: '149' });
  expect(gateway.documents.radio.radioList).toMatchObject([current, { channel: '149', txpower: '100' }]);

  // A third radio on the same band stays a radio of its own.
  gateway.documents.radio.radioList.push({ radioIndex: '3', type: '5G', channel: '36' });
  await kestroDevRadioSet('192.168.110.1', sid, { type5g: '5G', radioIndex5g: '2', channel5g: '44' });
  expect(gateway.documents.radio.radioList).toMatchObject([
    { radioIndex: '1' },
    { radioIndex: '2' },
    { radioIndex: '3' },
  ]);

  await kestroNetworkSet(sid, { proto: 'pppoe', adsl_user: 'me' });
  expect(gateway.documents.network.wan[0]).toEqual({ proto: 'pppoe' });

  await kestroPykwirelessSet(sid, '7F3A');
  expect(gateway.documents.pyk_wireless.ssidList[0]).toMatchObject({
    ssidName: '@Tolvar-pyk-7F3A',
    password: 'development-bridge-phrase',
    enable: 'true',
  });
});
