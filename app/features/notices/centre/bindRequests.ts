import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getBindMsgOutline } from '#/services/cloud/customerBind';
import { addGlobleNoticeHandler } from '../registry/accountNotices';

const USERBIND = 'USERBIND';

/** What the cloud calls the list. */
let title = '';

/**
 * Returns how many messages about partners and staff are unread, with the title of the newest. `absence`: there are no
 * messages at all.
 */
const countMessages = async () => {
  if (!store.getState().app.nimboAuth) return { success: false, msg: 'not login' };
  const { success, msg, data } = await getBindMsgOutline();
  if (!success) return { success, msg };
  if (!data || !(data.totalCount > 0)) return { success: false, msg: '', absence: 'none' as const };
  title = data.title ?? '';
  const { unreadCount = 0, haveReadCount = 0, firstMsg } = data;
  return {
    success,
    msg: '',
    totalCount: unreadCount,
    unReadNum: unreadCount,
    readNum: haveReadCount,
    id: USERBIND,
    desc: title,
    content: firstMsg?.title ?? '',
  };
};

addGlobleNoticeHandler(
  USERBIND,
  async () => ({ success: true, msg: '', data: [], totalCount: 0 }),
  countMessages,
  undefined,
  () => navigate('UserBind', { title: title || I18n.t('userBind.partnership'), messageType: USERBIND }),
);
