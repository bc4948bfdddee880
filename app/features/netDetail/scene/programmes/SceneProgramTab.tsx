import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MixSceneTip } from '#/components/network/MixSceneTip';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { pageColumn } from '#/components/pageWidth';
import { sceneCard } from '#/components/scene/sceneCards';
import { AfterReads } from '#/components/screen/AfterReads';
import { Notice } from '#/components/screen/Notice';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { NetSceneSmart, SmartViewPrePare, SurveyInvitation } from '#/features/smartScene';
import { isVU32VanloVUExist } from '#/model/catalog/deviceKinds';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { hasSkill } from '#/model/skills/skillNames';
import { useNetworkState } from '../../networkPage/networkState';
import { chosenProgram, type SceneProgramRow, updateApplyStatus, usePrograms } from '../../networkPage/programs';
import { useCardEvent } from '../../networkPage/useCardEvent';
import { startTool } from '../../toolbox/tools';
import { useTools } from '../../toolbox/useTools';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';
import { useUplink } from '../../widgets/useUplink';
import { planAll } from '../planAll';
import { gotoEnableCCTV } from './gotoEnableCCTV';
import { askBeforeSetUp, askForPolicies } from './jumpToApplyConf';
import { type Launch, obstacleOf, whyUnsupported } from './launching';
import { NetworkView } from './NetworkView';
import { openCurretScene } from './openCurretScene';
import { ProgramStart } from './ProgramStart';

const { base, cctv, iptv, mllb, nvrLogin, policyRoute } = sceneProgramKeyList;

/** The network also has Kuma devices, whose functions are set up on the devices themselves. */
const KUMA_OBSTACLE_CODE = 12;

type Props = DetailWidgetProps & {
  tools: ReactNode;
  /** Asks how the set-up went, below the network. */
  rating: ReactNode;
  asksForScene: boolean;
};

/**
 * Shows what the user has chosen in the tabs above: a programme, such as cameras or television, or the network itself.
 * A programme that runs has a card of its own; the others have an introduction with a button to start them.
 */
export function SceneProgramTab({ network, fromNimbo, tools, rating, asksForScene }: Props) {
  const t = I18n.t;
  const navigation = useNavigation();
  const programs = usePrograms(network) ?? [];
  const { dataUpdatedAt: time } = useNetworkState(network, fromNimbo).query;
  const [loadingText, toggleLoadingModal] = useState('');
  const { toolbox, overlay } = useTools({ network, fromNimbo });
  const { cloudFault } = useUplink({ network, fromNimbo });

  /** The chosen tab: a group of programmes, of which one is shown, or a single programme. */
  const group = programs.find(({ isChecked }) => isChecked);
  const program = chosenProgram(programs);
  const shownKey = useRef<string>(undefined);
  shownKey.current = program?.key;
  const start = useWrite(
    async (launch: Launch) => {
      const keyBefore = shownKey.current;
      const showNext = await openCurretScene(launch);
      // If the user has chosen another programme meanwhile, he stays there.
      return () => shownKey.current === keyBefore && showNext();
    },
    [],
    (showNext) => showNext(),
    { name: `programme ${network.lnid}` },
  );

  const launchOf = (row: SceneProgramRow): Launch => ({ network, fromNimbo, program: row });
  const launchByKey = (key: string) => {
    const allRows = programs.flatMap((row) => [row, ...(row.subList ?? [])]);
    return launchOf(allRows.find((row) => row.key === key) ?? { key, name: '' });
  };
  useCardEvent('triggerPolicyRouter', () => askForPolicies(launchByKey(policyRoute.key))());
  useCardEvent('triggerShowIptv', () =>
    askBeforeSetUp('sceneApply.iptvCheckText', () => start.run(launchByKey(iptv.key)))(),
  );

  // "base" stands for the network itself.
  const isBase = !program || program.key === base.key;
  const isOff = !isBase && !program.isOpen;
  const isCameraOff = group?.key === cctv.key && group.isOpen === false;
  const showsNetwork = isBase && !isCameraOff;
  const Card = program?.isOpen ? sceneCard(program.key) : undefined;
  const CameraCard = isCameraOff ? sceneCard(cctv.key) : undefined;
  const cardProps = { navigation, network, fromNimbo, toggleLoadingModal, updateApplyStatus, time };
  const hasNoCard = !isBase && !isOff && !isCameraOff && !Card;
  // With `KUMA_OBSTACLE_CODE`, a tip at the top explains the obstacle, so the introduction below doesn't.
  const { code, msg } = isBase ? {} : obstacleOf(program);
  // The plan, a list of all Wi-Fis and wired networks, is read from the cloud once the devices are known.
  const hasPlan = showsNetwork && !!time && !cloudFault && (!Constant.isIntlVersion() || isVU32VanloVUExist(network));
  const mayPlanAll = hasSkill(network.skills, 'sceneGateWay');
  // The group of the cameras begins with loop prevention, unless the user has chosen the recorders.
  const enableCameras = () => {
    if (program?.key === nvrLogin.key) start.run(launchOf(program));
    else if (group) gotoEnableCCTV(launchOf(group));
  };
  if (showsNetwork) {
    return (
      <NetworkView {...{ network, fromNimbo, tools, rating, asksForScene }}>
        {hasPlan ? (
          <NetSceneSmart
            network={network}
            fromNimbo={fromNimbo}
            onPlanAll={mayPlanAll ? () => planAll(toolbox) : undefined}
          />
        ) : null}
        {overlay}
      </NetworkView>
    );
  }
  return (
    <View style={[styles.program, pageColumn()]}>
      {Constant.isIntlVersion() && code === KUMA_OBSTACLE_CODE ? (
        <MixSceneTip text={msg} explainText={msg} rightIcon deviceTip={t('mixScene.except32')} />
      ) : null}
      {Card ? <Card {...cardProps} /> : null}
      {hasNoCard ? <Notice tone="primary" text={t('NetInfoDetail.unknownCard', { name: program.name })} /> : null}
      {CameraCard ? <CameraCard {...cardProps} gotoEnableCCTV={enableCameras} /> : null}
      {isCameraOff && group && !CameraCard ? (
        <ProgramStart launch={launchOf(group)} onStart={enableCameras} isBusy={start.isBusy} />
      ) : null}
      {isOff && !isCameraOff ? (
        <>
          <ProgramStart
            key={program.key}
            launch={launchOf(program)}
            onStart={() => start.run(launchOf(program))}
            isBusy={start.isBusy}
            whyNot={code === KUMA_OBSTACLE_CODE ? undefined : whyUnsupported(program)}
            onLines={program.key === mllb.key ? () => startTool('wanSet', toolbox) : undefined}
          />
          <SmartViewPrePare network={network} />
        </>
      ) : null}
      <AfterReads key={`${program?.key} ${isOff}`}>
        {tools}
        {program && Card ? <SurveyInvitation network={network} program={program} /> : null}
      </AfterReads>
      <LoadingModal visible={!!loadingText} txt={loadingText} />
      {overlay}
    </View>
  );
}

const styles = StyleSheet.create({ program: { gap: space.m } });
