import { getCurrentPositionAsync, getLastKnownPositionAsync, reverseGeocodeAsync } from 'expo-location';
import type { Position } from './types';

export type * from './types';

const MAX_AGE_MS = 300000;

export const position: Position = {
  readPlace: async () => {
    const { coords } = (await getLastKnownPositionAsync({ maxAge: MAX_AGE_MS })) ?? (await getCurrentPositionAsync());
    const [address] = await reverseGeocodeAsync(coords).catch(() => []);
    const { formattedAddress, name, city, country } = address ?? {};
    const coordinates = `${coords.latitude.toFixed(5)}, ${coords.longitude.toFixed(5)}`;
    return formattedAddress || [name, city, country].filter(Boolean).join(', ') || coordinates;
  },
};
