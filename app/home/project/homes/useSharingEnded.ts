import { useEffect, useRef } from 'react';
import { rootRoutes } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncListOf } from '#/model/sync/syncNetworks';
import { isGoneInCloud, NETWORK_GONE_CODES } from '#/model/sync/unlisted';
import { onRefusal } from '#/services/cloud/cloudCall';

/** Reads the list of shared homes again as soon as the cloud refuses something because it no longer has the home. */
const useListRenewal = (home: NetworkRecord | undefined) => {
  const latestHome = useRef(home);
  latestHome.current = home;
  useEffect(() => {
    let isChecking = false;
    const renewIfGone = async (sharedHome: NetworkRecord) => {
      isChecking = true;
      if (await isGoneInCloud(sharedHome)) await syncListOf(sharedHome);
      isChecking = false;
    };
    const refusals = onRefusal((code) => {
      const { current } = latestHome;
      if (!isChecking && NETWORK_GONE_CODES.includes(code) && current && isShared(current)) void renewIfGone(current);
    });
    return () => refusals.remove();
  }, []);
};

/**
 * Closes the pages of a home that is gone, with their questions and the error messages that this has caused. Leaves a
 * user alone who is at something else, such as his own page.
 */
const leavePagesOf = ({ lnid }: NetworkRecord) => {
  const [, ...pagesAboveTabs] = rootRoutes();
  const isItsPage = ({ params }: { params?: { network?: NetworkRecord } }) => params?.network?.lnid === lnid;
  if (pagesAboveTabs.length && !pagesAboveTabs.some(isItsPage)) return;
  overlays.closeMessages();
  navigate('HomeTabs');
};

/**
 * Tells the user at once when a home is no longer shared with him, and closes its pages: the first tab then shows
 * another home.
 */
export const useSharingEnded = (home: NetworkRecord | undefined, homes: NetworkRecord[], account: string) => {
  useListRenewal(home);
  const lastShown = useRef({ home, account });
  useEffect(() => {
    const { home: homeBefore, account: accountBefore } = lastShown.current;
    lastShown.current = { home, account };
    if (!homeBefore || !account || accountBefore !== account || !isShared(homeBefore)) return;
    if (homes.some(({ lnid }) => lnid === homeBefore.lnid)) return;
    leavePagesOf(homeBefore);
    toast.showCenterTips(I18n.t('projectV2.noLongerShared', { name: homeBefore.networkName }), 4000);
  }, [home, homes, account]);
};
