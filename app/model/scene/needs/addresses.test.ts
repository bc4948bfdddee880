import { poolOf } from './addresses';

const range = (ipNum: string, first?: string, ipaddr = '192.168.30.1') => ({
  ipaddr,
  ipNum,
  netMask: '255.255.255.0',
  vuMac: '',
  first,
});

test.each([
  ['begins with its subnet', range('50'), '192.168.30.1', '192.168.30.50'],
  ['keeps its start', range('80', '192.168.30.100'), '192.168.30.100', '192.168.30.179'],
  ['makes room for more than fit behind it', range('200', '192.168.30.100'), '192.168.30.55', '192.168.30.254'],
  ['without a number has all addresses', range('', '192.168.30.100'), '192.168.30.1', '192.168.30.254'],
  ['begins anew in another subnet', range('50', '192.168.30.100', '172.16.5.1'), '172.16.5.1', '172.16.5.50'],
])('a pool %s', (_, ipRange, first, last) => expect(poolOf(ipRange)).toEqual({ first, last }));
