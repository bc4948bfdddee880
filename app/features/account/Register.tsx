import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { space } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isPureNumbers } from '#/model/validators';
import { checkCustomerBindProvider } from '#/services/cloud/customerBind';
import { Agreement } from './Agreement';
import { isAccountPassword, isPhoneNumber } from './accountRules';
import { CodeField } from './CodeField';
import { mayUseNetwork } from './mayUseNetwork';
import { PhoneField } from './PhoneField';
import type { PhoneForm } from './register';
import { tell } from './say';
import { useAccountState } from './useAccountState';
import { useFieldOrder } from './useFieldOrder';

/** Registers a phone number, in bind mode the one that a WeChat user has given. */
export default function Register() {
  const t = I18n.t;
  const navigation = useNavigation();
  const { completeAccount } = (useRoute().params ?? {}) as { completeAccount?: string };
  const fetching = useAccountState('fetching');
  const [form, setForm] = useState({
    tel: completeAccount ?? '',
    captcha: '',
    password: '',
    role: '',
    serviceProvider: '',
    teamName: '',
    userName: '',
  });
  const [phoneErrorTipText, setPhoneError] = useState('');
  const [checkAgreement, setAgreement] = useState(false);
  useHeader({ title: t('login.register') });

  const set = (name: keyof typeof form) => (text: string) => setForm((now) => ({ ...now, [name]: text }));

  const problem = () => {
    if (!checkAgreement) return 'register.assignAgreementTip';
    if (!isPhoneNumber(form.tel)) return 'register.inputCorrectPhone';
    if (!form.captcha) return 'register.inputVerifyCode2';
    if (!isAccountPassword(form.password)) return 'register.imputPwdTip';
    return undefined;
  };

  /** The number must be a provider's; the reason why not stands under its field. */
  const providerIsKnown = async () => {
    const { serviceProvider } = form;
    if (!serviceProvider) return true;
    if (!isPureNumbers(serviceProvider)) return false;
    store.dispatch(appActions.setFetching(true));
    const { success, code, msg } = await checkCustomerBindProvider(serviceProvider);
    // Whoever has gone back meanwhile doesn't want to register any more.
    if (success && navigation.isFocused()) return true;
    store.dispatch(appActions.setFetching(false));
    if (!success) setPhoneError(code === undefined ? msg : t('register.noProvider'));
    return false;
  };

  const submit = async () => {
    if (!(await mayUseNetwork())) return;
    const fault = problem();
    if (fault) return tell('common.notice', t(fault));
    if (!(await providerIsKnown())) return;
    const payload: PhoneForm = form;
    if (!completeAccount) return store.dispatch(appActions.register(payload));
    trackEvent(eventRecords.evClickWechatRegister);
    const { userInfo } = store.getState().app;
    if (userInfo) return store.dispatch(appActions.register({ ...payload, userInfo }));
    store.dispatch(appActions.setFetching(false));
    toast.show(t('register.noWechatInfo3'));
  };
  const field = useFieldOrder(6);

  return (
    <Screen
      foot={
        <Button type="primary" loading={fetching} onPress={submit}>
          {t('register.register')}
        </Button>
      }
    >
      <Card style={styles.form}>
        <PhoneField
          value={form.tel}
          onChangeText={set('tel')}
          editable={!completeAccount}
          sendCode={appActions.sendRegisterSms}
          {...field(0)}
        />
        <CodeField value={form.captcha} onChangeText={set('captcha')} {...field(1)} />
        <Field label={t('register.password')} help={t('account.passwordHelp')}>
          <Input
            value={form.password}
            onChangeText={set('password')}
            placeholder={t('account.newPasswordRules')}
            secureTextEntry
            autoComplete="new-password"
            {...field(2)}
          />
        </Field>
      </Card>
      <Card style={styles.form}>
        <Field label={t('register.iAm')}>
          <Segments
            value={form.role}
            onChange={set('role')}
            options={[
              { value: 'Installer', label: t('register.projectSale') },
              { value: 'Owner', label: t('register.owner') },
            ]}
          />
        </Field>
        <Field label={t('register.userName')}>
          <Input
            value={form.userName}
            onChangeText={set('userName')}
            placeholder={t('register.optional')}
            autoComplete="name"
            {...field(3)}
          />
        </Field>
        <Field label={t('register.teamName')}>
          <Input
            value={form.teamName}
            onChangeText={set('teamName')}
            placeholder={t('register.optional')}
            autoComplete="organization"
            {...field(4)}
          />
        </Field>
        <Field label={t('register.serviceProvider')} help={t('register.serviceProviderTip')} error={phoneErrorTipText}>
          <Input
            value={form.serviceProvider}
            onChangeText={(text) => {
              set('serviceProvider')(text);
              setPhoneError(text && !isPureNumbers(text) ? t('userBind.phoneErrTip') : '');
            }}
            placeholder={t('register.optional')}
            keyboardType="phone-pad"
            {...field(5)}
          />
        </Field>
      </Card>
      <Agreement checked={checkAgreement} onChange={setAgreement} />
    </Screen>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
