import { useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useAccountState } from '../shared/useAccountState';

/**
 * `askToSignOut` signs the user out if he agrees. That first saves what the cloud lacks, which can take a while: `wait`
 * covers the screen meanwhile.
 */
export const useSignOut = () => {
  const t = I18n.t;
  const login = useAccountState('nimboAuth');
  const fetching = useAccountState('fetching');
  const [isUnderWay, setUnderWay] = useState(false);
  // Other tasks set this flag, too.
  if (isUnderWay && !fetching) setUnderWay(false);
  const signOut = () => {
    store.dispatch(appActions.logout());
    setUnderWay(true);
  };
  const askToSignOut = () =>
    ask({
      title: t('account.exitAccount'),
      message: t(login ? 'account.changeAccount' : 'account.keptUntilSignOut'),
      buttons: [
        { text: t('common.noAndThankyou'), style: 'cancel' },
        { text: t('account.exitAccount'), onPress: signOut },
      ],
    });
  return { askToSignOut, wait: <LoadingModal visible={isUnderWay} txt={t('account.signingOut')} /> };
};
