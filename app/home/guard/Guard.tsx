/*
 * Hands its route to `GuardPage`, which does all the work.
 */
import type { ScreenProps } from '#/core/navigation';
import { GuardPage } from './GuardPage';

export default function Guard({ route }: ScreenProps<'Guard'>) {
  return <GuardPage route={route} />;
}
