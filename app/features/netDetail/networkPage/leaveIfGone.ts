import { useEffect, useRef } from 'react';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncListOf } from '#/model/sync/syncNetworks';
import { GONE } from '#/model/sync/unlisted';
import { failed, onRefusal } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { readAnew } from './readNetwork';

/**
 * The user may have deleted the network on another phone, or its owner may have ended the sharing. `leave` leads to the list
 * of projects, which is then renewed. Gives whether that was so.
 */
export const leaveIfGone = async (network: NetworkRecord, leave: () => void, isOpen = () => true): Promise<boolean> => {
  // The read may have failed because another phone with the same login has just gone into another tenant.
  const ask = () => fetchNetworkKvFromNimbo(network);
  const { code = 0 } = await withTenant(network, ask, { anew: true }).catch(failed);
  if (!GONE.includes(code) || !isOpen()) return false;
  const { tenantId } = network;
  const isOwn = !isShared(network);
  if (!isOwn) await syncListOf(network);
  // Its new owner goes on sharing it.
  if (network.tenantId !== tenantId) {
    void readAnew(network);
    return false;
  }
  if (!isOpen()) return false;
  // Whatever was refused for this reason has said so in its own words. Who has handed his own over reads that.
  if (!isOwn) for (const { id, entry } of overlays.list()) if (entry.kind !== 'element') overlays.close(id);
  const text = isOwn ? 'projectV2.isGone' : 'projectV2.noLongerShared';
  toast.showCenterTips(I18n.t(text, { name: network.networkName }), 3000);
  leave();
  if (isOwn) await syncListOf(network);
  return true;
};

/**
 * Looks whether that is so as soon as something fails: the page's own read, whose `error` this is, one of a page that lies
 * above it and can't know why, or whatever else the cloud refuses as it does then.
 */
export const useLeaveIfGone = (network: NetworkRecord, fromNimbo: boolean, error: unknown, leave: () => void): void => {
  const state = useRef({ isOpen: false, isAsking: false, hasFailed: false }).current;
  const look = async () => {
    state.hasFailed = true;
    if (state.isAsking) return;
    state.isAsking = true;
    // What fails meanwhile may have been refused since the cloud was asked.
    for (let isGone = false; state.hasFailed && state.isOpen && !isGone; ) {
      state.hasFailed = false;
      isGone = await leaveIfGone(network, leave, () => state.isOpen);
    }
    state.isAsking = false;
  };
  const latest = useRef(look);
  latest.current = look;
  useEffect(() => {
    state.isOpen = true;
    return () => {
      state.isOpen = false;
    };
  }, [state]);
  useEffect(() => {
    if (fromNimbo && error) void latest.current();
  }, [fromNimbo, error]);
  useEffect(() => {
    if (!fromNimbo) return;
    const refusals = onRefusal((code) => {
      if (GONE.includes(code) && isShared(network)) void latest.current();
    });
    const stopListening = queryClient.getQueryCache().subscribe((event) => {
      if (event.type === 'updated' && event.action.type === 'error' && isShared(network)) void latest.current();
    });
    return () => {
      refusals.remove();
      stopListening();
    };
  }, [network, fromNimbo]);
};
