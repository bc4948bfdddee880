/*
 * Checks the validators with tables of accepted and refused input, most rows sitting at a limit or
 * showing a notation that is easily mistaken.
 */
import { checkGuardUrl } from './spare';
import {
  checkDeviceQrCode,
  checkEditDeviceName,
  checkEmail,
  checkIpNum,
  checkSsid,
  checkVlan,
  checkWanTagVlan,
  checkWifiPassword,
  isObjectContained,
  isPureNumbers,
} from './validators';

// The serial number and MAC may be labelled, bare, or parameters of a web address with long or
// short names. A missing MAC gives an empty text, an empty serial number refuses the code, and the
// stray `%` makes decoding fail, which must end as a refusal and not as an exception.
test.each([
  ['QK-KIV20;SN:G1QH1234567890;MAC:0011aabbccdd', 'QK-KIV20', 'G1QH1234567890', '0011aabbccdd'],
  ['KIV20;sn:G1QH1234567890;mac:0011aabbccdd;more', 'KIV20', 'G1QH1234567890', '0011aabbccdd'],
  ['KIV20;G1QH123456789;0011.aabb.ccdd', 'KIV20', 'G1QH123456789', '0011.aabb.ccdd'],
  ['KIV20;G1QH123456789;0011aabbccdd', 'KIV20', 'G1QH123456789', '0011aabbccdd'],
  ['https://q.example/?sn=G1&deviceType=LQ5%2DP', 'LQ5-P', 'G1', ''],
  ['https://q.example/?s=G1&d=LQ5&m=00%3A11', 'LQ5', 'G1', '00:11'],
  ['https://q.example/?sn=&deviceType=LQ5', null, null, null],
  ['https://q.example/?sn=100%&deviceType=LQ5', null, null, null],
  ['WIFI:S:office;;', null, null, null],
])('the QR code %s', (text, model, sn, mac) => {
  const { errMsg, data } = checkDeviceQrCode(text);
  expect(data).toEqual({ model, sn, mac });
  expect(errMsg === '').toBe(model !== null);
});

// The SSID limit counts bytes: ten Chinese characters take 30 and pass, twelve take 36 and fail.
// The Arabic digit shows that only 0 to 9 count as digits.
test.each<[string, (text: string) => unknown, string[], string[]]>([
  ['an SSID', checkSsid, ['a', 'Café 2', '无线'.repeat(5)], ['', '  ', 'x'.repeat(33), '无线'.repeat(6), 'a\nb']],
  ['a Wi-Fi password', checkWifiPassword, ['12345678', 'a b"c\\d ~'], ['1234567', 'x'.repeat(64), 'pässword1']],
  ['digits', isPureNumbers, ['0', '0123'], ['', '1.5', '٣', '-1']],
  ['a VLAN', (text) => checkVlan(text, 2), ['2', '4094'], ['1', '4095', '', '2a', '0x10', '007']],
  ['a WAN VLAN', checkWanTagVlan, ['', '1', '4094'], ['0', '4095', ' ']],
  ['a count for a /30', (text) => checkIpNum(text, '255.255.255.252'), ['1', '3'], ['0', '4', '']],
  ['an e-mail address', checkEmail, ['a.b+c@mail.example.org'], ['a@b', 'a b@c.de', '@c.de', 'a@c..de', 'a@@c.de']],
  [
    'a device name',
    (name) => !checkEditDeviceName(name),
    ['Lobby 2', "Kids' room", '大厅'],
    ['', ' ', 'x'.repeat(33), 'a"b', '<b>'],
  ],
  [
    'a web address',
    checkGuardUrl,
    ['example.com', 'me:pw@a.b.example.com:65535/x/Y?z=1#q', '10.0.0.1:0/', '10.0.0.255/a/'],
    [
      '',
      'http://example.com',
      'Example.com',
      'a10b0c0d1',
      '10.0.0.256',
      'example.com:65536',
      'example.com//',
      'a.toolong1',
    ],
  ],
])('%s', (_, accepts, good, bad) => {
  // Filtering both lists at once proves that each good text passes and each bad one fails.
  expect([...good, ...bad].filter(accepts)).toEqual(good);
});

test('an unchanged name is always accepted', () => {
  expect(checkEditDeviceName('a"b', 'a"b')).toBe('');
});

// Objects in a list may change places, plain values may not. A field holding undefined must still
// exist in the other object.
test.each([
  [{ list: [{ a: 1 }, { b: 2 }] }, { list: [{ b: '2' }, { a: 1, c: 3 }], more: 1 }, true],
  [{ list: [{ a: 1 }, { b: 2 }] }, { list: [{ a: 1 }, { b: 2 }, { c: 3 }] }, false],
  [{ list: [1, 2] }, { list: [2, 1] }, false],
  [{ in: { a: 1 } }, { in: { a: 1, b: 2 } }, true],
  [{ a: undefined }, {}, false],
  [{ a: [] }, { a: {} }, false],
])('%j in %j: %s', (a, b, contained) => {
  expect(isObjectContained(a, b)).toBe(contained);
});
