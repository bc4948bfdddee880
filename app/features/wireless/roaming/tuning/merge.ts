import { I18n } from '#/core/text/I18n';

export type PointGroup = { sn: string; group: string; level: number };
/** `scene` and `groupType` are missing or empty as long as nothing is set. */
export type Configuration = { scene?: string; groupType?: string; list: PointGroup[] };

const kindOf = ({ scene, groupType }: Configuration) => `${scene || ''}/${groupType || ''}`;
const isAlike = (a: Configuration, b: Configuration) => kindOf(a) === kindOf(b);
const levelIn = (list: PointGroup[], group: string) => list.findLast((pointGroup) => pointGroup.group === group)?.level;

/**
 * Applies the user's changes to the present settings `currentConfiguration`. `before`: what he saw, and what he has sent since, as it may have
 * arrived. Throws if another user has set up other groups.
 */
export const merge = (
  before: Configuration[],
  wantedConfiguration: Configuration,
  currentConfiguration: Configuration,
): PointGroup[] => {
  if (!isAlike(currentConfiguration, wantedConfiguration)) {
    if (!before.some((configuration) => isAlike(currentConfiguration, configuration)))
      throw new Error(I18n.t('roamOptimize.changedMeanwhile'));
    return wantedConfiguration.list;
  }
  const seen = before.map((configuration) => (isAlike(configuration, wantedConfiguration) ? configuration.list : []));
  const [mine, theirs, ...seenPoints] = [wantedConfiguration.list, currentConfiguration.list, ...seen].map(
    (list) => new Map(list.map((one) => [one.sn, one])),
  );
  return [...new Set([...wantedConfiguration.list, ...currentConfiguration.list].map(({ sn }) => sn))].flatMap((sn) => {
    const wantedGroup = mine?.get(sn)?.group;
    // An access point that the user didn't move stays where it is now.
    const group = seenPoints.every((places) => places.get(sn)?.group === wantedGroup)
      ? theirs?.get(sn)?.group
      : wantedGroup;
    if (!group) return [];
    const level = levelIn(wantedConfiguration.list, group);
    if (level !== undefined && seen.some((list) => levelIn(list, group) !== level)) return [{ sn, group, level }];
    const there = theirs?.get(sn);
    const kept = there?.group === group ? there.level : (levelIn(currentConfiguration.list, group) ?? level);
    return kept === undefined ? [] : [{ sn, group, level: kept }];
  });
};
