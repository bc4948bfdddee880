import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { WifiConflict } from '#/model/scene/config/meanwhile';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { allSceneConfig, defaultWireItem } from '#/model/scene/config/sceneDefaults';
import { withCurrentWifis } from './currentWifis';
import { mergeWifis } from './mergeWifis';
import type { SceneState } from './sceneState';

type Wifi = [wlanId: number, ssidName: string, password: string, vlan?: number];

const [, guestsOff] = allSceneConfig.defaultWireItems as [SceneBusinessItem, SceneBusinessItem];

/** `firstId`: the plan and the network number their items in ways of their own. */
const items = (wifis: Wifi[], firstId = 20): SceneBusinessItem[] =>
  wifis.map(([wlanId, ssidName, ssidPassword, vlan = 1]) => ({
    ...structuredClone(wlanId === 8 ? guestsOff : defaultWireItem),
    ...(wlanId !== 8 && { keyId: firstId + wlanId, key: `${firstId + wlanId}` }),
    isOpen: true,
    vlan: `${vlan}`,
    wireCfg: { wlanId, ssidName, ssidPassword },
  }));

const main: Wifi = [1, 'Main', 'Main-2026'];
const staff: Wifi = [3, 'Staff', 'Staff-2026', 20];
const guests: Wifi = [8, 'Guests', 'Theirs-2027', 30];
const seen = [main, staff];

test.each<[string, { before?: Wifi[]; plan: Wifi[]; now: Wifi[]; end: Wifi[] }]>([
  [
    'the user sees the password of another user, and keeps his other changes',
    {
      plan: [main, [3, 'Crew', 'Mine-2027', 20], [4, 'Terrace', 'Mine-2027']],
      now: [main, [3, 'Staff', 'Theirs-2027', 20]],
      end: [main, [3, 'Crew', 'Theirs-2027', 20], [4, 'Terrace', 'Mine-2027']],
    },
  ],
  [
    'the VLAN comes along, and an unchanged Wi-Fi is up to date, too',
    {
      plan: [
        [1, 'Main', 'Mine-2027'],
        [3, 'Staff', 'Staff-2026', 21],
      ],
      now: [
        [1, 'Office', 'Main-2026'],
        [3, 'Staff', 'Staff-2026', 22],
      ],
      end: [
        [1, 'Office', 'Mine-2027'],
        [3, 'Staff', 'Staff-2026', 22],
      ],
    },
  ],
  ['a deleted one goes', { plan: [main, [3, 'Staff', 'Mine-2027', 20]], now: [main], end: [main] }],
  ['one that the user has deleted stays deleted', { plan: [main], now: seen, end: [main] }],
  [
    'another one that has got its number is listed',
    { plan: [main], now: [main, [3, 'Bar', 'Bar-2027']], end: [main, [3, 'Bar', 'Bar-2027']] },
  ],
  [
    'new ones of both users get numbers of their own',
    {
      plan: [...seen, [4, 'Terrace', 'Mine-2027']],
      now: [...seen, [4, 'Bar', 'Theirs-2027']],
      end: [...seen, [2, 'Terrace', 'Mine-2027'], [4, 'Bar', 'Theirs-2027']],
    },
  ],
  [
    'two with the same name are both listed, so that the user can rename his',
    {
      plan: [...seen, [4, 'Bar', 'Mine-2027']],
      now: [...seen, [5, 'Bar', 'Theirs-2027']],
      end: [...seen, [4, 'Bar', 'Mine-2027'], [5, 'Bar', 'Theirs-2027']],
    },
  ],
  [
    'both have set up a Wi-Fi for guests',
    { plan: [...seen, [8, 'Visitors', 'Mine-2027', 80]], now: [...seen, guests], end: [...seen, guests] },
  ],
  [
    'a deleted Wi-Fi for guests is off',
    { before: [...seen, guests], plan: [...seen, [8, 'Guests', 'Mine-2027', 30]], now: seen, end: seen },
  ],
])('if another user has changed the same Wi-Fis: %s', (_, { before = seen, plan, now, end }) => {
  const withGuests = (wifis: SceneBusinessItem[]) =>
    wifis.some(({ key }) => key === guestsOff.key) ? wifis : [...wifis, guestsOff];
  const scene = {
    before: { wirelessList: withGuests(items(before)), lineNetList: [] },
    wirelessList: withGuests(items(plan)),
    lineNetList: [],
  };
  const next = withCurrentWifis(scene as unknown as SceneState, items(now, 2));
  const wifisIn = (list: SceneBusinessItem[]) =>
    list.filter(({ isOpen }) => isOpen).map(({ wireCfg, vlan }) => [...Object.values(wireCfg), Number(vlan)]);
  const expected = (wifis: Wifi[]) => wifis.map(([wlanId, name, password, vlan = 1]) => [wlanId, name, password, vlan]);
  expect(wifisIn(next.wirelessList)).toEqual(expected(end));
  // The next try compares with these.
  expect(wifisIn(next.before.wirelessList)).toEqual(expected(now));
  expect(new Set(next.wirelessList.map(({ keyId }) => keyId)).size).toBe(next.wirelessList.length);
});

test('the user reads of all Wi-Fis that another user has changed or added, too', () => {
  const currentWifis = items([
    [1, 'Main', 'Theirs-2027'],
    [3, 'Staff', 'Theirs-2027', 20],
    [5, 'Bar', 'Theirs-2027'],
  ]);
  const wirelessList = items([
    [1, 'Main', 'Mine-2027'],
    [3, 'Staff', 'Mine-2027', 20],
    [4, 'Bar', 'Mine-2027'],
  ]);
  const scene = { before: { wirelessList: items(seen), lineNetList: [] }, wirelessList, lineNetList: [] };
  const says = (key: string, name: string) => I18n.t(`NetSceneSmart.${key}`, { name });
  const text = sentences(
    says('changedMeanwhile', 'Main'),
    says('changedMeanwhile', 'Staff'),
    says('wifiAddedToo', 'Bar'),
  );
  expect(() => mergeWifis(currentWifis, scene as unknown as SceneState)).toThrow(new WifiConflict(text, currentWifis));
});
