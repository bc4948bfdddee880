/** Where a surface shows what lies on it: a point p of the content stands at p × `scale` + (`x`, `y`). */
export type Place = { x: number; y: number; scale: number };

const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

/** Zooms while the point under the fingers stays where it is. */
export const zoomAt = (place: Place, factor: number, x: number, y: number, least: number, most: number): Place => {
  const scale = between(place.scale * factor, least, most);
  const real = scale / place.scale;
  return { scale, x: x - (x - place.x) * real, y: y - (y - place.y) * real };
};

/** Keeps content of a size in a frame: centred where it is smaller, without a gap at the edges where it is larger. */
export const keepIn = (
  place: Place,
  content: { width: number; height: number },
  frame: { width: number; height: number },
): Place => {
  const along = (at: number, length: number, room: number) =>
    length <= room ? (room - length) / 2 : between(at, room - length, 0);
  return {
    scale: place.scale,
    x: along(place.x, content.width * place.scale, frame.width),
    y: along(place.y, content.height * place.scale, frame.height),
  };
};
