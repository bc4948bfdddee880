import { useIsFocused } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useState } from 'react';
import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { syncNetworks, syncShareNetworks } from '#/model/sync/syncNetworks';
import { clearSyncingFlag, isSyncing, syncEnd } from '#/model/sync/syncRun';
import { demand } from '#/services/cloud/cloudCall';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { readProjects } from './projectLists';

export const OWN = 0;
export const SHARED = 1;

/** How long the shared tab keeps back what the phone knows of it, in milliseconds. */
const PATIENCE = 3000;

/** How often the list is renewed while somebody looks at it, in milliseconds: before its states count as unknown. */
const AGAIN = 20 * 60000;

const tabs = [
  {
    isEmpty: () => !readProjects().own.length,
    /** Ends when the synchronisation has, whoever began it. */
    renew: async () => {
      await syncNetworks();
      await syncEnd();
      await syncShareNetworks();
    },
    ask: () =>
      demand({ via: 'direct', method: 'POST', route: Urls.nimboPath.networkList, data: { ovra: true, perPage: 1 } }),
  },
  {
    isEmpty: () => !readProjects().shared.length,
    /** Does not wait for a long list of own ones, which is taken up again afterwards. */
    renew: async () => {
      const wasSyncing = isSyncing();
      clearSyncingFlag();
      await syncShareNetworks();
      if (wasSyncing) void syncNetworks();
    },
    ask: async () => {
      const { success, msg } = await getShareNetworkList();
      if (!success) throw new Error(msg);
    },
  },
] as const;

/**
 * Brings a tab up to date when one comes to it, and when it is asked for. A synchronisation keeps its failures to itself,
 * so where it leaves a tab empty the cloud is asked whether it answers at all.
 */
export const useRenewal = (activeTab: typeof OWN | typeof SHARED, isLoggedIn: boolean) => {
  const [renewing, setRenewing] = useState<number[]>([]);
  const [failures, setFailures] = useState<unknown[]>([]);
  /** The lists have been read since the user came to them: an empty one is empty. */
  const [isRead, setRead] = useState(false);
  const [isPulled, setPulled] = useState(false);
  const [showLoadingPortText, setShowLoadingPortText] = useState('');
  const renew = async (isWanted = false) => {
    const tab = tabs[activeTab];
    setRenewing((now) => [...now, activeTab]);
    await tab.renew();
    const failure =
      isWanted || tab.isEmpty()
        ? await tab.ask().then(
            () => undefined,
            (error) => error,
          )
        : undefined;
    setFailures((now) => Object.assign([...now], { [activeTab]: failure }));
    if (!failure) setRead(true);
    setRenewing((now) => now.filter((_, at) => at !== now.indexOf(activeTab)));
    if (failure && isWanted && !tab.isEmpty()) toast.showCenterTips(I18n.t('projectV2.notRead'));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each arrival on a tab renews it once
  useLayoutEffect(() => {
    if (!isLoggedIn) return;
    const renewed = renew();
    if (activeTab !== SHARED) return;
    const showList = () => setShowLoadingPortText('');
    setShowLoadingPortText(I18n.t('projectV2.requestData'));
    const timer = setTimeout(showList, PATIENCE);
    void renewed.then(showList);
    return () => {
      clearTimeout(timer);
      showList();
    };
  }, [activeTab, isLoggedIn]);
  const isFocused = useIsFocused();
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is renewed depends on the tab only
  useEffect(() => {
    if (!isLoggedIn || !isFocused) return;
    const timer = setInterval(() => void renew(), AGAIN);
    return () => clearInterval(timer);
  }, [activeTab, isLoggedIn, isFocused]);
  const pull = async () => {
    setPulled(true);
    await renew(true);
    setPulled(false);
  };
  return {
    isRenewing: renewing.includes(activeTab),
    showLoadingPortText,
    failure: failures[activeTab],
    isRead,
    isPulled,
    pull,
  };
};
