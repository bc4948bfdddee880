import { useState } from 'react';
import type { ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { I18n } from '#/core/text/I18n';
import { isPhoneNumber, phoneDigits } from '../shared/accountRules';
import { PhoneField } from '../shared/PhoneField';
import { useAccountState } from '../shared/useAccountState';
import { ResetForm } from './ResetForm';

/** Resets the password of an account with a phone number. */
export default function ResetPwd({ route }: ScreenProps<'ResetPwd'>) {
  const [isSignedIn] = useState(!!useAccountState('nimboAuth'));
  const [tel, setTel] = useState(phoneDigits(route.params?.account ?? ''));
  const findFault = (captcha: string) => {
    if (!isPhoneNumber(tel)) return 'register.inputCorrectPhone';
    return captcha ? undefined : 'register.inputVerifyCode2';
  };
  return (
    <ResetForm
      title={isSignedIn ? I18n.t('userCenterIntl.password') : undefined}
      accountFields={{ tel }}
      findFault={findFault}
    >
      {(fieldProps) => (
        <PhoneField value={tel} onChangeText={setTel} sendCode={appActions.sendResetPwdSms} {...fieldProps} />
      )}
    </ResetForm>
  );
}
