import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { I18n } from '#/core/text/I18n';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLayerSummary } from '#/model/topology/layers';
import { NO_RUN } from '#/services/cloud/sceneProbe';

/**
 * Opens the settings of the network's scene, or the choice of one. `jumpStep`: the page of the settings to begin with.
 */
export const openSceneSettings = (network: NetworkRecord, scene: string, jumpStep = 1) => {
  if (!getLayerSummary(network.layers).onlineCount) {
    return toast.showCenterTips(I18n.t('NetInfoDetail.cannotSetScene'), 2000);
  }
  setCreateNetUuid(Date.now());
  const params = { network, fromNimbo: true, isFirstEnter: false, opsid: NO_RUN };
  if (scene === 'normal') return navigate('PageSceneSelector', params);
  navigate('PageSceneConfig2', { ...params, sceneSelected: scene, masterType: getNetworkType(network), jumpStep });
};
