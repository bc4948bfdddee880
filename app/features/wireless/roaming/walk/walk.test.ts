/*
 * Runs whole walks against a simulated building, where the phone is moved between access points
 * and the recorded changes and uploads are compared with what happened there. The simulated world
 * is shared by the tests, so a test that alters a password or the phone's position has to leave it
 * usable for the next. Walks run in real time, and the tests poll their state until the expected
 * change appears. The password check and the naming of bands are tested directly, without a walk.
 */
import { networkOf, signIn } from '#/model/signIn.fixture';
import { wifi } from '#/platform/wifi';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../../simulator/air';
import { startWalk as carry } from '../../../../../simulator/walk';
import { getDevInfoNetRoaming, setFrequency } from './accessPoints';
import { createWalk, type Walk } from './createWalk';
import type { RoamingEvent } from './RoamingEvent';

const sim = useSimulator();
const points = () => sim.world.devices.filter(({ lanId, radios }) => lanId === 'office' && radios.length);
const sns = () => points().map(({ serialNumber }) => serialNumber);
/**
 * The route has a single access point, so the phone stays there.
 */
const standAt = (index: number) => {
  for (const phone of sim.world.phones.values()) carry(sim.world, phone, sns().slice(index, index + 1));
};
const network = () => ({
  ...networkOf(sim, 'maplestreet001'),
  mainSsid: 'MapleStreet',
  kestroPassword: 'Network-2026',
});
/**
 * Counts the sessions on all access points; an unchanged sum means that no login was added.
 */
const logins = () => points().reduce((sum, { sessions }) => sum + sessions.size, 0);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await wifi.getSSID();
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, 'MapleStreet', 'Maple-2026');
  standAt(0);
});

let walk: Walk;
// Also runs after tests that closed their walk themselves or created none, so `close` is called
// repeatedly on the same walk.
afterEach(() => walk?.close());

/**
 * Waits up to 200 times 50 ms, about ten seconds, and then fails. The condition is evaluated once
 * more at the end, so it must still hold then.
 */
const until = async (isDone: () => boolean) => {
  for (let tries = 0; tries < 200 && !isDone(); tries++) await new Promise((resolve) => setTimeout(resolve, 50));
  expect(isDone()).toBe(true);
};

test('the password only goes to access points of the network', async () => {
  const before = logins();
  const otherNetwork = { ...network(), nimboGroupId: networkOf(sim, 'harborview0001').nimboGroupId };
  expect(await getDevInfoNetRoaming(otherNetwork, false)).toMatchObject({ directAP: '', txpower24Value: '' });
  expect(await getDevInfoNetRoaming({ ...network(), mainSsid: 'Other' }, false)).toMatchObject({ directAP: '' });
  expect(logins()).toBe(before);
  // The unchanged network does find the access point, so the empty results above come from the
  // changed group and SSID.
  expect(await getDevInfoNetRoaming(network(), false)).toMatchObject({
    directAP: { serial_num: sns()[0] },
    coverage24Value: '100',
    devRespRssi5Value: '-95',
  });
});

test('a password that one access point refuses is still tried at the next', async () => {
  const [firstDevice] = points();
  if (firstDevice) firstDevice.password = 'Another-2026';
  // Both calls get the same object, so a refusal remembered for the whole network would make the
  // second one fail.
  const networkWithPassword = { ...network(), kestroPassword: 'Network-2026' };
  expect(await getDevInfoNetRoaming(networkWithPassword, false)).toMatchObject({ directAP: '' });
  standAt(1);
  expect(await getDevInfoNetRoaming(networkWithPassword, false)).toMatchObject({ directAP: { serial_num: sns()[1] } });
  // Later tests expect the first access point to accept the network's password again.
  if (firstDevice) firstDevice.password = 'Network-2026';
  standAt(0);
});

test('each change is recorded with both access points; scans, comments and failed uploads are kept', async () => {
  walk = createWalk(network(), { sample: 40, retry: 10, unknown: 100 });
  walk.start();
  // `windowAround` returns nothing for five samples or fewer, so the phone moves only after at
  // least nine.
  await until(() => walk.get().signal.values.length > 8);
  expect(walk.get().point).toMatchObject({ serial_num: sns()[0] });

  sim.world.documents.roamsFail = true;
  standAt(1);
  await until(() => walk.get().history.length === 1);
  const [firstChange] = walk.get().history as [RoamingEvent];
  expect(firstChange).toMatchObject({ preDirectAP: { serial_num: sns()[0] }, directAP: { serial_num: sns()[1] } });
  // Not awaited yet, so that the tag is set while the scan is running. The change must end up with
  // both, neither update overwriting the other.
  const scanning = walk.addScan();
  walk.setTip(firstChange, 1);
  expect(await scanning).toBe(true);
  expect(walk.get().history).toMatchObject([
    { scanRoamingData: [{ SSID: 'MapleStreet' }, {}], roamingTips: [{}, { isChecked: true }] },
  ]);

  await new Promise((resolve) => setTimeout(resolve, 200));
  // Replacing the documents removes the failure switch along with the stored uploads, so whatever
  // is found afterwards was sent from here on.
  sim.world.documents = {};
  walk.pause();
  await walk.send({ selectChannel: 'Hotel' });
  const { roams } = sim.world.documents;
  expect(roams.at(-1)).toMatchObject({ sceneType: 'Hotel' });
  // A record holds one kind of content, so the figures, the scan and the comment of the same
  // change arrive as separate uploads.
  for (const upload of [
    { nextSn: sns()[1] },
    { scanRoamingData: expect.anything() },
    { roamComment: 'Held on too long' },
  ])
    expect(roams).toContainEqual(expect.objectContaining(upload));
});

test('an access point that the cloud names late gets its name in earlier changes', async () => {
  const unknownNetwork = { ...network(), nimboGroupId: 0 };
  standAt(0);
  walk = createWalk(unknownNetwork, { sample: 40, retry: 10, unknown: 100 });
  walk.start();
  await until(() => walk.get().signal.values.length > 8);
  standAt(1);
  await until(() => walk.get().history.length === 1);
  expect(walk.get().history[0]?.directAP.serial_num).toBe('');
  // The object is changed in place because the walk was created with it. Once the access point is
  // identified, its name has to reach the change already recorded with an empty serial number.
  unknownNetwork.nimboGroupId = network().nimboGroupId ?? 0;
  await until(() => walk.get().history[0]?.directAP.serial_num === sns()[1]);
  walk.close();
});

test('pings count as lost while the phone is on no Wi-Fi, though it reaches the Internet', async () => {
  walk = createWalk(network(), { sample: 40, retry: 10, unknown: 100 });
  for (const phone of sim.world.phones.values()) carry(sim.world, phone, sns().slice(0, 2), 3, 0.5);
  walk.start();
  await until(() => walk.get().history.length === 1);
  // Without Wi-Fi, `readPhone` reports a delay of -1 even if a ping got through, and `pingValue`
  // turns that into 0, which counts as lost.
  expect(walk.get().history[0]?.packetLoss).toBeGreaterThan(2);
  standAt(0);
});

test('started twice, it measures once, and not at all after its page has closed', async () => {
  const countSamples = () => walk.get().signal.values.length;
  const wait = (duration: number) => new Promise((resolve) => setTimeout(resolve, duration));
  walk = createWalk(network(), { sample: 100, retry: 10, unknown: 100 });
  walk.start();
  walk.start();
  await until(() => countSamples() > 0);
  walk.pause();
  // Lets a sample that is already under way arrive before counting. A second loop left over from
  // the double start would add samples during the next wait.
  await wait(150);
  const before = countSamples();
  await wait(300);
  expect(countSamples()).toBe(before);

  walk.close();
  walk.start();
  expect(walk.get().isPaused).toBe(true);
});

// Where the name is empty, `radioOf` returns empty settings. At 5955 MHz a change therefore has no
// power, coverage or threshold, while the upload goes by the first digit and reports "5G".
test.each([
  [2412, '2.4G'],
  [5180, '5G'],
  [2400, ''],
  [2500, ''],
  [4900, ''],
  [5900, ''],
  [5955, ''],
])('%d MHz is the band "%s"', (frequency, band) => {
  expect(setFrequency(frequency)).toBe(band);
});
