import { codeTarget } from './codeTarget';

const types = Object.fromEntries(
  [
    ['KIV60', 'KIV'],
    ['PYK50', 'PYK'],
    ['PYK01', 'PYK'],
  ].map(([deviceModel = '', deviceClass]) => [deviceModel, { deviceModel, deviceClass }]),
);
const label = (model: string) => `${model};SN:QKKIV00001018;MAC:0E8C40000001`;

test.each([
  [label('KIV60'), 'device'],
  [label('QK-KIV60'), 'device'],
  [' KIV60; SN: QKKIV00001018;\nMAC:0E8C40000001 ', 'device'],
  ['https://example.com/?sn=QKKIV00001018&deviceType=KIV60', 'device'],
  [label('PYK50'), 'bridge'],
  [label('QK-PYK01'), 'legacyBridge'],
  [label('constructor'), 'unknownDevice'],
  // Looks like a device's short link, but names no known model.
  ['https://example.com/?s=1&d=2', 'link'],
  ['https://example.com/page', 'link'],
  ['javascript:alert(1)', 'nothing'],
  ['WIFI:S:Lobby;;', 'nothing'],
])('%s leads to a %s', (text, kind) => {
  expect(codeTarget(text, types).kind).toBe(kind);
});

test('without the table of models only bridges and web pages are recognised', () => {
  expect(codeTarget(label('KIV60'), {})).toEqual({ kind: 'unknownDevice', model: 'KIV60' });
  expect(codeTarget(label('QK-PYK50'), {}).kind).toBe('bridge');
  expect(codeTarget(label('PYK01'), {}).kind).toBe('legacyBridge');
  expect(codeTarget('https://example.com/page', {}).kind).toBe('link');
});
