import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { makeChange, writeAndVerify } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogShare } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { gotoLogin, needGoToLogin } from '#/features/account';
import { removeCheckHistory } from '#/features/diagnostics';
import { atCloud } from '#/model/cloud/atCloud';
import { isFollowed } from '#/model/share/isFollowed';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { isGone } from '#/model/sync/deleteRemoved';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { deleteGroup } from '#/services/cloud/networkSettings';
import { cancelShareNet } from '#/services/cloud/networkSharing';
import { withTenant } from '#/services/cloud/tenants';
import { legacyBridges } from './legacyBridges';
import { mayUseCloud } from './mayUseCloud';
import { waitFor } from './waitFor';

type Question = { title: string; message: string; act: string; event: typeof eventRecords.evUnControlNetwork };

/** Asks whether the user is sure, and does the `work` if he is. Reports his choice to the usage statistics. */
const confirm = ({ title, message, act, event }: Question, work: () => Promise<unknown>) =>
  ask({
    title: I18n.t(title),
    message,
    buttons: [
      { text: I18n.t('projectV2.letMeThink'), style: 'cancel', onPress: () => trackEvent(event, 'CANCEL') },
      {
        text: I18n.t(act),
        style: 'danger',
        onPress: async () => {
          await work();
          trackEvent(event, 'DONE');
        },
      },
    ],
  });

/** Bridges have no walking check. */
const deleteNetCheckReport = async ({ lnid, isBridgeProject }: NetworkRecord) => {
  if (!isBridgeProject) await removeCheckHistory(lnid);
};

const isOnlyHere = ({ syncNimboStatus, nimboGroupId }: NetworkRecord) => syncNimboStatus === 'NOSYNC' && !nimboGroupId;

/** Removes the project from the list at once, and from the cloud with the next synchronisation. */
const dropOwn = async (network: NetworkRecord) => {
  // The cloud may have a project with the same id, made on another phone. That stays.
  if (isOnlyHere(network)) await networkStore.deleteNetwork(network.lnid);
  else await networkStore.upsertNetwork({ ...network, syncNimboStatus: 'DELETE' });
  if (networkStore.isOutdated(network)) {
    tell('common.notice', I18n.t('projectV2.notForgotten', { name: network.networkName }));
  }
  await deleteNetCheckReport(network);
  // A synchronisation under way may be past the deleting.
  void syncEnd().then(() => syncNetworks());
};

export type InCloud = NetworkRecord & { nimboGroupId: number };

/** Removes the project from the cloud, then from the list. `drop` throws if it is still there, or may be. */
const dropWith = async (network: NetworkRecord, drop: () => Promise<unknown>) => {
  if (!(await mayUseCloud())) return;
  try {
    await waitFor(drop, false);
  } catch (error) {
    const msgEn = reasonOf(error);
    const isOpen = error instanceof Unanswered;
    return void tell('common.notice', isOpen ? msgEn : I18n.t('projectV2.deleteFailReason', { msgEn }));
  }
  await networkStore.deleteNetwork(network.lnid);
  await deleteNetCheckReport(network);
  toast.showCenterTips(I18n.t('Common.deleteSucceeded'));
};

export const deleteInCloud = (network: InCloud) => {
  const drop = async () => {
    await atCloud(network, deleteGroup).catch((error) => {
      if (!(error instanceof Refused) || !isGone(error)) throw error;
    });
    return true;
  };
  // If no answer comes, deleting again shows whether it is gone.
  return writeAndVerify(drop, drop);
};

/** Users who may only read can do this, too. */
export const unfollow = (network: NetworkRecord) =>
  makeChange(
    () => atCloud(network, cancelShareNet),
    async () => !(await isFollowed(network)),
  );

/** Adds a warning if the phone forgets the project's password. */
const withLoss = (message: string, { kestroPassword, isOldVersion }: NetworkRecord) =>
  sentences(message, (kestroPassword || isOldVersion) && I18n.t('projectV2.forgetsPassword'));

const onDeleteItemIntl = (network: InCloud) =>
  confirm(
    {
      title: 'projectV2.deleteProject',
      message: withLoss(I18n.t('projectV2.deleteRemoteHint', { netName: network.networkName }), network),
      act: 'projectV2.delete',
      event: eventRecords.evUnControlNetwork,
    },
    () => dropWith(network, () => deleteInCloud(network)),
  );

/** Whether the project is deleted in the cloud first, as in the international edition. Others leave the phone first. */
export const isDeletedInCloudFirst = (network: NetworkRecord): network is InCloud =>
  Constant.isIntlVersion() && !!network.nimboGroupId && !isShared(network);

/**
 * Removes the project once the user has agreed. His own project is deleted for everybody; one that another user shares
 * with him only leaves his list. The devices keep their settings.
 */
export const onDeleteItem = (network: NetworkRecord) => {
  const { isOldVersion, isBridgeProject, lnid } = network;
  const question = { title: 'projectV2.notWantManagerNet', event: eventRecords.evUnControlNetwork };
  const act = 'projectV2.resoluteNot';
  if (isBridgeProject && isOldVersion) {
    const message = withLoss(I18n.t('projectV2.reserveConfTip1'), network);
    return confirm({ ...question, act, message }, async () => legacyBridges.nbDbdeleteProject(lnid));
  }
  if (isShared(network)) {
    const message = I18n.t('projectV2.sureNotShareFromOthers');
    const event = eventRecords.evUnControlSharedNetwork;
    return confirm({ title: 'projectV2.notWantManagerShared', act, message, event }, () =>
      dropWith(network, () => unfollow(network)),
    );
  }
  if (isDeletedInCloudFirst(network)) return onDeleteItemIntl(network);
  // The question says what is lost: some projects are only on this phone.
  const tip = isOnlyHere(network) ? 'reserveConfTip1' : isBridgeProject ? 'reserveConfTip2' : 'reserveConfTip3';
  return confirm({ ...question, act, message: withLoss(I18n.t(`projectV2.${tip}`), network) }, () => dropOwn(network));
};

/** Opens the page on which the user shares his own project with others, or tells him why he can't. */
export const onShareItem = async (network: NetworkRecord) => {
  if (needGoToLogin(network)) return gotoLogin();
  const { nimboGroupId, lnid } = network;
  userLogShare(userLogData.networkShare, userLogData.networkShare.networkSharinglist, nimboGroupId, lnid);
  trackEvent(eventRecords.shareNetworkFromList);
  if (isShared(network)) return tell('common.notice', I18n.t('projectV2.onlyShareSelfNet'));
  const title = 'projectV2.shareNetErr';
  if (!nimboGroupId) return tell(title, I18n.t('projectV2.shareNetErrText'));
  await waitFor(async (flag) => {
    try {
      if (!(await mayUseCloud())) return;
      // Switches the cloud to the network's organisation (tenant). Throws if the user may not enter it.
      await withTenant(network, async () => {});
      if (!flag.stop) navigate('NetShareIndex', { network, fromNimbo: true });
    } catch (error) {
      if (!flag.stop) tell(title, (error as Error).message);
    }
  });
};
