import { clientName } from '#/core/helpers/staInfo';
import { queryClient, useRead } from '#/core/useRead';
import { type AclStaInfo, getAclStaInfoList } from '#/model/clients/aclClients';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getAllCurrentUserListDetailFromNimbo } from '#/services/cloud/clients';
import { callInTenant } from '#/services/cloud/tenants';
import { firstTabClientsKey, guardKey } from '../../guard/useGuarded';

type Clients = {
  staList: AclStaInfo[];
  /** The cloud's last list, without the limits for children. The router is still being asked. */
  isPreliminary?: boolean;
  /** It could not be read which clients have limits for children. */
  isUnmarked?: boolean;
};

const compareNames = (a: AclStaInfo, b: AclStaInfo) =>
  clientName(a).localeCompare(clientName(b)) || a.mac.localeCompare(b.mac);

/** Shows the cloud's last list until the router answers, which takes seconds. */
const showPreliminaryList = async (home: NetworkRecord, key: string[]) => {
  const reply = await callInTenant(home, () => getAllCurrentUserListDetailFromNimbo(home, true));
  const staList = ((reply.success && reply.list) || []) as AclStaInfo[];
  if (staList.length)
    queryClient.setQueryData<Clients>(key, (cachedClients) => cachedClients ?? { staList, isPreliminary: true });
};

/** Reads the home's clients and which of them have limits for children. If the router is offline, the list is empty. */
export const useHomeClients = (home: NetworkRecord) => {
  const isRouterOnline = isOnlineNow(home.masterList?.[0]);
  const key = [...firstTabClientsKey(home), `${isRouterOnline}`];
  const query = useRead<Clients>(key, async () => {
    if (!isRouterOnline) return { staList: [] };
    if (!queryClient.getQueryData(key)) void showPreliminaryList(home, key);
    const { staList = [], ...reply } = await getAclStaInfoList(home, true);
    // The pages with the limits for children show these until they have read their own list.
    const guardedClients = staList.filter(({ isConfigAcl }) => isConfigAcl);
    if (reply.success && !reply.isUnmarked) {
      queryClient.setQueryData<Clients>(
        guardKey(home),
        (cachedClients) => cachedClients ?? { staList: guardedClients },
      );
    }
    return { ...reply, staList };
  });
  return {
    query,
    /** The clients by name, whichever list they come from. */
    staList: [...(query.data?.staList ?? [])].sort(compareNames),
    /** The router is offline. */
    isAway: !isRouterOnline,
  };
};
