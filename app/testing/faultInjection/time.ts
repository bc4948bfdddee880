/// <reference types="node" />
import http from 'node:http';

/** Turns of Node's loop that a step may take without a request or a timer, such as writing a record to the phone. */
const TURNS = 12;
/** Nobody waits longer for a change, in milliseconds of the jumping time. */
const LONGEST = 15 * 60000;
/** So often somebody may be found waiting though no timer runs. */
const MOST_EMPTY = 100;

/** By these the work itself goes on. */
const REAL: FakeableAPI[] = ['nextTick', 'queueMicrotask', 'setImmediate', 'clearImmediate'];

let requests = 0;
let isOver = false;

/** Whether everybody waits for a timer. */
const isAtRest = async () => {
  for (let turn = 0; turn < TURNS && !requests; turn++) await new Promise(setImmediate);
  if (requests) await new Promise(setImmediate);
  return !requests;
};

/**
 * Waits for the work without its pauses: as soon as everybody waits, time jumps to the next timer. It stands still during
 * requests, so that no limit runs out because the machine is busy. `isDisturbed` is asked before each jump.
 */
export const withoutPauses = async <T>(work: Promise<T>, isDisturbed: () => boolean = () => false): Promise<T> => {
  const latest = Date.now() + LONGEST;
  let isDone = false;
  let inVain = 0;
  void work
    .catch(() => {})
    .then(() => {
      isDone = true;
    });
  while (!isOver && (requests || !isDone)) {
    if (!(await isAtRest()) || isDone || isDisturbed()) continue;
    if (!jest.getTimerCount()) inVain++;
    if (inVain > MOST_EMPTY) throw new Error('It waits for something that never comes.');
    if (Date.now() > latest) throw new Error('It goes on for a quarter of an hour.');
    jest.advanceTimersToNextTimer();
  }
  return work;
};

/** Gives a file of tests a time that only `withoutPauses` moves. */
export const useJumpingTime = (): void => {
  beforeAll(() => {
    const { request } = http;
    const counted = (...given: Parameters<typeof request>) => {
      requests++;
      return request(...given).on('close', () => void requests--);
    };
    jest.spyOn(http, 'request').mockImplementation(counted as typeof request);
    const { fetch } = globalThis;
    jest.spyOn(globalThis, 'fetch').mockImplementation(async (...given) => {
      requests++;
      try {
        const reply = await fetch(...given);
        await reply.clone().text();
        return reply;
      } finally {
        requests--;
      }
    });
    jest.useFakeTimers({ doNotFake: REAL });
  });
  afterAll(() => {
    isOver = true;
    jest.useRealTimers();
  });
};
