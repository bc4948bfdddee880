import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { acceptShare } from '#/model/share/acceptShare';
import { dismissShare, readDismissedShares } from '#/model/share/dismissedShares';
import { noticeRecvShareNetwork } from '#/model/share/noticeRecvShareNetwork';
import { syncNetworks } from '#/model/sync/syncNetworks';

/** The offer that is before the user, or was last. */
let lastOffer = '';

const accept = async (shareCode: string) => {
  const { success, msg } = await acceptShare(shareCode);
  if (!success) {
    if (lastOffer === shareCode) lastOffer = '';
    return toast.showCenterTips(msg);
  }
  await syncNetworks();
};

/** Looks whether the clipboard holds a network that somebody offers, for who is logged in. */
export const shareProject = async (): Promise<void> => {
  if (!store.getState().app.nimboAuth) return;
  await noticeRecvShareNetwork();
  // An iPhone has asked the user meanwhile, and his login may have run out.
  const { nimboAuth, shareParse } = store.getState().app;
  if (!nimboAuth || !shareParse || !Constant.isHomeApp()) return;
  const { shareCode } = shareParse;
  if ((await readDismissedShares()).includes(shareCode) || shareCode === lastOffer) return;
  lastOffer = shareCode;
  overlays.show({
    kind: 'alert',
    title: I18n.t('netShare.offerTitle'),
    message: I18n.t('netShare.offerText', shareParse),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => void dismissShare(shareCode) },
      { text: I18n.t('netShare.takeOver'), onPress: () => void accept(shareCode) },
    ],
  });
};
