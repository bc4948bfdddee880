import { Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { zarStartConfig } from './zarStartConfig';
import { DEFAULT_TIME, isTuning, type LastRun, type StatusData, zarLoopGetStatus, zarMainPageInfo } from './zarStatus';

export type ZarState = Run &
  StatusData &
  LastRun & {
    hasOpenTimeZar: boolean;
    weekZar: number;
    timeZar: string;
  };

const initialState: ZarState = {
  isRunning: false,
  status: 'INIT',
  scanEstimateTime: '2',
  scanDegree: '0',
  calcuDegree: '0',
  algEstimateTime: '0',
  hasOpenTimeZar: false,
  weekZar: 1,
  timeZar: DEFAULT_TIME,
  lastOptTime: '',
  lastOptPercent: '',
  lastOptApNum: 0,
};

const isOver = (status: string) => /^(INIT|FINISH|NO_NEED)$/.test(status);

/** At first, "FINISH" may still mean the previous run. */
const MAX_STALE_REPLIES = 10;
/** The phone loses the Wi-Fi, too, when its access point changes the channel. */
const MAX_MISSED_REPLIES = 30;

/**
 * Returns a function that `useRun` calls again and again to follow the optimisation of the Wi-Fi. It reads all that the
 * page shows; while an optimisation runs, only its progress. If the progress is refused, or unanswered for long, the
 * function returns the last state, as no longer running.
 */
export const followZar = (network: NetworkRecord, fromNimbo: boolean) => {
  let lastState = initialState;
  let staleReplies = 0;
  let missedReplies = 0;

  const readPage = async (): Promise<ZarState> => {
    const { code, msg, statusData, historyData, timeData } = await zarMainPageInfo(network, fromNimbo);
    if (code !== 0) throw new Error(msg);
    const { status = initialState.status } = statusData;
    staleReplies = 0;
    missedReplies = 0;
    return { ...initialState, ...statusData, ...historyData, ...timeData, isRunning: !isOver(status) };
  };

  /**
   * Reads how far the running optimisation is. It has ended once "FINISH" comes with a new result: an old one belongs
   * to the previous optimisation.
   */
  const readProgress = async (): Promise<ZarState> => {
    const { code, statusData, isAway } = await zarLoopGetStatus(network, fromNimbo);
    if (code !== 0) {
      if (isAway) missedReplies += 1;
      return { ...lastState, isRunning: !!isAway && missedReplies < MAX_MISSED_REPLIES };
    }
    missedReplies = 0;
    const { status = initialState.status } = statusData;
    if (status !== 'FINISH') {
      // The result is read after the state, so it may already be the new one. It counts once the state is "FINISH".
      const { lastOptTime, lastOptPercent, lastOptApNum } = lastState;
      const previousResult = { lastOptTime, lastOptPercent, lastOptApNum };
      return { ...lastState, ...statusData, ...previousResult, isRunning: status !== 'NO_NEED' };
    }
    const hasNewResult = !!statusData.lastOptTime && statusData.lastOptTime !== lastState.lastOptTime;
    if (hasNewResult) return { ...lastState, ...statusData, isRunning: false };
    // For a moment, the result is still the previous one. If that lasts, no optimisation is running.
    staleReplies += 1;
    return staleReplies < MAX_STALE_REPLIES ? lastState : { ...lastState, status: 'INIT', isRunning: false };
  };

  const follow = async () => {
    lastState = await (lastState.isRunning ? readProgress() : readPage());
    return lastState;
  };
  /** Takes over a schedule that the user has saved: it isn't read again during a run. */
  const keep = (schedule: Pick<ZarState, 'hasOpenTimeZar' | 'weekZar' | 'timeZar'>) => {
    lastState = { ...lastState, ...schedule };
  };
  return Object.assign(follow, { keep });
};

const STATUS_TRIES = 10;

/**
 * Starts an optimisation of the Wi-Fi and waits until the devices report it: for a moment they still report the
 * previous one. Returns its progress, or its result if it was quick. If another user has started one already, returns
 * the progress of that.
 */
export const beginZar = async (network: NetworkRecord, fromNimbo: boolean): Promise<Partial<StatusData & LastRun>> => {
  const { code, msg, statusData: dataBefore } = await zarLoopGetStatus(network, fromNimbo);
  if (code !== 0) throw new Error(msg);
  // Another user was quicker.
  if (isTuning(dataBefore.status)) return dataBefore;

  const start = await zarStartConfig(network, fromNimbo);
  if (!start.success && !start.isUnanswered) throw new Error(start.msg);

  // If the previous result couldn't be read, nobody knows whether this one is new.
  const isNewResult = ({ status, lastOptTime }: Partial<StatusData & LastRun>) =>
    status === 'FINISH' &&
    !!lastOptTime &&
    dataBefore.lastOptTime !== undefined &&
    dataBefore.lastOptTime !== lastOptTime;
  const reply = await poll(
    () => zarLoopGetStatus(network, fromNimbo),
    ({ code, isAway, statusData }) => {
      const isRefused = code !== 0 && !isAway;
      return isRefused || isTuning(statusData.status) || isNewResult(statusData);
    },
    { every: 1000, tries: STATUS_TRIES },
  );
  // Nobody knows whether the run has started.
  if (start.isUnanswered && reply?.code !== 0) throw new Unanswered();
  if (!reply) throw new Error(I18n.t('zarMgr.notSeen'));
  return reply.statusData;
};
