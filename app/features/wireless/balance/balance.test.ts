/*
 * Tests the balancing groups and the preference for 5 GHz against a simulated network, both
 * through the cloud and on site where the code has two ways. The tests share one signed-in network
 * and the groups stored in it, so those that save groups through `saveGroup` delete them at the
 * end. `line.fault` decides the fate of each request and is reset before each test. The rules for
 * figures, the order of access points and the chart are checked without any request.
 */
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { BalanceGroup } from '#/services/cloud/loadBalance';
import { useSimulator } from '#/testing/simulator';
import { accessPointsFor, readDevices } from './accessPoints';
import { deleteGroups, readGroups, saveGroup } from './balanceGroups';
import {
  editPriority5GStatus,
  getPriority5GComment,
  getPriority5Genable,
  getPriority5GSevenData,
  getPriority5GStatus,
  getPriorityHistoryEverage,
  setPriority5GComment,
} from './bandSteering';
import { dayAndWeekday } from './dayLabel';
import { figureFaultsOf, figuresFor } from './groupRules';
import { trendOption } from './RateTrend';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);
/**
 * Set in `beforeAll`, so `pointsOf` can be called only inside a test.
 */
let hotel: NetworkRecord;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  hotel = await onSite(sim, 'harborview0001');
  // Turns the main device of the first LAN into a "DUX", the type by which a later test finds the
  // controller that stores the groups.
  const { devices, lans } = sim.world;
  Object.assign(devices.find(({ serialNumber }) => serialNumber === lans[0]?.mainSn) ?? {}, { productType: 'DUX' });
});
beforeEach(() => line.mend());

const pointsOf = async (fromNimbo: boolean, groups: BalanceGroup[] = [], editedGroup?: BalanceGroup) => {
  const { deviceList } = await readDevices({ network: hotel, fromNimbo });
  return accessPointsFor(deviceList, groups, editedGroup, fromNimbo);
};
/**
 * Uses the default figures for balancing by clients. Tests override single fields by spreading the
 * result.
 */
const groupOf = (points: Awaited<ReturnType<typeof pointsOf>>, groupName = 'Terraces'): BalanceGroup => ({
  groupName,
  ...figuresFor('sta_num'),
  deviceList: points.map(({ serialNumber, mac }) => ({ devSN: serialNumber, devMac: mac })),
});

test.each([true, false])('a group is stored by the controller (cloud: %p)', async (fromNimbo) => {
  const target = { network: hotel, fromNimbo };
  const points = await pointsOf(fromNimbo);
  // Later steps rely on exactly three points: two for the first group and a third one to add.
  expect(points.map(({ productClass }) => productClass)).toEqual(['HUX50', 'HUX50', 'HUX50']);
  const group = groupOf(points.slice(0, 2));
  await saveGroup(target, group);
  // The answer was lost, and the user tries again.
  await saveGroup(target, group);
  // Reads by the other way than the one used for writing, which shows that both reach the same
  // stored group. One entry also proves that the repeated save added nothing.
  expect(await readGroups({ network: hotel, fromNimbo: !fromNimbo })).toEqual([group]);
  // The name exists with other members, so this isn't a repeated save. Under the name "Others" the
  // next one fails for another reason: the second access point is already in "Terraces".
  await expect(saveGroup(target, groupOf(points.slice(1)))).rejects.toThrow('a group with this name');
  await expect(saveGroup(target, groupOf(points.slice(1), 'Others'))).rejects.toThrow('in the group “Terraces”');

  // A colleague adds the third one at the same time.
  const widerGroup = groupOf(points);
  await Promise.all([
    saveGroup(target, widerGroup, group),
    saveGroup(target, { ...group, accessDenial: '007' }, group),
  ]);
  // Both saves started from the same `group`. The result has the third member from one and the
  // changed figure from the other, so neither overwrote the other's work.
  expect(await readGroups(target)).toEqual([{ ...widerGroup, accessDenial: '007' }]);

  // An empty list of names must delete nothing.
  await deleteGroups(target, []);
  expect(await readGroups(target)).toHaveLength(1);
  await deleteGroups(target, ['Terraces']);
  expect(await readGroups(target)).toEqual([]);
  await expect(saveGroup(target, group, group)).rejects.toThrow('deleted meanwhile');
});

/** Cuts the connection after the write until the save gives up checking. */
const loseSight = async (work: () => Promise<unknown>) => {
  // Keeps the real function before the spy takes its place; calling `Date.now` inside the mock
  // would never end.
  const { now } = Date;
  let passed = 0;
  let isLost = false;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + passed);
  // Requests pass until the first PUT, whose answer is lost. After that each request is cut and
  // moves the clock on by 10000 ms, so the time limit for checking is reached without real
  // waiting.
  line.fault = ({ method }) => {
    if (isLost) passed += 10000;
    if (isLost) return 'cut';
    isLost = method === 'PUT';
    return isLost ? 'lost' : undefined;
  };
  await expect(withShortTimeouts(work)).rejects.toThrow("it can't be seen yet");
  clock.mockRestore();
  line.mend();
};

test('after a save without an answer, saving something else replaces it', async () => {
  const target = { network: hotel, fromNimbo: true };
  const points = await pointsOf(true);
  const allGroup = groupOf(points, 'Gardens');
  const addProgress = {};
  await loseSight(() => saveGroup(target, groupOf(points.slice(0, 2)), undefined, addProgress));
  // The lost save had stored "Terraces" with two of these points. With the same `addProgress` that
  // group is removed first; otherwise "Gardens" would be refused for sharing members with it.
  await saveGroup(target, allGroup, undefined, addProgress);
  expect(await readGroups(target)).toEqual([allGroup]);

  const editProgress = {};
  // The lost edit sets `startThr` to 9 and removes the first member.
  await loseSight(() =>
    saveGroup(target, { ...allGroup, startThr: '9', deviceList: allGroup.deviceList.slice(1) }, allGroup, editProgress),
  );
  // Here the edited group equals `before`, so merging alone would change nothing and leave the
  // lost edit in place. Only undoing that edit, known from `editProgress`, brings back the
  // threshold and the third member.
  await saveGroup(target, allGroup, allGroup, editProgress);
  expect(await readGroups(target)).toMatchObject([{ startThr: allGroup.startThr, deviceList: { length: 3 } }]);
  await deleteGroups(target, ['Gardens']);
});

test.each([true, false])('a group without a list of members has none (cloud: %p)', async (fromNimbo) => {
  const controller = sim.world.devices.find(({ productType }) => productType === 'DUX');
  // Removes `deviceList` altogether; an empty list would not test the case.
  const { deviceList: _, ...incompleteGroup } = groupOf([]);
  Object.assign(controller?.documents ?? {}, { ap_lb: { groupInfo: [incompleteGroup] } });
  expect(await readGroups({ network: hotel, fromNimbo })).toEqual([groupOf([])]);
});

test('members come first, then the access points without a group, then those of other groups', async () => {
  const device = (serialNumber: string, softwareVersion = 'AP_3.0(1)B32P1', productClass = 'HUX30') => ({
    ...{ serialNumber, softwareVersion, productClass, productType: 'HUX', devMode: 'AP', onlineStatus: 'ON' },
    mac: '001a.2b3c.4d5e',
    // The cloud may send null for a missing name.
    aliasName: null as never,
  });
  const member = (devSN: string) => ({ devSN, devMac: '00:00:00:00:00:01' });
  // "gone" is missing from the devices below, and "old" is there with build 31, just under the
  // lowest one that may be chosen.
  const editedGroup = { ...groupOf([]), deviceList: [member('gone'), member('old')] };
  const otherGroup = { ...groupOf([], 'Halls'), deviceList: [member('busy')] };
  const devices = [device('busy'), device('free'), device('old', 'AP_3.0(1)B31P9'), device('ceiling', '', 'KIV40')];
  const points = accessPointsFor(devices, [otherGroup, editedGroup], editedGroup, true);
  // "ceiling" is left out because its model doesn't start with "HUX". "free" comes before "busy",
  // although the devices arrive the other way round, because an empty group name sorts first.
  expect(points.map(({ serialNumber, isSupport, groupName }) => [serialNumber, isSupport, groupName])).toEqual([
    ['gone', false, 'Terraces'],
    ['old', false, 'Terraces'],
    ['free', true, ''],
    ['busy', true, 'Halls'],
  ]);
  expect(points[2]?.aliasName).toBe('');
  // The missing member keeps the address stored in the group, while those of present devices are
  // rewritten from the dotted form.
  expect(points.map(({ mac }) => mac).slice(0, 3)).toEqual([
    '00:00:00:00:00:01',
    '00:1A:2B:3C:4D:5E',
    '00:1A:2B:3C:4D:5E',
  ]);
});

// The first four rows sit on the limits of each mode and one step beyond them. The last two show
// the notation: leading zeros as in "007" are accepted, but a sign, a fraction, a space or an
// empty text is refused.
test.each([
  ['sta_num', '10', '20', '2', []],
  ['sta_num', '11', '21', '1', ['startThr', 'abs', 'accessDenial']],
  ['flow', '500', '1000', '1000', []],
  ['flow', '501', '1001', '1001', ['startThr', 'abs', 'accessDenial']],
  ['flow', '007', '+1', '', ['abs', 'accessDenial']],
  ['flow', '1.5', ' 1', '10', ['startThr', 'abs']],
])('%s from %s, difference %s, refusals %s', (mode, startThr, abs, accessDenial, wrong) => {
  expect(Object.keys(figureFaultsOf({ mode, startThr, abs, accessDenial }))).toEqual(wrong);
});

test('5 GHz is preferred, and after a week the user is asked once', async () => {
  // Eight days despite the name, so that a full week has surely passed.
  const week = 8 * 24 * 3600 * 1000;
  expect(await getPriority5Genable(hotel)).toMatchObject({ code: 0 });
  expect(await getPriority5GStatus(hotel)).toEqual({ code: 1 });
  // A lost answer still counts as success because the write took effect. A cut one never arrives,
  // so the second edit fails and the status stays at 0, the code for "on" here.
  line.fault = ({ method }) => (method === 'PUT' ? 'lost' : undefined);
  expect(await editPriority5GStatus(hotel, true)).toMatchObject({ success: true });
  line.fault = ({ method }) => (method === 'PUT' ? 'cut' : undefined);
  expect(await editPriority5GStatus(hotel, false)).toMatchObject({ success: false });
  line.mend();
  expect(await getPriority5GStatus(hotel)).toEqual({ code: 0 });
  expect(await getPriority5GComment(hotel)).toEqual({ code: 0 });
  const network = sim.world.networks.find(({ lnid }) => lnid === hotel.lnid);
  // Moves the start of steering back instead of waiting. The question then becomes due (code 1),
  // and storing an answer ends it.
  Object.assign(network?.documents ?? {}, { steeredSince: sim.world.clock.now() - week });
  expect(await getPriority5GComment(hotel)).toEqual({ code: 1 });
  expect(await setPriority5GComment(hotel, 2)).toMatchObject({ success: true });
  expect(await getPriority5GComment(hotel)).toEqual({ code: 0 });
  expect((await getPriority5GSevenData(hotel)).data).toHaveLength(7);
  expect((await getPriorityHistoryEverage(hotel)).data).toHaveLength(14);

  const unknownNetwork = { ...hotel, nimboGroupId: 1 };
  expect((await getPriority5Genable(unknownNetwork)).code).toBe(-1);
  expect(await getPriority5GStatus(unknownNetwork)).toMatchObject({ code: -1 });
  expect(await getPriorityHistoryEverage(unknownNetwork)).toMatchObject({
    success: false,
    msg: 'The network does not exist',
  });
  // A successful code without data must be reported as a failure too.
  line.fault = () => ({ code: 0, data: null });
  expect(await getPriorityHistoryEverage(hotel)).toMatchObject({ success: false });
});

test('the trend shows seven days at a time, in percent', () => {
  // Months count from 0, so 2 is March and the labels begin with "3-".
  const day = (index: number) => ({ create_time: new Date(2027, 2, index).getTime(), online_rate_7_day: 0.123 });
  const { dataZoom, series, xAxis } = trendOption([7, 8, 9, 10, 11, 12, 13, 14].map(day));
  // Eight days are one more than fit, so the window covers indexes 0 to 6. Two days, at the end of
  // this test, need no window.
  expect(dataZoom).toMatchObject([{ startValue: 0, endValue: 6 }]);
  expect([xAxis.data[0], series[0]?.data[0]]).toEqual([
    '3-7',
    { value: '12.30', label: { formatter: '12.30\u00a0%' } },
  ]);
  expect(dayAndWeekday(day(7).create_time)).toBe('3-7 Sun');
  expect(trendOption([7, 8].map(day)).dataZoom).toEqual([]);
});
