import { overlays } from '#/core/overlays';
import { configure, settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import * as phone from '#/platform/phone';
import { useSimulator } from '#/testing/simulator';
import {
  checkAndroidIp,
  checkWifiConnect,
  getAccessType,
  wifiFindAndConnect,
  wifiSsidLinkCheck,
  wifiToJoin,
} from './phoneWifi';
import {
  checkAndroidSsidConnect,
  getCurrentConfigWifi,
  netInfoAddListener,
  netInfoRemoveListener,
} from './spare/phoneWifi';

const sim = useSimulator();

test('a phone that does not report its Wi-Fi counts as being on none', async () => {
  const surroundings = (room: string) => configure({ endpoints: { ...settings.endpoints, room } });
  surroundings('http://127.0.0.1:1');
  expect(await checkWifiConnect([], 'Any')).toMatchObject({ code: -1, success: false, linkSSID: '' });
  expect(await checkAndroidSsidConnect()).toEqual({ isConnect: false, connectSsid: null });
  expect(await checkAndroidIp()).toBe(false);
  surroundings(sim.url);
});

test('a Wi-Fi is joined once, and another Wi-Fi is recognised as such', async () => {
  const near = { password: 'Maple-2026', ssid: 'MapleStreet' };
  sim.world.newPhone = { ...sim.world.newPhone, ssid: '', ip: '', known: {} };
  expect(await getCurrentConfigWifi()).toBe('');
  expect(await wifiSsidLinkCheck(near.ssid)).toBe(1);
  expect(await checkWifiConnect([], near.ssid)).toEqual({
    code: -1,
    success: false,
    msg: I18n.t('utils.wifiConnErrorSsid2', { needSsidName: near.ssid }),
    linkSSID: '',
  });

  expect(await wifiFindAndConnect('nobody has this', '', 1)).toBe(1);
  expect(await wifiFindAndConnect(near.ssid, near.password, 1)).toBe(0);
  expect(await wifiFindAndConnect(near.ssid, '', 60000)).toBe(0);

  const on = { code: 0, linkSSID: near.ssid };
  expect(await checkWifiConnect([{ ssidName: 'Other' }, { ssidName: near.ssid }])).toEqual({
    ...on,
    success: true,
    msg: '',
  });
  expect(await checkWifiConnect([{ ssidName: 'maplestreet' }])).toMatchObject({ ...on, success: false });
  expect(await checkWifiConnect(null)).toMatchObject({ ...on, success: false });
  expect(await wifiSsidLinkCheck('Other')).toBe(2);
  expect(['2.4G', '5G']).toContain(await getAccessType());
});

test('the user is told to join a Wi-Fi that reaches the devices', () => {
  const [guests, staff] = [{ ssidName: 'Guests', isGuest: 'true' }, { ssidName: 'Staff' }];
  expect(wifiToJoin([guests, staff], 'Guests')).toBe('Staff');
  expect(wifiToJoin([{ ssidName: 'Guests', guest: 'true' }, staff])).toBe('Staff');
  expect(wifiToJoin([staff], 'Guests')).toBe('Guests');
  expect(wifiToJoin([guests])).toBe('Guests');
});

test('a missing connection is reported only while a listener is added', async () => {
  jest.replaceProperty(phone, 'platformName', 'ios');
  for (const otherPhone of sim.world.phones.values())
    Object.assign(otherPhone, { ssid: '', documents: { noCellular: true } });
  const started = netInfoAddListener();
  netInfoRemoveListener();
  await started;
  expect(overlays.list()).toHaveLength(0);
  await netInfoAddListener();
  expect(overlays.list()).toHaveLength(1);
  netInfoRemoveListener();
});
