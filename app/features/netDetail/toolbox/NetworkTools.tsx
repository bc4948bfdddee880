import { useFocusEffect } from '@react-navigation/native';
import { memo, useCallback, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ModalSheet, type SheetRef } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { hasSkill } from '#/model/skills/skillNames';
import { buildTopoOldDataFromLayers } from '#/model/topology/topoInfo';
import { updateApplyStatus } from '../networkPage/programs';
import { useCardEvent } from '../networkPage/useCardEvent';
import { SceneTab, useSceneName } from '../scene/SceneTab';
import type { DetailWidgetProps } from '../widgets/DetailWidgetProps';
import { NetCommonConfig } from './NetCommonConfig';
import { ToolboxMenu } from './ToolboxMenu';
import { startTool } from './tools';
import { useTools } from './useTools';

type Props = DetailWidgetProps & {
  isEarlier: boolean;
  /** When the network was read: the tools are drawn anew only then. */
  time: number;
};

/**
 * Shows the most used tools on a network's page, with a button that opens a panel with all of them. The earlier form of
 * the page has a second tab for what is set up for the network's kind of place.
 */
export const NetworkTools = memo(({ network, fromNimbo, isEarlier }: Props) => {
  const { toolbox, overlay } = useTools({
    network,
    fromNimbo,
    isEarlier,
    updateApplyStatus: (update) => updateApplyStatus(network, update),
    // The topology, which some tests store with their results.
    reState: { topoType: network.topoType, topoInfo: buildTopoOldDataFromLayers(network, fromNimbo) },
  });
  // Cards of the page, such as that for cameras, open some tools, too.
  useCardEvent<{ key: string; updateFunc?: () => void }>('listenDoToolbox', ({ key, updateFunc }) =>
    startTool(key, { ...toolbox, onChanged: updateFunc }),
  );
  // The sheet keeps whether it is open, so that a press on "All tools" draws nothing else.
  const panel = useRef<SheetRef>(null);
  const [tab, setTab] = useState<'tools' | 'scene'>('tools');
  const sceneName = useSceneName(network);
  // The newer page shows the scene by itself.
  const hasScene = isEarlier && hasSkill(network.skills, 'sceneGateWay');
  // After a tool, the user is back on the page, not in the panel.
  useFocusEffect(useCallback(() => () => panel.current?.close(), []));
  const title = I18n.t('NetInfoDetail.moreSet');
  const open = () => {
    trackEvent(eventRecords.evRecodeClickToxBox, {}, { network, fromNimbo });
    panel.current?.open();
  };
  const noteScroll = () => trackEvent(eventRecords.evRecodeScrollToxBox, {}, { network, fromNimbo });
  return (
    <>
      {hasScene ? (
        <Tabs
          tabs={[
            { value: 'tools', label: I18n.t('toolkit.toolbox') },
            { value: 'scene', label: I18n.t('toolkit.toolboxTabName', { sceneName }).trim() },
          ]}
          value={tab}
          onChange={setTab}
        />
      ) : null}
      {hasScene && tab === 'scene' ? (
        <SceneTab toolbox={toolbox} />
      ) : (
        <NetCommonConfig toolbox={toolbox} onMore={open} />
      )}
      <ModalSheet ref={panel} position="bottom" label={title} style={styles.panel}>
        {(close) => (
          <>
            <SheetHead title={title} onClose={close} />
            <ScrollView contentContainerStyle={styles.tools} onScrollBeginDrag={noteScroll}>
              <ToolboxMenu toolbox={toolbox} />
            </ScrollView>
          </>
        )}
      </ModalSheet>
      {overlay}
    </>
  );
});

const styles = StyleSheet.create({
  panel: { backgroundColor: Colors.bg1, overflow: 'hidden' },
  tools: { paddingHorizontal: space.l, paddingBottom: space.l },
});
