import { hasSkill } from '#/model/skills/skillNames';
import { getSkillsByLayers } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ToolMenuEntry } from './toolMenu';

/** A tool runs on the page, needs the other way of managing the network, or no device of the network has it at all. */
type Standing = 'here' | 'elsewhere' | 'nowhere';

/** What the network would offer if all its devices were online, as they may be for whoever stands beside them. */
const possibleSkills = ({ layers }: NetworkRecord) =>
  layers?.length
    ? getSkillsByLayers(
        layers.map((layer) => ({
          ...layer,
          members: layer.members.map((member) => ({ ...member, onlineCount: member.totalCount })),
        })),
      )
    : undefined;

export const standingsOn = (network: NetworkRecord, fromNimbo: boolean) => {
  const possible = possibleSkills(network);
  return ({ key, requiredSkill, only }: ToolMenuEntry): Standing => {
    if (!hasSkill(network.skills, requiredSkill)) {
      return !possible || hasSkill(possible, requiredSkill) ? 'elsewhere' : 'nowhere';
    }
    const isAnywhere = !only || (key === 'networkReset' && !!network.isTunnelCreateNet);
    return isAnywhere || (only === 'cloud') === fromNimbo ? 'here' : 'elsewhere';
  };
};
