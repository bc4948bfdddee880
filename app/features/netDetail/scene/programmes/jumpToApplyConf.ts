import { ask } from '#/components/overlay/ask';
import type { RouteName } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { visitorWifi } from '#/features/smartScene';
import { hasHomeWifis, isLedByHomeRouter } from '#/model/devices/leader';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { sceneProgramKeyList as programs } from '#/model/scene/sceneTables';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { hasSwitches } from '#/model/scene/smart/getSmartSceneLineNetList';
import { getWireless } from '#/model/settings/getWireless';
import { whyNoMoreSsids } from '#/model/settings/ssidNumbers';
import { getHomeWifiConfig } from '#/model/settings/wirelessConfigApi';
import { mayWrite } from '#/model/share/isShared';
import { balanceLines } from '#/model/wan/balancing';
import { openProgram } from '../../networkPage/programs';
import { noGatewayOnline, standingsFor } from '../../toolbox/conditions';
import { getToolMenu } from '../../toolbox/toolMenu';
import { gotoIpManageConf } from './gotoIpManageConf';
import { gotoVpnConf } from './gotoVpnConf';
import { isSupport, type Job, type Launch, type NextStep, open, refuseWith } from './launching';

const refuseUnsupported = () => refuseWith(I18n.t('sceneApply.noSupportApply'));

/** Asks before something is set up. `text`: the key of the question. `onYes`: what follows if the user agrees. */
export const askBeforeSetUp =
  (text: string, onYes: NextStep): NextStep =>
  () =>
    void ask({
      title: I18n.t('common.notice'),
      message: I18n.t(text),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: I18n.t('common.gotoSetting'), onPress: onYes },
      ],
    });

/** Asks whether to set up which traffic uses which Internet line. */
export const askForPolicies = (launch: Launch) =>
  askBeforeSetUp('sceneApply.policyRouterCheckText', open('PolicyRouterSet', launch));

/** Opens the Wi-Fi that a home has for guests. */
const gotoHomeGuests: Job = async (launch) => {
  const { network, fromNimbo } = launch;
  const read = async () => {
    const reply = await getHomeWifiConfig(network, fromNimbo);
    return { ...reply, success: reply.code === 0 };
  };
  const answer = await (fromNimbo ? read() : readAtMainDevice(network, read));
  if (answer.code !== 0) return refuseWith(I18n.t('sceneApply.cannotOpen'));
  const { ssidConfig: ssidConfigList } = answer;
  const ssidConfig = ssidConfigList.find(({ type }) => type === 'guest');
  return open('HomeWifiConfig', launch, { ssidConfig, ssidConfigList });
};

const goVisitorWifi: Job = async (launch) => {
  const { network } = launch;
  const params = await visitorWifi(network);
  if (!params) return refuseUnsupported();
  const wifis = params.allItemList.filter(({ workType }) => workType === 'wireless');
  const obstacle = params.isEdit ? undefined : whyNoMoreSsids(network, wifis.length);
  return obstacle ? refuseWith(obstacle) : open('SmartSceneWirelessConfig', launch, params);
};

/** Behind a command-line router, television needs a switch. */
const goIptvConf: Job = async (launch) => {
  const { network } = launch;
  if (getNetworkType(network) === 'knet' && !hasSwitches(network)) {
    return refuseWith(I18n.t('NetSceneSmart.oneKovDisable'));
  }
  return open('SmartSceneIPTV', launch, { initialData: await getSmartSceneIptvInfo(network) });
};

const goScanWifiConf: Job = async (launch) => {
  const ssids = await getWireless(launch.network, true, true);
  return ssids.length ? open('SelectScanWifi', launch) : refuseUnsupported();
};

/** Needs no settings: the router divides the traffic at once. */
const gotoMllb: Job = async ({ network, fromNimbo }) => {
  await balanceLines(network, true);
  trackEvent(eventRecords.evSetSmartSceneWanItem, { subItemName: '负载均衡', fromNimbo }, { network });
  openProgram(network, programs.mllb.key);
  return () => {};
};

/** The settings for crowded places don't help everywhere, so a test is offered first. */
const gotoHighDensity: Job = (launch) => () =>
  void ask({
    title: I18n.t('sceneApply.densityTitle'),
    message: I18n.t('sceneApply.densityText'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('sceneApply.densitySkip'), onPress: () => openProgram(launch.network, launch.program.key) },
      { text: I18n.t('sceneApply.densityTest'), onPress: open('HighDensityInstructions', launch) },
    ],
  });

/** Marks the programme as in use: it needs no settings. */
const openAtOnce: Job =
  ({ network, program }) =>
  () =>
    openProgram(network, program.key, program.key === programs.loopPrevention.key);

/** Returns a job that only opens a screen. */
const openPage =
  (screen: RouteName, params?: (launch: Launch) => object): Job =>
  (launch) =>
    open(screen, launch, params?.(launch));

/** The screen is that of a tool, which not every gateway offers. */
const gotoFlowControl: Job = (launch) => {
  const { network, fromNimbo, program } = launch;
  const tool = getToolMenu().find(({ key }) => key === 'flowCtrl');
  if (tool && standingsFor(network, fromNimbo)(tool) === 'nowhere') return refuseUnsupported();
  const reason = noGatewayOnline(network, fromNimbo);
  if (reason) return refuseWith(reason);
  return open('EditIntFlowCtrl', launch, {
    fromNimbo: true,
    isFromScene: true,
    refresh: (isOn: boolean) => isOn && openProgram(network, program.key),
  });
};

/** What opens the settings of each programme. */
const jobs: Record<string, Job | undefined> = {
  [programs.longOffice.key]: gotoVpnConf,
  [programs.cloudPrint.key]: openPage('ConfigCloudPrinter', ({ fromNimbo }) => ({
    isEdit: false,
    backPage: fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal',
  })),
  [programs.visitorWiFi.key]: goVisitorWifi,
  [programs.iptv.key]: goIptvConf,
  [programs.ipManager.key]: gotoIpManageConf,
  [programs.customTunnel.key]: openPage('CustomTunnelManager', () => ({ tunnelList: [] })),
  [programs.scanLinkWiFi.key]: goScanWifiConf,
  [programs.bandwidthMonitoring.key]: openPage('BindWidthMonitor'),
  [programs.onlineGuard.key]: openPage('AclUserList'),
  [programs.mllb.key]: gotoMllb,
  [programs.policyRoute.key]: askForPolicies,
  [programs.smartCommunity.key]: openAtOnce,
  [programs.smartFlowControl.key]: gotoFlowControl,
  [programs.loopPrevention.key]: openAtOnce,
  [programs.highDensityLumo.key]: gotoHighDensity,
  [programs.nvrLogin.key]: openPage('SmartSceneLoginNVR'),
};

/** Whether this version of the application knows how to set the programme up. */
export const isKnown = (key: string) => !!jobs[key];

/** Opens the programme's settings, or says why the network can't have it. */
export const jumpToApplyConf = async (launch: Launch): Promise<NextStep> => {
  const { network, program } = launch;
  const { key } = program;
  const isHome = isLedByHomeRouter(network);
  if (isHome && (key === programs.longOffice.key || key === programs.iptv.key)) return refuseUnsupported();
  if (isHome && key === programs.visitorWiFi.key) {
    return hasHomeWifis(network) ? gotoHomeGuests(launch) : refuseUnsupported();
  }
  // Users who may only read can open programmes that change nothing.
  if (launch.fromNimbo && mayWrite(network) === false && jobs[key] !== openAtOnce) {
    return refuseWith(I18n.t('projectV2.onlyReadSharedProject'));
  }
  const reason = isSupport(launch);
  return reason ? refuseWith(reason) : (jobs[key] ?? refuseUnsupported)(launch);
};
