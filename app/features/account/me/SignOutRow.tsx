import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { useAccountState } from '../shared/useAccountState';
import { useSignOut } from './useSignOut';

/**
 * A row that signs the user out, after a question. It also stands there after a login has expired, because the user's
 * data is still visible.
 */
export function SignOutRow() {
  const t = I18n.t;
  const login = useAccountState('nimboAuth');
  const { signOut, wait } = useSignOut();
  const askFirst = () =>
    ask({
      title: t('account.exitAccount'),
      message: t(login ? 'account.changeAccount' : 'account.keptUntilSignOut'),
      buttons: [
        { text: t('common.noAndThankyou'), style: 'cancel' },
        { text: t('account.exitAccount'), onPress: signOut },
      ],
    });

  return (
    <>
      <Row title={t('common.exit')} danger arrow={false} onPress={askFirst} />
      {wait}
    </>
  );
}
