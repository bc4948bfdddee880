import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { asyncGetRomaAbility } from './service';

type GroupQuery = { sceneType: string; selectType: string; isEdit?: boolean };

const unreadError = () => new Error(I18n.t('roamOptimize.getRoamOptimizeApSortFail'));

/** Reads the ways of grouping access points in this kind of place, with their names. */
export const readGroupTypes = async (network: NetworkRecord, scene: string) => {
  const { data } = await asyncGetRomaAbility(network, 'groupType', { scene });
  if (!data || !Object.keys(data).length) throw unreadError();
  return data;
};

export const readGroupNames = async (network: NetworkRecord, scene: string, group_type: string) => {
  const { data } = await asyncGetRomaAbility(network, 'group', { scene, group_type });
  if (!data) throw unreadError();
  return data;
};

/**
 * Reads the groups with the names of their levels. Returns another `selectType` if the kind of place lacks the given
 * one.
 */
export const readGroups = async (network: NetworkRecord, { sceneType: scene, selectType, isEdit }: GroupQuery) => {
  const firstSort = isEdit ? await readGroupTypes(network, scene) : {};
  const isMissing = isEdit && !(selectType in firstSort);
  const group_type = (isMissing && Object.keys(firstSort)[0]) || selectType;
  const groups = await readGroupNames(network, scene, group_type);
  const entries = Object.entries(groups).map(async ([group, { name, desc }]) => {
    const { success, data } = await asyncGetRomaAbility(network, 'lvlRange', { scene, group_type, group });
    if (!success) toast.showCenterTips(I18n.t('roamOptimize.getApSignalrecommendFail'), 2000);
    return [group, { name, desc, levelData: data ?? {}, isUnread: !success }] as const;
  });
  return { firstSort, selectType: group_type, groups: Object.fromEntries(await Promise.all(entries)) };
};
