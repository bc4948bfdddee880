import { ShareModal } from '#/components/share/ShareModal';
import { ShareModalEn } from '#/components/share/ShareModalEn';
import { shareToWechatSession, type WechatShareMessage } from '#/components/share/shareToWechat';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { usesMail } from '#/features/account';

type Props = { message?: string; onClosed: () => void };

/** Lets the user choose the application that sends the invitation `message`. Open while that is set. */
export function SendSheet({ message, onClosed }: Props) {
  const t = I18n.t;
  const shareData: WechatShareMessage = { type: 'text', description: message };
  const send = async () => {
    onClosed();
    const { code, msg } = await shareToWechatSession(shareData);
    if (code) toast.showCenterTips(msg);
  };
  const sheet = { isOpen: !!message, onClosed, closeShareModal: onClosed, shareToSession: () => void send() };
  const text = t('netShare.shareInvitationGenerated');
  return usesMail() ? (
    <ShareModalEn {...sheet} shareData={shareData} shareDescription={text} shareApps="whatsapp,email,wechat,others" />
  ) : (
    <ShareModal {...sheet} shareDescription={text} />
  );
}
