/*
 * Runs `loginAuth` against a simulated carrier page and checks where each outcome leads: to a
 * login action, to the given screen or to the home screen. Navigation and dispatches are only
 * recorded, and the records carry over from step to step, so the order of the steps matters.
 */
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { oneKeyLogin } from '#/platform/oneKeyLogin';
import { loginAuth } from './carrierLogin';

const opened: unknown[] = [];
jest.mock('#/core/navigation', () => ({ navigateByName: (...route: unknown[]) => opened.push(route) }));

const params = { isBase: true };
const open = () => loginAuth(null, 'HomeLogin', params);

test('the carrier signs the user in, or the login screen opens', async () => {
  // With mail addresses, `loginAuth` would open the usual login before asking the carrier.
  configure({ edition: 'homeDefault' });
  const dispatched = jest.spyOn(store, 'dispatch').mockImplementation((action) => action);
  const able = jest.spyOn(oneKeyLogin, 'checkVerifyEnable').mockResolvedValue(true);
  const page = jest.spyOn(oneKeyLogin, 'loginAuth');
  let leave = (_: { loginBtn: number }) => {};
  jest.spyOn(oneKeyLogin, 'addLoginListener').mockImplementation((listener) => {
    leave = listener;
    return { remove: () => {} };
  });

  // Encoding changes three characters: `/` to `%2F`, `+` to `%2B` and `=` to `%3D`.
  page.mockResolvedValueOnce({ code: 6000, content: 'a/b+c=' });
  // Pressed twice, it opens once.
  await Promise.all([open(), open()]);
  const payload = { appName: 'development-app', token: 'a%2Fb%2Bc%3D', navMethod: '' };
  expect(dispatched.mock.calls).toEqual([[appActions.oneKeyLogin(payload)]]);
  expect(opened).toEqual([]);

  page.mockResolvedValueOnce({ code: 6002 });
  await open();
  able.mockResolvedValueOnce(false);
  await open();
  // Emptying the record lets the last check see only what the buttons open.
  expect(opened.splice(0)).toEqual([
    ['HomeLogin', params],
    ['HomeLogin', params],
  ]);

  // A button of the page opens one screen only, though the page then reports a failure.
  const leaveBy = (loginBtn: number) => {
    // The button is reported before the page returns, so `loginAuth` must ignore the 6002 that
    // follows.
    page.mockImplementationOnce(async () => {
      leave({ loginBtn });
      return { code: 6002 };
    });
    return open();
  };
  await leaveBy(0);
  await leaveBy(-1);
  expect(opened).toEqual([['HomeLogin', { loginBtn: 0, ...params }]]);
  expect(dispatched).toHaveBeenLastCalledWith(appActions.resetToHome());
});
