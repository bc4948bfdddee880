import { registerWechatApp, type ShareResult } from '#/components/share/registerWechatApp';
import { shareToWechatSession, type WechatShareMessage } from '#/components/share/shareToWechat';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { share } from '#/platform/sharing';
import { wechat } from '#/platform/socialShare';
import { getWebPages } from '#/services/cloud/webPages';

const words = (key: string) => I18n.t(`CloudPrinter.${key}`);

const shareMode = (mode: 'SHARE_LINK' | 'SHARE_WXAPP', name: string) => ({
  mode,
  get name() {
    return words(name);
  },
  get tip() {
    return words(`${name}Tip`);
  },
});

/** The ways to share a network's printers. */
export const printerShareModes = [shareMode('SHARE_LINK', 'printerLink'), shareMode('SHARE_WXAPP', 'printerWxApp')];

/** The page on which visitors print. */
export type PrintPage = { shareUrl?: string; shareCode: string };

type Card = PrintPage & { network: NetworkRecord; picture?: string };

/**
 * Returns the chat message that invites others to print on a network's printers: a link, or a card that opens a mini
 * program. `index`: the user's choice in `printerShareModes`. Returns undefined if there is no such choice, or no
 * link.
 */
export const createShareInfo = (index: number, card: Card): WechatShareMessage | undefined => {
  const { shareUrl, shareCode, network, picture } = card;
  const mode = printerShareModes[index]?.mode;
  if (mode === 'SHARE_LINK') return shareUrl ? { type: 'text', description: shareUrl } : undefined;
  if (mode !== 'SHARE_WXAPP') return undefined;
  const { printPage, printProgram } = getWebPages();
  const query = `sceneName=app&shareCode=${encodeURIComponent(shareCode)}&groupId=${network.nimboGroupId}`;
  return {
    type: 'miniProgram',
    title: words('miniAppName'),
    description: words('jumpToMiniApp'),
    thumbImage: picture,
    webpageUrl: printPage,
    userName: printProgram,
    path: `/pages/index/index?${query}`,
  };
};

const hasWechat = async () => !(await registerWechatApp()).code && (await wechat.isWXAppInstalled().catch(() => false));

/** Sends a message to a WeChat chat. If the phone lacks WeChat, a link is sent with the phone's own share sheet. */
export const sendToChat = async (message: WechatShareMessage | undefined): Promise<ShareResult> => {
  if (message?.type !== 'text' || (await hasWechat())) return shareToWechatSession(message);
  try {
    // If the user cancels, he needs no message.
    return { code: (await share({ text: message.description })) ? 0 : -1, msg: '' };
  } catch {
    return { code: -1, msg: I18n.t('components.couldNotShare') };
  }
};
