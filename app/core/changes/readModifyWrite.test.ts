import { Unanswered } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';

/** A list of names that is written whole. The tests change it as other users would. */
const newList = (names: string[]) => {
  const list = { names, writes: 0 };
  const read = async () => [...list.names];
  const write = async (newNames: string[]) => {
    list.writes++;
    list.names = newNames;
  };
  return { list, read, write };
};
const add = (name: string) => (current: string[]) => (current.includes(name) ? current : [...current, name]);

beforeAll(() => void jest.useFakeTimers());
const run = async (work: Promise<void>) => {
  await jest.advanceTimersByTimeAsync(20000);
  return work;
};

test('what is there already is not written, and what is new is written once', async () => {
  const { list, read, write } = newList(['a']);
  await run(readModifyWrite({ read, write }, add('a')));
  expect(list.writes).toBe(0);
  await run(readModifyWrite({ read, write }, add('b')));
  expect(list).toEqual({ names: ['a', 'b'], writes: 1 });
});

test('a change that another user overwrites is written again, and his is kept', async () => {
  const { list, read, write } = newList(['a']);
  const writeAndOverwrite = async (newNames: string[]) => {
    await write(newNames);
    if (list.writes === 1) list.names = ['a', 'hers'];
  };
  await run(readModifyWrite({ read, write: writeAndOverwrite }, add('more')));
  expect(list.names).toEqual(['a', 'hers', 'more']);
});

test('only an unanswered write may have been carried out, and a confirmed one counts', async () => {
  const silent = () => Promise.reject(new Unanswered('silence'));
  const { list, read, write } = newList(['a']);
  await expect(readModifyWrite({ read: silent, write }, add('b'))).rejects.not.toBeInstanceOf(Unanswered);
  await expect(readModifyWrite({ read, write: silent }, add('b'))).rejects.toBeInstanceOf(Unanswered);
  await run(readModifyWrite({ read: () => (list.writes ? silent() : read()), write }, add('b')));
  expect(list).toEqual({ names: ['a', 'b'], writes: 1 });
});

test('a change that another user undoes is written again', async () => {
  const { list, read, write } = newList(['a']);
  const writeAndUndo = async (newNames: string[]) => {
    await write(newNames);
    if (list.writes === 1) list.names = ['a'];
  };
  await run(readModifyWrite({ read, write: writeAndUndo }, add('mine')));
  expect(list.names).toEqual(['a', 'mine']);
});

test('a change that the device stores in its own notation is written once', async () => {
  const { list, read, write } = newList(['a', 'b']);
  const writeInCapitals = (newNames: string[]) => write(newNames.map((name) => (name === 'new' ? 'NEW' : name)));
  await run(readModifyWrite({ read, write: writeInCapitals }, ([first = '']) => [first, 'new']));
  expect(list).toEqual({ names: ['a', 'NEW'], writes: 1 });
});

test('a change that other users overwrite each time fails', async () => {
  const { list, read, write } = newList(['a']);
  const writeAndOverwrite = async (newNames: string[]) => {
    await write(newNames);
    list.names = ['a', `his ${list.writes}`];
  };
  const reason = readModifyWrite({ read, write: writeAndOverwrite }, add('mine')).catch(reasonOf);
  await jest.advanceTimersByTimeAsync(20000);
  expect(await reason).toBe(I18n.t('common.changedByOthers'));
});

test('when the device confirms each write and stores nothing, the error blames no other user', async () => {
  const { list, read } = newList(['a']);
  const write = async () => void list.writes++;
  const reason = readModifyWrite({ read, write }, add('mine')).catch(reasonOf);
  await jest.advanceTimersByTimeAsync(20000);
  expect(await reason).toBe(I18n.t('EditNetInfo.notTaken'));
});
