import { StatusBar } from 'react-native';
import type { NavRoute } from '#/core/navigation';
import { navChanged } from '#/core/store/slices';
import { store } from '#/core/store/store';
import { getgobackTargetPageKey, gobackAndSetStatusBar } from './goBack';
import { refreshFinDevice, refreshNetInfoDetail } from './refreshScreens';
import { _preIsHomeTab, getHomeTabIndex, getPopNum } from './spare';

const open = (...routes: (string | NavRoute)[]) =>
  store.dispatch(
    navChanged({
      index: routes.length - 1,
      routes: routes.map((r) => (typeof r === 'string' ? { routeName: r, key: `${r}-key` } : r)),
    }),
  );

test('the way back to a named screen', () => {
  open('HomeTabs', 'B', 'C', 'D');
  expect(['HomeTabs', 'B', 'D', 'X'].map(getgobackTargetPageKey)).toEqual(['B-key', 'C-key', '', '']);
  expect(['HomeTabs', 'B', 'D', 'X'].map(getPopNum)).toEqual([4, 3, 1, 0]);
  expect(_preIsHomeTab()).toBe(false);
  open('HomeTabs', 'B');
  expect(_preIsHomeTab()).toBe(true);
  open('Login');
  expect(_preIsHomeTab()).toBe(true);
});

test('the current tab, however deep it lies', () => {
  const tabs = { routeName: 'HomeTabs', index: 2, routes: [{}, {}, {}] };
  expect(getHomeTabIndex({ index: 0, routes: [tabs] })).toBe(2);
  expect(getHomeTabIndex({ index: 1, routes: [tabs] })).toBe(-1);
  expect(getHomeTabIndex({ index: 0, routes: [{ routeName: 'Login' }] })).toBe(-1);
  expect(getHomeTabIndex(null)).toBe(-1);
});

test('the status bar takes the colours of the screen that going back shows', () => {
  const setBarStyle = jest.spyOn(StatusBar, 'setBarStyle').mockImplementation();
  jest.spyOn(StatusBar, 'setBackgroundColor').mockImplementation();
  const barStyleAfterGoingBack = (name?: string) => {
    gobackAndSetStatusBar(name);
    return setBarStyle.mock.lastCall?.[0];
  };
  const dark = { routeName: 'Blue', params: { statusBarColor: '#174DB5' } };
  open(dark, 'B');
  expect(barStyleAfterGoingBack()).toBe('dark-content');
  expect(barStyleAfterGoingBack('Blue')).toBe('light-content');
  open('HomeTabs', dark, 'C');
  expect(barStyleAfterGoingBack()).toBe('light-content');
  expect(barStyleAfterGoingBack('HomeTabs')).toBe('dark-content');
});

test('open screens are refreshed', () => {
  const onRefreshFunc = jest.fn();
  open('HomeTabs', { routeName: 'NetInfoDetailTabs', params: { onRefreshFunc } }, 'FindNetTopo');
  refreshNetInfoDetail(false);
  refreshFinDevice('Lobby');
  expect(onRefreshFunc).not.toHaveBeenCalled();
  refreshNetInfoDetail(true);
  expect(onRefreshFunc).toHaveBeenCalledWith();
  open({ routeName: 'FindNetTopo3', params: { onRefreshFunc } });
  refreshFinDevice('Lobby');
  expect(onRefreshFunc).toHaveBeenCalledWith('Lobby');
});
