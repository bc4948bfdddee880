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

const unsentNetworks = () =>
  networkStore
    .queryNetwork({ filter: ({ syncNimboStatus }) => syncNimboStatus === 'NOSYNC' })
    .map(({ lnid }) => lnid)
    .join();

/** Returns the homes that the phone knows. Sends a new one to the cloud at once. */
const useKnownHomes = (account: string) => {
  const [homes, setHomes] = useState<NetworkRecord[]>(() => (account ? readHomes() : []));
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let sent = unsentNetworks();
    const renew = () => {
      timer = undefined;
      setHomes(account ? readHomes() : []);
      // A home that the cloud refuses isn't sent again at each change.
      const current = unsentNetworks();
      if (current && current !== sent) void syncEnd().then(() => syncNetworks());
      sent = current;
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
const useReleased = (account: string) =>
  useEffect(() => {
    if (!account) void releaseSynced();
  }, [account]);

export const homesKey = (...account: string[]) => ['homes', ...account];

/** `list`: the read that keeps the homes up to date. Without an account there are none. */
export const useHomes = (account: string) => {
  useReleased(account);
  const homes = useKnownHomes(account);
  const isOneMissing = !!unsentNetworks() || !homes.every(isInCloud);
  return {
    homes,
    list: useRead(
      homesKey(account),
      async () => (account ? readFromCloud() : {}),
      isOneMissing ? RETRY_INTERVAL_MS : undefined,
    ),
  };
};
