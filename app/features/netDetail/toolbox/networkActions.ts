import { atMainDevice } from '#/components/network/mainDeviceSession';
import { ask } from '#/components/overlay/ask';
import { goBackToPage } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig, userLogShare } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { removeCheckHistory } from '#/features/diagnostics';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { setRestoreNetConf } from '#/model/settings/setRestoreNetConf';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import { callInTenant } from '#/services/cloud/tenants';
import { kestroChangeCwmpToDemo } from '#/services/device/enrolment';
import { rebootNetwork } from '../page/rebootNetwork';
import { isInCloud, isOnSite } from './conditions';
import type { Job, Toolbox } from './Toolbox';

const { toolBox, networkShare } = userLogData;

const NO_RIGHT = 5;

type Question = { title: string; message: string; act: string; isDanger?: boolean };

const confirm = ({ run }: Toolbox, { title, message, act, isDanger }: Question, job: Job) =>
  ask({
    title: I18n.t(title),
    message: I18n.t(message),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t(act), style: isDanger ? 'danger' : undefined, onPress: () => run(job) },
    ],
    cancelable: false,
  });

/** The devices are on their way down: there is nothing to see on the network's page for a while. */
const tellAndLeave = (message: string) => () =>
  void ask({
    message: I18n.t(message),
    buttons: [{ text: I18n.t('common.gotit'), onPress: () => goBackToPage(undefined, 'HomeTabs') }],
    cancelable: false,
  });

/** What didn't work, and under it why or what to do. */
const failure = (what: string, why = '') => new Error([I18n.t(what), why].filter(Boolean).join('\n'));

export const restartNetwork = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  const { nimboGroupId, lnid } = network;
  const message = fromNimbo ? 'NetInfoDetail.rebootAlarm1' : 'NetInfoDetail.rebootAlarm2';
  confirm(toolbox, { title: 'NetInfoDetail.restartQuestion', message, act: 'toolkit.networkRestart' }, async () => {
    userLogConfig(toolBox, toolBox.rebootNet, nimboGroupId, lnid);
    const { success, code } = await rebootNetwork(network, fromNimbo);
    if (!success && code === NO_RIGHT) throw new Error(I18n.t('common.noPrermission'));
    if (!success) throw failure('NetInfoDetail.failedReboot', I18n.t('NetInfoDetail.againTip'));
    userLogConfig(toolBox, toolBox.rebootNetFinish, nimboGroupId, lnid);
    trackEvent(eventRecords.ClickRebootNet, {}, { network, fromNimbo });
    return tellAndLeave('NetInfoDetail.susTip');
  });
};

/** Takes all devices back to their factory settings, and the network out of the list and the cloud. */
export const resetNetwork = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  const { nimboGroupId, lnid, networkName } = network;
  userLogConfig(toolBox, toolBox.networkRestore, nimboGroupId, lnid);
  if (!network.isTunnelCreateNet && !isOnSite(toolbox)) return;
  const question = {
    title: 'NetInfoDetail.resetQuestion',
    message: 'NetInfoDetail.rebootTip',
    act: 'toolkit.networkReset',
    isDanger: true,
  };
  confirm(toolbox, question, async () => {
    userLogConfig(toolBox, toolBox.networkRestoreFinish, nimboGroupId, lnid);
    const reset = () => setRestoreNetConf(network, [], 'true', fromNimbo);
    try {
      await (fromNimbo ? reset() : atMainDevice(network, reset));
    } catch (error) {
      throw failure('NetInfoDetail.failRebootDelete', reasonOf(error));
    }
    await networkStore.upsertNetwork({ ...network, syncNimboStatus: 'DELETE' });
    void removeCheckHistory(lnid);
    trackEvent(eventRecords.evDeleteNetwork, { networkName, lnid, reset: 'YES' }, { network });
    return tellAndLeave('NetInfoDetail.resetDone');
  });
};

export const shareNetwork = ({ network, fromNimbo, run }: Toolbox) => {
  const { nimboGroupId, lnid } = network;
  if (!isInCloud(network)) return;
  run(async () => {
    await syncEnd();
    const { success, msg } = await callInTenant(network, () => shareNetToOthers(nimboGroupId));
    if (!success) throw failure('NetInfoDetail.shareNetworkError', msg);
    userLogShare(networkShare, networkShare.networkSharing, nimboGroupId, lnid);
    trackEvent(eventRecords.shareNetworkFromDetail);
    return () => navigate('NetShareIndex', { network, fromNimbo });
  });
};

/** From then on the demonstration cloud manages the devices. */
export const moveToDemo = (toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  if (fromNimbo) return toast.showCenterTips(I18n.t('NetInfoDetail.cannotToggle'), 1000);
  const question = {
    title: 'NetInfoDetail.demoQuestion',
    message: 'NetInfoDetail.demoEffect',
    act: 'toolkit.changeDemo',
  };
  confirm(toolbox, question, async () => {
    const { success, msg, deviceList } = await getDevicesList(network, false);
    if (!success) throw new Error(msg);
    const refused: string[] = [];
    for (const { productType, serialNumber, aliasName } of deviceList) {
      if (productType === 'LOQ') continue;
      try {
        await atMainDevice(network, (_, sid) => kestroChangeCwmpToDemo(sid, serialNumber));
      } catch {
        refused.push(aliasName || serialNumber);
      }
    }
    if (refused.length) throw failure('NetInfoDetail.demoRefused', refused.join(', '));
    return () => toast.showCenterTips(I18n.t('NetInfoDetail.toggleSusTip'), 1000);
  });
};
