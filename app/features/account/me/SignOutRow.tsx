import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { useSignOut } from './useSignOut';

export function SignOutRow() {
  const t = I18n.t;
  const { signOut, wait } = useSignOut();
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
      <Row title={t('common.exit')} danger arrow={false} onPress={askFirst} />
      {wait}
    </>
  );
}
