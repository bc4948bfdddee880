/*
 * Runs the setup functions against a simulated pair of bridges, and compares what the bridge
 * holds, what was sent and what the records say. The faulty line sits between them: it notes
 * requests, and can refuse them or lose their answers. The tests for a new bridge share one world
 * and build on each other, so their order matters: the first pairing creates the record that later
 * tests change, and the last one deletes the group.
 */
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { nbDbAddBridgeProject, nbDbDeleteGroup, nbDbGetDevice, nbDbInsertDevice } from '../projects/nbDb';
import { atOlderBridge } from '../projects/olderBridge';
import { readSettings } from '../tools/readSettings';
import { applyChanges } from './applyChanges';
import { examine, isOddOne } from './findNext';
import { type Details, pairBridge, readDetails } from './pairBridge';
import { readLabel } from './readLabel';
import { readLinks } from './readLinks';
import { type BridgeAddress, checkNewPassword, isGoodAddress, isSameAddress, readAddress } from './settings';

// Stands in for the password dialog, so that a test can prove that the user wasn't asked.
jest.mock('#/model/onSite/askDevicePassword', () => ({ askDevicePassword: jest.fn() }));

const sim = useSimulator({ site: 'bridges', speed: 20 });
const line = useFaultyLine(sim, '/lan');
const [HEAD, FAR] = ['16:B9:60:00:3C:31', '16:B9:60:00:3C:32'] as const;
const device = (mac: string) => sim.world.devices.find((otherDevice) => otherDevice.mac === mac) as Device;
/**
 * Has the shape of RunAtBridge, so it serves both for direct readings and as the runner that
 * pairBridge and applyChanges get.
 */
const ask = <T>(work: (weburl: string, sid: string) => Promise<T>) => atOlderBridge({ mac: HEAD }, work);
const known = () => nbDbGetDevice('p', 'g', HEAD);
/**
 * Writes are the requests whose method ends in '.set'. Readings and logins don't count.
 */
const isWrite = ({ data }: { data: Record<string, unknown> }) => /\.set$/.test(`${data.method}`);
const written = () => line.requests.filter(isWrite).map(({ data }) => (data.params as { module: string }).module);

beforeAll(() => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  // The phone stays on one Wi-Fi. After a lost answer, writeOnSameWifi finds the same name as
  // before and goes on to ask the bridge.
  sim.world.newPhone.ssid = '@Tolvar-b3C31';
  nbDbAddBridgeProject('p', 'Yard', 'g', 'Gate');
});
beforeEach(() => line.mend());

const types = {
  PYK01: { deviceModel: 'PYK01', deviceClass: 'PYK' },
  KIV24: { deviceModel: 'KIV24', deviceClass: 'KIV' },
};
// A model that the cloud doesn't know, such as PYK09, still passes. The refused codes lack a MAC,
// have one with 7 digits instead of 12, name a model that is known as another kind of device, or
// hold no data.
test.each([
  ['https://x.example/b?s=QKPYK00001352&d=PYK01&m=16b960003c31', HEAD],
  ['PYK01;SN:QKPYK00001352;MAC:16B960003C31', HEAD],
  ['https://x.example/b?s=QKPYK00001352&d=PYK09&m=16b960003c31&gobackCallBack=x', HEAD],
  ['https://x.example/b?s=QKPYK00001352&d=PYK01', undefined],
  ['https://x.example/b?s=QKPYK00001352&d=PYK01&m=16b9600', undefined],
  ['https://x.example/b?s=QKPYK00001352&d=KIV24&m=16b960003c31', undefined],
  ['https://x.example', undefined],
])('the code %s', (code, mac) => {
  const label = readLabel(code, types);
  expect(label?.mac).toBe(mac);
  // The label becomes route parameters, so nothing else from the code may slip in.
  if (label) expect(Object.keys(label)).toEqual(['mac', 'sn', 'deviceType']);
});

test('valid addresses and passwords', () => {
  const good: BridgeAddress = { ipType: 'static', ip: '10.0.0.9', mask: '255.255.255.0', gateway: '10.0.0.1' };
  expect(isGoodAddress(good)).toBe(true);
  expect(isGoodAddress({ ...good, ipType: 'dynamic', ip: '' })).toBe(true);
  for (const wrong of [{ ip: '10.0.0.255' }, { mask: '' }, { gateway: '' }, { gateway: '10.0.1.1' }]) {
    expect(isGoodAddress({ ...good, ...wrong })).toBe(false);
  }
  expect(isSameAddress({ ...good, ipType: 'dynamic' }, { ...good, ipType: 'dynamic', ip: '' })).toBe(true);
  // 'abc12' is one character short of six; the next two contain a character that is neither a
  // letter nor a digit.
  expect(['abc12', 'abc-123', 'abc 123', 'abc123'].map((one) => !checkNewPassword(one))).toEqual([
    false,
    false,
    false,
    true,
  ]);
});

describe('a new bridge', () => {
  const bridge = { mac: HEAD, sn: 'SN', deviceType: 'PYK01' };
  const place = { projectId: 'p', groupId: 'g' };
  // Pairs with sensible entries, which `chosen` overrides. `opened` stands for details that were
  // read before an earlier attempt; without it they are read now. The noted requests are cleared
  // after the readings, so written() covers this attempt alone.
  const pair = async (chosen: object = {}, opened?: Details) => {
    const [before, current] = [opened ?? (await ask(readDetails)), await ask(readAddress)];
    line.requests = [];
    return pairBridge(ask, bridge, place, before, {
      ...{ address: current, validCameraIP: ['192.168.62.101'] },
      ...{ name: 'Tower', channel: before.radio?.channel, password: 'Yard2026', ...chosen },
    });
  };

  test('is in a link with others', async () => {
    expect(await ask(examine)).toEqual({ role: 'AP', hasFirmware: false });
    expect(await ask(readLinks)).toMatchObject({ role: 'AP', peers: [{ mac: FAR, role: 'CPE' }] });
  });

  test('belongs to the group only when it has taken everything', async () => {
    // Refuses the password, which is written last, so the name has already reached the bridge when
    // the attempt fails.
    line.fault = ({ data }) =>
      (data.params as { module?: string })?.module === 'kestro_password' ? { code: 3, error: 'busy' } : undefined;
    await expect(pair()).rejects.toThrow(/^The password could not be set\. ./);
    expect(known()).toBeNull();
    line.mend();
    // What the bridge has already isn't written again.
    await pair();
    // The name was taken the first time, and address and channel equal what the bridge has. That
    // leaves the password.
    expect(written()).toEqual(['kestro_password']);
    expect(known()).toMatchObject({
      ...{ sn: device(HEAD).serialNumber, role: 'AP', pswd: 'Yard2026', deviceAliasName: 'Tower', lock: 'Locked' },
      ...{ ip: device(HEAD).ip, channel: 'auto', band: '5G', validCameraIP: ['192.168.62.101'] },
    });
    // Its sessions have ended, but the user isn't asked for a password.
    await ask(readAddress);
    expect(askDevicePassword).not.toHaveBeenCalled();
    expect(known()?.pswd).toBe('Yard2026');
  });

  test('gets back what an earlier attempt has changed', async () => {
    const opened = await ask(readDetails);
    const current = await ask(readAddress);
    line.fault = ({ data }) =>
      JSON.stringify(data).includes('kestro_password') ? { code: 3, error: 'busy' } : undefined;
    await expect(
      pair({ name: 'Mast', channel: '149', address: { ...current, ip: '192.168.62.77' } }, opened),
    ).rejects.toThrow('busy');
    // The failed attempt has left its name at the bridge.
    expect(device(HEAD).hostName).toBe('Mast');
    line.mend();
    await pair({ address: current }, opened);
    // The entries equal the opened details, yet differ from what the bridge holds now: 'Mast'
    // against 'Tower', '149' against 'auto', and the other address. Compared with the opened
    // details, only the password would be sent, and the bridge would keep the abandoned values.
    expect(written()).toEqual(['hostName', 'network', 'radio', 'kestro_password']);
    expect(await ask(readDetails)).toEqual(opened);
    expect(await ask(readAddress)).toEqual(current);
  });

  test('a second recorder end is odd, and a camera end without one', () => {
    // The earlier pairing has put an AP into this group, so another AP is odd and a CPE fits.
    expect([isOddOne('p', 'g', 'AP'), isOddOne('p', 'g', 'CPE')]).toEqual([true, false]);
    nbDbAddBridgeProject('p2', 'Mill', 'g2', 'Gate');
    // In an empty group either end may come first. Once it holds only a CPE, a second CPE is odd
    // and an AP is what it needs.
    expect([isOddOne('p2', 'g2', 'AP'), isOddOne('p2', 'g2', 'CPE')]).toEqual([false, false]);
    nbDbInsertDevice('p2', 'g2', { sn: '', mac: FAR, role: 'CPE' });
    expect([isOddOne('p2', 'g2', 'AP'), isOddOne('p2', 'g2', 'CPE')]).toEqual([false, true]);
  });

  test('changes reach the record, also when the answers are lost', async () => {
    // The bridge carries out these writes though their answers are lost, so each one is confirmed
    // by reading back, or by a login for the password.
    line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
    const next = { ...(await ask(readAddress)), ip: '192.168.62.77' };
    await applyChanges(ask, HEAD, { address: next, channel: '157', password: 'Yard2027' });
    expect(device(HEAD)).toMatchObject({ ip: '192.168.62.77', password: 'Yard2027' });
    expect(known()).toMatchObject({ ip: '192.168.62.77', channel: '157', pswd: 'Yard2027' });
  });

  test('the next login shows whether an unanswered password was taken', async () => {
    await ask(readAddress);
    // The login that should confirm the password brings no session either, so the write can't be
    // confirmed and is reported as failed.
    line.fault = (request) => {
      if (isWrite(request)) return 'lost';
      return request.data.method === 'login' ? { code: 0 } : undefined;
    };
    await expect(applyChanges(ask, HEAD, { password: 'Yard2028' })).rejects.toThrow(/^The password could not be set\./);
    // Both are stored.
    expect(known()).toMatchObject({ pswd: 'Yard2027', sentPswd: 'Yard2028' });
    // The bridge did take the password. The next session gets in without asking the user, and the
    // record then holds the new one as its password.
    line.mend();
    await ask(readAddress);
    expect(askDevicePassword).not.toHaveBeenCalled();
    expect(known()?.pswd).toBe('Yard2028');
  });

  test('can be set up and changed even if it does not tell its name or pairing code', async () => {
    // The bridge answers with an error here, which ifTold turns into undefined. A lost answer
    // would still make the reading fail.
    line.fault = ({ data }) =>
      /hostName|pyk_wireless/.test(JSON.stringify(data)) ? { code: 3, error: 'unknown module' } : undefined;
    expect(await ask(readDetails)).toMatchObject({ role: 'AP', name: '' });
    const { role, pairCode, rootSsid } = await ask(readSettings);
    expect([role, pairCode, rootSsid]).toEqual(['AP', undefined, undefined]);
  });

  test('is not changed if its group has been deleted', async () => {
    // Must stay last, since the other tests need this group. The refusal comes before any write,
    // so the bridge keeps the name 'Tower'.
    nbDbDeleteGroup('p', { groupId: 'g' });
    await expect(pair({ name: 'Mast' })).rejects.toThrow('deleted');
    expect(device(HEAD).hostName).toBe('Tower');
  });
});
