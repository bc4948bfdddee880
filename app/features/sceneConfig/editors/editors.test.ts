/*
 * Checks the rules behind the scene editors: address ranges, questions about VLANs, free places
 * for proposed networks, television ports and speed policies. Most tests call plain functions with
 * small records. Those of `useVlanOffer` run the hook without an editor and read the shared list
 * of overlays to see whether the user was asked. Such a test has to close its dialogs, or the next
 * one would count them.
 */
import { act, renderHook } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { withMask } from '#/model/scene/config/maskChoice';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { FlowItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { allSceneConfig, defaultLineNetItem, defaultWireItem } from '#/model/scene/config/sceneDefaults';
import { addressQuestionFor } from './address/addressQuestions';
import { withFreeAddresses } from './address/freeAddresses';
import { useVlanOffer } from './address/useVlanOffer';
import { removePolicy, setLineSpeeds, setPolicy } from './applications/flowPolicies';
import { toggleTvPort } from './applications/iptvPorts';

// A mask of 24 bits has room for 254 addresses, so 250 leaves out 4. With 23 bits there is room
// for 510, which gives 506. From 100, 154 are left out, more than the 2 that 30 bits allow, so the
// result stops at 1. An empty number stays empty.
test.each([
  ['250', 23, '506'],
  ['100', 30, '1'],
  ['', 23, ''],
])('of %s addresses, a mask of %i bits leaves out as many as before', (ipNum, length, expected) => {
  const range = { ipaddr: '192.168.60.1', ipNum, netMask: '255.255.255.0', vuMac: '' };
  expect(withMask(range, length).ipNum).toBe(expected);
});

// The columns after the name are the changes to the item, its state before, and whether the user
// is asked. `undefined` as the state before means a new item, while `{}` means that it had no
// addresses then either.
test.each<[string, Partial<SceneBusinessItem>, Partial<SceneBusinessItem> | undefined, boolean]>([
  ['loses its addresses', {}, { ipRange: defaultWireItem.ipRange }, true],
  ['is new', {}, undefined, true],
  ['had none before', {}, {}, false],
  ['comes to the default VLAN', { vlan: '1' }, undefined, false],
  ['is switched off', { isOpen: false }, undefined, false],
])('the user is asked about a VLAN without addresses if it %s', (_, change, before, isAsked) => {
  const ipRange = { ...defaultWireItem.ipRange, ipaddr: '' };
  const item = { ...defaultWireItem, isOpen: true, vlan: '30', ipRange };
  expect(!!addressQuestionFor({ ...item, ...change }, before && { ...item, ...before })).toBe(isAsked);
});

test.each([
  ['a free VLAN', '45', [3], '30', true],
  ['a VLAN that has addresses, though the user keeps his own', '50', [3], '30', true],
  ['a free VLAN, without cables', '45', [], '30', false],
  ['a free VLAN, and has addresses of its own already', '45', [3], '31', false],
])('a Wi-Fi that moves to %s leaves the cables in its VLAN their addresses', (_, vlan, list, net, isNew) => {
  const rangeIn = (net: string) => ({ ...defaultWireItem.ipRange, ipaddr: `192.168.${net}.1` });
  const rowOf = (vlanId: number, ports: number[]): SceneVlanDhcpConf => ({
    ...{ vlanId, desc: '', gwSviIpAddr: `192.168.${vlanId}.1`, gwSviMask: '255.255.255.0' },
    swPortList: [{ sn: 'SW', list: ports }],
  });
  const initState = { ...structuredClone(defaultWireItem), isOpen: true, vlan: '30', ipRange: rangeIn(net) };
  // The user has chosen a larger network, and keeps it.
  const netMask = '255.255.252.0';
  let item: SceneBusinessItem = { ...initState, vlan, ipRange: { ...initState.ipRange, netMask } };
  // Takes the place of the editor's state, so that each save sees what the one before has changed.
  const change = (fields: Partial<SceneBusinessItem>) => (item = { ...item, ...fields });
  const networkVlanDhcpList = [rowOf(30, list), rowOf(50, [])];
  const { result } = renderHook(() => useVlanOffer({ initState, networkVlanDhcpList }, change));
  const save = () => act(() => void result.current(item));
  // A save may ask or change something first. After three presses this must have settled, so the
  // last check expects `false`.
  for (const _press of [1, 2, 3]) save();
  for (const { id } of overlays.list()) overlays.close(id);
  expect(item.ipRange.ipaddr !== initState.ipRange.ipaddr).toBe(isNew);
  // New addresses must not bring back the default mask.
  expect(item.ipRange.netMask).toBe(netMask);
  expect(result.current(item)).toBe(false);
});

test('the user is asked again about a VLAN to which he comes back', () => {
  const rangeIn = (net: string) => ({ ...defaultWireItem.ipRange, ipaddr: `192.168.${net}.1` });
  const initState = { ...structuredClone(defaultWireItem), isOpen: true, vlan: '30', ipRange: rangeIn('30') };
  const networkVlanDhcpList = [{ vlanId: 50, desc: '', gwSviIpAddr: '192.168.50.1', gwSviMask: '255.255.255.0' }];
  const { result } = renderHook(() => useVlanOffer({ initState, networkVlanDhcpList }, jest.fn()));
  // Tells whether saving with this VLAN opens a dialog, and closes it again before the next call.
  const asks = (vlan: string) => {
    act(() => void result.current({ ...initState, vlan }));
    const dialogs = overlays.list();
    for (const { id } of dialogs) overlays.close(id);
    return dialogs.length > 0;
  };
  // The order counts, because the same hook remembers earlier answers. VLAN 50 has addresses, so
  // it asks once and not again. VLAN 77 has none on record and doesn't ask, but moving there makes
  // 50 a new question.
  expect(['50', '50', '77', '50'].map(asks)).toEqual([true, false, false, true]);
});

// Either clash is enough: in the first case only VLAN 60 is taken, in the second only
// 192.168.60.1. Both times VLAN and addresses move to 21 together.
test.each([
  ['VLAN', '60', '192.168.9.1'],
  ['addresses', '9', '192.168.60.1'],
])('a proposed network gets a free place if a Wi-Fi has taken its %s', (_, vlan, ipaddr) => {
  const ipRange = { ...defaultWireItem.ipRange, ipaddr: '192.168.60.1' };
  const initState: SceneBusinessItem = { ...defaultLineNetItem, key: 'office', vlan: '60', ipRange };
  const wifi = { ...defaultWireItem, isOpen: true, vlan, ipRange: { ...ipRange, ipaddr } };
  // Without a clash the very same object comes back, not a copy.
  expect(withFreeAddresses({ initState, allItemList: [] }).initState).toBe(initState);
  const place = withFreeAddresses({ initState, allItemList: [wifi] });
  expect(place.initState).toMatchObject({ vlan: '21', ipRange: { ipaddr: '192.168.21.1' } });
  // Another VLAN doesn't change these addresses.
  const { result } = renderHook(() => useVlanOffer(place, jest.fn()));
  expect(result.current({ ...place.initState, isOpen: true, vlan: '61' })).toBe(false);
});

// The second argument is a position counted from 0, and -1 marks a free port. Choosing position 2
// frees position 1, and pressing a chosen port frees it. The last call would use up the only free
// port, so it returns `undefined`. The entries 25 and 26 stay untouched.
test('television has one LAN port, and leaves one free', () => {
  expect(toggleTvPort([-1, 2, -1, 25], 2)).toEqual([-1, -1, 2, 25]);
  expect(toggleTvPort([-1, 2, -1, 25], 1)).toEqual([-1, -1, -1, 25]);
  expect(toggleTvPort([25, 2, 26], 1)).toEqual([25, -1, 26]);
  expect(toggleTvPort([25, -1, 26], 1)).toBeUndefined();
});

test('a business is limited or has its guarantee, never both', () => {
  const row = allSceneConfig.defaultApplications.find((item): item is FlowItem => item.key === 'flowCtrl');
  const { flowCfg } = structuredClone(row) as FlowItem;
  const guaranteed = { ...defaultWireItem.flowCfg, isLimit: true, mode: 'per_ip', downRate: '', upRate: '' };
  const wifi = { ...structuredClone(defaultWireItem), key: 'a' };
  const cables = { ...wifi, key: 'b', flowCfg: { ...guaranteed, downRateG: '2', upRateG: '1' } };
  let flow: FlowItem['flowCfg'] = { ...flowCfg, flowUdp: { enable: true, list: [wifi, cables] } };
  // Carries the flow from one step to the next, and makes the test fail at once if a step is
  // refused.
  const apply = (changed: ReturnType<typeof setLineSpeeds>) => {
    if (changed.fault !== undefined) throw new Error(changed.fault);
    flow = changed.flow;
  };
  apply(setPolicy(flow, wifi, { downSpeed: '20', upSpeed: '5' }));
  apply(setPolicy(flow, cables, { downSpeed: '4', upSpeed: '2' }));
  // Removing the policy of `b` turns `isLimit` off but leaves the guarantee of 4 and 2, as the
  // expected list shows.
  apply(setLineSpeeds(removePolicy(flow, 'b'), { downSpeed: '500', upSpeed: '50' }));
  expect(flow).toMatchObject({
    totalDown: '500',
    flowUdp: {
      list: [
        { flowCfg: { isLimit: true, mode: 'share', downRate: '20', upRate: '5', downRateG: '', upRateG: '' } },
        { flowCfg: { isLimit: false, mode: 'per_ip', downRate: '', downRateG: '4', upRateG: '2' } },
      ],
    },
  });
  // An empty speed and one that isn't a number are both refused with a fault.
  expect(setPolicy(flow, wifi, { downSpeed: '', upSpeed: '5' }).fault).toBeTruthy();
  expect(setLineSpeeds(flow, { downSpeed: '1000', upSpeed: 'x' }).fault).toBeTruthy();
});
