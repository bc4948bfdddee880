import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { helpItems } from './help';
import { parseScan } from './scan';

const guide = () => new URL(helpItems.find(({ key }) => key === 'tesdan')?.address() ?? '');

test('the guides get the login only behind the "#", and none if no user is signed in', () => {
  const login = () => new URLSearchParams(guide().hash.split('?')[1]);
  expect(login().get('accessKey')).toBe('');
  store.dispatch(appActions.setNimboAuth({ account: 'owner@example.com', userFlag: 'home_7', key: 'secret' }));
  expect(Object.fromEntries(login())).toMatchObject({
    ...{ accountId: 'owner@example.com', userFlag: 'home_7', accessKey: 'secret', companyCode: '' },
    ...{ isTabWebView: 'false', appTypeKey: 'korimoo' },
  });
  expect(guide().search).toBe('');
});

test.each([
  ['[]', []],
  ['{"code":1}', undefined],
  ['not heard', undefined],
  ['', undefined],
  [undefined, undefined],
])('a scan that says %s', (answer, list) => {
  expect(parseScan(answer)).toEqual(list);
});
