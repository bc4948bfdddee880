/*
 * Checks what a home says about its troubles, through the rendered HomeTrouble and OffHours and
 * the plain results of homeStatusOf and routerTroubleOf. The tests build partial records, cast to
 * NetworkRecord. Where a router is away on purpose, noteSentAway or noteRestart has to come first,
 * and the view or state is read afterwards. Expected texts go through I18n.t, so they hold in
 * whichever language is active.
 */
import { render, screen } from '@testing-library/react-native';
import type { WeekSchedule } from '#/core/helpers/weekday';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { noteRestart, noteSentAway } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { routerTroubleOf } from '../../shared/routerTrouble';
import { HomeTrouble } from './HomeTrouble';
import { homeStatusOf } from './homeStatusOf';
import OffHours from './OffHours';

// No installation is pending in these tests, so a restart or update comes only from what a test
// notes itself.
jest.mock('#/features/upgrade', () => ({ useInstallation: () => ({ isPending: false }) }));
/**
 * Jest lifts jest.mock above the imports and lets its factory use an outer variable only if the
 * name starts with "mock". The hook reads it at each call, so a test can set it just before it
 * renders.
 */
let mockTime: WeekSchedule | undefined;
jest.mock('../../scene/health/healthTimes', () => ({ useHealthTimes: () => ({ data: { time: mockTime } }) }));

test.each([
  ['ROUTER', 'home.offlineHelp', 'createNet.networkType'],
  // The Wi-Fi that it takes its Internet from may have another password by now.
  ['wirelessBridge', 'home.upstreamHelp', 'createNet.wirelessBridge'],
])('a home whose router (%s) is offline shows what may have changed', (devMode, help, way) => {
  const masterList = [{ serialNumber: 'A', onlineStatus: 'OFF', devMode }];
  render(<HomeTrouble home={{ lnid: 'home', masterList } as NetworkRecord} onRetry={() => {}} />);
  expect(screen.getByText(I18n.t(help))).toBeTruthy();
  expect(screen.getByText(I18n.t(way))).toBeTruthy();
});

/**
 * One product type with a single device: types(1) gives 1 online and 0 offline, types(0) gives 0
 * and 1.
 */
const types = (onlineCount: number) => [
  { productType: 'WIM', iconName: '', onlineCount, offlineCount: 1 - onlineCount, totalCount: 1 },
];

test('a home that its owner has restarted shows no fault', () => {
  const home = { lnid: 'restarted', masterList: [{ serialNumber: 'A', onlineStatus: 'OFF' }] } as NetworkRecord;
  // The note is made while the counts still have the router online; only then do they drop to 0.
  noteSentAway({ ...home, productTypeCountList: types(1) }, 'restarting');
  Object.assign(home, { productTypeCountList: types(0) });
  render(<HomeTrouble home={home} onRetry={() => {}} />);
  expect(screen.getByText(I18n.t('devDetail.restartingText'))).toBeTruthy();
  // queryByText returns null for a missing text, where getByText would throw.
  expect(screen.queryByText(I18n.t('createNet.networkType'))).toBeNull();
  // The other tabs say it, too.
  expect(routerTroubleOf(home)).toBe(I18n.t('devDetail.restartingText'));
});

test('while its router installs firmware, all tabs of a home say so', () => {
  const home = { lnid: 'updated', masterList: [{ serialNumber: 'A', onlineStatus: 'OFF' }] } as NetworkRecord;
  noteSentAway({ ...home, productTypeCountList: types(1) }, 'updating');
  const updatedHome = { ...home, productTypeCountList: types(0) };
  // With 0 of 1 online the state would be "device offline", but homeStatusOf asks whyAway before
  // it looks at onlineCount. The empty data object is truthy, so the record counts as read.
  expect(homeStatusOf(updatedHome, { isError: false, data: {} }).text).toBe(I18n.t('projectV2.updating'));
  expect(routerTroubleOf(updatedHome)).toBe(I18n.t('deviceUpdate.keepPower'));
});

test.each([
  ['a family Wi-Fi without a password', { wlanId: 1, encryptionMode: 'open' }, 'home.openWifi'],
  [
    'a family Wi-Fi that is open but off',
    { wlanId: 1, encryptionMode: 'open', enable: 'false' },
    'project.netStateNormal',
  ],
  ['a guest Wi-Fi without a password', { wlanId: 7, encryptionMode: 'open' }, 'project.netStateNormal'],
  [
    'a password that can’t be read now',
    { wlanId: 1, encryptionMode: 'wpa2-psk', password: '' },
    'project.netStateNormal',
  ],
])('the state of a home with %s', (_, wifi, state) => {
  // With 1 of 1 online, neither the offline nor the partly online state applies, so the Wi-Fi
  // decides the result.
  const productTypeCountList = [{ productType: 'WIM', onlineCount: 1, offlineCount: 0, totalCount: 1 }];
  const home = { lnid: 'open', productTypeCountList, ssidList: [{ ssidName: '@Tolvar-m1', ...wifi }] } as NetworkRecord;
  expect(homeStatusOf(home, { isError: false, data: {} }).text).toBe(I18n.t(state));
});

test('a home names an offline router once the restarted one is back', () => {
  const study = { serialNumber: 'STUDY', aliasName: 'Study', onlineStatus: 'OFF' } as DeviceRecord;
  const others = ['ATTIC', 'HALL'].map((serialNumber) => ({
    serialNumber,
    aliasName: serialNumber,
    onlineStatus: 'ON',
  }));
  // ATTIC alone is in masterList and stays online, so both troubles concern devices further down
  // the home.
  const home = { lnid: 'one', masterList: others.slice(0, 1), deviceList: [study, ...others] } as NetworkRecord;
  noteRestart(home, study);
  const { rerender } = render(<HomeTrouble home={home} onRetry={() => {}} />);
  expect(screen.getByText(I18n.t('devDetail.restartingText'))).toBeTruthy();
  study.onlineStatus = 'ON';
  // The arrays share their device objects, so this also turns HALL off in home.deviceList.
  Object.assign(others[1] ?? {}, { onlineStatus: 'OFF' });
  rerender(<HomeTrouble home={{ ...home }} onRetry={() => {}} />);
  expect(screen.getByText(I18n.t('home.oneAway', { name: 'HALL' }))).toBeTruthy();
});

test('a home without clients says that its schedule has the Wi-Fi off at this hour', () => {
  const always: [string, string][] = [['00:00', '23:59']];
  const week = { mon: always, tue: always, wed: always, thu: always, fri: always, sat: always, sun: always };
  const text = I18n.t('healtMode.offNowByHours', { name: I18n.t('healtMode.title') });
  const isTold = (time?: WeekSchedule) => {
    mockTime = time;
    render(<OffHours home={{ lnid: 'home', timezoneConfigId: 1 }} />);
    return !!screen.queryByText(text);
  };
  // Without a schedule nothing is told. The full week has the Wi-Fi on around the clock, while {}
  // has no hours for any day, so it is off whenever the test runs.
  expect([isTold(), isTold(week), isTold({})]).toEqual([false, false, true]);
});
