import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { importShareNet } from '#/model/share/importShareNet';
import { clipboard } from '#/platform/clipboard';
import { callInTenant } from '#/services/cloud/tenants';

/** Takes the offer of a network from the clipboard. */
export const clearOffer = async (): Promise<void> => {
  await clipboard.setString('').catch(() => {});
  store.dispatch(appActions.setClipboard(''));
};

/** Takes up the network that the clipboard offers. The offer stays there until the cloud has answered. Never fails. */
export const acceptShare = async (shareCode: string): ReturnType<typeof importShareNet> => {
  const reply = await callInTenant({}, () => importShareNet(shareCode));
  if (reply.code !== undefined) await clearOffer();
  return reply;
};
