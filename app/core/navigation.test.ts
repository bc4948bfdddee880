import { navigateByName, navigationRef } from './navigation';

test('a name from outside opens what this edition has, tabs included, and nothing else', () => {
  const opened: string[] = [];
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  jest.spyOn(navigationRef, 'dispatch').mockImplementation((action) => {
    opened.push((action as { payload: { name: string } }).payload.name);
  });
  const tabs = { routeNames: ['Project', 'UserCenter'], routes: [{ name: 'Project' }] };
  // A screen that was just opened has no names of its own yet.
  const fresh = { routes: [{ name: 'Inside' }] };
  const routes = [
    { name: 'Other', state: fresh },
    { name: 'HomeTabs', state: tabs },
  ];
  jest.spyOn(navigationRef, 'getRootState').mockReturnValue({ routeNames: ['HomeTabs', 'Other'], routes } as never);
  expect(['Other', 'UserCenter', 'MakeSchemes'].map((name) => navigateByName(name))).toEqual([true, true, false]);
  expect(opened).toEqual(['Other', 'UserCenter']);
});
