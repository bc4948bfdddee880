import { poll } from './poll';

test('polling ends with the answer, the tries, the time or the flag', async () => {
  let reads = 0;
  const read = async () => ++reads;
  expect(await poll(read, (n) => n === 3, { every: 1 })).toBe(3);
  expect(await poll(read, () => false, { every: 1, tries: 2 })).toBeUndefined();
  expect(reads).toBe(5);
  expect(await poll(read, () => false, { every: 1, until: Date.now() })).toBeUndefined();
  const stopFlag = { stop: false };
  const stopping = async () => {
    stopFlag.stop = true;
    return read();
  };
  expect(await poll(stopping, () => false, { every: 1, stopFlag })).toBeUndefined();
  expect(reads).toBe(7);
});
