import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { withLevel, withMembers } from './groups';
import { readGroups } from './readGroups';
import { readRoamOptimize, readSending, sendRoamOptimize, switchRoamOptimize } from './service';

const sim = useSimulator({ speed: 50 });
const hotel = () => networkOf(sim, 'harborview0001');

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

test('another kind of place brings its own groups', async () => {
  const homeGroups = await readGroups(hotel(), { sceneType: 'home', selectType: 'area', isEdit: true });
  expect(homeGroups).toMatchObject({
    selectType: 'mounting',
    groups: { ceiling: { levelData: { 10: expect.any(String) } } },
  });
});

test('settings reach the access points that are online, and stay when they are switched off', async () => {
  const { enable, apList } = await readRoamOptimize(hotel());
  expect(enable).toBe(false);
  const [first, second] = apList.map(({ serialNumber }) => serialNumber) as [string, string];
  const offlineDevice = sim.world.devices.find(({ serialNumber }) => serialNumber === second);
  if (offlineDevice) offlineDevice.status = 'OFF';
  const clock = jest.spyOn(sim.world.clock, 'now').mockReturnValue(Date.now());
  await sendRoamOptimize(hotel(), 'hotel', 'area', withMembers(apList, 'open', [first, second]));
  expect(await readSending(hotel())).toMatchObject({ isRunning: true });
  clock.mockReturnValue(Date.now() + 60000);
  expect(await readSending(hotel())).toMatchObject({ isRunning: false, list: [{ state: 'OK' }, { state: 'FAILED' }] });

  await switchRoamOptimize(hotel(), false);
  const current = await readRoamOptimize(hotel());
  expect(current).toMatchObject({ enable: true, isOpen: false, scene: 'hotel' });
  expect(current.apList.filter(({ optimizeLevel }) => optimizeLevel === 10)).toHaveLength(2);
});

test('an access point that could not be chosen any more stays in its group', async () => {
  const points = (await readRoamOptimize(hotel())).apList;
  const [first, second] = points.map(({ serialNumber }) => serialNumber) as [string, string];
  await sendRoamOptimize(hotel(), 'hotel', 'area', withMembers(points, 'open', [first, second]));
  const otherDevice = sim.world.devices.find(({ serialNumber }) => serialNumber === second);
  if (otherDevice) otherDevice.productType = 'HUX';
  store.dispatch(appActions.clearCloudDeviceList());

  const before = await readRoamOptimize(hotel());
  await sendRoamOptimize(hotel(), 'hotel', 'area', withLevel(before.apList, 'open', 3), before);
  expect((await readRoamOptimize(hotel())).list).toMatchObject([{ sn: first, level: 3 }, { sn: second }]);
});

test('settings that another user has changed meanwhile are overwritten only by a second try', async () => {
  const before = await readRoamOptimize(hotel());
  const send = (level: number, seenSettings = before) =>
    sendRoamOptimize(hotel(), 'hotel', 'area', withLevel(before.apList, 'open', level), seenSettings);
  await send(7, { ...before });
  await expect(send(5)).rejects.toThrow('have changed');
  // To send the same settings again does no harm.
  await send(7);
  expect((await readRoamOptimize(hotel())).list).toMatchObject([{ level: 7 }, { level: 7 }]);
  await send(5);
  expect((await readRoamOptimize(hotel())).list).toMatchObject([{ level: 5 }, { level: 5 }]);
});
