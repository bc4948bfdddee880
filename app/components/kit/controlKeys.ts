/** Phones handle the keys of a keyboard themselves. */
export const listenToControlKeys = () => {};
