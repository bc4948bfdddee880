import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { clipboard } from '#/platform/clipboard';

/** Looks whether the clipboard holds the offer of a network, which the store then keeps. */
export const noticeRecvShareNetwork = async (): Promise<void> => {
  store.dispatch(appActions.setClipboard(await clipboard.getString().catch(() => '')));
};
