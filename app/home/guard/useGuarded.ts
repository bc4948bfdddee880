import { useMemo, useState } from 'react';
import { formatMac, sameMac } from '#/core/helpers/mac';
import { queryClient, useRead } from '#/core/useRead';
import { useClients } from '#/features/clients';
import { type AclStaInfo, addUsage, readGuarded } from '#/model/clients/aclClients';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { aclKey, clientsKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { triggerUserAppInfo } from '#/services/cloud/childGuard';
import { callInTenant } from '#/services/cloud/tenants';
import { onlineRouterOf } from '../shared/onlineRouterOf';

type ClientList = { staList: AclStaInfo[] };

/** Below the key of the access rules, because changing those also changes the guards. */
export const guardKey = ({ lnid }: NetworkRecord) => aclKey({ lnid }, 'guard');

/** The key of the clients that the first tab shows. */
export const firstTabClientsKey = ({ lnid }: NetworkRecord) => ['home', lnid, 'clients'];

export const firstTabClients = (network: NetworkRecord) =>
  queryClient.getQueriesData<ClientList>({ queryKey: firstTabClientsKey(network) }).find(([, list]) => list)?.[1];

const REFRESH_INTERVAL_MS = 60000;

const readGuardedClients = async (network: NetworkRecord): Promise<ClientList> => {
  const { router, reason } = onlineRouterOf(network);
  if (!router) throw new Error(reason);
  return { staList: await readGuarded(network, []) };
};

const keyOf = ({ mac }: StaInfo) => formatMac(mac).toLowerCase();

/**
 * Joins two lists of clients. Returns first the clients with limits for children (`isConfigAcl`), even if they are
 * offline, sorted so that each keeps its place, then the other clients that are online.
 */
export const withGuards = (onlineClients: readonly StaInfo[], knownClients: readonly AclStaInfo[]): AclStaInfo[] => {
  const currentClients = onlineClients.filter(({ onlineStatus }) => onlineStatus !== 'OFF');
  const guardedClients = knownClients
    .filter(({ isConfigAcl }) => isConfigAcl)
    .map((client): AclStaInfo => {
      const { isConfigAcl, isNewGuard, guardInfo } = client;
      const foundClient = currentClients.find(({ mac }) => sameMac(mac, client.mac));
      if (!foundClient) return { ...client, onlineStatus: 'OFF' };
      return { ...foundClient, onlineStatus: 'ON', isConfigAcl, isNewGuard, guardInfo };
    })
    .sort((a, b) => keyOf(a).localeCompare(keyOf(b)));
  const otherClients = currentClients
    .filter(({ mac }) => !guardedClients.some((client) => sameMac(client.mac, mac)))
    .map((client) => ({
      ...client,
      onlineStatus: 'ON',
      isConfigAcl: false,
      guardInfo: undefined,
    }));
  return [...guardedClients, ...otherClients];
};

/**
 * Reads the home's clients and the limits for children, again every minute. Returns them in one list, which begins with
 * the clients that have such limits.
 */
export const useGuarded = (network: NetworkRecord) => {
  const clientsQuery = useClients(network, true, '', REFRESH_INTERVAL_MS);
  const guardQuery = useRead(guardKey(network), () => readGuardedClients(network), REFRESH_INTERVAL_MS);
  // Starts with the clients that the first tab has read.
  const onlineClients = clientsQuery.data?.staList ?? firstTabClients(network)?.staList;
  const guardedClients = guardQuery.data?.staList;
  const data = useMemo(
    () => (onlineClients && guardedClients ? { staList: withGuards(onlineClients, guardedClients) } : undefined),
    [onlineClients, guardedClients],
  );
  const refetch = () => Promise.all([guardQuery.refetch(), clientsQuery.refetch()]);
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = () => {
    setRefreshing(true);
    void refetch().finally(() => setRefreshing(false));
  };
  return {
    data,
    error: guardQuery.error ?? clientsQuery.error,
    isFetching: guardQuery.isFetching || clientsQuery.isFetching,
    isRefetching: guardQuery.isRefetching || clientsQuery.isRefetching,
    refetch,
    /** For `Screen`: shows progress only after a pull, because the clients are read again all the time. */
    pull: { refreshing, onRefresh },
  };
};

type Change = (client: AclStaInfo) => AclStaInfo;

/** Changes a client in all lists that were read, to show it at once: reading them again takes time. */
const updateLists = (network: NetworkRecord, mac: string, change: Change) => {
  for (const queryKey of [guardKey(network), firstTabClientsKey(network), clientsKey(network)]) {
    queryClient.setQueriesData<Partial<ClientList>>(
      { queryKey },
      (current) =>
        current && {
          ...current,
          staList: current.staList?.map((client) => (sameMac(client.mac, mac) ? change(client) : client)),
        },
    );
  }
};

export const showName = (network: NetworkRecord, mac: string, alias: string) =>
  updateLists(network, mac, (client) => ({ ...client, alias }));

export const showOffline = (network: NetworkRecord, mac: string) =>
  updateLists(network, mac, (client) => ({ ...client, onlineStatus: 'OFF' }));

export const showGuardChange = (
  network: NetworkRecord,
  mac: string,
  change: (guard: NonNullable<AclStaInfo['guardInfo']>) => AclStaInfo['guardInfo'],
) => updateLists(network, mac, (client) => ({ ...client, guardInfo: change(client.guardInfo ?? {}) }));

export const showGuarded = (network: NetworkRecord, client: AclStaInfo) => {
  updateLists(network, client.mac, (knownClient) => ({ ...knownClient, ...client }));
  queryClient.setQueryData<ClientList>(
    guardKey(network),
    (current) => current && { staList: [...current.staList.filter(({ mac }) => !sameMac(mac, client.mac)), client] },
  );
};

export const showUnguarded = (network: NetworkRecord, mac: string) =>
  updateLists(network, mac, (client) => ({ ...client, isConfigAcl: false, guardInfo: undefined }));

/** Reads what the guarded clients used today. */
export const useUsage = (network: NetworkRecord, guardedClients: AclStaInfo[]) =>
  useRead<{ list: AclStaInfo[] }>(
    ['guardUsage', `${network.lnid}`, guardedClients.length],
    async () => {
      const { router } = onlineRouterOf(network);
      if (!router || !guardedClients.length) return { list: [] };
      await callInTenant(network, () => triggerUserAppInfo(router.serialNumber));
      const list = await addUsage(network, router.serialNumber, guardedClients);
      // A failure keeps the last report on the screen.
      if (!list.some(({ onlineInfo }) => onlineInfo)) throw new Error('no report yet');
      return { list };
    },
    REFRESH_INTERVAL_MS,
  );
