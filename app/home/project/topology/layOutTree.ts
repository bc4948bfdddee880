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
type NodeBox = {
  node: HomeTopoNode;
  parent?: NodeBox;
  x: number;
  y: number;
  width: number;
  height: number;
  isRoomy: boolean;
};

/**
 * Lays out the map of the home's devices. Returns the size of the drawing, and the place and size of each node's box,
 * the Internet first. If the columns don't fit into `availableWidth`, the drawing becomes wider. From the top down,
 * devices that are alone in their tiers may be wider than a column.
 */
export const layOutTree = (root: HomeTopoNode, availableWidth: number) => {
  const layout = tree<HomeTopoNode>()
    .nodeSize([1, 1])
    .separation(() => 1)(hierarchy(root));
  const items = layout.descendants();
  const columns = items.map(({ x }) => x);
  const firstColumn = Math.min(...columns);
  const columnCount = Math.max(...columns) - firstColumn + 1;
  const columnWidth = Math.max(availableWidth / columnCount, MIN_COLUMN_WIDTH);
  const width = columnWidth * columnCount;

  const boxes = new Map<typeof layout, NodeBox>();
  let isAlone = true;
  let y = 0;
  for (let depth = 0; depth <= layout.height; depth++) {
    const tier = items.filter((item) => item.depth === depth);
    isAlone &&= tier.length === 1;
    const deviceWidth = Math.min((isAlone ? width : columnWidth) - DEVICE_GAP, MAX_DEVICE_WIDTH);
    const isRoomy = deviceWidth >= MIN_ROOMY_WIDTH;
    const height = depth ? lineOf(HEIGHTS[isRoomy ? 'beside' : 'below']) : HEIGHTS.internet;
    for (const item of tier) {
      boxes.set(item, {
        node: item.data,
        parent: item.parent ? boxes.get(item.parent) : undefined,
        x: (item.x - firstColumn + 0.5) * columnWidth,
        y,
        width: deviceWidth,
        height,
        isRoomy,
      });
    }
    y += height + TIER_GAP;
  }
  return { nodes: [...boxes.values()], width, height: y - TIER_GAP };
};

/** Draws the link from a device down to the next, with a rounded corner. */
export const linkPath = (from: NodeBox, to: NodeBox): string => {
  const start = from.y + from.height;
  const middle = (start + to.y) / 2;
  const corner = 5 * Math.sign(Math.round(to.x - from.x));
  return (
    `M${from.x} ${start} L${from.x} ${middle} L${to.x - corner} ${middle} ` +
    `Q${to.x} ${middle} ${to.x} ${middle + 5} L${to.x} ${to.y}`
  );
};
