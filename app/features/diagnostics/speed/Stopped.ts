/** The user has left, or called it off: nobody is told of it. */
export class Stopped extends Error {}

export const checkStop = (signal: AbortSignal) => {
  if (signal.aborted) throw new Stopped();
};
