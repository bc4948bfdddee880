import { getUrlAllParams } from './url';

test.each([
  ['https://a.b/c?isTabWebView=true&isShowShare=false', { isTabWebView: 'true', isShowShare: 'false' }],
  ['https://a.b/c?x=1=2&x=3=4&flag', { x: '3', flag: undefined }],
  ['https://a.b/c?name=%E7%BD%91?y=1', { name: '网' }],
  ['https://a.b/c?off=50%', { off: '50%' }],
  ['https://a.b/c', null],
  ['https://a.b/c?', null],
  [undefined, null],
])('%s', (url, params) => {
  expect(getUrlAllParams(url)).toEqual(params);
});
