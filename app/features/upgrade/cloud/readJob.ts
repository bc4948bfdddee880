import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { hasVersion } from '../versionLabel';
import { getLatestLogDetails, isRecent, type RecommendUpgradeDevice } from './cloudUpgradeApi';

/** A device of a job. `state` comes from the device itself: it runs the new firmware, the old one, or is offline. */
export type JobDevice = RecommendUpgradeDevice & {
  state: 'done' | 'old' | 'away';
  softwareVersion?: string;
  wanted: string;
};

export type Job = {
  isRunning: boolean;
  /** It ended before anything was installed. */
  isCalledOff?: boolean;
  devices: JobDevice[];
  /** Devices that have left the network since. Their firmware is unknown. */
  gone?: JobDevice[];
  startTime?: number;
  finishedTime?: number;
};

type Log = Awaited<ReturnType<typeof getLatestLogDetails>>;

/** Reads the state of a job's devices. */
const withDevices = async (network: NetworkRecord, { logList = [], ...log }: Log): Promise<Job> => {
  if (log.hasNone) return { isRunning: false, devices: [] };
  if (!log.success) throw new Error(log.msg);
  // Even a list that was read a moment ago is too old here.
  store.dispatch(appActions.clearCloudDeviceList());
  const { success, msg, deviceList } = await getDevicesList(network, true);
  if (!success) throw new Error(msg);
  const current = new Map(deviceList.map((device) => [device.serialNumber, device]));
  // A controller that is offline lists none of its access points.
  const isWhole = network.businessType !== 'AC';
  const all = logList.map((entry): JobDevice => {
    const currentDevice = current.get(entry.deviceSn);
    const softwareVersion = currentDevice?.softwareVersion;
    const wanted = entry.recommendSoftwareVersion ?? entry.targetVersion ?? '';
    const isNew = !!softwareVersion && hasVersion(softwareVersion, wanted);
    const state = isNew ? 'done' : isOnlineNow(currentDevice) ? 'old' : 'away';
    return { ...entry, serialNumber: entry.deviceSn, state, softwareVersion, wanted };
  });
  const gone = all.filter(({ serialNumber }) => isWhole && !current.has(serialNumber));
  const devices = all.filter((device) => !gone.includes(device));
  const isRunning = log.status === 'EXECUTING';
  const isCalledOff =
    !isRunning && !log.finishedTime && !log.failCount && !devices.some(({ state }) => state === 'done');
  return { ...log, isRunning, isCalledOff, devices, gone };
};

/** Reads a job, or the newest one, with the state of its devices. */
export const readJob = async (network: NetworkRecord, jobId?: string): Promise<Job> =>
  withDevices(network, await getLatestLogDetails(network, jobId));

/** Returns the devices that don't have the firmware of the last job, if it ended within the last day. */
export const readLastFailures = async (network: NetworkRecord): Promise<JobDevice[]> => {
  const log = await getLatestLogDetails(network);
  const hasEnded = log.success && log.status !== 'EXECUTING' && !!log.finishedTime;
  if (!hasEnded || !isRecent(log)) return [];
  return (await withDevices(network, log)).devices.filter(({ state }) => state !== 'done');
};
