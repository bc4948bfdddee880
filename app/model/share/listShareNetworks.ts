import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

/** The networks that others share with the user, newest first. */
export const listShareNetworks = (): NetworkRecord[] => {
  const { nimboAuth, defaultTenantId } = store.getState().app;
  if (!nimboAuth || typeof defaultTenantId !== 'number' || defaultTenantId === -1) return [];
  return networkStore.queryNetwork({
    filter: ({ syncNimboStatus, tenantId }) =>
      syncNimboStatus === 'SYNCOK' && typeof tenantId === 'number' && tenantId !== defaultTenantId,
    sort: { createTime: -1 },
  });
};
