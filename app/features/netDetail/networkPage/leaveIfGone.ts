import { useEffect } from 'react';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncListOf } from '#/model/sync/syncNetworks';
import { isGoneInCloud } from '#/model/sync/unlisted';
import { readAnew } from './readNetwork';

/**
 * Asks the cloud whether the network is gone. If so, tells the user, leaves the page and returns true. The user may
 * have deleted the network on another phone, or its owner may have ended the sharing. `isOpen`: returns whether the
 * page is still open.
 */
export const leaveIfGone = async (network: NetworkRecord, leave: () => void, isOpen = () => true): Promise<boolean> => {
  const oldTenantId = network.tenantId;
  const isOwn = !isShared(network);
  if (!(await isGoneInCloud(network)) || !isOpen()) return false;
  if (!isOwn) await syncListOf(network);
  // A synchronisation has updated `network`: it has a new owner, who still shares it.
  if (network.tenantId !== oldTenantId) {
    void readAnew(network);
    return false;
  }
  if (!isOpen()) return false;
  // Close the error messages that this has caused. Not for the user's own network: he may have handed it over, and be
  // reading the message about that.
  if (isOwn) overlays.cancelQuestions();
  else overlays.closeMessages();
  const text = isOwn ? 'projectV2.isGone' : 'projectV2.noLongerShared';
  toast.showCenterTips(I18n.t(text, { name: network.networkName }), 3000);
  leave();
  if (isOwn) await syncListOf(network);
  return true;
};

/**
 * Leaves the page if the cloud no longer has the network. Asks the cloud after each failed read of the page (`error`).
 * On site (not `fromNimbo`), does nothing.
 */
export const useLeaveIfGone = (network: NetworkRecord, fromNimbo: boolean, error: unknown, leave: () => void): void => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each failed read
  useEffect(() => {
    if (!fromNimbo || !error) return;
    let isOpen = true;
    void leaveIfGone(network, leave, () => isOpen);
    return () => {
      isOpen = false;
    };
  }, [error]);
};
