import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { isOlder } from '../local/firmwareNeed';
import { getLatestLogDetails, type RecommendUpgradeDevice } from './cloudUpgradeApi';

/** A device of a job. `state` is what the device itself tells: it runs the new firmware, the old one, or is away. */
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
  startTime?: number;
  finishedTime?: number;
};

/** A job, or the newest one, with what became of its devices. */
export const readJob = async (network: NetworkRecord, jobId?: string): Promise<Job> => {
  const { logList = [], ...log } = await callInTenant(network, () => getLatestLogDetails(network.nimboGroupId, jobId));
  if (log.hasNone) return { isRunning: false, devices: [] };
  if (!log.success) throw new Error(log.msg);
  // What was read a moment ago is too old here.
  store.dispatch(appActions.clearCloudDeviceList());
  const { success, msg, deviceList } = await getDevicesList(network, true);
  if (!success) throw new Error(msg);
  const present = new Map(deviceList.map((device) => [device.serialNumber, device]));
  const devices = logList.map((entry): JobDevice => {
    const { softwareVersion, onlineStatus } = present.get(entry.deviceSn) ?? {};
    const wanted = entry.recommendSoftwareVersion ?? entry.targetVersion ?? '';
    const isNew = !!softwareVersion && (softwareVersion === wanted || isOlder(wanted, softwareVersion));
    const state = isNew ? 'done' : onlineStatus === 'ON' ? 'old' : 'away';
    return { ...entry, serialNumber: entry.deviceSn, state, softwareVersion, wanted };
  });
  const isRunning = log.status === 'EXECUTING';
  const isCalledOff =
    !isRunning && !log.finishedTime && !log.failCount && !devices.some(({ state }) => state === 'done');
  return { ...log, isRunning, isCalledOff, devices };
};
