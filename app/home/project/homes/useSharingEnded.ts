import { useEffect, useRef } from 'react';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Tells the user when a home is no longer shared with him: the page then shows another one. */
export const useSharingEnded = (home: NetworkRecord | undefined, homes: NetworkRecord[], account: string) => {
  const lastShown = useRef({ home, account });
  useEffect(() => {
    const { home: homeBefore, account: accountBefore } = lastShown.current;
    lastShown.current = { home, account };
    if (!homeBefore || !account || accountBefore !== account || !isShared(homeBefore)) return;
    if (homes.some(({ lnid }) => lnid === homeBefore.lnid)) return;
    toast.showCenterTips(I18n.t('projectV2.noLongerShared', { name: homeBefore.networkName }), 4000);
  }, [home, homes, account]);
};
