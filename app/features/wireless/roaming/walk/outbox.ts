import { commonDelay } from '#/core/helpers/time';

type Send = () => Promise<{ code: number }>;
type Upload = { send: Send; hasArrived: Promise<boolean> };

const TRIES = 3;

/**
 * Creates an outbox, which uploads data and tries again if that fails. `retryDelay`: milliseconds before the next try.
 */
export const createOutbox = (retryDelay: number) => {
  const uploads = new Map<string, Upload>();
  /** Tries a few times. Returns whether the upload has arrived. */
  const deliver = async (send: Send, isReplaced = () => false) => {
    for (let tries = 0; tries < TRIES && !isReplaced(); tries++) {
      if ((await send()).code === 0) return true;
      await commonDelay(retryDelay);
    }
    return false;
  };
  return {
    /** Begins an upload. It replaces an earlier one of the same name, which isn't tried again. */
    post: (name: string, send: Send) => {
      const isReplaced = () => uploads.has(name) && uploads.get(name)?.send !== send;
      uploads.delete(name);
      uploads.set(name, { send, hasArrived: deliver(send, isReplaced) });
    },
    /** Repeats the uploads that have not arrived, then runs `sendLast`. Returns whether that has arrived. */
    finish: async (sendLast: Send): Promise<boolean> => {
      const repeatIfLost = async ({ send, hasArrived }: Upload) => (await hasArrived) || deliver(send);
      await Promise.all([...uploads.values()].map(repeatIfLost));
      return deliver(sendLast);
    },
  };
};
