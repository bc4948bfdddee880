import { Asset } from 'expo-media-library';
import type { Album } from './types';

export type * from './types';

const album: Album = {
  saveToAlbum: async (uri) => {
    await Asset.create(uri);
  },
};

export const { saveToAlbum } = album;
