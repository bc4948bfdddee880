import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { kovCloudIsGettingInfo, triggerPortAndSwitch } from './cloud';
import { kovGetInterfaceList, kovGetWanFlowRate } from './portPanel';
import { kovCloudIsGetSubIntfInfo } from './spare';

const sim = useSimulator({ speed: 20 });
let sn: string;

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  const [installer] = sim.world.accounts;
  installer?.keys.set('login', Number.POSITIVE_INFINITY);
  store.dispatch(appActions.setNimboAuth({ account: installer?.account, userFlag: `u${installer?.id}`, key: 'login' }));
  sn = (sim.world.devices.find(({ productType }) => productType === 'GATEWAY') as Device).serialNumber;
});

test('the cloud reads a router again, or says that it does not know it', async () => {
  expect(await triggerPortAndSwitch(sn)).toBe(true);
  expect(await triggerPortAndSwitch('unknown')).toBe(false);
  expect(await kovCloudIsGettingInfo('unknown')).toMatchObject({ success: false, msg: expect.stringMatching(/./) });
  expect(await kovCloudIsGetSubIntfInfo(sn, 'Gi0/0')).toMatchObject({ code: 0, success: true, data: [] });
});

test('the cloud shows the same front panel and rates as the router itself', async () => {
  const { code, portList = [], isSupportPoe } = await kovGetInterfaceList(sn, {}, {}, 'KOV200-P');
  expect({ code, isSupportPoe }).toEqual({ code: 0, isSupportPoe: true });
  const first = { name: 'LAN0', type: 'LAN', status: 'on', speed: '1000', alias: 'Gi0/0', isSupportPoe: true };
  expect(portList[0]?.[0]).toMatchObject({ ...first, ipaddr: '192.168.30.1', poeUse: expect.stringMatching(/W$/) });
  expect(portList[0]?.[5]).toMatchObject({ name: 'WAN0', type: 'WAN', isSupportPoe: false, poeUse: 0 });

  const { data = [] } = await kovGetWanFlowRate(sn, {}, true);
  expect(data).toEqual([{ name: 'GigabitEthernet 0/4', down: expect.any(String), up: expect.any(String) }]);
  expect(await kovGetWanFlowRate('unknown', {}, true)).toEqual({ code: 1001, msg: 'The traffic could not be read' });
});

test('the ports of a model without a known panel are not requested', async () => {
  const msg = I18n.t('common.notSupportDevice', { device: 'ABC' });
  expect(await kovGetInterfaceList('unknown', {}, {}, 'ABC')).toEqual({ code: -1, msg });
  expect(await kovGetInterfaceList('unknown', {}, {}, 'KOV100')).toMatchObject({ success: false });
});
