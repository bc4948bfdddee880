import { Canceled } from '#/core/changes/Canceled';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { hasSessionEnded } from '#/services/device/DeviceError';

const MAX_LINK_BREAK_MS = 60000;

/**
 * Makes a change that may interrupt the radio link to the bridge, so that no answer comes. Then asks with `isTaken`
 * whether the bridge has the change, until it answers again. Throws if it doesn't have it, and `Unanswered` if it
 * doesn't answer in time.
 */
export const writeOverLink = async (write: () => Promise<unknown>, isTaken: () => Promise<boolean>): Promise<void> => {
  const checkChange = () =>
    isTaken().catch((error) => {
      // `atBridge` signs in again and repeats the whole change.
      if (error instanceof Canceled || hasSessionEnded(error)) throw error;
      return undefined;
    });
  try {
    await ensureSuccess(write());
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error;
    const until = Date.now() + MAX_LINK_BREAK_MS;
    const answer = await poll(checkChange, (isTakenNow) => isTakenNow !== undefined, { every: 3000, until });
    if (answer === undefined) throw new Unanswered();
    if (!answer) throw new Error(error.message);
  }
};
