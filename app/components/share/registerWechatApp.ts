import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { wechat } from '#/platform/socialShare';

/** `code` 0: done; -1: failed, and `msg` says why. */
export type ShareResult = { code: 0 | -1; msg: string };

const refused = (): ShareResult => ({ code: -1, msg: I18n.t('share.wechatFail') });

/** Makes the application known to WeChat: nothing can be shared, and nobody logs in with it, before that. */
export const registerWechatApp = async (): Promise<ShareResult> => {
  try {
    const accepted = await wechat.registerApp(settings.ovraAppID);
    return accepted ? { code: 0, msg: '' } : refused();
  } catch {
    return refused();
  }
};
