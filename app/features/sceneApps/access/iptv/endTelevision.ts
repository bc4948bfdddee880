import { changeScene } from '#/model/scene/config/waitForDevices';
import { demandDone } from '#/model/scene/smart/asking';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { deleteSmartSceneIptv } from '#/model/scene/smart/iptvWrites';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

export const endTelevision = (network: NetworkRecord): Promise<number> =>
  changeScene(network, async () => {
    const current = await getSmartSceneIptvInfo(network);
    // An earlier try, or another user, may have ended it.
    if (current.isOpen) demandDone(await deleteSmartSceneIptv(network, current));
  });
