import { useDeferredValue } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { ToolGrid } from '#/components/screen/ToolGrid';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { needGoToLogin } from '#/features/account';
import { hasSkill } from '#/model/skills/skillNames';
import { pressTool } from './pressTool';
import type { Toolbox } from './Toolbox';
import { TopologyTools } from './TopologyTools';
import { tilesOf } from './tilesOf';
import { type ToolMenuEntry, toolsOfEdition } from './toolMenu';
import { readRoamingFirmware } from './wirelessTools';

const cards = [
  { module: 'operation', title: 'NetInfoDetail.operaTool' },
  { module: 'project', title: 'NetInfoDetail.projSet' },
  { module: 'advanced', title: 'NetInfoDetail.advancedConfig' },
  { module: 'topology', title: 'NetInfoDetail.topoPresent' },
] as const;

/** Most users look for these tools. */
const FIRST_CARDS = 2;

/**
 * Shows all tools of a network, in a card for each group. Those that can't run now are pale; those that run only on
 * site, or only through the cloud, are marked.
 */
export function ToolboxMenu({ toolbox }: { toolbox: Toolbox }) {
  const { network, isEarlier } = toolbox;
  const { standingOf, mark, tileOf } = tilesOf(toolbox);
  const menu = toolsOfEdition(network, isEarlier);
  // With the names of all tools, each card gets the same number of columns.
  const names = menu.filter(({ module }) => module !== 'topology').map(({ name }) => name);
  const press = (tool: ToolMenuEntry) => pressTool(tool, toolbox);
  const { height } = useWindowDimensions();
  // The others are drawn once the panel is open. Until then, it is as high as it can be: its buttons must not move.
  const cardCount = useDeferredValue(cards.length, FIRST_CARDS);
  const mayTuneRoaming = hasSkill(network.skills, 'roamingTuning') && !!network.nimboGroupId && !needGoToLogin();
  const { data: roaming } = useRead(['roaming firmware', network.lnid, `${mayTuneRoaming}`], async () =>
    mayTuneRoaming ? readRoamingFirmware(network) : { awaitsFirmware: false },
  );
  const shownTileOf = (tool: ToolMenuEntry) => {
    const tile = tileOf(tool);
    return { ...tile, pale: tile.pale || (tool.key === 'roamingTuning' && roaming?.awaitsFirmware) };
  };
  /** Returns why a tool doesn't run here. */
  const reasonFor = (tool: ToolMenuEntry) => {
    const standing = standingOf(tool);
    if (standing === 'here') return undefined;
    return standing === 'elsewhere' ? mark.text : I18n.t('toolBox.networkCannotUseThisFeature');
  };
  return (
    <View style={[styles.cards, cardCount < cards.length && { minHeight: height }]}>
      {cards.slice(0, cardCount).map(({ module, title }) => {
        const tools = menu.filter((tool) => tool.module === module);
        if (!tools.length) return null;
        if (module === 'topology') {
          return (
            <TopologyTools
              key={module}
              title={I18n.t(title)}
              tools={tools}
              reasonFor={reasonFor}
              isPale={(tool) => tileOf(tool).pale}
              onPress={press}
            />
          );
        }
        const legend = tools.some((tool) => standingOf(tool) === 'elsewhere') ? (
          <View style={styles.legend}>
            <Iconfont name={mark.icon} size={14} color={type.note.color} />
            <Text style={type.note}>{mark.text}</Text>
          </View>
        ) : null;
        return (
          <Card key={module} title={I18n.t(title)}>
            <ToolGrid
              names={names}
              tools={tools.map((tool) => ({ ...shownTileOf(tool), onPress: () => press(tool) }))}
            />
            {legend}
          </Card>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { gap: space.m },
  legend: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: space.xs },
});
