import { type ReactNode, useState } from 'react';
import { HandOverQrBox } from '#/components/overlay/HandOverQrBox';
import { tell } from '#/components/overlay/tell';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { ShareModal } from '#/components/share/ShareModal';
import { shareToWechatSession, shareToWechatTimeline } from '#/components/share/shareToWechat';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { makeShareCode } from '#/features/netShare';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import { type Offer, ownersCard, ownersLink, praise } from './shareMessages';

type Props = {
  network: NetworkRecord;
  createNetTakeTime: number;
  /** Home routers are handed over to their owners. */
  isForOwner: boolean;
  /** More rows, above these. */
  children?: ReactNode;
};

/**
 * Lets the installer tell friends of the new network, or hand it over to its owner, who scans a code or gets a card in
 * a chat.
 */
export function PassOn({ network, createNetTakeTime, isForOwner, children }: Props) {
  const t = I18n.t;
  const [shownDialog, setShownDialog] = useState<'praise' | 'code' | 'card'>();
  const [offer, setOffer] = useState<Offer>();
  const close = () => setShownDialog(undefined);

  const handOver = useWrite(
    async (): Promise<Offer> => {
      if (offer) return offer;
      // The network may still be on its way to the cloud.
      await syncEnd();
      const [knownNetwork = network] = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === network.lnid });
      return { shareCode: await makeShareCode(knownNetwork), groupId: knownNetwork.nimboGroupId };
    },
    [],
    (newOffer) => {
      setOffer(newOffer);
      setShownDialog('code');
    },
  );
  const shareToTimeline = async () => {
    close();
    const { code, msg } = await shareToWechatTimeline(praise(createNetTakeTime));
    if (msg) tell('common.notice', msg);
    if (!code) trackEvent(eventRecords.evShareToTimeline, '新建网络成功分享');
  };
  const shareToChat = async () => {
    const message = shownDialog === 'card' && offer ? ownersCard(offer) : praise(createNetTakeTime);
    close();
    const { msg } = await shareToWechatSession(message);
    if (msg) toast.showCenterTips(msg);
  };

  return (
    <>
      <Rows>
        {children}
        {isForOwner ? (
          <Row
            icon="home"
            title={t('createNet.deliveryOwner')}
            note={t('createNet.deliveryOwnerNote')}
            disabled={handOver.isBusy}
            onPress={() => handOver.run()}
          />
        ) : null}
        <Row icon="share" title={t('createNet.tellFriends')} onPress={() => setShownDialog('praise')} />
      </Rows>
      <HandOverQrBox
        visible={shownDialog === 'code'}
        headTitle={t('createNet.deliveryOwner')}
        qrcodeUrl={offer && ownersLink(offer)}
        sureText={t('createNet.wechatDeliveryToOwner')}
        isSureCallBack={() => setShownDialog('card')}
        closeCallBack={close}
      />
      <ShareModal
        isOpen={shownDialog === 'praise' || shownDialog === 'card'}
        onClosed={close}
        shareToTimeline={shownDialog === 'card' ? undefined : () => void shareToTimeline()}
        shareToSession={() => void shareToChat()}
      />
    </>
  );
}
