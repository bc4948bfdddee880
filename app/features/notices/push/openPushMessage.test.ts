import { createElement } from 'react';
import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { type NavState, navigateByName, push } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { configure, developmentSettings, settings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { askToSignIn } from '#/features/userCenter';
import { openLink } from '#/platform/links';
import { openPushMessage, setGlobleInitFinish } from './openPushMessage';

let mockFront = 'Login';
const mockNav = (): NavState => ({ index: 0, routes: [{ routeName: mockFront }] });
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  currentNav: () => mockNav(),
  navigateByName: jest.fn(() => true),
  push: jest.fn(),
}));
jest.mock('#/platform/links', () => ({ canOpenLink: async () => true, openLink: jest.fn(async () => {}) }));
jest.mock('#/features/userCenter', () => ({ askToSignIn: jest.fn() }));

const local = (pageName: string) => ({ openMode: 'local', pageName });
const signIn = () => store.dispatch(appActions.setNimboAuth({ userFlag: 'me', account: 'a@b.c', key: 'k/1' }));

beforeAll(() => {
  configure(developmentSettings('http://127.0.0.1:9'));
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(toast, 'show').mockImplementation();
  jest.useFakeTimers();
});
afterAll(() => jest.useRealTimers());
beforeEach(() => jest.clearAllMocks());

test('until the home page is ready, the first message waits, and then opens once', () => {
  signIn();
  openPushMessage(local('DiagnosisInfoListAll'));
  openPushMessage(local('UserBind'));
  jest.advanceTimersByTime(5000);
  expect(navigateByName).not.toHaveBeenCalled();
  mockFront = 'HomeTabs';
  setGlobleInitFinish();
  jest.advanceTimersByTime(500);
  expect(navigateByName).toHaveBeenCalledWith('DiagnosisInfoListAll');
  jest.advanceTimersByTime(5000);
  expect(navigateByName).toHaveBeenCalledTimes(1);
  expect(jest.getTimerCount()).toBe(0);
});

test('a user who is signed out is asked to sign in, and then sees the latest message', () => {
  store.dispatch(appActions.clearAccount());
  openPushMessage(local('Faq'));
  expect(navigateByName).toHaveBeenCalledWith('Faq');
  openPushMessage(local('ExampleNoticeCenter'));
  openPushMessage(local('UserBind'));
  jest.advanceTimersByTime(5000);
  expect(askToSignIn).toHaveBeenCalledTimes(1);
  mockFront = 'Login';
  signIn();
  jest.advanceTimersByTime(500);
  expect(navigateByName).toHaveBeenCalledTimes(1);
  mockFront = 'HomeTabs';
  jest.advanceTimersByTime(500);
  expect(jest.mocked(navigateByName).mock.calls).toEqual([['Faq'], ['UserBind']]);
});

test('a user whose login has ended on the page of a project is asked to sign in there', () => {
  store.dispatch(appActions.clearAccount());
  mockFront = 'NetInfoDetailTabs';
  openPushMessage(local('UserBind'));
  jest.advanceTimersByTime(1000);
  expect(askToSignIn).toHaveBeenCalledTimes(1);
  mockFront = 'Login';
  jest.advanceTimersByTime(500);
  signIn();
  jest.advanceTimersByTime(500);
  expect(navigateByName).not.toHaveBeenCalled();
  mockFront = 'MSEdit';
  jest.advanceTimersByTime(500);
  expect(navigateByName).toHaveBeenCalledWith('UserBind');
});

test.each([
  ['cancels', () => jest.mocked(askToSignIn).mock.lastCall?.[2]?.()],
  [
    'comes back without a login',
    () => {
      for (mockFront of ['Login', 'HomeTabs']) jest.advanceTimersByTime(500);
    },
  ],
])('a user who %s has declined the message: it doesn’t open after a later login', (_, decline) => {
  store.dispatch(appActions.clearAccount());
  openPushMessage(local('UserBind'));
  jest.advanceTimersByTime(1000);
  decline();
  signIn();
  jest.advanceTimersByTime(5000);
  expect(navigateByName).not.toHaveBeenCalled();
  expect(jest.getTimerCount()).toBe(0);
});

test('a message closes open questions, and opens without a current network', () => {
  signIn();
  const onPress = jest.fn();
  overlays.show({ kind: 'password', title: 'Password', answer: () => {} });
  ask({ buttons: [{ text: 'no', onPress }, { text: 'yes' }] });
  openPushMessage(local('ExampleNoticeCenter'));
  expect([overlays.list(), onPress.mock.calls]).toEqual([[], [[]]]);
  expect(navigateByName).toHaveBeenCalledWith('DiagnosisInfoListAll');

  // A window with a sheet above it, as when a number is asked for.
  const render = () => createElement('div');
  overlays.show({ kind: 'element', render });
  const sheet = overlays.show({ kind: 'element', render, onBack: () => true });
  openPushMessage(local('About'));
  expect(overlays.list()).toHaveLength(1);
  sheet.close();
  expect(overlays.list()).toEqual([]);
});

test('only pages of the cloud get the login, and only pages of the web open', async () => {
  signIn();
  const own = settings.endpoints.nimbo4;
  const login = 'userFlag=me&accountId=a%40b.c&accessKey=k%2F1';
  const cases: [string, string | undefined][] = [
    [`${own}/news`, `${own}/news?${login}`],
    [`${own}/news?userFlag=`, `${own}/news?userFlag=&${login}`],
    ['https://example.com/news?a=1', 'https://example.com/news?a=1'],
    [`https://example.com/${own}`, `https://example.com/${own}`],
    ['javascript:alert(1)', undefined],
    ['intent://pay', undefined],
  ];
  for (const [pageName, url] of cases) {
    jest.clearAllMocks();
    openPushMessage({ openMode: 'webview', pageName });
    openPushMessage({ openMode: 'outer', pageName });
    await Promise.resolve();
    expect(jest.mocked(push).mock.calls.map(([, params]) => params)).toEqual(
      url ? [{ title: expect.any(String), key: 'msg', url }] : [],
    );
    expect(jest.mocked(openLink).mock.calls).toEqual(url ? [[url]] : []);
  }
  openPushMessage(local('PoeJump'));
  expect(navigateByName).not.toHaveBeenCalled();
  expect(toast.show).toHaveBeenCalled();
});
