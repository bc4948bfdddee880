import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { setNetworkScene } from '#/model/prepare/networkScene';
import { allSceneList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getSmartScene, updsceneFromNimbo } from '#/services/cloud/smartScene';

/** Tells the cloud what a network is for from now on. */
export const changePurpose = async (network: NetworkRecord, sceneType: string): Promise<void> => {
  await changeAtCloud(
    network,
    () => updsceneFromNimbo(network, sceneType),
    async () => (await atCloud(network, () => getSmartScene(network))).sceneType === sceneType,
  );
  network.sceneType = sceneType;
  // What was chosen earlier, and has not reached the cloud, no longer counts.
  await networkStore.updateNetwork({ lnid: network.lnid, sceneType, placeDue: undefined });
  // Whoever sets up all its networks next would make it what it was.
  const scene = allSceneList.find(({ nimboKey }) => nimboKey === sceneType);
  if (scene) await setNetworkScene(network, scene.key);
};
