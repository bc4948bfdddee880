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

const start: ZarState = {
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
 * Returns a function for `useRun` that reads the whole page, and during a run only its progress. If that is refused, or
 * unanswered for long, it stops, and the page keeps its last state.
 */
export const followZar = (network: NetworkRecord, fromNimbo: boolean) => {
  let last = start;
  let staleReplies = 0;
  let missedReplies = 0;
  const readPage = async (): Promise<ZarState> => {
    const { code, msg, statusData, historyData, timeData } = await zarMainPageInfo(network, fromNimbo);
    if (code !== 0) throw new Error(msg);
    const { status = start.status } = statusData;
    staleReplies = 0;
    missedReplies = 0;
    const page = { ...start, ...statusData, ...historyData, ...timeData, isRunning: !isOver(status) };
    if (!isTuning(status)) return page;
    // The result was read after the state. If the run ended in between, it is already the new one.
    const current = (await zarLoopGetStatus(network, fromNimbo)).statusData;
    const hasEnded = current.status === 'FINISH' && !!current.lastOptTime && current.lastOptTime === page.lastOptTime;
    return hasEnded ? { ...page, ...current, isRunning: false } : page;
  };
  const readRun = async (): Promise<ZarState> => {
    const { code, statusData, isAway } = await zarLoopGetStatus(network, fromNimbo);
    const { status = start.status, lastOptTime } = statusData;
    if (code !== 0) return { ...last, isRunning: !!isAway && ++missedReplies < MAX_MISSED_REPLIES };
    missedReplies = 0;
    if (status !== 'FINISH') {
      // The result is read after the state, so it may already be the new one. It counts once the state is "FINISH".
      const { lastOptTime, lastOptPercent, lastOptApNum } = last;
      const before = { lastOptTime, lastOptPercent, lastOptApNum };
      return { ...last, ...statusData, ...before, isRunning: status !== 'NO_NEED' };
    }
    if (lastOptTime && lastOptTime !== last.lastOptTime) return { ...last, ...statusData, isRunning: false };
    return ++staleReplies < MAX_STALE_REPLIES ? last : { ...last, status: 'INIT', isRunning: false };
  };
  const follow = async () => {
    last = await (last.isRunning ? readRun : readPage)();
    return last;
  };
  /** Takes over a schedule that the user has saved: it isn't read again during a run. */
  const keep = (schedule: Pick<ZarState, 'hasOpenTimeZar' | 'weekZar' | 'timeZar'>) => {
    last = { ...last, ...schedule };
  };
  return Object.assign(follow, { keep });
};

const STATUS_TRIES = 10;

/**
 * Starts a run and waits until devices report it: for a moment they still report the previous one. Returns its progress,
 * or its result if it was quick.
 */
export const beginZar = async (network: NetworkRecord, fromNimbo: boolean): Promise<Partial<StatusData & LastRun>> => {
  const look = () => zarLoopGetStatus(network, fromNimbo);
  // At first a start, also another user's, is only reported as "CMD_…".
  const settle = async () =>
    (await poll(look, ({ statusData }) => !statusData.status?.includes('CMD_'), {
      every: 1000,
      tries: STATUS_TRIES,
    })) ?? look();
  const { code, msg, statusData: before } = await settle();
  if (code !== 0) throw new Error(msg);
  // Another user was quicker.
  if (isTuning(before.status)) return before;
  const begun = await zarStartConfig(network, fromNimbo);
  if (!begun.success && !begun.isUnanswered) {
    // Another user may have started one just now.
    const { statusData: current } = await settle();
    if (isTuning(current.status)) return current;
    throw new Error(begun.msg);
  }
  const seen = await poll(
    look,
    ({ code, isAway, statusData: { status, lastOptTime } }) =>
      (code !== 0 && !isAway) ||
      isTuning(status) ||
      (status === 'FINISH' && !!lastOptTime && ![undefined, lastOptTime].includes(before.lastOptTime)),
    { every: 1000, tries: STATUS_TRIES },
  );
  // Nobody knows whether the run has started.
  if (begun.isUnanswered && seen?.code !== 0) throw new Unanswered();
  if (!seen) throw new Error(I18n.t('zarMgr.notSeen'));
  return seen.statusData;
};
