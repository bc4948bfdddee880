import type { ComponentProps } from 'react';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';

/** For pages about somebody's events, which nobody sees without a login. */
export const SignedInScreen = (props: ComponentProps<typeof Screen>) => (
  <SignedIn>{() => <Screen {...props} />}</SignedIn>
);
