import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { Tabs } from '#/components/screen/Tabs';
import { ToolGrid } from '#/components/screen/ToolGrid';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { hasSkill } from '#/model/skills/skillNames';
import { useAsked } from '../page/useAsked';
import { useUplink } from '../widgets/useUplink';
import { pressTool } from './pressTool';
import { SceneTab, useSceneName } from './scene/SceneTab';
import { standingsOn } from './standing';
import type { ToolboxProps } from './Toolbox';
import { TopologyTools } from './TopologyTools';
import { type ToolMenuEntry, toolsOfEdition } from './toolMenu';
import { startTool } from './tools';
import { useTools } from './useTools';

const cards = [
  { module: 'operation', title: 'NetInfoDetail.operaTool' },
  { module: 'project', title: 'NetInfoDetail.projSet' },
  { module: 'advanced', title: 'NetInfoDetail.advancedConfig' },
  { module: 'topology', title: 'NetInfoDetail.topoPresent' },
] as const;

/** All tools of a network, in cards. The page that holds it scrolls. */
export function ToolboxMenu(props: ToolboxProps) {
  const { network, fromNimbo, isEarlier } = props;
  const { toolbox, overlay } = useTools(props);
  // The scenes of a network open some tools, too.
  useAsked<{ key: string; updateFunc?: () => void }>('listenDoToolbox', ({ key, updateFunc }) =>
    startTool(key, { ...toolbox, onChanged: updateFunc }),
  );
  const [tab, setTab] = useState<'tools' | 'scene'>('tools');
  const sceneName = useSceneName(network);
  const { cloudFault } = useUplink({ network, fromNimbo });
  // The newer page shows the scene by itself.
  const tabs = isEarlier && hasSkill(network.skills, 'sceneGateWay') && (
    <Tabs
      tabs={[
        { value: 'tools', label: I18n.t('toolkit.toolbox') },
        { value: 'scene', label: I18n.t('toolkit.toolboxTabName', { sceneName }).trim() },
      ]}
      value={tab}
      onChange={setTab}
    />
  );
  if (tabs && tab === 'scene') {
    return (
      <View style={styles.cards}>
        {tabs}
        <SceneTab toolbox={toolbox} />
        {overlay}
      </View>
    );
  }
  const menu = toolsOfEdition(network, isEarlier);
  const names = menu.filter(({ module }) => module !== 'topology').map(({ name }) => name);
  const standingOf = standingsOn(network, fromNimbo);
  const mark = fromNimbo
    ? { icon: 'map-marker' as const, text: I18n.t('toolkit.onlyOnSite') }
    : { icon: 'cloud' as const, text: I18n.t('toolkit.onlyCloud') };
  const press = (tool: ToolMenuEntry) => pressTool(tool, toolbox);
  return (
    <View style={styles.cards}>
      {tabs}
      {cards.map(({ module, title }) => {
        const tools = menu.filter((tool) => tool.module === module);
        if (!tools.length) return null;
        if (module === 'topology') {
          const reasonFor = (tool: ToolMenuEntry) =>
            ({ here: undefined, elsewhere: mark.text, nowhere: I18n.t('toolBox.networkCannotUseThisFeature') })[
              standingOf(tool)
            ];
          return (
            <TopologyTools key={module} title={I18n.t(title)} tools={tools} reasonFor={reasonFor} onPress={press} />
          );
        }
        const legend = tools.some((tool) => standingOf(tool) === 'elsewhere') ? (
          <View style={styles.legend}>
            <Iconfont name={mark.icon} size={14} color={type.note.color} />
            <Text style={type.note}>{mark.text}</Text>
          </View>
        ) : undefined;
        return (
          <Card key={module} title={I18n.t(title)} more={legend}>
            <ToolGrid
              names={names}
              tools={tools.map((tool) => {
                const standing = standingOf(tool);
                return {
                  key: tool.key,
                  label: tool.name,
                  icon: tool.icon_name,
                  badge: tool.newBadge,
                  pale: standing !== 'here' || (!!tool.asksCloud && !!cloudFault),
                  mark: standing === 'elsewhere' ? mark : undefined,
                  onPress: () => press(tool),
                };
              })}
            />
          </Card>
        );
      })}
      {overlay}
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { gap: space.m },
  legend: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
});
