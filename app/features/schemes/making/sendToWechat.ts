import { shareToWechatSession, shareToWechatTimeline, type WechatShareMessage } from '#/components/share/shareToWechat';
import { overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { track } from './track';

const targets = {
  chat: { share: shareToWechatSession, event: eventRecords.evShareToSession },
  moments: { share: shareToWechatTimeline, event: eventRecords.evShareToTimeline },
};

/** Sends a message about a quote, and shows an error if that fails. `subject`: its name in the statistics. */
export const sendToWechat = async (to: keyof typeof targets, message: WechatShareMessage, subject: string) => {
  const { share, event } = targets[to];
  const { code, msg } = await share(message);
  if (msg) overlays.show({ kind: 'alert', title: msg, buttons: [{ text: I18n.t('common.confirm') }] });
  if (!code) track(event, subject);
};
