/** The user cancelled a question, such as for a password. No error is shown for it. */
export class Canceled extends Error {
  constructor() {
    super('User canceled.');
  }
}

/** Returns whether a cancelled question caused the error, also a wrapped one. */
export const isCalledOff = (error: unknown): boolean =>
  error instanceof Canceled || (error as { origin?: unknown } | undefined)?.origin instanceof Canceled;
