import type { ReactNode } from 'react';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { useAccountState } from './useAccountState';

type Props = { button: string; onSubmit: () => void; children: ReactNode };

/** A form that is locked, with a busy button, while its account task runs. */
export const AccountForm = ({ button, onSubmit, children }: Props) => {
  const fetching = useAccountState('fetching');
  return (
    <Screen
      isLocked={fetching}
      foot={
        <Button type="primary" loading={fetching} onPress={onSubmit}>
          {button}
        </Button>
      }
    >
      {children}
    </Screen>
  );
};
