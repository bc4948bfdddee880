import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getPrivilegeManage, type Manager } from '#/services/cloud/networkSharing';
import { callInTenant } from '#/services/cloud/tenants';

/** A person with whom the network is shared. Not every cloud tells the right. */
export type Partner = Manager & { privilege?: 'READ' | 'WRITE' };

export const partnersKey = ({ nimboGroupId = 0 }: NetworkRecord) => ['networkPartners', nimboGroupId] as const;

export const usePartners = (network: NetworkRecord) =>
  useRead(partnersKey(network), async () => {
    const reply = await callInTenant(network, () => getPrivilegeManage(network.nimboGroupId ?? ''));
    return { ...reply, managers: (reply.managers ?? []) as Partner[] };
  });
