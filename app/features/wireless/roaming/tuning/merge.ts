import { I18n } from '#/core/text/I18n';

export type PointGroup = { sn: string; group: string; level: number };
/** `scene` and `groupType` are missing or empty as long as nothing is set. */
export type Configuration = { scene?: string; groupType?: string; list: PointGroup[] };

/** Names the way of grouping access points. Each kind of place (`scene`) has its own ones. */
const groupingOf = ({ scene, groupType }: Configuration) => `${scene || ''}/${groupType || ''}`;
const isGroupedAlike = (a: Configuration, b: Configuration) => groupingOf(a) === groupingOf(b);
const levelIn = (list: PointGroup[], group: string) => list.findLast((pointGroup) => pointGroup.group === group)?.level;

const pointIn = (list: PointGroup[], sn: string) => list.findLast((point) => point.sn === sn);

/**
 * Applies the user's changes (`wantedSettings`) to the current settings, and returns the new group and level of each
 * access point. What he didn't change stays as another user may have set it. `seenSettings`: the settings that he saw,
 * and those that he has sent since, as they may have arrived. Throws if another user has chosen another grouping.
 */
export const merge = (
  seenSettings: Configuration[],
  wantedSettings: Configuration,
  currentSettings: Configuration,
): PointGroup[] => {
  if (!isGroupedAlike(currentSettings, wantedSettings)) {
    const isGroupingSeen = seenSettings.some((settings) => isGroupedAlike(settings, currentSettings));
    if (!isGroupingSeen) throw new Error(I18n.t('roamOptimize.changedMeanwhile'));
    // This user has chosen another grouping, so none of the current groups remains.
    return wantedSettings.list;
  }
  // Settings that were grouped in another way count as empty: compared with them, every group is new.
  const seenLists = seenSettings.map((settings) => (isGroupedAlike(settings, wantedSettings) ? settings.list : []));

  /** An access point that the user didn't move stays where it is now. */
  const groupAfter = (sn: string) => {
    const wantedGroup = pointIn(wantedSettings.list, sn)?.group;
    const isMoved = seenLists.some((list) => pointIn(list, sn)?.group !== wantedGroup);
    return isMoved ? wantedGroup : pointIn(currentSettings.list, sn)?.group;
  };
  /** A group whose level the user didn't change keeps its current one. */
  const levelAfter = (sn: string, group: string) => {
    const wantedLevel = levelIn(wantedSettings.list, group);
    const isChanged = seenLists.some((list) => levelIn(list, group) !== wantedLevel);
    if (wantedLevel !== undefined && isChanged) return wantedLevel;
    const currentPoint = pointIn(currentSettings.list, sn);
    if (currentPoint?.group === group) return currentPoint.level;
    return levelIn(currentSettings.list, group) ?? wantedLevel;
  };

  const sns = new Set([...wantedSettings.list, ...currentSettings.list].map(({ sn }) => sn));
  return [...sns].flatMap((sn) => {
    const group = groupAfter(sn);
    if (!group) return [];
    const level = levelAfter(sn, group);
    return level === undefined ? [] : [{ sn, group, level }];
  });
};
