import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Phones have no keyboard that moves pictures. */
export const useKeys = (_work: Record<string, () => void>, _surface?: RefObject<View | null>) => {};
