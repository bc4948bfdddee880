import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { keepChosenScene } from '#/model/prepare/networkScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartScene, updsceneFromNimbo } from '#/services/cloud/smartScene';

/** Changes a network's scene. */
export const changePurpose = async (network: NetworkRecord, sceneType: string): Promise<void> => {
  await changeAtCloud(
    network,
    () => updsceneFromNimbo(network, sceneType),
    async () => (await atCloud(network, () => getSmartScene(network))).sceneType === sceneType,
  );
  await keepChosenScene(network, sceneType);
};
