import { configure, type Edition } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { tabAddresses } from './tabAddresses';

const login = { account: 'a&b@example.com', userFlag: 'u 1', key: 'k#1', language: 'en' };

const open = (edition: Edition, name: keyof typeof tabAddresses, home: object = {}) => {
  configure({ edition });
  store.dispatch(appActions.setHomeData(home));
  return tabAddresses[name]().replace(getS2b2cUrl(), '');
};
beforeAll(() => store.dispatch(appActions.setPhoneMac('phone')));

test('signed out, every page opens, with empty values', () => {
  expect(open('intl', 'Scheme')).toBe(
    '/#/caseCenter?staId=phone&account=&userFlag=&accessKey=&pageType=tab&isTabWebView=true',
  );
  expect(open('default', 'Discovery')).toMatch(/userFlag=&companyCode=&accountId=&accessKey=&staId=.+&showCS=false$/);
});

test.each<[Edition, object, RegExp]>([
  ['intl', {}, /^\/?#\/caseCenter\/create\/choose\?/],
  ['default', {}, /^\/admin\/config\/productQK\?/],
  ['intl', { productIndex: { list: [] } }, /^\/admin\/config\/productQK\?/],
  ['default', { productIndex: { list: [{ url: '/shop?from=app' }] } }, /^\/shop\?from=app&staId=/],
  ['default', { productIndex: { list: [{ url: '.evil.example' }] } }, /^\/admin\/config\/productQK\?/],
])('the product tab in the edition %s with %j', (edition, home, path) => {
  store.dispatch(appActions.setNimboAuth(login));
  const address = open(edition, 'Create', home);
  expect(address).toMatch(path);
  expect(address).toContain('&account=a%26b%40example.com&userFlag=u%201&accessKey=k%231&pageType=tab');
  expect(address.endsWith('&lang=en')).toBe(edition === 'intl');
});
