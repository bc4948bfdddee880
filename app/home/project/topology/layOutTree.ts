import type { HomeTopoNode } from './homeTree';

/** Between two tiers: the links run there. */
const GAP = 20;
/** Between two devices side by side. */
const GUTTER = 8;
const NARROWEST = 84;
const WIDEST = 260;
/** From this width on a device has its words beside its picture, else below it. */
const ROOMY = 140;
const HEIGHTS = { internet: 28, beside: 60, below: 104 };

/** A node with its box: `x` is the middle of it, `y` its upper edge. */
export type Placed = {
  node: HomeTopoNode;
  parent?: Placed;
  x: number;
  y: number;
  width: number;
  height: number;
  isRoomy: boolean;
};

/** The outermost places of a branch, tier by tier, seen from its own middle. All in columns. */
type Branch = { node: HomeTopoNode; x: number; left: number[]; right: number[]; branches: Branch[] };

/** Branches stand as close to each other as any two of their tiers allow, and each device over the middle of its own. */
const arrange = (node: HomeTopoNode): Branch => {
  const branches = node.children.map(arrange);
  const left: number[] = [];
  const right: number[] = [];
  for (const branch of branches) {
    branch.x = Math.max(0, ...branch.left.map((edge, tier) => (right[tier] ?? -Infinity) + 1 - edge));
    branch.left.forEach((edge, tier) => {
      left[tier] ??= edge + branch.x;
    });
    branch.right.forEach((edge, tier) => {
      right[tier] = edge + branch.x;
    });
  }
  const middle = ((branches[0]?.x ?? 0) + (branches.at(-1)?.x ?? 0)) / 2;
  for (const branch of branches) branch.x -= middle;
  const seen = (edges: number[]) => [0, ...edges.map((edge) => edge - middle)];
  return { node, x: 0, left: seen(left), right: seen(right), branches };
};

/**
 * Every node with its box, the Internet first. The columns share the room; where they are too many for it, the drawing
 * becomes wider. A device that has its tier and all above it for itself takes as much as it needs.
 */
export const layOutTree = (root: HomeTopoNode, room: number) => {
  const whole = arrange(root);
  const first = Math.min(...whole.left);
  const columns = Math.max(...whole.right) - first + 1;
  const column = Math.max(room / columns, NARROWEST);
  const width = column * columns;
  const nodes: Placed[] = [];
  let tier: { branch: Branch; middle: number; parent?: Placed }[] = [{ branch: whole, middle: 0 }];
  let isAlone = true;
  let y = 0;
  while (tier.length) {
    isAlone &&= tier.length === 1;
    const own = Math.min((isAlone ? width : column) - GUTTER, WIDEST);
    const isRoomy = own >= ROOMY;
    const height = y ? HEIGHTS[isRoomy ? 'beside' : 'below'] : HEIGHTS.internet;
    const below: typeof tier = [];
    for (const { branch, middle, parent } of tier) {
      const x = (middle - first + 0.5) * column;
      const placed = { node: branch.node, parent, x, y, width: own, height, isRoomy };
      nodes.push(placed);
      for (const next of branch.branches) below.push({ branch: next, middle: middle + next.x, parent: placed });
    }
    tier = below;
    y += height + GAP;
  }
  return { nodes, width, height: y - GAP };
};

/** From a device down to one that hangs on it, around a small corner. */
export const linkPath = (from: Placed, to: Placed): string => {
  const start = from.y + from.height;
  const middle = (start + to.y) / 2;
  const corner = 5 * Math.sign(to.x - from.x);
  return (
    `M${from.x} ${start} L${from.x} ${middle} L${to.x - corner} ${middle} ` +
    `Q${to.x} ${middle} ${to.x} ${middle + 5} L${to.x} ${to.y}`
  );
};
