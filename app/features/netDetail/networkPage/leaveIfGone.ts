import { useEffect, useRef } from 'react';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncListOf } from '#/model/sync/syncNetworks';
import { isGoneInCloud, NETWORK_GONE_CODES } from '#/model/sync/unlisted';
import { onRefusal } from '#/services/cloud/cloudCall';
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
 * Leaves the page as soon as the cloud no longer has the network. Asks the cloud after each failed read of the page
 * (`error`). If the network is another user's, also asks after any other page's failed read, and after any request
 * that the cloud refuses because a network is gone. On site (not `fromNimbo`), does nothing.
 */
export const useLeaveIfGone = (network: NetworkRecord, fromNimbo: boolean, error: unknown, leave: () => void): void => {
  const state = useRef({ isOpen: false, isChecking: false, hasFailed: false }).current;
  const check = async () => {
    state.hasFailed = true;
    if (state.isChecking) return;
    state.isChecking = true;
    // If something fails during a check, the network may have gone after it: check again.
    for (let isGone = false; state.hasFailed && state.isOpen && !isGone; ) {
      state.hasFailed = false;
      isGone = await leaveIfGone(network, leave, () => state.isOpen);
    }
    state.isChecking = false;
  };
  const latestCheck = useRef(check);
  latestCheck.current = check;
  useEffect(() => {
    state.isOpen = true;
    return () => {
      state.isOpen = false;
    };
  }, [state]);
  useEffect(() => {
    if (fromNimbo && error) void latestCheck.current();
  }, [fromNimbo, error]);
  useEffect(() => {
    if (!fromNimbo) return;
    const refusals = onRefusal((code) => {
      if (NETWORK_GONE_CODES.includes(code) && isShared(network)) void latestCheck.current();
    });
    const stopListening = queryClient.getQueryCache().subscribe((event) => {
      if (event.type === 'updated' && event.action.type === 'error' && isShared(network)) void latestCheck.current();
    });
    return () => {
      refusals.remove();
      stopListening();
    };
  }, [network, fromNimbo]);
};
