import { newDevicesAmong } from './nearbyWifis';

test('open Wi-Fis of new devices are found, groups first', () => {
  const heard = [
    ...[-90, -80, -70, -65, -91].map((level, i) => ({ SSID: `@Tolvar-m00_${i}`, level, capabilities: '[ESS]' })),
    { SSID: '@Tolvar-s1234', level: -40 },
    { SSID: '@Tolvar-m00_0', level: -95 },
    { SSID: '@Tolvar-m12345', level: -40 },
    { SSID: '@Tolvar-s12-4', level: -40 },
    { SSID: '@Tolvar-m9999', level: -40, capabilities: '[WPA2-PSK-CCMP][ESS]' },
  ];
  expect(newDevicesAmong(heard).map(({ ssid, bars }) => [ssid.slice(-1), bars])).toEqual([
    ...[
      ['3', 4],
      ['2', 3],
      ['1', 2],
      ['0', 1],
      ['4', 0],
    ],
    ['4', 4],
  ]);
});
