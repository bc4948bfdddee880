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
import { isPreparing, notePreparation } from './preparation';

/** `isWaiting`: for its hour. `isOther`: it was there before the user's order. */
export type StartedUpgrade = { isWaiting: boolean; isOther?: boolean };

/** For `catch` of the read before an order: throws the error again. If the cloud has refused, says what that means. */
const sayNotStarted = (error: unknown): never => {
  if (!(error instanceof Refused)) return sayNothingSent(error);
  const text = sentences(I18n.t('upgradeNet.upgradeOperError'), error.hasReason && error.message);
  throw new Refused(text, error.code);
};

/**
 * Notes that an upgrade is over: devices that are offline from now on have another reason. First reads the list of
 * projects again, which may still count restarting devices as offline.
 */
export const noteUpgradeEnd = async (network: NetworkRecord): Promise<void> => {
  await syncListOf(network);
  noteUpdated(network.lnid);
};

/**
 * Notes that an upgrade runs. Then asks the cloud from time to time whether it is over, and notes that: the user may have
 * left its page.
 */
const followUpgrade = (network: NetworkRecord) => {
  noteSentAway(network, 'updating');
  const look = async () => {
    if (await isPreparing(network)) return;
    const { status } = await getLatestLogDetails(network);
    if (status && status !== 'EXECUTING') await noteUpgradeEnd(network);
  };
  untilDone(look, () => !isUpdating(network.lnid) || !store.getState().app.nimboAuth)();
};

/**
 * Has the cloud begin an upgrade with the request `sendOrder`, or plan it for a later hour (`isPlan`). The cloud has one
 * at a time: if it refuses because of another, returns that one.
 */
export const beginUpgrade = async (
  network: NetworkRecord,
  sendOrder: () => Promise<CloudResult>,
  isPlan = false,
): Promise<StartedUpgrade> => {
  const formerId = await getNewestJobId(network).catch(sayNotStarted);
  /** Throws instead of returning false: the cloud may still be trying after the phone has given up. */
  const isListed = async () => {
    if ((await getNewestJobId(network)) === formerId) throw new Unanswered();
    return true;
  };
  const order = async () => {
    const reply = await callInTenant(network, sendOrder);
    // After `Unanswered`, `writeAndVerify` calls `isListed` until the cloud lists the upgrade. A plan needs that even
    // after a success: it can't be shown before.
    if (reply.isUnanswered || (reply.success && isPlan)) throw new Unanswered();
    return reply;
  };
  const reply = await writeAndVerify(order, isListed);
  // The network's page shows whether there is something to upgrade.
  refreshNetInfoDetail(true);
  if (reply && !reply.success) {
    const job = await getUpgradeJobUniqueId(network);
    if (job.status !== 'EXECUTING') throw new Error(labelled(I18n.t('upgradeNet.upgradeOperError'), reply.msg));
    if (!job.isScheduleUpgrade) followUpgrade(network);
    return { isWaiting: job.isScheduleUpgrade, isOther: true };
  }
  if (!isPlan) {
    notePreparation(network, formerId);
    followUpgrade(network);
  }
  return { isWaiting: isPlan };
};

/**
 * Cancels an upgrade that waits for its hour, and waits until the cloud shows that. Returns false if it has begun by
 * now: then it goes on.
 */
export const callOff = async (network: NetworkRecord, jobId: string): Promise<boolean> => {
  /** Returns the upgrade as long as the cloud lists it. */
  const readPlan = async () => {
    const job = await getUpgradeJobUniqueId(network);
    if (job.status === 'ERROR') throw new Error(job.msg);
    return job.status === 'EXECUTING' && job.jobUniqueId === jobId ? job : undefined;
  };
  const plan = await readPlan();
  // Another user has cancelled it, or an earlier try has, without an answer.
  if (!plan) return true;
  if (!plan.isScheduleUpgrade) return false;
  const abort = async (groupId: number) => {
    await ensureSuccess(abortUpgradeDevices(groupId, jobId));
    // The cloud may go on listing it for some seconds, and takes no other upgrade until then. After `Unanswered`,
    // `changeAtCloud` calls `isOff` until it is gone.
    throw new Unanswered();
  };
  const isOff = async () => {
    if (await readPlan()) throw new Unanswered();
    return true;
  };
  await changeAtCloud(network, abort, isOff);
  refreshNetInfoDetail(true);
  return true;
};

/** Replaces the screen in front by the progress of the newest upgrade. */
export const openProgress = ({ network, fromNimbo }: NetworkTarget) => {
  refreshNetInfoDetail(fromNimbo);
  replace('Upgrading', { network, fromNimbo, isScheduleUpgrade: false });
};

/**
 * Shows the upgrade that runs or waits now, and says so if it was there before the user's order. `showWaiting`: runs if
 * it still waits for its hour.
 */
export const showUpgrade = (
  target: NetworkTarget,
  { isWaiting, isOther }: StartedUpgrade,
  showWaiting?: () => void,
) => {
  if (isOther) {
    tell('deviceUpdate.otherFirst', I18n.t(isWaiting ? 'deviceUpdate.otherWaits' : 'deviceUpdate.otherRuns'));
  }
  if (isWaiting) showWaiting?.();
  else openProgress(target);
};
