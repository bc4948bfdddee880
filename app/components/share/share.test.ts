import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { type WechatShareMessage, wechat } from '#/platform/socialShare';
import { shareToWechatSession, shareToWechatTimeline } from './shareToWechat';
import { toShareContent } from './toShareContent';
import { withoutLogin } from './withoutLogin';

const card: WechatShareMessage = {
  type: 'news',
  title: 'Plan',
  webpageUrl: 'https://pages.example/a?accessKey=k1&id=7',
};

afterEach(() => jest.restoreAllMocks());

test('a share has no login key, and reports only failures', async () => {
  const send = jest.spyOn(wechat, 'shareToSession').mockResolvedValue({ errCode: 0, errStr: '' });
  const produce = jest.fn(async (message?: WechatShareMessage) => ({ ...card, title: `${message?.title} 2` }));
  expect(await shareToWechatSession(card, produce)).toEqual({ code: 0, msg: '' });
  expect(send).toHaveBeenCalledWith({ ...card, title: 'Plan 2', webpageUrl: 'https://pages.example/a?id=7' });

  // The argument may be 0, and a field undefined.
  await shareToWechatSession(0, (index) => ({ type: 'text', description: `${index}`, title: undefined }));
  expect(send).toHaveBeenLastCalledWith({ type: 'text', description: '0', title: undefined });

  // WeChat doesn't report that the user has gone back without sharing.
  jest.spyOn(wechat, 'shareToTimeline').mockResolvedValue({ errCode: 0, errStr: '' });
  expect(await shareToWechatTimeline(card)).toEqual({ code: 0, msg: '' });
  send.mockResolvedValue({ errCode: -2, errStr: 'Cancelled' });
  expect(await shareToWechatSession(card)).toEqual({ code: -1, msg: '' });
  send.mockResolvedValue({ errCode: -3, errStr: 'Not sent' });
  expect(await shareToWechatSession(card)).toEqual({ code: -1, msg: 'Not sent' });
});

test('nothing is made or sent when WeChat is missing or there is nothing to share', async () => {
  const send = jest.spyOn(wechat, 'shareToTimeline');
  expect((await shareToWechatTimeline(null, () => null)).code).toBe(-1);
  jest.spyOn(wechat, 'isWXAppInstalled').mockResolvedValue(false);
  const produce = jest.fn();
  expect((await shareToWechatTimeline(card, produce)).code).toBe(-1);
  jest.spyOn(wechat, 'registerApp').mockResolvedValue(false);
  expect(await shareToWechatTimeline(card, produce)).toEqual({ code: -1, msg: 'WeChat could not be prepared' });
  expect(produce).not.toHaveBeenCalled();
  expect(send).not.toHaveBeenCalled();
});

test.each([
  ['https://a.example/p?accessKey=x', 'https://a.example/p'],
  ['https://a.example/#/p?accessKey=x&accessKey=y&id=1', 'https://a.example/#/p?id=1'],
  ['https://a.example/?id=1&access_token=x#top', 'https://a.example/?id=1#top'],
  ['See https://a.example/?userFlag=u&key=x now', 'See https://a.example/?userFlag=u now'],
  ['https://a.example/?key=menu', 'https://a.example/?key=menu'],
  ['https://a.example/#accessKey=x&id=1', 'https://a.example/#id=1'],
  ['https://a.example/?to=%2Fp%3FaccessKey%3Dx%26id%3D1', 'https://a.example/?to=%2Fp%3Fid%3D1'],
  ['https://a.example/7f31c0d2/?id=1', 'https://a.example//?id=1'],
])('%s is shared as %s', (address, shared) => {
  store.dispatch(appActions.setNimboAuth({ key: '7f31c0d2' } as never));
  expect(withoutLogin(address)).toBe(shared);
});

test('a picture that lies on the phone goes to other applications as a file', () => {
  const picture = { title: 'Remote work', imageUrl: 'file:///tmp/plan.png' };
  for (const type of ['imageFile', 'imageResource'] as const)
    expect(toShareContent({ ...picture, type })).toMatchObject({ title: 'Remote work', file: picture.imageUrl });
});
