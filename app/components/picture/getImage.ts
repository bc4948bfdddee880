import type { Drawing } from './drawing';
import { imageTable } from './pictures';

/** The picture of a name, for the `source` of a `Picture`. The text catalogue says which name a language uses. */
export const getImage = (name: string): Drawing => {
  const drawing = imageTable.get(name);
  if (drawing) return drawing;
  console.error('not found image:', name);
  return imageTable.get('speed_icon') as Drawing;
};
