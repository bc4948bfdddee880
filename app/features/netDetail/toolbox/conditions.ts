import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { gotoLogin, needGoToLogin } from '#/features/account';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import type { Toolbox } from './Toolbox';

// Each function checks a condition, and tells the user if it isn't met.

/** Shows why a tool can't go on, with a button that helps. */
const refuseWithHelp = (message: string, buttonKey: string, onPress: () => void): false => {
  const cancel = { text: I18n.t('common.cancel'), style: 'cancel' as const };
  ask({ title: I18n.t('common.notice'), message, buttons: [cancel, { text: I18n.t(buttonKey), onPress }] });
  return false;
};

export const isSignedIn = (network: NetworkRecord): boolean =>
  !needGoToLogin(network) || refuseWithHelp(I18n.t('NetInfoDetail.notLoginNotice'), 'NetInfoDetail.goLogin', gotoLogin);

export const isInCloud = (network: NetworkRecord): boolean => {
  if (!isSignedIn(network)) return false;
  if (!network.nimboGroupId) tell('common.notice', I18n.t('NetInfoDetail.cloudManageNotice2'));
  return !!network.nimboGroupId;
};

/** Opens the network's page for the other way of managing it. */
export const switchOver = ({ network, fromNimbo, run }: Toolbox) => {
  if (fromNimbo) return replace('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false });
  const { nimboGroupId, mainDeviceSn = '' } = network;
  if (!nimboGroupId) return toast.showCenterTips(I18n.t('toolBox.cloudModeNotSupportedNetwork'), 3000);
  run(async () => {
    const { success } = await callInTenant(network, () => getDeviceInfoFromNimbo(mainDeviceSn));
    return () =>
      success
        ? replace('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true })
        : toast.showCenterTips(I18n.t('toolBox.unableToConnectTheInternet'), 3000);
  });
};

/** Says why a tool needs the other way of managing, and offers it. */
export const offerOtherWay = (toolbox: Toolbox, reason: string): false =>
  refuseWithHelp(reason, 'toolBox.switchover', () => switchOver(toolbox));

export const isOnSite = (toolbox: Toolbox): boolean =>
  !toolbox.fromNimbo || offerOtherWay(toolbox, I18n.t('NetInfoDetail.cloudManageNotice1'));

export const isRemote = (toolbox: Toolbox): boolean =>
  toolbox.fromNimbo || offerOtherWay(toolbox, I18n.t('NetInfoDetail.cloudManageNotice3'));
