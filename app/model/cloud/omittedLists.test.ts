import { readToReplace } from './omittedLists';

test('a list that had entries and stays missing is not taken for empty before a minute is over', async () => {
  jest.useFakeTimers();
  const read = async (list?: string[]) => {
    const reading = readToReplace(
      'rules',
      async () => ({ list }),
      (answer) => answer.list,
    ).catch(({ message }) => message);
    await jest.advanceTimersByTimeAsync(5000);
    return reading;
  };
  await read(['Tablets']);
  expect(await read()).toContain('incomplete');
  expect(await read()).toContain('incomplete');
  await jest.advanceTimersByTimeAsync(60_000);
  // Another user has deleted the last entry.
  expect(await read()).toEqual({});
  jest.useRealTimers();
});
