import { tell } from '#/components/overlay/tell';
import { ensureSuccess, Refused, sayNothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { replace } from '#/core/navigation';
import { untilDone } from '#/core/storage/untilDone';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { labelled, sentences } from '#/core/text/phrases';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { isUpdating, noteSentAway, noteUpdated } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { syncListOf } from '#/model/sync/syncNetworks';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { abortUpgradeDevices, getLatestLogDetails, getNewestJobId, getUpgradeJobUniqueId } from './cloudUpgradeApi';
import { type CurrentUpgrade, noteNewUpgrade, readUnlistedUpgrade } from './newUpgrade';

/**
 * Without `startTime`, it begins at once. Without `snList`, it takes every device that has new firmware: `expectedSns`,
 * as far as the phone knows.
 */
type UpgradeWish = { startTime?: number; snList?: string[]; expectedSns?: string[] };

/** `id`: the job's, if the cloud lists it already. `isOther`: it isn't the upgrade that the user wanted. */
export type StartedUpgrade = { id?: string; isWaiting: boolean; isOther?: boolean };

type JobState = Awaited<ReturnType<typeof getUpgradeJobUniqueId>>;
type RunningJob = Extract<JobState, { status: 'EXECUTING' }>;

/**
 * Returns true if the network's newest upgrade is as wanted. Throws otherwise, and never returns false: the cloud may
 * still be trying after the phone has given up.
 */
const demandState = async (network: NetworkRecord, isWanted: (job: JobState) => boolean) => {
  const job = await getUpgradeJobUniqueId(network);
  if (job.status === 'ERROR' || !isWanted(job)) throw new Unanswered();
  return true;
};

/** Returns whether an upgrade has exactly these devices. */
const hasDevices = async (network: NetworkRecord, jobId: string, snList: string[]) => {
  const { success, logList = [] } = await getLatestLogDetails(network, jobId);
  if (!success) throw new Unanswered();
  // The cloud may not list the devices yet.
  if (!logList.length) return true;
  return logList.length === snList.length && logList.every(({ deviceSn }) => snList.includes(deviceSn));
};

/** For `catch` of the read before an order: throws the error again. If the cloud has refused, says what that means. */
const sayNotStarted = (error: unknown): never => {
  if (!(error instanceof Refused)) return sayNothingSent(error);
  const text = sentences(I18n.t('upgradeNet.upgradeOperError'), error.hasReason && error.message);
  throw new Refused(text, error.code);
};

/** Returns the upgrade that waits for its hour, or has begun by now. Empty if there is none. */
export const readPlannedUpgrade = async (network: NetworkRecord): Promise<Partial<CurrentUpgrade>> => {
  const job = (await readUnlistedUpgrade(network)) ?? (await getUpgradeJobUniqueId(network));
  if (job.status === 'ERROR') throw new Error(job.msg);
  return job.status === 'IDLE' ? {} : job;
};

/**
 * Notes that an upgrade is over: devices that are offline from now on have another reason. First reads the list of
 * projects again, which may still count restarting devices as offline.
 */
export const noteUpgradeEnd = async (network: NetworkRecord): Promise<void> => {
  const endedAt = Date.now();
  await syncListOf(network);
  noteUpdated(network.lnid, endedAt);
};

/** Asks the cloud from time to time whether the upgrade is over, and notes that: the user may have left its page. */
const followUpgrade = (network: NetworkRecord) => {
  const look = async () => {
    if (await readUnlistedUpgrade(network)) return;
    const { status } = await getLatestLogDetails(network);
    if (status && status !== 'EXECUTING') await noteUpgradeEnd(network);
  };
  untilDone(look, () => !isUpdating(network.lnid) || !store.getState().app.nimboAuth)();
};

/**
 * Has the cloud begin an upgrade, now or at `startTime`, with the request `sendOrder`. The cloud runs one at a time: if
 * it refuses or doesn't answer, returns the upgrade that exists, or throws if there is none. That upgrade may be the
 * wanted one, from an earlier try, or another (`isOther`).
 */
export const beginUpgrade = async (
  network: NetworkRecord,
  { startTime, snList, expectedSns = snList }: UpgradeWish,
  sendOrder: () => Promise<CloudResult>,
): Promise<StartedUpgrade> => {
  const demandReply = async () => {
    const reply = await callInTenant(network, sendOrder);
    if (reply.isUnanswered) throw new Unanswered();
    return reply;
  };
  const formerId = await getNewestJobId(network).catch(sayNotStarted);
  const reply = await writeAndVerify(demandReply, () => demandState(network, ({ status }) => status === 'EXECUTING'));
  const job = await getUpgradeJobUniqueId(network);
  // The cloud may not list a new upgrade yet. If it has refused, only one that runs already takes devices offline.
  const hasBegun = reply?.success ? !startTime : job.status === 'EXECUTING' && !job.isScheduleUpgrade;
  if (hasBegun) {
    noteSentAway(network, 'updating');
    followUpgrade(network);
  }
  // The network's page shows whether there is something to upgrade.
  refreshNetInfoDetail(true);
  if (reply?.success) {
    const isWaiting = !!startTime;
    if (job.status === 'EXECUTING' && job.jobUniqueId !== formerId) return { id: job.jobUniqueId, isWaiting };
    await noteNewUpgrade(network, { startTime, snList: expectedSns, formerId });
    return { isWaiting };
  }
  if (job.status !== 'EXECUTING') {
    throw reply ? new Error(labelled(I18n.t('upgradeNet.upgradeOperError'), reply.msg)) : new Unanswered();
  }
  const hasWantedStart = startTime ? job.startTime === startTime : !job.isScheduleUpgrade;
  const isWanted = hasWantedStart && (!snList || (await hasDevices(network, job.jobUniqueId, snList)));
  return { id: job.jobUniqueId, isWaiting: job.isScheduleUpgrade, isOther: !isWanted };
};

/**
 * Cancels an upgrade that waits for its hour, and waits until the cloud shows that. Returns false if it has begun by
 * now: then it goes on.
 */
export const callOff = async (network: NetworkRecord, jobId: string): Promise<boolean> => {
  const isListed = (job: JobState): job is RunningJob => job.status === 'EXECUTING' && job.jobUniqueId === jobId;
  const job = await getUpgradeJobUniqueId(network);
  if (job.status === 'ERROR') throw new Error(job.msg);
  // Another user has cancelled it, or an earlier try has, without an answer.
  if (!isListed(job)) return true;
  if (!job.isScheduleUpgrade) return false;
  const abort = async (groupId: number) => {
    await ensureSuccess(abortUpgradeDevices(groupId, jobId));
    // The cloud may go on listing it for some seconds, and takes no other upgrade until then.
    throw new Unanswered();
  };
  await changeAtCloud(network, abort, () => demandState(network, (state) => !isListed(state)));
  refreshNetInfoDetail(true);
  return true;
};

/** Replaces the screen in front by the progress of an upgrade. */
export const openRunning = ({ network, fromNimbo }: NetworkTarget, id?: string) => {
  refreshNetInfoDetail(fromNimbo);
  replace('Upgrading', { network, fromNimbo, jobUniqueId: id, isScheduleUpgrade: false });
};

/**
 * Shows the upgrade that runs or waits now, and says so if it isn't the user's. `showWaiting`: runs if it still waits
 * for its hour.
 */
export const showUpgrade = (
  target: NetworkTarget,
  { id, isWaiting, isOther }: StartedUpgrade,
  showWaiting?: () => void,
) => {
  if (isOther) {
    tell('deviceUpdate.otherFirst', I18n.t(isWaiting ? 'deviceUpdate.otherWaits' : 'deviceUpdate.otherRuns'));
  }
  if (isWaiting) showWaiting?.();
  else openRunning(target, id);
};
