import { I18n } from '#/core/text/I18n';
import { keepChosenScene } from '#/model/prepare/networkScene';
import type { SceneListEntry } from '#/model/scene/sceneTables';
import { setSceneType } from '#/model/scene/setSceneType';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Sets the scene of a network that has none. */
export const chooseScene = async (network: NetworkRecord, { nimboKey }: SceneListEntry): Promise<void> => {
  await setSceneType(network, nimboKey, nimboKey === 'COMMON' ? I18n.t('domain.commonScence') : undefined);
  await keepChosenScene(network, nimboKey);
};
