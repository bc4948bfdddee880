import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { countNotices, type NoticeClassSummary } from '../registry/accountNotices';

let lastRun: object | undefined;

/** Stores each count as soon as it arrives, and failures, too. */
export const readMessageClasses = async (): Promise<void> => {
  const { app, notice } = store.getState();
  const run = {};
  lastRun = run;
  await countNotices(notice.noticeClassSummaryList as NoticeClassSummary[] | undefined, (counts) => {
    // An earlier run may not know what has been read since.
    if (run === lastRun && isCurrentLogin(app.nimboAuth)) store.dispatch(appActions.setNoticeClassSummaryList(counts));
  });
};
