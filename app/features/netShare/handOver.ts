import { Refused } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { isFollowed } from '#/model/share/isFollowed';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sendNetToOther } from '#/services/cloud/networkSharing';

/** A hand-over, as far as it has come. It lasts as long as its form. */
export type HandOver = ChangeProgress & {
  /** The address behind the receiver's QR code, if the cloud has said it. */
  qrCodeUrl?: string;
};

/** The cloud has refused: an earlier hand-over may have taken the network away from the user. */
const explain = async (network: NetworkRecord, refusal: unknown): Promise<never> => {
  const isGone = refusal instanceof Refused && (await isFollowed(network).catch(() => false));
  throw isGone ? new Error(I18n.t('projectV2.onlyShareSelfNet')) : refusal;
};

/** Hands one of the user's own networks over to another account. Fails with a text for the user. */
export const handOver = async (network: NetworkRecord, account: string, begun: HandOver): Promise<HandOver> => {
  const send = async () => {
    const reply = await atCloud(network, (groupId) => sendNetToOther({ groupId, account })).catch((error) =>
      explain(network, error),
    );
    begun.qrCodeUrl = (reply as HandOver).qrCodeUrl;
  };
  await runSteps(begun, account, async () => {
    // Who hands a network over goes on looking after it. If he does so already, somebody else has it; what can't be read
    // proves nothing.
    const isGone = await isFollowed(network).catch(() => true);
    return [{ run: send, isDone: async () => !isGone && isFollowed(network) }];
  });
  return begun;
};
