/** The user has left or cancelled the test, so no error is shown. */
export class Stopped extends Error {}

export const checkStop = (signal: AbortSignal) => {
  if (signal.aborted) throw new Stopped();
};
