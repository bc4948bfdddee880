import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { space } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { checkEmail } from '#/model/validators';
import { getPhoneTimeZone } from '#/platform/phone';
import { AccountForm } from './AccountForm';
import { Agreement } from './Agreement';
import { isAccountPassword } from './accountRules';
import { tellUnactivated } from './activation';
import { CountryField } from './CountryField';
import { type Country, cloudOf } from './countries';
import { Fields } from './Fields';
import { NewPasswordField } from './NewPasswordField';
import { PartnerRows } from './PartnerRows';
import type { MailForm } from './register';
import { getMailState, isUnactivated, REGISTERED } from './registration';
import { phoneZone, type TimeZone, zoneOfCountry } from './timeZones';
import { useFieldOrder } from './useFieldOrder';
import { usePartner } from './usePartner';

/** Registers a mail address. */
export default function RegisterEn({ route }: ScreenProps<'RegisterEn'>) {
  const t = I18n.t;
  const navigation = useNavigation();
  const [account, setAccount] = useState('');
  /** As it is now, for an answer that comes late. */
  const address = useRef('');
  const [emailMsg, setEmailMsg] = useState('');
  const [password, setPassword] = useState('');
  const [country, setCountry] = useState<Country>();
  const [timezone, setTimezone] = useState<TimeZone>(() => phoneZone(getPhoneTimeZone()));
  const [isPrivacyChecked, setPrivacyChecked] = useState(false);
  /** What is missing is said once somebody has tried to register. */
  const [tried, setTried] = useState(false);
  const partner = usePartner(country);
  useHeader({ title: t('RegisterIntl.title') });

  const choose = (chosen?: Country) => {
    setCountry(chosen);
    const zone = chosen && zoneOfCountry(chosen.code, getPhoneTimeZone());
    if (zone) setTimezone(zone);
  };

  const leave = () => {
    toast.show(t('netInfo.poorNetTip'));
    back(route);
  };

  const checkMail = async () => {
    const mail = account.trim();
    if (!mail) return;
    if (!checkEmail(mail)) return setEmailMsg(t('RegisterIntl.rightEmailAdd'));
    try {
      const { code, area } = await getMailState(mail);
      if (address.current !== account || !navigation.isFocused()) return;
      if (isUnactivated(code)) {
        setEmailMsg(t('RegisterIntl.emailExist3'));
        tellUnactivated(mail, area, 'RegisterIntl.emailExist', 'Common.Cancel');
      } else if (code === REGISTERED) setEmailMsg(t('RegisterIntl.emailExist1'));
    } catch (error) {
      console.log('the address could not be checked', error);
    }
  };

  const mailError = emailMsg || (tried && !checkEmail(account.trim()) ? t('RegisterIntl.rightEmailAdd') : '');
  const submit = () => {
    setTried(true);
    if (emailMsg || !checkEmail(account.trim()) || !isAccountPassword(password) || !country) return;
    if (!isPrivacyChecked) return tell('common.notice', t('register.assignAgreementTip'));
    const nimboRegisterData: MailForm = {
      email: account.trim(),
      password,
      country: country.name,
      countryCode: country.code,
      area: country.area,
      cloud: cloudOf(country.area),
      timezone: timezone.key,
      ...(partner.vad ? { vadCode: partner.vad.companyCode, vadName: partner.vad.companyName } : {}),
      ...(partner.sale ? { vadSale: partner.sale.userId } : {}),
    };
    store.dispatch(appActions.register({ nimboRegisterData }));
  };
  const field = useFieldOrder(3, submit);

  return (
    <AccountForm button={t('register.register')} onSubmit={submit}>
      <Fields>
        <Field label={t('RegisterIntl.email')} help={t('RegisterIntl.emailTip')} error={mailError}>
          <Input
            value={account}
            onChangeText={(text) => {
              address.current = text;
              setAccount(text);
              setEmailMsg('');
            }}
            onBlur={() => void checkMail()}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            clear
            {...field(0)}
          />
        </Field>
        <NewPasswordField
          label={t('register.password')}
          error={tried && !isAccountPassword(password) ? t('account.passwordHelp') : ''}
          value={password}
          onChangeText={setPassword}
          {...field(1)}
        />
      </Fields>
      <Fields>
        <CountryField
          value={country}
          onChange={choose}
          onFail={leave}
          error={tried && !country ? t('RegisterIntl.chooseCountry') : ''}
          {...field(2)}
        />
        <Row
          title={t('userCenterIntl.timeZone')}
          value={timezone.value}
          onPress={() => navigate('UserTimeZoneEn', { chosen: timezone.key, setTimeZone: setTimezone })}
          style={styles.bare}
        />
      </Fields>
      <PartnerRows partner={partner} />
      <Agreement checked={isPrivacyChecked} onChange={setPrivacyChecked} />
    </AccountForm>
  );
}

const styles = StyleSheet.create({ bare: { paddingHorizontal: 0, marginBottom: -space.s } });
