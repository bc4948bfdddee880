import { useOddDevice } from '../oddDevice.fixture';
import { getRssiQuality, getWdsListInfo, getWdsListInfoLite } from './bridgePairs';

const device = useOddDevice();
const answer = (data: unknown) => {
  device.answers = [{ code: 0, data }];
};

test('signals are graded', () => {
  expect([-73, -72, -66, -65].map(getRssiQuality)).toEqual(['bad', 'good', 'good', 'best']);
});

test("pairs with problems come first, but the connected bridge's pair before all", async () => {
  const end = (sn: string, rl: string, rs?: string | number, ct?: number) => ({ sn, rl, rs, ct, nid: '0', ch: '' });
  const pairs = [
    [end('sound cpe', 'CPE', '-60', 120), end('sound ap', 'AP', '-80')],
    [end('unmeasured ap', 'ap'), end('unmeasured cpe', 'cpe', 0)],
    [end('weak ap', 'ap'), end('weak 1', 'cpe', -80, 60), end('weak 2', 'cpe', -70, 3600)],
    [end('alone', 'cpe', -40)],
    [end('own ap', 'ap'), end('own cpe', 'cpe', -73)],
  ];
  // Some firmware sends the list as text.
  answer(JSON.stringify({ list_all: pairs.map((list_pair) => ({ list_pair })) }));
  const { wdsList = [], totalNum } = await getWdsListInfoLite(device.url, 's1', 'own cpe');
  expect(totalNum).toBe(10);
  const pairsInOrder = wdsList.map(({ list_pair: { deviceList, rssiQuality, warnLevel } }) => [
    deviceList.map(({ sn }) => sn).join(', '),
    rssiQuality,
    warnLevel,
  ]);
  expect(pairsInOrder).toEqual([
    ['own ap, own cpe', 'bad', 1],
    ['alone', 'bad', 2],
    ['weak ap, weak 1, weak 2', 'bad', 3],
    ['sound ap, sound cpe', 'best', 100],
    ['unmeasured ap, unmeasured cpe', 'best', 100],
  ]);
  const hourAgo = Date.now() - 3600000;
  expect(new Date(wdsList[2]?.list_pair.createTime ?? '').getTime()).toBeCloseTo(hourAgo, -6);
});

test('an empty list is a success, a missing list is a failure', async () => {
  answer({ list_all: [] });
  expect(await getWdsListInfoLite(device.url, 's1')).toEqual({ code: 0, wdsList: [], totalNum: 0 });
  answer({});
  expect(await getWdsListInfoLite(device.url, 's1')).toMatchObject({ code: -2 });
  answer('');
  expect(await getWdsListInfo(device.url, 's1')).toMatchObject({ code: -2 });
  device.answers = [{ code: 2, error: 'session' }];
  expect(await getWdsListInfo(device.url, 's1')).toMatchObject({ code: -1, msg: expect.stringContaining('ended') });
});
