import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { getNetworkUser } from './getNetworkUser';
import { getWireless } from './getWireless';
import { mergeSsidLists } from './mergeSsidLists';
import { getWirelessPortalInfo, setWirelessPortalInfo } from './portal';
import { setNetworkName } from './setNetworkName';
import { setNetworkPassword } from './setNetworkPassword';
import { setRestoreNetConf } from './setRestoreNetConf';
import { setWireless } from './setWireless';
import { getWan, setWan } from './wan';

const sim = useSimulator();
const line = useFaultyLine(sim);
const LNID = 'harborview0001';
let hotel: NetworkRecord;
const stored = () => networkStore.queryNetwork({ filter: ({ lnid }) => lnid === LNID })[0];
const ssid = (more: Partial<Ssid> = {}): Ssid => ({ ssidName: 'New', password: 'welcome-2026', ...more });

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await withTenant({}, async () => {});
});
beforeEach(async () => {
  configure({ edition: 'intl' });
  line.mend();
  hotel = { ...networkOf(sim, LNID), tenantName: 'Brightline Networks', kestroUserToken: 'session' };
  await networkStore.clearNetworks();
  await networkStore.createNetwork(hotel);
});

test('the edited SSIDs reach the cloud and the record, those left out go, and the limits hold', async () => {
  const list = await getWireless(hotel, true, true);
  expect([list.length, stored()?.mainSsid]).toEqual([2, list[0]?.ssidName]);
  const edited = [{ ...(list[1] as Ssid), ssidName: 'Staff' }, ssid()];
  await setWireless(hotel, edited);
  expect((await getWireless(hotel)).map(({ ssidName }) => ssidName)).toEqual(['Staff', 'New']);
  expect(stored()).toMatchObject({ mainSsid: 'Staff', ssidList: edited });
  expect(line.asked.find(({ data }) => data.list)?.data).toMatchObject({ type: 'full', editData: {} });

  const many = (count: number) => Array.from({ length: count }, (_, i) => ssid({ ssidName: `Wi-Fi ${i}` }));
  await expect(setWireless(hotel, [])).rejects.toThrow(I18n.t('wifi.minNumber', { number: 1 }));
  await expect(setWireless(hotel, many(9))).rejects.toThrow(I18n.t('wifi.maxNumber', { number: 8 }));
  hotel.mixSceneData = { kumaApOnline: 1 } as NetworkRecord['mixSceneData'];
  await setWireless(hotel, many(16));
  await expect(setWireless(hotel, many(17))).rejects.toThrow(I18n.t('wifi.maxNumber', { number: 16 }));

  line.fault = ({ data }) => (data.list ? { code: 3, msg: 'refused' } : undefined);
  await expect(setWireless(hotel, edited)).rejects.toThrow('refused');
  expect(stored()?.ssidList).toHaveLength(16);
});

test('how an edited SSID is laid over the cloud’s', () => {
  const inCloud = [ssid({ wlanId: 1, ssidName: 'Old', band: 'kept', upRate: '5', authEnable: 'false' })];
  const edited = ssid({ wlanId: 1, password: '', encryptionMode: 'wpa3', upRate: 0, authEntity: {}, extra: 1 });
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

test('a network is renamed in the cloud or not at all', async () => {
  hotel.cloudResetName = 'Harbor View Hotel';
  expect(await setNetworkName(hotel, 'Harbor View Hotel')).toBe(true);
  await expect(setNetworkName(hotel, 'Grand Hotel', false)).rejects.toThrow(I18n.t('sync.noSync'));
  await expect(setNetworkName({ ...hotel, nimboGroupId: undefined }, 'Grand')).rejects.toThrow(I18n.t('sync.noSync'));
  expect(line.asked).toEqual([]);
  await expect(setNetworkName(hotel, 'Maple Street Office')).rejects.toThrow('Another network has this name');
  line.fault = () => 'lost';
  await expect(setNetworkName(hotel, 'Grand Hotel')).rejects.toThrow(I18n.t('common.noAccess'));
  expect(stored()).toMatchObject({ networkName: 'Harbor View Hotel', cloudResetName: 'Harbor View Hotel' });
  line.mend();
  await setNetworkName(hotel, 'Grand Hotel');
  expect(stored()).toMatchObject({ networkName: 'Grand Hotel', cloudResetName: '' });
});

test('a new device password ends the old session', async () => {
  await setNetworkPassword(hotel, 'old', 'Better-2026');
  expect(stored()).toMatchObject({ kestroPassword: 'Better-2026', kestroUserToken: '' });
  expect(sim.world.devices.find(({ networkId }) => networkId === LNID)?.password).toBe('Better-2026');
  expect(overlays.list().at(-1)?.entry).toMatchObject({ title: I18n.t('kestroPassword.success') });
  await expect(setNetworkPassword({ lnid: 'new' }, '', 'Better-2026')).rejects.toThrow(I18n.t('sync.noSync'));
});

test('the portal, the clients, the WAN and the reset', async () => {
  expect(await setWirelessPortalInfo(hotel, 2, ' Guests ', { portalId: 'p1' })).toMatchObject({ success: true });
  const zonePo = { ssid: 'Guests', seamless: 2, portalId: 'p1', zoneId: '' };
  expect(await getWirelessPortalInfo(hotel, 2)).toMatchObject({ success: true, zonePo });
  line.mend();
  expect(await setWirelessPortalInfo({ ...hotel, tenantId: undefined }, 2, 'Guests')).toBeUndefined();
  expect(await getNetworkUser(hotel)).toMatchObject({ success: true });
  expect(line.asked[0]).toMatchObject({ route: '/cloud/cx/tools/app/feedback', data: { source: 'appDovUrlMonitor' } });

  await expect(getWan(hotel)).rejects.toThrow(I18n.t('common.notSupport'));
  await expect(setWan(hotel, { proto: 'dhcp' })).rejects.toThrow(I18n.t('common.notSupport'));

  line.mend();
  line.fault = () => ({ code: 1, msg: 'no' });
  expect(await getNetworkUser(hotel)).toEqual({ success: false, msg: 'no' });
  expect(await setRestoreNetConf({ ...hotel, mainDeviceSn: 'SN1' }, ['SN2'], 'false')).toMatchObject({
    success: false,
  });
  expect(line.asked[1]?.data).toMatchObject({
    snList: ['SN1'],
    commands: [`dev_sta set -m devReset '{"sn":[], "reboot":"true"}'`],
  });
});
