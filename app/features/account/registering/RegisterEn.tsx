import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import type { MailForm } from '#/core/store/payloads';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { checkEmail } from '#/model/validators';
import { getPhoneTimeZone } from '#/platform/phone';
import { CountryField } from '../places/CountryField';
import { type Country, cloudOf } from '../places/countries';
import { phoneTimeZone, type TimeZone, zoneOfCountry } from '../places/timeZones';
import { AccountForm } from '../shared/AccountForm';
import { isAccountPassword } from '../shared/accountRules';
import { tellUnactivated } from '../shared/activation';
import { Fields } from '../shared/Fields';
import { getMailState, isUnactivated, REGISTERED } from '../shared/mailState';
import { NewPasswordField } from '../shared/NewPasswordField';
import { useFieldOrder } from '../shared/useFieldOrder';
import { Agreement } from './Agreement';
import { PartnerRows } from './PartnerRows';
import { usePartner } from './usePartner';

/** Creates an account with a mail address, a password and a country. Installers may also name their distributor. */
export default function RegisterEn({ route }: ScreenProps<'RegisterEn'>) {
  const t = I18n.t;
  const [account, setAccount] = useState('');
  const mail = account.trim();
  /** What is wrong with an address. The user may have corrected it since. */
  const [mailFault, setMailFault] = useState({ mail: '', text: '' });
  const [password, setPassword] = useState('');
  const [country, setCountry] = useState<Country>();
  const [timezone, setTimezone] = useState<TimeZone>(() => phoneTimeZone(getPhoneTimeZone()));
  const [isPrivacyChecked, setPrivacyChecked] = useState(false);
  /** Missing fields are marked after the first attempt to register. */
  const [hasTried, setHasTried] = useState(false);
  const partner = usePartner(country);
  useHeader({ title: t('login.register') });

  const chooseCountry = (chosenCountry?: Country) => {
    setCountry(chosenCountry);
    const zone = chosenCountry && zoneOfCountry(chosenCountry.code, getPhoneTimeZone());
    if (zone) setTimezone(zone);
  };

  const leave = () => {
    toast.show(t('netInfo.poorNetTip'));
    back(route);
  };

  /** Returns whether the mail address can be registered, and says why not. If the cloud can't tell, it may be. */
  const isMailFree = async (): Promise<boolean> => {
    const showFault = (key: string) => setMailFault({ mail, text: t(key) });
    if (!checkEmail(mail)) {
      showFault('RegisterIntl.rightEmailAdd');
      return false;
    }
    const { code, area } = await getMailState(mail);
    if (code === REGISTERED) showFault('RegisterIntl.emailExist1');
    if (isUnactivated(code)) {
      showFault('RegisterIntl.emailExist3');
      tellUnactivated(mail, area, 'RegisterIntl.emailExist', 'Common.Cancel');
    }
    return code !== REGISTERED && !isUnactivated(code);
  };
  /** The check of an address. It begins when the user leaves the field, or else when he presses the button. */
  const mailCheck = useRef({ mail: '', isFree: Promise.resolve(true) });
  const checkMail = () => {
    if (mail && mail !== mailCheck.current.mail) mailCheck.current = { mail, isFree: isMailFree().catch(() => true) };
    return mailCheck.current.isFree;
  };

  const currentFault = mail === mailFault.mail ? mailFault.text : '';
  const emailMsg = currentFault || (hasTried && !checkEmail(mail) ? t('RegisterIntl.rightEmailAdd') : '');
  /**
   * Registers the account if the form is complete and the mail address is free. Otherwise moves to the first wrong
   * field, or says what is missing.
   */
  const submit = () => {
    setHasTried(true);
    const isMailWrong = !!currentFault || !checkEmail(mail);
    const wrongField = [isMailWrong, !isAccountPassword(password), !country].indexOf(true);
    // The field may be out of sight.
    if (wrongField >= 0 || !country) return field.focus(wrongField);
    if (!isPrivacyChecked) return tell('common.notice', t('register.assignAgreementTip'));
    const nimboRegisterData: MailForm = {
      email: mail,
      password,
      country: country.name,
      countryCode: country.code,
      area: country.area,
      cloud: cloudOf(country.area),
      timezone: timezone.key,
      ...(partner.vad ? { vadCode: partner.vad.companyCode, vadName: partner.vad.companyName } : {}),
      ...(partner.sale ? { vadSale: partner.sale.userId } : {}),
    };
    registration.run(nimboRegisterData);
  };
  const registration = useWrite(async (nimboRegisterData: MailForm) => {
    if (await checkMail()) store.dispatch(appActions.register({ nimboRegisterData }));
    else field.focus(0);
  }, []);
  const field = useFieldOrder(3, submit);

  return (
    <AccountForm button={t('login.register')} isBusy={registration.isBusy} onSubmit={submit}>
      <Fields>
        <Field label={t('RegisterIntl.email')} help={t('RegisterIntl.emailTip')} error={emailMsg}>
          <Input
            value={account}
            onChangeText={setAccount}
            onBlur={checkMail}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            clear
            {...field(0)}
          />
        </Field>
        <NewPasswordField
          label={t('common.password')}
          error={hasTried && !isAccountPassword(password) ? t('account.passwordHelp') : ''}
          value={password}
          onChangeText={setPassword}
          {...field(1)}
        />
      </Fields>
      <Fields>
        <CountryField
          value={country}
          onChange={chooseCountry}
          onFail={leave}
          error={hasTried && !country ? t('RegisterIntl.chooseCountry') : ''}
          {...field(2)}
        />
        <Row
          title={t('userCenterIntl.timeZone')}
          value={timezone.value}
          onPress={() => navigate('UserTimeZoneEn', { chosen: timezone.key, setTimeZone: setTimezone })}
          style={styles.bare}
        />
      </Fields>
      {Constant.isHomeApp() ? null : <PartnerRows partner={partner} />}
      <Agreement checked={isPrivacyChecked} onChange={setPrivacyChecked} hasTried={hasTried} />
    </AccountForm>
  );
}

const styles = StyleSheet.create({ bare: { paddingHorizontal: 0, marginBottom: -space.s } });
