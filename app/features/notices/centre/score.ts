import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getMsgModuleInfolist, getMsgModuleList, type Message, updateSingleMsgReaded } from '#/services/cloud/messages';
import { addGlobleNoticeHandler } from '../registry/accountNotices';
import type { NoticeRecord } from '../registry/NoticeRecord';

const SCORE = 'SCORE';

const userFlagOf = () => store.getState().app.nimboAuth?.userFlag;

/** Converts a message about the user's points to a notice. Opening it only marks it as read. */
const toNotice = (message: Message): NoticeRecord => ({
  data: {
    ...message,
    fenglei: 'score',
    warnType: 3000001,
    warnLevel: 'normal',
    warnTypeDesc: message.title,
    warnLog: message.content,
    solution: '',
    fromGloble: true,
  },
  navigateFunc: async () => {
    const userFlag = userFlagOf();
    if (!userFlag) return;
    const { success, msg } = await updateSingleMsgReaded(userFlag, message.id);
    if (!success) throw new Error(msg);
  },
});

const search = async (page_index: number, page_size: number) => {
  const accountCode = userFlagOf();
  if (!accountCode) return { success: false, msg: I18n.t('notice.noLogin') };
  const { success, msg, data, totalNum } = await getMsgModuleInfolist({
    accountCode,
    messageType: SCORE,
    page_index,
    page_size,
  });
  return success ? { success, msg: '', data: data?.map(toNotice) ?? [], totalCount: totalNum } : { success, msg };
};

/** Returns how many messages about the user's points are unread. */
const countMessages = async () => {
  const userFlag = userFlagOf();
  if (!userFlag) return { success: false, msg: 'not login' };
  const { success, msg, data } = await getMsgModuleList(userFlag);
  if (!success) return { success, msg };
  const none = { id: SCORE, desc: I18n.t('marketing.score'), content: '', unReadNum: 0, readNum: 0 };
  const module = data?.find(({ id }) => id === SCORE) ?? none;
  return { ...module, success, msg: '', totalCount: module.unReadNum };
};

const open = () => navigate('MsgSubClassList', { title: I18n.t('marketing.score'), messageType: SCORE });

if (!Constant.isIntlVersion()) addGlobleNoticeHandler(SCORE, search, countMessages, undefined, open);
