/// <reference types="node" />
import http from 'node:http';

/**
 * Turns of Node's event loop that a step may take without a request or a timer, such as writing a record to the phone.
 */
const MAX_LOOP_TURNS = 12;
const MAX_WAIT_MS = 15 * 60000;
/** How many times the work may be found waiting though no timer runs. */
const MAX_IDLE_ROUNDS = 100;

/** The work itself needs them to go on. */
const REAL_TIMERS: FakeableAPI[] = ['nextTick', 'queueMicrotask', 'setImmediate', 'clearImmediate'];

let requests = 0;
let isOver = false;

/** Tells whether all work waits for a timer. */
const isAtRest = async () => {
  for (let turn = 0; turn < MAX_LOOP_TURNS && !requests; turn++) await new Promise(setImmediate);
  if (requests) await new Promise(setImmediate);
  return !requests;
};

/**
 * Waits for the work without its pauses: as soon as all of it waits, time jumps to the next timer. Time stands still
 * during requests, so that a busy machine causes no timeouts. It doesn't jump while `isDisturbed` returns true.
 */
export const withoutPauses = async <T>(work: Promise<T>, isDisturbed: () => boolean = () => false): Promise<T> => {
  const deadline = Date.now() + MAX_WAIT_MS;
  let isDone = false;
  let idleRounds = 0;
  void work
    .catch(() => {})
    .then(() => {
      isDone = true;
    });
  while (!isOver && (requests || !isDone)) {
    if (!(await isAtRest()) || isDone || isDisturbed()) continue;
    if (!jest.getTimerCount()) idleRounds++;
    if (idleRounds > MAX_IDLE_ROUNDS) throw new Error('It waits for something that never comes.');
    if (Date.now() > deadline) throw new Error('It goes on for a quarter of an hour.');
    jest.advanceTimersToNextTimer();
  }
  return work;
};

/** Gives a test file a clock that only `withoutPauses` moves. */
export const useJumpingTime = (): void => {
  const { request } = http;
  const { fetch } = globalThis;
  // No mocks of jest: they would keep all requests and answers until the end.
  beforeAll(() => {
    const countedRequest = (...parameters: Parameters<typeof request>) => {
      requests++;
      return request(...parameters).on('close', () => void requests--);
    };
    http.request = countedRequest as typeof request;
    globalThis.fetch = async (...parameters) => {
      requests++;
      try {
        const reply = await fetch(...parameters);
        await reply.clone().text();
        return reply;
      } finally {
        requests--;
      }
    };
    jest.useFakeTimers({ doNotFake: REAL_TIMERS });
  });
  afterAll(() => {
    isOver = true;
    jest.useRealTimers();
    http.request = request;
    globalThis.fetch = fetch;
  });
};
