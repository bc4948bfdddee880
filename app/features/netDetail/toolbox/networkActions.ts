import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { goBackToPage } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { labelled, listed, sentences } from '#/core/text/phrases';
import { removeCheckHistory } from '#/features/diagnostics';
import { deviceUpgradeProcess, upgradeRisk } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { learnMasters } from '#/model/devices/getMasterInfo';
import { leaderOf, otherMasters } from '#/model/devices/leader';
import { atMainDevice, readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { setRestoreNetConf } from '#/model/settings/setRestoreNetConf';
import { listShareNetworks } from '#/model/share/listShareNetworks';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { sumCounts } from '#/model/topology/typeCounts';
import { dataOf } from '#/services/device/deviceCommand';
import { kestroChangeCwmpToDemo } from '#/services/device/enrolment';
import { rebootNetwork } from '../networkPage/rebootNetwork';
import { checkInCloud, checkSignedIn, findCloudFault } from './conditions';
import type { Job, Toolbox } from './Toolbox';

const { toolBox } = userLogData;

/** Keys of texts, except `warning`, which is a text for this network. */
type Question = { title: string; message: string; warning?: string; buttonKey: string; isDanger?: boolean };

/** Asks the user, and then runs the job while he waits. The question names the network. */
const confirm = ({ run, network: { networkName } }: Toolbox, question: Question, job: Job) => {
  const effect = sentences(I18n.t(question.message), question.warning);
  return ask({
    title: I18n.t(question.title),
    message: networkName ? labelled(networkName, effect) : effect,
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      {
        text: I18n.t(question.buttonKey),
        style: question.isDanger ? 'danger' : undefined,
        onPress: () => run(job, true),
      },
    ],
  });
};

/**
 * Reads what the question has to warn of while the user waits, and then calls `askUser`, unless he has gone back. On
 * site the question also names the other main devices, whose devices the command doesn't reach. `areMastersKnown`: the
 * cloud has listed them just now.
 */
const askAfterReading = (
  { network, fromNimbo, run }: Toolbox,
  askUser: (risk: string, areMastersKnown: boolean) => void,
) =>
  run(async () => {
    const [risk, areMastersKnown] = await Promise.all([upgradeRisk(network), !fromNimbo && learnMasters(network)]);
    return () => askUser(risk, areMastersKnown);
  });

/** Leaves the network's page: while the devices restart, it has nothing to show. */
const tellAndLeave = (message: string) => () =>
  void ask({
    message: I18n.t(message),
    buttons: [{ text: I18n.t('common.gotit'), onPress: () => goBackToPage(undefined, 'HomeTabs') }],
    cancelable: false,
  });

/** Returns an error that says what didn't work, and under it why or what to do. */
const errorFor = (textKey: string, reason = '') => new Error([I18n.t(textKey), reason].filter(Boolean).join('\n'));

const nameOf = ({ aliasName, serialNumber }: DeviceRecord) => aliasName || serialNumber;

/**
 * Returns a warning that names what a command leaves out: on site it reaches only the devices behind the main device
 * that answers.
 */
const unreachedWarning = (network: NetworkRecord, fromNimbo: boolean, key: string) => {
  const names = fromNimbo ? [] : otherMasters(network).map(nameOf);
  return names.length > 0 && I18n.t(key, { names: listed(names) });
};

/** Restarts all devices of the network, once the user has confirmed it. */
export const restartNetwork = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  const { nimboGroupId, lnid } = network;
  const message = fromNimbo ? 'NetInfoDetail.rebootAlarm1' : 'NetInfoDetail.rebootAlarm2';
  const question = { title: 'NetInfoDetail.restartQuestion', message, buttonKey: 'toolkit.networkRestart' };
  const restart = async () => {
    userLogConfig(toolBox, toolBox.rebootNet, nimboGroupId, lnid);
    await rebootNetwork(network, fromNimbo);
    userLogConfig(toolBox, toolBox.rebootNetFinish, nimboGroupId, lnid);
    trackEvent(eventRecords.ClickRebootNet, {}, { network, fromNimbo });
    return tellAndLeave('NetInfoDetail.susTip');
  };
  const askToRestart = (risk: string) => {
    const warning = sentences(unreachedWarning(network, fromNimbo, 'NetInfoDetail.restartOtherPlaces'), risk);
    confirm(toolbox, { ...question, warning, isDanger: !!risk }, restart);
  };
  askAfterReading(toolbox, askToRestart);
};

const ownTexts = {
  title: 'NetInfoDetail.resetQuestion',
  message: 'NetInfoDetail.rebootTip',
  done: 'NetInfoDetail.resetDone',
};
const sharedTexts = {
  title: 'toolBox.resetOthersQuestion',
  message: 'toolBox.resetOthersEffect',
  done: 'toolBox.resetOthersDone',
};

/** The main device restarts by this command, and may not answer before. */
const mayHaveReset = (error: unknown) => !!(error as { isUnanswered?: boolean }).isUnanswered;

const resetDevices = async (network: NetworkRecord, fromNimbo: boolean) => {
  const reset = () => setRestoreNetConf(network, [], 'true', fromNimbo);
  try {
    await (fromNimbo ? reset() : atMainDevice(network, reset));
  } catch (error) {
    throw mayHaveReset(error)
      ? errorFor('NetInfoDetail.resetUnclear')
      : errorFor('NetInfoDetail.failRebootDelete', reasonOf(error));
  }
};

/**
 * Gives all devices their factory settings, once the user has confirmed it. If the network is his own, it is then
 * deleted, too. On site, a command reaches only the devices behind the main device that answers. If another main device
 * leads the network, the user is sent to that one instead.
 */
export const resetNetwork = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  const { nimboGroupId, lnid, networkName } = network;
  const isOwn = !listShareNetworks().some((sharedNetwork) => sharedNetwork.lnid === lnid);
  const { done, ...question } = isOwn ? ownTexts : sharedTexts;

  const resetAndDelete = async () => {
    userLogConfig(toolBox, toolBox.networkRestoreFinish, nimboGroupId, lnid);
    await resetDevices(network, fromNimbo);
    if (isOwn) {
      await networkStore.updateNetwork({ lnid, syncNimboStatus: 'DELETE' });
      // A synchronisation that is running may miss the deletion.
      void syncEnd().then(() => syncNetworks());
    }
    void removeCheckHistory(lnid);
    trackEvent(eventRecords.evDeleteNetwork, { networkName, lnid, reset: 'YES' }, { network });
    return tellAndLeave(done);
  };

  const offlineWarning = sumCounts(network.layers ?? []).offlineCount ? I18n.t('NetInfoDetail.resetAway') : undefined;
  const askToReset = (risk: string, areMastersKnown: boolean) => {
    const leader = leaderOf(network);
    const leaderElsewhere = fromNimbo ? undefined : otherMasters(network).find((master) => master === leader);
    // The project would be deleted while most of its devices go on. If the cloud hasn't listed the main devices just
    // now, the leader may be gone for good, so the user isn't sent there.
    if (leaderElsewhere && areMastersKnown) {
      return tell('common.notice', I18n.t('NetInfoDetail.resetAtLeader', { name: nameOf(leaderElsewhere) }));
    }
    const unreached = unreachedWarning(network, fromNimbo, 'NetInfoDetail.resetOtherPlaces');
    const warning = sentences(unreached, offlineWarning, risk);
    confirm(toolbox, { ...question, warning, buttonKey: 'toolkit.networkReset', isDanger: true }, resetAndDelete);
  };
  askAfterReading(toolbox, askToReset);
};

export const shareNetwork = ({ network, fromNimbo }: Toolbox) => {
  trackEvent(eventRecords.shareNetworkFromDetail);
  navigate('NetShareIndex', { network, fromNimbo });
};

export const openUpgrade = ({ network, fromNimbo, run }: Toolbox) => {
  trackEvent(eventRecords.evClickUpdateBtn, {}, { network, fromNimbo });
  const openPage = async () => {
    await deviceUpgradeProcess(undefined, network, true);
    // The login may have ended meanwhile.
    return () => void checkSignedIn(network);
  };
  // The upgrade's page would open even after the user has stopped waiting. So he can only stop before that, while it
  // isn't known whether the cloud answers.
  run(async () => {
    const cloudFault = await findCloudFault(network);
    return () => {
      if (!checkSignedIn(network)) return;
      if (cloudFault) tell('common.notice', I18n.t('NetInfoDetail.cloudUnreached'));
      else run(openPage, true);
    };
  });
};

/** For buttons that lead to the upgrade from elsewhere: checks first what the tool needs. */
export const upgradeNetwork = (toolbox: Toolbox) => {
  if (checkInCloud(toolbox.network)) openUpgrade(toolbox);
};

/**
 * Moves all devices but smart switches to the demonstration cloud, once the user has confirmed it. Works only on site.
 */
export const moveToDemo = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  if (fromNimbo) return toast.showCenterTips(I18n.t('NetInfoDetail.cannotToggle'), 1000);
  const question = {
    title: 'NetInfoDetail.demoQuestion',
    message: 'NetInfoDetail.demoEffect',
    buttonKey: 'toolkit.changeDemo',
  };
  confirm(toolbox, question, async () => {
    const { success, msg, deviceList } = await readAtMainDevice(network, () => getDevicesList(network, false));
    if (!success) throw new Error(msg);
    const refusingDevices: string[] = [];
    for (const { productType, serialNumber, aliasName } of deviceList) {
      const isSmartSwitch = productType === 'LOQ';
      if (isSmartSwitch) continue;
      try {
        await atMainDevice(network, (_, sid) => dataOf(kestroChangeCwmpToDemo(sid, serialNumber)));
      } catch {
        refusingDevices.push(aliasName || serialNumber);
      }
    }
    if (refusingDevices.length) throw errorFor('NetInfoDetail.demoRefused', listed(refusingDevices));
    return () => toast.showCenterTips(I18n.t('NetInfoDetail.toggleSusTip'), 1000);
  });
};
