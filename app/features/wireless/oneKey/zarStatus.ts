/*
 * Reads the progress, the last result and the weekly schedule of a Wi-Fi optimisation, from the
 * main device or from the cloud, and brings both sources into the same shapes. The main page's
 * readers go through state, schedule and last result, and stop with a `code` at the first of the
 * two former that is missing. The polling readers leave the schedule out and report an unanswered
 * call through `isAway`. `readSchedule` is the one reader here that throws, so the page's readers
 * call it through a wrapper that catches. Nothing is kept between calls.
 */
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ZarSchedule, ZarStatus } from '#/services/cloud/optimisation';
import { getZarTime } from '#/services/cloud/optimisation';
import type { DeviceData } from '#/services/device/deviceCommand';
import { getKestroZarStatus, getKestroZarTime, type ZarTime } from '#/services/device/zar';
import { askMainDevice, readAtDevice, readInCloud } from './readZar';

/**
 * The device's values pass through as they come, and the defaults for the cloud are texts such as
 * '2', so convert a figure before calculating with it.
 */
type Figure = string | number;

/** A run's progress: estimated minutes, and percent. */
export type StatusData = {
  /** "INIT", "SCAN", "CALCU_…", "CMD_…", "FINISH" or "NO_NEED". */
  status: string;
  scanEstimateTime: Figure;
  scanDegree: Figure;
  calcuDegree: Figure;
  algEstimateTime: Figure;
};

/** The result of the last run. */
export type LastRun = { lastOptTime: string; lastOptPercent: string; lastOptApNum: number };

/**
 * When the network optimises itself: `week` is a day, from 1 for Monday; `time` is "HH:mm" by the network's own clock.
 */
export type Schedule = { enable: boolean; week: number; time: string };
/**
 * The fields of `Schedule` under the names that the main page's record uses; `timeDataOf` maps one
 * to the other.
 */
type TimeData = { hasOpenTimeZar: boolean; weekZar: number; timeZar: string };

type Outcome = { code: number; msg: string };
/**
 * The parts are partial because a failure leaves all three empty, and `historyData` can be empty
 * on success too.
 */
type PageRecord = Outcome & {
  statusData: Partial<StatusData>;
  historyData: Partial<LastRun>;
  timeData: Partial<TimeData>;
};
/** `isAway`: no answer came, as happens while access points change their channels. */
type PollRecord = Outcome & { statusData: Partial<StatusData & LastRun>; isAway?: boolean };

/** Whether the access points scan or compute, which the user sees as a run. */
export const isTuning = (status = ''): boolean => status === 'SCAN' || status.includes('CALCU_');

/**
 * Sunday, as days count from 1 for Monday. Both defaults also fill in for a `week` or `time` that
 * is left out when the schedule is set.
 */
export const DEFAULT_WEEK = 7;
export const DEFAULT_TIME = '03:00';

/**
 * Only `status` has a fallback. Figures that the device leaves out stay undefined.
 */
const statusFromDevice = (data: DeviceData): StatusData => ({
  status: data.status ?? 'INIT',
  scanEstimateTime: data.scan_estimate_time,
  scanDegree: data.scan_degree,
  calcuDegree: data.calcu_degree,
  algEstimateTime: data.alg_estimate_time,
});

/**
 * `||` also replaces 0 and empty texts: an estimate of 0 minutes becomes '2', while a degree of 0
 * merely becomes '0'.
 */
const progressFromCloud = ({ scanEstimateTime, scanDegree, calcuDegree, algEstimateTime }: Partial<ZarStatus>) => ({
  scanEstimateTime: scanEstimateTime || '2',
  scanDegree: scanDegree || '0',
  calcuDegree: calcuDegree || '0',
  algEstimateTime: algEstimateTime || '0',
});

/**
 * Brings the device's values into the common form: a `percent` of '35%' becomes '35', and an
 * `optimize_apnum` of '12' becomes 12. A count that is missing or can't be parsed gives NaN, which
 * `||` turns into 0.
 */
export const lastRunAtDevice = ({ run_end_time, percent, optimize_apnum }: DeviceData): LastRun => ({
  lastOptTime: `${run_end_time ?? ''}`,
  lastOptPercent: `${percent ?? 0}`.replace('%', ''),
  lastOptApNum: Number.parseInt(optimize_apnum, 10) || 0,
});

/**
 * Missing fields become '', '0' and 0, so the result is complete even if the cloud reports no run.
 * Whoever must tell "no run" from "0 access points" has to look at `optimizeApnum` first.
 */
export const lastRunInCloud = ({ runEndTime, percent, optimizeApnum }: Partial<ZarStatus>): LastRun => ({
  lastOptTime: `${runEndTime ?? ''}`,
  lastOptPercent: `${percent ?? 0}`,
  lastOptApNum: optimizeApnum ?? 0,
});

/**
 * The parts are empty objects instead of being absent, so their fields can be read without
 * checking `code` first.
 */
const pageFailure = (code: number, msg: string): PageRecord => ({
  code,
  msg,
  statusData: {},
  historyData: {},
  timeData: {},
});

/**
 * Compares `enable` as text, so 1 and '1' both switch it on and everything else means off. A
 * `week` of '3' becomes 3; a missing one or 0 becomes 7. An empty record therefore gives: off, day
 * 7, '03:00'.
 */
const scheduleOf = ({ enable, week, time }: Partial<ZarSchedule | ZarTime>): Schedule => ({
  enable: `${enable}` === '1',
  week: Number.parseInt(`${week}`, 10) || DEFAULT_WEEK,
  time: time || DEFAULT_TIME,
});

/** Throws with the reason if it can't be read. */
export const readSchedule = async (network: NetworkRecord, fromNimbo: boolean): Promise<Schedule> => {
  if (!fromNimbo) {
    const { data } = await askMainDevice(network, getKestroZarTime);
    // Defaults must not stand in for a failed read: `changeSchedule` merges the user's changes
    // into this result and writes the whole back.
    if (!data) throw new Error(I18n.t('zarMgr.getTimeFail'));
    return scheduleOf(data);
  }
  const { mainDeviceSn = '' } = network;
  const { data } = await atCloud(network, (groupId) => getZarTime(groupId, mainDeviceSn));
  // A reply without `data` counts as the default schedule, not as a failure.
  return scheduleOf(data ?? {});
};

/**
 * Drops the reason for the failure; the page's readers then answer with -2 and a general text.
 */
const readScheduleIfAny = (network: NetworkRecord, fromNimbo: boolean) =>
  readSchedule(network, fromNimbo).catch(() => undefined);

const timeDataOf = ({ enable, week, time }: Schedule): TimeData => ({
  hasOpenTimeZar: enable,
  weekZar: week,
  timeZar: time,
});

const readPageFromDevice = async (network: NetworkRecord): Promise<PageRecord> => {
  const state = await readAtDevice(network, 'status');
  if (!state) return pageFailure(-1, I18n.t('zarMgr.getStatusFail'));
  const schedule = await readScheduleIfAny(network, false);
  if (!schedule) return pageFailure(-2, I18n.t('zarMgr.getTimeFail'));
  // A last run that can't be read doesn't fail the page: `code` stays 0 and just `msg` tells of
  // it. An answer without `optimize_apnum` leaves the history empty, with no message.
  const lastRun = await readAtDevice(network, 'aplist');
  return {
    code: 0,
    msg: lastRun ? '' : I18n.t('zarMgr.getHistoryFail'),
    statusData: statusFromDevice(state),
    historyData: lastRun?.optimize_apnum ? lastRunAtDevice(lastRun) : {},
    timeData: timeDataOf(schedule),
  };
};

const readPageFromCloud = async (network: NetworkRecord): Promise<PageRecord> => {
  const { success, msg, data } = await readInCloud(network);
  if (!success) return pageFailure(-1, msg || I18n.t('zarMgr.getStatusFail'));
  const schedule = await readScheduleIfAny(network, true);
  if (!schedule) return pageFailure(-2, I18n.t('zarMgr.getTimeFail'));
  // -1 marks a missing count, so that 0 still passes as a result: a run that optimised no access
  // point has a history.
  const { optimizeApnum = -1 } = data;
  // The cloud's status counts only while `isRunning` is set. With `isRunning` false, even "FINISH"
  // is shown as "INIT" here, unlike when polling.
  return {
    code: 0,
    msg: '',
    statusData: { status: (data.isRunning && `${data.status ?? ''}`) || 'INIT', ...progressFromCloud(data) },
    historyData: optimizeApnum >= 0 ? lastRunInCloud(data) : {},
    timeData: timeDataOf(schedule),
  };
};

/** Reads all that the main page shows. Never throws: `code` is 0, -1 without the state, -2 without the schedule. */
export const zarMainPageInfo = (network: NetworkRecord, fromNimbo: boolean): Promise<PageRecord> =>
  (fromNimbo ? readPageFromCloud : readPageFromDevice)(network);

const readProgressFromDevice = async (network: NetworkRecord): Promise<PollRecord> => {
  // Asks without `readAtDevice`, because `isUnanswered` is needed to tell silence from other
  // failures.
  const { isUnanswered, data: state } = await askMainDevice(network, (sid, host) =>
    getKestroZarStatus(sid, { mode: 'status' }, host),
  );
  if (!state) return { code: -1, msg: I18n.t('zarMgr.getStatusFail'), statusData: {}, isAway: isUnanswered };
  const lastRun = await readAtDevice(network, 'aplist');
  // If the last run couldn't be read, spreading it adds nothing: the progress still counts,
  // without the fields of `LastRun`.
  return { code: 0, msg: '', statusData: { ...statusFromDevice(state), ...(lastRun && lastRunAtDevice(lastRun)) } };
};

const readProgressFromCloud = async (network: NetworkRecord): Promise<PollRecord> => {
  const { success, msg, data, isUnanswered } = await readInCloud(network);
  if (!success) {
    return { code: -1, msg: msg || I18n.t('zarMgr.getStatusFail'), statusData: {}, isAway: isUnanswered };
  }
  const reportedStatus = `${data.status || 'INIT'}`;
  // A run that was broken off leaves its status behind.
  const wasBrokenOff = data.isRunning === false && isTuning(reportedStatus);
  // With `isRunning` false, "SCAN" becomes "INIT" but "FINISH" stays, so a poller can still see
  // the end. If the cloud leaves `isRunning` out, the status is kept as reported.
  const status = wasBrokenOff ? 'INIT' : reportedStatus;
  return { code: 0, msg: '', statusData: { status, ...progressFromCloud(data), ...lastRunInCloud(data) } };
};

/** Reads a run's progress, and its result once it has finished. Never throws: `code` is 0 or -1. */
export const zarLoopGetStatus = (network: NetworkRecord, fromNimbo: boolean): Promise<PollRecord> =>
  (fromNimbo ? readProgressFromCloud : readProgressFromDevice)(network);
