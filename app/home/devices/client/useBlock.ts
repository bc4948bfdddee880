/*
 * Changes the block state of several clients and then brings the cached lists up to date.
 * `useBlock` runs `setBlockedForAll` as a write under the key of the filters, and what the write
 * returns reaches `onDone`.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { queryClient } from '#/core/useRead';
import { setBlocked } from '#/model/clients/blackList';
import { entryOf, type MacEntry } from '#/model/clients/staFilter';
import { clientsKey, staFilterKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { showOffline } from '../../guard/useGuarded';

/** Blocks all the clients, or lets them in again. */
export const setBlockedForAll = async (network: NetworkRecord, clients: MacEntry[], isBlocked: boolean) => {
  // Sends one change at a time. If one throws, the loop ends: earlier clients stay changed, later
  // ones aren't sent.
  for (const { mac, name } of clients) {
    await ensureSuccess(setBlocked(network, true, entryOf(mac, name), isBlocked));
  }
};

/** Takes clients off the home's Wi-Fi, or lets them in again. */
export const useBlock = (network: NetworkRecord, onDone: (isBlocked: boolean) => void) =>
  useWrite(
    async (clients: MacEntry[], isBlocked: boolean) => {
      await setBlockedForAll(network, clients, isBlocked);
      if (isBlocked) for (const { mac } of clients) showOffline(network, mac);
      // Not awaited, so the write doesn't wait for the clients to be read again.
      void queryClient.invalidateQueries({ queryKey: clientsKey(network) });
      return isBlocked;
    },
    staFilterKey(network),
    onDone,
  );
