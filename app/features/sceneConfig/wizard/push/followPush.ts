import type { DeviceLog } from '#/services/cloud/sceneConfig';
import type { PushRules } from './pushRules';

export type PushState = {
  /** "ended": the time is up, or nothing moves any more, and not everything is done. */
  phase: 'following' | 'ended' | 'done';
  commands: DeviceLog[];
  /** From 0 to 1. */
  share: number;
  passed: number;
  /** Seconds. */
  left: number;
  /** The cloud hasn't told anything for long. Time stands still until `goOn`. */
  isLost: boolean;
};

export const beginning = (limit: number): PushState => ({
  phase: 'following',
  commands: [],
  share: 0,
  passed: 0,
  left: limit,
  isLost: false,
});

const isPending = ({ status }: DeviceLog) => status === 'RUNNING' || status === 'QUEUE';
const isFailed = ({ status }: DeviceLog) => status === 'FAIL';

/** So long the cloud may take until a command that is repeated stands in its log. */
const UNTIL_REPEATED = 15;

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
  /** Every command that was ever there, those that were there when the user had failed ones repeated, and these. */
  const seen = new Set<DeviceLog['id']>();
  let known = new Set<DeviceLog['id']>();
  const repeated = new Set<DeviceLog['id']>();

  const change = (next: Partial<PushState>) => {
    state = { ...state, ...next };
    show(state);
  };
  const rest = () => {
    clearInterval(timer);
    timer = undefined;
  };

  /** A failed command whose repetition is there doesn't count any more, and waits until it is. */
  const withRepetitions = (commands: DeviceLog[]): DeviceLog[] =>
    commands.flatMap((command) => {
      if (!repeated.has(command.id) || !isFailed(command)) return [command];
      const isRepeated = commands.some(
        ({ id, devSn, execTypeName }) =>
          !known.has(id) && devSn === command.devSn && execTypeName === command.execTypeName,
      );
      if (isRepeated) return [];
      return [state.passed < UNTIL_REPEATED ? { ...command, status: 'QUEUE' as const } : command];
    });

  const judge = (found: DeviceLog[] | undefined, wasLast: boolean) => {
    misses = found ? 0 : misses + 1;
    for (const { id } of found ?? []) seen.add(id);
    const commands = found ? withRepetitions(found).filter(({ status }) => !ignored.includes(status)) : state.commands;
    const done = commands.filter(({ status }) => status === 'SUCCESS').length;
    const share = commands.length ? done / commands.length : 0;
    const hadNothing = !!found && !commands.length && !!nothingAfter && state.passed > nothingAfter;
    const rests =
      !!found && commands.length > 0 && !commands.some(isPending) && !(isPatient && !commands.some(isFailed));
    const isDone = share === 1 || hadNothing;
    const phase = isDone ? 'done' : rests || wasLast ? 'ended' : 'following';
    if (phase !== 'following') rest();
    change({ commands, share: isDone ? 1 : share, phase, isLost: phase === 'following' && misses > mostMisses });
  };

  const tick = async () => {
    const now = Date.now();
    const since = (now - last) / 1000;
    last = now;
    if (state.isLost) return;
    const passed = state.passed + since;
    change({ passed, left: Math.max(0, Math.ceil(limit - passed)) });
    if (isLooking) return;
    isLooking = true;
    // The phone may have slept past the end: there is always one look after it.
    const wasLast = passed >= limit;
    const found = await read().catch(() => undefined);
    isLooking = false;
    if (timer) judge(found, wasLast);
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
        known = new Set(seen);
        for (const { id } of repeating) repeated.add(id);
      }
      isPatient = !repeating.length;
      change({ phase: 'following', passed: 0, left: limit });
      start();
    },
  };
};
