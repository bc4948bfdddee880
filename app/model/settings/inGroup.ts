import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';

/**
 * Does work on the network in the cloud, in its owner's tenant. `work` gets the network's id there. Throws if the cloud
 * does not have the network yet.
 */
export const inGroup = async <T>(network: NetworkRecord, work: (groupId: number) => Promise<T>): Promise<T> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) throw new Error(I18n.t('sync.noSync'));
  return withTenant(network, () => work(nimboGroupId));
};
