import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getPrivilegeMode } from '#/services/cloud/networkSharing';
import { callInTenant } from '#/services/cloud/tenants';

/** Goes before every change of a home. Fails when the user may only look at it, or when nobody can tell. */
export const ensureWritable = async (network: NetworkRecord): Promise<void> => {
  const { nimboGroupId } = network;
  if (nimboGroupId === undefined || !isShared(network)) return;
  const { success, msg, privilege } = await callInTenant(network, () => getPrivilegeMode(nimboGroupId));
  if (!success) throw new Error(msg);
  if (privilege === 'READ') throw new Error(I18n.t('projectV2.onlyReadSharedProject'));
};
