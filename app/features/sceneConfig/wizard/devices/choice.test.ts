import { type Choice, choiceOnMap, correctChoice, isSupported, keepOffline, type UnmanagedSwitch } from './choice';

const node = (nodeSn: string, parentSn: string) => ({ nodeSn, parentSn, parentPort: 'Gi4' }) as UnmanagedSwitch;
const nodes = [node('below A', 'A'), node('below B', 'B')];
const before: Choice = { devices: ['A', 'B'], unmanagedSwitches: ['below A', 'below B'] };

test.each<[string, Choice, Choice, string | undefined]>([
  [
    'a device leaves with the switch behind it',
    { ...before, devices: ['B'] },
    { devices: ['B'], unmanagedSwitches: ['below B'] },
    'withDevice',
  ],
  [
    'a switch leaves, and its port stays',
    { ...before, unmanagedSwitches: ['below A'] },
    { ...before, unmanagedSwitches: ['below A'] },
    'underDevice',
  ],
  [
    'both leave at once',
    { devices: ['B'], unmanagedSwitches: ['below B'] },
    { devices: ['B'], unmanagedSwitches: ['below B'] },
    undefined,
  ],
  ['one more', { ...before, devices: ['A', 'B', 'C'] }, { ...before, devices: ['A', 'B', 'C'] }, undefined],
])('%s', (_, next, choice, loss) => {
  const result = correctChoice(before, next, nodes);
  expect(result.choice).toEqual(choice);
  expect(result.loss?.kind).toBe(loss);
});

test('what is connected to a switch that is offline stays as it was', () => {
  const atSwitches = nodes.map((item) => ({ ...item, parentProductType: 'LOQ' }));
  const keep = (oldChoice: Choice, newChoice: Choice) =>
    keepOffline(oldChoice, newChoice, [{ serialNumber: 'A' }], atSwitches);
  const none = { devices: [], unmanagedSwitches: [] };
  const withA = { devices: ['A'], unmanagedSwitches: ['below A'] };
  const withB = { devices: ['B'], unmanagedSwitches: ['below B'] };
  expect(keep(withB, withA)).toEqual(before);
  expect(keep(none, before)).toEqual(withA);
});

test('on the map, only online devices of the right kind can be added', () => {
  const device = { deviceType: 'LOQ', onlineStatus: 'ON', isVirtualDev: false };
  const ticked = [
    { ...device, deviceSn: 'A' },
    { ...device, deviceSn: 'off', onlineStatus: 'OFF' },
    { ...device, deviceSn: 'B', onlineStatus: 'OFF' },
    { ...device, deviceSn: 'gateway', deviceType: 'VUX' },
    { deviceSn: 'below A', swType: 'FOOL', isVirtualDev: true },
    { ...device, deviceSn: 7 },
    null,
  ];
  // B was chosen before it went offline.
  expect(choiceOnMap(ticked, ['LOQ', 'FOOL'], before)).toEqual({ devices: ['A', 'B'], unmanagedSwitches: ['below A'] });
  expect(choiceOnMap(ticked, ['LOQ'], before).unmanagedSwitches).toEqual([]);
  expect(choiceOnMap('?', ['LOQ'], before)).toEqual({ devices: [], unmanagedSwitches: [] });
});

test.each([
  [{ productType: 'VUX', softwareVersion: 'VU_3.0(1)B19P2, Release(06186202)' }, false],
  [{ productType: 'VUX', softwareVersion: 'VU_3.0(1)B20P2, Release(06186202)' }, true],
  [{ productType: 'LOQ', softwareVersion: 'LQ_3.0(1)B3P2' }, true],
  [{ productType: 'SWITCH', productClass: 'TAZ208' }, true],
  [{ productType: 'FEP', productClass: 'FEP224' }, false],
])('%j can be chosen: %s', (device, expected) => {
  expect(isSupported({ serialNumber: 'A', ...device })).toBe(expected);
});
