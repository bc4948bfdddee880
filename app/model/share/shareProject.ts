import { Constant } from '#/core/constants/Constant';
import { type AlertButton, overlays } from '#/core/overlays';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import type { ShareOffer } from '#/core/store/shareMessage';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { acceptShare } from '#/model/share/acceptShare';
import { dismissShare, readDismissedShares } from '#/model/share/dismissedShares';
import { noticeRecvShareNetwork } from '#/model/share/noticeRecvShareNetwork';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';

/** The offer that was shown last. */
let lastOffer = '';

/** Lets the offer be shown again when the application comes back. */
const allowAgain = (shareCode: string) => {
  if (lastOffer === shareCode) lastOffer = '';
};

export type AcceptedOffer = Pick<ShareOffer, 'networkName'> & {
  /** The networks (`lnid`) that the phone knew before. */
  knownIds: ReadonlySet<string>;
};

type Renew = (accepted: AcceptedOffer) => Promise<unknown>;

/**
 * Accepts a network that another user shares, and shows a message until it is among the user's networks. If that fails,
 * offers it again. `renew` reads the user's networks.
 */
const acceptOffer = async (offer: ShareOffer, renew: Renew) => {
  const login = store.getState().app.nimboAuth;
  // Not later: a synchronisation under way may find the network first.
  const knownIds = new Set(networkStore.queryNetwork().map(({ lnid }) => lnid));
  const waitingNote = overlays.show({
    kind: 'toast',
    text: I18n.t('common.pleaseWait2'),
    position: 'center',
    duration: 0,
  });
  try {
    const { success, msg } = await acceptShare(offer);
    if (!success) {
      // If the user has signed out meanwhile, the offer waits until the application comes back.
      return isCurrentLogin(login) ? askAgain(offer, renew, msg) : allowAgain(offer.shareCode);
    }
    // A synchronisation under way may have read the shared networks too early.
    await syncEnd();
    await renew({ networkName: offer.networkName, knownIds });
  } finally {
    waitingNote.close();
  }
};

const askAgain = (offer: ShareOffer, renew: Renew, message: string) => {
  const buttons: AlertButton[] = [
    { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => allowAgain(offer.shareCode) },
    { text: I18n.t('common.retry'), onPress: () => void acceptOffer(offer, renew) },
  ];
  overlays.show({ kind: 'alert', isGeneral: true, title: I18n.t('netShare.offerTitle'), message, buttons });
};

/**
 * Offers the user the network that another user shares with him, if the clipboard holds such an offer. Only in the home
 * editions. `renew` reads the user's networks after he has accepted it.
 */
export const shareProject = async (renew: Renew = () => syncNetworks()): Promise<void> => {
  if (!store.getState().app.nimboAuth) return;
  // Reads the clipboard into the store, as `shareParse`.
  await noticeRecvShareNetwork();
  // The login may have expired while an iPhone asked the user whether the clipboard may be read.
  const { nimboAuth, shareParse } = store.getState().app;
  if (!nimboAuth || !shareParse || !Constant.isHomeApp()) return;
  const { shareCode } = shareParse;
  if ((await readDismissedShares()).includes(shareCode) || shareCode === lastOffer) return;
  lastOffer = shareCode;
  overlays.show({
    kind: 'alert',
    isGeneral: true,
    title: I18n.t('netShare.offerTitle'),
    message: I18n.t('netShare.offerText', shareParse),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => void dismissShare(shareCode) },
      { text: I18n.t('netShare.takeOver'), onPress: () => void acceptOffer(shareParse, renew) },
    ],
  });
};
