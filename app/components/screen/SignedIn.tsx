import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { Empty } from './Empty';
import { Screen } from './Screen';

/** In place of what only belongs to somebody who is signed in. */
export const SignIn = () => (
  <Empty
    icon="account"
    title={I18n.t('staffCompany.signedOut')}
    action={I18n.t('account.goLogin')}
    onAction={() => navigate('Login')}
  />
);

/** A page about what belongs to an account. */
export function SignedIn({ children }: { children: (account: string) => ReactNode }) {
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account);
  if (account) return children(account);
  return (
    <Screen>
      <SignIn />
    </Screen>
  );
}
