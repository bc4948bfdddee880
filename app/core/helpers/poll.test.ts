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

test('polling ends in time, even if somebody sets the phone’s clock back', async () => {
  jest.useFakeTimers();
  const read = jest.fn(async () => {});
  const answer = poll(read, () => false, { every: 1000, until: Date.now() + 10000 });
  jest.setSystemTime(Date.now() - 3600000);
  await jest.advanceTimersByTimeAsync(20000);
  jest.useRealTimers();
  expect([await answer, read.mock.calls.length]).toEqual([undefined, 11]);
});
