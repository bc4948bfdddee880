import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { Empty } from './Empty';
import { Screen } from './Screen';

/** Replaces content that needs an account. */
export const SignIn = () => (
  <Empty
    icon="account"
    title={I18n.t('staffCompany.signedOut')}
    action={I18n.t('account.goLogin')}
    onAction={() => navigate('Login')}
  />
);

/**
 * Shows a page to signed-in users, and to others an invitation to sign in. If the login ends while the page is open,
 * the page is only hidden, so that it keeps what was typed.
 */
export function SignedIn({ children }: { children: (account: string) => ReactNode }) {
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account);
  const [lastAccount, setLastAccount] = useState(account);
  if (account && account !== lastAccount) setLastAccount(account);
  return (
    <>
      {lastAccount ? (
        <View style={account ? styles.page : styles.waiting}>{children(account ?? lastAccount)}</View>
      ) : null}
      {account ? null : (
        <Screen>
          <SignIn />
        </Screen>
      )}
    </>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 }, waiting: { display: 'none' } });
