import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask as askUser } from '#/components/overlay/ask';
import { askName } from '#/components/overlay/askName';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { findUpgradeOnce, upgradeRisk } from '#/features/upgrade';
import { getPykDeviceDetail } from '#/services/device/bridges/bridgeLists';
import { type BridgeDetail, isNamedBridge } from '#/services/device/bridges/bridgeRecords';
import { demandChange, whyFixed } from '../access/belonging';
import { checkEditPykDeviceName, getPykDeviceHostName } from '../access/bridgeNames';
import { accessOf } from '../access/bridgeSession';
import { bridgesKey, useBridge } from '../access/useBridge';
import { failsWith } from '../access/withReason';
import { BridgeHead } from './BridgeHead';
import { type BridgeConfigEntry, entriesOf, readValues } from './configEntries';
import { restartBridge } from './restartBridge';
import { saveName } from './saveNames';

/**
 * Shows one wireless bridge, its radio link and its settings. The user can open a setting to change it, name the bridge
 * and restart it, unless he may only look.
 */
export default function BridgeDeviceDetail({ route }: ScreenProps<'BridgeDeviceDetail'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, fromNimbo, apSn, curDev } = params;
  const { sn } = curDev;
  const runAtBridge = useBridge(params);
  const key = bridgesKey(network, 'device', sn);

  const stateQuery = useRead([...key, 'state'], async () => {
    const { data: bridge } = await runAtBridge((weburl, sid) =>
      ensureSuccess(getPykDeviceDetail(weburl, sid, apSn ?? null, sn)),
    );
    if (!bridge) throw new Error(t('netBridgeMng.noBridgeInformationFound'));
    return { bridge };
  });
  const settingsQuery = useRead([...key, 'settings'], () => readValues(runAtBridge, sn));
  // Until the bridge has answered, the list's record is shown.
  const { bridge = curDev as BridgeDetail } = stateQuery.data ?? {};
  const { dev_type, hardversion, softversion } = bridge;
  // Apart from the state, because on site the cloud may not answer for some seconds.
  const upgradeQuery = useRead([...key, 'firmware', softversion ?? ''], () =>
    findUpgradeOnce(dev_type, hardversion, softversion),
  );
  const hostname = getPykDeviceHostName(bridge);
  const whyReadOnly = whyFixed(bridge, params);
  const mayChange = !whyReadOnly;

  const rename = useWrite(
    async (name: string) => {
      trackEvent(eventRecords.evBridgeConfigHostName, { serialNumber: sn }, { network, fromNimbo });
      await demandChange(params);
      await saveName(runAtBridge, sn, name).catch(failsWith('netBridgeMng.failedModifyDeviceInstallationLocation'));
    },
    bridgesKey(network),
    () => toast.showCenterTips(t('netBridgeMng.deviceInstallationLocationModifiedSuccess')),
  );
  const askForName = () =>
    askName({
      title: t('netBridgeMng.setupPosition'),
      id: sn,
      name: isNamedBridge(bridge) ? `${bridge.hostname}` : '',
      tips: t('netBridgeMng.manuallyRefreshCheckChanges'),
      check: checkEditPykDeviceName,
      onConfirm: rename.run,
    });
  useHeader({
    title: hostname,
    subtitle: network.networkName,
    right: mayChange ? { label: t('netBridgeMng.setupPosition'), icon: 'bianji', onPress: askForName } : undefined,
  });

  const restart = useWrite(
    async () => {
      trackEvent(eventRecords.evBridgeReboot, 'reboot', { network, fromNimbo });
      await demandChange(params);
      await restartBridge(network, runAtBridge, bridge);
    },
    bridgesKey(network),
    () => {
      toast.showCenterTips(t('netBridgeMng.deviceBeingRestarted'));
      back(route);
    },
    { name: `restart ${sn}` },
  );
  /** Restarts the bridge once the user has confirmed it. `risk`: a warning if devices may be installing firmware. */
  const askToRestart = (risk: string) => {
    const isPhoneAtBridge = !fromNimbo && accessOf(params).sn === sn;
    askUser({
      title: t('netBridgeMng.confirmWhetherRestartBridge'),
      message: [
        t('netBridgeMng.confirmWhetherRestartBridgeWait'),
        isPhoneAtBridge && t('netBridgeMng.mayNeedConnectBridgeManually'),
        risk,
      ]
        .filter(Boolean)
        .join('\n'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('netBridgeMng.restart'), onPress: restart.run },
      ],
    });
  };
  const checkRisk = useWrite(() => upgradeRisk(network), [], askToRestart);
  const startRestart = () => {
    trackEvent(eventRecords.evBridgeReboot, 'click', { network, fromNimbo });
    checkRisk.run();
  };

  const openSetting = ({ key: configKey, name: title, needConfig }: BridgeConfigEntry) => {
    // Some settings of the link can only be changed at the recorder's end.
    if (!needConfig) return toast.showCenterTips(t('netBridgeMng.goToVCRSideDetailsPage'));
    const target = { fromNimbo, network, deviceInfo: accessOf(params), curDev: bridge };
    if (configKey === 'networkConfig') navigate('BridgeNetConfig', target);
    else if (configKey === 'bandWidthConfig' || configKey === 'countryConfig')
      navigate('BridgeBandWidthConfig', target);
    else navigate('BridgeRadioConfig', { ...target, title, configKey });
  };
  const { values, fault } = settingsQuery.data ?? {};
  const { networkConfig, wifiConfig } = entriesOf(bridge, values);
  const rowOf = (entry: BridgeConfigEntry) => (
    <Row
      key={entry.key}
      title={entry.name}
      value={entry.value || (settingsQuery.data ? '–' : '')}
      onPress={mayChange ? () => openSetting(entry) : undefined}
    />
  );
  const refresh = () => Promise.all([stateQuery.refetch(), settingsQuery.refetch()]);

  return (
    <Screen
      refreshing={settingsQuery.isFetching && !!settingsQuery.data}
      onRefresh={refresh}
      foot={
        mayChange ? (
          <Button loading={restart.isBusy || checkRisk.isBusy} onPress={startRestart}>
            {t('netBridgeMng.restart')}
          </Button>
        ) : undefined
      }
    >
      {stateQuery.error ? (
        <StaleNotice error={stateQuery.error} onRetry={refresh} />
      ) : fault ? (
        <LateNotice text={fault} action={t('common.retry')} onAction={refresh} />
      ) : null}
      {whyReadOnly ? <Notice tone="primary" text={whyReadOnly} /> : null}
      <BridgeHead bridge={bridge} mayUpgrade={!!upgradeQuery.data?.needUpgrade} />
      <Rows title={t('devDetailIntl.link')}>{wifiConfig.map(rowOf)}</Rows>
      <Rows>{networkConfig.map(rowOf)}</Rows>
    </Screen>
  );
}
