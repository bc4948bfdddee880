import { room } from '../simulatedPhone';
import type { Position } from './types';

export type * from './types';

export const position: Position = {
  readPlace: async () => {
    const { place } = await room<{ place: string }>('place');
    if (!place) throw new Error('The phone’s location is off');
    return place;
  },
};
