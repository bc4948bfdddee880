import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MixSceneTip } from '#/components/network/MixSceneTip';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { pageColumn } from '#/components/pageWidth';
import { type SceneCardProps, sceneCard } from '#/components/scene/sceneCards';
import { Notice } from '#/components/screen/Notice';
import { space } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { SmartViewPrePare, SurveyInvitation } from '#/features/smartScene';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { useNetworkState } from '../../networkPage/networkState';
import { type SceneProgramRow, updateApplyStatus } from '../../networkPage/programs';
import type { Toolbox } from '../../toolbox/Toolbox';
import { startTool } from '../../toolbox/tools';
import { gotoEnableCCTV } from './gotoEnableCCTV';
import { obstacleOf, whyUnsupported } from './launching';
import { ProgramStart } from './ProgramStart';

const { cctv, mllb, nvrLogin } = sceneProgramKeyList;

/** The network also has Kuma devices, whose functions are set up on the devices themselves. */
const KUMA_OBSTACLE_CODE = 12;

type Props = {
  toolbox: Toolbox;
  /** The chosen tab: `program` itself, or the group that contains it. */
  group: SceneProgramRow;
  program?: SceneProgramRow;
  /** The group of the cameras isn't in use. */
  areCamerasOff: boolean;
  onStart: (program: SceneProgramRow) => void;
  isStarting: boolean;
  tools: ReactNode;
};

/**
 * Shows a programme, such as cameras or television, above the network's tools. If it runs, it has a card of its own;
 * otherwise an introduction with a button to start it.
 */
export function ProgramView({ toolbox, group, program, areCamerasOff, onStart, isStarting, tools }: Props) {
  const t = I18n.t;
  const { network, fromNimbo } = toolbox;
  const navigation = useNavigation();
  const { dataUpdatedAt: time } = useNetworkState(network, fromNimbo).query;
  const [loadingText, toggleLoadingModal] = useState('');
  const cardProps: SceneCardProps = {
    navigation,
    network,
    fromNimbo,
    toggleLoadingModal,
    updateApplyStatus: (update) => updateApplyStatus(network, update),
    time,
  };
  const Card = program?.isOpen ? sceneCard(program.key) : undefined;
  const { code, msg } = program ? obstacleOf(program) : {};
  const needsKumaTip = Constant.isIntlVersion() && code === KUMA_OBSTACLE_CODE;

  const introduceCameras = () => {
    const CameraCard = sceneCard(cctv.key);
    const launch = { network, fromNimbo, program: group };
    // The group of the cameras begins with loop prevention, unless the user has chosen the recorders.
    const start = () => (program?.key === nvrLogin.key ? onStart(program) : gotoEnableCCTV(launch));
    if (CameraCard) return <CameraCard {...cardProps} gotoEnableCCTV={start} />;
    return <ProgramStart launch={launch} onStart={start} isBusy={isStarting} />;
  };
  const introduce = (newProgram: SceneProgramRow) => (
    <>
      <ProgramStart
        key={newProgram.key}
        launch={{ network, fromNimbo, program: newProgram }}
        onStart={() => onStart(newProgram)}
        isBusy={isStarting}
        // A tip at the top explains this obstacle.
        whyNot={code === KUMA_OBSTACLE_CODE ? undefined : whyUnsupported(newProgram)}
        onLines={newProgram.key === mllb.key ? () => startTool('wanSet', toolbox) : undefined}
      />
      <SmartViewPrePare network={network} />
    </>
  );
  const showProgram = () => {
    if (areCamerasOff) return introduceCameras();
    if (!program || Card) return null;
    if (!program.isOpen) return introduce(program);
    return <Notice tone="primary" text={t('NetInfoDetail.unknownCard', { name: program.name })} />;
  };
  return (
    // A programme that starts gets another page.
    <View key={`${program?.key} ${program?.isOpen}`} style={[styles.page, pageColumn()]}>
      <View style={program?.isOpen || areCamerasOff ? styles.card : styles.introduction}>
        {needsKumaTip ? (
          <MixSceneTip text={msg} explainText={msg} rightIcon deviceTip={t('mixScene.except32')} />
        ) : null}
        {Card ? <Card {...cardProps} /> : null}
        {showProgram()}
      </View>
      {tools}
      {program && Card ? <SurveyInvitation network={network} program={program} /> : null}
      <LoadingModal visible={!!loadingText} txt={loadingText} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: space.m },
  // They take about this height once they are read. Until then, the tools already stand in their place.
  card: { gap: space.m, minHeight: 260 },
  introduction: { gap: space.m, minHeight: 600 },
});
