import { I18n } from '#/core/text/I18n';
import { type WechatShareMessage as WechatMessage, wechat } from '#/platform/socialShare';
import { registerWechatApp, type ShareResult } from './registerWechatApp';
import { withoutLogin } from './withoutLogin';

/** `url` is a film on the subject. Applications that take only one address get this one. */
export type WechatShareMessage = WechatMessage & { url?: string };

type Nothing = null | undefined;
type MadeMessage = WechatShareMessage | Nothing;

type Target = {
  send: (message: WechatShareMessage) => Promise<{ errCode: number; errStr: string }>;
  /** Keys of texts. */
  notInstalled: string;
  broken: string;
};

/** Removes the login key from all texts of a message. */
export const withoutLoginKeys = (message: WechatShareMessage): WechatShareMessage =>
  Object.fromEntries(
    Object.entries(message).map(([name, text]) => [name, text && withoutLogin(text)]),
  ) as WechatShareMessage;

const CANCELLED = -2;

/**
 * Returns a function that shares a message in WeChat, either with a contact or with all contacts, as the target's
 * `send` does. It takes the message, or a `source` from which `makeMessage` makes one. It returns the code 0, or
 * another one with the reason, which is empty if the user has cancelled.
 */
const sharerFor =
  ({ send, notInstalled, broken }: Target) =>
  async <Source = WechatShareMessage>(
    source?: Source | Nothing,
    makeMessage?: (source?: Source) => Promise<MadeMessage> | MadeMessage,
  ): Promise<ShareResult> => {
    const failed = (key: string): ShareResult => ({ code: -1, msg: I18n.t(key) });
    const registration = await registerWechatApp();
    if (registration.code) return registration;
    try {
      if (!(await wechat.isWXAppInstalled())) return failed(notInstalled);
      const message = makeMessage ? await makeMessage(source ?? undefined) : (source as MadeMessage);
      if (!message) return failed('home.nothingShare');
      const { errCode, errStr } = await send(withoutLoginKeys(message));
      if (!errCode) return { code: 0, msg: '' };
      return { code: -1, msg: errCode === CANCELLED ? '' : errStr };
    } catch (error) {
      console.warn('sharing failed', error);
      return failed(broken);
    }
  };

/**
 * Shares a message with the moments. `makeMessage` runs once WeChat was found on the phone. Never throws; if the user
 * cancels, `msg` is empty. Success means only that WeChat has opened: it doesn't report what the user does there.
 */
export const shareToWechatTimeline = sharerFor({
  send: (message) => wechat.shareToTimeline(message),
  notInstalled: 'share.notInstallWeixin',
  broken: 'share.shareToSessionAb',
});

/** The same for a chat. */
export const shareToWechatSession = sharerFor({
  send: (message) => wechat.shareToSession(message),
  notInstalled: 'netShare.notInstalledWeChat',
  broken: 'netShare.shareWeChatException',
});
