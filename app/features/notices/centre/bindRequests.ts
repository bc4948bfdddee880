import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getBindMsgOutline } from '#/services/cloud/customerBind';
import { addGlobleNoticeHandler } from '../registry/accountNotices';

const USERBIND = 'USERBIND';

/** What the cloud calls the list of these messages: the title of their page. */
let listTitle = '';

/**
 * Returns how many messages about partners and staff the user has read and how many not, with the title of the newest.
 * `totalCount` has only the unread ones, because it is added to the number of new messages of all kinds. `absence`:
 * there are no messages at all. Also stores the title of their page in `listTitle`.
 */
const countMessages = async () => {
  if (!store.getState().app.nimboAuth) return { success: false, msg: 'not login' };
  const { success, msg, data } = await getBindMsgOutline();
  if (!success) return { success, msg };
  if (!data || !(data.totalCount > 0)) return { success: false, msg: '', absence: 'none' as const };
  listTitle = data.title ?? '';
  const { unreadCount = 0, haveReadCount = 0, firstMsg } = data;
  return {
    success,
    msg: '',
    totalCount: unreadCount,
    unReadNum: unreadCount,
    readNum: haveReadCount,
    id: USERBIND,
    desc: listTitle,
    content: firstMsg?.title ?? '',
  };
};

addGlobleNoticeHandler(
  USERBIND,
  async () => ({ success: true, msg: '', data: [], totalCount: 0 }),
  countMessages,
  undefined,
  () => navigate('UserBind', { title: listTitle || I18n.t('userBind.partnership'), messageType: USERBIND }),
);
