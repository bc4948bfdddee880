import { renderHook } from '@testing-library/react-native';
import { backFromLogin, navigateByName, navigationRef, useUnsaved } from './navigation';

test('navigateByName opens the screens of this edition, tabs included, and nothing else', () => {
  const opened: string[] = [];
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  jest.spyOn(navigationRef, 'dispatch').mockImplementation((action) => {
    opened.push((action as { payload: { name: string } }).payload.name);
  });
  const tabs = { routeNames: ['Project', 'UserCenter'], routes: [{ name: 'Project' }] };
  // A screen that was just opened has no `routeNames` yet.
  const fresh = { routes: [{ name: 'Inside' }] };
  const routes = [
    { name: 'Other', state: fresh },
    { name: 'HomeTabs', state: tabs },
  ];
  jest.spyOn(navigationRef, 'getRootState').mockReturnValue({ routeNames: ['HomeTabs', 'Other'], routes } as never);
  expect(['Other', 'UserCenter', 'MakeSchemes'].map((name) => navigateByName(name))).toEqual([true, true, false]);
  expect(opened).toEqual(['Other', 'UserCenter']);
});

test('navigateByName closes no screen with unsaved work before the user has agreed', () => {
  const dispatch = jest.spyOn(navigationRef, 'dispatch').mockClear();
  const tabs = { routeNames: ['Project'], routes: [{ name: 'Project' }] };
  const routes = [
    { name: 'HomeTabs', key: 'home', state: tabs },
    { name: 'Form', key: 'form' },
    { name: 'Place', key: 'place' },
  ];
  const routeNames = ['HomeTabs', 'Form', 'Place', 'About'];
  jest.spyOn(navigationRef, 'getRootState').mockReturnValue({ routeNames, routes } as never);
  let agree = () => {};
  const { unmount } = renderHook(() =>
    useUnsaved('form', (leave) => {
      agree = leave;
    }),
  );
  for (const name of ['About', 'Place', 'Form']) navigateByName(name);
  expect(dispatch).toHaveBeenCalledTimes(3);
  expect(navigateByName('Project')).toBe(true);
  expect(dispatch).toHaveBeenCalledTimes(3);
  agree();
  expect(dispatch).toHaveBeenCalledTimes(4);
  dispatch.mockClear();
  unmount();
  navigateByName('Project');
  expect(dispatch).toHaveBeenCalledTimes(1);
});

test('a login leads back to the screen it was opened from, unless that is the home', () => {
  const dispatch = jest.spyOn(navigationRef, 'dispatch').mockClear();
  const open = (...names: string[]) => {
    const routes = names.map((name) => ({ name, key: name }));
    jest.spyOn(navigationRef, 'getRootState').mockReturnValue({ routes } as never);
  };
  open('HomeTabs', 'Login', 'ForgotPwd');
  expect(backFromLogin()).toBe(false);
  expect(dispatch).not.toHaveBeenCalled();
  open('HomeTabs', 'Form', 'Login', 'ForgotPwd');
  expect(backFromLogin()).toBe(true);
  expect(dispatch.mock.lastCall?.[0]).toMatchObject({ type: 'POP', payload: { count: 2 } });
});
