import { I18n } from '#/core/text/I18n';
import { isShared, mayWrite } from '#/model/share/isShared';
import { hasSkill } from '#/model/skills/skillNames';
import { getSkillsByLayers } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ToolMenuEntry } from './toolMenu';

/** A tool runs on this page, needs the other way of managing the network, or isn't offered by any of its devices. */
type Standing = 'here' | 'elsewhere' | 'nowhere';

/** Returns the network as if all its devices were online: on site they may be. */
const withAllOnline = (network: NetworkRecord): NetworkRecord => ({
  ...network,
  onlineGateway: network.totalGateway,
  onlineZOQ: network.totalZOQ,
  gwLayerDevices: network.gwLayerDevices?.map((gateway) => ({ ...gateway, onlineStatus: 'ON' })),
  layers: network.layers?.map((layer) => ({
    ...layer,
    members: layer.members.map((member) => ({ ...member, onlineCount: member.totalCount })),
  })),
});

/** While devices install firmware, they are offline and offer no upgrade, but its page must stay open. */
export const isOffered = (
  { key, requiredSkill }: Pick<ToolMenuEntry, 'key' | 'requiredSkill'>,
  { skills }: NetworkRecord,
  fromNimbo: boolean,
) => (key === 'upgrade' && fromNimbo) || hasSkill(skills, requiredSkill);

export const standingsOn = (network: NetworkRecord, fromNimbo: boolean) => {
  const whole = withAllOnline(network);
  const possible = whole.layers?.length ? getSkillsByLayers(whole.layers) : undefined;
  return (tool: ToolMenuEntry): Standing => {
    const { key, requiredSkill, only } = tool;
    if (!isOffered(tool, network, fromNimbo)) {
      const isPossible = !possible || (hasSkill(possible, requiredSkill) && !tool.obstacle?.(whole, !fromNimbo));
      return isPossible ? 'elsewhere' : 'nowhere';
    }
    const isAnywhere = !only || (key === 'networkReset' && !!network.isTunnelCreateNet);
    const isHere = (isAnywhere || (only === 'cloud') === fromNimbo) && !tool.elsewhere?.(network, fromNimbo);
    if (isHere) return 'here';
    return tool.obstacle?.(network, !fromNimbo) ? 'nowhere' : 'elsewhere';
  };
};

/** Returns the text to show if the user may not use a tool. On site, only the devices' password counts. */
export const missingRight = (
  { changes, ownerOnly }: ToolMenuEntry,
  network: NetworkRecord,
  fromNimbo: boolean,
): string | undefined => {
  if (ownerOnly && isShared(network)) return I18n.t('projectV2.onlyShareSelfNet');
  const asksForRight = fromNimbo ? !!changes : changes === 'inCloud';
  return asksForRight && mayWrite(network) === false ? I18n.t('projectV2.onlyReadSharedProject') : undefined;
};

/** Whether a press on a tool only says why it can't run. */
export const isHindered = (tool: ToolMenuEntry, network: NetworkRecord, fromNimbo: boolean): boolean =>
  !!missingRight(tool, network, fromNimbo) || !!tool.obstacle?.(network, fromNimbo);
