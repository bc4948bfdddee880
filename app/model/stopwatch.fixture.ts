/// <reference types="node" />
// The clock of the test environment counts whole milliseconds.
import { performance } from 'node:perf_hooks';

/** Returns how long the work takes, and how long it keeps the screens waiting at most. */
export const timed = async (work: () => unknown) => {
  const start = performance.now();
  let lastTick = start;
  let held = 0;
  const tick = () => {
    held = Math.max(held, performance.now() - lastTick);
    lastTick = performance.now();
  };
  // While the work keeps the screens waiting, it keeps this timer waiting, too.
  const timer = setInterval(tick, 1);
  await work();
  const time = performance.now() - start;
  clearInterval(timer);
  tick();
  return { time, held };
};

const ROUNDS = 9;
const median = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? 0;

/** Does the work and the same without our code in turn, and prints both times. */
export const compare = async (what: string, ours: () => unknown, plain: () => unknown) => {
  const rounds: { ours: number; plain: number; held: number }[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const { time, held } = await timed(ours);
    rounds.push({ ours: time, held, plain: (await timed(plain)).time });
  }
  const [ourMedian, plainMedian, held] = (['ours', 'plain', 'held'] as const).map((name) =>
    median(rounds.map((round) => round[name])),
  );
  const cells = [ourMedian, plainMedian, held].map((ms = 0) => `${ms.toFixed(1)} ms`.padStart(10));
  process.stdout.write(`${what.padEnd(44)}${cells[0]}, plainly ${cells[1]}, screens wait at most ${cells[2]}\n`);
};
