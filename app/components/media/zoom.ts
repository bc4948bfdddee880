/** How a surface shows its content: a point p of it is at p × `scale` + (`x`, `y`). */
export type Zoom = { x: number; y: number; scale: number };

const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

/** Zooms around the point `x`, `y`, which stays where it is. */
export const zoomAt = (zoom: Zoom, factor: number, x: number, y: number, least: number, most: number): Zoom => {
  const scale = between(zoom.scale * factor, least, most);
  const real = scale / zoom.scale;
  return { scale, x: x - (x - zoom.x) * real, y: y - (y - zoom.y) * real };
};

/** Keeps content in a frame: centred if it is smaller, else without gaps at the edges. */
export const keepIn = (
  zoom: Zoom,
  content: { width: number; height: number },
  frame: { width: number; height: number },
): Zoom => {
  const along = (offset: number, length: number, room: number) =>
    length <= room ? (room - length) / 2 : between(offset, room - length, 0);
  return {
    scale: zoom.scale,
    x: along(zoom.x, content.width * zoom.scale, frame.width),
    y: along(zoom.y, content.height * zoom.scale, frame.height),
  };
};
