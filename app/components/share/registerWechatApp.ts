import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { wechat } from '#/platform/socialShare';

/** `code` 0: done; -1: failed, and `msg` says why, or is empty if the user cancelled. */
export type ShareResult = { code: 0 | -1; msg: string };

const refused = (): ShareResult => ({ code: -1, msg: I18n.t('share.wechatFail') });

/** Registers the application with WeChat, which sharing and logging in need. */
export const registerWechatApp = async (): Promise<ShareResult> => {
  try {
    const accepted = await wechat.registerApp(settings.ovraAppID);
    return accepted ? { code: 0, msg: '' } : refused();
  } catch {
    return refused();
  }
};
