import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { nimboPost } from '#/services/cloud/transport';
import { isMailAddress } from './accountRules';
import { tellUnactivated } from './activation';
import { CodeButton } from './CodeButton';
import { CodeField } from './CodeField';
import { getMailState, isUnactivated, NO_ACCOUNT } from './registration';
import { messageOf, type Reply, tell } from './say';
import { passwordProblem, TwoPasswords } from './TwoPasswords';
import { useAccountState } from './useAccountState';
import { useCountdown } from './useCountdown';
import { useFieldOrder } from './useFieldOrder';

/** A new password for an account that is known by its mail address. */
export default function ResetPwdEn() {
  const t = I18n.t;
  const fetching = useAccountState('fetching');
  const closed = useRef(false);
  const { left, start } = useCountdown();
  const [account, setAccount] = useState('');
  const [verifyCode, setVerifyCode] = useState('');
  const [passwords, setPasswords] = useState<[string, string]>(['', '']);
  const [fetchVerifyCode, setFetching] = useState(false);
  useHeader({ title: t('account.fogetPassword') });
  useEffect(
    () => () => {
      closed.current = true;
    },
    [],
  );

  const sendCode = async () => {
    const { code: state, area } = await getMailState(account);
    if (closed.current) return;
    if (isUnactivated(state)) return tellUnactivated(account, area, 'ForgotPwdIntl.cannotReset');
    if (state === NO_ACCOUNT) return tell('Common.Notice', t('ForgotPwdIntl.emailNotExist'));
    const { code } = await nimboPost<Reply>('/ssoPass/checkcode', { account: account.trim() });
    if (closed.current) return;
    if (code !== 0) return toast.showCenterTips(t('ForgotPwdIntl.sendCodeFailed'));
    start();
    tell('Common.Notice', t('ForgotPwdIntl.sendCodeSuccess'));
  };

  const requestCode = async () => {
    if (!isMailAddress(account)) return tell('RegisterIntl.tip', t('RegisterIntl.rightEmailAdd'));
    setFetching(true);
    try {
      await sendCode();
    } catch (error) {
      if (!closed.current) tell('Common.Notice', messageOf(error));
    } finally {
      setFetching(false);
    }
  };

  const submit = () => {
    const fault = passwordProblem(passwords);
    if (fault) return tell('common.notice', t(fault));
    const [password] = passwords;
    const payload = { account: account.trim(), password: password.trim(), captcha: verifyCode };
    store.dispatch(appActions.resetPwd(payload));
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
        <Field
          label={t('ForgotPwdIntl.username')}
          extra={<Text style={type.note}>{t('ForgotPwdIntl.usernameTip')}</Text>}
        >
          <Input
            value={account}
            onChangeText={setAccount}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            unit={<CodeButton left={left} busy={fetchVerifyCode} onPress={requestCode} />}
            {...field(0)}
          />
        </Field>
        <CodeField value={verifyCode} onChangeText={setVerifyCode} {...field(1)} />
        <TwoPasswords value={passwords} onChange={setPasswords} inputs={[field(2), field(3)]} />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
