import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { runWatchers, store } from '#/core/store/store';
import { addNoticeRemoteHandler } from '#/features/notices';
import './watchers';

beforeAll(() => void jest.spyOn(console, 'log').mockImplementation());

test('each requested network is scanned at once, and the notices of the last one stay', async () => {
  const answers: Record<string, () => void> = {};
  addNoticeRemoteHandler(async ({ lnid }) => {
    await new Promise<void>((resolve) => {
      answers[lnid] = resolve;
    });
    return [{ data: { warnType: 1, sn: lnid }, navigateFunc: async () => {} }];
  }, 'slow');
  runWatchers();
  for (const lnid of ['a', 'b']) store.dispatch(appActions.scanNotice({ network: { lnid } }));
  await commonDelay(10);
  answers.b?.();
  await commonDelay(10);
  answers.a?.();
  await commonDelay(10);
  expect(store.getState().notice.noticeList).toMatchObject([{ data: { sn: 'b' } }]);
});
