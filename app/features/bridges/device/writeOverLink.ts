import { Canceled } from '#/core/Canceled';
import { poll } from '#/core/helpers/poll';
import { isSilent } from '#/services/device/bridges/bridgeCall';

/** So long bridges may need until they find each other again. */
const AWAY = 60000;

/**
 * Writes what may break a link off, and the answer with it. Without an answer the bridge is asked, as soon as it can be,
 * whether it has taken the change; fails when it has not.
 */
export const writeOverLink = async (write: () => Promise<unknown>, isTaken: () => Promise<boolean>): Promise<void> => {
  const look = () =>
    isTaken().catch((error) => {
      if (error instanceof Canceled) throw error;
      return undefined;
    });
  try {
    await write();
  } catch (error) {
    if (!isSilent(error)) throw error;
    const until = Date.now() + AWAY;
    if (!(await poll(look, (answer) => answer !== undefined, { every: 3000, until }))) throw error;
  }
};
