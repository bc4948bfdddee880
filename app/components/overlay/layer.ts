import { createContext } from 'react';

export const MOTION_MS = 180;

/**
 * Tells an overlay's content that it is closing. Its `cover` hides everything below the overlay from screen readers.
 */
export const LayerContext = createContext<{ leaving: boolean; cover: () => () => void }>({
  leaving: false,
  cover: () => () => {},
});
