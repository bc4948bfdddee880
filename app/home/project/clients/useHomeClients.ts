import { queryClient, useRead } from '#/core/useRead';
import { type AclStaInfo, getAclStaInfoList } from '#/model/clients/aclClients';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getAllCurrentUserListDetailFromNimbo } from '#/services/cloud/clients';
import { callInTenant } from '#/services/cloud/tenants';
import { guardKey, hereKey } from '../../guard/useGuarded';

type Clients = {
  staList: AclStaInfo[];
  /** As the cloud last heard; the router is still being asked, and who is guarded isn't known. */
  isEarly?: boolean;
  /** Who is guarded could not be read. */
  isUnmarked?: boolean;
};

/** A router takes seconds to tell who is there. Until then the cloud's last list is worth showing. */
const showEarly = async (home: NetworkRecord, key: string[]) => {
  const reply = await callInTenant(home, () => getAllCurrentUserListDetailFromNimbo(home, true));
  const staList = ((reply.success && reply.list) || []) as AclStaInfo[];
  if (staList.length) queryClient.setQueryData<Clients>(key, (known) => known ?? { staList, isEarly: true });
};

/** Who is on the home's network, and who is guarded. A router that is offline isn't asked. */
export const useHomeClients = (home: NetworkRecord) => {
  const isThere = isOnlineNow(home.masterList?.[0]);
  const key = [...hereKey(home), `${isThere}`];
  const read = useRead<Clients>(key, async () => {
    if (!isThere) return { staList: [] };
    if (!queryClient.getQueryData(key)) void showEarly(home, key);
    const { staList = [], ...reply } = await getAclStaInfoList(home, true);
    // The pages of the guard begin with it.
    const guarded = staList.filter(({ isConfigAcl }) => isConfigAcl);
    if (reply.success && !reply.isUnmarked) {
      queryClient.setQueryData<Clients>(guardKey(home), (known) => known ?? { staList: guarded });
    }
    return { ...reply, staList };
  });
  return {
    read,
    /** The router can't be asked. */
    isAway: !isThere,
  };
};
