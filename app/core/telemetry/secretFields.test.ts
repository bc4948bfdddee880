import { withoutSecrets } from '#/core/telemetry/secretFields';

const SECRET = 'Geheim-7!';
const base64 = 'R2VoZWltLTch+/==';

describe('withoutSecrets', () => {
  test.each([
    ['a query', `http://192.168.110.1/api/cmd?auth=${SECRET}&page=2`, 'page=2'],
    ['a login key in a path', '/networks/list/key/Geheim-7!?size=3', 'networks/list/key/'],
    ['a login key in a query', '/networks?key=Geheim-7!&size=3', 'size=3'],
    [
      'JSON behind an address that ends in an empty pair',
      JSON.stringify({ route: '/list?access_token=', timeout: 5, data: { password: `,${SECRET}` } }),
      '?access_token=","timeout":5',
    ],
    ['a login key under another name', `/?notMe=${SECRET}&sn=G1`, 'sn=G1'],
    ['a query of the cloud', `/topo?userFlag=${SECRET}&accessKey=${SECRET}&sn=G1`, 'sn=G1'],
    ["the user flag as a message's account", `/appMsg/unreadnum?accountCode=${SECRET}&page=2`, 'page=2'],
    ['the code that opens a shared project', `/share/import?shareCode=${SECRET}&sn=G1`, 'sn=G1'],
    ['a form', `user=admin&password=${encodeURIComponent(`${SECRET}"'),;&=`)}&next=1`, 'next=1'],
    ['a scan-to-connect text', `https://cloud/qvm?ssid=Office&password=${base64}&materialTag=4_1`, 'materialTag=4_1'],
    [
      'the same inside an address',
      `/qr?text=${encodeURIComponent(`https://cloud/qvm?ssid=Office&password=${base64}&materialTag=4_1`)}`,
      'materialTag%3D4_1',
    ],
    [
      'and encoded once more',
      `/qr?text=${encodeURIComponent(encodeURIComponent(`x?password=${base64}&materialTag=4_1`))}`,
      'materialTag%253D4_1',
    ],
    ['JSON', JSON.stringify({ kestroPassword: `a"${SECRET}\\`, sn: 'G1' }), '"sn":"G1"'],
    ['JSON in JSON', JSON.stringify({ a: JSON.stringify({ nvrPwd: `a"${SECRET}\\"x`, sn: 'G1' }), b: 2 }), '"b":2'],
    ['JSON three deep', JSON.stringify([JSON.stringify([JSON.stringify({ sid: `"${SECRET}`, sn: 'G1' })])]), 'G1'],
    ['encoded JSON', encodeURIComponent(JSON.stringify({ webPwd: `a"${SECRET}`, sn: 'G1' })), 'G1'],
    ['numbers and lists in JSON', '{"password":73519240,"set-cookie":["Geheim-7!"],"sn":"G1"}', '"sn":"G1"'],
    ['a login record in JSON', JSON.stringify({ account: 'me', userFlag: 'u1', key: SECRET }), '"account":"me"'],
    ['JSON that was cut off', `{"sn":"G1","ikePrePassword":"${SECRET}`, 'G1'],
    ['a shell line', `uci set wireless.guest.password='${SECRET}' ; reboot`, 'reboot'],
    ['a command line', `login --password ${SECRET} --host h1`, '--host h1'],
    ['a configuration line', `username admin password 7 ${SECRET}`, 'username admin'],
    ['a header', `Authorization: Digest username="admin", response="${SECRET}"\nnext`, 'next'],
    ['an address with an account', `rtsp://admin:${SECRET}@192.168.1.9/live`, '192.168.1.9/live'],
  ])('masks the secret in %s and leaves the rest', (_, text, harmlessPart) => {
    const masked = withoutSecrets(text);
    expect(decodeURIComponent(decodeURIComponent(masked))).not.toMatch(/Geheim|R2VoZWlt|73519240|\+\/==/);
    expect(masked).toContain(harmlessPart);
    expect(withoutSecrets(masked)).toBe(masked);
  });

  test('masks records at any depth and leaves the argument as it was', () => {
    const record = {
      networkName: 'Office',
      kestroUserToken: SECRET,
      deviceInfo: { kestroPsd: SECRET },
      ssidList: [{ ssidName: 'Guest', password: SECRET }],
      login: { userFlag: 'u1', key: SECRET },
      failure: Object.assign(new Error(`refused: sid=${SECRET}`), { config: { headers: { Authorization: SECRET } } }),
      headers: { 'set-cookie': [SECRET] },
      itself: null as unknown,
    };
    record.itself = record;
    const masked = withoutSecrets(record);
    expect(JSON.stringify(masked)).not.toContain(SECRET);
    expect(masked).toMatchObject({
      networkName: 'Office',
      ssidList: [{ ssidName: 'Guest' }],
      login: { userFlag: 'u1' },
    });
    expect(record.ssidList[0]?.password).toBe(SECRET);
  });

  test.each([
    [{ encryptionMode: 'open', password: '', isShowPassword: true, loopSwitch: 'on', passInputRate: 3 }],
    [{ ssid: 'Office', key: 'networkScene', value: 'hotel', maxPassIn: '12' }],
    ['loopSwitch=on&ssid=Office&httpsDomain=a.b'],
    ['{"isShowPassword":true,"password":null,"ssid":"Office"}'],
    ['{"key":"networkScene","value":"hotel"}'],
  ])('returns what holds no secret untouched: %j', (value) => {
    expect(withoutSecrets(value)).toBe(value);
  });

  test('stays fast on a large text', () => {
    const start = Date.now();
    withoutSecrets(`data:image/png;base64,${'aB3_'.repeat(500_000)}`);
    withoutSecrets(JSON.stringify(Array.from({ length: 20_000 }, (_, i) => ({ sn: `G${i}`, password: `p${i}` }))));
    expect(Date.now() - start).toBeLessThan(2000);
  });
});
