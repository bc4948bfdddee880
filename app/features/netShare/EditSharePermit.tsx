/*
 * Keeps the chosen right in local state until the user saves it, and sends saving and ending
 * through the same `useWrite`. They therefore share one busy flag, which locks the rows, and one
 * error text below them. Lowering the right and ending the sharing ask the user first, while
 * raising the right is saved at once. After a success a toast appears and the page goes back.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { changeRight, endShare, partnersKey } from './managers';

/** Lets the user choose whether another user may manage the network or only look at it, or end the sharing with him. */
export default function EditSharePermit({ route }: ScreenProps<'EditSharePermit'>) {
  const t = I18n.t;
  const { network, manager } = route.params;
  const { userId, userName } = manager;
  useHeader({ title: t('netShare.netShareMan'), subtitle: network.networkName });
  const [privilege, setPrivilege] = useState(manager.privilege);
  // `base`: the right that the other user has or, after a failed try, may have.
  const { base, noteTry } = useFormBaseline(privilege, manager.privilege);
  const [fault, setFault] = useState<string>();
  // The argument chooses the request. Saving without a chosen right would send nothing and still
  // report success, so the Save button has to stay disabled while `privilege` is empty.
  const { run, isBusy } = useWrite(
    async (action: 'save' | 'end') => {
      if (action === 'end') await endShare(network, manager);
      else if (privilege) {
        // Comes before the request, because one that fails on its way back may have changed the
        // right already. `base` must allow for that, or the button could refuse a choice that
        // still needs saving.
        noteTry();
        await changeRight(network, manager, privilege);
      }
      // Reached when the request above didn't throw, so a failure shows its error text and no
      // toast.
      toast.showCenterTips(t(action === 'save' ? 'netShare.changed' : 'netShare.ended'));
    },
    partnersKey(network),
    () => back(),
    { name: `permit ${network.lnid} ${userId}`, setFault },
  );
  const askToEnd = () =>
    askBefore(
      { title: t('netShare.endTitle'), message: t('netShare.endText', { name: userName }), act: t('netShare.end') },
      () => run('end'),
    );

  /** Warns that the right can come back: an invitation that has been sent stays valid. */
  const askToLower = () =>
    askToConfirm(t('netShare.lowerText', { name: userName }), () => run('save'), {
      title: t('netShare.lowerTitle'),
      act: t('common.save'),
    });

  // `as const` keeps the values as the literals 'WRITE' and 'READ' instead of widening them to
  // `string`, so they can be checked against the type of `privilege`.
  const choices = [
    { value: 'WRITE', title: t('netShare.manage'), note: t('netShare.manageNote') },
    { value: 'READ', title: t('netShare.look'), note: t('netShare.lookNote') },
  ] as const;
  // Save compares with `base`, not with the right in the route's parameters. If `base` is 'WRITE',
  // choosing 'READ' enables the button and a press opens the question; choosing 'WRITE' again
  // disables it. From 'READ' to 'WRITE' a press saves directly.
  return (
    <Screen
      foot={
        <Button
          type="primary"
          loading={isBusy}
          disabled={!privilege || privilege === base}
          onPress={() => (privilege === 'READ' ? askToLower() : run('save'))}
        >
          {t('common.save')}
        </Button>
      }
    >
      <Rows title={t('netShare.mayDo', { name: userName })}>
        {choices.map(({ value, title, note }) => (
          <Row
            key={value}
            {...{ title, note }}
            chosen={value === privilege}
            disabled={isBusy}
            onPress={() => setPrivilege(value)}
          />
        ))}
      </Rows>
      <Rows>
        <Row title={t('netShare.end')} icon="link-off" danger arrow={false} disabled={isBusy} onPress={askToEnd} />
      </Rows>
      {fault ? <Notice tone="danger" text={fault} /> : null}
    </Screen>
  );
}
