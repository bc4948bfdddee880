import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isDeletedInCloudFirst, onDeleteItem, onShareItem } from './projectActions';

type MenuItem = {
  key: string;
  icon: string;
  label: string;
  danger?: boolean;
  run: (project: NetworkRecord) => unknown;
};

/** What can be done with a project without opening it. */
export const projectMenu = (project: NetworkRecord): MenuItem[] => {
  const remove = {
    key: 'remove',
    icon: 'shanchu',
    label: I18n.t(isDeletedInCloudFirst(project) ? 'projectV2.delete' : 'projectV2.resoluteNot'),
    danger: true,
    run: onDeleteItem,
  };
  if (isShared(project) || project.isOldVersion) return [remove];
  return [{ key: 'share', icon: 'gongxiang_new', label: I18n.t('projectV2.share'), run: onShareItem }, remove];
};
