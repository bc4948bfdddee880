import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import {
  AccountForm,
  CodeField,
  Fields,
  isAccountPassword,
  isPhoneNumber,
  mayUseNetwork,
  NewPasswordField,
  PhoneField,
  useAccountState,
  useFieldOrder,
} from '#/features/account';
import { PrivacyConsent } from './PrivacyConsent';

/**
 * Creates an account for a home owner, with his phone number, a code that is sent to it and a password, and signs him
 * in.
 */
export default function HomeRegister() {
  const t = I18n.t;
  useHeader({ title: t('login.register') });
  const fetching = useAccountState('fetching');
  const [tel, setTel] = useState('');
  const [captcha, setCaptcha] = useState('');
  const [password, setPassword] = useState('');
  const [isAgreed, setAgreed] = useState(false);
  /** Returns the text that says what is missing in the form. */
  const findFault = () => {
    if (!isPhoneNumber(tel)) return 'register.inputCorrectPhone';
    if (!captcha) return 'register.inputVerifyCode2';
    if (!isAccountPassword(password)) return 'register.imputPwdTip';
    return isAgreed ? undefined : 'homeLogin.agreeText';
  };
  const submit = async () => {
    if (fetching || !(await mayUseNetwork())) return;
    const fault = findFault();
    if (fault) return tell('common.notice', t(fault));
    store.dispatch(appActions.register({ tel, captcha, password, role: 'Owner' }));
  };
  const field = useFieldOrder(3, submit);
  return (
    <AccountForm button={t('login.register')} onSubmit={submit}>
      <Fields>
        <PhoneField value={tel} onChangeText={setTel} sendCode={appActions.sendRegisterSms} {...field(0)} />
        <CodeField value={captcha} onChangeText={setCaptcha} {...field(1)} />
        <NewPasswordField label={t('common.password')} value={password} onChangeText={setPassword} {...field(2)} />
      </Fields>
      <PrivacyConsent checked={isAgreed} onChange={setAgreed} />
    </AccountForm>
  );
}
