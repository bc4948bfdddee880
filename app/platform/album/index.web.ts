import { files } from '../files/index.web';
import type { Album } from './types';

export type * from './types';

const album: Album = {
  /** Saves to the computer's download folder. */
  saveToAlbum: async (uri) => {
    const link = document.createElement('a');
    link.href = await files.viewAddress(uri);
    link.download = /^(data|blob):/.test(uri) ? 'picture.png' : (uri.split('/').pop() ?? 'picture.png');
    link.click();
  },
};

export const { saveToAlbum } = album;
