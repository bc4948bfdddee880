import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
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
import { useSinglePress } from '#/core/useSinglePress';
import { sceneSetUpKey } from '#/model/readKeys';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import type { Tried } from '#/model/scene/config/withoutTries';
import { applyScene } from './applyScene';
import { givesAddresses, inUse, openFlowControl, problemOf } from './edits';
import { loadScene, type SceneSource } from './loadScene';
import { openItem } from './openItem';
import { openTopology } from './openTopology';
import { SceneStep, type StepName } from './SceneSteps';
import type { SceneState } from './sceneState';
import { useScene } from './useScene';
import { useSettled } from './useSettled';

type Props = Omit<SceneSource, 'masterType'> &
  Partial<Pick<SceneSource, 'masterType'>> & { opsid?: number | string; jumpStep?: number };

const words = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);

/** Returns the steps for what the network can have. There is always at least one. */
const stepsOf = (scene: SceneState | undefined): StepName[] => {
  const all: StepName[] = ['wireless', 'wired', 'application'];
  if (!scene) return all;
  const hasAny = (items: { enable: boolean }[]) => items.some(({ enable }) => enable);
  const isOffered: Record<StepName, boolean> = {
    wireless: scene.canAddSsid || hasAny(scene.wirelessList),
    wired: scene.canAddLineNet || hasAny(scene.lineNetList),
    application: hasAny(scene.applicationList),
  };
  const offered = all.filter((name) => isOffered[name]);
  return offered.length ? offered : ['application'];
};

/** Sets up the scene of a network with a gateway, step by step. Nothing is sent before the last button. */
export function SceneConfigPage({ opsid = -1, jumpStep = 1, masterType: given, ...source }: Props) {
  const { network, isFirstEnter, isSetUp, sceneSelected } = source;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => {
    const startedAt = getTimeStamp();
    trackEvent(eventRecords.evEnterSceneCfg, { scene: sceneSelected }, { network });
    return () => trackEvent(eventRecords.evConfigSceneCostTime, { costTime: getTimeStamp() - startedAt }, { network });
  }, []);
  const masterType = given ?? getNetworkType(network);
  const { isChanged, change, waiting, error, hasTopo, retry, ...held } = useScene(network, (note) =>
    loadScene({ ...source, masterType }, note),
  );
  const scene = held.scene && openFlowControl(held.scene);
  const tried = useRef<Tried[]>([]).current;
  const wiredHelp = useRef({ isDue: isFirstEnter }).current;
  const steps = stepsOf(scene);
  const [wanted, setStep] = useState(jumpStep - 1);
  const step = Math.min(Math.max(wanted, 0), steps.length - 1);
  const name = steps[step] ?? 'wireless';
  const isLast = step === steps.length - 1;

  const [fault, setFault] = useState<string>();
  const apply = useWrite(
    async (work: SceneState) => {
      const startSetTime = getTimeStamp();
      const confPredictSecond = await applyScene({ network, sceneSelected, isSetUp, opsid, isFirstEnter }, work, tried);
      return { startSetTime, confPredictSecond };
    },
    sceneSetUpKey(network),
    // The page is replaced, because its data is out of date now.
    (sent) =>
      replace('PageSceneSetResult', {
        network,
        fromNimbo: true,
        isFirstEnter,
        opsid,
        allDeviceList: scene?.allDeviceList ?? [],
        plan: scene && { wirelessList: inUse(scene.wirelessList), lineNetList: inUse(scene.lineNetList) },
        ...sent,
      }),
    { setFault },
  );
  const route = useRoute();
  const leave = useWayBack(route, isChanged) ?? (() => back(route));
  const goBack = () => (step > 0 ? setStep(step - 1) : leave());
  useHeader({ title: words('title'), subtitle: network.networkName, onBack: goBack });
  useBackButton(goBack);

  const isSound = () => {
    const problem = scene && problemOf(scene, masterType);
    if (problem) toast.showCenterTips(problem, 3000);
    return !problem;
  };
  const send = () => {
    if (!scene || !isSound()) return;
    trackEvent(eventRecords.evWantSetSceneCfg, sceneSelected, { network });
    apply.run(scene);
  };
  const settled = useSettled(network, route, send);
  const next = useSinglePress(() => setStep(step + 1), step);
  const submit = useSinglePress(() => {
    if (isFirstEnter) send();
    else if (isSound()) settled.run();
  }, step);

  if (!scene) {
    return (
      <Screen top={<StepHead steps={steps.map((otherStep) => words(otherStep))} step={step} />}>
        {error instanceof Mendable ? (
          <Empty
            icon="sitemap"
            title={I18n.t('NetInfoDetail.sceneNotNow')}
            text={error.message}
            action={error.action}
            onAction={error.onAction}
          />
        ) : error ? (
          <Failure title={words('initializingFail')} error={error} onRetry={retry} />
        ) : (
          <>
            {waiting ? <Notice tone="primary" text={waiting} /> : null}
            <Skeleton />
          </>
        )}
      </Screen>
    );
  }
  const foot = [
    <Button
      key="topology"
      icon={<Iconfont name="sitemap" color={Colors.primary5} />}
      onPress={() => openTopology(network, hasTopo)}
    >
      {words('viewTopo')}
    </Button>,
    isLast ? (
      (lookOnlyNote(network) ?? (
        <Button key="apply" type="primary" loading={apply.isBusy || settled.isBusy} onPress={submit}>
          {words('applySetting')}
        </Button>
      ))
    ) : (
      <Button key="next" type="primary" onPress={next}>
        {words('nextStep')}
      </Button>
    ),
  ];
  const context = { network, masterType, isSetUp, scene, change, hasTopo, wiredHelp };
  const main = inUse(scene.wirelessList).find(({ key }) => key === 'defaultWire');
  return (
    <>
      <Screen top={<StepHead steps={steps.map((otherStep) => words(otherStep))} step={step} />} foot={foot}>
        {isLast && fault ? <Notice tone="danger" text={fault} /> : null}
        {isFirstEnter && main && name === 'wireless' ? (
          <Notice
            tone="primary"
            text={words('wifiNameTip', { ssidNameEn: main.wireCfg.ssidName })}
            action={words('edit')}
            onAction={() => openItem(context, main)}
          />
        ) : null}
        <SceneStep name={name} context={context} />
        {isLast && givesAddresses(scene) ? <BoundOnlyNotice network={network} /> : null}
      </Screen>
      <LoadingModal visible={apply.isBusy} txt={words('settingBeingApplied')} />
    </>
  );
}
