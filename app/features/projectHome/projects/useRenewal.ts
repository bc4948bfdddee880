import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { useIsInFront } from '#/core/inFront';
import { I18n } from '#/core/text/I18n';
import { isAnyRestarted } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { OwnListQuery } from '#/model/sync/readOwnList';
import { isListWhole, syncNetworks, syncShareNetworks } from '#/model/sync/syncNetworks';
import { clearSyncingFlag, isSyncing, syncEnd } from '#/model/sync/syncRun';
import { demand } from '#/services/cloud/cloudCall';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { readProjects } from './projectLists';

export const OWN = 0;
export const SHARED = 1;

const SHARED_LIST_DELAY_MS = 3000;

/** Shorter than the time after which the states of projects count as unknown. */
const RENEWAL_INTERVAL_MS = 20 * 60000;

/** The interval while devices restart. A list older than this is also renewed when the user returns to it. */
const SHORT_INTERVAL_MS = 2 * 60000;

/** Once the Internet is back, devices may need this long to reach the cloud again. */
const DEVICE_RETURN_MS = 10 * 60000;

/** Whether a project is only on this phone until the cloud answers. */
const isWaiting = ({ syncNimboStatus }: NetworkRecord) => syncNimboStatus === 'NOSYNC';

const tabs = [
  {
    isEmpty: () => !readProjects().own.length,
    isWhole: () => isListWhole('own'),
    /** Whether a synchronisation has reached the cloud with everything. */
    isSettled: () => isListWhole('own') && !readProjects().own.some(isWaiting),
    /** Also waits for a synchronisation that was under way. */
    renew: async () => {
      await syncNetworks();
      await syncEnd();
      await syncShareNetworks();
    },
    checkCloud: async () => {
      const { groupList } = await demand<{ groupList: object[] }>({
        via: 'direct',
        method: 'POST',
        route: Urls.nimboPath.networkList,
        data: { ovra: true, perPage: 1 } satisfies OwnListQuery,
      });
      // The synchronisation has failed, but now the cloud answers.
      if (groupList?.length && !readProjects().own.length) await syncNetworks();
    },
  },
  {
    isEmpty: () => !readProjects().shared.length,
    isWhole: () => isListWhole('shared'),
    isSettled: () => isListWhole('shared'),
    /** Puts off the synchronisation of own projects, which may take long. */
    renew: async () => {
      const wasSyncing = isSyncing();
      clearSyncingFlag();
      await syncShareNetworks();
      if (wasSyncing) void syncNetworks();
    },
    checkCloud: async () => {
      const { success, msg } = await getShareNetworkList();
      if (!success) throw new Error(msg);
    },
  },
] as const;

/**
 * Reads the projects of a tab from the cloud again: when the user comes to the tab or pulls it down, when the Internet
 * is back, and at intervals, which are short as long as the list is incomplete. Returns how that went. A synchronisation
 * doesn't report failures, so if the tab stays empty, the cloud is asked whether it answers. `hasInternet`: undefined
 * until it is known.
 */
export const useRenewal = (activeTab: typeof OWN | typeof SHARED, isLoggedIn: boolean, hasInternet?: boolean) => {
  const [renewing, setRenewing] = useState<number[]>([]);
  const [failures, setFailures] = useState<unknown[]>([]);
  /** The lists have been read, so an empty one is really empty. */
  const [isRead, setRead] = useState(false);
  const [isPulled, setPulled] = useState(false);
  /** Stands in place of the shared projects for a moment while they are read; empty otherwise. */
  const [showLoadingPortText, setShowLoadingPortText] = useState('');
  const renewedAt = useRef(0);
  // The phone often uses the Internet of a project, whose devices seem to be offline until the list is renewed.
  const latestInternet = useRef(hasInternet);
  /**
   * Reads the open tab's projects again. That doesn't report failures: if the list stays empty, also checks whether the
   * cloud answers. `isByUser`: the user has pulled the list down. Then always checks it, and tells him of a failure.
   */
  const renew = async (isByUser = false) => {
    renewedAt.current = Date.now();
    const tab = tabs[activeTab];
    setRenewing((current) => [...current, activeTab]);
    const hadInternet = latestInternet.current;
    await tab.renew();
    // The Internet has come back meanwhile, perhaps too late for this renewal.
    if (!hadInternet && latestInternet.current && !tab.isSettled()) await tab.renew();
    const failure =
      isByUser || tab.isEmpty()
        ? await tab.checkCloud().then(
            () => undefined,
            (error) => error,
          )
        : undefined;
    setFailures((current) => Object.assign([...current], { [activeTab]: failure }));
    if (!failure) setRead(true);
    setRenewing((current) => current.filter((_, index) => index !== current.indexOf(activeTab)));
    if (failure && isByUser && !tab.isEmpty()) toast.showCenterTips(I18n.t('projectV2.notRead'));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each arrival on a tab renews it once
  useLayoutEffect(() => {
    if (!isLoggedIn) return;
    const renewal = renew();
    if (activeTab !== SHARED) return;
    const showList = () => setShowLoadingPortText('');
    setShowLoadingPortText(I18n.t('projectV2.requestData'));
    const timer = setTimeout(showList, SHARED_LIST_DELAY_MS);
    void renewal.then(showList);
    return () => {
      clearTimeout(timer);
      showList();
    };
  }, [activeTab, isLoggedIn]);
  const isFocused = useIsInFront();
  const returnedAt = useRef(-DEVICE_RETURN_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each return
  useEffect(() => {
    const isBack = hasInternet && latestInternet.current === false;
    if (isBack) returnedAt.current = Date.now();
    latestInternet.current = hasInternet;
    // It may also have been missing just before the first check, while the list was read.
    if (isLoggedIn && (isBack || (hasInternet && !tabs[activeTab].isSettled()))) void renew();
  }, [hasInternet]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is renewed depends on the tab only
  useEffect(() => {
    if (!isLoggedIn || !isFocused) return;
    if (Date.now() - renewedAt.current > SHORT_INTERVAL_MS) void renew();
    const timer = setInterval(() => {
      const isReturning = Date.now() - returnedAt.current < DEVICE_RETURN_MS;
      const isOld = Date.now() - renewedAt.current >= RENEWAL_INTERVAL_MS;
      if (isReturning || isAnyRestarted() || isOld || !tabs[activeTab].isWhole()) void renew();
    }, SHORT_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [activeTab, isLoggedIn, isFocused]);
  const pull = async () => {
    setPulled(true);
    await renew(true);
    setPulled(false);
  };
  const isRenewing = renewing.includes(activeTab);
  return {
    isRenewing,
    isEmpty: tabs[activeTab].isEmpty,
    /** The cloud returned only a part of the list, or nothing. */
    isPart: isLoggedIn && !isRenewing && !isSyncing() && !tabs[activeTab].isWhole(),
    showLoadingPortText,
    failure: failures[activeTab],
    isRead,
    isPulled,
    pull,
  };
};
