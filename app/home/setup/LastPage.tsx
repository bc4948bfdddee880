import type { ReactNode } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

type Props = { title: string; onLeave: () => void; children: ReactNode };

/** Ends a setup: whichever way it is left, nothing of it is opened again. */
export function LastPage({ title, onLeave, children }: Props) {
  useHeader({ title, onBack: onLeave });
  useBackButton(onLeave);
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onLeave}>
          {I18n.t('common.complete')}
        </Button>
      }
    >
      {children}
    </Screen>
  );
}
