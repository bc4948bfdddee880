import { createContext } from 'react';

export const MOTION_MS = 180;

/** How an overlay's content learns that it is on its way out, and tells the host that it covers the rest. */
export const LayerContext = createContext<{ leaving: boolean; cover: () => () => void }>({
  leaving: false,
  cover: () => () => {},
});
