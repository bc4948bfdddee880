import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button } from '#/components/kit/Button';
import { NetworkItem } from '#/components/network/NetworkItem';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { tell } from '#/components/overlay/tell';
import { radius, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { appActions } from '#/core/store/actions';
import type { ShareOffer } from '#/core/store/shareMessage';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { gotoLogin } from '#/features/account';
import { acceptShare, clearOffer } from '#/model/share/acceptShare';
import { dismissShare, readDismissedShares } from '#/model/share/dismissedShares';
import { useTurn } from '../popups/useTurn';
import { mayUseCloud } from './mayUseCloud';

/** Closes the offer. It comes again the next time that the application reads the clipboard. */
const hideForNow = () => store.dispatch(appActions.setClipboard(''));

/** Accepts the shared network. Returns whether that succeeded. */
const accept = async (offer: ShareOffer): Promise<boolean> => {
  if (!(await mayUseCloud())) return false;
  const { success, msg, isUnanswered } = await acceptShare(offer);
  if (!success) tell(isUnanswered ? 'common.notice' : 'projectV2.receiveShareNetErr', msg);
  return success;
};

/**
 * Offers the network that another user shares, if his message is on the clipboard. The user can accept the network or
 * dismiss the offer for good.
 */
export function ShareReceipt({ onAccepted }: { onAccepted: () => void }) {
  const offer = useSelector(({ app }: StoreState) => app.shareParse);
  const isOffered = useSelector(({ app }: StoreState) => !!app.shareNet);
  const [dismissed, setDismissed] = useState<string[]>();
  const { run: acceptOffer, isBusy } = useWrite(accept, [], (isAccepted) => isAccepted && onAccepted());
  useEffect(() => {
    void readDismissedShares().then(setDismissed);
  }, []);
  const isMyTurn = useTurn(isOffered && !!dismissed && !dismissed.includes(offer?.shareCode ?? ''));
  if (!offer) return null;

  const { shareCode, accountName } = offer;
  const dismiss = () => {
    void dismissShare(shareCode).then(setDismissed);
    hideForNow();
  };
  const _onAddShareNetPress = async () => {
    if (!shareCode) {
      await clearOffer();
      return tell('common.notice', I18n.t('projectV2.getShareCodeErr'));
    }
    if (!store.getState().app.nimboAuth) {
      hideForNow();
      return gotoLogin();
    }
    acceptOffer(offer);
  };
  const title = I18n.t('home2.offerTitle');
  return (
    <ModalSheet
      isOpen={isMyTurn}
      position="top"
      backdropOpacity={0.01}
      backdropPressToClose={!isBusy}
      backButtonClose={!isBusy}
      // If the user taps beside it, he is asked again when he returns.
      onDismiss={hideForNow}
      label={title}
    >
      <SheetHead title={title} onClose={isBusy ? undefined : dismiss} />
      <View style={styles.body}>
        <NetworkItem networkItem={offer} isImport style={styles.network} />
        <View>
          <Text style={type.text}>{I18n.t('home2.sharePro', { accountName })}</Text>
          <Text style={styles.tip}>{I18n.t('home2.receiptTip1')}</Text>
          <Text style={styles.tip}>{I18n.t('home2.receiptTip2')}</Text>
        </View>
        <Button type="primary" loading={isBusy} onPress={_onAddShareNetPress}>
          {I18n.t(isBusy ? 'home2.receipting' : 'home2.receiptPro')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: space.l, paddingHorizontal: space.l, paddingBottom: space.xl },
  network: { marginHorizontal: 0, marginBottom: 0, borderRadius: radius.card, backgroundColor: Colors.bg1 },
  tip: { ...type.text, color: Colors.text2 },
});
