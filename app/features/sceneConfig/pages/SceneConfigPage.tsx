import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Mendable } from '#/components/screen/recoveryAction';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { StepHead } from '#/components/screen/StepHead';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { getTimeStamp } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { back, replace, useBackButton } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { sceneSetUpKey } from '#/model/readKeys';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { PlanConflict } from '#/model/scene/config/othersChanges';
import { activeItemsOf } from '#/model/scene/config/SceneChange';
import { NO_RUN } from '#/services/cloud/sceneProbe';
import { applyScene } from './applyScene';
import { withNeededFlowControl } from './edits';
import { loadScene, type SceneSource } from './loadScene';
import { openItem, type SceneContext } from './openItem';
import { openTopology } from './openTopology';
import { changesAddresses, portProblemOf, problemOf } from './planChecks';
import { SceneStep, type StepName } from './SceneSteps';
import type { SceneState } from './sceneState';
import { useScene } from './useScene';
import { useWaitForDevices } from './useWaitForDevices';

type Props = Omit<SceneSource, 'masterType'> &
  Partial<Pick<SceneSource, 'masterType'>> & { opsid?: number | string; jumpStep?: number };

type SceneReading = ReturnType<typeof useScene>;

const words = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);

/** Returns the steps for what the network can have. There is always at least one. */
const stepsOf = (scene: SceneState | undefined): StepName[] => {
  const allSteps: StepName[] = ['wireless', 'wired', 'application'];
  if (!scene) return allSteps;
  const hasAny = (items: { enable: boolean }[]) => items.some(({ enable }) => enable);
  const isOffered: Record<StepName, boolean> = {
    wireless: scene.canAddSsid || hasAny(scene.wirelessList),
    wired: scene.canAddLineNet || hasAny(scene.lineNetList),
    application: hasAny(scene.applicationList),
  };
  const offeredSteps = allSteps.filter((name) => isOffered[name]);
  return offeredSteps.length ? offeredSteps : ['application'];
};

/** Returns the first step that differs in `plan`, if any: there the user sees what another user has changed. */
const stepOfConflict = (scene: SceneState, plan: PlanConflict['plan']): StepName | undefined => {
  const differs = (kind: 'wirelessList' | 'lineNetList') =>
    scene[kind].length !== plan[kind].length || scene[kind].some((item, index) => item !== plan[kind][index]);
  if (differs('wirelessList')) return 'wireless';
  return differs('lineNetList') ? 'wired' : undefined;
};

/** Shows what the loading of the scene waits for, or why it has failed. */
const Loading = ({ waiting, error, retry }: Pick<SceneReading, 'waiting' | 'error' | 'retry'>) => {
  if (error instanceof Mendable) {
    const { message, action, onAction } = error;
    const title = I18n.t('NetInfoDetail.sceneNotNow');
    return <Empty icon="sitemap" title={title} text={message} action={action} onAction={onAction} />;
  }
  if (error) return <Failure title={words('initializingFail')} error={error} onRetry={retry} />;
  return (
    <>
      {waiting ? <Notice tone="primary" text={waiting} /> : null}
      <Skeleton />
    </>
  );
};

/** Shows whether the map of the network is ready, still being drawn, or can't be had. */
const MapIcon = ({ hasTopo }: Pick<SceneReading, 'hasTopo'>) =>
  hasTopo === undefined ? (
    <ActivityIndicator />
  ) : (
    <Iconfont name="sitemap" color={hasTopo ? Colors.primary5 : Colors.text3} />
  );

/** Records for the usage statistics that the page was opened, and when it closes, how long it was open. */
const useVisitRecords = ({ network, sceneSelected }: Pick<SceneSource, 'network' | 'sceneSelected'>) => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => {
    const startedAt = getTimeStamp();
    trackEvent(eventRecords.evEnterSceneCfg, { scene: sceneSelected }, { network });
    return () => trackEvent(eventRecords.evConfigSceneCostTime, { costTime: getTimeStamp() - startedAt }, { network });
  }, []);
};

type ApplyOptions = SceneSource & {
  opsid: number | string;
  page: { key: string };
  scene?: SceneState;
  /** Called if the plan can't be applied as it is, for instance because another user has changed the same meanwhile. */
  onFault: (error: unknown) => void;
};

/**
 * Returns `submit`, which sends the user's settings to the cloud and opens a page that shows how the devices apply
 * them. If the settings conflict, it says so instead. It waits first until the devices have applied earlier settings.
 * `fault`: why the last try has failed, until `clearFault` is called.
 */
const useApplyScene = ({ scene, page, onFault, ...options }: ApplyOptions) => {
  const { network, sceneSelected, isFirstEnter, hasScene, opsid, masterType } = options;
  /** What the page has sent so far. The cloud may have it, even without an answer. */
  const earlierAttempts = useRef<SceneAttempt[]>([]).current;
  const [fault, setFault] = useState<string>();
  /** Sends the user's settings to the cloud, and then opens the page that shows how the devices apply them. */
  const apply = useWrite(
    async (newScene: SceneState) => {
      const startSetTime = getTimeStamp();
      const target = { network, sceneSelected, hasScene, opsid, isFirstEnter };
      const { seconds, networks } = await applyScene(target, newScene, earlierAttempts).catch((error) => {
        onFault(error);
        throw error;
      });
      return { startSetTime, confPredictSecond: seconds, plan: networks };
    },
    sceneSetUpKey(network),
    // The page is replaced, because its data is out of date now.
    (result) =>
      replace('PageSceneSetResult', {
        network,
        fromNimbo: true,
        isFirstEnter,
        opsid,
        allDeviceList: scene?.allDeviceList ?? [],
        ...result,
      }),
    { setFault },
  );
  /** Tells whether the scene can be applied, and shows the user why not. */
  const checkScene = () => {
    const problem = scene && (problemOf(scene, masterType) ?? (isFirstEnter ? undefined : portProblemOf(scene)));
    if (problem) toast.showCenterTips(problem, 3000);
    return !problem;
  };
  const send = () => {
    if (!scene || !checkScene()) return;
    trackEvent(eventRecords.evWantSetSceneCfg, sceneSelected, { network });
    apply.run(scene);
  };
  const wait = useWaitForDevices(network, page, send);
  const submit = () => {
    // The devices of a new network have no earlier settings to apply.
    if (isFirstEnter) send();
    else if (checkScene()) wait.run();
  };
  const clearFault = () => setFault(undefined);
  return { submit, fault, clearFault, isSending: apply.isBusy, isBusy: apply.isBusy || wait.isBusy };
};

/**
 * Lets the user set up the Wi-Fis, wired networks and applications of a network with a gateway, in up to three steps.
 * The devices change only when he presses the last button. `jumpStep`: the step to begin with, from 1.
 */
export function SceneConfigPage({ opsid = NO_RUN, jumpStep = 1, ...props }: Props) {
  const { network, isFirstEnter, hasScene } = props;
  useVisitRecords(props);
  const masterType = props.masterType ?? getNetworkType(network);
  const state = useScene(network, (onWait) => loadScene({ ...props, masterType }, onWait));
  const { isChanged, hasTopo } = state;
  const scene = state.scene && withNeededFlowControl(state.scene);
  const wiredHelp = useRef({ isDue: isFirstEnter }).current;
  const steps = stepsOf(scene);
  const [chosenStep, setStep] = useState(jumpStep - 1);
  const step = Math.min(Math.max(chosenStep, 0), steps.length - 1);
  const stepName = steps[step] ?? 'wireless';
  const isLast = step === steps.length - 1;

  const route = useRoute();
  const showStep = (name: StepName) => setStep(steps.indexOf(name));
  /** Adapts the plan if another user has changed the same meanwhile, and shows it to the user. */
  const settle = (error: unknown) => {
    if (!(error instanceof PlanConflict)) return;
    const changedStep = scene && stepOfConflict(scene, error.plan);
    if (changedStep) showStep(changedStep);
    state.change((currentScene) => ({ ...currentScene, ...error.plan }));
  };
  const { submit, fault, clearFault, isSending, isBusy } = useApplyScene({
    ...props,
    masterType,
    opsid,
    scene,
    page: route,
    onFault: settle,
  });
  const change: SceneContext['change'] = (...edit) => {
    clearFault();
    state.change(...edit);
  };
  const leave = useWayBack(route, isChanged) ?? (() => back(route));
  const goBack = () => (step > 0 ? setStep(step - 1) : leave());
  useHeader({ title: words('title'), subtitle: network.networkName, onBack: goBack });
  useBackButton(goBack);

  const head = <StepHead steps={steps.map((name) => words(name))} step={step} />;
  if (!scene) {
    return (
      <Screen top={head}>
        <Loading {...state} />
      </Screen>
    );
  }
  const foot = [
    <Button key="topology" icon={<MapIcon hasTopo={hasTopo} />} onPress={() => openTopology(network, hasTopo)}>
      {words('viewTopo')}
    </Button>,
    isLast ? (
      (lookOnlyNote(network) ?? (
        <Button key="apply" type="primary" loading={isBusy} onPress={submit}>
          {words('applySetting')}
        </Button>
      ))
    ) : (
      <Button key={`next ${step}`} type="primary" onPress={() => setStep(step + 1)}>
        {words('nextStep')}
      </Button>
    ),
  ];
  const context = { network, masterType, hasScene, scene, change, hasTopo, wiredHelp };
  const mainWifi = activeItemsOf(scene.wirelessList).find(({ key }) => key === 'defaultWire');
  return (
    <>
      <Screen top={head} foot={foot}>
        {fault ? <LateNotice tone="danger" text={fault} /> : null}
        {isFirstEnter && mainWifi && stepName === 'wireless' ? (
          <Notice
            tone="primary"
            text={words('wifiNameTip', { ssidNameEn: mainWifi.wireCfg.ssidName })}
            action={words('edit')}
            onAction={() => openItem(context, mainWifi)}
          />
        ) : null}
        <SceneStep name={stepName} context={context} />
        {isLast && changesAddresses(scene) ? <BoundOnlyNotice network={network} /> : null}
      </Screen>
      <LoadingModal visible={isSending} txt={words('settingBeingApplied')} />
    </>
  );
}
