import { Refused } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { isFollowed } from '#/model/share/isFollowed';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sendNetToOther } from '#/services/cloud/networkSharing';

/** The progress of a hand-over. Keep it as long as the form is open. */
export type HandOver = ChangeProgress & {
  /** The address behind the receiver's QR code, if the cloud has said it. */
  qrCodeUrl?: string;
};

/** Explains a refusal: after an earlier hand-over, the network may no longer be the user's. */
const explain = async (network: NetworkRecord, refusal: unknown): Promise<never> => {
  const isGone = refusal instanceof Refused && (await isFollowed(network).catch(() => false));
  throw isGone ? new Error(I18n.t('projectV2.onlyShareSelfNet')) : refusal;
};

/** Hands one of the user's own networks over to another account. Fails with a text for the user. */
export const handOver = async (network: NetworkRecord, account: string, progress: HandOver): Promise<HandOver> => {
  const send = async () => {
    const reply = await atCloud(network, (groupId) => sendNetToOther({ groupId, account })).catch((error) =>
      explain(network, error),
    );
    progress.qrCodeUrl = (reply as HandOver).qrCodeUrl;
  };
  await runSteps(progress, account, async () => {
    // After a hand-over, the user still follows the network. If he already did before, or that can't be read, it proves
    // nothing.
    const isGone = await isFollowed(network).catch(() => true);
    return [{ run: send, isDone: async () => !isGone && isFollowed(network) }];
  });
  return progress;
};
