/** The user called off a question on the way. He knows it: nothing is said of that. */
export class Canceled extends Error {
  constructor() {
    super('User canceled.');
  }
}
