import { I18n } from '#/core/text/I18n';

export type Place = { sn: string; group: string; level: number };
/** `scene` and `groupType` are missing or empty as long as nothing is set. */
export type Configuration = { scene?: string; groupType?: string; list: Place[] };

const kindOf = ({ scene, groupType }: Configuration) => `${scene || ''}/${groupType || ''}`;
const isAlike = (a: Configuration, b: Configuration) => kindOf(a) === kindOf(b);
const levelIn = (list: Place[], group: string) => list.findLast((place) => place.group === group)?.level;

/**
 * Applies the user's changes to the present settings `now`. `before`: what he saw, and what he has sent since, as it may have
 * arrived. Throws if another user has set up other groups.
 */
export const merge = (before: Configuration[], wanted: Configuration, now: Configuration): Place[] => {
  if (!isAlike(now, wanted)) {
    if (!before.some((one) => isAlike(now, one))) throw new Error(I18n.t('roamOptimize.changedMeanwhile'));
    return wanted.list;
  }
  const seen = before.map((one) => (isAlike(one, wanted) ? one.list : []));
  const [mine, theirs, ...was] = [wanted.list, now.list, ...seen].map(
    (list) => new Map(list.map((one) => [one.sn, one])),
  );
  return [...new Set([...wanted.list, ...now.list].map(({ sn }) => sn))].flatMap((sn) => {
    const own = mine?.get(sn)?.group;
    // An access point that the user didn't move stays where it is now.
    const group = was.every((places) => places.get(sn)?.group === own) ? theirs?.get(sn)?.group : own;
    if (!group) return [];
    const level = levelIn(wanted.list, group);
    if (level !== undefined && seen.some((list) => levelIn(list, group) !== level)) return [{ sn, group, level }];
    const there = theirs?.get(sn);
    const kept = there?.group === group ? there.level : (levelIn(now.list, group) ?? level);
    return kept === undefined ? [] : [{ sn, group, level: kept }];
  });
};
