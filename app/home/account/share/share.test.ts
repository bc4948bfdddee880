import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { appAddress } from './appAddress';
import { wifiCode } from './wifiCode';

test.each([
  ['Home', 'welcome-2026', 'WIFI:T:WPA;S:Home;P:welcome-2026;;'],
  ['Café; "5G"', 'a:b,c\\d', 'WIFI:T:WPA;S:Café\\; \\"5G\\";P:a\\:b\\,c\\\\d;;'],
  ['Open', '', 'WIFI:T:nopass;S:Open;;'],
])('the code for "%s" is one that phones can read', (ssidName, password, code) => {
  expect(wifiCode({ ssidName, password })).toBe(code);
});

test('the address for friends tells who recommends the application, or that nobody is signed in', () => {
  expect(appAddress()).toMatch(/\/korimo\/\?source=package&utm_source=app&utm_campaign=unknownagain$/);
  store.dispatch(appActions.setNimboAuth({ key: 'k', account: 'a+b&c@example.com' } as never));
  expect(appAddress()).toMatch(/utm_campaign=a%2Bb%26c%40example.com$/);
});
