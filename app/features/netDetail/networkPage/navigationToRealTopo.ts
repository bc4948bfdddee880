import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';

/** Opens the cloud's page with the network's topology. */
export const navigationToRealTopo = ({ nimboGroupId }: NetworkRecord, _fromNimbo?: boolean, _navigation?: unknown) =>
  navigate('OvraViewCommon', {
    title: I18n.t('topo.real'),
    url: withFields(`${getS2b2cUrl()}/#/realTopo`, {
      accessKey: getSession().key,
      groupId: nimboGroupId,
      excludeap: true,
      showDetail: true,
      reNew: true,
      virtualEditBtn: true,
    }),
  });
