import { getConnectTime, getMbps } from './linkFigures';
import { getNoiseChannelUtil } from './noiseChannelUtil';
import { portFaceOf } from './portFace';
import { placeAcPorts, placeSwitchPorts } from './portPlaces';

test('rates and times of a wireless link', () => {
  expect([100, 128, 128 * 1024].map(getMbps)).toEqual(['800\u00a0bps', '1.0\u00a0Kbps', '1.0\u00a0Mbps']);
  expect([59, 61, 3661, 90061].map(getConnectTime)).toEqual(['59 s', '1 min 1 s', '1 h 1 min', '1 d 1 h 1 min']);
});

test.each([
  ['null,-90', '30,null', { noise: [undefined, -90], channelUtil: [30, undefined] }],
  ['-92', '36', { noise: [-92], channelUtil: [36] }],
  ['-92,-95', '36', {}],
  ['-92,-95,-95', '36,85,20', {}],
  [undefined, '36', {}],
])('a device that reports noise %p and use %p', (channf, chutil, known) => {
  expect(getNoiseChannelUtil({ channf, chutil })).toEqual(known);
});

test.each([
  [{}, 'fast', []],
  [{ speed: '100M', poeStatus: 'On' }, 'slow', ['gongdian']],
  [{ isBlock: undefined }, 'fault', ['huanlu1']],
  [{ isBlock: 'TRUE', isUplink: 'true' }, 'fast', ['shanglian']],
  [{ enable: 'false', isBlock: 'TRUE', poeStatus: 'On' }, 'off', ['gongdian']],
  [{ status: 'Down' }, 'free', []],
  [{ status: 'Dormant' }, 'fault', []],
  [{ status: undefined }, 'fault', []],
  [{ mediumType: 'Fiber', speed: '100M', poeStatus: 'On' }, 'fast', []],
])('a listed port with %o is %s', (fields, state, marks) => {
  const port = { enable: 'true', status: 'Up', speed: '1000M', mediumType: 'Copper', isBlock: 'FALSE', ...fields };
  const face = portFaceOf(port);
  expect([face.state, face.marks.map(({ mark }) => mark)]).toEqual([state, marks]);
});

test("an access controller's ports are found by their names", () => {
  const fibre = { name: 'TenGigabitEthernet 1/0/25', mediumType: 'Fiber' };
  const layout = { ports: [[{ type: 'Gi', port: 3 }, null, { type: 'Te', port: '25F' }]] };
  expect(placeAcPorts(layout, [fibre])).toEqual([
    [
      { label: '3', port: expect.objectContaining({ status: 'Down', mediumType: 'Copper' }) },
      null,
      { label: '25F', port: fibre },
    ],
  ]);
});

test("a switch's ports are found by their numbers; a missing one doesn't move the others", () => {
  const fibre = { order: '25', mediumType: 'Fiber' };
  const labels = (row: string[]) => placeSwitchPorts({ ports: [row] }, [fibre])[0]?.map((socket) => socket?.port);
  const unlisted = { enable: 'false', mediumType: 'Copper' };
  expect(labels(['Gi5', 'Gi25', 'Gi26'])).toEqual([unlisted, fibre, unlisted]);
  expect(labels(['Gi25', 'Gi25F', 'Gi26'])).toEqual([undefined, fibre, unlisted]);
});
