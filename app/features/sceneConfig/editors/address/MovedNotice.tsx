import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

type BusinessAddress = Partial<Pick<SceneBusinessItem, 'vlan' | 'ipRange'>>;

/** Ignores the form's addresses for the default VLAN, which keeps its own. */
const addressIn = ({ vlan, ipRange }: BusinessAddress) => (vlan === '1' ? undefined : ipRange?.ipaddr);

/** Warns if a change gives devices other addresses. `before` is undefined for a new network. */
export const MovedNotice = ({ before, item }: { before?: BusinessAddress; item: BusinessAddress }) =>
  before && addressIn(before) !== addressIn(item) ? (
    <Notice text={I18n.t('SmartSceneBusinessTopo.poolEffect')} />
  ) : null;
