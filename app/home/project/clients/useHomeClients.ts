import { queryClient, useRead } from '#/core/useRead';
import { type AclStaInfo, getAclStaInfoList } from '#/model/clients/aclClients';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getAllCurrentUserListDetailFromNimbo } from '#/services/cloud/clients';
import { callInTenant } from '#/services/cloud/tenants';
import { firstTabClientsKey, guardKey } from '../../guard/useGuarded';

type Clients = {
  staList: AclStaInfo[];
  /** The cloud's last list, without the guards. The router is still being asked. */
  isEarly?: boolean;
  /** The guards could not be read. */
  isUnmarked?: boolean;
};

/** Shows the cloud's last list until the router answers, which takes seconds. */
const showEarly = async (home: NetworkRecord, key: string[]) => {
  const reply = await callInTenant(home, () => getAllCurrentUserListDetailFromNimbo(home, true));
  const staList = ((reply.success && reply.list) || []) as AclStaInfo[];
  if (staList.length) queryClient.setQueryData<Clients>(key, (known) => known ?? { staList, isEarly: true });
};

/** Reads the home's clients and their guards. A router that is offline isn't asked. */
export const useHomeClients = (home: NetworkRecord) => {
  const isThere = isOnlineNow(home.masterList?.[0]);
  const key = [...firstTabClientsKey(home), `${isThere}`];
  const query = useRead<Clients>(key, async () => {
    if (!isThere) return { staList: [] };
    if (!queryClient.getQueryData(key)) void showEarly(home, key);
    const { staList = [], ...reply } = await getAclStaInfoList(home, true);
    // The pages of the guard start with these.
    const guarded = staList.filter(({ isConfigAcl }) => isConfigAcl);
    if (reply.success && !reply.isUnmarked) {
      queryClient.setQueryData<Clients>(guardKey(home), (known) => known ?? { staList: guarded });
    }
    return { ...reply, staList };
  });
  return {
    query,
    /** The router is offline. */
    isAway: !isThere,
  };
};
