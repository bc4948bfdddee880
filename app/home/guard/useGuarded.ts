import { useState } from 'react';
import { queryClient, useRead } from '#/core/useRead';
import { type AclStaInfo, addUsage, getStaInfoList, readGuarded, sameMac } from '#/features/clients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { triggerUserAppInfo } from '#/services/cloud/childGuard';
import { callInTenant } from '#/services/cloud/tenants';
import { onlineRouter } from '../shared/onlineRouter';

type Guarded = { staList: AclStaInfo[] };

/** Below the key of the access rules: who changes these changes what the guards do. */
export const guardKey = ({ lnid }: NetworkRecord) => ['acl', `${lnid}`, 'guard'];

const readClients = async (network: NetworkRecord): Promise<AclStaInfo[]> => {
  const { success, msg, staList = [] } = await getStaInfoList(network, true);
  if (!success) throw new Error(msg);
  return staList.map((client) => ({ ...client, onlineStatus: 'ON' }));
};

/** What is known already is shown until the cloud answers. An empty list may be one that nobody has read yet. */
const useKnown = (key: string[], known?: AclStaInfo[]) =>
  useState(() => known?.length && queryClient.setQueryData<Guarded>(key, { staList: known }));

/** So often a client may go off or come back on by its times. */
const A_MINUTE = 60000;

/** The clients of the home with their guards; `given` is what the opener knows of them. */
export const useGuarded = (network: NetworkRecord, given?: AclStaInfo[]) => {
  const key = guardKey(network);
  useKnown(key, given);
  const read = async () => {
    const known = queryClient.getQueryData<Guarded>(key)?.staList ?? (await readClients(network));
    return { staList: await readGuarded(network, known) };
  };
  return useRead<Guarded>(key, read, A_MINUTE);
};

/** The guards don't tell a client's new name. */
export const keepName = (network: NetworkRecord, mac: string, alias: string) => {
  const rename = (client: AclStaInfo) => (sameMac(client.mac, mac) ? { ...client, alias } : client);
  queryClient.setQueryData<Guarded>(guardKey(network), (now) => now && { staList: now.staList.map(rename) });
};

/** The same, with those who have just come. */
export const useAllClients = (network: NetworkRecord) => {
  const guards = guardKey(network);
  const key = [...guards, 'clients'];
  useKnown(key, queryClient.getQueryData<Guarded>(guards)?.staList);
  return useRead<Guarded>(key, async () => {
    const staList = await readGuarded(network, await readClients(network));
    queryClient.setQueryData<Guarded>(guards, { staList });
    return { staList };
  });
};

/** What the guarded clients used today. Where the router doesn't tell there is nothing to show. */
export const useUsage = (network: NetworkRecord, guarded: AclStaInfo[]) =>
  useRead<{ list: AclStaInfo[] }>(['guardUsage', `${network.lnid}`, guarded.length], async () => {
    const { router } = onlineRouter(network);
    if (!router || !guarded.length) return { list: [] };
    await callInTenant(network, () => triggerUserAppInfo(router.serialNumber));
    return { list: await addUsage(network, router.serialNumber, guarded) };
  });
