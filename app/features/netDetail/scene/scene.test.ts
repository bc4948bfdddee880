import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { SceneApplicationItem, SceneBusinessItem, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import { allSceneConfig } from '#/model/scene/config/sceneDefaults';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Toolbox } from '../toolbox/Toolbox';
import { planAll } from './planAll';
import { readScene } from './readScene';
import { applicationLines, businessLines } from './summaryLines';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

test('the plan opens for the scene that another user has chosen since', async () => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  network.networkScene = 'normal';
  const opened = new Promise<void>((resolve) => {
    const run: Toolbox['run'] = async (work) => {
      (await work())?.();
      resolve();
    };
    planAll({ network, run } as Toolbox);
  });
  await opened;
  expect(navigate).toHaveBeenCalledWith('PageSceneConfig2', expect.objectContaining({ sceneSelected: 'office' }));
});

const OLD = 'VU_3.0(1)B11P2, Release(06181102)';
const NEW = 'VU_3.0(1)B62P2, Release(06186202)';

test.each([
  ['is new enough', 'maplestreet001', 'VUX', NEW, NEW, { mayChange: true, config: { scene: 'office' } }],
  ['can be upgraded', 'maplestreet001', 'VUX', OLD, NEW, { reason: { code: 37011, devices: 1 } }],
  ['stays as it is', 'maplestreet001', 'VUX', OLD, OLD, { mayChange: false, config: { scene: 'office' } }],
  ['is a command-line router', 'riverside00001', 'GATEWAY', OLD, OLD, { reason: { code: 37011 } }],
])('the scene behind a gateway that %s', async (_, lnid, type, software, recommended, state) => {
  const gateway = sim.world.devices.find((device) => device.networkId === lnid && device.productType === type);
  Object.assign(gateway ?? {}, { software, recommended });
  store.dispatch(appActions.clearCloudDeviceList());
  const network = networkOf(sim, lnid);
  await perpareCommonData(network, true, false);
  expect(await readScene(network)).toMatchObject(state);
});

test('without an answer of the cloud, reading the scene fails', async () => {
  const network = networkOf(sim, 'maplestreet001');
  await expect(readScene({ ...network, tenantId: -1 })).rejects.toThrow();
});

test.each([
  ['without its list', {}],
  ['without the gateway', { list: [{ sn: 'another' }] }],
])('an answer %s is not taken for a network without Wi-Fis', async (_, answer) => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  line.fault = ({ route }) => (/conf_detail/.test(route) ? { code: 0, sceneType: 'SMB', ...answer } : undefined);
  await expect(readScene(network)).rejects.toThrow();
  line.mend();
});

describe('the summary', () => {
  const business = (change: object): SceneBusinessItem => {
    const item = structuredClone(allSceneConfig.defaultWireItems[0]) as SceneBusinessItem;
    return Object.assign(item, { isOpen: true }, change);
  };
  const flowCfg = (change: object) => ({ ...business({}).flowCfg, isLimit: true, ...change });
  const def = { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: {} };

  test.each([
    ['addresses and VLAN', {}, ['192.168.1.1/24', 'VLAN 1']],
    ['no address that is not known', { ipRange: { ...business({}).ipRange, ipaddr: '' } }, ['VLAN 1']],
    ['a limit', { flowCfg: flowCfg({ downRate: '50' }) }, [expect.anything(), 'VLAN 1', 'At most 50 Mbps']],
    [
      'a guarantee, and times',
      { flowCfg: flowCfg({ mode: 'per_ip', downRateG: '5' }), tmngt: def },
      [expect.anything(), 'VLAN 1', 'At least 5 Mbps for each client', 'At certain times only'],
    ],
    [
      'a limit where nothing is guaranteed',
      { flowCfg: flowCfg({ mode: 'per_ip', downRate: '20' }) },
      [expect.anything(), 'VLAN 1', 'At most 20 Mbps'],
    ],
    ['no limit that is off', { flowCfg: flowCfg({ enable: false }) }, ['192.168.1.1/24', 'VLAN 1']],
  ])('of a business: %s', (_, change, lines) => expect(businessLines(business(change))).toEqual(lines));

  const config = {
    wirelessList: [business({ tmngt: def }), business({ tmngt: def, isOpen: false })],
    lineNetList: [business({ flowCfg: flowCfg({ enable: false }) }), business({ enable: false, flowCfg: flowCfg({}) })],
  } as Partial<SceneWorkConfig> as SceneWorkConfig;
  test.each([
    ['SsidTimeMng', {}, ['1 Wi-Fi with times']],
    // A limit counts even if it is off now.
    ['flowCtrl', {}, ['1 network with a limit']],
    ['LoopSwitch', { onlineLoqList: [{ isOpenLoop: true }, { isOpenLoop: false }] }, ['1 switch']],
    [
      'iptv',
      { kivSelected: ['A', 'B'], devSelected: [{ vuPorts: [0, 0, 1] }] },
      ['At the gateway: LAN2', '2 access points'],
    ],
    ['iptv', { kivSelected: [], devSelected: [{ selectPortList: [3] }] }, ['1 switch']],
  ])('of the application %s', (key, change, lines) => {
    const item = allSceneConfig.defaultApplications.find((application) => application.key === key);
    expect(applicationLines({ ...item, ...change } as SceneApplicationItem, config)).toEqual(lines);
  });
});
