/** A phone's own system presses its controls. */
export const listenToControlKeys = () => {};
