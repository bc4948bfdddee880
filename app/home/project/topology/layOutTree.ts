import { hierarchy, tree } from 'd3-hierarchy';
import { lineOf } from '#/components/theme';
import type { HomeTopoNode } from './homeTree';

/** Room for the links. */
const TIER_GAP = 20;
const DEVICE_GAP = 8;
const MIN_COLUMN_WIDTH = 84;
const MAX_DEVICE_WIDTH = 260;
/** From this width on, a device has its text beside its picture, else below it. */
const MIN_ROOMY_WIDTH = 140;
const HEIGHTS = { internet: 28, beside: 60, below: 104 };

/** A node with its box: `x` is the middle of it, `y` its upper edge. */
type Placed = {
  node: HomeTopoNode;
  parent?: Placed;
  x: number;
  y: number;
  width: number;
  height: number;
  isRoomy: boolean;
};

/**
 * Returns every node with its box, the Internet first. If the columns don't fit into `room`, the drawing becomes wider. Devices
 * that are alone in their tiers, from the top down, may be wider than a column.
 */
export const layOutTree = (root: HomeTopoNode, room: number) => {
  const inColumns = tree<HomeTopoNode>()
    .nodeSize([1, 1])
    .separation(() => 1)(hierarchy(root));
  const middles = inColumns.descendants().map(({ x }) => x);
  const first = Math.min(...middles);
  const columns = Math.max(...middles) - first + 1;
  const column = Math.max(room / columns, MIN_COLUMN_WIDTH);
  const width = column * columns;
  const nodes: Placed[] = [];
  let tier: { at: typeof inColumns; parent?: Placed }[] = [{ at: inColumns }];
  let isAlone = true;
  let y = 0;
  while (tier.length) {
    isAlone &&= tier.length === 1;
    const deviceWidth = Math.min((isAlone ? width : column) - DEVICE_GAP, MAX_DEVICE_WIDTH);
    const isRoomy = deviceWidth >= MIN_ROOMY_WIDTH;
    const height = y ? lineOf(HEIGHTS[isRoomy ? 'beside' : 'below']) : HEIGHTS.internet;
    const below: typeof tier = [];
    for (const { at, parent } of tier) {
      const placed = {
        node: at.data,
        parent,
        x: (at.x - first + 0.5) * column,
        y,
        width: deviceWidth,
        height,
        isRoomy,
      };
      nodes.push(placed);
      for (const child of at.children ?? []) below.push({ at: child, parent: placed });
    }
    tier = below;
    y += height + TIER_GAP;
  }
  return { nodes, width, height: y - TIER_GAP };
};

/** Draws the link from a device down to the next, with a rounded corner. */
export const linkPath = (from: Placed, to: Placed): string => {
  const start = from.y + from.height;
  const middle = (start + to.y) / 2;
  const corner = 5 * Math.sign(Math.round(to.x - from.x));
  return (
    `M${from.x} ${start} L${from.x} ${middle} L${to.x - corner} ${middle} ` +
    `Q${to.x} ${middle} ${to.x} ${middle + 5} L${to.x} ${to.y}`
  );
};
