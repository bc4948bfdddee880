import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { LateNotice } from '#/components/screen/LateNotice';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SecretRow } from '#/components/screen/SecretRow';
import { useWrite } from '#/core/changes/useWrite';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { getConnection } from '#/platform/reachability';
import { isOnOwnWifi } from '#/platform/wifi';
import { checkWifiConnect, switchWifiAndReadSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import { InternetSettingsRow } from '../InternetSettingsRow';
import { LastPage } from '../LastPage';
import { NotRegistered } from '../NotRegistered';
import { openHome } from '../openHome';
import { useCutOff } from '../useCutOff';
import { findHome } from './createHome';

const POLL_INTERVAL_MS = 5000;

/**
 * Ends the setup of a home: shows the new Wi-Fi with its password, whether the phone is on it, and whether the router
 * has Internet. Says what to do if something is missing, and offers to add another router.
 */
export default function ConfigHomeNetWorkSuccess({ route }: ScreenProps<'ConfigHomeNetWorkSuccess'>) {
  const t = I18n.t;
  const { networkData, lnid, isRepeaterConfig, ssidList, isSyncOK } = route.params;
  const [wifi] = ssidList;
  const context = { network: networkData, mainDevice: networkData.masterList?.[0] };
  const leave = () => {
    trackEvent(eventRecords.evClickNwSuComplete, undefined, context);
    // If it isn't there yet, the home page says when it is.
    openHome(findHome(lnid));
  };

  const names = ssidList.map(({ ssidName }) => ({ ssidName }));
  const readPhoneWifi = async () => {
    const { success: isOn } = await checkWifiConnect(names);
    // Other applications use the Wi-Fi, too, once it is chosen in the phone's settings.
    const isForAll = !(await isOnOwnWifi()) || (await getConnection()).type === 'wifi';
    return { isOn, isForAll: isOn && isForAll };
  };
  const { data: phoneWifi } = useRead(['newWifi', lnid], readPhoneWifi, POLL_INTERVAL_MS);
  const chooseWifi = useWrite(() => switchWifiAndReadSsid(), ['newWifi', lnid]);
  const [fault, setFault] = useState<string>();
  const joinWifi = useWrite(
    async () => {
      if ((await wifiFindAndConnect(wifi?.ssidName ?? '', wifi?.password ?? '')) !== 0) {
        throw new Error(t('createNet.notJoined'));
      }
    },
    ['newWifi', lnid],
    undefined,
    { setFault },
  );

  // A missing home is added to the cloud later, by a synchronisation or by a router that repeats another Wi-Fi.
  const home = findHome(lnid);
  const isRegistered = isSyncOK || home?.syncNimboStatus === 'SYNCOK';
  const syncUnlessRegistered = async () => {
    if (!isRegistered) await syncNetworks();
    return {};
  };
  useRead(['newHome', lnid], syncUnlessRegistered, isRegistered ? undefined : POLL_INTERVAL_MS);
  const network = isRegistered ? home : undefined;

  const internetQuery = useCutOff(lnid, home);
  const isOffline = !!internetQuery.data?.isCut;
  const isCut = isOffline && !isRepeaterConfig;
  /** Only the cloud shows whether the router has been able to join the Wi-Fi that it repeats. */
  const isConnecting = isRepeaterConfig && (!isRegistered || isOffline);

  const addNext = () => {
    if (!network) return;
    trackEvent(eventRecords.evClickNwSuAddNext, undefined, context);
    navigate('PrePareAddMesh', { network });
  };
  /** Returns the card that says whether the new home has Internet. */
  const renderResult = () => {
    if (internetQuery.isPending) {
      return <ResultHeader style={styles.result} tone="primary" title={t('createNet.netChecking')} />;
    }
    const name = wifi?.ssidName;
    if (isCut) {
      return (
        <ResultHeader
          style={styles.result}
          tone="warning"
          title={t('createNet.homeOffline', { name })}
          text={t('createNet.homeOfflineTips')}
        />
      );
    }
    return (
      <ResultHeader
        style={styles.result}
        tone={isConnecting ? 'primary' : 'success'}
        title={t(isConnecting ? 'createNet.repeaterConnects' : 'createNet.homeDone', { name })}
        text={phoneWifi?.isForAll ? t('createNet.phoneIsOn') : undefined}
      />
    );
  };
  const title = t(isRepeaterConfig ? 'createNet.configFinsh' : 'createNet.createSuccess');
  return (
    <LastPage title={title} lnid={lnid} onLeave={leave}>
      {phoneWifi && !phoneWifi.isOn ? (
        <LateNotice
          text={fault ?? t('createNet.phoneIsNotOn', { name: wifi?.ssidName })}
          action={t('createNet.joinNow')}
          onAction={() => joinWifi.run()}
        />
      ) : null}
      {phoneWifi?.isOn && !phoneWifi.isForAll && !isOffline ? (
        <LateNotice
          tone="primary"
          text={t('createNet.onlyThisApp', { name: wifi?.ssidName })}
          action={t('NetInfoDetail.chooseWifi')}
          onAction={() => chooseWifi.run()}
        />
      ) : null}
      {isConnecting ? (
        <LateNotice
          tone="primary"
          text={t('createNet.repeaterRegisters')}
          action={t('createNet.enterAgain')}
          onAction={() => back()}
        />
      ) : null}
      {isRegistered || isRepeaterConfig || isCut || internetQuery.isPending ? null : (
        <NotRegistered reason={home?.syncErrorMsg} />
      )}
      <Rows note={t('createNet.passwordForGuests')}>
        {ssidList.map(({ ssidName, relatedRadio }) => (
          <Row
            key={ssidName}
            title={t(relatedRadio === '2' ? 'createNet.wifiOn5G' : 'createNet2.WiFiName')}
            value={ssidName}
          />
        ))}
        {wifi?.password ? <SecretRow title={t('createNet2.WiFiPwd')} value={wifi.password} /> : null}
      </Rows>
      {/* Its height changes with its text: above the Wi-Fi, it would move the password under the user's finger. */}
      {renderResult()}
      {home && isCut ? <InternetSettingsRow home={home} /> : null}
      {network && !isRepeaterConfig && !internetQuery.isPending ? (
        <Rows>
          <Row
            icon="router-network"
            title={t('createNet.addAnother')}
            note={t('createNet.addAnotherTips')}
            onPress={addNext}
          />
        </Rows>
      ) : null}
    </LastPage>
  );
}

const styles = StyleSheet.create({
  // Room for two lines each of title and text, which change while the Internet connection is checked.
  result: { minHeight: 126, justifyContent: 'center' },
});
