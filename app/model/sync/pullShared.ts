import { listShareNetworks } from '#/model/share/listShareNetworks';
import { networkStore } from '#/model/store/networkStore';
import { send } from '#/services/cloud/cloudCall';
import { asUnlisted, type CloudGroup, indexNetworks, lnidOf, takeGroups, type Unlisted } from './pull';
import type { SyncRun } from './syncRun';

type SharedGroup = CloudGroup & {
  groupName: string;
  tenantId: number;
  tenantName?: string;
  netOptimizeType?: string;
  extendGroup?: unknown;
  devTypeDetail?: { productType: string; onCount: number; offCount: number; totalCount: number }[];
};

/** Takes over the list of networks that others share. Gives those of the phone's that are not on it any more. */
export const pullShared = async (run: SyncRun): Promise<Unlisted> => {
  const before = indexNetworks();
  const unlisted = asUnlisted([...networkStore.networkListShareToMap('SYNCOK').values(), ...listShareNetworks()]);
  const { code, groups } = await send<{ groups: SharedGroup[] }>({
    method: 'GET',
    route: '/service/api/network/cooperate/share/list?access_token=',
    timeout: 10000,
  });
  if (run.over || code !== 0 || !Array.isArray(groups)) return new Map();
  await takeGroups(
    groups,
    (group, existing) => {
      const { groupName: networkName, tenantId, tenantName, netOptimizeType, extendGroup } = group;
      const own = {
        tenantId,
        tenantName,
        networkName,
        sceneType: netOptimizeType || existing?.sceneType || 'COMMON',
        isTolvarDemo: !!extendGroup,
        extendGroup,
      };
      const details = group.devTypeDetail?.map(({ productType: type, onCount: onlineCount, totalCount }) => ({
        type,
        onlineCount,
        totalCount,
      }));
      return { details, own };
    },
    before,
    new Set(),
    run,
  );
  for (const group of groups) unlisted.delete(lnidOf(group));
  return unlisted;
};
