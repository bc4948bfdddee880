import { useLayoutEffect } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Changes the password like a forgotten one, with a code. */
export default function UserPasswordEn() {
  useHeader({ title: I18n.t('userCenterIntl.password') });
  useLayoutEffect(() => replace('ResetPwdEn'), []);
  return null;
}
