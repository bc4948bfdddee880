import { isPending } from '#/model/scene/config/waitForDevices';
import type { DeviceLog } from '#/services/cloud/sceneConfig';
import type { PushRules } from './pushRules';
import { isFailed, type Repetitions, withRepetitions } from './repetitions';

export type PushState = {
  /** "ended": some commands are not done, but the time is up or none is running. */
  phase: 'following' | 'ended' | 'done';
  commands: DeviceLog[];
  /** How many devices are offline, and didn't get their commands. */
  offline: number;
  /** The part of the commands that is done, from 0 to 1. */
  share: number;
  secondsPassed: number;
  secondsLeft: number;
  /**
   * The cloud hasn't answered for long, so time stands still until `goOn`. Or it didn't answer when the time was up,
   * and is asked again.
   */
  isLost: boolean;
};

export const initialState = (maxSeconds: number): PushState => ({
  phase: 'following',
  commands: [],
  offline: 0,
  share: 0,
  secondsPassed: 0,
  secondsLeft: maxSeconds,
  isLost: false,
});

/** A repeated command may take this long to appear in the cloud's log. */
const MAX_REPEAT_SECONDS = 15;

/**
 * Returns how far the devices are by the cloud's log: its commands without those in `ignoredStates`, which share of
 * them is done, and how many devices are offline. If there is still no command after `maxIdleSeconds`, there is nothing
 * to do, which counts as done. `repetitions`: the failed commands that the devices carry out again.
 */
const progressOf = (
  log: DeviceLog[],
  { ignoredStates, maxIdleSeconds }: PushRules,
  repetitions: Repetitions,
  secondsPassed: number,
): Pick<PushState, 'commands' | 'offline' | 'share'> => {
  const countedCommands = log.filter(({ status }) => !ignoredStates.includes(status));
  const commands = withRepetitions(countedCommands, repetitions, secondsPassed < MAX_REPEAT_SECONDS);
  const offlineSerials = log.filter(({ status }) => status === 'OFFLINE').map(({ devSn }) => devSn);
  const offline = new Set(offlineSerials).size;
  if (!commands.length) {
    const hasNothingToDo = !!maxIdleSeconds && secondsPassed > maxIdleSeconds;
    return { commands, offline, share: hasNothingToDo ? 1 : 0 };
  }
  const doneCommands = commands.filter(({ status }) => status === 'SUCCESS');
  return { commands, offline, share: doneCommands.length / commands.length };
};

/** Tells whether no command is running, though not all are done. `isPatient`: offline devices are still waited for. */
const hasStopped = (commands: DeviceLog[], isPatient: boolean) =>
  commands.length > 0 && !commands.some(isPending) && (!isPatient || commands.some(isFailed));

/**
 * Reads the cloud's log about once a second until the devices have carried out all commands, some have failed, or the
 * time is up. Passes each new state to `show`. Returns functions to stop that, to go on after a lost connection, and to
 * wait again.
 */
export const followPush = (
  readLog: () => Promise<DeviceLog[] | undefined>,
  rules: PushRules,
  maxSeconds: number,
  show: (state: PushState) => void,
) => {
  let state = initialState(maxSeconds);
  let timer: ReturnType<typeof setInterval> | undefined;
  let lastTickAt = Date.now();
  let isReading = false;
  let isClosed = false;
  /** How many reads in a row have found no log. */
  let misses = 0;
  /** The user has chosen to wait longer, also for offline devices. */
  let isPatient = false;
  const repetitions: Repetitions = new Map();

  const change = (fields: Partial<PushState>) => {
    state = { ...state, ...fields };
    show(state);
  };
  const stopTimer = () => {
    clearInterval(timer);
    timer = undefined;
  };

  /** Shows what a read has found. `log` is undefined if the cloud has none, or hasn't answered. */
  const takeLog = (log: DeviceLog[] | undefined, hasAnswered: boolean, isTimeUp: boolean) => {
    misses = log ? 0 : misses + 1;
    const { commands, offline, share } = log ? progressOf(log, rules, repetitions, state.secondsPassed) : state;

    let phase: PushState['phase'] = 'following';
    if (share === 1) phase = 'done';
    else if (isTimeUp || (log && hasStopped(commands, isPatient))) phase = 'ended';

    const isLost = (phase === 'following' && misses > rules.maxMisses) || (phase === 'ended' && !hasAnswered);
    // If the cloud didn't answer when the time was up, it is asked again.
    if (phase !== 'following' && !isLost) stopTimer();
    change({ commands, offline, share, phase, isLost });
  };

  const readOnce = async () => {
    isReading = true;
    const timerBefore = timer;
    // The phone may have been asleep when the time was up, so there is always one more read.
    const isTimeUp = state.secondsPassed >= maxSeconds;
    let hasAnswered = true;
    const log = await readLog().catch(() => {
      hasAnswered = false;
      return undefined;
    });
    isReading = false;
    // Ignore the answer if the wait has ended or was restarted.
    if (timer === timerBefore) takeLog(log, hasAnswered, isTimeUp);
  };

  const tick = () => {
    const now = Date.now();
    const secondsPassed = state.secondsPassed + (now - lastTickAt) / 1000;
    lastTickAt = now;
    const isStopped = state.isLost && state.phase === 'following';
    if (isStopped) return;
    change({ secondsPassed, secondsLeft: Math.max(0, Math.ceil(maxSeconds - secondsPassed)) });
    if (!isReading) void readOnce();
  };

  const start = () => {
    stopTimer();
    lastTickAt = Date.now();
    timer = setInterval(tick, 1000);
    tick();
  };
  start();

  return {
    stop: () => {
      isClosed = true;
      stopTimer();
    },
    /** Goes on after the user has checked the connection. */
    goOn: () => {
      misses = 0;
      change({ isLost: false });
    },
    /** Waits once more. `repeatedCommands`: the failed commands that the devices carry out again. */
    waitAgain: (repeatedCommands: DeviceLog[]) => {
      if (isClosed) return;
      const newestAt = Math.max(...state.commands.map(({ createTime }) => createTime));
      for (const { id } of repeatedCommands) repetitions.set(id, newestAt);
      isPatient = !repeatedCommands.length;
      misses = 0;
      change({ phase: 'following', secondsPassed: 0, secondsLeft: maxSeconds, isLost: false });
      start();
    },
  };
};
