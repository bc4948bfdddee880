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
  /** The user cancelled it before any device had been upgraded. */
  isCalledOff?: boolean;
  devices: JobDevice[];
  /** Devices that have left the network since. Their firmware is unknown. */
  gone?: JobDevice[];
  startTime?: number;
  finishedTime?: number;
};

type Log = Awaited<ReturnType<typeof getLatestLogDetails>>;

/**
 * Adds to the cloud's record of an upgrade how far it has come on each device, by the firmware that the device reports
 * now. Devices that have left the network since are listed apart, in `gone`. Without a record, the job has no devices.
 * Throws if the record or the devices can't be read.
 */
const withDevices = async (network: NetworkRecord, { logList = [], ...log }: Log): Promise<Job> => {
  if (log.hasNone) return { isRunning: false, devices: [] };
  if (!log.success) throw new Error(log.msg);
  // Even a list that was read a moment ago is too old here.
  store.dispatch(appActions.clearCloudDeviceList());
  const { success, msg, deviceList } = await getDevicesList(network, true);
  if (!success) throw new Error(msg);
  const currentDevices = new Map(deviceList.map((device) => [device.serialNumber, device]));
  // A controller that is offline lists none of its access points.
  const isListComplete = network.businessType !== 'AC';
  const allDevices = logList.map((entry): JobDevice => {
    const currentDevice = currentDevices.get(entry.deviceSn);
    const softwareVersion = currentDevice?.softwareVersion;
    const wanted = entry.recommendSoftwareVersion ?? entry.targetVersion ?? '';
    const isNew = !!softwareVersion && hasVersion(softwareVersion, wanted);
    const oldState = isOnlineNow(currentDevice) ? 'old' : 'away';
    const state = isNew ? 'done' : oldState;
    return { ...entry, serialNumber: entry.deviceSn, state, softwareVersion, wanted };
  });
  const goneDevices = allDevices.filter(({ serialNumber }) => isListComplete && !currentDevices.has(serialNumber));
  const devices = allDevices.filter((device) => !goneDevices.includes(device));
  const isRunning = log.status === 'EXECUTING';
  // The cloud doesn't tell that an upgrade was cancelled. It then neither runs nor has an end, and has changed nothing.
  const hasEnd = !!log.finishedTime;
  const hasResults = !!log.failCount || devices.some(({ state }) => state === 'done');
  const isCalledOff = !isRunning && !hasEnd && !hasResults;
  return { ...log, isRunning, isCalledOff, devices, gone: goneDevices };
};

/** Reads an upgrade, the newest one without `jobId`, with how far it has come on each of its devices. */
export const readJob = async (network: NetworkRecord, jobId?: string): Promise<Job> =>
  withDevices(network, await getLatestLogDetails(network, jobId));

/** Returns the devices that don't have the firmware of the last job, if it ended within the last day. */
export const readLastFailures = async (network: NetworkRecord): Promise<JobDevice[]> => {
  const log = await getLatestLogDetails(network);
  const hasEnded = log.success && log.status !== 'EXECUTING' && !!log.finishedTime;
  if (!hasEnded || !isRecent(log)) return [];
  return (await withDevices(network, log)).devices.filter(({ state }) => state !== 'done');
};
