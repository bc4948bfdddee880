import { Empty } from '#/components/screen/Empty';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** In place of what only belongs to somebody who is signed in. */
export const SignedOut = () => (
  <Empty
    icon="account"
    title={I18n.t('staffCompany.signedOut')}
    action={I18n.t('account.goLogin')}
    onAction={() => navigate('Login')}
  />
);
