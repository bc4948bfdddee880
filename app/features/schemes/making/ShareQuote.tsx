/*
 * Offers to share a quote's web page while `row` is set, and sends it to WeChat as a link with a
 * title and a description.
 */
import { ShareModal } from '#/components/share/ShareModal';
import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { I18n } from '#/core/text/I18n';
import type { SchemeListEntry } from './schemeRecords';
import { sendToWechat } from './sendToWechat';

const messageOf = ({ projectName, shareUrl }: SchemeListEntry): WechatShareMessage => ({
  title: projectName || I18n.t('makeSchemes.planShareSolution'),
  description: I18n.t('makeSchemes.solutionDetail'),
  type: 'news',
  webpageUrl: shareUrl,
});

/** Sends the web page of a quote to a chat or the moments. */
export const ShareQuote = ({ row, onClosed }: { row?: SchemeListEntry; onClosed: () => void }) => {
  // Returns a handler for one target. `onClosed` may clear the row in the parent, but this closure
  // still holds it for the message.
  const to = (target: 'chat' | 'moments') => () => {
    onClosed();
    if (row) void sendToWechat(target, messageOf(row), '做方案分享');
  };
  return <ShareModal isOpen={!!row} onClosed={onClosed} shareToSession={to('chat')} shareToTimeline={to('moments')} />;
};
