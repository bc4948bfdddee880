import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import { useSimulator } from '#/testing/simulator';
import { isSwitch, switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import { defaultLineNetItem, defaultWireItem } from '../config/sceneDefaults';
import type { NetworkAddresses } from '../needs/limitRules';
import { movesOf } from '../needs/limitsAfter';
import { moveSettingsSteps } from './addressesAlong';
import { businessChange } from './businessChange';
import { changeLimitsSteps } from './limitSteps';
import { readVlanBusinesses } from './limits';
import { updateWifiDependents } from './wifiAlong';

const sim = useSimulator();
const line = useFaultyLine(sim);
const OFFICE = 'maplestreet001';

const in20: NetworkAddresses = { ipStart: '192.168.20.10', ipEnd: '192.168.20.200', netMask: '255.255.255.0' };
const in50: NetworkAddresses = { ipStart: '192.168.50.10', ipEnd: '192.168.50.200', netMask: '255.255.255.0' };
const wider: NetworkAddresses = { ipStart: '192.168.20.10', ipEnd: '192.168.21.200', netMask: '255.255.254.0' };

let network: NetworkRecord;
beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  network = networkOf(sim, OFFICE);
  await perpareCommonData(network, true, false);
});
beforeEach(() => line.mend());

const documents = () => {
  const site = sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};
  const gateway = sim.world.devices.find(
    ({ serialNumber }) => serialNumber === network.gwLayerDevices?.[0]?.serialNumber,
  );
  return { site, gateway: gateway?.documents ?? {} };
};

const route = (lanIp: string, wanIp = '10.1.1.2', lanMask = '255.255.255.0') => ({
  ...{ sn: 'any', wanAlias: `line ${wanIp}`, wanIp, lanIp, lanMask, lanDesc: 'Kitchen' },
});
const blocked = (policy: string, range: string) => ({
  ...{ policy, comment: policy, applist: ['Blockfall'], ip_slots: [range], tr_group: 'All time', enable: '1' },
});

const begin = () => {
  const { site, gateway } = documents();
  site.policyRoutes = [route('192.168.20.1')];
  gateway.appPolicies = [
    blocked('all', '192.168.20.1-192.168.20.255'),
    blocked('few', '192.168.20.30-192.168.20.40'),
    blocked('others', '192.168.10.1-192.168.10.255'),
  ];
};

const held = () => {
  const { site, gateway } = documents();
  const routes = site.policyRoutes.map(({ lanIp, lanMask, wanIp }: Record<string, string>) =>
    [lanIp, lanMask, wanIp].join(' '),
  );
  return [...routes, ...gateway.appPolicies.map(({ ip_slots }: { ip_slots: string[] }) => ip_slots[0])];
};

/** The network in VLAN 20 gets other addresses, or is deleted. */
const press = (progress: ChangeProgress, to: NetworkAddresses | undefined, from = in20) =>
  withShortTimeouts(() =>
    runSteps(progress, to, async () => {
      const kitchen = { name: 'Kitchen', vlan: 20 };
      const next = new Map(to ? [[20, to]] : []);
      return moveSettingsSteps(network, {
        currentSubnets: new Map([[20, from]]),
        nextSubnets: next,
        pairs: to ? [] : [{ oldBusiness: kitchen }],
        others: to ? [kitchen] : [],
      });
    }),
  );

const refusing =
  (what: RegExp) =>
  ({ method, route, data }: SentRequest) =>
    method !== 'GET' && what.test(`${route} ${JSON.stringify(data)}`) ? { code: 9, msg: 'busy' } : undefined;

/** Lets a matching request arrive, but loses its answer and cuts the line afterwards. */
const losing = (what: RegExp) => {
  let isCut = false;
  return ({ method, route, data }: SentRequest) => {
    if (isCut) return 'cut';
    isCut = what.test(`${method} ${route} ${JSON.stringify(data)}`);
    return isCut ? 'lost' : undefined;
  };
};

const moved = [
  '192.168.50.1 255.255.255.0 10.1.1.2',
  '192.168.50.1-192.168.50.254',
  '192.168.50.30-192.168.50.40',
  '192.168.10.1-192.168.10.255',
];

test('routes and blocked applications follow a network to other addresses, or to a larger subnet, and end with it', async () => {
  begin();
  await press({}, wider);
  expect(held()).toEqual([
    '192.168.20.1 255.255.254.0 10.1.1.2',
    '192.168.20.1-192.168.21.254',
    '192.168.20.30-192.168.20.40',
    '192.168.10.1-192.168.10.255',
  ]);
  await press({}, in50, wider);
  expect(held()).toEqual(moved);
  await press({}, undefined, in50);
  expect(held()).toEqual(['192.168.10.1-192.168.10.255']);
});

test.each([
  ['routes', /routemap/],
  ['blocked applications', /content_audit/],
])('a refused change is reported once, and made at the next attempt: %s', async (_, what) => {
  begin();
  const progress: ChangeProgress = {};
  line.fault = refusing(what);
  await expect(press(progress, in50)).rejects.toThrow('busy');
  line.mend();
  await press(progress, in50);
  expect(held()).toEqual(moved);
  // If the gateway keeps refusing, the form can be finished without blocked applications.
  begin();
  const silent: ChangeProgress = {};
  line.fault = refusing(what);
  await expect(press(silent, in50)).rejects.toThrow('busy');
  await (what.test('content_audit') ? press(silent, in50) : expect(press(silent, in50)).rejects.toThrow('busy'));
});

test('if the user wants something else after a failure, all is restored', async () => {
  begin();
  const before = held();
  const progress: ChangeProgress = {};
  line.fault = losing(/ca_del_app_policy/);
  await expect(press(progress, undefined)).rejects.toThrow();
  line.mend();
  await press(progress, in20);
  expect([...held()].sort()).toEqual([...before].sort());

  begin();
  const another: ChangeProgress = {};
  line.fault = refusing(/ca_set_app_policy/);
  await expect(press(another, in50)).rejects.toThrow('busy');
  line.mend();
  await press(another, in20);
  expect(held()).toEqual(before);
});

test('deleted rules for blocked applications come back, or the user reads that they have not', async () => {
  begin();
  const before = held();
  const progress: ChangeProgress = {};
  line.fault = losing(/ca_del_app_policy/);
  await expect(press(progress, undefined)).rejects.toThrow();
  line.fault = refusing(/ca_set_app_policy/);
  await expect(press(progress, in20)).rejects.toThrow('busy');
  line.mend();
  await press(progress, in20);
  expect([...held()].sort()).toEqual([...before].sort());
});

test('the VLAN that a failed attempt has left does not count as another business', () => {
  const wifi = { ...defaultWireItem, key: 'wifi', isOpen: true, wireCfg: { ssidName: 'Kitchen', ssidPassword: '' } };
  const left = { ...defaultLineNetItem, key: 'left', isOpen: true, workName: 'Kitchen', vlan: '50' };
  const current = new Map([
    [20, in20],
    [50, in50],
  ]);
  const movesBeside = (networkType: string) => {
    const all = [wifi, { ...left, networkType }];
    const next = new Map([[50, in50]]);
    return movesOf(
      businessChange(
        { currentSubnets: current, nextSubnets: next },
        { ...wifi, vlan: '50' },
        { ...wifi, vlan: '20' },
        all,
      ),
    );
  };
  expect(movesBeside('NO_USED')).toEqual([[in20, in50]]);
  expect(movesBeside('WIRED')).toEqual([[in20]]);
});

test('a network that gets the addresses of a deleted one, and then others, never gets its route', async () => {
  const [bar, kitchen] = [route('192.168.20.1', '10.2.2.2'), route('192.168.30.1')];
  documents().site.policyRoutes = [bar, kitchen];
  const in30 = { ...in20, ipStart: '192.168.30.10', ipEnd: '192.168.30.200' };
  const progress: ChangeProgress = {};
  const give = (to: NetworkAddresses) =>
    runSteps(progress, to, async () =>
      moveSettingsSteps(network, {
        currentSubnets: new Map([20, 30].map((vlan) => [vlan, vlan === 20 ? in20 : in30])),
        nextSubnets: new Map([[30, to]]),
        pairs: [{ oldBusiness: { name: 'Bar', vlan: 20 } }],
        others: [{ name: 'Kitchen', vlan: 30 }],
      }),
    );
  line.fault = ({ method, route }) =>
    method !== 'GET' && /routemap/.test(route) ? { code: 9, msg: 'busy' } : undefined;
  await expect(give(in20)).rejects.toThrow('busy');
  line.mend();
  await give(in50);
  expect(documents().site.policyRoutes).toMatchObject([{ lanIp: '192.168.50.1', wanIp: kitchen.wanIp }]);
});

test('while the gateway refuses, switches still pass on the VLAN of a Wi-Fi, and its form can be finished', async () => {
  begin();
  const between = sim.world.devices.find((device) => device.networkId === OFFICE && isSwitch(device)) as Device;
  switchSettingsOf(between).vlanMode = 'MANAGE';
  line.fault = ({ data }) => (/content_audit/.test(JSON.stringify(data)) ? { code: 9, msg: 'busy' } : undefined);
  const { ssidList } = sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless ?? {};
  const form = { vlanBusinesses: await readVlanBusinesses(network) };
  ssidList.find(({ wlanId }: { wlanId: string }) => wlanId === '8').vlanId = '31';
  const [oldWifi, newWifi] = ['30', '31'].map((vlan) => ({ name: 'MapleStreet-Visitors', vlan }));
  const moved = { oldWifi, newWifi, wlanId: 8, isGuests: false, wereGuests: false };
  await expect(updateWifiDependents(network, moved, form)).rejects.toThrow('busy');
  expect(between.ports.find(({ linkedTo }) => linkedTo === between.parentSn)?.tagged).toContain(31);
  await updateWifiDependents(network, moved, form);
});

test('a Wi-Fi can be renamed even if the cloud refuses the new name of its VLAN', async () => {
  const { ssidList } = sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless ?? {};
  ssidList.find(({ wlanId }: { wlanId: string }) => wlanId === '8').vlanId = '30';
  documents().site.vlanNames = { 30: 'Guests' };
  const [oldWifi, newWifi] = ['Guests', 'Visitors'].map((name) => ({ name, vlan: '30' }));
  let refusals = 0;
  line.fault = ({ method, data }) => {
    if (method === 'GET' || !JSON.stringify(data)?.includes('Visitors')) return undefined;
    refusals++;
    return { code: 9, msg: 'busy' };
  };
  await updateWifiDependents(network, { oldWifi, newWifi, wlanId: 8, isGuests: true, wereGuests: true });
  expect(refusals).toBe(1);
});

const flowCfg = {
  ...{ isLimit: true, enable: true, mode: 'share' },
  ...{ downRate: '40', upRate: '', downRateG: '', upRateG: '' },
};

test('of two limits with the same name, the right one changes', async () => {
  const limit = (ipStart: string, maxAllDownRate: number) => ({
    ...{ comment: 'Kitchen', ipStart, ipEnd: ipStart.replace('.10', '.200'), maxAllDownRate },
    ...{ isEnable: true, mode: 'share', maxAllUpRate: 0, minAllDownRate: 0, minAllUpRate: 0, intf: 'br-allwan' },
  });
  const { site } = documents();
  site.flowPolicies = [limit('192.168.20.10', 20000), limit('192.168.40.10', 40000)];
  const current = new Map([20, 40].map((vlan) => [vlan, { ...in20, ...limit(`192.168.${vlan}.10`, 0) }]));
  const was = { name: 'Kitchen', vlan: 40, wlanId: 2, flowCfg };
  const is = { ...was, flowCfg: { ...flowCfg, downRate: '9' } };
  const others = [{ name: 'Kitchen', vlan: 20, wlanId: 1 }];
  const progress: ChangeProgress = {};
  const press = () =>
    runSteps(progress, is, () =>
      changeLimitsSteps(network, {
        currentSubnets: current,
        nextSubnets: current,
        pairs: [{ oldBusiness: was, newBusiness: is }],
        others,
      }),
    );
  // By then, the old rule is deleted.
  const refuse = ({ method, route }: SentRequest) =>
    method === 'POST' && /ippolicy/.test(route) ? { code: 9, msg: 'busy' } : undefined;
  line.fault = refuse;
  await expect(press()).rejects.toThrow('busy');
  line.mend();
  const rates = () =>
    site.flowPolicies.map((speedLimit: IpFlowPolicy) => [speedLimit.ipStart, speedLimit.maxAllDownRate]);
  // If the user wants the old rate then, the rule comes back.
  await runSteps(progress, was, async () => []);
  expect(rates()).toEqual([
    ['192.168.20.10', 20000],
    ['192.168.40.10', 40000],
  ]);
  line.fault = refuse;
  await expect(press()).rejects.toThrow('busy');
  line.mend();
  await press();
  expect(rates()).toEqual([
    ['192.168.20.10', 20000],
    ['192.168.40.10', 9000],
  ]);
});
