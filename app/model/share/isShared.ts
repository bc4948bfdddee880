import { store } from '#/core/store/store';
import type { AppSlice } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getPrivilegeMode } from '#/services/cloud/networkSharing';
import { callInTenant, withTenant } from '#/services/cloud/tenants';

/** Another user's network, open to this one. */
export const isShared = (
  { isShared: marked, tenantId, syncNimboStatus }: NetworkRecord,
  { defaultTenantId }: Pick<AppSlice, 'defaultTenantId'> = store.getState().app,
): boolean => {
  const knowsTenants = typeof defaultTenantId === 'number' && defaultTenantId !== -1 && typeof tenantId === 'number';
  return syncNimboStatus === 'SYNCOK' && (knowsTenants ? tenantId !== defaultTenantId : !!marked);
};

/** What the cloud said last of networks that others share: whether the user may change them. */
const rights = new Map<string, boolean>();

/** Another user of the phone has rights of his own. */
const rightOf = ({ nimboGroupId }: NetworkRecord) => `${store.getState().app.nimboAuth?.account} ${nimboGroupId}`;

const askRight = async (network: NetworkRecord) => {
  const right = rightOf(network);
  const reply = await getPrivilegeMode(network.nimboGroupId ?? 0);
  if (reply.success) rights.set(right, reply.privilege !== 'READ');
  return reply;
};

/** Whether it is open for looking only. To be asked in the network's tenant. */
export const isReadOnly = async (network: NetworkRecord): Promise<boolean> => {
  if (network.nimboGroupId === undefined || !isShared(network)) return false;
  return (await askRight(network)).privilege === 'READ';
};

/**
 * Whether the user may change the network through the cloud, for screens, which can't wait for an answer. The cloud is asked
 * when a project is opened; undefined: it hasn't said yet.
 */
export const mayWrite = (network: NetworkRecord): boolean | undefined =>
  !isShared(network) || rights.get(rightOf(network));

/** Whether somebody else's network is shared for looking only. Where that can't be read, the cloud itself refuses. */
export const mayOnlyLook = async (network: NetworkRecord): Promise<boolean> =>
  isShared(network) && withTenant(network, () => isReadOnly(network)).catch(() => false);

/** The same before what only the application keeps from him. Fails when the cloud doesn't say what he may do. */
export const isSurelyReadOnly = async (network: NetworkRecord): Promise<boolean> => {
  if (!isShared(network)) return false;
  const reply = await callInTenant(network, () => askRight(network));
  if (!reply.success) throw new Error(reply.msg);
  return reply.privilege === 'READ';
};
