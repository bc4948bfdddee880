import { ShareModal } from '#/components/share/ShareModal';
import { ShareModalEn } from '#/components/share/ShareModalEn';
import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { Constant } from '#/core/constants/Constant';
import { sendToWechat } from '../making/sendToWechat';

type Props = {
  /** The message to send. The sheet is open while this is set. */
  message?: WechatShareMessage;
  onClosed: () => void;
};

/** Chooses how to send the quote to the customer. */
export const SendSheet = ({ message, onClosed }: Props) => {
  const toChat = () => {
    onClosed();
    if (message) void sendToWechat('chat', message, 'excel方案分享成功');
  };
  const sheet = { isOpen: !!message, onClosed, shareToSession: toChat };
  return Constant.isIntlVersion() ? (
    <ShareModalEn {...sheet} closeShareModal={onClosed} shareData={message} shareApps="wechat,whatsapp,email" />
  ) : (
    <ShareModal {...sheet} />
  );
};
