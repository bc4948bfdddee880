import { I18n } from '#/core/text/I18n';
import { setNetworkScene } from '#/model/prepare/networkScene';
import type { SceneListEntry } from '#/model/scene/sceneTables';
import { setSceneType } from '#/model/scene/setSceneType';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

/** The user says what kind of place it is. */
export const chooseScene = async (network: NetworkRecord, { key, nimboKey }: SceneListEntry): Promise<void> => {
  await setSceneType(network, nimboKey, nimboKey === 'COMMON' ? I18n.t('domain.commonScence') : undefined);
  // What was chosen earlier, and has not reached the cloud, no longer counts.
  await networkStore.updateNetwork({ lnid: network.lnid, placeDue: undefined });
  await setNetworkScene(network, key);
};
