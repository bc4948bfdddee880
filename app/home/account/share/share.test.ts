import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { Ssid } from '#/services/device/wireless';
import { getDownloadAddress } from './getDownloadAddress';
import { wifiCodeOf } from './wifiCodeOf';

test.each<[Ssid, string]>([
  [{ ssidName: 'Home', password: 'welcome-2026' }, 'WIFI:T:WPA;S:Home;P:welcome-2026;;'],
  [{ ssidName: 'Café; "5G"', password: 'a:b,c\\d' }, 'WIFI:T:WPA;S:Café\\; \\"5G\\";P:a\\:b\\,c\\\\d;;'],
  // An open Wi-Fi keeps its former password.
  [{ ssidName: 'Open', password: 'welcome-2026', encryptionMode: 'open' }, 'WIFI:T:nopass;S:Open;;'],
  // Phones don't see a hidden Wi-Fi unless they ask for its name.
  [{ ssidName: 'Hidden', password: 'welcome-2026', ishidden: 'true' }, 'WIFI:T:WPA;S:Hidden;P:welcome-2026;H:true;;'],
])('phones can join with the code for %j', (ssid, code) => {
  expect(wifiCodeOf(ssid)).toBe(code);
});

test('the address for friends tells who recommends the application, or that nobody is signed in', () => {
  expect(getDownloadAddress()).toMatch(/\/korimo\/\?source=package&utm_source=app&utm_campaign=unknownagain$/);
  store.dispatch(appActions.setNimboAuth({ key: 'k', account: 'a+b&c@example.com' } as never));
  expect(getDownloadAddress()).toMatch(/utm_campaign=a%2Bb%26c%40example.com$/);
});
