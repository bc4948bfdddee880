import { mayUseWifi } from '#/components/network/mayUseWifi';
import { ask } from '#/components/overlay/ask';
import { Constant } from '#/core/constants/Constant';
import type { StopFlag } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { settings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { gotoLogin, needGoToLogin } from '#/features/account';
import { isKumaApOnline, isMixAP, isMixWIMKumaAPLayer } from '#/model/catalog/deviceKinds';
import { isReadOnly, isShared, learnRight } from '#/model/share/isShared';
import { listShareNetworks } from '#/model/share/listShareNetworks';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncShareNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { withTenant } from '#/services/cloud/tenants';
import { isBridgeWifi } from '#/services/device/bridges/bridgeRecords';
import { ping } from '#/services/device/measurement';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { RequestError } from '#/services/RequestError';
import { chooseManagement } from './ManagementChoice';
import { mayUseCloud } from './mayUseCloud';
import { waitFor } from './waitFor';

type Opening = 'legacyBridge' | 'bridge' | 'local' | 'cloud' | 'choose';

/** Returns how a project is opened. The user chooses if it can be reached on site and through the cloud. */
export const openingOf = (network: NetworkRecord): Opening => {
  const { isBridgeProject, isOldVersion, syncNimboStatus, productTypeCountList, lnid } = network;
  if (isBridgeProject) return isOldVersion ? 'legacyBridge' : 'bridge';
  if (syncNimboStatus !== 'SYNCOK') return 'local';
  return productTypeCountList?.length && !lnid.includes('old_') ? 'choose' : 'cloud';
};

const track = (mode: string, network: NetworkRecord, fromNimbo: boolean) =>
  trackEvent(eventRecords.Linkmode, I18n.t(`projectV2.${mode}`), { network, fromNimbo });

const isMixed = (network: NetworkRecord) => isMixAP(network) || isMixWIMKumaAPLayer(network) || isKumaApOnline(network);

/** On site some devices of a mixed network are out of reach. */
const warnOfMix = (network: NetworkRecord) =>
  ask({
    title: I18n.t('mixScene.onsiteTitle'),
    message: I18n.t('mixScene.onsiteTip'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('mixScene.cloudBtn'), onPress: () => void _onClickNimbo(network) },
    ],
  });

/** Opens a network over its own Wi-Fi. Its page checks that the phone is on it. */
const _onClickKestro = async (network: NetworkRecord) => {
  if (Constant.isIntlVersion() && isMixed(network)) return warnOfMix(network);
  if (!(await mayUseWifi())) return;
  // On site some tools go through the cloud, too.
  void learnRight(network);
  navigate('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false });
  track('sceneMode', network, false);
  userLogConfig(userLogData.project, userLogData.project.vanloProjectLocal, network.nimboGroupId, network.lnid);
};

/**
 * Returns what to say if the cloud refuses a network because its owner has ended the sharing. The list then loses it.
 */
const whyNotShared = async (network: NetworkRecord, error: unknown): Promise<string | undefined> => {
  if (!isShared(network) || error instanceof RequestError) return undefined;
  // A synchronisation under way may have read the list before that.
  await syncEnd();
  await syncShareNetworks();
  if (listShareNetworks().some(({ lnid }) => lnid === network.lnid)) return undefined;
  return I18n.t('projectV2.noLongerShared', { name: network.networkName });
};

/**
 * Opens a project through the cloud. If the user may only look at it, tells him so first. If it can't be opened, says
 * why: that its owner has ended the sharing, or else `failure`.
 */
const _onClickNimbo = async (network: NetworkRecord, failure?: string) => {
  track('remoteMode', network, true);
  userLogConfig(userLogData.project, userLogData.project.myProject, network.nimboGroupId, network.lnid);
  if (needGoToLogin(network)) return gotoLogin();
  const open = async (flag: StopFlag) => {
    // If its code can't be loaded, the page itself says so.
    await import('#/features/netDetail').then(({ askForNetwork }) => askForNetwork(network)).catch(() => {});
    if (!flag.stop) navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
  };
  const { tenantId } = network;
  await waitFor(async (flag) => {
    try {
      if (!(await mayUseCloud())) return;
      const mayOnlyRead = await withTenant(network, () => isReadOnly(network));
      if (flag.stop) return;
      if (!mayOnlyRead) return await open(flag);
      ask({
        title: I18n.t('projectV2.reminder'),
        message: I18n.t('projectV2.onlyReadSharedProject'),
        buttons: [{ text: I18n.t('common.gotit'), onPress: () => void waitFor(open) }],
        // A press beside the question leaves the user in the list.
        closeOnBackdrop: true,
      });
    } catch (error) {
      const ending = await whyNotShared(network, error);
      if (flag.stop) return;
      // The network was handed over, and its new owner shares it.
      if (!ending && network.tenantId !== tenantId) return void _onClickNimbo(network, failure);
      toast.showCenterTips(ending ?? failure ?? (error as Error).message, 3000);
    }
  });
};

/** Whether bridges are offline only because they install firmware. On a bridge's Wi-Fi that doesn't matter. */
const isUpgrading = async (network: NetworkRecord) => {
  if (isBridgeWifi(await readCurrentSsid())) return false;
  const { isInstalling } = await import('#/features/upgrade');
  return isInstalling(network);
};

/**
 * Opens a project of wireless bridges: through the cloud if the phone reaches that and a bridge is online there or
 * being upgraded, otherwise on site. If the project is no longer shared with the user, says so instead.
 */
const _onClickNetBridge = async (network: NetworkRecord & { onlineBridge?: number }) => {
  const open = (fromNimbo: boolean) => {
    track(fromNimbo ? 'netbridgeRemote' : 'netbridgeLocal', network, fromNimbo);
    navigate('BridgeNetworkDetail', { network, fromNimbo });
  };
  if (network.syncNimboStatus !== 'SYNCOK') return open(false);
  await waitFor(async (flag) => {
    const pingResult = await ping(settings.endpoints.nimboPingBridge, 3);
    const isCloudThere = !!pingResult && pingResult.lossRate < 100;
    const isThroughCloud = isCloudThere && (!!network.onlineBridge || (await isUpgrading(network).catch(() => false)));
    if (isThroughCloud && !flag.stop) {
      if (!(await mayUseCloud())) return;
      try {
        // Sends nothing, but fails if the user may no longer act for the project's organisation.
        await withTenant(network, async () => {});
      } catch (error) {
        // Other reasons are shown by the page, which asks again.
        const reason = await whyNotShared(network, error);
        if (reason && !flag.stop) toast.showCenterTips(reason, 3000);
        if (reason) return;
      }
    }
    if (!flag.stop) open(isThroughCloud);
  });
};

const choose = (
  network: NetworkRecord,
  failure?: string,
  onSite: (target: NetworkRecord) => unknown = _onClickKestro,
) => {
  network.isStrengthenNimbo = true;
  void networkStore.updateNetwork({ lnid: network.lnid, isStrengthenNimbo: true });
  chooseManagement({
    name: network.networkName ?? '',
    onCloud: () => void _onClickNimbo(network, failure),
    onSite: () => void onSite(network),
  });
};

/**
 * Opens a project without devices. Its bridges may have no Internet, so that the cloud doesn't know them: on a bridge's
 * Wi-Fi the user can choose.
 */
const openEmpty = async (network: NetworkRecord, failure?: string) => {
  if (!isBridgeWifi(await readCurrentSsid())) return _onClickNimbo(network, failure);
  choose(network, failure, () => navigate('BridgeNetworkDetail', { network, fromNimbo: false, isMixNet: false }));
};

/** Opens a project. `failure` is shown instead of the cloud's reason if that refuses. */
export const openProject = (network: NetworkRecord, failure?: string): void => {
  const openers: Record<Opening, () => unknown> = {
    legacyBridge: () => {
      store.dispatch(appActions.setProjectName(network.networkName));
      store.dispatch(appActions.setProjectId(network.lnid));
      navigate('NetBrideProjectDetail');
    },
    bridge: () => _onClickNetBridge(network),
    local: () => _onClickKestro(network),
    cloud: () => (network.productTypeCountList?.length ? _onClickNimbo : openEmpty)(network, failure),
    choose: () => choose(network, failure),
  };
  void openers[openingOf(network)]();
};
