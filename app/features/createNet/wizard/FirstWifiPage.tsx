import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { pickWifi } from '#/components/network/pickWifi';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { SelectCheckSsidModal } from '#/components/overlay/SelectCheckSsidModal';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { goBackToPage } from '#/core/helpers/goBack';
import { back, useBackButton } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { placeName } from '#/core/text/placeName';
import { useRead } from '#/core/useRead';
import { type Countries, readCountries } from '#/model/create/readCountries';
import { type FirstWifi, isWifiSet, setFirstWifi, type WifiOutcome } from '#/model/create/setFirstWifi';
import { wifiKey } from '#/model/readKeys';
import { checkSsid, checkWifiPassword } from '#/model/validators';
import { platformName } from '#/platform/phone';
import type { Country } from '#/services/cloud/radioCountry';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { NetworkOfWifi } from '../routes';
import { openCreated } from './afterCreation';
import { Searching } from './Searching';
import { wizardSteps } from './wizardSteps';

type Props = {
  params: NetworkOfWifi;
  /** Sets the Wi-Fi if the phone is elsewhere. It then needn't join the network's Wi-Fi. */
  setFromAfar?: (wantedWifi: FirstWifi) => Promise<WifiOutcome>;
};

/** Checked on saving: `maxLength` would cut a pasted password behind its dots. */
const MAX_PASSWORD_LENGTH = 16;

/** Gives a network its first Wi-Fi of its own. */
export function FirstWifiPage({ params, setFromAfar }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = false, isNeedGotoHome = true, isDefaultSet = false, networkData, ...more } = params;
  const [ssidName, setSsidName] = useState('');
  const [password, setPassword] = useState('');
  const [isOpen, setOpen] = useState(false);
  const [wrong, setWrong] = useState<'name' | 'password'>();
  const [chosenCountry, setChosen] = useState<Country>();
  const [isChoosing, setChoosing] = useState(false);
  /** The Wi-Fi that the phone has to join first. */
  const [missing, setMissing] = useState('');

  const isAfar = fromNimbo || !!setFromAfar;
  const hasCountry = Constant.isIntlVersion() && !setFromAfar;
  const countries = useRead(
    ['countries', network.lnid ?? '', `${fromNimbo} ${isDefaultSet}`],
    async (): Promise<Countries> => (hasCountry ? readCountries(network, fromNimbo, isDefaultSet) : { list: [] }),
  );
  const list = countries.data?.list ?? [];
  const country = chosenCountry ?? countries.data?.usual;
  /** Waits for the list, so that quick users get their own country, too. */
  const awaitCountry = async () => {
    const { data } = countries.isFetching ? await countries.refetch({ cancelRefetch: false }) : countries;
    return (chosenCountry ?? data?.usual)?.shortName;
  };

  const leave = () => (isNeedGotoHome ? goBackToPage(undefined, 'HomeTabs') : back());
  const current = network.mainSsid ?? '';
  /** The names that the Wi-Fi may have: the first one, and all that were sent since, even without an answer. */
  const names = useRef(current ? [current] : []).current;
  const isOnWifi = async () => {
    const expectedSsids = [current, ...names].map((name) => ({ ssidName: name }));
    return isAfar || !current || (await checkWifiConnect(expectedSsids, current)).success;
  };

  const [fault, setFault] = useState<string>();
  const save = useWrite(
    async (isAsked: boolean): Promise<WifiOutcome | undefined> => {
      const wanted = { ssidName, password: isOpen ? '' : password, country: await awaitCountry() };
      if (isAsked && (await isWifiSet(network, wanted))) return { state: 'done', msg: '' };
      if (!(await isOnWifi())) {
        setMissing(current);
        return undefined;
      }
      const replaces = isAfar ? [...names] : undefined;
      names.push(ssidName);
      const outcome = await (setFromAfar?.({ ...wanted, replaces }) ??
        setFirstWifi(network, { ...wanted, replaces }, fromNimbo));
      if (outcome.state === 'refused') throw new Error(outcome.msg || t('createNet2.cannotConfigWiFi'));
      return outcome;
    },
    wifiKey(network),
    (outcome) => {
      if (!outcome) return;
      if (outcome.state === 'notJoined') return setMissing(ssidName);
      if (!more.isGotoNetworkDetail) return fromNimbo ? back() : leave();
      trackEvent(eventRecords.LookNetSet, {}, { network, fromNimbo });
      openCreated(network, !!setFromAfar);
    },
    { setFault },
  );
  const { isBusy } = save;
  const join = useWrite(
    async () => (await pickWifi()) === missing,
    [],
    (isOn) => {
      if (!isOn) return;
      setMissing('');
      save.run(missing === ssidName);
    },
  );

  const onBack = () => {
    if (!isBusy) leave();
  };
  useHeader({ title: t('createNet2.createWiFi'), noBack: isBusy, onBack });
  useBackButton(onBack);

  const submit = () => {
    Keyboard.dismiss();
    const isFit = isOpen || (checkWifiPassword(password) && password.length <= MAX_PASSWORD_LENGTH);
    const wrong = !checkSsid(ssidName) ? 'name' : !isFit ? 'password' : undefined;
    setWrong(wrong);
    if (!wrong) save.run(false);
  };

  const hasLines = networkData?.isNeedConfigNetwork;
  const steps = isDefaultSet ? undefined : <StepHead steps={wizardSteps(hasLines)} step={hasLines ? 2 : 1} />;
  if (isBusy) {
    return (
      <Screen top={steps}>
        <Searching
          seconds={30}
          title={t('createNet2.configuringWiFi')}
          note={t(setFromAfar ? 'createNet2.keepTunnel' : 'createNet2.configuringWiFiText')}
        />
      </Screen>
    );
  }
  return (
    <Screen
      top={steps}
      foot={
        lookOnlyNote(network, fromNimbo) ?? (
          <Button type="primary" onPress={submit}>
            {t('createNet2.save')}
          </Button>
        )
      }
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      <Card title={t('createNet2.inputWiFiNamePwd')}>
        <Field label={t('createNet2.WiFiName')} error={wrong === 'name' ? t('createNet2.inputWiFiName') : undefined}>
          <Input
            isSsid
            value={ssidName}
            onChangeText={(text) => {
              setSsidName(text);
              setWrong(undefined);
            }}
            placeholder={t('createNet2.WiFiNameSupportChinese')}
          />
        </Field>
        {isOpen ? null : (
          <Field label={t('createNet2.WiFiPwd')} error={wrong === 'password' ? t('createNet.pwdRange8_16') : undefined}>
            <Input
              value={password}
              onChangeText={(text) => {
                setPassword(text);
                setWrong(undefined);
              }}
              secureTextEntry
              placeholder={t('createNet2.WiFiPwd8More')}
            />
          </Field>
        )}
      </Card>
      <Rows note={t(isAfar ? 'createNet2.wifiRestartsThere' : 'createNet2.wifiRestarts')}>
        <SwitchRow title={t('createNet2.openWiFi')} value={isOpen} onChange={setOpen} />
        {country || (hasCountry && !countries.isSuccess) ? (
          <Row
            title={t('createNet2.countryCode')}
            note={t(
              countries.isError && !countries.isFetching ? 'createNet2.countriesUnread' : 'createNet2.countryCodeTip',
            )}
            value={country && placeName(country.shortName, country.name)}
            right={countries.isFetching && !country ? <ActivityIndicator size="small" /> : undefined}
            disabled={countries.isFetching && !country}
            onPress={() => {
              Keyboard.dismiss();
              if (country) setChoosing(true);
              else void countries.refetch();
            }}
          />
        ) : null}
      </Rows>
      <ListPickerModal
        isOpen={isChoosing}
        modalTitle={t('createNet2.countryRegion')}
        dataList={list.map(({ shortName, name }) => placeName(shortName, name))}
        initItem={country && placeName(country.shortName, country.name)}
        onCloseModal={(isConfirmed, choice) => {
          setChoosing(false);
          if (isConfirmed && choice) setChosen(list[choice.scrollIndex]);
        }}
      />
      <SelectCheckSsidModal
        visible={!!missing}
        ssidName={missing}
        isCertainSsid
        system={platformName}
        onConfirm={() => join.run()}
        onCancel={() => setMissing('')}
      />
    </Screen>
  );
}
