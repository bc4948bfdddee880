import { useNavigation } from '@react-navigation/native';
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
  const navigation = useNavigation();
  const [account, setAccount] = useState('');
  /** The current address, to ignore late answers for an earlier one. */
  const address = useRef('');
  /** The check of that address, which may still be running. */
  const mailCheck = useRef<ReturnType<typeof checkMail>>(undefined);
  const [emailMsg, setEmailMsg] = useState('');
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

  const isCurrent = () => address.current === account && navigation.isFocused();

  /**
   * Checks whether the mail address can be registered. If not, says why: at the field (`marked`), or also in a dialog
   * (`told`). Otherwise returns `usable`, also if the cloud can't tell or the user has changed the address meanwhile.
   */
  const checkMail = async (): Promise<'usable' | 'marked' | 'told'> => {
    const mail = account.trim();
    if (!mail) return 'usable';
    if (!checkEmail(mail)) {
      setEmailMsg(t('RegisterIntl.rightEmailAdd'));
      return 'marked';
    }
    try {
      const { code, area } = await getMailState(mail);
      if (!isCurrent()) return 'usable';
      if (isUnactivated(code)) {
        setEmailMsg(t('RegisterIntl.emailExist3'));
        tellUnactivated(mail, area, 'RegisterIntl.emailExist', 'Common.Cancel');
        return 'told';
      }
      if (code !== REGISTERED) return 'usable';
      setEmailMsg(t('RegisterIntl.emailExist1'));
      return 'marked';
    } catch (error) {
      console.log('the address could not be checked', error);
      return 'usable';
    }
  };

  const mailError = emailMsg || (hasTried && !checkEmail(account.trim()) ? t('RegisterIntl.rightEmailAdd') : '');
  /**
   * Registers the account if the form is complete and the mail address is free. Otherwise moves to the first wrong
   * field, or says what is missing.
   */
  const registration = useWrite(async () => {
    setHasTried(true);
    const isMailWrong = !!emailMsg || !checkEmail(account.trim());
    const wrongField = [isMailWrong, !isAccountPassword(password), !country].indexOf(true);
    // The field may be out of sight.
    if (wrongField >= 0 || !country) return field.focus(wrongField);
    if (!isPrivacyChecked) return tell('common.notice', t('register.assignAgreementTip'));
    // Starts the check if the user hasn't left the field before pressing.
    mailCheck.current ??= checkMail();
    const mailState = await mailCheck.current;
    if (mailState === 'marked') return field.focus(0);
    // A dialog has told the user why not, or he has changed the address or left the page meanwhile.
    if (mailState === 'told' || !isCurrent()) return;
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
  }, []);
  const submit = () => registration.run();
  const field = useFieldOrder(3, submit);

  return (
    <AccountForm button={t('login.register')} isBusy={registration.isBusy} onSubmit={submit}>
      <Fields>
        <Field label={t('RegisterIntl.email')} help={t('RegisterIntl.emailTip')} error={mailError}>
          <Input
            value={account}
            onChangeText={(text) => {
              address.current = text;
              mailCheck.current = undefined;
              setAccount(text);
              setEmailMsg('');
            }}
            onBlur={() => {
              mailCheck.current ??= checkMail();
            }}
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
      <Agreement checked={isPrivacyChecked} onChange={setPrivacyChecked} />
    </AccountForm>
  );
}

const styles = StyleSheet.create({ bare: { paddingHorizontal: 0, marginBottom: -space.s } });
