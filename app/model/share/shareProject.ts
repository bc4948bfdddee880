import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { importShareNet } from '#/model/share/importShareNet';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { clipboard } from '#/platform/clipboard';

/** Looks whether the clipboard holds a network that somebody offers, for who is logged in. */
export const shareProject = async () => {
  if (!store.getState().app.nimboAuth) return;
  store.dispatch(appActions.setClipboard(await clipboard.getString().catch(() => '')));
  const { shareParse } = store.getState().app;
  if (!shareParse || !Constant.isHomeApp()) return;
  const accept = async () => {
    const { success, msg } = await importShareNet(shareParse.shareCode);
    if (!success) return toast.showCenterTips(msg);
    await clipboard.setString('');
    store.dispatch(appActions.setClipboard(''));
    await syncNetworks();
  };
  overlays.show({
    kind: 'alert',
    title: I18n.t('netShare.offerTitle'),
    message: I18n.t('netShare.offerText', shareParse),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('netShare.takeOver'), onPress: () => void accept() },
    ],
  });
};
