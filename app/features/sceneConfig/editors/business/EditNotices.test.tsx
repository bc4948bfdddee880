import { render } from '@testing-library/react-native';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from '#/model/scene/config/sceneDefaults';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { EditNotices } from './EditNotices';

const network = { lnid: 'office' } as NetworkRecord;
const ipRange = { ...defaultWireItem.ipRange, ipaddr: '192.168.44.1' };
const guests = {
  ...defaultWireItem,
  key: 'guests',
  vlan: '30',
  wireCfg: { wlanId: 8, ssidName: '', ssidPassword: '' },
};
const terrace = { ...guests, key: 'terrace', wireCfg: { ...guests.wireCfg, wlanId: 3, ssidName: 'Terrace' } };

test.each<[string, SceneBusinessItem, Partial<SceneBusinessItem>, RegExp | undefined]>([
  ['nothing', defaultWireItem, {}, undefined],
  ['a Wi-Fi goes', defaultWireItem, { isOpen: false }, /name and password are deleted/],
  ['cables go', defaultLineNetItem, { isOpen: false }, /moves to the default network/],
  ['other addresses', defaultLineNetItem, { ipRange }, /get new addresses/],
  ['another VLAN with the same ones', defaultLineNetItem, { vlan: '44' }, undefined],
  ['the addresses of the default VLAN', defaultWireItem, { vlan: '1' }, /get new addresses/],
  ['guests leave their VLAN to others', guests, { isOpen: false }, /Terrace can reach your other networks/],
])('a change of an existing network shows its consequences: %s', (_, kind, change, words) => {
  const initState = { ...kind, isOpen: true };
  const show = (isThere: boolean) => {
    const before = isThere ? initState : undefined;
    const params = { network, fromNimbo: true, isEdit: true, initState, before, allItemList: [terrace] };
    return JSON.stringify(render(<EditNotices params={params} item={{ ...initState, ...change }} />).toJSON());
  };
  if (words) expect(show(true)).toMatch(words);
  else expect(show(true)).toBe('null');
  expect(show(false)).toBe('null');
});
