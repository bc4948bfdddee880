import { I18n } from '#/core/text/I18n';
import { type WechatShareMessage as WechatMessage, wechat } from '#/platform/socialShare';
import { registerWechatApp, type ShareResult } from './registerWechatApp';
import { withoutLogin } from './withoutLogin';

/** `url` is a film on the subject. Applications that take only one address get this one. */
export type WechatShareMessage = WechatMessage & { url?: string };

type Nothing = null | undefined;
type Produced = WechatShareMessage | Nothing;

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

const shareTo =
  ({ send, notInstalled, broken }: Target) =>
  async <G = WechatShareMessage>(
    given?: G | Nothing,
    produce?: (given?: G) => Promise<Produced> | Produced,
  ): Promise<ShareResult> => {
    const failed = (key: string): ShareResult => ({ code: -1, msg: I18n.t(key) });
    const registered = await registerWechatApp();
    if (registered.code) return registered;
    try {
      if (!(await wechat.isWXAppInstalled())) return failed(notInstalled);
      const make = () => (given == null ? produce?.() : produce?.(given));
      const message = produce ? await make() : (given as Produced);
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
 * Share a message with the moments or a chat. `produce` makes it from the first argument, once WeChat was found on the phone.
 * Neither function throws. If the user cancels, `msg` is empty. Success means only that WeChat has opened: it doesn't report what the user does there.
 */
export const shareToWechatTimeline = shareTo({
  send: (message) => wechat.shareToTimeline(message),
  notInstalled: 'share.notInstallWeixin',
  broken: 'share.shareToSessionAb',
});

export const shareToWechatSession = shareTo({
  send: (message) => wechat.shareToSession(message),
  notInstalled: 'netShare.notInstalledWeChat',
  broken: 'netShare.shareWeChatException',
});
