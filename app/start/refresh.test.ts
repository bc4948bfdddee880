import { commonDelay } from '#/core/helpers/time';
import { configure, type Edition } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { endLogin } from '#/features/account/shared/session';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { clipboard } from '#/platform/clipboard';
import { useSimulator } from '#/testing/simulator';
import { onFront, refreshPage } from './refresh';

const line = useFaultyLine(useSimulator());

/** An answer that comes when the test calls `answer`. */
const lateAnswer = () => {
  let answer = () => {};
  const late = new Promise<undefined>((resolve) => {
    answer = () => resolve(undefined);
  });
  return { late, answer };
};

beforeEach(() => void jest.spyOn(console, 'log').mockImplementation());

test('a user who signs in gets his projects, although a request of the previous user is still running', async () => {
  const { late, answer } = lateAnswer();
  const isList = ({ route }: { route: string }) => route.includes('/networks/list');
  await signIn('installer@example.com');
  line.fault = (request) => (isList(request) ? late : undefined);
  const before = refreshPage('DiagnosisInfoListAll');
  while (!line.requests.some(isList)) await commonDelay(10);

  store.dispatch(appActions.clearAccount());
  line.mend();
  await signIn('owner@example.com');
  const after = refreshPage('DiagnosisInfoListAll');
  answer();
  await Promise.all([before, after]);
  const names = networkStore.queryNetwork().map(({ networkName }) => networkName);
  expect(names).toEqual(['Birch Road 7', 'Garden Street 3', 'Lake cabin']);
});

test.each<[Edition, string]>([
  ['intl', 'Project'],
  ['default', 'Project'],
  ['default', 'UserCenter'],
])('%s: answers that come to %s after its user has signed out are dropped', async (edition, page) => {
  configure({ edition });
  line.mend();
  await signIn('installer@example.com');
  await refreshPage(page);
  const { late, answer } = lateAnswer();
  line.mend();
  line.fault = () => late;
  const refresh = refreshPage(page);
  while (line.requests.length < 3) await commonDelay(10);
  endLogin();
  const { app, userCenter, home } = store.getState();
  answer();
  await refresh;
  expect(store.getState()).toMatchObject({ app, userCenter, home });
});

test('the clipboard is read once each time the application comes to the front, and for each login', async () => {
  line.mend();
  await signIn('installer@example.com');
  const read = jest.spyOn(clipboard, 'getString');
  const arrive = async (page: string) => {
    read.mockClear();
    await refreshPage(page);
    return read.mock.calls.length;
  };
  onFront('About');
  expect([await arrive('UserCenter'), await arrive('Project'), await arrive('Project')]).toEqual([0, 1, 0]);
  read.mockClear();
  onFront('Project');
  expect([read.mock.calls.length, await arrive('Project')]).toEqual([1, 0]);
  store.dispatch(appActions.clearAccount());
  await signIn('owner@example.com');
  expect(await arrive('Project')).toBe(1);
});

test('a user who returns from the link in his mail finds his account activated', async () => {
  configure({ edition: 'intl' });
  await signIn('installer@example.com');
  const login = store.getState().app.nimboAuth;
  store.dispatch(appActions.setNimboAuth({ ...login, isActivate: false }));
  onFront('About');
  while (!store.getState().app.nimboAuth?.isActivate) await commonDelay(10);
});
