import type { Drawing } from './drawing';
import { imageTable } from './pictures';

export type PictureSource = {
  drawing: Drawing;
  /** The language of the words in it. */
  language?: string;
};

/** The picture of a name, for the `source` of a `Picture`. The text catalogue says which name a language uses. */
export const getImage = (name: string): PictureSource => {
  const drawing = imageTable.get(name);
  if (drawing) return { drawing, language: name.endsWith('_EN') ? 'en' : undefined };
  console.error('not found image:', name);
  return { drawing: imageTable.get('speed_icon') as Drawing };
};
