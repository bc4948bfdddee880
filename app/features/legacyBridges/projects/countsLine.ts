import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { BridgeGroup, BridgeProject } from './BridgeProject';
import { nbDbGetDeviceNumberByProject, nbDbGetGroupNumberByProject } from './nbDb';

/** Returns the numbers of links and bridges in a project, or of bridges in one of its groups. */
export const countsLine = ({ lnid }: Pick<BridgeProject, 'lnid'>, group?: BridgeGroup): string => {
  const count = (role: 'AP' | 'CPE') => nbDbGetDeviceNumberByProject(lnid, group?.groupId, role);
  return [
    !group && ['bridgeGroup', nbDbGetGroupNumberByProject(lnid)],
    ['apBridge', count('AP')],
    ['cpeBridge', count('CPE')],
  ]
    .flatMap((one) => (one ? labelled(I18n.t(`netBridgeMng.${one[0]}`), one[1]) : []))
    .join(' | ');
};

export const createdLine = ({ createTime }: Pick<BridgeGroup, 'createTime'>): string =>
  labelled(I18n.t('netBridgeMng.crateTime'), formatDateTime(createTime, 'yyyy-MM-dd hh:mm:ss'));
