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

/**
 * Whether the network offers a tool on this page. While devices install firmware, they are offline and offer no upgrade, but
 * its page must stay open.
 */
export const isOffered = (
  { key, requiredSkill }: Pick<ToolMenuEntry, 'key' | 'requiredSkill'>,
  { skills }: NetworkRecord,
  fromNimbo: boolean,
) => (key === 'upgrade' && fromNimbo) || hasSkill(skills, requiredSkill);

/**
 * Returns a function that says where a tool runs: on this page ("here"), only with the other way of managing the network
 * ("elsewhere"), or at none of its devices ("nowhere").
 */
export const standingsFor = (network: NetworkRecord, fromNimbo: boolean) => {
  const onlineNetwork = withAllOnline(network);
  const possibleSkills = onlineNetwork.layers?.length ? getSkillsByLayers(onlineNetwork.layers) : undefined;
  return (tool: ToolMenuEntry): Standing => {
    const { key, requiredSkill, only } = tool;
    if (!isOffered(tool, network, fromNimbo)) {
      const mayRunElsewhere =
        !possibleSkills || (hasSkill(possibleSkills, requiredSkill) && !tool.obstacle?.(onlineNetwork, !fromNimbo));
      return mayRunElsewhere ? 'elsewhere' : 'nowhere';
    }
    const runsBothWays = !only || (key === 'networkReset' && !!network.isTunnelCreateNet);
    const isHere = (runsBothWays || (only === 'cloud') === fromNimbo) && !tool.elsewhere?.(network, fromNimbo);
    if (isHere) return 'here';
    return tool.obstacle?.(network, !fromNimbo) ? 'nowhere' : 'elsewhere';
  };
};

/** Returns the text to show if the user may not use a tool. On site, only the devices' password counts. */
export const missingRightFor = (
  { changes, ownerOnly }: ToolMenuEntry,
  network: NetworkRecord,
  fromNimbo: boolean,
): string | undefined => {
  if (ownerOnly && isShared(network)) return I18n.t('projectV2.onlyShareSelfNet');
  const needsRight = fromNimbo ? !!changes : changes === 'inCloud';
  return needsRight && mayWrite(network) === false ? I18n.t('projectV2.onlyReadSharedProject') : undefined;
};

/** Whether a press on a tool only says why it can't run. */
export const isHindered = (tool: ToolMenuEntry, network: NetworkRecord, fromNimbo: boolean): boolean =>
  !!missingRightFor(tool, network, fromNimbo) || !!tool.obstacle?.(network, fromNimbo);
