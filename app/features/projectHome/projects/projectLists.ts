import { store } from '#/core/store/store';
import type { AppSlice } from '#/core/store/types';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { legacyBridges } from './legacyBridges';

type Login = Pick<AppSlice, 'nimboAuth' | 'defaultTenantId' | 'owner'>;

/** What waits for the cloud stands above the rest, and the newest on top. */
const byUrgency = (a: NetworkRecord, b: NetworkRecord) =>
  Number(b.syncNimboStatus !== 'SYNCOK') - Number(a.syncNimboStatus !== 'SYNCOK') ||
  (b.createTime ?? 0) - (a.createTime ?? 0);

/**
 * The projects of both tabs. A login that has run out leaves its networks in sight: on site they work without it. Those
 * of earlier users stay hidden.
 */
export const readProjects = (login: Login = store.getState().app) => {
  const { nimboAuth } = login;
  const isOwn = isOwnedBy(getOwner(login));
  const own: NetworkRecord[] = [];
  const shared: NetworkRecord[] = [];
  for (const network of networkStore.queryNetwork()) {
    if (network.syncNimboStatus === 'DELETE' || !isOwn(network)) continue;
    if (!isShared(network, login)) own.push(network);
    else if (nimboAuth) shared.push(network);
  }
  return { own: [...own.sort(byUrgency), ...legacyBridges.list()], shared: shared.sort(byUrgency) };
};
