import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';

/** Opens the cloud's map of the network if it is ready. `hasTopo` is undefined while the cloud draws it. */
export const openTopology = ({ nimboGroupId: groupId }: NetworkRecord, hasTopo?: boolean) => {
  if (!hasTopo) {
    const key = hasTopo === undefined ? 'topoBeingGenerated' : 'topoGenerateFail';
    return toast.showCenterTips(I18n.t(`pageSceneConfig.${key}`), 2000);
  }
  navigate('OvraViewCommon', {
    title: I18n.t('pageSceneConfig.realTopo'),
    url: withFields(`${getS2b2cUrl()}/#/topo`, { accessKey: getSession().key, groupId, excludeap: true }),
  });
};
