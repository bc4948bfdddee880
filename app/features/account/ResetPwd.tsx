import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { space } from '#/components/theme';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isPhoneNumber } from './accountRules';
import { CodeField } from './CodeField';
import { mayUseNetwork } from './mayUseNetwork';
import { PhoneField } from './PhoneField';
import { tell } from './say';
import { passwordProblem, TwoPasswords } from './TwoPasswords';
import { useAccountState } from './useAccountState';
import { useFieldOrder } from './useFieldOrder';

/** A new password for an account that is known by its phone number. */
export default function ResetPwd() {
  const t = I18n.t;
  const fetching = useAccountState('fetching');
  const [tel, setTel] = useState('');
  const [captcha, setCaptcha] = useState('');
  const [passwords, setPasswords] = useState<[string, string]>(['', '']);
  useHeader({ title: t('account.fogetPassword') });

  const submit = async () => {
    if (!(await mayUseNetwork())) return;
    const fault = !isPhoneNumber(tel)
      ? 'register.inputCorrectPhone'
      : !captcha
        ? 'register.inputVerifyCode2'
        : passwordProblem(passwords);
    if (fault) return tell('common.notice', t(fault));
    store.dispatch(appActions.resetPwd({ tel, password: passwords[0], captcha }));
  };
  const field = useFieldOrder(4, submit);

  return (
    <Screen
      foot={
        <Button type="primary" loading={fetching} onPress={submit}>
          {t('account.resetPassword')}
        </Button>
      }
    >
      <Card style={styles.form}>
        <PhoneField value={tel} onChangeText={setTel} sendCode={appActions.sendResetPwdSms} {...field(0)} />
        <CodeField value={captcha} onChangeText={setCaptcha} {...field(1)} />
        <TwoPasswords value={passwords} onChange={setPasswords} inputs={[field(2), field(3)]} />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
