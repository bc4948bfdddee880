import { I18n } from '#/core/text/I18n';

export type PointGroup = { sn: string; group: string; level: number };
/** `scene` and `groupType` are missing or empty as long as nothing is set. */
export type Configuration = { scene?: string; groupType?: string; list: PointGroup[] };

const kindOf = ({ scene, groupType }: Configuration) => `${scene || ''}/${groupType || ''}`;
const isAlike = (a: Configuration, b: Configuration) => kindOf(a) === kindOf(b);
const levelIn = (list: PointGroup[], group: string) => list.findLast((pointGroup) => pointGroup.group === group)?.level;

const pointIn = (list: PointGroup[], sn: string) => list.findLast((point) => point.sn === sn);

/**
 * Returns the group and level of each access point after the user's changes (`wanted`) are applied to the current settings.
 * What he didn't change stays as another user may have set it. `seen`: the settings that he saw, and those that he has sent
 * since, as they may have arrived. Throws if another user has set up other groups.
 */
export const merge = (seen: Configuration[], wanted: Configuration, current: Configuration): PointGroup[] => {
  if (!isAlike(current, wanted)) {
    const isKnown = seen.some((configuration) => isAlike(configuration, current));
    if (!isKnown) throw new Error(I18n.t('roamOptimize.changedMeanwhile'));
    return wanted.list;
  }
  const seenLists = seen.map((configuration) => (isAlike(configuration, wanted) ? configuration.list : []));

  /** An access point that the user didn't move stays where it is now. */
  const groupAfter = (sn: string) => {
    const wantedGroup = pointIn(wanted.list, sn)?.group;
    const isMoved = seenLists.some((list) => pointIn(list, sn)?.group !== wantedGroup);
    return isMoved ? wantedGroup : pointIn(current.list, sn)?.group;
  };
  /** A group whose level the user didn't change keeps its current one. */
  const levelAfter = (sn: string, group: string) => {
    const wantedLevel = levelIn(wanted.list, group);
    const isChanged = seenLists.some((list) => levelIn(list, group) !== wantedLevel);
    if (wantedLevel !== undefined && isChanged) return wantedLevel;
    const currentPoint = pointIn(current.list, sn);
    if (currentPoint?.group === group) return currentPoint.level;
    return levelIn(current.list, group) ?? wantedLevel;
  };

  const sns = new Set([...wanted.list, ...current.list].map(({ sn }) => sn));
  return [...sns].flatMap((sn) => {
    const group = groupAfter(sn);
    if (!group) return [];
    const level = levelAfter(sn, group);
    return level === undefined ? [] : [{ sn, group, level }];
  });
};
