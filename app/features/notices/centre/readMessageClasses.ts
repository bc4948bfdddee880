import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { getNoticeClassSummary } from '../registry/accountNotices';

/** Counts the messages of each kind anew. */
export const readMessageClasses = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  const classes = await getNoticeClassSummary();
  if (isCurrentLogin(nimboAuth)) store.dispatch(appActions.setNoticeClassSummaryList(classes));
};
