import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Figure } from '#/components/screen/Figure';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { goBackToPage } from '#/core/helpers/goBack';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { kovShortIntfName } from '#/services/device/kov/interfaces';
import { CreationTime } from '../start/CreationTime';
import { canSetScene } from '../start/canSetScene';
import { spentTime } from '../start/creationTime';
import { openScenes } from '../start/openScenes';
import { PassOn } from '../start/PassOn';
import { useReached } from '../start/useReached';
import { tellCloud } from './afterCreation';
import { useSpeedTest } from './useSpeedTest';
import { wizardSteps } from './wizardSteps';

const goHome = () => goBackToPage(undefined, 'HomeTabs');

const rate = (speed?: number) => (speed === undefined ? '–' : speed.toFixed(2));

/** The new network is there: whether it works, how fast it is, and the way on. */
export default function CreateNetSuccess3({ route }: ScreenProps<'CreateNetSuccess3' | 'CreateNetSuccess'>) {
  const t = I18n.t;
  const { networkData, mainDevice, isNeedSetWifi, sceneSelected, ...more } = route.params;
  const { networkMgrPwd, createNetTakeTime, resultCount, ssidName, overlaps } = more;
  const { lnid, networkName = '' } = more.network;
  const isHomeRouter = mainDevice.productType === 'WIM';
  const hasScenes = canSetScene(route.params);
  useHeader({ title: networkName, onBack: goHome });
  useBackButton(goHome);

  const record = (eventName: string, data: object = {}, code = 0, msg = '') =>
    collectPTechData(
      { uuid: getCreateNetUuid(), eventName, lnid, sn: mainDevice.serialNumber, code, msg },
      { ...data },
    );
  const test = useSpeedTest(ssidName, ({ fault, up = 0, down = 0 }) => {
    const measured = fault ? { upload: 0, dowload: 0 } : { upload: up, dowload: down };
    const outcome = { lnid, networkName, isSuccess: !fault, ...measured, reason: fault ?? '' };
    trackEvent(eventRecords.evCreateNetSpeedtest, outcome);
    record('SPEED_TEST_RESULT', fault ? {} : measured, fault ? -1 : 0, fault);
  });
  const { isRunning, down, up, fault } = test.speeds;
  const measure = () => {
    record('SPEED_TEST_START');
    test.start();
  };
  const { network, isConnectNetwork, isRefused, isOnline, isLooking, look } = useReached(route.params, measure);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each network
  useEffect(() => {
    const networkScene = nimboKeyMapSceneTypeName(sceneSelected);
    const { routeDevice } = networkData;
    trackEvent(eventRecords.evCreateSuccess, { lnid, networkName }, { network, routeDevice, mainDevice, networkScene });
    trackEvent(eventRecords.evSelectScene2, { scene: networkScene, from: '开局流程' });
    record('SENCE_CONFIG_CON', { supportSence: hasScenes, routeDevice });
    void tellCloud(network, networkMgrPwd);
    if (isConnectNetwork && isOnline) measure();
  }, []);

  const testAgain = () => {
    trackEvent(eventRecords.evClickNetSpeedtest, { lnid, networkName });
    record('SPEED_TEST_RESTRY');
    test.start();
  };
  const goOn = () => {
    trackEvent(eventRecords.evCreateNetClickNetworkDetail, { lnid, networkName }, { network, mainDevice });
    record('CREACT_NET_NEXT_STEP', { select: 'VIEW_DETAIL' });
    if (isNeedSetWifi && isHomeRouter && !Constant.isIntlVersion()) {
      const { masterList } = networkData;
      return navigate('HomeWifiList', { network: { ...network, masterList }, isGotoNetworkDetail: true });
    }
    if (isNeedSetWifi) {
      return navigate('CreateNetSetWifi3', { network, networkData, isGotoNetworkDetail: true, isNeedGotoHome: true });
    }
    store.dispatch(appActions.setStartTime(Date.now()));
    navigate('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false, firstCreateNet: true });
  };

  const scenes = useWrite(() => openScenes(route.params), []);
  const setScene = () => {
    record('CREACT_NET_NEXT_STEP', { select: 'CONFIG_SCENE' });
    scenes.run();
  };

  const hasLines = networkData.isNeedConfigNetwork;
  return (
    <Screen
      top={<StepHead steps={wizardSteps(hasLines, isNeedSetWifi)} step={hasLines ? 1 : 0} />}
      foot={
        <Button type="primary" onPress={goOn}>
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
      {isConnectNetwork ? null : <Notice text={t(isRefused ? 'createNet2.nowRefused' : 'createNet2.notReached')} />}
      {isConnectNetwork && !isOnline ? <Notice text={t('createNet2.notOnline')} /> : null}
      {isConnectNetwork && isOnline ? null : (
        <Button type="text" loading={isLooking} onPress={look}>
          {t(isLooking ? 'createNet2.netCheck' : isRefused ? 'createNet2.enterPassword' : 'createNet2.checkAgain')}
        </Button>
      )}
      {overlaps.map(({ wanIntf, conflictIntf: other, ip, newIp }) => (
        <Notice key={wanIntf} text={t('createNet2.overlaps', { wan: kovShortIntfName(wanIntf), other, ip, newIp })} />
      ))}
      {network.nimboGroupId ? null : <Notice tone="primary" text={t('createNet2.cloudLater')} />}
      {isConnectNetwork && isOnline ? (
        <>
          <View style={styles.figures}>
            <Figure label={t('createNet2.download')} value={rate(down)} note="Mbit/s" />
            <Figure label={t('createNet2.upload')} value={rate(up)} note="Mbit/s" />
          </View>
          {fault ? <Notice text={fault} /> : null}
          <Button type="text" loading={isRunning} onPress={testAgain}>
            {t(isRunning ? 'createNet2.testing' : 'createNet2.testAgain')}
          </Button>
        </>
      ) : null}
      <PassOn network={network} createNetTakeTime={createNetTakeTime} isForOwner={isHomeRouter && isConnectNetwork}>
        {hasScenes ? (
          <Row
            icon="office"
            title={t('createNet.setScene')}
            note={t('createNet.setSceneNote', { scene: nimboKeyMapSceneTypeName(sceneSelected) })}
            disabled={scenes.isBusy}
            onPress={setScene}
          />
        ) : null}
      </PassOn>
      {resultCount ? <CreationTime milliseconds={createNetTakeTime} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  words: { flex: 1, gap: space.xs },
  figures: { flexDirection: 'row', gap: space.m },
});
