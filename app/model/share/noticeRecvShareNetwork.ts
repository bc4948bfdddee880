import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { clipboard } from '#/platform/clipboard';

const look = async () => {
  store.dispatch(appActions.setClipboard(await clipboard.getString().catch(() => '')));
};

let looking: Promise<void> | undefined;

/**
 * Looks whether the clipboard holds the offer of a network, which the store then keeps. Who asks meanwhile waits for the
 * same look: iPhones ask the user at each.
 */
export const noticeRecvShareNetwork = (): Promise<void> => {
  looking ??= look().finally(() => {
    looking = undefined;
  });
  return looking;
};
