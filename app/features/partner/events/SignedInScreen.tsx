import type { ComponentProps } from 'react';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';

export const SignedInScreen = (props: ComponentProps<typeof Screen>) => (
  <SignedIn>{() => <Screen {...props} />}</SignedIn>
);
