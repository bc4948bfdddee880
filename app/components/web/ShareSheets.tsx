import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { nimboPost } from '#/services/cloud/transport';
import { getWebPages } from '#/services/cloud/webPages';
import { ShareModal } from '../share/ShareModal';
import { ShareModalEn } from '../share/ShareModalEn';
import { shareToWechatSession, shareToWechatTimeline, type WechatShareMessage } from '../share/shareToWechat';
import { withoutLogin } from '../share/withoutLogin';
import type { ShareOrder } from './requests/PageHost';
import { WebViewStorage } from './WebViewStorage';

type ProductInfo = { code: number; url?: string; picUrl?: string; title?: string; details?: string };

/**
 * Returns the message with which a page is shared in WeChat: the title, text and picture that the cloud has for it, or
 * general ones.
 */
const cardOf = async (url: string): Promise<WechatShareMessage> => {
  const { applicationPicture, makerPicture } = getWebPages();
  const info = await nimboPost<ProductInfo>(Urls.nimboPath.productInfo, { url }, {}, 5000).catch(() => undefined);
  if (info?.code === 0) {
    const { picUrl, title, details } = info;
    return {
      type: 'news',
      webpageUrl: info.url,
      thumbImage: picUrl || applicationPicture,
      title,
      description: details,
    };
  }
  const title = I18n.t('home.BoktaTip1');
  return { type: 'news', webpageUrl: url, thumbImage: makerPicture, title, description: I18n.t('home.BoktaTip2') };
};

/** Makes the message when the share starts. */
const makeMessage = async ({ kind, message }: ShareOrder, type: 'Session' | 'Timeline') => {
  if (kind === 'headerRightShare') {
    const address = WebViewStorage.getWebViewStorage().navState?.url;
    if (typeof address !== 'string' || !address) return null;
    const url = withoutLogin(address.includes('?') ? `${address.split('?')[0]}?isShare=true` : address);
    const card = await cardOf(url);
    trackEvent(eventRecords.evShareProductInfo, { url, type });
    return card;
  }
  if (kind) trackEvent(eventRecords.evShareProductIntrodunction, { name: kind, type });
  return message;
};

type Props = {
  order?: ShareOrder;
  onClosed: () => void;
  /** Called after sharing with a chat ("Session") or the moments. */
  onShared?: (to: 'Session' | 'Timeline') => void;
};

/**
 * Shows a sheet for sharing as long as there is an `order`. The user shares the web page that is open, or the message
 * that this page has put into the `order`. Editions for China and for the rest of the world have different sheets.
 */
export function ShareSheets({ order, onClosed, onShared }: Props) {
  const share = async (to: 'Session' | 'Timeline') => {
    if (!order) return;
    onClosed();
    const send = to === 'Session' ? shareToWechatSession : shareToWechatTimeline;
    const { code, msg } = await send(null, () => makeMessage(order, to));
    if (msg) tell('common.notice', msg);
    if (!code) onShared?.(to);
  };
  const toSession = () => void share('Session');
  // Pictures have only a general title, which says nothing about this one.
  const subject = order?.message?.type === 'imageFile' ? undefined : order?.message?.title;

  if (Constant.isIntlVersion()) {
    return (
      <ShareModalEn
        isOpen={!!order}
        onClosed={onClosed}
        closeShareModal={onClosed}
        shareDescription={subject}
        shareData={async () => order && makeMessage(order, 'Session')}
        shareToSession={toSession}
      />
    );
  }
  const offersMoments = !order?.shareToType || order.shareToType === 'shareToTimeline';
  return (
    <ShareModal
      isOpen={!!order}
      shareDescription={subject}
      onClosed={onClosed}
      shareToTimeline={offersMoments ? () => void share('Timeline') : undefined}
      shareToSession={toSession}
    />
  );
}
