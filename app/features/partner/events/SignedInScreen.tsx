import type { ComponentProps } from 'react';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/features/company';

/** For pages about somebody's events, which nobody sees without a login. */
export const SignedInScreen = (props: ComponentProps<typeof Screen>) => (
  <SignedIn>{() => <Screen {...props} />}</SignedIn>
);
