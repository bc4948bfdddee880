import { ShareModal } from '#/components/share/ShareModal';
import { shareToWechatSession, shareToWechatTimeline } from '#/components/share/shareToWechat';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import type { SchemeListEntry } from './schemeRecords';
import { track } from './track';

const SUBJECT = '做方案分享';

const targets = {
  chat: { share: shareToWechatSession, event: eventRecords.evShareToSession },
  moments: { share: shareToWechatTimeline, event: eventRecords.evShareToTimeline },
};

const send = async ({ projectName, shareUrl }: SchemeListEntry, to: keyof typeof targets) => {
  const { share, event } = targets[to];
  const { code, msg } = await share({
    title: projectName || I18n.t('makeSchemes.planShareSolution'),
    description: I18n.t('makeSchemes.solutionDetail'),
    type: 'news',
    webpageUrl: shareUrl,
  });
  if (code) {
    overlays.show({ kind: 'alert', title: msg, buttons: [{ text: I18n.t('common.confirm') }] });
    return;
  }
  track(event, SUBJECT);
  if (msg) toast.show(msg);
};

/** Sends the web page of a quote to a chat or the moments. */
export const ShareQuote = ({ row, onClosed }: { row?: SchemeListEntry; onClosed: () => void }) => {
  const to = (target: keyof typeof targets) => () => {
    onClosed();
    if (row) void send(row, target);
  };
  return <ShareModal isOpen={!!row} onClosed={onClosed} shareToSession={to('chat')} shareToTimeline={to('moments')} />;
};
