import * as library from 'native-wechat';
import { AppState } from 'react-native';
import { wechat } from './index';

jest.mock('native-wechat', () => ({
  registerApp: jest.fn(),
  isWechatInstalled: jest.fn(async () => true),
  sendAuthRequest: jest.fn(),
  shareText: jest.fn(),
  shareWebpage: jest.fn(),
  shareMiniProgram: jest.fn(async () => true),
}));
const mockShared = jest.fn(async (_content: object) => true);
jest.mock('../sharing', () => ({ share: (content: object) => mockShared(content) }));

const wechatItself = jest.mocked(library);
let change: (state: 'active' | 'background') => void;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    change = listener as typeof change;
    return { remove: () => {} } as never;
  });
});
afterEach(() => jest.useRealTimers());

test('WeChat’s library is not called before the application is registered', async () => {
  expect(await wechat.isWXAppInstalled()).toBe(false);
  expect(await wechat.registerApp('')).toBe(false);
  expect(wechatItself.isWechatInstalled).not.toHaveBeenCalled();
  expect(await wechat.registerApp('wx1')).toBe(true);
  expect(await wechat.registerApp('wx1')).toBe(true);
  expect(wechatItself.registerApp).toHaveBeenCalledTimes(1);
  expect(await wechat.isWXAppInstalled()).toBe(true);
});

test('a user who says no, or comes back without an answer, has refused', async () => {
  wechatItself.sendAuthRequest.mockReturnValue(new Promise(() => {}));
  const answer = wechat.sendAuthRequest('snsapi_userinfo', 'login');
  await jest.advanceTimersByTimeAsync(60000);
  change('background');
  change('active');
  await jest.advanceTimersByTimeAsync(2000);
  expect(await answer).toMatchObject({ errCode: -2 });

  for (const code of [-2, -4]) {
    wechatItself.sendAuthRequest.mockRejectedValueOnce(new Error(`[Native Wechat]: (${code}) null`));
    expect(await wechat.sendAuthRequest('snsapi_userinfo', 'login')).toMatchObject({ errCode: -2 });
  }
  wechatItself.sendAuthRequest.mockRejectedValueOnce(new Error('[Native Wechat]: (-3) null'));
  await expect(wechat.sendAuthRequest('snsapi_userinfo', 'login')).rejects.toThrow('-3');

  wechatItself.sendAuthRequest.mockResolvedValue({ data: { code: 'c1' } } as never);
  expect(await wechat.sendAuthRequest('snsapi_userinfo', 'login')).toMatchObject({ errCode: 0, code: 'c1' });
});

test('a card is shared without a picture that cannot be fetched, and files are shared by the system', async () => {
  wechatItself.shareWebpage.mockRejectedValueOnce(new Error('no picture')).mockResolvedValueOnce({} as never);
  const card = {
    type: 'news',
    title: 'Plan',
    webpageUrl: 'https://a.example.com',
    thumbImage: 'https://b.example.com',
  };
  expect(await wechat.shareToSession(card as never)).toMatchObject({ errCode: 0 });
  expect(wechatItself.shareWebpage.mock.lastCall?.[0]).not.toHaveProperty('coverUrl');
  await wechat.shareToSession({ ...card, type: 'miniProgram', userName: 'gh_1', path: 'pages/take?code=1' });
  const program = { userName: 'gh_1', path: 'pages/take?code=1', miniprogramType: 0, withShareTicket: false };
  expect(wechatItself.shareMiniProgram).toHaveBeenCalledWith(expect.objectContaining(program));
  await wechat.shareToTimeline({ type: 'imageFile', imageUrl: 'file:///cache/code.png' });
  expect(mockShared).toHaveBeenCalledWith(expect.objectContaining({ file: 'file:///cache/code.png' }));
});
