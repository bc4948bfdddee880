import { useSyncExternalStore } from 'react';
import { askBefore } from '#/components/overlay/askBefore';
import { LateNotice } from '#/components/screen/LateNotice';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';

const subscribe = (change: () => void) => networkStore.addListener('change', change).remove;

/** Whether the phone can't store the new network. */
export const useNotStored = (lnid: string): boolean =>
  useSyncExternalStore(subscribe, () => networkStore.isRefused({ lnid }));

/** Asks before the user leaves a network that the phone hasn't stored. */
export const askUnlessStored = (isNotStored: boolean, goOn: () => void): void => {
  const t = I18n.t;
  const question = { title: t('common.notice'), message: t('createNet2.notStored'), act: t('createNet2.goOnAnyway') };
  if (isNotStored) askBefore(question, goOn);
  else goOn();
};

/** Warns until the phone has stored the new network, and tries again. */
export function NotStored({ lnid }: { lnid: string }) {
  const isNotStored = useNotStored(lnid);
  const again = useWrite(() => networkStore.flushDb(), []);
  return isNotStored ? (
    <LateNotice
      tone="danger"
      text={I18n.t('createNet2.notStored')}
      action={I18n.t('common.retry')}
      onAction={() => again.run()}
    />
  ) : null;
}
