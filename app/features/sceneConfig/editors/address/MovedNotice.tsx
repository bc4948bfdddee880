import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

type Place = Partial<Pick<SceneBusinessItem, 'vlan' | 'ipRange'>>;

/** The default VLAN has the network's own addresses, whatever was typed. */
const addressIn = ({ vlan, ipRange }: Place) => (vlan === '1' ? undefined : ipRange?.ipaddr);

/** For forms that may give the devices of a network other addresses. `before`: undefined for a new one. */
export const MovedNotice = ({ before, item }: { before?: Place; item: Place }) =>
  before && addressIn(before) !== addressIn(item) ? (
    <Notice text={I18n.t('SmartSceneBusinessTopo.poolEffect')} />
  ) : null;
