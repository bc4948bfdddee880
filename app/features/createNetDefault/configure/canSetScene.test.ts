import { configure } from '#/core/settings';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { canSetScene } from './canSetScene';

const device = (productType: string, generation = 20, productClass = productType): DeviceRecord => ({
  ...{ serialNumber: productType, onlineStatus: 'ON', devMode: 'ROUTER', productType, productClass },
  softwareVersion: `X_3.0(1)B${generation}P5, Release(06181507)`,
});

test.each([
  ['a gateway and an access point', device('VUX', 20, 'VU220'), [device('KIV', 17)], true],
  ['an access point that is too old', device('VUX', 20, 'VU220'), [device('KIV', 16)], false],
  ['a gateway that is too old', device('VUX', 19, 'VU220'), [device('KIV')], false],
  ['a home router', device('WIM'), [], false],
  ['a wireless router alone', device('ZOQ'), [], false],
  ['a wireless router and an access point', device('ZOQ'), [device('KIV')], true],
])('%s', (_, mainDevice, otherDevices, expected) => {
  const resultDeviceList = [mainDevice, ...otherDevices];
  const networkData = { routeDevice: mainDevice } as never;
  const created = { networkData, mainDevice, resultDeviceList, resultCount: resultDeviceList.length };
  configure({ edition: 'default' });
  expect(canSetScene(created)).toBe(expected);
  configure({ edition: 'intl' });
  expect(canSetScene(created)).toBe(false);
});
