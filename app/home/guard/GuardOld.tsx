import type { ScreenProps } from '#/core/navigation';
import { GuardPage } from './GuardPage';

/** The same for routers that only keep times. */
export default function GuardOld({ route }: ScreenProps<'GuardOld'>) {
  return <GuardPage route={route} />;
}
