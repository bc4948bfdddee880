import { commonDelay } from '#/core/helpers/time';

type Send = () => Promise<{ code: number }>;
type Letter = { send: Send; hasArrived: Promise<boolean> };

const TRIES = 3;

/** What has to reach the service. `pause`: milliseconds before what failed is tried again. */
export const createOutbox = (pause: number) => {
  const letters = new Map<string, Letter>();
  const deliver = async (send: Send) => {
    for (let tries = 0; tries < TRIES; tries++) {
      if ((await send()).code === 0) return true;
      await commonDelay(pause);
    }
    return false;
  };
  return {
    /** Of the same name, the latest counts. */
    post: (name: string, send: Send) => {
      letters.set(name, { send, hasArrived: deliver(send) });
    },
    /** Tries once more what has not arrived, and then sends the last one. */
    finish: async (last: Send): Promise<boolean> => {
      const again = async ({ send, hasArrived }: Letter) => (await hasArrived) || deliver(send);
      await Promise.all([...letters.values()].map(again));
      return deliver(last);
    },
  };
};
