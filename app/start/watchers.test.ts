import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { runWatchers, store } from '#/core/store/store';
import { type NoticeRecord, noticeSources } from '#/features/notices';
import './watchers';

beforeAll(() => void jest.spyOn(console, 'log').mockImplementation());

test('of the networks asked for during a scan the last one is scanned next, and its notices stay', async () => {
  const scanned: string[] = [];
  let answer = () => {};
  noticeSources.remote.push(async ({ lnid = '' }) => {
    scanned.push(lnid);
    await new Promise<void>((resolve) => {
      answer = resolve;
    });
    return [{ lnid }] as unknown as NoticeRecord[];
  });
  runWatchers();
  for (const lnid of ['a', 'b', 'c']) store.dispatch(appActions.scanNotice({ network: { lnid } }));
  answer();
  await commonDelay(10);
  answer();
  await commonDelay(10);
  expect(scanned).toEqual(['a', 'c']);
  expect(store.getState().notice.noticeList).toEqual([{ lnid: 'c' }]);
});
