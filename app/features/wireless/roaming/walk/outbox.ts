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
  const deliver = async (send: Send, isWanted = () => true) => {
    for (let tries = 0; tries < TRIES && isWanted(); tries++) {
      if ((await send()).code === 0) return true;
      await commonDelay(retryDelay);
    }
    return false;
  };
  return {
    /** Replaces an earlier upload of the same name, which isn't repeated any more. */
    post: (name: string, send: Send) => {
      const isLatest = () => (uploads.get(name)?.send ?? send) === send;
      uploads.delete(name);
      uploads.set(name, { send, hasArrived: deliver(send, isLatest) });
    },
    /** Repeats the uploads that have not arrived, then runs `sendLast`. */
    finish: async (sendLast: Send): Promise<boolean> => {
      const repeatIfLost = async ({ send, hasArrived }: Upload) => (await hasArrived) || deliver(send);
      await Promise.all([...uploads.values()].map(repeatIfLost));
      return deliver(sendLast);
    },
  };
};
