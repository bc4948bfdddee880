import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActionSheet } from '#/components/kit/ActionSheet';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { radius, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { checkEmail } from '#/model/validators';
import { getPhoneTimeZone } from '#/platform/phone';
import { Agreement } from './Agreement';
import { isAccountPassword } from './accountRules';
import { tellUnactivated } from './activation';
import type { MailForm } from './register';
import {
  type Country,
  cloudOf,
  detectCountry,
  getCountries,
  getMailState,
  isUnactivated,
  proposals,
  REGISTERED,
} from './registration';
import { tell } from './say';
import { phoneZone, type TimeZone, zoneOfCountry } from './timeZones';
import { useAccountState } from './useAccountState';
import { useFieldOrder } from './useFieldOrder';
import { usePartner } from './usePartner';

const PROPOSED = 5;

/** Registers a mail address. */
export default function RegisterEn() {
  const t = I18n.t;
  const fetching = useAccountState('fetching');
  const closed = useRef(false);
  /** The user was faster than the detection. */
  const typed = useRef(false);
  const [account, setAccount] = useState('');
  const address = useRef('');
  const [emailMsg, setEmailMsg] = useState('');
  const [password, setPassword] = useState('');
  const [countryPicker, setCountries] = useState<Country[]>();
  const [countryName, setCountryName] = useState('');
  const [country, setCountry] = useState<Country>();
  const [timezone, setTimezone] = useState<TimeZone>(() => phoneZone(getPhoneTimeZone()));
  const [isPrivacyChecked, setPrivacyChecked] = useState(false);
  /** What is missing is said once somebody has tried to register. */
  const [tried, setTried] = useState(false);
  const partner = usePartner(country);
  useHeader({ title: t('RegisterIntl.title') });

  const choose = (chosen: Country) => {
    setCountry(chosen);
    setCountryName(chosen.name);
    const zone = zoneOfCountry(chosen.code, getPhoneTimeZone());
    if (zone) setTimezone(zone);
  };

  const typeCountry = (text: string) => {
    typed.current = true;
    setCountryName(text);
    setCountry(undefined);
    const [first, second] = proposals(countryPicker ?? [], text);
    // The whole name of the only one that it can be.
    if (first && !second && first.name.toLowerCase() === text.trim().toLowerCase()) choose(first);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => {
    const open = async () => {
      const countries = await getCountries().catch(() => []);
      if (closed.current) return;
      if (!countries.length) {
        toast.show(t('netInfo.poorNetTip'));
        return back();
      }
      setCountries(countries);
      const here = await detectCountry(countries);
      if (here && !closed.current && !typed.current) choose(here);
    };
    void open();
    return () => {
      closed.current = true;
    };
  }, []);

  const checkMail = async () => {
    const mail = account.trim();
    if (!mail) return;
    if (!checkEmail(mail)) return setEmailMsg(t('RegisterIntl.rightEmailAdd'));
    try {
      const { code, area } = await getMailState(mail);
      if (closed.current || address.current !== account) return;
      if (isUnactivated(code)) {
        setEmailMsg(t('RegisterIntl.emailExist3'));
        tellUnactivated(mail, area, 'RegisterIntl.emailExist');
      } else if (code === REGISTERED) setEmailMsg(t('RegisterIntl.emailExist1'));
    } catch (error) {
      console.log('the address could not be checked', error);
    }
  };

  const mailError = emailMsg || (tried && !checkEmail(account.trim()) ? t('RegisterIntl.rightEmailAdd') : '');
  const submit = () => {
    setTried(true);
    if (mailError || !checkEmail(account.trim()) || !isAccountPassword(password) || !country) return;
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

  const partnerNote = !partner.showPartner ? 'Partner.registerTip' : country ? undefined : 'Partner.countryFirst';
  const proposed = country ? [] : proposals(countryPicker ?? [], countryName).slice(0, PROPOSED);
  const field = useFieldOrder(3, () => proposed[0] && choose(proposed[0]));

  return (
    <Screen
      foot={
        <Button type="primary" loading={fetching} onPress={submit}>
          {t('register.register')}
        </Button>
      }
    >
      <Card style={styles.form}>
        <Field label={t('RegisterIntl.email')} help={t('RegisterIntl.emailTip')} error={mailError}>
          <Input
            value={account}
            onChangeText={(text) => {
              address.current = text;
              setAccount(text);
              setEmailMsg('');
            }}
            onBlur={checkMail}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            clear
            {...field(0)}
          />
        </Field>
        <Field
          label={t('register.password')}
          help={t('account.passwordHelp')}
          error={tried && !isAccountPassword(password) ? t('account.passwordHelp') : ''}
        >
          <Input
            value={password}
            onChangeText={setPassword}
            placeholder={t('account.newPasswordRules')}
            secureTextEntry
            autoComplete="new-password"
            {...field(1)}
          />
        </Field>
      </Card>
      <Card style={styles.form}>
        <Field label={t('RegisterIntl.country')} error={tried && !country ? t('RegisterIntl.chooseCountry') : ''}>
          <Input
            value={countryName}
            onChangeText={typeCountry}
            placeholder={t('RegisterIntl.typeCountry')}
            autoCorrect={false}
            selectTextOnFocus
            clear
            unit={countryPicker ? undefined : <ActivityIndicator color={Colors.primary5} />}
            {...field(2)}
          />
          {proposed.length ? (
            <View style={styles.proposals}>
              {proposed.map((one) => (
                <Row key={one.code} title={`${one.name} (${one.code})`} arrow={false} onPress={() => choose(one)} />
              ))}
            </View>
          ) : null}
        </Field>
        <Row
          title={t('userCenterIntl.timeZone')}
          value={timezone.value}
          onPress={() => navigate('UserTimeZoneEn', { chosen: timezone.key, setTimeZone: setTimezone })}
          style={styles.bare}
        />
      </Card>
      <Rows note={partnerNote && t(partnerNote)}>
        <SwitchRow
          title={t('Partner.registerSwitch')}
          value={partner.showPartner}
          onChange={partner.toggle}
          loading={partner.loading}
        />
        {partner.showPartner && partner.vads.length ? (
          <Row
            title={t('Partner.distributor')}
            value={partner.vad?.companyName ?? t('Partner.choose')}
            onPress={() => pick(partner.vads, ({ companyName }) => companyName, partner.chooseVad)}
          />
        ) : null}
        {partner.showPartner && partner.sales.length ? (
          <Row
            title={t('Partner.sale')}
            value={partner.sale?.userName ?? t('Partner.choose')}
            onPress={() => pick(partner.sales, ({ userName }) => userName, partner.chooseSale)}
          />
        ) : null}
      </Rows>
      <Agreement checked={isPrivacyChecked} onChange={setPrivacyChecked} />
    </Screen>
  );
}

const pick = <T,>(list: T[], nameOf: (one: T) => string, take: (one: T) => void) =>
  ActionSheet.showActionSheetWithOptions(
    { options: [...list.map(nameOf), I18n.t('Common.cancel')], cancelButtonIndex: list.length },
    (index) => {
      const chosen = list[index];
      if (chosen) take(chosen);
    },
  );

const styles = StyleSheet.create({
  form: { gap: space.l },
  proposals: { borderRadius: radius.input, overflow: 'hidden', backgroundColor: Colors.bg1 },
  bare: { paddingHorizontal: 0, marginBottom: -space.s },
});
