/*
 * Checks which typed addresses become a URL and which are refused. Spaces around them and a final
 * slash are dropped; a private host keeps its scheme or gets http, and a public one gets https.
 */
import { readRemoteAddress } from './remoteAddress';

test.each([
  ['192.168.110.1', 'http://192.168.110.1', true],
  [' 10.200.0.1:20001 ', 'http://10.200.0.1:20001', true],
  ['https://10.200.0.1:20001/', 'https://10.200.0.1:20001', true],
  // The devices' password never crosses the Internet in the clear.
  ['http://Tunnel.example.com:8443', 'https://tunnel.example.com:8443', false],
])('%s', (typed, url, isNear) => {
  expect(readRemoteAddress(typed)).toMatchObject({ url, isNear });
});

test.each([
  '',
  'gateway',
  '10.200.0',
  '10.200.0.1.5',
  '10.200.0.256',
  '10.200.0.1:70000',
  'http://10.200.0.1/cgi-bin',
  'user@10.200.0.1',
  '10.200.0.1?x=1',
  'ftp://10.200.0.1',
  '10.200.0.1 evil.example.com',
])('%s is no address', (typed) => {
  expect(readRemoteAddress(typed)).toBeUndefined();
});
