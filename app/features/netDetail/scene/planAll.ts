import { ask } from '#/components/overlay/ask';
import { I18n } from '#/core/text/I18n';
import { findNetworkScene } from '#/model/prepare/networkScene';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { Toolbox } from '../toolbox/Toolbox';
import { adviceFor } from './adviceFor';
import { openSceneSettings } from './openSceneSettings';
import { findObstacle, type SceneObstacle } from './readScene';

/** Says why the scene can't be changed, and offers what would help. */
const explain = (toolbox: Toolbox, obstacle: SceneObstacle) => {
  const { text: message, action, onAction } = adviceFor(toolbox, obstacle);
  const cancel = { text: I18n.t('common.cancel'), style: 'cancel' as const };
  const buttons = action ? [cancel, { text: action, onPress: onAction }] : [{ text: I18n.t('common.gotit') }];
  void ask({ title: I18n.t('NetInfoDetail.sceneNotNow'), message, buttons });
};

/** Opens the settings of the whole scene, or says why it can't be changed. */
export const planAll = (toolbox: Toolbox) => {
  const { network, run } = toolbox;
  run(async () => {
    // Another user may have changed the scene since the page was read.
    const [obstacle] = await Promise.all([findObstacle(network), findNetworkScene(network, true)]);
    // The settings themselves name the devices that are offline.
    if (obstacle && obstacle.code !== sceneObstacles.offline) return () => explain(toolbox, obstacle);
    return () => openSceneSettings(network, network.networkScene || 'normal');
  });
};
