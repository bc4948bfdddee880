import { overlays } from '#/core/overlays';

/** Takes away a toast or other floating content by the key that showing it gave. */
export const Portal = { remove: (key: number) => overlays.close(key) };
