import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Segments } from '#/components/screen/Segments';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isPureNumbers } from '#/model/validators';
import { checkCustomerBindProvider } from '#/services/cloud/customerBind';
import { AccountForm } from '../shared/AccountForm';
import { isAccountPassword, isPhoneNumber } from '../shared/accountRules';
import { CodeField } from '../shared/CodeField';
import { Fields } from '../shared/Fields';
import { mayUseNetwork } from '../shared/mayUseNetwork';
import { NewPasswordField } from '../shared/NewPasswordField';
import { PhoneField } from '../shared/PhoneField';
import { useAccountState } from '../shared/useAccountState';
import { useFieldOrder } from '../shared/useFieldOrder';
import { Agreement } from './Agreement';

const PROVIDER_FIELD = 5;

/**
 * Creates an account with a phone number, a code that is sent to it and a password. Installers may also name their team
 * and provider. `completeAccount`: the number of a WeChat user, who is bound to the account.
 */
export default function Register({ route }: ScreenProps<'Register'>) {
  const t = I18n.t;
  const navigation = useNavigation();
  const { completeAccount } = route.params ?? {};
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
  const [providerError, setProviderError] = useState('');
  const [checkAgreement, setAgreement] = useState(false);
  const [hasTried, setHasTried] = useState(false);
  useHeader({ title: t('login.register') });

  const setField = (name: keyof typeof form) => (text: string) => setForm((current) => ({ ...current, [name]: text }));

  const findFault = () => {
    if (!checkAgreement) return 'register.assignAgreementTip';
    if (!isPhoneNumber(form.tel)) return 'register.inputCorrectPhone';
    if (!form.captcha) return 'register.inputVerifyCode2';
    if (!isAccountPassword(form.password)) return 'register.imputPwdTip';
    return undefined;
  };

  /** Asks the cloud whether the provider exists. Returns what is wrong with him, or an empty text. */
  const findProviderFault = async () => {
    const { serviceProvider } = form;
    if (!serviceProvider) return '';
    if (!isPureNumbers(serviceProvider)) return t('userBind.phoneErrTip');
    store.dispatch(appActions.setFetching(true));
    const { success, msg, isUnanswered } = await checkCustomerBindProvider(serviceProvider);
    if (success) return '';
    store.dispatch(appActions.setFetching(false));
    return isUnanswered ? msg : t('register.noProvider');
  };

  /** Registers the account. If the form is wrong or the cloud doesn't know the provider in it, says so instead. */
  const submit = async () => {
    setHasTried(true);
    if (fetching || !(await mayUseNetwork())) return;
    const fault = findFault();
    if (fault) return tell('common.notice', t(fault));
    const providerFault = await findProviderFault();
    setProviderError(providerFault);
    // The field may be out of sight.
    if (providerFault) return field.focus(PROVIDER_FIELD);
    const { userInfo } = store.getState().app;
    if (completeAccount) trackEvent(eventRecords.evClickWechatRegister);
    const lacksWechatUser = completeAccount && !userInfo;
    if (lacksWechatUser) toast.show(t('register.noWechatInfo3'));
    const hasLeftPage = !navigation.isFocused();
    if (lacksWechatUser || hasLeftPage) {
      store.dispatch(appActions.setFetching(false));
      return;
    }
    return store.dispatch(appActions.register(completeAccount ? { ...form, userInfo } : form));
  };
  // Home owners register without a team or a company.
  const isHome = Constant.isHomeApp();
  const field = useFieldOrder(isHome ? 3 : PROVIDER_FIELD + 1, submit);

  return (
    <AccountForm button={t('login.register')} onSubmit={submit}>
      <Fields>
        <PhoneField
          value={form.tel}
          onChangeText={setField('tel')}
          editable={!completeAccount}
          sendCode={appActions.sendRegisterSms}
          {...field(0)}
        />
        <CodeField value={form.captcha} onChangeText={setField('captcha')} {...field(1)} />
        <NewPasswordField
          label={t('common.password')}
          value={form.password}
          onChangeText={setField('password')}
          {...field(2)}
        />
      </Fields>
      {isHome ? null : (
        <Fields>
          <Field label={t('register.iAm')}>
            <Segments
              value={form.role}
              onChange={setField('role')}
              options={[
                { value: 'Installer', label: t('register.projectSale') },
                { value: 'Owner', label: t('register.owner') },
              ]}
            />
          </Field>
          <Field label={t('register.userName')}>
            <Input
              value={form.userName}
              onChangeText={setField('userName')}
              placeholder={t('register.optional')}
              autoComplete="name"
              {...field(3)}
            />
          </Field>
          <Field label={t('register.teamName')}>
            <Input
              value={form.teamName}
              onChangeText={setField('teamName')}
              placeholder={t('register.optional')}
              autoComplete="organization"
              {...field(4)}
            />
          </Field>
          <Field label={t('userBind.serviceProvider')} help={t('register.serviceProviderTip')} error={providerError}>
            <Input
              value={form.serviceProvider}
              onChangeText={(text) => {
                setField('serviceProvider')(text);
                setProviderError(text && !isPureNumbers(text) ? t('userBind.phoneErrTip') : '');
              }}
              placeholder={t('register.optional')}
              keyboardType="phone-pad"
              {...field(PROVIDER_FIELD)}
            />
          </Field>
        </Fields>
      )}
      <Agreement checked={checkAgreement} onChange={setAgreement} hasTried={hasTried} />
    </AccountForm>
  );
}
