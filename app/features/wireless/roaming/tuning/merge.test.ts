import { merge } from './merge';

const set = (list: [sn: string, group: string, level: number][], groupType = 'area') => ({
  scene: 'hotel',
  groupType,
  list: list.map(([sn, group, level]) => ({ sn, group, level })),
});

test('what somebody else has set meanwhile stays, where the user changed nothing', () => {
  const before = set([
    ['1', 'open', 9],
    ['2', 'rooms', 9],
    ['3', 'rooms', 9],
  ]);
  // The user lets open areas reach less far and takes 3 out; somebody else changed the rooms and added 4.
  const wanted = set([
    ['1', 'open', 5],
    ['2', 'rooms', 9],
  ]);
  const now = set([
    ['1', 'open', 9],
    ['2', 'rooms', 3],
    ['3', 'rooms', 3],
    ['4', 'open', 9],
  ]);
  expect(merge([before], wanted, now)).toEqual(
    set([
      ['1', 'open', 5],
      ['2', 'rooms', 3],
      ['4', 'open', 5],
    ]).list,
  );
});

test('who set up other groups meanwhile is not overruled; sending again after a lost answer is', () => {
  const none = { list: [] };
  const wanted = set([['1', 'open', 5]]);
  expect(merge([none], wanted, none)).toEqual(wanted.list);
  expect(merge([none], wanted, wanted)).toEqual(wanted.list);
  expect(() => merge([none], wanted, set([['1', 'wall', 5]], 'mounting'))).toThrow();
});

test('who goes back to what was set has that sent, as an earlier try may hold', () => {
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
