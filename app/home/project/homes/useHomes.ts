import { useEffect, useState } from 'react';
import { Urls } from '#/core/constants/Urls';
import { useRead } from '#/core/useRead';
import { releaseSynced } from '#/features/account';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import type { OwnListQuery } from '#/model/sync/readOwnList';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { demand } from '#/services/cloud/cloudCall';
import { isInCloud, readHomes } from './readHomes';

/** A synchronisation changes the records in many steps, which the page shows together. */
const RENEWAL_DELAY_MS = 150;

/** For homes that are not in the cloud yet: a phone isn't told when its Wi-Fi gets Internet. */
const RETRY_INTERVAL_MS = 60000;

/** Returns the ids of the networks that have never been sent to the cloud, as one text. */
const unsentIds = () =>
  networkStore
    .queryNetwork({ filter: ({ syncNimboStatus }) => syncNimboStatus === 'NOSYNC' })
    .map(({ lnid }) => lnid)
    .join();

/**
 * Returns the homes that are stored on the phone, and renews them when they change. Sends a new one to the cloud at
 * once.
 */
const useKnownHomes = (account: string) => {
  const [homes, setHomes] = useState<NetworkRecord[]>(() => (account ? readHomes() : []));
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let lastUnsentIds = unsentIds();
    const renew = () => {
      timer = undefined;
      setHomes(account ? readHomes() : []);
      // A home that the cloud refuses isn't sent again at each change.
      const newUnsentIds = unsentIds();
      if (newUnsentIds && newUnsentIds !== lastUnsentIds) void syncEnd().then(() => syncNetworks());
      lastUnsentIds = newUnsentIds;
    };
    const scheduleRenewal = () => {
      timer ??= setTimeout(renew, RENEWAL_DELAY_MS);
    };
    void networkStore.loading.then(renew);
    const listener = networkStore.addListener('change', scheduleRenewal);
    return () => {
      clearTimeout(timer);
      listener.remove();
    };
  }, [account]);
  return homes;
};

/** Synchronises the homes. This hides failures, so if no home is found, asks the cloud whether it answers. */
const readFromCloud = async () => {
  await syncNetworks();
  await syncEnd();
  const data: OwnListQuery = { ovra: true, perPage: 1 };
  if (!readHomes().length) await demand({ via: 'direct', method: 'POST', route: Urls.nimboPath.networkList, data });
  return {};
};

/** Deletes the homes after a sign-out, even if it was interrupted. */
const useDeletionAfterSignOut = (account: string) =>
  useEffect(() => {
    if (!account) void releaseSynced();
  }, [account]);

export const homesKey = (...account: string[]) => ['homes', ...account];

/**
 * Returns the user's homes, and `homesQuery`, the read that keeps them up to date. Without an account, there are none:
 * those on the phone are deleted.
 */
export const useHomes = (account: string) => {
  useDeletionAfterSignOut(account);
  const homes = useKnownHomes(account);
  const isAnyMissingInCloud = !!unsentIds() || !homes.every(isInCloud);
  return {
    homes,
    homesQuery: useRead(
      homesKey(account),
      async () => (account ? readFromCloud() : {}),
      isAnyMissingInCloud ? RETRY_INTERVAL_MS : undefined,
    ),
  };
};
