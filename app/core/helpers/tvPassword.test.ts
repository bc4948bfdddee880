import { checkTvPassword } from './spare';
import { parseTVPassword } from './tvPassword';

test.each([
  ['@room1@SN123#join 简畅网络 now#7788#', { videoId: 'room1', deviceSn: 'SN123', accountId: '7788' }],
  ['Hello\n@room1@SN123#x\n简畅网络\ny#7788# bye', { videoId: 'room1', deviceSn: 'SN123', accountId: '7788' }],
  ['@a@b@c#x#y简畅网络z#1#2#', { videoId: 'a@b', deviceSn: 'c#x', accountId: '2' }],
  ['@room1@SN123#join now#7788#', null],
  ['@@SN123#x简畅网络y#7788#', null],
  ['@room1@SN123#简畅网络y#7788#', null],
  ['@room1@SN123#x简畅网络y##', null],
  ['', null],
])('%j', (text, invitation) => {
  expect(parseTVPassword(text)).toEqual(invitation);
  expect(checkTvPassword(text)).toBe(invitation !== null);
});

test('a long foreign text is read at once', () => {
  const start = Date.now();
  parseTVPassword(`${'@#简畅网络'.repeat(100000)}`);
  expect(Date.now() - start).toBeLessThan(200);
});
