import { I18n } from '#/core/text/I18n';
import { isFollowed } from '#/model/share/isFollowed';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sendNetToOther } from '#/services/cloud/networkSharing';
import { callInTenant } from '#/services/cloud/tenants';

/**
 * Hands one of the user's own networks over to another account. Gives the address of the receiver's QR code, if the cloud
 * has said it. Fails with a text for the user.
 */
export const handOver = async (network: NetworkRecord, account: string): Promise<{ qrCodeUrl?: string }> => {
  const reply = await callInTenant<{ qrCodeUrl?: string }>(network, () =>
    sendNetToOther({ groupId: network.nimboGroupId, account }),
  );
  if (reply.success) return { qrCodeUrl: reply.qrCodeUrl };
  // The answer may have been lost, now or at an earlier try. Who hands a network over goes on looking after it.
  const isDone = await isFollowed(network);
  if (isDone) return {};
  const isUnknown = isDone === undefined && reply.code === undefined;
  throw new Error(isUnknown ? I18n.t('NetSend.unknown') : reply.msg || I18n.t('NetSend.failed'));
};
