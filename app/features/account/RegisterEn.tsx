import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActionSheet } from '#/components/kit/ActionSheet';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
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
  getVadSales,
  getVads,
  isUnactivated,
  proposals,
  REGISTERED,
  type Vad,
  type VadSale,
} from './registration';
import { tell } from './say';
import { phoneZone, type TimeZone, zoneOfCountry } from './timeZones';
import { useAccountState } from './useAccountState';

const PROPOSED = 5;

/** Registers a mail address. */
export default function RegisterEn() {
  const t = I18n.t;
  const fetching = useAccountState('fetching');
  const closed = useRef(false);
  /** The user was faster than the detection. */
  const typed = useRef(false);
  const [account, setAccount] = useState('');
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
      if (closed.current) return;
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

  const proposed = country ? [] : proposals(countryPicker ?? [], countryName).slice(0, PROPOSED);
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
              setAccount(text);
              setEmailMsg('');
            }}
            onBlur={checkMail}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            clear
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
          />
        </Field>
      </Card>
      <Card style={styles.form}>
        <Field label={t('RegisterIntl.country')} error={tried && !country ? t('RegisterIntl.chooseCountry') : ''}>
          <Input
            value={countryName}
            onChangeText={(text) => {
              typed.current = true;
              setCountryName(text);
              setCountry(undefined);
            }}
            placeholder={t('RegisterIntl.typeCountry')}
            autoCorrect={false}
            selectTextOnFocus
            clear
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
      <Rows note={partner.showPartner ? undefined : t('Partner.registerTip')}>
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
      <LoadingModal visible={!countryPicker} />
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

/** The distributor with whom the user works, and the person there. They belong to the country. */
const usePartner = (country: Country | undefined) => {
  const [showPartner, setShown] = useState(false);
  const [loading, setLoading] = useState(false);
  const [found, setFound] = useState<{ of?: string; vads: Vad[] }>({ vads: [] });
  const [vad, setVad] = useState<Vad>();
  const [sales, setSales] = useState<VadSale[]>([]);
  const [sale, setSale] = useState<VadSale>();
  const asked = useRef<unknown>(undefined);

  const forget = () => {
    setVad(undefined);
    setSales([]);
    setSale(undefined);
  };

  const load = async ({ code }: Country) => {
    asked.current = code;
    setLoading(true);
    try {
      const vads = await getVads(code);
      if (asked.current !== code) return;
      setFound({ of: code, vads });
      if (!vads.length) toast.showCenterTips(I18n.t('Partner.vadNull'));
    } catch (error) {
      if (asked.current !== code) return;
      setShown(false);
      toast.showCenterTips(`${I18n.t('Partner.vadFail')} ${(error as Error).message}`, 5000);
    }
    setLoading(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another country has other distributors
  useEffect(() => {
    forget();
    if (showPartner && country && found.of !== country.code) void load(country);
    return () => {
      asked.current = undefined;
    };
  }, [country, showPartner]);

  return {
    showPartner,
    loading,
    vad: showPartner ? vad : undefined,
    vads: found.of === country?.code ? found.vads : [],
    sale: showPartner ? sale : undefined,
    sales,
    toggle: setShown,
    chooseVad: async (chosen: Vad) => {
      forget();
      setVad(chosen);
      asked.current = chosen;
      const people = await getVadSales(chosen, country?.name ?? '');
      if (asked.current === chosen) setSales(people);
    },
    chooseSale: setSale,
  };
};

const styles = StyleSheet.create({
  form: { gap: space.l },
  proposals: { borderRadius: radius.input, overflow: 'hidden', backgroundColor: Colors.bg1 },
  bare: { paddingHorizontal: 0, marginBottom: -space.s },
});
