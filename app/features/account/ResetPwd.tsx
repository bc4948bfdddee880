import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { space } from '#/components/theme';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isPhoneNumber } from './accountRules';
import { CodeButton } from './CodeButton';
import { mayUseNetwork } from './mayUseNetwork';
import { tell } from './say';
import { passwordProblem, TwoPasswords } from './TwoPasswords';
import { useAccountState } from './useAccountState';
import { usePhoneCode } from './usePhoneCode';

/** A new password for an account that is known by its phone number. */
export default function ResetPwd() {
  const t = I18n.t;
  const fetching = useAccountState('fetching');
  const code = usePhoneCode(appActions.sendResetPwdSms);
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

  return (
    <Screen
      foot={
        <Button type="primary" loading={fetching} onPress={submit}>
          {t('account.resetPassword')}
        </Button>
      }
    >
      <Card style={styles.form}>
        <Field label={t('account.phoneNumber')}>
          <Input
            value={tel}
            onChangeText={setTel}
            placeholder={t('login.inputPhone')}
            keyboardType="phone-pad"
            autoComplete="tel"
            maxLength={11}
            unit={<CodeButton left={code.left} onPress={() => code.request(tel)} />}
          />
        </Field>
        <Field label={t('account.captcha')}>
          <Input
            value={captcha}
            onChangeText={(text) => setCaptcha(text.trim())}
            placeholder={t('account.inputCaptcha')}
            keyboardType="number-pad"
            autoComplete="one-time-code"
          />
        </Field>
        <TwoPasswords value={passwords} onChange={setPasswords} onSubmit={submit} />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
