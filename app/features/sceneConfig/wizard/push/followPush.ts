import { isPending } from '#/model/scene/config/waitForDevices';
import type { DeviceLog } from '#/services/cloud/sceneConfig';
import type { PushRules } from './pushRules';

export type PushState = {
  /** "ended": some commands are not done, but the time is up or none is running. */
  phase: 'following' | 'ended' | 'done';
  commands: DeviceLog[];
  /** How many devices are offline, and didn't get their commands. */
  offline: number;
  /** The part of the commands that is done, from 0 to 1. */
  share: number;
  /** In seconds. */
  passed: number;
  /** In seconds. */
  left: number;
  /**
   * The cloud hasn't answered for long, so time stands still until `goOn`. Or it didn't answer when the time was up, and is asked
   * again.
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

/** Reads the state of a push once a second until it is over. */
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
  /** The user has chosen to wait longer, also for offline devices. */
  let isPatient = false;
  /** For each command, how many times the user had repeated failed ones before it first appeared. */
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

  /**
   * Shows a failed command as waiting until its repetition appears, and then leaves it out. Each repetition replaces one command.
   */
  const withRepetitions = (commands: DeviceLog[]): DeviceLog[] => {
    const roundOf = ({ id }: DeviceLog) => rounds.get(id) ?? 0;
    const free = commands.filter((command) => roundOf(command) > 0).sort((a, b) => roundOf(a) - roundOf(b));
    const replaced = new Set<DeviceLog['id']>();
    for (const [id, since] of repeated) {
      const command = commands.find((otherCommand) => otherCommand.id === id && isFailed(otherCommand));
      const position = free.findIndex(
        (otherCommand) =>
          roundOf(otherCommand) >= since &&
          otherCommand.devSn === command?.devSn &&
          otherCommand.execTypeName === command.execTypeName,
      );
      if (position < 0) continue;
      free.splice(position, 1);
      replaced.add(id);
    }
    const isWaiting = state.passed < MAX_REPEAT_SECONDS;
    return commands
      .filter(({ id }) => !replaced.has(id))
      .map((command) =>
        isWaiting && repeated.has(command.id) && isFailed(command) ? { ...command, status: 'QUEUE' } : command,
      );
  };

  const judge = (foundCommands: DeviceLog[] | undefined, wasLast: boolean, isHeard: boolean) => {
    misses = foundCommands ? 0 : misses + 1;
    for (const { id } of foundCommands ?? []) if (!rounds.has(id)) rounds.set(id, round);
    const commands = foundCommands
      ? withRepetitions(foundCommands.filter(({ status }) => !ignored.includes(status)))
      : state.commands;
    const done = commands.filter(({ status }) => status === 'SUCCESS').length;
    const share = commands.length ? done / commands.length : 0;
    const hadNothing = !!foundCommands && !commands.length && !!nothingAfter && state.passed > nothingAfter;
    const rests =
      !!foundCommands && commands.length > 0 && !commands.some(isPending) && !(isPatient && !commands.some(isFailed));
    const isDone = share === 1 || hadNothing;
    const phase = isDone ? 'done' : rests || wasLast ? 'ended' : 'following';
    const isLost = phase === 'following' ? misses > mostMisses : phase === 'ended' && !isHeard;
    if (phase !== 'following' && !isLost) rest();
    const offline = foundCommands ? countOffline(foundCommands) : state.offline;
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
    // The phone may have been asleep when the time was up, so there is always one more read.
    const wasLast = passed >= limit;
    let isHeard = true;
    const foundCommands = await read().catch(() => {
      isHeard = false;
      return undefined;
    });
    isLooking = false;
    // Ignore the answer if the wait has ended or was restarted.
    if (timer === wait) judge(foundCommands, wasLast, isHeard);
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
    /** Goes on after the user has checked the connection. */
    goOn: () => {
      misses = 0;
      change({ isLost: false });
    },
    /** Waits once more. `repeating`: the failed commands that the devices carry out again. */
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
