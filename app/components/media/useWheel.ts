import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Phones have no wheel. */
export const useWheel = (
  _surface: RefObject<View | null>,
  _onZoom: (factor: number, x: number, y: number) => void,
) => {};
