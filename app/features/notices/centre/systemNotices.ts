import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { addGlobleNoticeHandler } from '../registry/accountNotices';

const SYSTEMNOTICE = 'SYSTEMNOTICE';

/** The list's title, once the list has had entries. */
let listTitle = '';

/**
 * Counts the questions in which the cloud asks the user how well a feature works. Returns how many he has read and not
 * read, with the title of the newest. `absence`: there are no questions at all.
 */
const countQuestions = async () => {
  if (!store.getState().app.nimboAuth) return { success: false, msg: 'not login' };
  // Imported only here, so that the application starts without it.
  const { getRoamingFeekback } = await import('#/features/wireless');
  const { success, msg, data } = await getRoamingFeekback();
  if (!success) return { success, msg };
  if (!data || !(data.allCnt > 0)) return { success: false, msg: '', absence: 'none' as const };
  listTitle = I18n.t('notice.featureFeedback');
  const { unReadCnt = 0, readCnt = 0, list } = data;
  return {
    success,
    msg: '',
    totalCount: unReadCnt,
    unReadNum: unReadCnt,
    readNum: readCnt,
    warnType: 3000033,
    id: SYSTEMNOTICE,
    desc: listTitle,
    content: list?.[0]?.title ?? '',
  };
};

const open = () => navigate('SystemNotice', { title: listTitle, messageType: SYSTEMNOTICE });

if (!Constant.isIntlVersion()) {
  const search = async () => ({ success: true, msg: '', data: [], totalCount: 0 });
  addGlobleNoticeHandler(SYSTEMNOTICE, search, countQuestions, undefined, open);
}
