/*
 * Gives components the signed-in account and a name to show for it. Both come from the store, and
 * a read keyed by account puts the fetched account info there.
 */
import { useSelector } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { useRead } from '#/core/useRead';
import { getAccountInfo } from '#/services/cloud/accountInfo';

export const userKey = (...account: string[]) => ['homeUser', ...account];

/** Reads the name of the signed-in user. `account` is empty if there is none. */
export const useUser = () => {
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const userName = useSelector(({ tamvelo }: StoreState) => tamvelo.homeUser?.userName as string | undefined);
  useRead(userKey(account), async () => {
    if (!account) return {};
    const user = await getAccountInfo();
    // The user may have signed out or changed accounts while the request ran; a late answer must
    // not name the wrong user.
    if (user.success && store.getState().app.nimboAuth?.account === account)
      store.dispatch(appActions.setHomeUser(user));
    return user;
  });
  // Shows the account itself while no name is known.
  return { account, userName: account ? userName || account : undefined };
};
