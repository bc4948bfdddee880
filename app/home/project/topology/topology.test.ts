import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { guessTree, type HomeTopoNode, readHomeTree } from './homeTree';
import { layOutTree, linkPath } from './layOutTree';

const sim = useSimulator();
beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn('owner@example.com');
});

const device = (serialNumber: string, devMode: string) =>
  ({ serialNumber, devMode, productClass: '', productType: 'WIM', onlineStatus: 'OFF' }) as DeviceRecord;

/** "router(switch(ap,node))" */
const textOf = ({ deviceSn, children }: HomeTopoNode): string =>
  (deviceSn ?? '') + (children.length ? `(${children.map(textOf)})` : '');

test.each([
  ['ap AP, router ROUTER, node wirelessBridge', '(router(ap,node))', 3],
  ['switch SWITCH, ap AP', '(switch(ap))', 3],
  ['router ROUTER, second ROUTER, switch SWITCH', '(router(switch),second)', 3],
  ['odd UNKNOWN', '(odd)', 2],
])('without the cloud, %s are connected by their kinds', (devices, tree, level) => {
  const guessedTree = guessTree(devices.split(', ').map((each) => device(...(each.split(' ') as [string, string]))));
  expect(textOf(guessedTree)).toBe(tree);
  expect(guessedTree.level).toBe(level);
});

test('the tree comes from the cloud, or from the record of a home that is not in the cloud', async () => {
  const home = networkOf(sim, 'birchroad00007');
  const { deviceList } = await getDevicesList(home, true);
  const [router, node] = deviceList.map(({ serialNumber }) => serialNumber);
  const far = await readHomeTree({ ...home, deviceList });
  expect(textOf(far.tree)).toBe(`OUT(${router}(${node}))`);
  expect(far.isAllOffline).toBe(false);
  const near = await readHomeTree({ ...home, nimboGroupId: undefined, deviceList });
  expect(textOf(near.tree)).toBe(`(${router}(${node}))`);
});

const tree = (...children: HomeTopoNode[]): HomeTopoNode => ({ productClassImg: 0, children });

test('no two devices of a tier touch, and none becomes too small to read', () => {
  const wide = tree(tree(tree(), tree(), tree()), tree(), tree(tree(), tree(tree(), tree())));
  for (const room of [272, 342, 900]) {
    const { nodes, width, height } = layOutTree(wide, room);
    const rightEnd = new Map<number, number>();
    for (const node of nodes) {
      expect(node.x - node.width / 2).toBeGreaterThanOrEqual(rightEnd.get(node.y) ?? 0);
      rightEnd.set(node.y, node.x + node.width / 2);
      expect(node.width).toBeGreaterThan(70);
    }
    expect(Math.max(...rightEnd.values())).toBeLessThanOrEqual(width);
    expect(Math.max(...nodes.map(({ y, height }) => y + height))).toBe(height);
  }
});

test('a router and its node are in the middle of the card, with their text beside them', () => {
  const { nodes, width } = layOutTree(tree(tree(tree())), 342);
  expect(width).toBe(342);
  expect(nodes.map(({ x }) => x)).toEqual([171, 171, 171]);
  expect(nodes.every(({ isRoomy }) => isRoomy)).toBe(true);
});

test('a link runs down, across and around a corner', () => {
  const at = (x: number, y: number) => ({ node: tree(), x, y, width: 80, height: 60, isRoomy: false });
  expect(linkPath(at(0, 0), at(84, 80))).toBe('M0 60 L0 70 L79 70 Q84 70 84 75 L84 80');
});
