/*
 * Leads the user through starting an optimisation, with one component that picks its page from the
 * last run and a local flag. It waits for a fresh read, then shows progress if a run is going.
 * Otherwise it offers a choice of scene, or the last result if there is one, and both lead to the
 * start step. Starting asks for confirmation, calls the cloud and replaces this page. The order of
 * the early returns decides which state wins.
 */
import dayjs from 'dayjs';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Notice } from '#/components/screen/Notice';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, tones, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { userLogMaint } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { labelled, sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import { controllerScanKey } from './controllerScan';
import { autoConfigRatio, getLatestRatioLog, hasEnded, selectWifiEnvironment, type WriteResult } from './ratioConfig';
import { SceneChoice, sceneToSend } from './SceneChoice';

/**
 * A centred icon with a heading, and a text below it if one is given.
 */
const Step = ({ icon, title, text }: { icon: IconName; title: string; text?: string }) => (
  <View style={styles.step}>
    <IconTile name={icon} size={72} round />
    <Text role="heading" style={[type.header, styles.centred]}>
      {title}
    </Text>
    {text ? <Text style={[type.text, styles.centred]}>{text}</Text> : null}
  </View>
);

/** Says whether the last optimisation of the Wi-Fi has failed, and when it was. A button opens its changes. */
const LastRun = ({ isFailed, time, onDetail }: { isFailed: boolean; time: number; onDetail: () => void }) => (
  <Card>
    <View style={styles.last}>
      <Iconfont
        name={isFailed ? 'alert-circle-outline' : 'chenggong'}
        size={40}
        color={(isFailed ? tones.danger : tones.success).text}
      />
      <View style={styles.words}>
        <Text role="heading" style={type.header}>
          {I18n.t(isFailed ? 'OptimizeIntl.lastFailed' : 'OptimizeIntl.lastSuccess')}
        </Text>
        <Text style={type.note}>
          {labelled(I18n.t('OptimizeIntl.lastTime'), dayjs(time).format('YYYY-MM-DD HH:mm:ss'))}
        </Text>
      </View>
    </View>
    <Button onPress={onDetail}>{I18n.t('OptimizeIntl.viewDetail')}</Button>
  </Card>
);

/** Throws unless the change has succeeded. `failure`: the text that says what has failed. */
const demandSuccess = async (change: Promise<WriteResult>, failure: string) => {
  const { success, msg, isUnanswered } = await change;
  // Without an answer, it isn't known that the change has failed, so msg stands alone. Otherwise
  // the text that names the failure comes before it.
  if (!success) throw new Error(isUnanswered ? msg : sentences(I18n.t(failure), msg));
};

/**
 * Lets the user start an optimisation of the network's Wi-Fi in the cloud. The first time, he chooses the kind of
 * place; later, he first sees how the last one ended.
 */
export default function OptimizeNetSwitchEn({ route }: ScreenProps<'OptimizeNetSwitchEn'>) {
  const { network, optimizeEnable, scene: savedScene } = route.params;
  const { nimboGroupId, lnid } = network;
  // The saved scene counts just if optimisation is enabled and the scene isn't empty; otherwise
  // the choice starts at 'COMMON'. This is the initial value, so later route parameters don't
  // change it.
  const [scene, setScene] = useState((optimizeEnable && savedScene) || 'COMMON');
  // True once the scene is saved or the user chooses to start again. Nothing here sets it back to
  // false, so the start step stays until the page is left.
  const [isReady, setReady] = useState(false);
  const isReadOnly = mayWrite(network) === false;
  const { data, isFetchedAfterMount, refetch } = useRead(controllerScanKey({ lnid }, 'last'), () =>
    getLatestRatioLog(network),
  );
  // If the last run can't be read, the page is the same as without any.
  const lastRun = data?.success && hasEnded(data.rrmStatus) ? data : undefined;
  // The settings can be reached from the page with the last result, but not from the first choice
  // of a scene or from the start step.
  useHeader({
    title: I18n.t('OptimizeIntl.title'),
    subtitle: network.networkName,
    right:
      lastRun && !isReady
        ? { label: I18n.t('OptimizeIntl.settingTitle'), onPress: () => navigate('OptimizeNetSettingEn', { network }) }
        : undefined,
  });

  // The start step opens after the cloud has accepted the scene. If it refuses, the user stays at
  // the choice and can try again.
  const saveScene = useWrite(
    () => demandSuccess(selectWifiEnvironment(network, sceneToSend(scene)), 'OptimizeIntl.senceSetFail'),
    [],
    () => setReady(true),
  );
  // Replaces the page, so that going back from the progress page doesn't return to a start button
  // while the run goes on. The name, made from lnid, is the same as that of the write on the
  // controller's page.
  const start = useWrite(
    () => demandSuccess(autoConfigRatio(network), 'OptimizeIntl.failed'),
    controllerScanKey({ lnid }),
    () => replace('OptimizeNetEn', { network }),
    { name: `rrm ${lnid}` },
  );

  // Data kept from an earlier visit doesn't count: it may show a run as ended while a new one is
  // going. A failed read gets past this point too.
  if (!isFetchedAfterMount) {
    return (
      <Screen>
        <Skeleton />
      </Screen>
    );
  }
  // The log was read, but its run hasn't ended. This comes before the start step, so that if a new
  // read finds a run that somebody else has started, progress replaces the start button.
  if (data?.success && !lastRun) {
    return (
      <Screen onRefresh={refetch}>
        <RunProgress title={I18n.t('OptimizeIntl.optimizing.tip1')} note={I18n.t('OptimizeIntl.optimizing.tip2')} />
      </Screen>
    );
  }
  // Must come before the page with the last result: lastRun is still set after the user chooses to
  // start again, and would otherwise keep him on that page. Both ways to get here are buttons that
  // a read-only account isn't shown.
  if (isReady) {
    const confirm = () =>
      ask({
        title: I18n.t('Common.Notice'),
        message: I18n.t('OptimizeIntl.timeTip'),
        buttons: [
          { text: I18n.t('Common.Cancel'), style: 'cancel' },
          { text: I18n.t('Common.Confirm'), onPress: () => start.run() },
        ],
      });
    return (
      <Screen
        foot={
          <Button type="primary" loading={start.isBusy} onPress={confirm}>
            {I18n.t('OptimizeIntl.start')}
          </Button>
        }
      >
        <Card>
          <Step icon="leida" title={I18n.t('OptimizeIntl.hint2')} text={I18n.t('OptimizeIntl.hint3')} />
        </Card>
        <Notice tone="primary" text={I18n.t('optimizeNet.briefLossNote')} />
      </Screen>
    );
  }
  if (lastRun) {
    // Starts nothing in the cloud yet: it logs the press and opens the start step. The choice of a
    // scene is skipped, as the settings page is the place to change it.
    const startAgain = () => {
      const { optimization } = userLogData;
      userLogMaint(optimization, optimization.optStart, nimboGroupId, lnid);
      setReady(true);
    };
    return (
      <Screen
        foot={
          isReadOnly ? undefined : (
            <Button type="primary" onPress={startAgain}>
              {I18n.t('OptimizeIntl.startNow')}
            </Button>
          )
        }
      >
        {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
        <LastRun
          isFailed={lastRun.rrmStatus === 'failed'}
          time={lastRun.updateTime}
          onDetail={() => navigate('OptimizeNetDetailEn', { network })}
        />
        <Card>
          <Step icon="yijianwangyou" title={I18n.t('OptimizeIntl.hint1')} />
        </Card>
      </Screen>
    );
  }
  // Reached if the last run couldn't be read. The chosen scene is held locally until Next saves
  // it, and the page is locked meanwhile.
  return (
    <Screen
      isLocked={saveScene.isBusy}
      foot={
        isReadOnly ? undefined : (
          <Button type="primary" loading={saveScene.isBusy} onPress={() => saveScene.run()}>
            {I18n.t('Common.Next')}
          </Button>
        )
      }
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Card title={I18n.t('OptimizeIntl.chooseScene')}>
        <SceneChoice value={scene} onChange={setScene} />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  last: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  step: { alignItems: 'center', gap: space.m, paddingVertical: space.m },
  centred: { textAlign: 'center' },
});
