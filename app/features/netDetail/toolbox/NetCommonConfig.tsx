import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { ToolGrid } from '#/components/screen/ToolGrid';
import { I18n } from '#/core/text/I18n';
import { isOffered } from './conditions';
import type { Toolbox } from './Toolbox';
import { tilesOf } from './tilesOf';
import { getToolMenu } from './toolMenu';
import { startTool } from './tools';

const common = ['netTest', 'channelOptimize', 'addDevice', 'diagnoise', 'upgrade', 'shareNet', 'speedTest'];

/**
 * Shows the most used tools as tiles. A press starts the tool, or says that it can't be used here. The last tile opens
 * all others.
 */
export function NetCommonConfig({ toolbox, onMore }: { toolbox: Toolbox; onMore: () => void }) {
  const { network, fromNimbo } = toolbox;
  const { tileOf } = tilesOf(toolbox);
  const menu = getToolMenu();
  const tools = common.flatMap((key) => menu.find((tool) => tool.key === key) ?? []);
  return (
    <Card>
      <ToolGrid
        tools={[
          ...tools.map((tool) => ({
            ...tileOf(tool),
            onPress: () =>
              isOffered(tool, network, fromNimbo)
                ? startTool(tool.key, toolbox)
                : tell('common.notice', I18n.t('NetInfoDetail.cannotUse')),
          })),
          { key: 'more', label: I18n.t('NetInfoDetail.moreSet'), icon: 'dots-horizontal', onPress: onMore },
        ]}
      />
    </Card>
  );
}
