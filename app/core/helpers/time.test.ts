import { commonDelay, withTimeout } from './time';

beforeEach(() => void jest.spyOn(console, 'log').mockImplementation());

test('an operation that takes too long fails as a timeout and stops its loop', async () => {
  const flag = { stop: true };
  let rounds = 0;
  const loop = async () => {
    await commonDelay(1); // the flag is cleared once the operation has begun
    while (!flag.stop) {
      rounds++;
      await commonDelay(1);
    }
  };
  await expect(withTimeout(loop(), 40, flag)).rejects.toMatchObject({ message: 'Timeout', kind: 'timeout' });
  expect(flag.stop).toBe(true);
  const before = rounds;
  expect(before).toBeGreaterThan(0);
  await commonDelay(20);
  expect(rounds).toBe(before);
});

test('a result in time is returned, and the flag stays clear', async () => {
  const flag = { stop: true };
  const refusal = new Error('refused');
  await expect(withTimeout(Promise.resolve(7), 20, flag)).resolves.toBe(7);
  await expect(withTimeout(Promise.reject(refusal), 20, flag)).rejects.toBe(refusal);
  await commonDelay(30);
  expect(flag.stop).toBe(false);
});
