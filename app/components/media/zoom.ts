/** How a surface shows its content: a point p of it is at p × `scale` + (`x`, `y`). */
export type Place = { x: number; y: number; scale: number };

const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

/** Zooms around the point `x`, `y`, which stays where it is. */
export const zoomAt = (place: Place, factor: number, x: number, y: number, least: number, most: number): Place => {
  const scale = between(place.scale * factor, least, most);
  const real = scale / place.scale;
  return { scale, x: x - (x - place.x) * real, y: y - (y - place.y) * real };
};

/** Keeps content in a frame: centred if it is smaller, else without gaps at the edges. */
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
