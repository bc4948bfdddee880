/*
 * Checks the group helpers on small lists, mostly by the size and level that `fillGroups` gives
 * two groups, `a` and `b`.
 */
import { fillGroups, ungroupForScene, withGroupLevels, withLevel, withMembers } from './groups';

const group = { name: '', desc: '', levelData: {} };
const ap = (serialNumber: string, optimizeGroup?: string, optimizeLevel?: number) => ({
  serialNumber,
  optimizeGroup,
  optimizeLevel,
});
const levels = (list: ReturnType<typeof ungroupForScene>) =>
  fillGroups({ a: group, b: group }, list).map(({ level, list: points }) => [points.length, level]);

// Access point 2 has no level, which counts as 10. Number 4 is in an unknown group and number 5 in
// none, so neither is counted.
test('a group reaches as far as its last access point', () => {
  expect(levels([ap('1', 'a', 3), ap('2', 'b'), ap('3', 'a', 7), ap('4', 'gone', 2), ap('5')])).toEqual([
    [2, 7],
    [1, 10],
  ]);
});

// The two values lie on either side of the rounding limit; group `b` has to keep its 1.
test.each([
  [5.5, 6],
  [5.4, 5],
])('a slider at %d sets the level %d', (value, level) => {
  expect(levels(withLevel([ap('1', 'a', 1), ap('2', 'b', 1)], 'a', value))).toEqual([
    [1, level],
    [1, 1],
  ]);
});

// Number 2 joins a group at level 4 and takes it over.
test('groups keep their level when access points move; another kind of place has other groups', () => {
  const before = [ap('1', 'a', 4), ap('2'), ap('3')];
  const movedPoints = withMembers(withMembers(before, 'a', ['2']), 'b', ['3']);
  expect(withGroupLevels(before, movedPoints)).toMatchObject([
    { isChoose: false },
    { optimizeGroup: 'a', optimizeLevel: 4 },
    { optimizeGroup: 'b', optimizeLevel: 10 },
  ]);
  expect(levels(ungroupForScene(movedPoints, 'home'))).toEqual([
    [0, undefined],
    [0, undefined],
  ]);
});
