import { ShareModal } from '#/components/share/ShareModal';
import { ShareModalEn } from '#/components/share/ShareModalEn';
import { shareToWechatSession, type WechatShareMessage } from '#/components/share/shareToWechat';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { platformName } from '#/platform/phone';
import type { DeliveryReport } from './makeReport';

type Props = { isOpen: boolean; onClosed: () => void; network: NetworkRecord; report: DeliveryReport };

/** A sheet on which the user chooses the application with which he sends the report to the customer. */
export function ShareReport({ isOpen, onClosed, network, report }: Props) {
  const message: WechatShareMessage = {
    title: `${report.title}.pdf`,
    description: I18n.t('deliveryReport.title'),
    type: 'file',
    filePath: report.path,
  };
  const _shareToSession = async () => {
    trackEvent(eventRecords.evShareDeliveryReportToWeChat, undefined, { network });
    onClosed();
    const { msg } = await shareToWechatSession(null, () => message);
    if (msg) toast.showCenterTips(msg);
  };
  const sheet = { isOpen, onClosed, closeShareModal: onClosed, shareToSession: () => void _shareToSession() };
  return Constant.isIntlVersion() ? (
    <ShareModalEn
      {...sheet}
      shareData={message}
      shareApps={platformName === 'android' ? 'wechat,whatsapp,email' : 'wechat,others'}
    />
  ) : (
    <ShareModal {...sheet} />
  );
}
