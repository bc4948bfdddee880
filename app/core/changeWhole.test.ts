import { Unanswered } from '#/core/accepted';
import { changeWhole } from '#/core/changeWhole';

/** A list of names that is written whole, and other people who write it. */
const newList = (names: string[]) => {
  const list = { names, writes: 0 };
  const read = async () => [...list.names];
  const write = async (next: string[]) => {
    list.writes++;
    list.names = next;
  };
  return { list, read, write };
};
const add = (name: string) => (now: string[]) => (now.includes(name) ? now : [...now, name]);

beforeAll(() => void jest.useFakeTimers());
const run = async (work: Promise<void>) => {
  await jest.advanceTimersByTimeAsync(20000);
  return work;
};

test('what is there already is not written, and what is new is written once', async () => {
  const { list, read, write } = newList(['a']);
  await run(changeWhole({ read, write }, add('a')));
  expect(list.writes).toBe(0);
  await run(changeWhole({ read, write }, add('b')));
  expect(list).toEqual({ names: ['a', 'b'], writes: 1 });
});

test('what a colleague wrote while the change was on its way stays, and what his took away comes back', async () => {
  const { list, read, write } = newList(['a']);
  const slowly = async (next: string[]) => {
    if (!list.writes) await new Promise((resolve) => setTimeout(resolve, 4000));
    await write(next);
  };
  const change = changeWhole({ read, write: slowly }, add('mine'));
  await jest.advanceTimersByTimeAsync(500);
  list.names = ['a', 'his'];
  await run(change);
  expect(list.names).toEqual(['a', 'his', 'mine']);

  const overwritten = async (next: string[]) => {
    await write(next);
    if (list.writes === 3) list.names = ['a', 'hers'];
  };
  await run(changeWhole({ read, write: overwritten }, add('more')));
  expect(list.names).toEqual(['a', 'hers', 'more']);
});

test('only a write may have been done though no answer came, and one that was confirmed stands', async () => {
  const silent = () => Promise.reject(new Unanswered('silence'));
  const { list, read, write } = newList(['a']);
  await expect(changeWhole({ read: silent, write }, add('b'))).rejects.not.toBeInstanceOf(Unanswered);
  await expect(changeWhole({ read, write: silent }, add('b'))).rejects.toBeInstanceOf(Unanswered);
  await run(changeWhole({ read: () => (list.writes ? silent() : read()), write }, add('b')));
  expect(list).toEqual({ names: ['a', 'b'], writes: 1 });
});
