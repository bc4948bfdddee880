import { MAX_LEVEL, type RoamOptimizeAp, type RoamOptimizeGroup } from './RoamOptimizeAp';

type Groups = Record<string, Omit<RoamOptimizeGroup, 'list' | 'level'> & { isUnread?: boolean }>;
export type ConfItem = RoamOptimizeGroup & { type: string };

/** The groups with their access points. A group reaches as far as the last of them. */
export const fillGroups = (groups: Groups, apList: RoamOptimizeAp[]): ConfItem[] =>
  Object.entries(groups).map(([type, { isUnread, ...group }]) => {
    const list = isUnread ? [] : apList.filter(({ optimizeGroup }) => optimizeGroup === type);
    const last = list.at(-1);
    return { ...group, type, list, level: last && (last.optimizeLevel ?? MAX_LEVEL) };
  });

export const withLevel = (apList: RoamOptimizeAp[], group: string, value: number): RoamOptimizeAp[] =>
  apList.map((ap) => (ap.optimizeGroup === group ? { ...ap, optimizeLevel: Math.round(value) } : ap));

/** Another kind of place has other groups. */
export const forScene = (apList: RoamOptimizeAp[], optimizeScene: string): RoamOptimizeAp[] =>
  apList.map(({ optimizeGroup, ...ap }) => ({ ...ap, optimizeScene, isChoose: false }));

/** Access points that are grouped anew reach as far as their group did before. */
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

/** Puts the chosen access points into the group and takes the others out of it. */
export const inGroupOnly = (apList: RoamOptimizeAp[], group: string, chosen: string[]): RoamOptimizeAp[] =>
  apList.map((ap) => {
    if (chosen.includes(ap.serialNumber)) return { ...ap, optimizeGroup: group, isChoose: true };
    if (ap.optimizeGroup !== group) return ap;
    const { optimizeGroup, ...free } = ap;
    return { ...free, isChoose: false };
  });
