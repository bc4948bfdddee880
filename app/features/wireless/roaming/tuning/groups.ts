import { MAX_LEVEL, type RoamOptimizeAp, type RoamOptimizeGroup } from './RoamOptimizeAp';

type Groups = Record<
  string,
  Pick<RoamOptimizeGroup, 'name' | 'desc'> & { levelData?: RoamOptimizeGroup['levelData']; isUnread?: boolean }
>;
export type ConfItem = RoamOptimizeGroup & { type: string };

/** Returns the groups with their access points. The last one decides the level. */
export const fillGroups = (groups: Groups, apList: RoamOptimizeAp[]): ConfItem[] =>
  Object.entries(groups).map(([type, { name, desc, levelData = {}, isUnread }]) => {
    const list = isUnread ? [] : apList.filter(({ optimizeGroup }) => optimizeGroup === type);
    const lastPoint = list.at(-1);
    const level = lastPoint && (lastPoint.optimizeLevel ?? MAX_LEVEL);
    return { name, desc, levelData, type, list, level };
  });

/** Sets how far the access points of a group reach. */
export const withLevel = (apList: RoamOptimizeAp[], group: string, value: number): RoamOptimizeAp[] =>
  apList.map((ap): RoamOptimizeAp => (ap.optimizeGroup === group ? { ...ap, optimizeLevel: Math.round(value) } : ap));

/** Ungroups all, as each kind of place has its own groups. */
export const ungroupForScene = (apList: RoamOptimizeAp[], optimizeScene: string): RoamOptimizeAp[] =>
  apList.map((ap) => ({ ...ungrouped(ap), optimizeScene }));

/** Gives regrouped access points the previous level of their new group. */
export const withGroupLevels = (before: RoamOptimizeAp[], after: RoamOptimizeAp[]): RoamOptimizeAp[] => {
  const levelOf = (group?: string) =>
    before.findLast(({ optimizeGroup, optimizeLevel }) => optimizeGroup === group && optimizeLevel)?.optimizeLevel;
  return after.map((ap) => {
    if (!ap.isChoose) return ap;
    return { ...ap, optimizeLevel: (ap.optimizeGroup && levelOf(ap.optimizeGroup)) || MAX_LEVEL };
  });
};

export const ungrouped = ({ optimizeGroup, ...ap }: RoamOptimizeAp): RoamOptimizeAp => ({ ...ap, isChoose: false });

/** Ungroups the access points that are in none of these groups. */
export const ungroupUnknown = (apList: RoamOptimizeAp[], groups: object): RoamOptimizeAp[] =>
  apList.map((ap) => (ap.optimizeGroup && ap.optimizeGroup in groups ? ap : ungrouped(ap)));

/** Puts the chosen access points into the group and takes the others out of it. */
export const withMembers = (apList: RoamOptimizeAp[], group: string, chosenSns: string[]): RoamOptimizeAp[] =>
  apList.map((ap) => {
    if (chosenSns.includes(ap.serialNumber)) return { ...ap, optimizeGroup: group, isChoose: true };
    return ap.optimizeGroup === group ? ungrouped(ap) : ap;
  });
