import { merge } from './merge';

const set = (list: [sn: string, group: string, level: number][], groupType = 'area') => ({
  scene: 'hotel',
  groupType,
  list: list.map(([sn, group, level]) => ({ sn, group, level })),
});

test('what another user has set meanwhile stays where the user changed nothing', () => {
  const before = set([
    ['1', 'open', 9],
    ['2', 'rooms', 9],
    ['3', 'rooms', 9],
  ]);
  // The user lets open areas reach less far and takes 3 out; another user changed the rooms and added 4.
  const wanted = set([
    ['1', 'open', 5],
    ['2', 'rooms', 9],
  ]);
  const current = set([
    ['1', 'open', 9],
    ['2', 'rooms', 3],
    ['3', 'rooms', 3],
    ['4', 'open', 9],
  ]);
  expect(merge([before], wanted, current)).toEqual(
    set([
      ['1', 'open', 5],
      ['2', 'rooms', 3],
      ['4', 'open', 5],
    ]).list,
  );
});

test('other groups that another user has set up meanwhile are not overwritten; sending again after a lost answer works', () => {
  const none = { list: [] };
  const wanted = set([['1', 'open', 5]]);
  expect(merge([none], wanted, none)).toEqual(wanted.list);
  expect(merge([none], wanted, wanted)).toEqual(wanted.list);
  expect(() => merge([none], wanted, set([['1', 'wall', 5]], 'mounting'))).toThrow();
});

test('going back to the old settings sends them, as an earlier try may have arrived', () => {
  const before = set([
    ['1', 'open', 9],
    ['2', 'rooms', 9],
  ]);
  const tried = set([
    ['1', 'open', 5],
    ['3', 'rooms', 9],
  ]);
  const other = set([['1', 'wall', 5]], 'mounting');
  expect(merge([before, tried], before, tried)).toEqual(before.list);
  expect(merge([before, other], before, other)).toEqual(before.list);
});
