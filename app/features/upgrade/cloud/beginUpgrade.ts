import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { type Routes, replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { abortUpgradeDevices, getUpgradeJobUniqueId } from './cloudUpgradeApi';

const newestJob = (network: NetworkRecord) => withTenant(network, () => getUpgradeJobUniqueId(network.nimboGroupId));

/** `id`: of the job, where the cloud lists it already. */
export type Begun = { id?: string; isWaiting: boolean };

/**
 * Begins or plans an upgrade. The cloud runs one at a time: when it refuses, or its answer is lost, and there is one, that
 * is the one to follow.
 */
export const beginUpgrade = async (
  network: NetworkRecord,
  isPlanned: boolean,
  ask: () => Promise<CloudResult>,
): Promise<Begun> => {
  const { success, msg } = await callInTenant(network, ask);
  const job = await newestJob(network).catch(() => undefined);
  if (job?.status === 'EXECUTING') {
    return { id: job.jobUniqueId, isWaiting: success ? isPlanned : job.isScheduleUpgrade };
  }
  if (!success) throw new Error(`${I18n.t('upgradeNet.upgradeOperError')}: ${msg}`);
  return { isWaiting: isPlanned };
};

/** Calls off an upgrade that waits for its hour. False when it has begun by now: then it goes on. */
export const callOff = async (network: NetworkRecord, jobId: string): Promise<boolean> => {
  const job = await newestJob(network);
  if (job.status === 'ERROR') throw new Error(job.msg);
  // Somebody else has called it off, or the answer to that was lost.
  if (job.status === 'IDLE' || job.jobUniqueId !== jobId) return true;
  if (!job.isScheduleUpgrade) return false;
  const { success, msg } = await callInTenant(network, () => abortUpgradeDevices(network.nimboGroupId, jobId));
  if (!success) throw new Error(msg);
  return true;
};

/** An upgrade has begun: its progress takes the place of the screen in front. */
export const openRunning = (
  { network, fromNimbo }: Pick<Routes['Upgrading'], 'network' | 'fromNimbo'>,
  id?: string,
) => {
  refreshNetInfoDetail(fromNimbo);
  replace('Upgrading', { network, fromNimbo, jobUniqueId: id, isScheduleUpgrade: false });
};
