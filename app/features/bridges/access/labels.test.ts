import { getFlowRate } from '#/core/helpers/rates';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { checkEditPykDeviceName, getGroupName, getPykDeviceHostName } from './bridgeNames';
import { getConnectTime } from './topology/figures';
import { linkPath } from './topology/linkPath';

const bridge = (role: string, hostname?: string) =>
  ({ role, hostname, dev_type: 'PYK50', mac: '16:b9:60:00:6e:10' }) as WdsPairDevice;

test('bridges and pairs without a name of their own can be told apart', () => {
  expect(
    [bridge('ap', 'Gate'), bridge('ap', 'TOLVAR'), bridge('ap')].map((otherBridge) =>
      getPykDeviceHostName(otherBridge),
    ),
  ).toEqual(['Gate', 'PYK50 6E10', 'PYK50 6E10']);
  const groups = [[bridge('cpe', 'Crane'), bridge('AP', 'Gate')], [bridge('cpe', 'Crane')], [bridge('ap')], []];
  expect(groups.map((group, index) => getGroupName(group, `${index}`))).toEqual(['Gate', 'Crane', 'Link 3', 'Link 4']);
  expect(['Crane 2', ' ', 'a<b', 'a'.repeat(33)].map((name) => !checkEditPykDeviceName(name))).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

test('times and rates', () => {
  const times = [59, 60, 3600].map(getConnectTime).map(({ value, unit }) => value + unit);
  expect(times).toEqual(['59s', '1.0m', '1.0h']);
  expect([100, 128, 128 * 1024].map(getFlowRate)).toEqual(['800\u00a0bps', '1.0\u00a0Kbps', '1.0\u00a0Mbps']);
});

test('a link turns up, down or not at all', () => {
  expect([80, 20, 140].map((to) => linkPath(80, to, 28))).toEqual([
    'M0 80 H28',
    'M0 80 Q12 80 12 72 V28 Q12 20 20 20 H28',
    'M0 80 Q12 80 12 88 V132 Q12 140 20 140 H28',
  ]);
});
