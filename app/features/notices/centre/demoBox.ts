import { addressOf } from '#/components/web/banner';
import { openWebPage } from '#/components/web/openWebPage';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession } from '#/services/cloud/pageSession';
import { addGlobleNoticeHandler } from '../registry/accountNotices';

const DEMOBOX = 'DEMOBOX';

type Module = { desc: string; unReadNum: number; pageName?: string };

type MessageQuery = { userFlag: string; staId: string; messageType: string };

const post = (act: 'list' | 'update') =>
  cloudCall(
    (): CloudRequest<{ data: Module[]; totalNum: number }> => ({
      via: 'nimbo4AI',
      method: 'POST',
      route: `/service/api/cauthAppMsg/module/${act}?userFlag={userFlag}&accessKey={accessKey}`,
      data: { userFlag: getSession().userFlag, staId: '1', messageType: DEMOBOX } satisfies MessageQuery,
    }),
  );
const getModules = post('list');
const markRead = post('update');

/** The page with the messages, as the cloud last reported it. */
let page = '';

/** Returns how many messages are unread, and notes the page that shows them. */
const countMessages = async () => {
  if (!store.getState().app.nimboAuth) return { success: false, msg: '' };
  const { success, msg, data, totalNum = 0 } = await getModules();
  if (!success) return { success, msg };
  const firstModule = data?.[0];
  page = firstModule?.pageName ?? page;
  if (!firstModule || !(totalNum > 0)) return { success: false, msg: 'No records', absence: 'none' as const };
  return { ...firstModule, id: DEMOBOX, totalCount: firstModule.unReadNum, success, msg: '' };
};

const open = () => {
  if (!store.getState().app.nimboAuth) return;
  void markRead();
  openWebPage(I18n.t('notice.earthPushContent'), addressOf(page, getNimbo4Url()), 'sleepy');
};

addGlobleNoticeHandler(DEMOBOX, async () => ({ success: false, msg: '' }), countMessages, undefined, open);
