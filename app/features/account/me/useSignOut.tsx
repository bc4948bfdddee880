import { useState } from 'react';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useAccountState } from '../shared/useAccountState';

/** Signing out first saves what the cloud lacks, which can take a while. `wait` covers the screen meanwhile. */
export const useSignOut = () => {
  const fetching = useAccountState('fetching');
  const [isUnderWay, setUnderWay] = useState(false);
  // Other tasks set this flag, too.
  if (isUnderWay && !fetching) setUnderWay(false);
  const signOut = () => {
    store.dispatch(appActions.logout());
    setUnderWay(true);
  };
  return { signOut, wait: <LoadingModal visible={isUnderWay} txt={I18n.t('account.signingOut')} /> };
};
