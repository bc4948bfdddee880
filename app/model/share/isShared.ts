import { store } from '#/core/store/store';
import type { AppSlice } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getPrivilegeMode } from '#/services/cloud/networkSharing';
import { callInTenant, withTenant } from '#/services/cloud/tenants';

/** Whether the network is another user's, shared with this one. */
export const isShared = (
  { isShared: isMarked, tenantId, syncNimboStatus }: NetworkRecord,
  { defaultTenantId }: Pick<AppSlice, 'defaultTenantId'> = store.getState().app,
): boolean => {
  const knowsTenants = typeof defaultTenantId === 'number' && defaultTenantId !== -1 && typeof tenantId === 'number';
  return syncNimboStatus === 'SYNCOK' && (knowsTenants ? tenantId !== defaultTenantId : !!isMarked);
};

/** By account and network: whether the user may change a shared network, as the cloud said last. */
const rights = new Map<string, boolean>();

const rightKeyOf = ({ nimboGroupId }: NetworkRecord) => `${store.getState().app.nimboAuth?.account} ${nimboGroupId}`;

const readRight = async (network: NetworkRecord) => {
  const key = rightKeyOf(network);
  const reply = await getPrivilegeMode(network.nimboGroupId ?? 0);
  if (reply.success) rights.set(key, reply.privilege !== 'READ');
  return reply;
};

/** Whether the user may only look at the network. To be called in the network's tenant. */
export const isReadOnly = async (network: NetworkRecord): Promise<boolean> => {
  if (network.nimboGroupId === undefined || !isShared(network)) return false;
  return (await readRight(network)).privilege === 'READ';
};

/**
 * Returns whether the user may change the network through the cloud, or undefined if the cloud hasn't said so yet. For
 * screens, which can't wait for an answer: the cloud is asked when a project is opened.
 */
export const mayWrite = (network: NetworkRecord): boolean | undefined =>
  !isShared(network) || rights.get(rightKeyOf(network));

/**
 * Whether the user may only look at the network. Returns false if that can't be read: then the cloud itself refuses
 * changes.
 */
export const mayOnlyLook = async (network: NetworkRecord): Promise<boolean> =>
  isShared(network) && withTenant(network, () => isReadOnly(network)).catch(() => false);

/** Asks the cloud what the user may do with the network. From then on, `mayWrite` knows it. */
export const learnRight = async (network: NetworkRecord): Promise<void> => {
  await mayOnlyLook(network);
};

/**
 * Like `mayOnlyLook`, before changes that the cloud itself doesn't refuse. Throws if the cloud doesn't say what the
 * user may do.
 */
export const isSurelyReadOnly = async (network: NetworkRecord): Promise<boolean> => {
  if (!isShared(network)) return false;
  const reply = await callInTenant(network, () => readRight(network));
  if (!reply.success) throw new Error(reply.msg);
  return reply.privilege === 'READ';
};
