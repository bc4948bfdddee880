import { Empty } from '#/components/screen/Empty';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** In place of what belongs to somebody who is signed in. */
export const SignIn = () => (
  <Empty
    icon="account"
    title={I18n.t('Partner.signInFirst')}
    action={I18n.t('account.goLogin')}
    onAction={() => navigate('Login')}
  />
);
