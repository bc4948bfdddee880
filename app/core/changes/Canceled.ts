/** The user called off a question on the way. He knows it: nothing is said of that. */
export class Canceled extends Error {
  constructor() {
    super('User canceled.');
  }
}

/** Whether that is why something failed, whatever others have made of it since. */
export const isCalledOff = (error: unknown): boolean =>
  error instanceof Canceled || (error as { origin?: unknown } | undefined)?.origin instanceof Canceled;
