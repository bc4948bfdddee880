/*
 * Takes one generated campus through the whole path of the map: `toMapNode` builds and counts the
 * tree, `firstOpen` picks the open branches, `layOut` places them, and `cutIntoCells` and
 * `cellsIn` choose what is drawn. The tests share `root` and only read it.
 */
import type { TopoNode } from '#/services/cloud/topology';
import { campus } from '../demo/campus';
import { cellSizes, cellsIn, cutIntoCells } from './mapCells';
import { layOut, type MapLayout, NODE, nodeAt } from './mapLayout';
import { firstOpen, toMapNode } from './mapNodes';

const root = toMapNode(campus(40));

const overlaps = ({ nodes }: MapLayout) => {
  const rows = [...nodes].sort((a, b) => a.y - b.y);
  // Each node is compared only with those after it in order of `y`, so a pair is found once. The 1
  // taken off lets tiles touch.
  return rows.filter((one, at) =>
    rows.slice(at + 1).some((other) => other.y - one.y < NODE.height - 1 && Math.abs(other.x - one.x) < NODE.width - 1),
  );
};

test('a large network starts folded, and a branch unfolds without covering another', () => {
  expect(root.count.all).toBe(1963);
  const open = firstOpen(root);
  const folded = layOut(root, open);
  expect(folded.nodes).toHaveLength(44);
  expect(overlaps(folded)).toEqual([]);

  const house = folded.nodes.find(({ node }) => node.name === 'Switch B2');
  expect(house?.node.count.all).toBe(49);
  const unfolded = layOut(root, new Set([...open, house?.node.id ?? '']));
  // The switch counts itself among its 49, so unfolding it adds 48 nodes.
  expect(unfolded.nodes).toHaveLength(44 + 48);
  expect(overlaps(unfolded)).toEqual([]);
  const point = unfolded.nodes.find(({ node }) => node.name === 'B2-205');
  expect(nodeAt(unfolded, (point?.x ?? 0) + 30, (point?.y ?? 0) + 70)?.node).toBe(point?.node);
});

test('many devices on one other are gathered by model', () => {
  const device = (at: number, productClass: string): TopoNode => ({
    deviceSn: `S${at}`,
    productClass,
    onlineStatus: at ? 'ON' : 'OFF',
  });
  // 90 leaves are more than the 60 allowed in a block. Every third one, from 0 on, is a HUX30, and
  // number 0 is offline: 29 of 30.
  const children = Array.from({ length: 90 }, (_, at) => device(at, at % 3 ? 'KIV40' : 'HUX30'));
  const flat = toMapNode({ deviceType: 'OUT', name: 'Internet', onlineStatus: 'ON', children });
  expect(flat.children.map(({ name, count }) => [name, count])).toEqual([
    ['HUX30', { online: 29, all: 30 }],
    ['KIV40', { online: 60, all: 60 }],
  ]);
});

test('with everything unfolded only what is near the view is drawn, and nothing twice', () => {
  const everything = layOut(root, firstOpen(root, Number.POSITIVE_INFINITY));
  const cells = cutIntoCells(everything, cellSizes.near);
  const all = [...cells.values()];
  // The Internet node is drawn but not counted, hence 1963 + 1.
  expect(all.reduce((sum, { nodes }) => sum + nodes.length, 0)).toBe(1964);
  const lengthOf = (strokes: { length: number }[]) => Math.round(strokes.reduce((sum, { length }) => sum + length, 0));
  expect(lengthOf(all.flatMap(({ strokes }) => strokes))).toBe(lengthOf(everything.strokes));

  // With the overlap of 78, this view reaches columns -1 to 1 and rows 0 to 2.
  const seen = cellsIn(cells, { x: 0, y: 300, width: 390, height: 700 });
  expect(seen.flatMap(({ nodes }) => nodes).length).toBeLessThan(200);
});
