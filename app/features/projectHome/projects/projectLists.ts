import { store } from '#/core/store/store';
import type { AppSlice } from '#/core/store/types';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { legacyBridges } from './legacyBridges';

type Login = Pick<AppSlice, 'nimboAuth' | 'defaultTenantId' | 'owner'>;

/** Projects that wait for the cloud come first, then the newest. */
const byUrgency = (a: NetworkRecord, b: NetworkRecord) =>
  Number(b.syncNimboStatus !== 'SYNCOK') - Number(a.syncNimboStatus !== 'SYNCOK') ||
  (b.createTime ?? 0) - (a.createTime ?? 0);

/**
 * Returns the projects of both tabs. The user's own ones stay after his login has ended, because they work on site
 * without it. Those of earlier users are hidden.
 */
export const readProjects = (login: Login = store.getState().app) => {
  const { nimboAuth } = login;
  const isOwn = isOwnedBy(getOwner(login));
  const ownProjects: NetworkRecord[] = [];
  const shared: NetworkRecord[] = [];
  for (const network of networkStore.queryNetwork()) {
    if (network.syncNimboStatus === 'DELETE' || !isOwn(network)) continue;
    if (!isShared(network, login)) ownProjects.push(network);
    else if (nimboAuth) shared.push(network);
  }
  return { own: [...ownProjects.sort(byUrgency), ...legacyBridges.list()], shared: shared.sort(byUrgency) };
};
