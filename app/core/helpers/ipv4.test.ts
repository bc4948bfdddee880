import {
  cacuIpNum,
  cacuNetMask,
  cacuNetMaskNum,
  cacuStartEndIpNum,
  checkIsBroadcastAddress,
  checkIsNetAddress,
  getEndIpAddr,
  getGateway,
  getMaxIpAddress,
  ipToLong,
  isHostAddress,
  isInvalidNetMask,
  isRepeatIPAddress,
  isValidIpAddress,
  isValidVpnSecretKey,
  longToIp,
} from './ipv4';

const C = '255.255.255.0';

test.each([
  ['0.0.0.0', true],
  ['255.255.255.255', true],
  ['192.168.1.256', false],
  ['192.168.01.1', false],
  ['192.168.1', false],
  ['192.168.1.1.', false],
  ['192.168.1.1.1', false],
  [' 192.168.1.1', false],
  ['1921.68.1.1', false],
  ['', false],
  [undefined, false],
])('%p is an address: %p', (text, valid) => {
  expect(isValidIpAddress(text)).toBe(valid);
});

test('no device has a loopback, multicast or "this network" address', () => {
  const addresses = [
    '10.0.0.1',
    '126.0.0.1',
    '127.0.0.1',
    '128.0.0.1',
    '223.1.1.1',
    '224.0.0.5',
    '0.0.0.5',
    '255.255.255.255',
  ];
  expect(addresses.filter(isHostAddress)).toEqual(['10.0.0.1', '126.0.0.1', '128.0.0.1', '223.1.1.1']);
});

test('addresses count as unsigned numbers', () => {
  expect(ipToLong(C)).toBe(0xffffff00);
  expect(ipToLong(C)).toBeGreaterThan(ipToLong('127.255.255.255'));
  expect(longToIp(ipToLong('192.168.1.255') + 1)).toBe('192.168.2.0');
  expect(longToIp(ipToLong('128.0.0.0') - 1)).toBe('127.255.255.255');
});

test.each([
  // prefix, mask, usable, addresses without the broadcast address
  [8, '255.0.0.0', true, 16777215],
  [23, '255.255.254.0', true, 511],
  [24, C, true, 255],
  [30, '255.255.255.252', true, 3],
  [31, '255.255.255.254', false, 1],
  [32, '255.255.255.255', false, 0],
  [0, '0.0.0.0', false, 4294967295],
])('/%p is %p', (prefix, mask, usable, count) => {
  expect(cacuNetMask(prefix)).toBe(mask);
  expect(cacuNetMaskNum(mask)).toBe(prefix);
  expect(isInvalidNetMask(mask)).toBe(!usable);
  expect(cacuIpNum(mask)).toBe(count);
});

test.each(['255.0.255.0', '0.255.255.0', '255.255.255', ''])('%p is no mask', (mask) => {
  expect(isInvalidNetMask(mask)).toBe(true);
  expect(cacuIpNum(mask)).toBe(0);
  expect(getGateway('192.168.1.1', mask)).toBe('');
});

test.each([
  // address, mask, first host, highest host
  ['192.168.1.77', C, '192.168.1.1', '192.168.1.254'],
  ['192.168.3.77', '255.255.254.0', '192.168.2.1', '192.168.3.254'],
  ['223.255.255.6', '255.255.255.252', '223.255.255.5', '223.255.255.6'],
])('the hosts around %s', (ip, mask, first, highest) => {
  expect([getGateway(ip, mask), getMaxIpAddress(ip, mask)]).toEqual([first, highest]);
  const network = longToIp(ipToLong(first) - 1);
  const broadcast = longToIp(ipToLong(highest) + 1);
  expect([network, ip, broadcast].map((address) => checkIsNetAddress(address, mask))).toEqual([true, false, false]);
  expect([network, ip, broadcast].map((address) => checkIsBroadcastAddress(address, mask))).toEqual([
    false,
    false,
    true,
  ]);
});

test.each([
  // address, mask, pool size, end of a pool that begins at the first host
  ['192.168.1.1', C, 254, '192.168.1.254'],
  ['192.168.1.1', C, 100, '192.168.1.100'],
  ['10.0.9.9', '255.255.248.0', 2046, '10.0.15.254'],
  ['10.0.9.9', '255.255.248.0', 300, '10.0.9.44'],
  ['211.211.211.210', '255.255.255.252', 2, '211.211.211.210'],
])('a pool from %s %s with %p addresses', (ip, mask, size, end) => {
  expect(getEndIpAddr(ip, mask, cacuIpNum(mask) - size - 1)).toBe(end);
  expect(cacuStartEndIpNum(getGateway(ip, mask), end)).toBe(size);
});

test('a pool has no end without an address or with nothing left', () => {
  expect([getEndIpAddr(), getEndIpAddr('192.168.1.1'), getEndIpAddr('192.168.1.1', C, 256)]).toEqual(['', '', '']);
  expect(cacuStartEndIpNum('', '192.168.1.9')).toBe(0);
});

test.each([
  ['192.168.1.1', C, '192.168.1.200', C, true],
  ['192.168.1.1', C, '192.168.2.1', C, false],
  ['192.168.0.1', '255.255.0.0', '192.168.9.1', C, true],
  ['192.168.9.1', C, '192.168.0.1', '255.255.0.0', true],
  ['192.168.9.1', C, '', '', false],
])('%s %s and %s %s overlap: %p', (ip, mask, otherIp, otherMask, overlap) => {
  expect(isRepeatIPAddress(ip, mask, otherIp, otherMask)).toBe(overlap);
});

test('a VPN key that would need quoting is refused', () => {
  for (const key of ['a', 'Ab1!#$%&()*+,-./:;<=>?@[]^_{|}~', 'x'.repeat(64)])
    expect(isValidVpnSecretKey(key)).toBe(true);
  for (const key of ['', 'a b', "a'b", 'a"b', 'a\\b', 'é', 'x'.repeat(65)])
    expect(isValidVpnSecretKey(key)).toBe(false);
});
