import type { ReactNode } from 'react';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { useAccountState } from './useAccountState';

type Props = { button: string; isBusy?: boolean; onSubmit: () => void; children: ReactNode };

/** A form that is locked, with a busy button, while its account task runs. */
export const AccountForm = ({ button, isBusy = false, onSubmit, children }: Props) => {
  const isLocked = useAccountState('fetching') || isBusy;
  return (
    <Screen
      isLocked={isLocked}
      foot={
        <Button type="primary" loading={isLocked} onPress={onSubmit}>
          {button}
        </Button>
      }
    >
      {children}
    </Screen>
  );
};
