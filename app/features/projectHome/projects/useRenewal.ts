import { useEffect, useLayoutEffect, useState } from 'react';
import { toast } from '#/core/helpers/toast';
import { useIsInFront } from '#/core/inFront';
import { I18n } from '#/core/text/I18n';
import { createListTimer } from '#/model/sync/renewal';
import { isSyncing } from '#/model/sync/syncRun';
import { projectTabs, SHARED, type TabIndex } from './projectTabs';

const MAX_REQUEST_TEXT_MS = 3000;

/** Returns a text that stands in place of the shared projects for a moment while they are read; empty otherwise. */
const useRequestText = () => {
  const [text, setText] = useState('');
  /** Returns a function that removes the text early. */
  const showDuring = (renewal: Promise<void>) => {
    const hide = () => setText('');
    setText(I18n.t('projectV2.requestData'));
    const timer = setTimeout(hide, MAX_REQUEST_TEXT_MS);
    void renewal.then(hide);
    return () => {
      clearTimeout(timer);
      hide();
    };
  };
  return { text, showDuring };
};

/**
 * Renews the projects of the open tab when the user comes to it or pulls it down, and whenever they are due. Returns how
 * that went. `hasInternet`: undefined until it is known.
 */
export const useRenewal = (activeTab: TabIndex, isLoggedIn: boolean, hasInternet?: boolean) => {
  const isInFront = useIsInFront();
  const [timer] = useState(createListTimer);
  /** Each renewal under way, by its tab. */
  const [renewing, setRenewing] = useState<TabIndex[]>([]);
  /** Why the last renewal has failed, by tab. */
  const [failures, setFailures] = useState<unknown[]>([]);
  /** The lists have been read, so an empty one is really empty. */
  const [isRead, setRead] = useState(false);
  const [isPulled, setPulled] = useState(false);
  const requestText = useRequestText();
  const tab = projectTabs[activeTab];

  const renew = async (isByUser = false) => {
    setRenewing((current) => [...current, activeTab]);
    timer.noteRenewal();
    await tab.renew();
    const mayHaveFailed = isByUser || tab.isEmpty();
    const failure = mayHaveFailed ? await tab.checkCloud().catch((error) => error) : undefined;
    setFailures((current) => Object.assign([...current], { [activeTab]: failure }));
    if (!failure) setRead(true);
    setRenewing((current) => current.filter((_, index) => index !== current.indexOf(activeTab)));
    if (failure && isByUser && !tab.isEmpty()) toast.showCenterTips(I18n.t('projectV2.notRead'));
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: each arrival on a tab renews it once
  useLayoutEffect(() => {
    if (!isLoggedIn) return;
    const renewal = renew();
    if (activeTab === SHARED) return requestText.showDuring(renewal);
  }, [activeTab, isLoggedIn]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => {
    if (timer.noteInternet(hasInternet, tab.isWhole) && isLoggedIn) void renew();
  }, [hasInternet]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: what is renewed depends on the tab only
  useEffect(() => {
    if (isLoggedIn && isInFront) return timer.watch(tab.isWhole, renew);
  }, [activeTab, isLoggedIn, isInFront]);

  const pull = async () => {
    setPulled(true);
    await renew(true);
    setPulled(false);
  };

  const isRenewing = renewing.includes(activeTab);
  return {
    isRenewing,
    isEmpty: tab.isEmpty,
    /** The cloud returned only a part of the list, or nothing. */
    isPart: isLoggedIn && !isRenewing && !isSyncing() && !tab.isWhole(),
    showLoadingPortText: requestText.text,
    failure: failures[activeTab],
    isRead,
    isPulled,
    pull,
  };
};
