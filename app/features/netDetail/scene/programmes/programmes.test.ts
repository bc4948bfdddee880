import { appEvents } from '#/core/events';
import { toast } from '#/core/helpers/toast';
import * as navigation from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { mayOnlyLook } from '#/model/share/isShared';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { lanOf } from '#/model/vpn/remoteAccess';
import { useSimulator } from '#/testing/simulator';
import { chooseProgram, programsOf, type SceneProgramRow } from '../../networkPage/programs';
import { openPool } from '../../networkPage/SceneChoices';
import { gotoEnableCCTV } from './gotoEnableCCTV';
import { poolsToManage } from './gotoIpManageConf';
import { openCurretScene } from './openCurretScene';

const sim = useSimulator();
const ended = jest.fn();
const told = jest.spyOn(toast, 'showCenterTips').mockImplementation(() => ({}) as never);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(console, 'debug').mockImplementation(() => {});
  await signIn();
  appEvents.addListener('triggerSetbuttonStatus', ended);
});
beforeEach(() => jest.clearAllMocks());

const rows = () => programsOf(store.getState().internet.smartSceneArray);

const start = async (program: Partial<SceneProgramRow>, kind?: string) => {
  const network = networkOf(sim, 'maplestreet001');
  const gateway = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  Object.assign(network, {
    masterList: kind && [{ productType: kind }],
    gwLayerDevices: [{ serialNumber: gateway?.serialNumber, productClass: 'VU50-P', productType: 'VUX' }],
  });
  const row = { name: 'It', key: '', isSupport: true, ...program };
  const follow = await openCurretScene({ network, fromNimbo: true, program: row });
  follow();
  return told.mock.calls[0]?.[0];
};

test.each<[string, Partial<SceneProgramRow>, string | undefined, string]>([
  ['no programme of this version', { key: 'teleport' }, undefined, 'NetSceneSmart.unSupportSceneProgram'],
  ['remote access at home', { key: 'remote_work' }, 'WIM', 'sceneApply.noSupportApply'],
  ['Wi-Fi for guests on an office router', { key: 'guest_ssid' }, 'PEQ', 'sceneApply.noSupportApply'],
  ['speed that no gateway shares', { key: 'smart_flow_control' }, undefined, 'NetInfoDetail.noOnlineVUTip'],
  ['what the cloud rules out', { key: 'mllb', isSupport: false }, undefined, 'sceneApply.noSupportApply'],
])('%s is refused with a reason, and the button is free again', async (_, program, kind, text) => {
  expect(await start(program, kind)).toBe(I18n.t(text));
  expect(ended).toHaveBeenCalledWith({ unable: false });
});

test('the cloud’s reason is shown before our own', async () => {
  const params = { unSupportCode: { code: 9, msg: 'One line only' } };
  expect(await start({ key: 'mllb', isSupport: false, params })).toBe('One line only');
});

test('a user who may only read switches nothing on', async () => {
  const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
  const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
  office?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(guest?.account);
  const network = { ...networkOf(sim, 'maplestreet001'), isShared: true, syncNimboStatus: 'SYNCOK' } as NetworkRecord;
  await mayOnlyLook(network);
  const program = { name: 'Lines', key: 'mllb', isSupport: true };
  (await openCurretScene({ network, fromNimbo: true, program }))();
  expect(told).toHaveBeenCalledWith(I18n.t('projectV2.onlyReadSharedProject'), 2000);
  expect(sim.world.devices.some(({ documents }) => documents.mllb?.enable === '1')).toBe(false);
  await signIn();
});

test('lines are balanced at once, and the programme is in use', async () => {
  const mllb = { name: 'Lines', key: 'mllb', isSupport: true };
  store.dispatch(
    appActions.setSmartSceneArray([{ lnid: 'maplestreet001', name: 'WAN', key: 'smart_wan', subList: [mllb] }]),
  );
  expect(await start(mllb)).toBeUndefined();
  expect(rows()).toMatchObject([{ isOpen: true, subList: [{ isOpen: true }] }]);
  expect(sim.world.devices.some(({ documents }) => documents.mllb?.enable === '1')).toBe(true);
});

test('the cameras’ programme starts with loop prevention', () => {
  const [loops, recorder] = ['loop_prevention', 'nvr_login'].map((key) => ({
    ...{ name: key, key, isOpen: false },
    isChecked: key === 'nvr_login',
  }));
  const { lnid } = networkOf(sim, 'maplestreet001');
  const subList = [loops, recorder] as SceneProgramRow[];
  const cameras = { lnid, name: 'Cameras', key: 'cctv', isOpen: false, subList };
  store.dispatch(appActions.setSmartSceneArray([cameras]));
  const launch = { network: networkOf(sim, 'maplestreet001'), fromNimbo: true };
  gotoEnableCCTV({ ...launch, program: cameras });
  expect(rows()[0]?.isOpen).toBe(false);
  gotoEnableCCTV({ ...launch, program: { ...cameras, isSupport: true } });
  // Its card is shown at once, even if the recorders were chosen before.
  const newSubList = [
    { isOpen: true, isOpenAllLoop: true, isChecked: true },
    { isOpen: false, isChecked: false },
  ];
  expect(rows()).toMatchObject([{ isOpen: true, subList: newSubList }]);
});

test('only small pools of the gateway can be managed, and a switch may give a network its addresses', () => {
  const pool = {
    vlanId: 1,
    desc: 'LAN',
    gwSviIpAddr: '10.0.0.1',
    gwSviMask: '255.255.255.0',
    gwDhcpIpStart: '10.0.0.2',
  };
  const wide = { ...pool, gwSviMask: '255.255.254.0' };
  expect(poolsToManage([pool, wide, { ...pool, desc: 'IPTV' }, { vlanId: 2, desc: 'Switch' }])).toMatchObject([
    { name: 'LAN(10.0.0.1/24)', startIp: '' },
  ]);
  expect(poolsToManage([{ ...pool, dhcpPoolEnable: true }])).toMatchObject([{ startIp: '10.0.0.2' }]);
  expect(lanOf({ ...pool, gwSviIpAddr: '', swSviIpAddr: '10.0.0.9' })).toMatchObject({
    name: 'LAN',
    ipAddr: '10.0.0.9',
  });
});

test('what was set up is in use, and nothing else', async () => {
  const go = jest.spyOn(navigation, 'navigateByName').mockReturnValue(true);
  const { lnid } = networkOf(sim, 'maplestreet001');
  const row = (key: string, more = {}) => ({ lnid, name: key, key, isOpen: false, isSupport: true, ...more });
  const lines = row('smart_wan', { subList: [row('mllb', { isChecked: true })] });
  const others = ['bandwidth_monitoring', 'ip_manage', 'nvr_login'].map((key) => row(key));
  store.dispatch(appActions.setSmartSceneArray([lines, ...others]));
  const done = () => (go.mock.lastCall as unknown as [string, { loadData: () => void }])[1].loadData();
  for (const key of ['bandwidth_monitoring', 'nvr_login']) {
    await start(row(key));
    chooseProgram(networkOf(sim, 'maplestreet001'), 'smart_wan');
    done();
  }
  const network = networkOf(sim, 'maplestreet001');
  openPool({ network, fromNimbo: false }, { name: 'LAN' });
  expect(go).toHaveBeenLastCalledWith('IpManageAdd', expect.objectContaining({ network, fromNimbo: false }));
  done();
  const isOpen = true;
  expect(rows()).toMatchObject([{ isOpen: false, subList: [{ isOpen: false }] }, { isOpen }, { isOpen }, { isOpen }]);

  // By the time the change is saved, the user looks at another network.
  store.dispatch(appActions.setSmartSceneArray([{ ...row('ip_manage'), lnid: 'other' }]));
  done();
  expect(rows()).toMatchObject([{ isOpen: false }]);
});
