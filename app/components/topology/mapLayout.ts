import { hierarchy, tree } from 'd3-hierarchy';
import type { MapNode } from './mapNodes';

export type Rect = { x: number; y: number; width: number; height: number };
/** `x` is a node's middle, `y` its top. */
export type Placed = { node: MapNode; x: number; y: number; open: boolean };
/** Everything between the nodes is made of straight strokes; what leads to an offline device is `bad`. */
export type Stroke = { x: number; y: number; length: number; upright: boolean; bad?: boolean };
export type MapLayout = { nodes: Placed[]; strokes: Stroke[]; bounds: Rect };

export const NODE = { width: 84, height: 78 } as const;
const TIER = 112;
const GAP = 16;
const PADDING = 10;
/** How far above a tier the lines run across. */
const BUS = 17;
/** Where an open node's name ends. */
const NAME_END = 66;

/** What the tree consists of: open branches, and blocks of everything else that hangs on one device. */
type Item = { width: number; node?: MapNode; block?: MapNode[]; children: Item[] };

/** Higher than wide, as phones are. */
const columnsOf = (count: number) => Math.min(count, Math.max(2, Math.round(Math.sqrt(count * 0.4))));

/** Empty items under a block that is higher than its tier: they keep the room below it free. */
const spacer = (width: number, tiers: number): Item[] =>
  tiers > 0 ? [{ width, children: spacer(width, tiers - 1) }] : [];

const blockOf = (nodes: MapNode[]): Item => {
  const columns = columnsOf(nodes.length);
  const width = columns * NODE.width + 2 * PADDING;
  const height = heightOf(nodes.length, columns);
  return { width, block: nodes, children: spacer(width, Math.ceil((height + GAP) / TIER) - 1) };
};

const itemOf = (node: MapNode, open: ReadonlySet<string>): Item => {
  const isOpen = ({ id, children }: MapNode) => children.length > 0 && open.has(id);
  const rest = node.children.filter((child) => !isOpen(child));
  // The block stands where the first of its members would.
  const children = node.children
    .filter((child) => isOpen(child) || child === rest[0])
    .map((child) => (isOpen(child) ? itemOf(child, open) : blockOf(rest)));
  return { width: NODE.width, node, children };
};

const heightOf = (count: number, columns: number) => Math.ceil(count / columns) * NODE.height + 2 * PADDING;

const frameStrokes = (x: number, y: number, width: number, height: number): Stroke[] => [
  { x, y, length: width, upright: false },
  { x, y: y + height, length: width, upright: false },
  { x, y, length: height, upright: true },
  { x: x + width, y, length: height, upright: true },
];

const isOffline = ({ node, block }: Item) => (node ? !node.online : !!block?.every(({ online }) => !online));

/** One line down from a node, one across, and one down to each of its children. */
const linkStrokes = (x: number, y: number, children: { x: number; data: Item }[]): Stroke[] => {
  const bottom = y + NAME_END;
  const across = y + TIER - BUS;
  const left = Math.min(x, ...children.map((child) => child.x));
  const right = Math.max(x, ...children.map((child) => child.x));
  const drops = children.map((child) => ({
    x: child.x,
    y: across,
    length: BUS,
    upright: true,
    bad: isOffline(child.data),
  }));
  return [
    { x, y: bottom, length: across - bottom, upright: true },
    ...(right > left ? [{ x: left, y: across, length: right - left, upright: false }] : []),
    ...drops,
  ];
};

/** Where everything stands while the branches in `open` are unfolded. */
export const layOut = (root: MapNode, open: ReadonlySet<string>): MapLayout => {
  const placed = tree<Item>()
    .nodeSize([1, TIER])
    .separation((a, b) => (a.data.width + b.data.width) / 2 + GAP)(hierarchy(itemOf(root, open)));
  const nodes: Placed[] = [];
  const strokes: Stroke[] = [];

  for (const { data, x, y, children = [] } of placed.descendants()) {
    const { node, block, width } = data;
    if (node) {
      nodes.push({ node, x, y, open: node.children.length > 0 });
      if (children.length) strokes.push(...linkStrokes(x, y, children));
    }
    if (!block) continue;
    const columns = columnsOf(block.length);
    if (block.length > 1) strokes.push(...frameStrokes(x - width / 2, y, width, heightOf(block.length, columns)));
    block.forEach((tile, at) => {
      const column = at % columns;
      nodes.push({
        node: tile,
        x: x - width / 2 + PADDING + (column + 0.5) * NODE.width,
        y: y + (block.length > 1 ? PADDING : 0) + Math.floor(at / columns) * NODE.height,
        open: false,
      });
    });
  }

  const edge = NODE.width / 2 + PADDING + GAP;
  const left = Math.min(...nodes.map(({ x }) => x)) - edge;
  const right = Math.max(...nodes.map(({ x }) => x)) + edge;
  const bottom = Math.max(...nodes.map(({ y }) => y)) + NODE.height;
  return { nodes, strokes, bounds: { x: left, y: -GAP, width: right - left, height: bottom + 2 * GAP } };
};

const inside = ({ x, y, width, height }: Rect, px: number, py: number) =>
  px >= x && px <= x + width && py >= y && py <= y + height;

/** The node at a place of the map. */
export const nodeAt = ({ nodes }: MapLayout, x: number, y: number) =>
  nodes.find((placed) => inside({ x: placed.x - NODE.width / 2, y: placed.y, ...NODE }, x, y));
