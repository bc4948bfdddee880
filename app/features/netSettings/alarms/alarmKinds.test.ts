/*
 * Checks how `alarmKindsOf` groups single types: 7003 on and 7004 off make one kind that is
 * `partly` on, while 8003, which no kind lists, ends up in `other`.
 */
import { alarmKindsOf } from './alarmKinds';

const set = (warnType: number, warnEnable: boolean) => ({
  warnType,
  warnEnable,
  warnWxEnable: false,
  warnEmailEnable: false,
});

test('types of one matter are one switch, and those without a name stay reachable', () => {
  expect(
    alarmKindsOf([set(7003, true), set(7004, false), set(1001, true), set(12042, false), set(8003, true)]),
  ).toEqual([
    { name: 'offline', types: [1001], state: 'on' },
    { name: 'switches', types: [7003, 7004], state: 'partly' },
    { name: 'dhcp', types: [12042], state: 'off' },
    { name: 'other', types: [8003], state: 'on' },
  ]);
});
