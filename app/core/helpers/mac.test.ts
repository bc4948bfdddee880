import { Constant } from '#/core/constants/Constant';
import { checkTolvarPorductByOui, createRandomMac, formatDevMac, formatMac } from './mac';

test.each([
  ['02:4F:10:aa:BB:01', '02:4F:10:aa:BB:01', '024F.10aa.BB01'],
  ['024f.10aa.bb01', '02:4f:10:aa:bb:01', '024f.10aa.bb01'],
  ['024f10aabb01', '02:4f:10:aa:bb:01', '024f.10aa.bb01'],
  ['024f.10', '02:4f:10', '024f.10'],
  ['unknown', 'unknown', 'unknown'],
  ['', '', ''],
])('%s', (mac, colons, dots) => {
  expect([formatMac(mac), formatDevMac(mac)]).toEqual([colons, dots]);
});

test('the maker’s own devices are recognised in every notation', () => {
  const oui = Constant.TOLVAROUI[0] as string;
  for (const mac of [`${oui}:00:00:01`, `${oui}:00:00:01`.toLowerCase(), formatDevMac(`${oui}:00:00:01`)]) {
    expect(checkTolvarPorductByOui(mac)).toBe(true);
  }
  expect(checkTolvarPorductByOui('00:00:00:00:00:01')).toBe(false);
  expect(checkTolvarPorductByOui('')).toBe(false);
});

test('a random address is unicast and locally administered', () => {
  for (let i = 0; i < 50; i++) expect(createRandomMac()).toMatch(/^[\da-f][26ae](?::[\da-f]{2}){5}$/);
});
