import { changedSettings, isContested, isReplaced, mergeBusiness, mergeValue } from './mergeBusiness';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from './sceneDefaults';

const range = (third: number) => ({ ipaddr: `192.168.${third}.1`, ipNum: '100', netMask: '255.255.255.0', vuMac: '' });
const named = (ssidName: string, ssidPassword = 'Read-2026') => ({ wireCfg: { wlanId: 3, ssidName, ssidPassword } });
const limit = (downRate: string) => ({
  flowCfg: { ...defaultWireItem.flowCfg, enable: true, isLimit: true, downRate },
});
const hours = (from: string) => ({ tmngt: { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: { from } } });

type Change = Partial<SceneBusinessItem>;
const wifi: SceneBusinessItem = { ...defaultWireItem, isOpen: true, vlan: '30', ipRange: range(30), ...named('Bar') };
const tills: SceneBusinessItem = {
  ...{ ...defaultLineNetItem, isOpen: true, vlan: '50', ipRange: range(50), workName: 'Tills' },
};

test.each<[string, SceneBusinessItem, Change, Change, Change, isTold: boolean]>([
  ['only the user has changed it', wifi, named('Pub'), {}, named('Pub'), false],
  ['only his colleague has', wifi, {}, named('Bar', 'Theirs-27'), named('Bar', 'Theirs-27'), false],
  ['different settings', wifi, named('Pub'), named('Bar', 'Theirs-27'), named('Pub', 'Theirs-27'), false],
  ['both to the same value', wifi, named('Pub'), named('Pub'), named('Pub'), false],
  ['the password', wifi, named('Pub', 'Mine-2027'), named('Bar', 'Theirs-27'), named('Pub', 'Theirs-27'), true],
  ['the addresses', tills, { ipRange: range(51) }, { ipRange: range(52) }, { ipRange: range(52) }, true],
  ['the limit', wifi, limit('10'), limit('20'), limit('20'), true],
  ['the hours', wifi, hours('08:00'), hours('09:00'), hours('09:00'), true],
  [
    'a name and addresses',
    tills,
    { ipRange: range(51) },
    { workName: 'Desks' },
    { ipRange: range(51), workName: 'Desks' },
    false,
  ],
  [
    'a VLAN takes its addresses along',
    wifi,
    { vlan: '31', ipRange: range(31) },
    { vlan: '32', ipRange: range(32) },
    { vlan: '32', ipRange: range(32) },
    true,
  ],
])('two users change a network: %s', (_, before, own, theirs, end, isTold) => {
  const [after, current] = [own, theirs].map((change) => ({ ...before, ...change })) as [typeof before, typeof before];
  expect(mergeBusiness(before, after, current)).toEqual({ ...before, ...end });
  expect(isContested(before, after, current)).toBe(isTold);
});

test('a renamed network is the same, another one in its place isn’t', () => {
  const renamed = { ...tills, workName: 'Desks' };
  expect(isReplaced(tills, tills, renamed)).toBe(false);
  expect(isReplaced(tills, tills, { ...renamed, ipRange: range(51) })).toBe(true);
});

test('in the default VLAN, the addresses of a form don’t count; a port taken by both stays with the colleague', () => {
  const main = { ...wifi, vlan: '1' };
  expect(changedSettings({ ...main, ipRange: range(99) }, main)).toEqual({});
  expect([mergeValue(1, 2, 1), mergeValue(1, 1, 3), mergeValue(1, 2, 3)]).toEqual([2, 3, 3]);
});
