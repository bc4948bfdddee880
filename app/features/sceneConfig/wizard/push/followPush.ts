import { isPending } from '#/model/scene/config/waitForDevices';
import type { DeviceLog } from '#/services/cloud/sceneConfig';
import type { PushRules } from './pushRules';

export type PushState = {
  /** "ended": the time is up, or nothing moves any more, and not everything is done. */
  phase: 'following' | 'ended' | 'done';
  commands: DeviceLog[];
  /** How many devices couldn't be told anything. */
  offline: number;
  /** From 0 to 1. */
  share: number;
  passed: number;
  /** Seconds. */
  left: number;
  /**
   * The cloud hasn't told anything for long: time stands still until `goOn`. Or it didn't answer when the time was up: it
   * is asked on.
   */
  isLost: boolean;
};

export const beginning = (limit: number): PushState => ({
  phase: 'following',
  commands: [],
  offline: 0,
  share: 0,
  passed: 0,
  left: limit,
  isLost: false,
});

const isFailed = ({ status }: DeviceLog) => status === 'FAIL';

const countOffline = (commands: DeviceLog[]) =>
  new Set(commands.filter(({ status }) => status === 'OFFLINE').map(({ devSn }) => devSn)).size;

/** A repeated command may take this long to appear in the cloud's log. */
const MAX_REPEAT_SECONDS = 15;

/** Looks once a second what has become of a push, until it is over. */
export const followPush = (
  read: () => Promise<DeviceLog[] | undefined>,
  { misses: mostMisses, ignored, nothingAfter }: PushRules,
  limit: number,
  show: (state: PushState) => void,
) => {
  let state = beginning(limit);
  let timer: ReturnType<typeof setInterval> | undefined;
  let isLooking = false;
  let isClosed = false;
  let misses = 0;
  let last = Date.now();
  /** The user waits once more, also for devices that nobody hears now. */
  let isPatient = false;
  /** How often the user had failed commands repeated before each one was first seen. */
  const rounds = new Map<DeviceLog['id'], number>();
  let round = 0;
  /** Failed commands, with the round in which they were repeated. */
  const repeated = new Map<DeviceLog['id'], number>();

  const change = (next: Partial<PushState>) => {
    state = { ...state, ...next };
    show(state);
  };
  const rest = () => {
    clearInterval(timer);
    timer = undefined;
  };

  /** A failed command waits for its repetition, and doesn't count once that is there: one for one. */
  const withRepetitions = (commands: DeviceLog[]): DeviceLog[] => {
    const roundOf = ({ id }: DeviceLog) => rounds.get(id) ?? 0;
    const free = commands.filter((one) => roundOf(one) > 0).sort((a, b) => roundOf(a) - roundOf(b));
    const replaced = new Set<DeviceLog['id']>();
    for (const [id, since] of repeated) {
      const command = commands.find((one) => one.id === id && isFailed(one));
      const place = free.findIndex(
        (one) => roundOf(one) >= since && one.devSn === command?.devSn && one.execTypeName === command.execTypeName,
      );
      if (place < 0) continue;
      free.splice(place, 1);
      replaced.add(id);
    }
    const isWaiting = state.passed < MAX_REPEAT_SECONDS;
    return commands
      .filter(({ id }) => !replaced.has(id))
      .map((one) => (isWaiting && repeated.has(one.id) && isFailed(one) ? { ...one, status: 'QUEUE' } : one));
  };

  const judge = (found: DeviceLog[] | undefined, wasLast: boolean, isHeard: boolean) => {
    misses = found ? 0 : misses + 1;
    for (const { id } of found ?? []) if (!rounds.has(id)) rounds.set(id, round);
    const commands = found ? withRepetitions(found.filter(({ status }) => !ignored.includes(status))) : state.commands;
    const done = commands.filter(({ status }) => status === 'SUCCESS').length;
    const share = commands.length ? done / commands.length : 0;
    const hadNothing = !!found && !commands.length && !!nothingAfter && state.passed > nothingAfter;
    const rests =
      !!found && commands.length > 0 && !commands.some(isPending) && !(isPatient && !commands.some(isFailed));
    const isDone = share === 1 || hadNothing;
    const phase = isDone ? 'done' : rests || wasLast ? 'ended' : 'following';
    const isLost = phase === 'following' ? misses > mostMisses : phase === 'ended' && !isHeard;
    if (phase !== 'following' && !isLost) rest();
    const offline = found ? countOffline(found) : state.offline;
    change({ commands, offline, share: isDone ? 1 : share, phase, isLost });
  };

  const tick = async () => {
    const now = Date.now();
    const since = (now - last) / 1000;
    last = now;
    if (state.isLost && state.phase === 'following') return;
    const passed = state.passed + since;
    change({ passed, left: Math.max(0, Math.ceil(limit - passed)) });
    if (isLooking) return;
    isLooking = true;
    const wait = timer;
    // The phone may have slept past the end: there is always one look after it.
    const wasLast = passed >= limit;
    let isHeard = true;
    const found = await read().catch(() => {
      isHeard = false;
      return undefined;
    });
    isLooking = false;
    // What belongs to a wait that is over, or was begun anew, says nothing.
    if (timer === wait) judge(found, wasLast, isHeard);
  };

  const start = () => {
    rest();
    last = Date.now();
    timer = setInterval(tick, 1000);
    void tick();
  };
  start();

  return {
    stop: () => {
      isClosed = true;
      rest();
    },
    /** The user has seen to the connection. */
    goOn: () => {
      misses = 0;
      change({ isLost: false });
    },
    /** Waits once more. `repeating`: these failed commands are carried out again. */
    again: (repeating: DeviceLog[]) => {
      if (isClosed) return;
      if (repeating.length) {
        round++;
        for (const { id } of repeating) if (!repeated.has(id)) repeated.set(id, round);
      }
      isPatient = !repeating.length;
      misses = 0;
      change({ phase: 'following', passed: 0, left: limit, isLost: false });
      start();
    },
  };
};
