import type { QueryKey } from '@tanstack/react-query';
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
  /** Why the rules could not be read. */
  fault?: string;
  isPartial?: boolean;
};

/** After this time, the clients are shown without their rules. */
const RULES_DELAY_MS = 1000;

/** Adds the rules to the clients, and puts those with rules first. */
const withRules = async (
  network: NetworkRecord,
  staList: StaInfo[],
  reading: ReturnType<typeof getAccessCtrlInCheck>,
): Promise<AclClients> => {
  const { success, msg, ruleList } = await reading;
  if (!success) return { clients: staList, rules: 'unread', fault: msg };
  const clients = await markByRules(network, staList, ruleList);
  return { clients: clients.sort((a, b) => Number(!!b.isConfigAcl) - Number(!!a.isConfigAcl)), rules: 'read' };
};

/** Renews the rules in the list that is shown, unless `isReplaced` says by then that there is a newer one. */
const renewRules = async (
  network: NetworkRecord,
  key: QueryKey,
  readingRules: ReturnType<typeof getAccessCtrlInCheck>,
  isReplaced: () => boolean,
) => {
  const shownClients = queryClient.getQueryData<AclClients>(key);
  if (!shownClients) return;
  const onlineClients = shownClients.clients.filter(({ onlineStatus }) => onlineStatus !== 'OFF');
  const clients = await withRules(network, onlineClients, readingRules);
  if (!isReplaced()) queryClient.setQueryData(key, { ...shownClients, ...clients });
};

/**
 * Reads the clients with their rules for Internet access. That can take long: meanwhile the page, which shows what is
 * stored under `key`, gets the new rules for the clients that it lists already or, if it lists none, the first clients
 * that are read. On site, too, the rules come from the cloud, which may be out of reach.
 */
const readClientsWithRules = async (network: NetworkRecord, fromNimbo: boolean, key: QueryKey): Promise<AclClients> => {
  // No MACs: the rules of all clients.
  const readingRules = getAccessCtrlInCheck(network, [], fromNimbo);
  // Rules are read faster than clients, and may just have been changed.
  let areClientsRead = false;
  void renewRules(network, key, readingRules, () => areClientsRead);

  const showIfEmpty = (clients: AclClients) =>
    queryClient.setQueryData<AclClients>(key, (shownClients) => shownClients ?? clients);
  const showEarly = (staList: StaInfo[]) => withRules(network, staList, readingRules).then(showIfEmpty);
  /** Reads the clients of all devices, without the applications that they use. */
  const readClients = () => getStaInfoList(network, fromNimbo, undefined, false, showEarly);
  const reply = await (fromNimbo ? readClients() : readAtMainDevice(network, readClients));
  const { success, msg, staList = [], isPartial } = reply;
  if (!success) throw new Error(msg);
  const hasRules = !!(await Promise.race([readingRules, commonDelay(RULES_DELAY_MS)]));
  if (!hasRules) showIfEmpty({ clients: staList, rules: 'reading', isPartial });
  const clients = await withRules(network, staList, readingRules);
  areClientsRead = true;
  return { ...clients, isPartial };
};

/** Reads the clients with their rules. Those with rules come first. */
export const useAclClients = (network: NetworkRecord, fromNimbo: boolean) => {
  const key = aclKey(network, `${fromNimbo}`, 'clients');
  return useRead<AclClients>(key, () => readClientsWithRules(network, fromNimbo, key));
};
