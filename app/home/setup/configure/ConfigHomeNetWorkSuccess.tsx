import { useState } from 'react';
import { Notice } from '#/components/screen/Notice';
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
import { LastPage } from '../LastPage';
import { LineRow } from '../LineRow';
import { NotRegistered } from '../NotRegistered';
import { openHome } from '../openHome';
import { useCutOff } from '../useCutOff';
import { findHome } from './createHome';

const POLL_INTERVAL_MS = 5000;

/** Ends the setup: shows the home's Wi-Fi, and whether the phone has joined it. */
export default function ConfigHomeNetWorkSuccess({ route }: ScreenProps<'ConfigHomeNetWorkSuccess'>) {
  const t = I18n.t;
  const { networkData, lnid, isRepeaterConfig, ssidList, isSyncOK } = route.params;
  const [wifi] = ssidList;
  const context = { network: networkData, mainDevice: networkData.masterList?.[0] };
  const leave = () => {
    trackEvent(eventRecords.evClickNwSuComplete, undefined, context);
    // A home that isn't there yet is shown as soon as it is.
    openHome(findHome(lnid) ?? { lnid });
  };

  const names = ssidList.map(({ ssidName }) => ({ ssidName }));
  const readJoined = async () => {
    const { success: isOn } = await checkWifiConnect(names);
    // Other applications use the Wi-Fi, too, once it is chosen in the phone's settings.
    const isForAll = !(await isOnOwnWifi()) || (await getConnection()).type === 'wifi';
    return { isOn, isForAll: isOn && isForAll };
  };
  const { data: joined } = useRead(['newWifi', lnid], readJoined, POLL_INTERVAL_MS);
  const choose = useWrite(() => switchWifiAndReadSsid(), ['newWifi', lnid]);
  const [fault, setFault] = useState<string>();
  const join = useWrite(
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
  const isKnown = isSyncOK || home?.syncNimboStatus === 'SYNCOK';
  const look = async () => {
    if (!isKnown) await syncNetworks();
    return {};
  };
  useRead(['newHome', lnid], look, isKnown ? undefined : POLL_INTERVAL_MS);
  const network = isKnown ? home : undefined;

  const line = useCutOff(lnid, home);
  const isOffline = !!line.data?.isCut;
  const isCut = isOffline && !isRepeaterConfig;
  /** Only the cloud shows whether the router has been able to join the Wi-Fi that it repeats. */
  const isConnecting = isRepeaterConfig && (!isKnown || isOffline);

  const addNext = () => {
    if (!network) return;
    trackEvent(eventRecords.evClickNwSuAddNext, undefined, context);
    navigate('PrePareAddMesh', { network });
  };
  const title = t(isRepeaterConfig ? 'createNet.configFinsh' : 'createNet.createSuccess');
  return (
    <LastPage title={title} lnid={lnid} onLeave={leave}>
      {line.isPending ? (
        <ResultHeader tone="primary" title={t('createNet.netChecking')} />
      ) : isCut ? (
        <ResultHeader
          tone="warning"
          title={t('createNet.homeOffline', { name: wifi?.ssidName })}
          text={t('createNet.homeOfflineTips')}
        />
      ) : (
        <ResultHeader
          tone={isConnecting ? 'primary' : 'success'}
          title={t(isConnecting ? 'createNet.repeaterConnects' : 'createNet.homeDone', { name: wifi?.ssidName })}
          text={joined?.isForAll ? t('createNet.phoneIsOn') : undefined}
        />
      )}
      {home && isCut ? <LineRow home={home} /> : null}
      {joined && !joined.isOn ? (
        <Notice
          text={fault ?? t('createNet.phoneIsNotOn', { name: wifi?.ssidName })}
          action={t('createNet.joinNow')}
          onAction={() => join.run()}
        />
      ) : null}
      {joined?.isOn && !joined.isForAll && !isOffline ? (
        <Notice
          tone="primary"
          text={t('createNet.onlyThisApp', { name: wifi?.ssidName })}
          action={t('NetInfoDetail.chooseWifi')}
          onAction={() => choose.run()}
        />
      ) : null}
      {isConnecting ? (
        <Notice
          tone="primary"
          text={t('createNet.repeaterRegisters')}
          action={t('createNet.enterAgain')}
          onAction={() => back()}
        />
      ) : null}
      {isKnown || isRepeaterConfig || isCut ? null : <NotRegistered reason={home?.syncErrorMsg} />}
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
      {network && !isRepeaterConfig ? (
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
