import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { zarStartConfig } from './zarStartConfig';
import { DEFAULT_TIME, type LastRun, type StatusData, zarLoopGetStatus, zarMainPageInfo } from './zarStatus';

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

/** The access points scan or compute, which is what the user sees as a run. */
export const isTuning = (status = ''): boolean => status === 'SCAN' || status.includes('CALCU_');

const isOver = (status: string) => /^(INIT|FINISH|NO_NEED)$/.test(status);

/**
 * For `useRun`: reads the whole page, and while a run is under way only how far it is. When that can't be read the
 * following ends, and the page keeps what it showed.
 */
export const followZar = (network: NetworkRecord, fromNimbo: boolean) => {
  let last = start;
  return async (): Promise<ZarState> => {
    if (last.isRunning) {
      const { code, statusData } = await zarLoopGetStatus(network, fromNimbo);
      const isRunning = code === 0 && !/^(FINISH|NO_NEED)$/.test(statusData.status ?? '');
      last = { ...last, ...statusData, isRunning };
    } else {
      const { code, msg, statusData, historyData, timeData } = await zarMainPageInfo(network, fromNimbo);
      if (code !== 0) throw new Error(msg);
      const { status = start.status } = statusData;
      last = { ...start, ...statusData, ...historyData, ...timeData, isRunning: !isOver(status) };
    }
    return last;
  };
};

const LOOKS = 10;

/**
 * Starts a run and waits until it is seen: devices go on telling of the one before for a moment. Gives how far it is, or
 * what it has brought when it was quick.
 */
export const beginZar = async (network: NetworkRecord, fromNimbo: boolean): Promise<Partial<StatusData & LastRun>> => {
  const look = () => zarLoopGetStatus(network, fromNimbo);
  const { code, msg, statusData: before } = await look();
  if (code !== 0) throw new Error(msg);
  // A colleague was quicker.
  if (isTuning(before.status)) return before;
  const begun = await zarStartConfig(network, fromNimbo);
  if (!begun.success) throw new Error(begun.msg);
  const seen = await poll(
    look,
    (now) =>
      now.code !== 0 ||
      isTuning(now.statusData.status) ||
      (now.statusData.status === 'FINISH' && now.statusData.lastOptTime !== before.lastOptTime),
    { every: 1000, tries: LOOKS },
  );
  if (!seen) throw new Error(I18n.t('zarMgr.notSeen'));
  return seen.statusData;
};
