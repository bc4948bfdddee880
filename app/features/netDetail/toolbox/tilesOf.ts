import { I18n } from '#/core/text/I18n';
import { hindranceOf, standingsFor } from './conditions';
import type { Toolbox } from './Toolbox';
import type { ToolMenuEntry } from './toolMenu';

/**
 * Returns functions that say where a tool runs (`standingOf`) and how its tile looks (`tileOf`): pale if the tool can't
 * run now. `mark`: the icon and text for tools that run only in the other way, on site or through the cloud.
 */
export const tilesOf = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  const standingOf = standingsFor(network, fromNimbo);
  const mark = fromNimbo
    ? { icon: 'map-marker' as const, text: I18n.t('toolkit.onlyOnSite') }
    : { icon: 'cloud' as const, text: I18n.t('toolkit.onlyCloud') };
  const tileOf = (tool: ToolMenuEntry) => {
    const standing = standingOf(tool);
    return {
      key: tool.key,
      label: tool.name,
      icon: tool.icon_name,
      badge: tool.newBadge,
      pale: standing !== 'here' || !!hindranceOf(tool, toolbox),
      mark: standing === 'elsewhere' ? mark : undefined,
    };
  };
  return { standingOf, mark, tileOf };
};
