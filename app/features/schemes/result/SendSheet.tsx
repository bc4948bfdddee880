import { ShareModal } from '#/components/share/ShareModal';
import { ShareModalEn } from '#/components/share/ShareModalEn';
import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { Constant } from '#/core/constants/Constant';
import { sendToWechat } from '../making/sendToWechat';

type Props = {
  /** The sheet is open while there is something to send. */
  message?: WechatShareMessage;
  onClosed: () => void;
};

/** Where the customer gets the quote. */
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
