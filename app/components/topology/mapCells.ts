import { type MapLayout, NODE, type Placed, type Rect, type Stroke } from './mapLayout';

/** A square of the map with all that shows in it; drawn once, and only while it is in view. */
export type Cell = { key: string; rect: Rect; nodes: Placed[]; strokes: Stroke[] };

/** Far out, where a device is a dot, a cell holds more of the map. */
export const cellSizes = { near: 420, far: 2400 } as const;

/** By how much a cell is drawn beyond its square: nodes on the edge belong to one cell and must not be cut. */
export const OVERLAP = NODE.height;

/** Cuts a map into cells by column and row. */
export const cutIntoCells = ({ nodes, strokes }: MapLayout, size: number): Map<string, Cell> => {
  const cells = new Map<string, Cell>();
  const cellAt = (column: number, row: number) => {
    const key = `${column} ${row}`;
    let cell = cells.get(key);
    if (!cell) {
      const rect = { x: column * size, y: row * size, width: size, height: size };
      cell = { key, rect, nodes: [], strokes: [] };
      cells.set(key, cell);
    }
    return cell;
  };
  for (const node of nodes) {
    cellAt(Math.floor(node.x / size), Math.floor((node.y + NODE.height / 2) / size)).nodes.push(node);
  }
  // A stroke is cut at the edges: what two cells draw both looks bolder than the rest.
  for (const stroke of strokes) {
    const { x, y, upright } = stroke;
    const start = upright ? y : x;
    const end = start + stroke.length;
    for (let at = Math.floor(start / size); at * size < end; at++) {
      const from = Math.max(start, at * size);
      const length = Math.min(end, (at + 1) * size) - from;
      const piece = upright ? { ...stroke, y: from, length } : { ...stroke, x: from, length };
      cellAt(upright ? Math.floor(x / size) : at, upright ? at : Math.floor(y / size)).strokes.push(piece);
    }
  }
  return cells;
};

/** The cells that a part of the map touches, the middle ones first. */
export const cellsIn = (cells: Map<string, Cell>, part: Rect): Cell[] => {
  const [x, y] = [part.x + part.width / 2, part.y + part.height / 2];
  const away = ({ rect }: Cell) => Math.hypot(rect.x + rect.width / 2 - x, rect.y + rect.height / 2 - y);
  return [...cells.values()]
    .filter(
      ({ rect }) =>
        rect.x - OVERLAP < part.x + part.width &&
        rect.x + rect.width + OVERLAP > part.x &&
        rect.y - OVERLAP < part.y + part.height &&
        rect.y + rect.height + OVERLAP > part.y,
    )
    .sort((a, b) => away(a) - away(b));
};
