import type { ComponentProps } from 'react';
import { useSelector } from 'react-redux';
import { Screen } from '#/components/screen/Screen';
import type { StoreState } from '#/core/store/types';
import { SignIn } from '../SignIn';

/** For pages about somebody's events, which nobody sees without a login. */
export function SignedInScreen({ children, ...screen }: ComponentProps<typeof Screen>) {
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth?.account);
  return isSignedIn ? (
    <Screen {...screen}>{children}</Screen>
  ) : (
    <Screen>
      <SignIn />
    </Screen>
  );
}
