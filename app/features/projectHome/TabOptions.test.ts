import { renderHook } from '@testing-library/react-native';
import { Platform } from 'react-native';
import { configure } from '#/core/settings';
import { TabOptions, type TabProps, useTabBarLook } from './TabOptions';

jest.mock('#/features/account', () => ({}));

const optionsOf = (name: string, params: object = {}, badgeText = '', setParams = jest.fn()) => {
  const tab: TabProps = { route: { key: 'a', name, params }, navigation: { setParams } };
  return TabOptions('Label', 'neirong', 'neirong', '', '', 'Title', tab, badgeText);
};
/** Returns whether the badge and the red dot are shown. */
const marks = (options: ReturnType<typeof optionsOf>, focused: boolean) => {
  const { children } = options.tabBarIcon({ focused }).props as { children: unknown[] };
  return children.slice(1).map(Boolean);
};

beforeAll(() => void configure({ edition: 'intl' }));

test.each<[object, boolean, boolean[]]>([
  [{ showRedDot: false }, true, [true, false]],
  [{ showRedDot: false }, false, [false, false]],
  [{ showRedDot: false, network: { totalSwitch: 1 } }, false, [true, false]],
  [{ showRedDot: false, network: { totalSwitch: 1 }, isHiddenBadge: true }, true, [false, false]],
  [{}, false, [false, true]],
  [{}, true, [true, false]],
])('%j, in front: %s', (params, focused, expected) => {
  expect(marks(optionsOf('Discovery', params, '3'), focused)).toEqual(expected);
});

test('the bar hides on the pages of a network unless they ask for it', () => {
  const names = ['Project', 'InternetTab', 'InternetTabLocal'];
  expect(names.map((name) => optionsOf(name).tabBarVisible)).toEqual([true, false, false]);
  expect(optionsOf('InternetTab', { isShowTabBar: true }).tabBarVisible).toBe(true);
});

test('a press takes the red dot away, and renews the product tab', () => {
  const setParams = jest.fn();
  optionsOf('Discovery', {}, '', setParams).tabBarOnPress();
  expect(setParams).toHaveBeenCalledWith({ showRedDot: false });
  const refresh = jest.fn();
  optionsOf('Create', { refresh }).tabBarOnPress();
  expect(refresh).toHaveBeenCalled();
});

test('in a browser the chosen tab stays displayed below another screen, as when the window is turned', () => {
  jest.replaceProperty(Platform, 'OS', 'web');
  const { result } = renderHook(() => useTabBarLook(['Projects', 'Me']));
  const routes = [{ key: 'Project' }, { key: 'UserCenter' }];
  const navigation = { isFocused: () => false, getState: () => ({ index: 1, routes }) };
  const hidden = expect.objectContaining({ display: 'none' });
  const pages = routes.map((route) => result.current({ route, navigation }).sceneStyle);
  expect(pages).toEqual([hidden, expect.not.objectContaining({ display: 'none' })]);
});
