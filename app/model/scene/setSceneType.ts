import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { getSmartScene } from '#/services/cloud/smartScene';

/** Sets the network's scene in the cloud. `alias`: the user's own name for it; without one, the last name stays. */
export const setSceneType = (network: NetworkRecord, type: string, alias?: string): Promise<void> =>
  changeAtCloud(
    network,
    (groupId) => setNimboScene(groupId, type, alias),
    async () => {
      const current = await atCloud(network, () => getSmartScene(network));
      return current.sceneType === type && (alias === undefined || current.alias === alias);
    },
  );
