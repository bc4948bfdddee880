import { tell } from '#/components/overlay/tell';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { type Routes, replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { noteSentAway } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { abortUpgradeDevices, getLatestLogDetails, getUpgradeJobUniqueId } from './cloudUpgradeApi';

/** Without `startTime`, it begins at once. Without `snList`, it takes every device that has new firmware. */
type Wish = { startTime?: number; snList?: string[] };

/** `id`: the job's, if the cloud lists it already. `isOther`: it isn't the upgrade that the user wanted. */
export type StartedUpgrade = { id?: string; isWaiting: boolean; isOther?: boolean };

/** For `writeAndVerify`. Never returns false: the cloud may still be trying after the phone has given up. */
const demandStatus = async (network: NetworkRecord, wanted: 'EXECUTING' | 'IDLE') => {
  const { status } = await getUpgradeJobUniqueId(network);
  if (status !== wanted) throw new Unanswered();
  return true;
};

const hasDevices = async (network: NetworkRecord, jobId: string, snList: string[]) => {
  const { success, logList = [] } = await getLatestLogDetails(network, jobId);
  if (!success) throw new Unanswered();
  // The cloud may not list the devices yet.
  return !logList.length || (logList.length === snList.length && logList.every((one) => snList.includes(one.deviceSn)));
};

/**
 * Begins or plans an upgrade. The cloud runs one at a time: if it refuses or doesn't answer, returns the one that exists. That
 * may be the user's own, from an earlier try.
 */
export const beginUpgrade = async (
  network: NetworkRecord,
  { startTime, snList }: Wish,
  ask: () => Promise<CloudResult>,
): Promise<StartedUpgrade> => {
  const order = async () => {
    const reply = await callInTenant(network, ask);
    if (reply.isUnanswered) throw new Unanswered();
    return reply;
  };
  const reply = await writeAndVerify(order, () => demandStatus(network, 'EXECUTING'));
  if (!startTime) noteSentAway(network, 'updating');
  const job = await getUpgradeJobUniqueId(network);
  // The network's page shows whether there is something to upgrade.
  refreshNetInfoDetail(true);
  const id = job.status === 'EXECUTING' ? job.jobUniqueId : undefined;
  if (reply?.success) return { id, isWaiting: !!startTime };
  if (job.status !== 'EXECUTING') {
    throw reply ? new Error(labelled(I18n.t('upgradeNet.upgradeOperError'), reply.msg)) : new Unanswered();
  }
  const isThen = startTime ? job.startTime === startTime : !job.isScheduleUpgrade;
  const isWanted = isThen && (!snList || (await hasDevices(network, job.jobUniqueId, snList)));
  return { id, isWaiting: job.isScheduleUpgrade, isOther: !isWanted };
};

/** Cancels an upgrade that waits for its hour. Returns false if it has begun by now: then it goes on. */
export const callOff = async (network: NetworkRecord, jobId: string): Promise<boolean> => {
  const job = await getUpgradeJobUniqueId(network);
  if (job.status === 'ERROR') throw new Error(job.msg);
  // Another user has cancelled it, or an earlier try has, without an answer.
  if (job.status === 'IDLE' || job.jobUniqueId !== jobId) return true;
  if (!job.isScheduleUpgrade) return false;
  await changeAtCloud(
    network,
    (groupId) => abortUpgradeDevices(groupId, jobId),
    () => demandStatus(network, 'IDLE'),
  );
  refreshNetInfoDetail(true);
  return true;
};

type Owner = Pick<Routes['Upgrading'], 'network' | 'fromNimbo'>;

/** Replaces the screen in front by the progress of an upgrade. */
export const openRunning = ({ network, fromNimbo }: Owner, id?: string) => {
  refreshNetInfoDetail(fromNimbo);
  replace('Upgrading', { network, fromNimbo, jobUniqueId: id, isScheduleUpgrade: false });
};

/** Shows the upgrade that runs or waits now, and says so if it isn't the user's. */
export const showUpgrade = (owner: Owner, { id, isWaiting, isOther }: StartedUpgrade, showWaiting?: () => void) => {
  if (isOther) {
    tell('deviceUpdate.otherFirst', I18n.t(isWaiting ? 'deviceUpdate.otherWaits' : 'deviceUpdate.otherRuns'));
  }
  if (isWaiting) showWaiting?.();
  else openRunning(owner, id);
};
