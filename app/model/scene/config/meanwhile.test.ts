import { I18n } from '#/core/text/I18n';
import type { SceneView } from './buildScenePush';
import { demandApart, settleScene } from './meanwhile';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { allSceneConfig, defaultLineNetItem, defaultWireItem } from './sceneDefaults';
import { withoutTries } from './withoutTries';

type Wifi = [wlanId: number, ssidName: string, password?: string, vlan?: number];

const items = (wifis: Wifi[]): SceneBusinessItem[] =>
  wifis.map(([wlanId, ssidName, ssidPassword = '', vlan = 1]) => ({
    ...structuredClone(defaultWireItem),
    ...{ keyId: 20 + wlanId, isOpen: true, vlan: `${vlan}`, workName: ssidName },
    wireCfg: { wlanId, ssidName, ssidPassword },
  }));

const ssids = (wifis: Wifi[]): SceneSsidReq[] =>
  wifis.map(([wlanId, ssidName, password = '', vlanId = 1]) => ({ wlanId, ssidName, password, vlanId }));

const view = (wifis: Wifi[], lineNetList: SceneBusinessItem[] = []): SceneView => ({
  wirelessList: items(wifis),
  lineNetList,
  applicationList: structuredClone(allSceneConfig.defaultApplications),
  loqDevList: [],
  vuPortSelected: [],
});

const at = (wifis: Wifi[], vlans: SceneVlanDhcpConf[] = []) => ({
  gateway: { sn: 'GW', nimboApSsidReqs: ssids(wifis) },
  switches: [],
  vlans,
  ports: [],
});

const seen: Wifi[] = [
  [1, 'Main', 'Main-2026'],
  [3, 'Staff', 'Staff-2026', 20],
];
const [main] = seen as [Wifi];

/** What a change comes to while a colleague is there: the Wi-Fis with their numbers, or what the user reads. */
const settle = (wanted: Wifi[], present: Wifi[]) => {
  try {
    const { after } = settleScene({ before: view(seen), after: view(wanted), now: at(present) }, []);
    return after.wirelessList.map(({ wireCfg }) => `${wireCfg.wlanId} ${wireCfg.ssidName}`);
  } catch (error) {
    return (error as Error).message;
  }
};
const says = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

test.each<[string, Wifi[], Wifi[], string[] | string]>([
  [
    'new ones get numbers that nobody has by now',
    [...seen, [2, 'Terrace'], [4, 'Garden']],
    [...seen, [2, 'Bar'], [4, 'Pool']],
    ['1 Main', '3 Staff', '5 Terrace', '6 Garden'],
  ],
  [
    'one that an earlier try has made is the same',
    [...seen, [2, 'Terrace', 'Sun-2026']],
    [...seen, [2, 'Bar'], [5, 'Terrace', 'Sun-2026']],
    ['1 Main', '3 Staff', '5 Terrace'],
  ],
  [
    "a colleague's guests stay",
    [...seen, [8, 'Visitors']],
    [...seen, [8, 'Guests']],
    says('wifiTaken', { ssid: 'Guests' }),
  ],
  [
    "a colleague's guests of the same name stay",
    [...seen, [8, 'Guests', '', 30]],
    [...seen, [8, 'Guests', 'Hello-2026', 40]],
    says('wifiTaken', { ssid: 'Guests' }),
  ],
  [
    "a colleague's password stays",
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main, [3, 'Staff', 'Theirs-2026', 20]],
    says('changedMeanwhile', { name: 'Staff' }),
  ],
  [
    'both may change something else',
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main, [3, 'Staff', 'Staff-2026', 30]],
    ['1 Main', '3 Staff'],
  ],
  ['another one of its number is not deleted', [main], [main, [3, 'Bar']], says('changedMeanwhile', { name: 'Staff' })],
  [
    'one that is gone is not changed',
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main],
    says('wifiGone', { ssid: 'Staff' }),
  ],
  ['what nobody touched may be gone', seen, [main], ['1 Main', '3 Staff']],
])('Wi-Fis: %s', (_, wanted, present, end) => {
  expect(settle(wanted, present)).toEqual(end);
});

describe('what a page has sent without an answer counts as never sent', () => {
  type Devices = { ssids: Partial<SceneSsidReq>[]; vlans: Partial<SceneVlanDhcpConf>[]; closed: number[] };
  const [home, staff] = ssids(seen) as [SceneSsidReq, SceneSsidReq];
  const tills = { vlanId: 20, desc: 'Tills', gwSviIpAddr: '192.168.20.1', gwDhcpIpStart: '192.168.20.1' };
  const former: Devices = { ssids: [home, staff], vlans: [{ vlanId: 1 }, tills], closed: [20] };
  const moved = { ...tills, gwSviIpAddr: '10.0.0.1', gwDhcpIpStart: '10.0.0.1' };
  const bar = { ...home, wlanId: 2, ssidName: 'Bar' };
  const sent: Devices = { ssids: [home, bar], vlans: [moved, { vlanId: 30, desc: 'Bar' }], closed: [20, 30] };
  const arrived: Devices = { ...sent, vlans: [{ vlanId: 1 }, ...sent.vlans] };
  const theirs = { ...home, password: 'Theirs-2026' };

  test.each<[string, Devices, Devices]>([
    ['it has not arrived', former, former],
    ['it has', arrived, former],
    ['only a part of it has', { ...arrived, vlans: former.vlans }, former],
    [
      'the gateway has begun its addresses elsewhere',
      { ...arrived, vlans: [{ vlanId: 1 }, { ...moved, gwDhcpIpStart: '10.0.0.2' }] },
      former,
    ],
    [
      'a colleague has changed and added something since',
      { ssids: [theirs, bar], vlans: [...arrived.vlans, { vlanId: 40 }], closed: [20, 30, 40] },
      { ssids: [theirs, staff], vlans: [...former.vlans, { vlanId: 40 }], closed: [20, 40] },
    ],
    [
      'a colleague was quicker with another Wi-Fi of that number',
      { ...former, ssids: [home, staff, { ...bar, ssidName: 'Pool' }] },
      { ...former, ssids: [home, staff, { ...bar, ssidName: 'Pool' }] },
    ],
  ])('%s', (_, now, left) => {
    const tried = { ...view(seen), former, sent };
    expect(withoutTries(now, [tried])).toEqual(left);
    // The next one began with the same.
    expect(withoutTries(now, [tried, { ...tried, sent: { ...former, closed: [] } }])).toEqual(left);
  });
});

test('a VLAN that was free when the user chose it may be a colleague’s by now', () => {
  const bar: SceneVlanDhcpConf = { vlanId: 22, desc: 'Bar' };
  const taking =
    (names: string[], vlan: string, known: SceneVlanDhcpConf[] = []) =>
    () => {
      const added = names.map((workName, i) => ({
        ...defaultLineNetItem,
        keyId: 50 + i,
        isOpen: true,
        vlan,
        workName,
      }));
      settleScene({ before: view(seen), after: view(seen, added), now: at(seen, [bar]) }, known);
    };
  expect(taking(['Lounge'], '22')).toThrow(says('vlanTaken', { vlan: 22, name: 'Bar' }));
  // Of an earlier try, also with two in it; seen when the page opened; another one.
  for (const free of [
    taking(['Bar'], '22'),
    taking(['Lounge', 'Bar'], '22'),
    taking(['Lounge'], '22', [bar]),
    taking(['Lounge'], '23'),
  ]) {
    expect(free).not.toThrow();
  }
});

test('no two VLANs get the same addresses; those that have them already keep nobody from the rest', () => {
  const vlan = (vlanId: number, net: number) => ({ vlanId, gwDhcpIpStart: `192.168.${net}.10` }) as SceneVlanDhcpConf;
  expect(() => demandApart([vlan(20, 50)], [vlan(20, 50), vlan(50, 50)])).toThrow('VLAN 20');
  const present = [vlan(20, 50), vlan(50, 50)];
  expect(() => demandApart(present, [...present, vlan(60, 60)])).not.toThrow();
});
