import { Canceled } from '#/core/changes/Canceled';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { sessionEnded } from '#/services/device/DeviceError';

const MAX_LINK_BREAK_MS = 60000;

/**
 * Writes what may break a link off, and the answer with it. Without an answer the bridge is asked, as soon as it can be,
 * whether it has taken the change. Fails when it has not, and as `Unanswered` when it can't be asked in time.
 */
export const writeOverLink = async (write: () => Promise<unknown>, isTaken: () => Promise<boolean>): Promise<void> => {
  const look = () =>
    isTaken().catch((error) => {
      // Who did this within a session does it again with a new one.
      if (error instanceof Canceled || sessionEnded(error)) throw error;
      return undefined;
    });
  try {
    await ensureSuccess(write());
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error;
    const until = Date.now() + MAX_LINK_BREAK_MS;
    const answer = await poll(look, (one) => one !== undefined, { every: 3000, until });
    if (answer === undefined) throw new Unanswered();
    if (!answer) throw new Error(error.message);
  }
};
