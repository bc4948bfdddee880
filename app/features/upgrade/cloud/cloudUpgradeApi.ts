import dayjs from 'dayjs';
import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type CloudRequest,
  type CloudResult,
  cloudCall,
  demand,
  failed,
  type GroupId,
  type ProxyRequest,
  type Reply,
  route,
  send,
} from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

// The cloud recommends firmware for the devices of a network and installs it, at once or at a chosen hour. Functions
// with a group's id are single requests, to be sent within the network's tenant. Those with a network enter it
// themselves.

type Network = Pick<NetworkRecord, 'nimboGroupId' | 'tenantId'>;

/** A device with the firmware that the cloud recommends for it; more fields than these. */
export type RecommendUpgradeDevice = {
  serialNumber: string;
  productClass: string;
  /** "GATEWAY", "QO", "SWITCH", "AC", "AP", "BRIDGE" or another. */
  commonType: string;
  mac?: string;
  recommendSoftwareVersion?: string;
  targetVersion?: string;
  releaseNotes?: string;
};

type UpgradeJob = { jobUniqueId: string; beginDate?: number; startInterval?: string; createTime?: number };

/** `startTime` in milliseconds since the epoch; `isScheduleUpgrade`: that hour is still to come. */
export type RunningJob = { status: 'EXECUTING'; jobUniqueId: string; startTime?: number; isScheduleUpgrade: boolean };

type Unreadable = { status: 'ERROR'; msg?: string };

export type UpgradeCheckResult =
  | RunningJob
  | Unreadable
  | { status: 'NONEED' }
  | { status: 'NEEDUPDATE'; totalCount: number; deviceList: RecommendUpgradeDevice[] };

/** `status` is "EXECUTING" while the job runs or waits for its hour. Times in milliseconds since the epoch. */
type UpgradeLogDetails = {
  status: string;
  /** Here a device's serial number is called `deviceSn`. */
  logList: (RecommendUpgradeDevice & { deviceSn: string })[];
  failCount: number;
  finishedTime: number;
  startTime: number;
};

const DAY = 24 * 3600 * 1000;

/** Whether a job ended within the last day. */
export const isRecent = ({ finishedTime = Date.now() }: { finishedTime?: number }): boolean =>
  finishedTime >= Date.now() - DAY;

const jobsRequestFor = (groupId: GroupId, count: number): CloudRequest<{ jobList: UpgradeJob[] }> => ({
  method: 'GET',
  route: route`/service/api/recommendUpgrade/jobs?group_id=${groupId}&page=1&per_page=${count}&access_token=`,
  timeout: 8000,
  mayLack: ['jobList'],
});

const stateRequestFor = (groupId: GroupId, jobId: string): CloudRequest<{ status: string }> => ({
  method: 'GET',
  route: route`/service/api/recommendUpgrade/logs?group_id=${groupId}&job_unique_id=${jobId}&access_token=`,
  timeout: 8000,
  wait: 5000,
});

const PER_PAGE = 1000;

const logRequestFor = (groupId: GroupId, jobId: string, page: number): CloudRequest<UpgradeLogDetails> => ({
  method: 'GET',
  route: route`/service/api/recommendUpgrade/logs?group_id=${groupId}&job_unique_id=${jobId}&page=${page}&per_page=${PER_PAGE}&access_token=`,
  timeout: 8000,
});

type Recommended = { totalCount: number; deviceList: RecommendUpgradeDevice[] };

const devicesRequestFor = (groupId: GroupId, page: number): CloudRequest<Recommended> => ({
  method: 'GET',
  route: route`/service/api/recommendUpgrade/devices?group_id=${groupId}&status=ON&page=${page}&per_page=${PER_PAGE}&access_token=`,
  timeout: 12000,
  mayLack: ['deviceList'],
});

/** Reads a list that the cloud returns in pages. Returns the first answer, and the list of all pages. */
const readAllPages = async <R, T>(
  network: Network,
  requestFor: (page: number) => CloudRequest<R>,
  listOf: (reply: Reply<R>) => T[] | undefined,
) => {
  const reply = await withTenant(network, () => send(requestFor(1)));
  const list = [...(listOf(reply) ?? [])];
  for (let page = 2; list.length === (page - 1) * PER_PAGE; page++) {
    list.push(...(listOf(await withTenant(network, () => demand(requestFor(page)))) ?? []));
  }
  return { reply, list };
};

/** Returns when a job is to begin: the day comes from `beginDate`, the time of day from `startInterval`. */
const plannedStart = ({ startInterval, beginDate }: UpgradeJob): number | undefined => {
  if (!startInterval || !beginDate) return undefined;
  const interval = dayjs(startInterval);
  // A whole date was set in another time zone, whose day begins at another moment.
  const isWholeDate = interval.valueOf() >= beginDate && interval.valueOf() < beginDate + DAY;
  const day = isWholeDate ? interval : dayjs(beginDate);
  return day.startOf('day').hour(interval.hour()).minute(interval.minute()).valueOf();
};

/** The cloud gives the start of a job in whole minutes. */
const START_TOLERANCE_MS = 100 * 1000;

/**
 * In the international edition, a job that begins at once has no hour of its own: then it began when it was created.
 */
export const jobStartTime = (job: UpgradeJob): number | undefined => {
  const { createTime } = job;
  const start = plannedStart(job);
  return Constant.isIntlVersion() && createTime && (start ?? 0) < createTime - START_TOLERANCE_MS ? createTime : start;
};

/** Returns the id of the newest upgrade that the cloud lists for a network. Throws if the cloud doesn't tell. */
export const getNewestJobId = async (network: Network): Promise<string | undefined> => {
  const { jobList = [] } = await withTenant(network, () => demand(jobsRequestFor(network.nimboGroupId, 1)));
  return jobList[0]?.jobUniqueId;
};

const isFutureStart = (startTime?: number) => !!startTime && Date.now() < startTime;

/**
 * Returns the id of the network's newest upgrade (`jobUniqueId`), with its start and the status "EXECUTING", if it runs
 * or waits for its hour. Otherwise returns no id: the status is "IDLE", or "ERROR" if the upgrade can't be read.
 */
export const getUpgradeJobUniqueId = async (
  network: Network,
): Promise<RunningJob | Unreadable | { status: 'IDLE'; msg: string }> => {
  try {
    const { jobList } = await withTenant(network, () => demand(jobsRequestFor(network.nimboGroupId, 1)));
    const job = jobList?.[0];
    const { status } = job
      ? await withTenant(network, () => demand(stateRequestFor(network.nimboGroupId, job.jobUniqueId)))
      : {};
    if (job && !status) throw new Error(I18n.t('deviceUpdate.notRead'));
    if (!job || status !== 'EXECUTING') return { status: 'IDLE', msg: '' };
    const startTime = jobStartTime(job);
    return { status, jobUniqueId: job.jobUniqueId, startTime, isScheduleUpgrade: isFutureStart(startTime) };
  } catch (error) {
    return { status: 'ERROR', msg: failed(error).msg };
  }
};

/**
 * Returns whether a network's devices need new firmware, and which ones; or the upgrade that is already running or
 * waiting. The status is "ERROR" if the network isn't in the cloud, or if the cloud refuses to tell. Throws if the
 * connection fails.
 */
export const checkUpdate = async (network: Network): Promise<UpgradeCheckResult> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId || !Number.isFinite(Number(nimboGroupId)))
    return { status: 'ERROR', msg: I18n.t('domain.updateErrorTip') };
  const job = await getUpgradeJobUniqueId(network);
  // A job that began a day ago, or at an unknown time, is over.
  const isOver = job.status === 'EXECUTING' && (job.startTime ?? 0) < Date.now() - DAY;
  if (job.status !== 'IDLE' && !isOver) return job;
  const recommended = await readAllPages(
    network,
    (page) => devicesRequestFor(nimboGroupId, page),
    ({ deviceList }) => deviceList,
  );
  const { code, msg, totalCount = 0 } = recommended.reply;
  if (code !== 0) return { status: 'ERROR', msg };
  return totalCount === 0 ? { status: 'NONEED' } : { status: 'NEEDUPDATE', totalCount, deviceList: recommended.list };
};

/** `hasNone`: nothing was ever upgraded here. */
type Log = CloudResult<UpgradeLogDetails> & { hasNone?: true };

/**
 * Returns the devices of an upgrade and how it went; without `jobId`, of the newest one. Never throws: `success` tells
 * whether that could be read. `hasNone`: the network has never been upgraded.
 */
export const getLatestLogDetails = async (network: Network, jobId?: string): Promise<Log> => {
  const { nimboGroupId } = network;
  try {
    const { jobList = [] } = await withTenant(network, () => demand(jobsRequestFor(nimboGroupId, jobId ? 20 : 1)));
    if (!jobList.length) return { success: false, msg: I18n.t('deviceUpdate.noLog'), hasNone: true };
    const job = jobId ? jobList.find(({ jobUniqueId }) => jobUniqueId === jobId) : jobList[0];
    const id = jobId ?? (job as UpgradeJob).jobUniqueId;
    const { reply, list } = await readAllPages(
      network,
      (page) => logRequestFor(nimboGroupId, id, page),
      ({ logList }) => logList,
    );
    const { code, msg = '' } = reply;
    return { ...reply, logList: list, success: code === 0, msg, startTime: job && jobStartTime(job) };
  } catch (error) {
    return failed(error);
  }
};

/** If the service doesn't answer, the cloud's proxy asks it again. */
const retriedByProxy = (path: string, data: Partial<UpgradeOrder>): CloudRequest => ({
  via: 'direct',
  method: 'POST',
  route: Urls.nimboPath.proxy,
  data: { method: 'POST', route: path, data, timeout: 8000, retryTimes: 5 } satisfies ProxyRequest,
});

/** Midnight of today or tomorrow. */
export const dayOf = (tomorrow: boolean) =>
  dayjs()
    .startOf('day')
    .add(tomorrow ? 1 : 0, 'day');

export const twoDigits = (number: number) => `${number}`.padStart(2, '0');

/** The hour in which a job begins, and until when it may. */
export const intervalOf = (hour: number) => ({
  startInterval: `${twoDigits(hour)}:00`,
  endInterval: `${twoDigits(Math.min(hour + 1, 23))}:59`,
});

/** Without `snList`, all devices with newer firmware. `status` "ON": only those that are online. */
type UpgradeOrder = {
  groupId: GroupId;
  status?: 'ON';
  snList?: string[];
  /** `beginDate`: the start of the day, in milliseconds. */
  schedule?: { beginDate: number; startInterval: string; endInterval?: string; timeZoneId?: string };
};

export const startJob = cloudCall((condition: UpgradeOrder) =>
  retriedByProxy('/service/api/recommendUpgrade/condition?&access_token=', condition),
);

/**
 * Has the cloud upgrade the devices in `snList`, or all for which it recommends new firmware. `hour`: of today or
 * `tomorrow`; -1: at once.
 */
export const updateAllIn = (
  groupId: GroupId,
  onlineOnly = true,
  hour = -1,
  tomorrow = false,
  snList: string[] = [],
) => {
  const now = dayjs();
  const schedule =
    hour === -1
      ? { startInterval: now.format('HH:mm'), beginDate: now.startOf('day').valueOf() }
      : { ...intervalOf(hour), beginDate: dayOf(tomorrow).valueOf() };
  return startJob({
    groupId,
    status: onlineOnly ? 'ON' : undefined,
    snList: snList.length ? snList : undefined,
    schedule,
  });
};

export const abortUpgradeDevices = cloudCall((groupId: GroupId, jobId: string) =>
  retriedByProxy(route`/service/api/recommendUpgrade/job/abort/${jobId}?group_id=${groupId}&access_token=`, {}),
);

/** One hour that is offered. `luck`: the recommended one, and the one to avoid. */
export type UpgradeHourSlot = { day: string; hour: number; content: string; luck?: 'good' | 'bad'; luckWords?: string };

export type UpgradeScheduleChoice = {
  today: UpgradeHourSlot[];
  tomorrow: UpgradeHourSlot[];
  bestHour: number;
  worstHour: number;
};

export const worstHourOf = (dayOfMonth: number) => (dayOfMonth % 4) + 8;

/** Returns the hours of a day that the user can choose, with the recommended one marked. */
export const slotsOf = (day: string, from: number, to: number, bestHour: number, worstHour: number) =>
  Array.from({ length: Math.max(0, to - from + 1) }, (_, index): UpgradeHourSlot => {
    const hour = from + index;
    const slot = { day, hour, content: `${hour}:00` };
    if (hour === bestHour) {
      return { ...slot, luck: 'good', luckWords: `(${I18n.t('common.recommendInUpdateCalendar')})` };
    }
    return hour === worstHour ? { ...slot, luck: 'bad', luckWords: '' } : slot;
  });

/** The next 24 hours. */
export const createUpgradeSchedule = (): UpgradeScheduleChoice => {
  const now = dayjs();
  const best = (now.date() % 3) + 2;
  const worst = worstHourOf(now.date());
  return {
    today: slotsOf(I18n.t('upgradeNet.today'), now.hour() + 1, 23, best, worst),
    tomorrow: slotsOf(I18n.t('upgradeNet.tomorrow'), 0, now.hour(), best, worst),
    bestHour: best,
    worstHour: worst,
  };
};

const kinds: Record<string, [rank: number, label: string]> = {
  GATEWAY: [1, 'deliveryReport.gateway'],
  QO: [1, 'deliveryReport.wirelessRouter'],
  SWITCH: [2, 'deliveryReport.switch'],
  AC: [3, 'addDevice.ac'],
  AP: [4, 'deliveryReport.wirelessAp'],
  BRIDGE: [4, 'utils.netBridge'],
  // The lists of devices call them so.
  PYK: [4, 'utils.netBridge'],
};

export const getUpgradeSort = (commonType: string) => kinds[commonType]?.[0] ?? 4;
export const getUpgradeCommonTypeName = (commonType: string) => I18n.t(kinds[commonType]?.[1] ?? 'common.unknow');
