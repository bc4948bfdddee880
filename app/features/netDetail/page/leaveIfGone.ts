import { toast } from '#/core/helpers/toast';
import { stillHere } from '#/core/stillHere';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncNetworks, syncShareNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { GONE } from '#/model/sync/unlisted';
import { failed } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';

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
  const text = isShared(network) ? 'projectV2.noLongerShared' : 'projectV2.isGone';
  toast.showCenterTips(I18n.t(text, { name: network.networkName }), 3000);
  leave();
  // A run under way may have read the list before that.
  await syncEnd();
  await (isShared(network) ? syncShareNetworks() : syncNetworks());
};
