/*
 * Checks which first and last address `poolOf` gives a pool whose start is missing, usable, too
 * late or in another subnet.
 */
import { poolOf } from './addresses';

const range = (ipNum: string, first?: string, ipaddr = '192.168.30.1') => ({
  ipaddr,
  ipNum,
  netMask: '255.255.255.0',
  vuMac: '',
  first,
});

// 200 addresses from .100 would end beyond .254, so the start falls back to 254 - 200 + 1 = 55.
test.each([
  ['begins with its subnet', range('50'), '192.168.30.1', '192.168.30.50'],
  ['keeps its start', range('80', '192.168.30.100'), '192.168.30.100', '192.168.30.179'],
  [
    'begins earlier if not all addresses fit behind its start',
    range('200', '192.168.30.100'),
    '192.168.30.55',
    '192.168.30.254',
  ],
  ['without a number has all addresses of its subnet', range('', '192.168.30.100'), '192.168.30.1', '192.168.30.254'],
  ['gets a new start in another subnet', range('50', '192.168.30.100', '172.16.5.1'), '172.16.5.1', '172.16.5.50'],
])('a pool %s', (_, ipRange, first, last) => expect(poolOf(ipRange)).toEqual({ first, last }));
