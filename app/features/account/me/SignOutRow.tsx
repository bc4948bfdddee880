import { useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Row } from '#/components/screen/Row';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useAccountState } from '../useAccountState';

/** Signing out saves what the cloud doesn't have yet, which can take a while. */
export function SignOutRow() {
  const t = I18n.t;
  const fetching = useAccountState('fetching');
  const [started, setStarted] = useState(false);
  // Others set the flag too, each for its own work.
  if (started && !fetching) setStarted(false);

  const signOut = () => {
    store.dispatch(appActions.logout());
    setStarted(true);
  };
  const askFirst = () =>
    ask({
      title: t('account.exitAccount'),
      message: t('account.changeAccount'),
      buttons: [
        { text: t('common.noAndThankyou'), style: 'cancel' },
        { text: t('account.exitAccount'), onPress: signOut },
      ],
    });

  return (
    <>
      <Row title={t('common.exit')} danger onPress={askFirst} />
      <LoadingModal visible={started} txt={t('account.signingOut')} />
    </>
  );
}
