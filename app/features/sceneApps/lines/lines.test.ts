import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { baseInfoOf, endRemoteAccess, readRemoteAccess } from '#/model/vpn/remoteAccess';
import { balanceLines, readBalancing } from '#/model/wan/balancing';
import type { WanLine } from '#/services/cloud/monitor';
import { useSimulator } from '#/testing/simulator';
import { endAlarm, readAlarm, setAlarm } from './alarm/lineAlarm';
import { type Period, readLineTraffic } from './alarm/lineTraffic';
import { endFlowControl, readFlowControl } from './flowControl';
import { percentOf, readLines, readUsage } from './internetLines';
import { changeRoutes, endRoutes, readPolicyPlan, readRoutes } from './policy/policyRoutes';

const sim = useSimulator({ site: 'twoLines', speed: 20 });
const line = useFaultyLine(sim);

const deviceOf = (lnid: string, type: string) =>
  sim.world.devices.find((device) => device.networkId === lnid && device.productType === type);

const networkWith = (lnid: string, type: string) => {
  const gateway = deviceOf(lnid, type);
  const { serialNumber = '', productClass = '', software = '', productType = '' } = gateway ?? {};
  const row = { serialNumber, productClass, productType, softwareVersion: software };
  return Object.assign(networkOf(sim, lnid), { gwLayerDevices: [row], mainDeviceSn: serialNumber });
};
const depot = () => networkWith('twinrivers0001', 'VUX');
const clinic = () => networkWith('riverside00001', 'GATEWAY');

beforeAll(async () => {
  for (const name of ['log', 'debug', 'warn'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  store.dispatch(appActions.setSmartSceneArray([]));
});
beforeEach(() => line.mend());

test('each line shows how it is used, and keeps its figures while the cloud doesn’t answer', async () => {
  const network = depot();
  const { lines, totalMbps } = await readLines(network);
  expect([lines.map(({ alias }) => alias), totalMbps]).toEqual([['WAN', 'WAN1'], 700]);
  const use = await readUsage(network, lines, {});
  expect(use.WAN?.down).toBeGreaterThan(use.WAN1?.down ?? 0);
  expect(use.WAN1?.down).toBeGreaterThan(0);
  line.fault = () => 'cut';
  expect(await readUsage(network, lines, use)).toEqual(use);
  expect(await readUsage(network, lines, {})).toEqual({});
  line.mend();
  await readUsage(network, [{ wanName: 'No short name' } as WanLine], {});
  expect(line.requests).toEqual([]);
  expect([percentOf(20, 200), percentOf(50, 300), percentOf(undefined, 200), percentOf(20, 0)]).toEqual([
    '10.00\u00a0%',
    '16.67\u00a0%',
    '–',
    '–',
  ]);
});

test.each<[Period, number]>([
  ['hour', 12],
  ['day', 288],
  ['week', 168],
  ['month', 120],
])('the traffic of a line can be read, period: %s', async (period, points) => {
  const { labels, up } = await readLineTraffic(depot(), period, 'WAN1');
  expect(Math.abs(labels.length - points)).toBeLessThan(2);
  expect(up).toHaveLength(labels.length);
});

test('a change without an answer is checked, and a refusal changes nothing', async () => {
  const network = depot();
  const once = (kind: 'lost' | { code: number; msg: string }) => {
    line.mend();
    line.fault = ({ method }) => (method === 'GET' ? undefined : kind);
  };
  const refusal = { code: 9, msg: 'busy' };
  once('lost');
  await balanceLines(network, true);
  once(refusal);
  await expect(balanceLines(network, false)).rejects.toThrow('busy');
  expect(await readBalancing(network)).toEqual({ isOn: true });

  expect((await readAlarm(network)).isOn).toBe(false);
  once('lost');
  await setAlarm(network, { continuousNum: 5, percentage: 80 });
  once(refusal);
  await expect(endAlarm(network)).rejects.toThrow('busy');
  expect(await readAlarm(network)).toEqual({ isOn: true, continuousNum: 5, percentage: 80 });
});

test('an alarm keeps what the user has not changed, and is off in all ways once it ends', async () => {
  const network = depot();
  const rows = () =>
    sim.world.networks
      .find(({ lnid }) => lnid === network.lnid)
      ?.documents.warnSwitches.filter(({ warnType }: { warnType: number }) => [9003, 9004].includes(warnType));
  await setAlarm(network, { continuousNum: 5, percentage: 80 });
  await setAlarm(network, { percentage: 90 });
  const heard = { warnEnable: true, warnWxEnable: true, warnEmailEnable: true };
  expect(rows()).toMatchObject([9003, 9004].map((warnType) => ({ warnType, ...heard, continuousNum: 5 })));
  // One of the two types has been switched off from a notice.
  const [, incoming] = rows() ?? [];
  Object.assign(incoming, { warnEnable: false });
  await setAlarm(network, { percentage: 85 });
  expect(rows()).toMatchObject([heard, { warnEnable: false, percentage: 85 }]);
  await endAlarm(network);
  const silent = { warnEnable: false, warnWxEnable: false, warnEmailEnable: false };
  expect(rows()).toMatchObject([silent, silent]);
  expect(await readAlarm(network)).toEqual({ isOn: false, continuousNum: 5, percentage: 85 });
});

test('a range that gets another line loses the first one, and other users’ ranges stay', async () => {
  const network = depot();
  const { segments, lines } = await readPolicyPlan(network);
  expect(segments.map(({ lanDesc, wanAlias }) => [lanDesc, wanAlias])).toEqual([
    ['TwinRivers', ''],
    ['Office', ''],
    ['Warehouse', ''],
  ]);
  const [, office, warehouse] = segments;
  const [firstLine, second] = lines;
  if (!office || !warehouse) throw new Error('no segments');
  const aliases = async () => (await readRoutes(network)).map(({ lanDesc, wanAlias }) => [lanDesc, wanAlias]);
  await changeRoutes(network, [{ segment: office, line: firstLine }]);
  await changeRoutes(network, [{ segment: warehouse, line: firstLine }]);
  expect(await changeRoutes(network, [{ segment: office, line: second }])).toEqual({ routeCount: 2 });
  expect(await aliases()).toEqual([
    ['Warehouse', 'WAN'],
    ['Office', 'WAN1'],
  ]);
  line.fault = ({ method }) => (method === 'GET' ? { code: 0 } : undefined);
  await expect(changeRoutes(network, [{ segment: office }])).rejects.toThrow();
  line.mend();
  expect(await aliases()).toHaveLength(2);
  let refusals = 1;
  line.fault = ({ method, route }) =>
    method === 'POST' && route.includes('routemap') && refusals-- > 0 ? { code: 9, msg: 'busy' } : undefined;
  await expect(changeRoutes(network, [{ segment: office, line: firstLine }])).rejects.toThrow('busy');
  line.mend();
  expect(await aliases()).toEqual([
    ['Warehouse', 'WAN'],
    ['Office', 'WAN1'],
  ]);
  const computer = { lanIp: '192.168.71.20', lanMask: '255.255.255.255', lanDesc: 'Till' };
  await changeRoutes(network, [{ segment: { ...computer, wanAlias: '' }, line: firstLine }]);
  expect(await changeRoutes(network, [{ segment: office }])).toEqual({ routeCount: 2 });
  expect((await readPolicyPlan(network)).segments).toMatchObject([
    { lanDesc: 'TwinRivers', wanAlias: '' },
    { lanDesc: 'Office', wanAlias: '' },
    { lanDesc: 'Warehouse', wanAlias: 'WAN' },
    { lanDesc: 'Till', wanAlias: 'WAN' },
  ]);
  await endRoutes(network);
  expect(await aliases()).toEqual([]);
});

test('flow control keeps its limits when it ends; a line without limits has the default ones', async () => {
  const network = depot();
  const gateway = deviceOf(network.lnid, 'VUX');
  const ownBand = { ifname: 'br-wan', downloadBand: '480', uploadBand: '90' };
  Object.assign(gateway?.documents ?? {}, { flowctrl: { tcSwitch: 'on', list: [ownBand], colleague: "Ann's" } });
  const usual = { ifname: 'br-wan1', downloadBand: '100', uploadBand: '100' };
  expect(await readFlowControl(network)).toEqual({ isOn: true, bands: [ownBand, usual] });
  await endFlowControl(network);
  expect(gateway?.documents.flowctrl).toMatchObject({ tcSwitch: 'off', list: [ownBand], colleague: "Ann's" });
});

test('remote access keeps its settings and users when it ends', async () => {
  const network = clinic();
  const device = deviceOf(network.lnid, 'GATEWAY');
  if (!device) throw new Error('no router');
  await expect(readRemoteAccess(depot())).rejects.toThrow(I18n.t('sceneApply.noKovNosupportHint'));
  const vpn = {
    vpdnEnalbe: 1,
    ipLocalPool: '192.168.2.2 192.168.2.254',
    ipcpDns: '192.168.30.1 8.8.8.8',
    ikePrePassword: 'Key-2026',
    own: 'kept',
  };
  Object.assign(device.documents, { vpn, vpnUsers: [{ username: 'ann', pswPlaintext: 'Ann-2026' }] });
  line.fault = ({ route }) => (route.includes('/vpdn/user') ? { code: 9, msg: 'busy' } : undefined);
  await expect(readRemoteAccess(network)).rejects.toThrow('busy');
  line.mend();
  const access = await readRemoteAccess(network);
  expect(access).toMatchObject({
    isOn: true,
    vpnBaseInfo: { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '192.168.30.1', secretKey: 'Key-2026' },
    wanConfig: [{ ipaddr: '198.51.100.27' }],
    lanConfig: [{ ipAddr: '192.168.30.1' }],
    accountMap: { ann: { account: 'ann', password: 'Ann-2026' } },
    maxAccountNum: 16,
  });
  line.fault = ({ method }) => (method === 'POST' ? 'lost' : undefined);
  await endRemoteAccess(network);
  expect(device.documents.vpn).toEqual({ ...vpn, vpdnEnalbe: false });
  expect(baseInfoOf({ ipLocalPool: '10.0.0.2' })).toEqual({
    startAddr: '10.0.0.2',
    endAddr: '',
    dns: '',
    secretKey: '',
  });
});
