import { push } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';

/** Opens the cloud's map, where the user enters what unknown devices are. */
export const openMap = ({ nimboGroupId: groupId }: NetworkRecord, reloadFunc: () => void) =>
  push('OvraViewCommon', {
    title: I18n.t('pageSceneConfig.realTopo'),
    url: withFields(`${getS2b2cUrl()}/#/topo`, {
      accessKey: getSession().key,
      groupId,
      excludeap: true,
      virtualEditBtn: true,
      virtualEdit: true,
    }),
    reloadFunc,
  });
