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
import { LateNotice } from '#/components/screen/LateNotice';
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
import { useKeptState } from '#/core/useKeptState';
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

/** Reads the countries for which the Wi-Fi can be set. Until the user chooses one, his own country counts. */
const useCountry = (params: NetworkOfWifi, hasCountry: boolean) => {
  const { network, fromNimbo = false, isDefaultSet = false } = params;
  const [chosenCountry, setChosenCountry] = useKeptState<Country | undefined>(
    params.networkData,
    'country',
    () => undefined,
  );
  const query = useRead(
    ['countries', network.lnid ?? '', `${fromNimbo} ${isDefaultSet}`],
    async (): Promise<Countries> => (hasCountry ? readCountries(network, fromNimbo, isDefaultSet) : { list: [] }),
  );
  /** Waits for the list, so that quick users get their own country, too. */
  const awaitCountryCode = async () => {
    const { data } = query.isFetching ? await query.refetch({ cancelRefetch: false }) : query;
    return (chosenCountry ?? data?.usual)?.shortName;
  };
  const country = chosenCountry ?? query.data?.usual;
  return { query, country, setChosenCountry, awaitCountryCode };
};

/** Shows the country whose radio rules the Wi-Fi follows, and lets the user choose another one. */
function CountryRow({ query, country, setChosenCountry }: ReturnType<typeof useCountry>) {
  const t = I18n.t;
  const [isChoosing, setChoosing] = useState(false);
  const list = query.data?.list ?? [];
  const isLoading = query.isFetching && !country;
  const openList = () => {
    Keyboard.dismiss();
    if (country) setChoosing(true);
    else void query.refetch();
  };
  return (
    <>
      <Row
        title={t('createNet2.countryCode')}
        note={t(query.isError && !query.isFetching ? 'createNet2.countriesUnread' : 'createNet2.countryCodeTip')}
        value={country && placeName(country.shortName, country.name)}
        right={isLoading ? <ActivityIndicator size="small" /> : undefined}
        disabled={isLoading}
        onPress={openList}
      />
      <ListPickerModal
        isOpen={isChoosing}
        modalTitle={t('createNet2.countryRegion')}
        dataList={list.map(({ shortName, name }) => placeName(shortName, name))}
        initItem={country && placeName(country.shortName, country.name)}
        onCloseModal={(isConfirmed, choice) => {
          setChoosing(false);
          if (isConfirmed && choice) setChosenCountry(list[choice.scrollIndex]);
        }}
      />
    </>
  );
}

/**
 * Asks for the name and password of a new network's first Wi-Fi, and sets it. If the phone has left the network's
 * present Wi-Fi, the user joins that first. `setFromAfar` sets the Wi-Fi of a network that the phone isn't near.
 */
export function FirstWifiPage({ params, setFromAfar }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = false, isNeedGotoHome = true, isDefaultSet = false, networkData, ...more } = params;
  const [ssidName, setSsidName] = useKeptState(networkData, 'ssidName', () => '');
  const [password, setPassword] = useKeptState(networkData, 'password', () => '');
  const [isOpen, setOpen] = useKeptState(networkData, 'isOpen', () => false);
  const [wrongField, setWrongField] = useState<'name' | 'password'>();
  /** The Wi-Fi that the phone has to join first. */
  const [missingSsid, setMissingSsid] = useState('');

  const isElsewhere = fromNimbo || !!setFromAfar;
  const hasCountry = Constant.isIntlVersion() && !setFromAfar;
  const country = useCountry(params, hasCountry);

  const leave = () => (isNeedGotoHome ? goBackToPage(undefined, 'HomeTabs') : back());
  const currentSsid = network.mainSsid ?? '';
  /** The names that the Wi-Fi may have: the first one, and all that were sent since, even without an answer. */
  const possibleNames = useRef(currentSsid ? [currentSsid] : []).current;
  const isOnWifi = async () => {
    const expectedSsids = [currentSsid, ...possibleNames].map((name) => ({ ssidName: name }));
    return isElsewhere || !currentSsid || (await checkWifiConnect(expectedSsids, currentSsid)).success;
  };

  const [fault, setFault] = useState<string>();
  /**
   * Sets the new Wi-Fi, then opens the project or closes the page. Stops if the user has to join a Wi-Fi first
   * (`missingSsid`): the present one, so that the phone can set the new one, or the new one, to check that it is set.
   */
  const save = useWrite(
    /** `mayBeSet`: an earlier try may have set the Wi-Fi, so the network is asked first. */
    async (mayBeSet: boolean): Promise<WifiOutcome | undefined> => {
      const newWifi = { ssidName, password: isOpen ? '' : password, country: await country.awaitCountryCode() };
      if (mayBeSet && (await isWifiSet(network, newWifi))) return { state: 'done', msg: '' };
      if (!(await isOnWifi())) {
        setMissingSsid(currentSsid);
        return undefined;
      }
      // On site, the phone is on the Wi-Fi that is replaced. From afar, another user may have set a new one meanwhile.
      const request = { ...newWifi, replaces: isElsewhere ? [...possibleNames] : undefined };
      possibleNames.push(ssidName);
      const outcome = await (setFromAfar?.(request) ?? setFirstWifi(network, request, fromNimbo));
      if (outcome.state === 'refused') throw new Error(outcome.msg || t('createNet2.cannotConfigWiFi'));
      return outcome;
    },
    wifiKey(network),
    (outcome) => {
      if (!outcome) return;
      if (outcome.state === 'notJoined') return setMissingSsid(ssidName);
      if (!more.isGotoNetworkDetail) return fromNimbo ? back() : leave();
      trackEvent(eventRecords.LookNetSet, {}, { network, fromNimbo });
      openCreated(network, !!setFromAfar);
    },
    { setFault },
  );
  const { isBusy } = save;
  /** Saves again, once the phone has joined the missing Wi-Fi. */
  const join = useWrite(
    async () => (await pickWifi()) === missingSsid,
    [],
    (isOn) => {
      if (!isOn) return;
      setMissingSsid('');
      save.run(missingSsid === ssidName);
    },
  );

  const onBack = () => {
    if (!isBusy) leave();
  };
  useHeader({ title: t('createNet2.createWiFi'), noBack: isBusy, onBack });
  useBackButton(onBack);

  const submit = () => {
    Keyboard.dismiss();
    const isGoodPassword = isOpen || (checkWifiPassword(password) && password.length <= MAX_PASSWORD_LENGTH);
    if (!checkSsid(ssidName)) return setWrongField('name');
    if (!isGoodPassword) return setWrongField('password');
    setWrongField(undefined);
    save.run(false);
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
      {fault ? <LateNotice tone="danger" text={fault} /> : null}
      <Card title={t('createNet2.inputWiFiNamePwd')}>
        <Field
          label={t('createNet2.WiFiName')}
          error={wrongField === 'name' ? t('createNet2.inputWiFiName') : undefined}
        >
          <Input
            isSsid
            value={ssidName}
            onChangeText={(text) => {
              setSsidName(text);
              setWrongField(undefined);
            }}
            placeholder={t('createNet2.WiFiNameSupportChinese')}
          />
        </Field>
        {isOpen ? null : (
          <Field
            label={t('createNet2.WiFiPwd')}
            help={t('createNet.pwdRange8_16')}
            error={wrongField === 'password' ? t('createNet.pwdRange8_16') : undefined}
          >
            <Input
              value={password}
              onChangeText={(text) => {
                setPassword(text);
                setWrongField(undefined);
              }}
              secureTextEntry
            />
          </Field>
        )}
      </Card>
      <Rows note={t(isElsewhere ? 'createNet2.wifiRestartsThere' : 'createNet2.wifiRestarts')}>
        <SwitchRow title={t('createNet2.openWiFi')} value={isOpen} onChange={setOpen} />
        {country.country || (hasCountry && !country.query.isSuccess) ? <CountryRow {...country} /> : null}
      </Rows>
      <SelectCheckSsidModal
        visible={!!missingSsid}
        ssidName={missingSsid}
        isCertainSsid
        system={platformName}
        onConfirm={() => join.run()}
        onCancel={() => setMissingSsid('')}
      />
    </Screen>
  );
}
