/*
 * Checks what an uploaded record contains, by sending changes to the simulator and reading back
 * what it stored. One base event is varied for each case, and each batch of uploads is taken out
 * before the next is sent. The last test covers the order in which an outbox delivers its posts.
 */
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { createOutbox } from './outbox';
import type { RoamingEvent } from './RoamingEvent';
import { _collectData, _collectDataRoamingCommon } from './upload';

const sim = useSimulator();
const network = () => ({ ...networkOf(sim, 'maplestreet001'), mainSsid: 'MapleStreet', nimboUserId: '7' });
/**
 * Empties the stored list in place, so each check sees only the uploads since the one before.
 */
const takeUploads = () => (sim.world.documents.roams as object[]).splice(0);

const event = (change: Partial<RoamingEvent> = {}): RoamingEvent => ({
  type: 'roaming',
  measureId: 'one',
  nextMoment: 5,
  prevFrequency: 2437,
  nextFrequency: 5955,
  directAP: { serial_num: 'B', product_class: 'KIV40' },
  roamingDataItem: { rssi_xData: [], rssi_yData: [-60, -61, -62, -63, -64, -65, -66, -47, -48, -49] },
  roamingPingItem: { ping_xData: [], ping_yData: [3, 3, 3, 3, 3, 3, 0, 0, 4] },
  rssi_xDataIndex: 6,
  timeStampCurrent: '10:00:00',
  packetLoss: 2,
  roamingTips: [
    { value: 'in time', isChecked: false },
    { value: 'late', isChecked: false },
  ],
  ...change,
});

const lateTip = { roamingTips: [{ value: 'late', isChecked: true }] };

test('a record holds the figures, or a comment or scan instead', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  // With index 0 there is no sample before the change, so the second record has no `preRssi`;
  // frequency 0 gives an empty band.
  expect(await _collectData(network(), [event(), event({ rssi_xDataIndex: 0, ...{ nextFrequency: 0 } })])).toEqual({
    code: 0,
    msg: '',
  });
  const [figures, scanFigures] = takeUploads();
  // Index 6 belongs to the old access point's lists, and the two RSSI figures are its neighbours,
  // samples 5 and 7. The new lists stop before sample 9, the last of the signal. The mean takes in
  // lost pings as 0: 22 / 9 = 2.44.
  expect(figures).toMatchObject({
    userId: expect.stringMatching(/^\d+$/),
    occurTime: 5,
    preSn: '',
    preRssi: -65,
    nextRssi: -47,
    preFrequency: '2.4G',
    nextFrequency: '5G',
    preRssiList: [-60, -61, -62, -63, -64, -65, -66],
    nextRssiList: [-47, -48],
    nextPingList: [0, 4],
    timeDelay: '2.44',
    ssidName: 'MapleStreet',
  });
  expect(scanFigures).toMatchObject({ nextFrequency: '' });
  expect(scanFigures).not.toHaveProperty('preRssi');

  const events = [event(lateTip), event({ scanRoamingData: [] }), event({ type: 'scan' })];
  await _collectData(network(), events);
  // The content is spread into the record last, so its last key shows which kind was chosen. An
  // empty scan list still counts as a scan.
  expect(takeUploads().map((record) => Object.entries(record).at(-1))).toEqual([
    ['roamComment', 'late'],
    ['scanRoamingData', []],
    ['scanRoamingData', ''],
  ]);
  // A named place takes precedence over a comment or scan, but not over the content of a record
  // that isn't of type "roaming".
  await _collectData(network(), events, { selectChannel: 'Hotel' });
  expect(takeUploads().map((record) => Object.keys(record).at(-1))).toEqual([
    'sceneType',
    'sceneType',
    'scanRoamingData',
  ]);

  // Only changes of type "roaming" are sent here, even without a comment. An empty `measureId` is
  // replaced by the serial number and the time.
  await _collectDataRoamingCommon(network(), [event({ ...lateTip, measureId: '' }), event(), event({ type: 'scan' })]);
  expect(takeUploads()).toMatchObject([
    { measureId: expect.stringMatching(/^B_\d+$/), roamComment: 'late' },
    { roamComment: '' },
  ]);
});

test('an upload that fails returns the reason', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  // Reading the serial number throws while the record is being built, which happens inside the
  // same `try` as the sending.
  const broken = event({ directAP: undefined });
  expect(await _collectData(network(), [broken])).toEqual({ code: -1, msg: '统计漫游数据错误' });
});

test('a comment that has been replaced is not sent again after the new one', async () => {
  const arrived: string[] = [];
  const outbox = createOutbox(10);
  // The first attempt returns -1 and a second would return 0, so a repeated attempt would show up
  // as another "old".
  outbox.post('comment', async () => ({ code: arrived.push('old') > 1 ? 0 : -1 }));
  outbox.post('comment', async () => ({ code: arrived.push('new') && 0 }));
  await outbox.finish(async () => ({ code: arrived.push('end') && 0 }));
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(arrived).toEqual(['old', 'new', 'end']);
});
