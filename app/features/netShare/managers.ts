import { queryClient, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getPrivilegeManage, type Manager } from '#/services/cloud/networkSharing';
import { askCloud } from './askCloud';

/** A person with whom the network is shared. Not every cloud tells the right. */
export type Partner = Manager & { privilege?: 'READ' | 'WRITE' };

const keyOf = ({ nimboGroupId = 0 }: NetworkRecord) => ['networkPartners', nimboGroupId] as const;

export const usePartners = (network: NetworkRecord) =>
  useRead(keyOf(network), async () => {
    const reply = await askCloud(network, () => getPrivilegeManage(network.nimboGroupId ?? ''));
    return { ...reply, managers: (reply.managers ?? []) as Partner[] };
  });

export const readPartnersAnew = (network: NetworkRecord) => queryClient.invalidateQueries({ queryKey: keyOf(network) });
