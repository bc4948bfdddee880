import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { findThroughCloud } from './findThroughCloud';
import { checkLoqConfilct, resolveLoqConflict } from './loqConflict';
import { checkConfilct, resolveConflict } from './networkConflict';
import { refreshNeighborLoq } from './spare';

const sim = useSimulator({ speed: 200 });
const line = useFaultyLine(sim);
let office: NetworkRecord;
let groupId: number;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await withTenant({}, async () => {});
});
beforeEach(async () => {
  line.mend();
  office = networkOf(sim, 'maplestreet001');
  groupId = office.nimboGroupId as number;
  await networkStore.clearNetworks();
  await networkStore.createNetwork(office);
});

/** Makes the cloud answer these routes, each time with the next answer. */
const setAnswers = (route: RegExp, ...answers: (Fault | undefined)[]) => {
  line.fault = (request) => (route.test(request.route) ? answers.shift() : undefined);
};
const text = (key: string, params?: object) => I18n.t(key, params);
/** The requests to the cloud, without those that switch the tenant. */
const requestsToServices = () => line.requests.filter(({ route }) => !route.includes('/account/switch/'));

test('the devices beside a network are found, by whether they belong to another one, and taken over', async () => {
  const result = await withShortTimeouts(() => checkConfilct(groupId));
  expect(result).toMatchObject({
    status: 'SUCCESS',
    newDevList: [{ deviceType: 'KIV', networkId: '0', toNetworkId: groupId }],
    confDevList: [{ networkName: 'Old branch', networkId: 'oldbranch00001', toNetworkId: groupId }],
  });
  const join = (lnid: string, password?: string) => withShortTimeouts(() => resolveConflict(groupId, lnid, password));
  expect(await join('oldbranch00001', 'wrong')).toMatchObject({
    status: 'ERROR',
    msg: expect.stringMatching('密码错误'),
  });
  expect(await join('oldbranch00001', 'Branch-2026')).toEqual({ status: 'SUCCESS', msg: '' });
  expect(await join('0')).toEqual({ status: 'SUCCESS', msg: '' });
  expect(await join('0')).toMatchObject({ status: 'ERROR', msg: text('domain.conflictSovle') });
  expect(await withShortTimeouts(() => checkConfilct(groupId))).toEqual({
    status: 'NONEED',
    msg: text('domain.noFindDiffDev'),
  });
});

test('where the main devices find nothing, a smart switch is asked', async () => {
  const search = (network = office) => withShortTimeouts(() => findThroughCloud(network, new AbortController().signal));
  const nothing: Fault = { code: 0, ovraConflictStatus: 'CONNECT' };
  const detailList = [{ status: 'FAIL', sn: 'SN1', neighborSn: 'SN2', productClass: 'LQ10', simpleLnid: 7 }];
  const seenDevices: Fault = { code: 0, conflictOverview: [{ simpleLnid: 7, detailList }] };
  line.fault = ({ route }) => (/state/.test(route) ? nothing : /overview/.test(route) ? seenDevices : undefined);
  expect(await search()).toMatchObject({ isLoq: true, conflictList: [{ sn: 'SN2', networkId: 7 }] });
  line.fault = ({ route }) => (/state/.test(route) ? nothing : /overview/.test(route) ? 'cut' : undefined);
  await expect(search()).rejects.toThrow(text('common.noAccess'));
  const open: Fault = { code: 0, ovraConflictStatus: 'CONFLICT' };
  const refused: Fault = { code: 3113, msg: 'The gateway is offline' };
  line.fault = ({ route }) => (/state/.test(route) ? open : /collect.info/.test(route) ? refused : undefined);
  expect(await search()).toMatchObject({ conflictList: [], reason: 'The gateway is offline' });
  line.mend();
  expect((await search(networkOf(sim, 'cedarlane00001'))).conflictList).toEqual([]);
});

test('devices join even if the answer to the order is lost, and a second attempt says that nothing is left', async () => {
  const device = sim.world.devices.find(({ networkId }) => networkId === 'maplestreet001');
  const join = (lnid: string) => withShortTimeouts(() => resolveConflict(groupId, lnid));
  const stranger = () => Object.assign(device ?? {}, { networkId: 'another', password: sim.world.factoryPassword });
  stranger();
  line.fault = ({ route }) => (/conflict.resolve$/.test(route) ? 'lost' : undefined);
  expect(await join('another')).toEqual({ status: 'SUCCESS', msg: '' });
  stranger();
  line.fault = ({ route }) => (/conflict.resolve$/.test(route) ? 'lost' : /conflict/.test(route) ? 'cut' : undefined);
  expect(await join('another')).toMatchObject({ status: 'ERROR' });
  line.mend();
  expect(await join('another')).toMatchObject({ status: 'ERROR', msg: text('domain.conflictSovle') });
});

test('a check ends with the reason why it could not be made', async () => {
  const check = () => withShortTimeouts(() => checkConfilct(groupId));
  expect(await checkConfilct(undefined)).toEqual({ status: 'NONEED', msg: text('domain.noSync2Cloud') });
  expect(line.requests).toEqual([]);
  setAnswers(/state/, { code: 0, ovraConflictStatus: 'CONNECT' });
  expect([await check(), requestsToServices().length]).toEqual([
    { status: 'NONEED', msg: text('domain.noFindDiffDev') },
    1,
  ]);
  line.fault = ({ route }) =>
    /state/.test(route) ? { code: 0 } : /collect.info/.test(route) ? { code: 3113, msg: 'none' } : undefined;
  expect(await check()).toEqual({ status: 'NONEED', msg: 'none' });
  line.fault = ({ route }) => (/conflict/.test(route) ? { code: 0 } : undefined);
  line.requests = [];
  expect(await check()).toEqual({ status: 'ERROR', msg: text('domain.businessBusy') });
  expect(line.requests.filter(({ route }) => /progress/.test(route))).toHaveLength(10);
  const finish = { code: 0, finish: true };
  const progress = (...answers: Fault[]) => {
    line.fault = ({ route }) => (/progress/.test(route) ? answers.shift() : { code: 0 });
    return check();
  };
  expect(await progress('cut', finish)).toMatchObject({ status: 'NONEED' });
  expect(await progress('cut', { code: 0 }, 'cut')).toEqual({ status: 'ERROR', msg: text('common.noAccess') });
});

test('a network is checked in its own tenant, leaves other tenants their turn, and the check can be stopped', async () => {
  const cafe = networkOf(sim, 'oldtowncafe001');
  await networkStore.createNetwork(cafe);
  const stopFlag = { stop: false };
  line.fault = ({ route }) => (/conflict/.test(route) ? { code: 0 } : undefined);
  const check = withShortTimeouts(() => checkConfilct(cafe.nimboGroupId, stopFlag));
  expect(await Promise.race([check, withTenant({}, async () => 'others')])).toBe('others');
  stopFlag.stop = true;
  expect(await check).toEqual({ status: 'ERROR', msg: text('domain.businessBusy') });
  line.mend();
  expect(await withShortTimeouts(() => checkConfilct(cafe.nimboGroupId))).toMatchObject({ status: 'NONEED' });
  expect(await withShortTimeouts(() => checkLoqConfilct(cafe))).toEqual({
    status: 'ERROR',
    msg: text('domain.noSwitchInNet'),
  });
});

test('devices that are neither in nor refused are still on their way', async () => {
  line.fault = ({ route }) => {
    if (/switch/.test(route)) return undefined;
    if (!/detail/.test(route)) return { code: 0, finish: true };
    return { code: 0, list: [{ networkId: 'other', resolveState: 'WAITING' }] };
  };
  const join = () => withShortTimeouts(() => resolveConflict(groupId, 'other', ''));
  expect(await join()).toEqual({ status: 'ERROR', msg: text('domain.flowUnderProcessing') });
  line.fault = ({ route }) => (/detail/.test(route) ? { code: 31016 } : { code: 0, finish: true });
  expect(await join()).toEqual({ status: 'SUCCESS', msg: '' });
});

test('the smart switch of last time is asked first, and says which devices did not join', async () => {
  expect(await withShortTimeouts(() => checkLoqConfilct(office))).toMatchObject({ status: 'NONEED' });
  const [firstDevice] = sim.world.devices.filter(
    ({ networkId, productType }) => networkId === office.lnid && productType === 'LOQ',
  );
  expect(networkStore.queryNetwork()[0]?.lastLoqSn).toBe(firstDevice?.serialNumber);

  const detailList = ['PASS', 'FAIL', 'PASS'].map((status, i) => ({
    status,
    neighborSn: `SN${i}`,
    result: '密码错误',
  }));
  const switches = ['SN8', 'SN9'].map((serialNumber) => ({ serialNumber, productType: 'LOQ' }));
  line.fault = ({ route }) => {
    if (/devices/.test(route)) return { code: 0, deviceList: switches };
    return { code: 0, finish: true, conflictOverview: [{ simpleLnid: 7, detailList }] };
  };
  office.lastLoqSn = 'SN9';
  line.requests = [];
  const { msg } = await withShortTimeouts(() => resolveLoqConflict(office, '7'));
  const refused = `${text('domain.devSn', { sn: 'SN1' })}: ${text('domain.passwordError')}, `;
  expect(msg).toBe(refused + text('domain.otherDevSuccess'));
  expect(requestsToServices()[1]?.data).toEqual({ sn: 'SN9', simpleLnid: '7', password: sim.world.factoryPassword });
  detailList.splice(1, 1);
  expect(await withShortTimeouts(() => resolveLoqConflict(office, '7'))).toEqual({ status: 'SUCCESS', msg: '' });

  switches.splice(0);
  expect(await refreshNeighborLoq(office)).toEqual({ success: false, msg: text('domain.noSwitchInNet') });
});

test("an incomplete answer doesn't say that all devices have joined, or that there are no others", async () => {
  const stranger = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'KIV');
  Object.assign(stranger ?? {}, { networkId: 'oldbranch00001', password: 'Branch-2026' });
  setAnswers(/conflict.detail/, 'half');
  expect(await withShortTimeouts(() => checkConfilct(groupId))).toMatchObject({ status: 'SUCCESS' });
  setAnswers(/conflict.detail/, 'half');
  const join = withShortTimeouts(() => resolveConflict(groupId, 'oldbranch00001', 'Wrong-2026'));
  expect(await join).toMatchObject({ status: 'ERROR', wrongPassword: true });

  const detailList = [{ status: 'FAIL', neighborSn: 'SN1', result: '' }];
  const seenDevices = { code: 0, conflictOverview: [{ simpleLnid: 7, detailList }] };
  const answers: Fault[] = [{ code: 0 }, seenDevices];
  line.fault = ({ route }) => {
    if (/overview/.test(route)) return answers.shift();
    return { code: 0, finish: true, deviceList: [{ serialNumber: 'SN8', productType: 'LOQ' }] };
  };
  const refusal = `${text('domain.devSn', { sn: 'SN1' })}: ${tryLater()}`;
  const move = await withShortTimeouts(() => resolveLoqConflict(office, '7'));
  expect(move).toMatchObject({ status: 'ERROR', msg: expect.stringContaining(refusal) });
});

test("a user who may only look can't move switches", async () => {
  const cafe: NetworkRecord = { ...networkOf(sim, 'oldtowncafe001'), isShared: true, syncNimboStatus: 'SYNCOK' };
  const serialNumber = 'SN8';
  line.fault = ({ route }) => {
    if (/privilege/.test(route)) return { code: 0, privilege: 'READ' };
    return /switch.\d/.test(route) ? undefined : { code: 0, finish: true, deviceList: [{ serialNumber }] };
  };
  const join = await withShortTimeouts(() => resolveLoqConflict(cafe, '7'));
  expect(join).toMatchObject({ status: 'ERROR', msg: text('common.noPrermission') });
});
