import { useEffect, useRef } from 'react';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Tells the user when a home is no longer shared with him: the page then shows another one. */
export const useSharingEnded = (home: NetworkRecord | undefined, homes: NetworkRecord[], account: string) => {
  const last = useRef({ home, account });
  useEffect(() => {
    const { home: before, account: user } = last.current;
    last.current = { home, account };
    if (!before || !account || user !== account || !isShared(before)) return;
    if (homes.some(({ lnid }) => lnid === before.lnid)) return;
    toast.showCenterTips(I18n.t('projectV2.noLongerShared', { name: before.networkName }), 4000);
  }, [home, homes, account]);
};
