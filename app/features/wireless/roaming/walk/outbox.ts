import { commonDelay } from '#/core/helpers/time';

type Send = () => Promise<{ code: number }>;
type Letter = { send: Send; hasArrived: Promise<boolean> };

const TRIES = 3;

/** Uploads to the service. `pause`: milliseconds before a failed upload is repeated. */
export const createOutbox = (pause: number) => {
  const letters = new Map<string, Letter>();
  const deliver = async (send: Send, isWanted = () => true) => {
    for (let tries = 0; tries < TRIES && isWanted(); tries++) {
      if ((await send()).code === 0) return true;
      await commonDelay(pause);
    }
    return false;
  };
  return {
    /** Replaces an earlier upload of the same name, which isn't repeated any more. */
    post: (name: string, send: Send) => {
      const isLatest = () => (letters.get(name)?.send ?? send) === send;
      letters.delete(name);
      letters.set(name, { send, hasArrived: deliver(send, isLatest) });
    },
    /** Repeats the uploads that have not arrived, then sends `last`. */
    finish: async (last: Send): Promise<boolean> => {
      const again = async ({ send, hasArrived }: Letter) => (await hasArrived) || deliver(send);
      await Promise.all([...letters.values()].map(again));
      return deliver(last);
    },
  };
};
