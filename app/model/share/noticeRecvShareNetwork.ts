import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { clipboard } from '#/platform/clipboard';

const readClipboard = async () => {
  store.dispatch(appActions.setClipboard(await clipboard.getString().catch(() => '')));
};

let currentRead: Promise<void> | undefined;

/**
 * Reads the clipboard into the store, which recognises the offer of a network. Calls at the same time share one read:
 * iPhones ask the user each time.
 */
export const noticeRecvShareNetwork = (): Promise<void> => {
  currentRead ??= readClipboard().finally(() => {
    currentRead = undefined;
  });
  return currentRead;
};
