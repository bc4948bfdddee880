import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudNetwork, CloudResult } from '#/services/cloud/cloudCall';
import type { CommunityKind } from '#/services/cloud/smartCommunity';
import { callInTenant } from '#/services/cloud/tenants';
import { communityKey } from './community';

/** Reads the areas with their devices of one kind. */
export const useAreas = <T>(
  network: NetworkRecord,
  kind: CommunityKind,
  getAreas: (network: CloudNetwork) => Promise<CloudResult<{ areaIndexList: T[] }>>,
) => {
  const query = useRead([...communityKey(network), kind], async () => {
    const { areaIndexList = [] } = await ensureSuccess(callInTenant(network, () => getAreas(network)));
    return { areas: areaIndexList };
  });
  return { query, areas: query.data?.areas ?? [] };
};
