import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { changedLanPortsOf } from './changedPorts';
import { cableConflictsOf, demandApart, settleScene } from './meanwhile';
import type { SceneView } from './SceneChange';
import type { SceneFlowPolicy, ScenePortConfReq, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, portMarkOf } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { allSceneConfig, alwaysOn, defaultLineNetItem, defaultWireItem } from './sceneDefaults';
import { findFreePlaces } from './takenPlaces';
import { type SceneAttempt, sendAttempt, withoutAttempts } from './withoutAttempts';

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

const seenWifis: Wifi[] = [
  [1, 'Main', 'Main-2026'],
  [3, 'Staff', 'Staff-2026', 20],
];
const [main] = seenWifis as [Wifi];

/**
 * Returns the Wi-Fis that are sent, with their numbers, or the message that the user reads. `currentWifis`: what the
 * network has by now.
 */
const settle = (wantedWifis: Wifi[], currentWifis: Wifi[]) => {
  try {
    const { after } = settleScene({ before: view(seenWifis), after: view(wantedWifis), current: at(currentWifis) }, []);
    return after.wirelessList.map(({ wireCfg }) => `${wireCfg.wlanId} ${wireCfg.ssidName}`);
  } catch (error) {
    return (error as Error).message;
  }
};
const says = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

test.each<[string, Wifi[], Wifi[], string[] | string]>([
  [
    'new ones get unused numbers',
    [...seenWifis, [2, 'Terrace'], [4, 'Garden']],
    [...seenWifis, [2, 'Bar'], [4, 'Pool']],
    ['1 Main', '3 Staff', '5 Terrace', '6 Garden'],
  ],
  [
    'two users together add too many',
    [...seenWifis, [2, 'Terrace'], [4, 'Garden'], [5, 'Hall']],
    [...seenWifis, [2, 'Bar'], [4, 'Pool'], [5, 'Spa'], [6, 'Gym']],
    I18n.t('wifi.maxNumber', { number: 8 }),
  ],
  [
    'one that another user has deleted makes room',
    [...seenWifis, [2, 'Terrace']],
    [main, [2, 'Bar'], [4, 'Pool'], [5, 'Spa'], [6, 'Gym'], [7, 'Kitchen'], [8, 'Guests']],
    ['1 Main', '3 Staff', '3 Terrace'],
  ],
  [
    'the last number is for guests',
    [...seenWifis, [2, 'Terrace']],
    [...seenWifis, [2, 'Bar'], [4, 'Pool'], [5, 'Spa'], [6, 'Gym'], [7, 'Kitchen']],
    I18n.t('wifi.onlyGuestsLeft'),
  ],
  [
    "another user's guest Wi-Fi stays",
    [...seenWifis, [8, 'Visitors']],
    [...seenWifis, [8, 'Guests']],
    says('wifiAdded', { name: 'Guests' }),
  ],
  [
    "another user's guest Wi-Fi with the same name stays",
    [...seenWifis, [8, 'Guests', '', 30]],
    [...seenWifis, [8, 'Guests', 'Hello-2026', 40]],
    says('wifiAdded', { name: 'Guests' }),
  ],
  [
    "another user's password stays",
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main, [3, 'Staff', 'Theirs-2026', 20]],
    says('changedMeanwhile', { name: 'Staff' }),
  ],
  [
    'two users may change different settings',
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main, [3, 'Staff', 'Staff-2026', 30]],
    ['1 Main', '3 Staff'],
  ],
  [
    'another Wi-Fi with the same number is not deleted',
    [main],
    [main, [3, 'Bar']],
    says('notDeleted', { name: 'Bar' }),
  ],
  [
    'two new ones with the same name',
    [...seenWifis, [2, 'Terrace']],
    [...seenWifis, [4, 'Terrace']],
    says('wifiAddedToo', { name: 'Terrace' }),
  ],
  [
    'another user has given an old one the name of a new one',
    [...seenWifis, [2, 'Terrace']],
    [main, [3, 'Terrace', 'Staff-2026', 20]],
    says('wifiRenamedToo', { name: 'Terrace', oldName: 'Staff' }),
  ],
  [
    'one that another user has only renamed can be changed',
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main, [3, 'Team', 'Staff-2026', 20]],
    ['1 Main', '3 Staff'],
  ],
  [
    'a deleted one can not be changed',
    [main, [3, 'Staff', 'Mine-2026', 20]],
    [main],
    says('wifiGone', { ssid: 'Staff' }),
  ],
  ['one that the user has not changed may be deleted', seenWifis, [main], ['1 Main', '3 Staff']],
])('Wi-Fis: %s', (_, wantedWifis, currentWifis, end) => {
  expect(settle(wantedWifis, currentWifis)).toEqual(end);
});

describe('an attempt without an answer counts as never sent', () => {
  const hours = { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: { day1: [] } };
  const limit = (mode: string, net: number) =>
    ({ isEnable: true, mode, ipStart: `192.168.${net}.2`, ipEnd: `192.168.${net}.254` }) as SceneFlowPolicy;
  const vlan = (vlanId: number, desc: string, net: number, port?: number): SceneVlanDhcpConf => ({
    ...{ vlanId, desc, gwSviIpAddr: `192.168.${net}.1`, gwDhcpIpStart: `192.168.${net}.1` },
    ...{ swPortList: port ? [{ sn: 'SW', list: [port] }] : [], vuVlanPortList: [] },
  });
  type Devices = { wifis: SceneSsidReq[]; vlans: SceneVlanDhcpConf[]; limits: SceneFlowPolicy[] };
  const told = ({ wifis, vlans, limits }: Devices, runs: number) => ({
    ...{ switches: [], vlans, ports: [], runs },
    gateway: { sn: 'GW', nimboApSsidReqs: wifis, gwFlowIpPolicyReq: limits },
  });

  const [main, staff] = ssids(seenWifis) as [SceneSsidReq, SceneSsidReq];
  const bar: SceneSsidReq = { wlanId: 2, ssidName: 'Bar', vlanId: 30 };
  const both = [limit('share', 20), limit('per_ip', 20)];
  const former: Devices = { wifis: [main, staff], vlans: [vlan(20, 'Tills', 20)], limits: both };
  // The attempt gives a Wi-Fi hours, replaces "Staff" by "Bar", and gives the tills other addresses and a port.
  const moved = [limit('share', 77), limit('per_ip', 77)];
  const wifis = [{ ...main, tmngt: hours }, bar];
  const arrived: Devices = { wifis, vlans: [vlan(20, 'Tills', 77, 5), vlan(30, 'Bar', 30)], limits: moved };
  const row = { sn: 'GW', ssidReqs: wifis, vlanDhcpConfReqs: arrived.vlans, gwFlowIpPolicyReq: moved };
  const sent = [row, { sn: 'SW', swPortConfReqs: [{ port: 5, vlan: 20 } as ScenePortConfReq] }];
  const always = { ...main, tmngt: alwaysOn() };
  const theirs: SceneSsidReq = { wlanId: 4, ssidName: 'Pool', vlanId: 40 };
  const withPool = ({ wifis, vlans, limits }: Devices): Devices => ({
    ...{
      wifis: [...wifis, theirs],
      vlans: [...vlans, vlan(40, 'Pool', 40, 6)],
      limits: [...limits, limit('share', 40)],
    },
  });
  const begun = vlan(20, 'Tills', 77, 5);
  const pub = { ...bar, ssidName: 'Pub' };

  test.each<[string, Devices, Devices | 'no']>([
    ['it has arrived', arrived, { ...former, wifis: [always, staff] }],
    ['another user has added something since', withPool(arrived), withPool({ ...former, wifis: [always, staff] })],
    [
      'the gateway keeps its own address',
      { ...arrived, vlans: [{ ...begun, gwDhcpIpStart: '192.168.77.2' }, vlan(30, 'Bar', 30)] },
      { ...former, wifis: [always, staff] },
    ],
    [
      'another user has changed the password since',
      { ...arrived, wifis: [{ ...main, tmngt: hours, password: 'Theirs' }, bar] },
      { ...former, wifis: [{ ...always, password: 'Theirs' }, staff] },
    ],
    [
      'the cloud tells VLANs as text',
      {
        ...arrived,
        wifis: wifis.map((ssid) => ({ ...ssid, vlanId: `${ssid.vlanId}` as unknown as number })),
        vlans: arrived.vlans.map((row) => ({ ...row, vlanId: `${row.vlanId}` as unknown as number })),
      },
      { ...former, wifis: [always, staff] },
    ],
    ['another user has changed a limit since', { ...arrived, limits: [limit('share', 77)] }, 'no'],
    [
      'another user has given the number of the deleted Wi-Fi to a new one',
      { ...arrived, wifis: [...wifis, { ...theirs, wlanId: 3 }] },
      { ...former, wifis: [always, { ...theirs, wlanId: 3 }] },
    ],
    [
      'another user has renamed its new Wi-Fi, and the VLAN with it',
      { ...arrived, wifis: [{ ...main, tmngt: hours }, pub], vlans: [begun, vlan(30, 'Pub', 30)] },
      { ...former, wifis: [always, staff, pub], vlans: [...former.vlans, vlan(30, 'Pub', 30)] },
    ],
    ['another user has taken its port', { ...arrived, vlans: [vlan(20, 'Tills', 77), vlan(30, 'Bar', 30, 5)] }, 'no'],
  ])('%s', (_, current, left) => {
    const tried = [{ ...view(seenWifis), oldConfiguration: told(former, 1), sentConfigs: sent }];
    const take = () => withoutAttempts(told(current, 2), tried);
    if (left === 'no') expect(take).toThrow(says('networkChanged', {}));
    else expect(take()).toMatchObject(told(left, 2));
    // It has not arrived.
    expect(withoutAttempts(told(current, 1), tried)).toEqual(told(current, 1));
    expect(tried).toEqual([]);
  });

  test.each<[string, Partial<SceneAttempt>, string | undefined, boolean]>([
    ['it has come late', { isMissing: true }, 'AA', true],
    ['another user has a VLAN with this number', {}, 'BB', false],
    ['another user has sent a plan, and the devices tell no MAC', { isMissing: true }, undefined, false],
    ['only a plan has come, and the devices tell no MAC', {}, undefined, true],
  ])('a new VLAN tells by its MAC whether the attempt has arrived: %s', (_, attempt, vuxLanMac, hasArrived) => {
    const hall = { ...vlan(30, 'Hall', 30), vuxLanMac: 'AA' };
    const oldConfiguration = told(former, 1);
    const sentConfigs = [{ sn: 'GW', vlanDhcpConfReqs: [...former.vlans, hall] }];
    const tried = [{ ...view(seenWifis), oldConfiguration, sentConfigs, ...attempt }];
    const { vlans } = withoutAttempts(told({ ...former, vlans: [...former.vlans, { ...hall, vuxLanMac }] }, 2), tried);
    expect(vlans.some(({ vlanId }) => vlanId === 30)).toBe(!hasArrived);
  });

  test('a refused attempt is forgotten', async () => {
    const tried: SceneAttempt[] = [];
    const ending = (error: Error) =>
      sendAttempt(tried, view(seenWifis), () => Promise.reject(error)).catch(() => tried.length);
    expect([await ending(new Refused('busy')), await ending(new Unanswered())]).toEqual([0, 1]);
  });
});

test('a LAN port of the gateway that another user has taken meanwhile is refused', () => {
  const tills = { ...defaultLineNetItem, keyId: 50, isOpen: true, vlan: '50', workName: 'Tills' };
  const after = { ...view(seenWifis, [tills]), vuPortSelected: [FREE_PORT, portMarkOf(tills)] };
  const bar: SceneVlanDhcpConf = { vlanId: 22, desc: 'Bar', vuVlanPortList: [{ port: ['1', '-1'] }] };
  const change = {
    before: { ...view(seenWifis), vuPortSelected: [FREE_PORT, FREE_PORT] },
    after,
    current: at(seenWifis, [bar]),
  };
  expect(cableConflictsOf(change, [])).toEqual([says('portTaken', { port: 'LAN1', vlan: 22 })]);
  expect(cableConflictsOf(change, [bar])).toEqual([]);
  // Both have chosen the same number for their new networks.
  const sameVlan = { ...change, current: at(seenWifis, [{ ...bar, vlanId: 50 }]) };
  expect(cableConflictsOf(sameVlan, [])).toEqual([says('portTaken', { port: 'LAN1', vlan: 50 })]);
  // A port that the user only frees stays where it is now.
  const freeing = { ...change, before: after, after: change.before };
  expect(cableConflictsOf(freeing, [])).toEqual([]);
  expect(changedLanPortsOf(freeing)).toEqual([]);
});

test('the user is told of a VLAN that another user has taken since he chose it', () => {
  const bar: SceneVlanDhcpConf = { vlanId: 22, desc: 'Bar' };
  const taking = (vlan: string, shownVlans: SceneVlanDhcpConf[] = []) => {
    const lounge = { ...defaultLineNetItem, keyId: 50, isOpen: true, vlan, workName: 'Lounge' };
    const change = { before: view(seenWifis), after: view(seenWifis, [lounge]), current: at(seenWifis, [bar]) };
    return findFreePlaces(change, { shownVlans }).texts;
  };
  expect(taking('22')).toEqual([says('vlanReplaced', { vlan: 22, name: 'Lounge', newVlan: 24 })]);
  // A VLAN that was there when the page opened, and a free one.
  expect([...taking('22', [bar]), ...taking('23')]).toEqual([]);
});

test.each<[string, SceneVlanDhcpConf[], string]>([
  ['a new VLAN', [], '255.255.255.0'],
  ['a VLAN that had others', [{ vlanId: 30, desc: 'Bar', gwSviIpAddr: '192.168.30.1' }], '255.255.255.0'],
  ['a VLAN within the user’s larger network', [], '255.255.252.0'],
])('another user has given the chosen addresses to %s', (_, shownVlans, netMask) => {
  const lounge = { ...defaultLineNetItem, keyId: 50, isOpen: true, vlan: '50', workName: 'Lounge' };
  const network = { ...lounge, ipRange: { ...lounge.ipRange, ipaddr: '192.168.22.1', netMask } };
  const bar = { vlanId: 30, desc: 'Bar', gwSviIpAddr: '192.168.22.1', gwSviMask: '255.255.255.0' };
  const change = { before: view(seenWifis), after: view(seenWifis, [network]), current: at(seenWifis, [bar]) };
  const { places, texts } = findFreePlaces(change, { shownVlans });
  expect(texts).toEqual([says('addressesReplaced', { name: 'Lounge' })]);
  expect(places).toMatchObject([{ vlan: '50', ipRange: { netMask: '255.255.255.0' } }]);
  expect(places[0]?.ipRange.ipaddr).not.toBe('192.168.22.1');
});

test('no two VLANs get the same addresses, but those that already share some do not prevent other changes', () => {
  const vlan = (vlanId: number, net: number) => ({ vlanId, gwDhcpIpStart: `192.168.${net}.10` }) as SceneVlanDhcpConf;
  expect(() => demandApart([vlan(20, 50)], [vlan(20, 50), vlan(50, 50)])).toThrow('VLAN 20');
  const currentVlanRecords = [vlan(20, 50), vlan(50, 50)];
  expect(() => demandApart(currentVlanRecords, [...currentVlanRecords, vlan(60, 60)])).not.toThrow();
});
