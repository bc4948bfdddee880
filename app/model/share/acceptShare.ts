import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { importShareNet } from '#/model/share/importShareNet';
import { clipboard } from '#/platform/clipboard';
import { callInTenant } from '#/services/cloud/tenants';

/** Takes the offer of a network from the clipboard, unless the user has copied something else since. */
export const clearOffer = async (shareCode = ''): Promise<void> => {
  const text = await clipboard.getString().catch(() => '');
  if (text.includes(shareCode)) await clipboard.setString('').catch(() => {});
  store.dispatch(appActions.setClipboard(''));
};

/**
 * Takes up the network that the clipboard offers. The offer stays there until that has succeeded: a refusal may only mean
 * that the cloud is busy. Never fails.
 */
export const acceptShare = async (shareCode: string): ReturnType<typeof importShareNet> => {
  const reply = await callInTenant({}, () => importShareNet(shareCode));
  if (reply.success) await clearOffer(shareCode);
  return reply;
};
