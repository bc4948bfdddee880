import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { goBackToPage } from '#/core/helpers/goBack';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { useWhenInFront } from '#/core/inFront';
import { useBackButton } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { openLines } from '#/features/netSettings';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kovShortIntfName } from '#/services/device/kov/interfaces';
import type { Created } from '../routes';
import { CreationTime } from '../start/CreationTime';
import { spentTime } from '../start/creationTime';
import { PassOn } from '../start/PassOn';
import { useReached } from '../start/useReached';
import { openCreated, tellCloud, whyNotInCloud } from './afterCreation';
import { hostOf } from './DiscoveryPage';
import { askUnlessStored, NotStored, useNotStored } from './NotStored';
import { SpeedFigure } from './SpeedFigure';
import { useSpeedTest } from './useSpeedTest';
import { wizardSteps } from './wizardSteps';

const goHome = () => goBackToPage(undefined, 'HomeTabs');

type Props = {
  created: Created;
  /** The main device's address if the phone is elsewhere. */
  mainDeviceUrl?: string;
  /** Scenes can be set up for the network. */
  hasScenes?: boolean;
  /** Gives the network its first Wi-Fi. */
  onWifi: (network: NetworkRecord) => void;
  /** The installer's reward. */
  reward?: string;
  /** More next steps. */
  children?: ReactNode;
};

/**
 * Shows whether the new network works and how fast its Internet connection is. The user can check and measure again,
 * hand the network over, and go on to its first Wi-Fi or to the project.
 */
export function ResultPage({ created, mainDeviceUrl, hasScenes = false, onWifi, reward, children }: Props) {
  const t = I18n.t;
  const { networkData, mainDevice, isNeedSetWifi, sceneSelected, ...more } = created;
  const { createNetTakeTime, resultCount, ssidName, overlaps } = more;
  const { lnid, networkName = '' } = more.network;
  const isHomeRouter = mainDevice.productType === 'WIM';
  const isNotStored = useNotStored(lnid);
  const onBack = () => askUnlessStored(isNotStored, goHome);
  useHeader({ title: networkName, subtitle: hostOf(mainDeviceUrl), onBack });
  useBackButton(onBack);

  const record = (eventName: string, data: object = {}, code = 0, msg = '') =>
    collectPTechData(
      { uuid: getCreateNetUuid(), eventName, lnid, sn: mainDevice.serialNumber, code, msg },
      { ...data },
    );
  const test = useSpeedTest(mainDeviceUrl ? undefined : ssidName, ({ fault, reason = '', up = 0, down = 0 }) => {
    const measuredSpeeds = fault ? { upload: 0, dowload: 0 } : { upload: up, dowload: down };
    const outcome = { lnid, networkName, isSuccess: !fault, ...measuredSpeeds, reason };
    trackEvent(eventRecords.evCreateNetSpeedtest, outcome);
    record('SPEED_TEST_RESULT', fault ? {} : measuredSpeeds, fault ? -1 : 0, reason);
  });
  const { isRunning, down, up, downs, ups, fault } = test.speeds;
  const startTest = () => {
    record('SPEED_TEST_START');
    test.start();
  };
  const { network, isConnectNetwork, isRefused, isOnline, isChecking, checkAgain } = useReached(
    created,
    mainDeviceUrl,
    startTest,
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each network
  useEffect(() => {
    const networkScene = nimboKeyMapSceneTypeName(sceneSelected);
    const { routeDevice } = networkData;
    trackEvent(eventRecords.evCreateSuccess, { lnid, networkName }, { network, routeDevice, mainDevice, networkScene });
    trackEvent(eventRecords.evSelectScene2, { scene: networkScene, from: '开局流程' });
    record('SENCE_CONFIG_CON', { supportSence: hasScenes, routeDevice });
    void tellCloud(network, mainDeviceUrl);
    if (isConnectNetwork && isOnline) startTest();
  }, []);

  const repeatTest = () => {
    trackEvent(eventRecords.evClickNetSpeedtest, { lnid, networkName });
    record('SPEED_TEST_RESTRY');
    test.start();
  };
  const goOn = () => {
    const eventFields = { network, mainDevice, networkScene: sceneSelected };
    trackEvent(eventRecords.evCreateNetClickNetworkDetail, { lnid, networkName }, eventFields);
    record('CREACT_NET_NEXT_STEP', { select: 'VIEW_DETAIL' });
    trackEvent(eventRecords.evClickNetworkNextStep, { select: 'VIEW_DETAIL' });
    if (isNeedSetWifi) return onWifi(network);
    store.dispatch(appActions.setStartTime(Date.now()));
    openCreated(network, !!mainDeviceUrl);
  };

  const isWorking = isConnectNetwork && isOnline;
  const hasLines = networkData.isNeedConfigNetwork;
  const { routeDevice, gwLayerDevices, masterList, skills } = networkData;
  const canRepairLine = !mainDeviceUrl && (!!routeDevice || hasSkill(skills, 'wanControl'));
  /** The user has opened the lines, so the network is checked again when he returns. */
  const wasAtLines = useRef(false);
  const repairLine = () => {
    // The record of a new network doesn't name the device with the lines yet.
    network.gwLayerDevices ??= gwLayerDevices;
    network.masterList ??= masterList;
    wasAtLines.current = true;
    openLines(network, false);
  };
  useWhenInFront(true, () => {
    if (wasAtLines.current) checkAgain();
    wasAtLines.current = false;
  });
  return (
    <Screen
      top={<StepHead steps={wizardSteps(hasLines, isNeedSetWifi)} step={hasLines ? 1 : 0} />}
      foot={
        <Button type="primary" onPress={() => askUnlessStored(isNotStored, goOn)}>
          {t(isNeedSetWifi ? 'createNet2.setWifiNow' : 'createNet2.openProject')}
        </Button>
      }
    >
      <Card>
        <View style={styles.head}>
          <Iconfont name="check-circle" size={40} color={Colors.success5} />
          <View style={styles.words}>
            <Text role="heading" style={type.title}>
              {t('createNet2.created', { name: networkName })}
            </Text>
            <Text style={type.note}>
              {t('createNet2.createdText', { count: resultCount, time: spentTime(createNetTakeTime) })}
            </Text>
          </View>
        </View>
      </Card>
      <NotStored lnid={lnid} />
      {isConnectNetwork ? null : <Notice text={t(isRefused ? 'createNet2.nowRefused' : 'createNet2.notReached')} />}
      {isConnectNetwork && !isOnline ? (
        <Notice
          text={t('createNet2.notOnline')}
          action={t('NetInfoDetail.checkLine')}
          onAction={canRepairLine ? repairLine : undefined}
        />
      ) : null}
      {isWorking ? null : (
        <Button type="text" loading={isChecking} onPress={checkAgain}>
          {t(isChecking ? 'createNet2.netCheck' : isRefused ? 'createNet2.enterPassword' : 'createNet2.checkAgain')}
        </Button>
      )}
      {overlaps.map(({ wanIntf, conflictIntf: other, ip, newIp }) => (
        <Notice key={wanIntf} text={t('createNet2.overlaps', { wan: kovShortIntfName(wanIntf), other, ip, newIp })} />
      ))}
      {network.nimboGroupId || isNotStored ? null : <LateNotice tone="primary" text={whyNotInCloud(network)} />}
      {isWorking ? (
        <>
          <View style={styles.figures}>
            <SpeedFigure label={t('createNet2.download')} speed={down} rates={downs} />
            <SpeedFigure label={t('createNet2.upload')} speed={up} rates={ups} />
          </View>
          {fault ? <Notice text={fault} /> : null}
          {mainDeviceUrl ? <Text style={type.note}>{t('createNet2.speedOfPhone')}</Text> : null}
          <Button type="text" loading={isRunning} onPress={repeatTest}>
            {t(isRunning ? 'createNet2.testing' : 'createNet2.testAgain')}
          </Button>
        </>
      ) : null}
      <PassOn
        network={network}
        createNetTakeTime={createNetTakeTime}
        isForOwner={isHomeRouter && isConnectNetwork && !mainDeviceUrl}
      >
        {children}
      </PassOn>
      {/* Would cover what is wrong with the network. */}
      {resultCount && isWorking ? <CreationTime milliseconds={createNetTakeTime} reward={reward} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  words: { flex: 1, gap: space.xs },
  figures: { flexDirection: 'row', gap: space.m },
});
