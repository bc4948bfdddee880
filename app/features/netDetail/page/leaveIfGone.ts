import { useEffect, useRef } from 'react';
import { toast } from '#/core/helpers/toast';
import { stillHere } from '#/core/stillHere';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncNetworks, syncShareNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { GONE } from '#/model/sync/unlisted';
import { failed } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { readAnew } from './readNetwork';

/** A run under way may have read the list before that. */
const renew = async (network: NetworkRecord) => {
  await syncEnd();
  await (isShared(network) ? syncShareNetworks() : syncNetworks());
};

/**
 * The user may have deleted the network on another phone, or its owner may have ended the sharing. `leave` leads to the list
 * of projects, which is then renewed.
 */
export const leaveIfGone = async (network: NetworkRecord, leave: () => void): Promise<void> => {
  const isHere = stillHere();
  // The read may have failed because another phone with the same login has just gone into another tenant.
  const ask = () => fetchNetworkKvFromNimbo(network);
  const { code = 0 } = await withTenant(network, ask, { anew: true }).catch(failed);
  if (!GONE.includes(code) || !isHere()) return;
  const { tenantId } = network;
  const isOwn = !isShared(network);
  if (!isOwn) await renew(network);
  // Its new owner goes on sharing it.
  if (network.tenantId !== tenantId) return void readAnew(network);
  if (!isHere()) return;
  const text = isOwn ? 'projectV2.isGone' : 'projectV2.noLongerShared';
  toast.showCenterTips(I18n.t(text, { name: network.networkName }), 3000);
  leave();
  if (isOwn) await renew(network);
};

/**
 * Looks whether that is so as soon as a read fails: the page's own, whose `error` this is, or one of a page that lies above it
 * and can't know why.
 */
export const useFarewell = (network: NetworkRecord, fromNimbo: boolean, error: unknown, leave: () => void): void => {
  const isAsking = useRef(false);
  const look = () => {
    if (isAsking.current) return;
    isAsking.current = true;
    void leaveIfGone(network, leave).finally(() => {
      isAsking.current = false;
    });
  };
  const latest = useRef(look);
  latest.current = look;
  useEffect(() => {
    if (fromNimbo && error) latest.current();
  }, [fromNimbo, error]);
  useEffect(() => {
    if (!fromNimbo) return;
    return queryClient.getQueryCache().subscribe((event) => {
      if (event.type !== 'updated' || event.action.type !== 'error') return;
      const { code = 0 } = event.action.error as { code?: number };
      if (isShared(network) || GONE.includes(code)) latest.current();
    });
  }, [network, fromNimbo]);
};
