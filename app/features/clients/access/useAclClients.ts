import { commonDelay } from '#/core/helpers/time';
import { queryClient, useRead } from '#/core/useRead';
import { type AclStaInfo, markByRules } from '#/model/clients/aclClients';
import { getAccessCtrlInCheck } from '#/model/clients/aclDocument';
import { getStaInfoList, type StaInfo } from '#/model/clients/getStaInfoList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { aclKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type AclClients = {
  clients: AclStaInfo[];
  /** "unread": the rules could not be read. */
  rules: 'reading' | 'read' | 'unread';
  isPartial?: boolean;
};

/** After this time, the clients are shown without their rules. */
const RULES_DELAY_MS = 1000;

/** Reads the clients, those with rules first. On site, too, the rules come from the cloud, which may be out of reach. */
export const useAclClients = (network: NetworkRecord, fromNimbo: boolean) => {
  const key = aclKey(network, `${fromNimbo}`, 'clients');
  return useRead<AclClients>(key, async () => {
    const reading = getAccessCtrlInCheck(network, [], fromNimbo);
    const withRules = async (staList: StaInfo[]): Promise<AclClients> => {
      const { success, ruleList } = await reading;
      if (!success) return { clients: staList, rules: 'unread' };
      const clients = await markByRules(network, staList, ruleList);
      return { clients: clients.sort((a, b) => Number(!!b.isConfigAcl) - Number(!!a.isConfigAcl)), rules: 'read' };
    };
    const show = (early: AclClients) => queryClient.setQueryData<AclClients>(key, (known) => known ?? early);
    const ask = () => getStaInfoList(network, fromNimbo, undefined, false, (early) => withRules(early).then(show));
    // Rules are read faster than clients, and may just have been changed.
    const known = queryClient.getQueryData<AclClients>(key);
    let isRead = false;
    if (known) {
      const currentClients = known.clients.filter(({ onlineStatus }) => onlineStatus !== 'OFF');
      void withRules(currentClients).then((marked) => isRead || queryClient.setQueryData(key, { ...known, ...marked }));
    }
    const { success, msg, staList = [], isPartial } = await (fromNimbo ? ask() : readAtMainDevice(network, ask));
    if (!success) throw new Error(msg);
    if (!(await Promise.race([reading, commonDelay(RULES_DELAY_MS)])))
      show({ clients: staList, rules: 'reading', isPartial });
    const clients = await withRules(staList);
    isRead = true;
    return { ...clients, isPartial };
  });
};
