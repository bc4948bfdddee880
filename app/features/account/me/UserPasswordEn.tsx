import { useLayoutEffect } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** A password is changed the way a lost one is: with a code that the account's owner gets. */
export default function UserPasswordEn() {
  useHeader({ title: I18n.t('userCenterIntl.password') });
  useLayoutEffect(() => replace('ResetPwdEn'), []);
  return null;
}
