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
    const last = list.at(-1);
    return { name, desc, levelData, type, list, level: last && (last.optimizeLevel ?? MAX_LEVEL) };
  });

export const withLevel = (apList: RoamOptimizeAp[], group: string, value: number): RoamOptimizeAp[] =>
  apList.map((ap) => (ap.optimizeGroup === group ? { ...ap, optimizeLevel: Math.round(value) } : ap));

/** Ungroups all, as each kind of place has its own groups. */
export const forScene = (apList: RoamOptimizeAp[], optimizeScene: string): RoamOptimizeAp[] =>
  apList.map((ap) => ({ ...ungrouped(ap), optimizeScene }));

/** Gives regrouped access points the previous level of their new group. */
export const regrouped = (before: RoamOptimizeAp[], after: RoamOptimizeAp[]): RoamOptimizeAp[] => {
  const levels = new Map(
    before.flatMap(({ optimizeGroup, optimizeLevel }) =>
      optimizeGroup && optimizeLevel ? [[optimizeGroup, optimizeLevel] as const] : [],
    ),
  );
  return after.map((ap) =>
    ap.isChoose ? { ...ap, optimizeLevel: levels.get(ap.optimizeGroup ?? '') ?? MAX_LEVEL } : ap,
  );
};

export const ungrouped = ({ optimizeGroup, ...ap }: RoamOptimizeAp): RoamOptimizeAp => ({ ...ap, isChoose: false });

/** Ungroups the access points that are in none of these groups. */
export const groupedIn = (apList: RoamOptimizeAp[], groups: object): RoamOptimizeAp[] =>
  apList.map((ap) => (ap.optimizeGroup && ap.optimizeGroup in groups ? ap : ungrouped(ap)));

/** Puts the chosen access points into the group and takes the others out of it. */
export const inGroupOnly = (apList: RoamOptimizeAp[], group: string, chosen: string[]): RoamOptimizeAp[] =>
  apList.map((ap) => {
    if (chosen.includes(ap.serialNumber)) return { ...ap, optimizeGroup: group, isChoose: true };
    return ap.optimizeGroup === group ? ungrouped(ap) : ap;
  });
