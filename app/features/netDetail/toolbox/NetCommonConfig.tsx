import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { ToolGrid } from '#/components/screen/ToolGrid';
import { I18n } from '#/core/text/I18n';
import { hasSkill } from '#/model/skills/skillNames';
import type { ToolboxProps } from './Toolbox';
import { getToolMenu } from './toolMenu';
import { startTool } from './tools';
import { useTools } from './useTools';

const common = ['netTest', 'channelOptimize', 'addDevice', 'diagnoise', 'upgrade', 'shareNet', 'speedTest'];

/** The tools that are used most, and the way to all others. */
export function NetCommonConfig({ onMore, ...props }: ToolboxProps & { onMore: () => void }) {
  const { toolbox, overlay } = useTools(props);
  const menu = getToolMenu();
  const tools = common.flatMap((key) => menu.find((tool) => tool.key === key) ?? []);
  return (
    <Card>
      <ToolGrid
        tools={[
          ...tools.map(({ key, name, icon_name, requiredSkill }) => ({
            key,
            label: name,
            icon: icon_name,
            onPress: () =>
              hasSkill(props.network.skills, requiredSkill)
                ? startTool(key, toolbox)
                : tell('common.notice', I18n.t('NetInfoDetail.cannotUse')),
          })),
          { key: 'more', label: I18n.t('NetInfoDetail.moreSet'), icon: 'dots-horizontal', onPress: onMore },
        ]}
      />
      {overlay}
    </Card>
  );
}
