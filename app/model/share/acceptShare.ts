import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { appActions } from '#/core/store/actions';
import type { ShareOffer } from '#/core/store/shareMessage';
import { store } from '#/core/store/store';
import { importShareNet } from '#/model/share/importShareNet';
import { networkStore } from '#/model/store/networkStore';
import { clipboard } from '#/platform/clipboard';
import { demandList, failed } from '#/services/cloud/cloudCall';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { withTenant } from '#/services/cloud/tenants';

type Offer = Omit<ShareOffer, 'accountName'>;

/** Removes the offer of a network from the clipboard, unless the user has copied something else since. */
export const clearOffer = async (shareCode = ''): Promise<void> => {
  const text = await clipboard.getString().catch(() => '');
  if (text.includes(shareCode)) await clipboard.setString('').catch(() => {});
  store.dispatch(appActions.setClipboard(''));
};

/** Whether the network is among the shared ones now. One that the phone knew before may have the same name. */
const isAccepted = async ({ networkName }: Offer, knownIds: Set<number | undefined>) => {
  const { groups } = await withTenant({}, () => ensureSuccess(getShareNetworkList()));
  return demandList(groups).some(({ groupId, groupName }) => groupName === networkName && !knownIds.has(groupId));
};

/**
 * Accepts the network that the clipboard offers. The offer stays there until that has succeeded: a refusal may only
 * mean that the cloud is busy. Never fails.
 */
export const acceptShare = async (offer: Offer): ReturnType<typeof importShareNet> => {
  const { shareCode } = offer;
  const knownIds = new Set(networkStore.queryNetwork().map(({ nimboGroupId }) => nimboGroupId));
  try {
    await writeAndVerify(
      () => withTenant({}, () => ensureSuccess(importShareNet(shareCode))),
      () => isAccepted(offer, knownIds),
    );
  } catch (error) {
    return failed(error);
  }
  await clearOffer(shareCode);
  return { success: true, msg: '' };
};
