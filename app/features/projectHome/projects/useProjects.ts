import { useEffect, useMemo, useState } from 'react';
import { shallowEqual, useSelector } from 'react-redux';
import { afterDrawing } from '#/core/helpers/time';
import type { StoreState } from '#/core/store/types';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { legacyBridges } from './legacyBridges';
import { headOfLastRun, saveHead } from './projectHead';
import { readProjects } from './projectLists';

/** A synchronisation changes thousands of records in many steps. */
const MIN_INTERVAL_MS = 150;

/** The rows say how long ago they were synchronised. */
const MAX_INTERVAL_MS = 60000;

/**
 * Returns a number that grows whenever the list of projects has to be drawn again: after changes of the records, but
 * not too often, and from time to time without any.
 */
const useVersion = () => {
  const [version, setVersion] = useState(0);
  useEffect(() => {
    let renewedAt = Number.NEGATIVE_INFINITY;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let endWaiting = () => {};
    const renew = () => {
      renewedAt = performance.now();
      timer = undefined;
      setVersion((currentVersion) => currentVersion + 1);
    };
    const change = () => {
      if (timer) return;
      // A press may change a record. What it opens is drawn first.
      const renewLater = () => {
        endWaiting = afterDrawing(renew);
      };
      timer = setTimeout(renewLater, Math.max(renewedAt + MIN_INTERVAL_MS - performance.now(), 0));
    };
    const sources = [networkStore.addListener('change', change), legacyBridges.addListener('change', change)];
    const clock = setInterval(change, MAX_INTERVAL_MS);
    return () => {
      clearInterval(clock);
      clearTimeout(timer);
      endWaiting();
      for (const source of sources) source.remove();
    };
  }, []);
  return version;
};

/** From then on, the list shows the networks themselves, also if it is closed and opened again. */
let areNetworksRead = false;

/**
 * Returns the user's own projects and those that others share with him, as the phone knows them now. Until the records
 * are loaded, the first rows that the last run has stored stand for his own.
 */
export const useProjects = () => {
  const version = useVersion();
  const [isLoaded, setLoaded] = useState(areNetworksRead);
  const login = useSelector(
    ({ app: { nimboAuth, defaultTenantId, owner } }: StoreState) => ({ nimboAuth, defaultTenantId, owner }),
    shallowEqual,
  );
  useEffect(() => {
    void networkStore.loading.then(() => {
      areNetworksRead = true;
      setLoaded(true);
    });
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the records change in place
  const lists = useMemo(() => readProjects(login), [version, isLoaded, login]);
  const owner = getOwner(login);
  // Waits until the records are stored: the application may end while thousands are being written.
  useEffect(() => {
    if (!isLoaded) return;
    let isLatest = true;
    void networkStore.flushed().then(() => isLatest && saveHead(owner, lists.own));
    return () => {
      isLatest = false;
    };
  }, [isLoaded, owner, lists]);
  // Signing out closes the list, whose names must not stay stored.
  useEffect(() => () => saveHead(getOwner(), readProjects().own), []);
  const lastHead = headOfLastRun();
  const storedHead = !isLoaded && lastHead?.owner === owner ? lastHead : undefined;
  const ownProjects = storedHead?.rows ?? lists.own;
  return {
    own: ownProjects,
    ownCount: storedHead?.count ?? ownProjects.length,
    shared: lists.shared,
    version,
    isLoaded,
    account: login.nimboAuth?.account,
    isLoggedIn: !!login.nimboAuth,
  };
};
