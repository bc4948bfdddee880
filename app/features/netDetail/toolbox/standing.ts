import { I18n } from '#/core/text/I18n';
import { isShared, mayWrite } from '#/model/share/isShared';
import { hasSkill } from '#/model/skills/skillNames';
import { getSkillsByLayers } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ToolMenuEntry } from './toolMenu';

/** A tool runs on the page, needs the other way of managing the network, or no device of the network has it at all. */
type Standing = 'here' | 'elsewhere' | 'nowhere';

/** The network as it would be if all its devices were online, as they may be for whoever stands beside them. */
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

/** While devices install firmware none of them is there to offer it, and the way to it must stay open. */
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

/** Why the user may not use a tool that is there: the text to show. On site the devices ask for their own password alone. */
export const missingRight = (
  { changes, ownerOnly }: ToolMenuEntry,
  network: NetworkRecord,
  fromNimbo: boolean,
): string | undefined => {
  if (ownerOnly && isShared(network)) return I18n.t('projectV2.onlyShareSelfNet');
  const asksForRight = fromNimbo ? !!changes : changes === 'inCloud';
  return asksForRight && mayWrite(network) === false ? I18n.t('projectV2.onlyReadSharedProject') : undefined;
};

/** Whether a tool that is there refuses whoever presses it. */
export const isHindered = (tool: ToolMenuEntry, network: NetworkRecord, fromNimbo: boolean): boolean =>
  !!missingRight(tool, network, fromNimbo) || !!tool.obstacle?.(network, fromNimbo);
