import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import {
  getSmartCommunityBuildingInfo,
  getSmartCommunityGateInfo,
  getSmartCommunityMonitorInfo,
} from '#/services/cloud/communityAreas';
import {
  type CommunityDevice,
  type CommunityWarning,
  setSmartCommunityWarnStatus,
} from '#/services/cloud/smartCommunity';
import { useSimulator } from '#/testing/simulator';
import { countsOf, handleWarning, readCounts, readWarnings } from './community';
import { readDevice, readHistory } from './itemHistory';

const sim = useSimulator({ site: 'kuma' });
const line = useFaultyLine(sim);

const campus = () => networkOf(sim, 'lakesidecamp01');
const documents = () => sim.world.networks.find(({ lnid }) => lnid === 'lakesidecamp01')?.documents ?? {};
const warningOf = async (status: string) =>
  (await readWarnings(campus())).find(({ handleStatus }) => handleStatus === status) as CommunityWarning;

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());

test('buildings are sorted by number, floors are aligned, and controllers are at the first staircase', async () => {
  const { success, areaIndexList = [] } = await getSmartCommunityBuildingInfo(campus());
  expect([success, areaIndexList.map(({ area }) => area)]).toEqual([
    true,
    ['1 Elm', '2 Oak', '3A Ash', '4 Yew', '5 Fir', '10 Lime'],
  ]);
  const [elm] = areaIndexList;
  expect(elm).toMatchObject({ doorMachineName: 'Doors', controlerName: 'Controllers', maxFloor: 6 });
  const rows = elm?.data.map(({ unit, data }) => [
    unit,
    ...data.map(({ floor, doorMachine, controler, data: [firstDevice] }) => [
      floor ?? doorMachine ?? controler,
      firstDevice?.roomNum,
    ]),
  ]);
  const floors = (...rooms: string[]) => rooms.map((room) => [room[0], room]);
  expect(rows).toEqual([
    // Its ground floor has no flats.
    [
      '1 West',
      ...floors('601', '501', '401', '301', '201'),
      ['1', undefined],
      ['doorMachine', undefined],
      ['controler', undefined],
    ],
    ['2 Middle', ...floors('601', '501', '401', '301', '201', '101'), ['doorMachine', undefined]],
    ['3 East', ...floors('601', '501', '401', '301', '201', '101'), ['doorMachine', undefined]],
  ]);
});

test('a building without flats has the staircases of its doors; one without either only its controllers', async () => {
  const device = (name: string, more: object) => ({ id: name, kind: 'entranceGuard', deviceName: name, ...more });
  const { communityDevices } = documents();
  documents().communityDevices = [
    device('a', { area: 'Hall', role: 'doorMachine', part: 'North' }),
    device('b', { area: 'Hall', role: 'doorMachine', part: 'South' }),
    device('c', { area: 'Hall', role: 'controler' }),
    device('d', { area: 'Shed', role: 'controler' }),
  ];
  const { areaIndexList } = await getSmartCommunityBuildingInfo(campus());
  documents().communityDevices = communityDevices;
  const row = (id: string) => expect.objectContaining({ data: [expect.objectContaining({ id })] });
  expect(areaIndexList).toMatchObject([
    {
      area: 'Hall',
      maxFloor: 0,
      data: [
        { unit: 'North', data: [row('a'), row('c')] },
        { unit: 'South', data: [row('b')] },
      ],
    },
    { area: 'Shed', maxFloor: 0, data: [{ data: [row('d')] }] },
  ]);
});

test('cameras are grouped by parts of their area, gates by entrances; an unread list is a failure', async () => {
  expect((await getSmartCommunityMonitorInfo(campus())).areaIndexList).toMatchObject([
    {
      area: 'Car park',
      classifyData: [{ area: 'Level 1', data: [{}, {}] }, { area: 'Level 2' }],
      unClassifyData: [{ deviceName: 'Exit' }],
    },
    { area: 'Playground', classifyData: [], unClassifyData: [{}, {}] },
  ]);
  expect((await getSmartCommunityGateInfo(campus())).areaIndexList).toMatchObject([
    { area: 'Main entrance', data: [{}, {}] },
    { area: 'Lakeside' },
  ]);
  const [, cameras] = (await readCounts(campus())).kinds;
  expect(cameras).toEqual({ detailType: 'monitor', total: 6, states: [4, 1, 1] });
  expect(countsOf().every(({ total }) => total === 0)).toBe(true);

  line.fault = () => 'cut';
  expect(await getSmartCommunityGateInfo(campus())).toMatchObject({
    success: false,
    code: undefined,
    areaIndexList: [],
  });
  line.fault = () => ({ code: 0 });
  await expect(readWarnings(campus())).rejects.toThrow();
});

test('an alarm is taken on once, even if the answer is lost, and not if another user has taken it on', async () => {
  const later = await warningOf('FURTHER_PROCESS');
  line.fault = ({ method }) => (method === 'PUT' ? 'lost' : undefined);
  await handleWarning(campus(), later, 'PROCESSING');
  expect((await warningOf('PROCESSING')).id).toBe(later.id);

  const open = await warningOf('UNTREATED');
  line.fault = ({ method }) => (method === 'PUT' ? { code: 9, msg: 'busy' } : undefined);
  await expect(handleWarning(campus(), open, 'PROCESSING')).rejects.toThrow('busy');
  line.mend();
  const storedItem = documents().communityWarnings.find(({ id }: CommunityWarning) => id === open.id);
  storedItem.handleStatus = 'PROCESSING';
  await expect(handleWarning(campus(), open, 'FURTHER_PROCESS')).rejects.toThrow('meanwhile');
  expect(storedItem.handleStatus).toBe('PROCESSING');
  expect(await setSmartCommunityWarnStatus(campus(), { id: 1, deviceType: 'lift' })).toMatchObject({ success: false });
});

test('an alarm leads to its device and the history of that, page by page', async () => {
  const settled = await warningOf('RECOVERED');
  const { device } = await readDevice(campus(), 'monitor', settled);
  expect(device).toMatchObject({ deviceName: 'Lift', deviceIp: settled.deviceIp });
  const id = device?.id ?? '';
  const pages = await Promise.all(
    [1, 2, 3].map((page) => ensureSuccess(readHistory(campus(), 'monitor', id, page, 20))),
  );
  expect(pages.map(({ data }) => data?.length)).toEqual([20, 20, 6]);
  await expect(readDevice(campus(), 'monitor', { ...settled, deviceIp: '10.0.0.1' })).rejects.toThrow(
    'There is no device at 10.0.0.1 in this community.',
  );
});

test('a device is read again, even if its address has changed', async () => {
  const { areaIndexList } = await getSmartCommunityGateInfo(campus());
  const gate = areaIndexList?.[0]?.data[0] as CommunityDevice;
  const storedItem = documents().communityDevices.find(({ id }: CommunityDevice) => id === gate.id);
  Object.assign(storedItem, { onlineStatus: 'OFF', deviceIp: '10.0.0.9' });
  expect(await readDevice(campus(), 'gate', gate)).toMatchObject({
    device: { id: gate.id, onlineStatus: 'OFF', deviceIp: '10.0.0.9' },
  });
});
