/** A failure that the user has been told already, so no further message is shown. `origin`: the failure itself. */
export class AlreadyTold extends Error {
  constructor(readonly origin: unknown) {
    super('The user has been told.');
  }
}
