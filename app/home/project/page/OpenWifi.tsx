/*
 * Shows a notice whose action starts editing the family's Wi-Fi.
 */
import { LateNotice } from '#/components/screen/LateNotice';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly } from '../../shared/LookOnly';
import { useFamilyWifi } from '../../shared/useFamilyWifi';

/** Warns that the family's Wi-Fi, called `name`, has no password. */
export function OpenWifi({ home, name }: { home: NetworkRecord; name: string }) {
  const { edit } = useFamilyWifi(home, true);
  // The warning appears for a user who may only look at the home too, but without an action, as he
  // can't set the password.
  return (
    <LateNotice
      text={I18n.t('home.openWifiText', { name })}
      action={I18n.t('home.setPassword')}
      onAction={isLookOnly(home) ? undefined : edit}
    />
  );
}
