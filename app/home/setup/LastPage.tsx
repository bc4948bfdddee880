import type { ReactNode } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { askUnlessStored, NotStored, useNotStored } from '#/features/createNet';

type Props = { title: string; lnid: string; onLeave: () => void; children: ReactNode };

/**
 * The last page of a setup. Both its button and Back call `onLeave`, after a question if the phone could not store the
 * new home.
 */
export function LastPage({ title, lnid, onLeave, children }: Props) {
  const isNotStored = useNotStored(lnid);
  const leave = () => askUnlessStored(isNotStored, onLeave);
  useHeader({ title, onBack: leave });
  useBackButton(leave);
  return (
    <Screen
      foot={
        <Button type="primary" onPress={leave}>
          {I18n.t('common.complete')}
        </Button>
      }
    >
      <NotStored lnid={lnid} />
      {children}
    </Screen>
  );
}
