import { overlays } from '#/core/overlays';

/** Removes a toast or another overlay by its key. */
export const Portal = { remove: (key: number) => overlays.close(key) };
