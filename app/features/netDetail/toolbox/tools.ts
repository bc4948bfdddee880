import { readAtMainDevice } from '#/components/network/mainDeviceSession';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { judgeNewVersion, judgeNewVersionRealse } from '#/core/helpers/version';
import { hasRoute, navigate, navigateByName } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig, userLogMaint, userLogMonitoring } from '#/core/telemetry/userLog';
import { type LogEvent, userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { deviceUpgradeProcess, isNeedUpgrade } from '#/features/upgrade';
import { isGwLayerDeviceMix, isKumaKov, isMixSceneKumaVanlo } from '#/model/catalog/deviceKinds';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { dhcpSnoopingStatus } from '#/model/devices/dhcpSnoopingStatus';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { getLayerSummary } from '#/model/topology/layers';
import { requestPermission } from '#/platform/phone';
import { navigationToRealTopo } from '../page/navigationToRealTopo';
import { isInCloud, isOnSite, isRemote, isSignedIn } from './conditions';
import { moveToDemo, resetNetwork, restartNetwork, shareNetwork } from './networkActions';
import { readFlowControl } from './readFlowControl';
import type { Toolbox } from './Toolbox';

const { toolBox, optimization, wirelessConfig } = userLogData;

/** The firmware with which access points hand their clients over as the roaming optimisation sets it. */
const ROAMING_RELEASE = '07200000';

const isOnline = ({ onlineStatus }: DeviceRecord) => onlineStatus === 'ON';

/** Says for three seconds why a tool doesn't open. */
const refuse = (key: string, params?: object) => toast.showCenterTips(I18n.t(key, params), 3000);

const proceed = (message: string, act: string, onPress: () => void) =>
  void ask({
    title: I18n.t('common.notice'),
    message: I18n.t(message),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t(act), onPress },
    ],
  });

const log = (send: typeof userLogConfig, event: LogEvent, { network }: Toolbox) =>
  send(toolBox, event, network.nimboGroupId, network.lnid);

/** The one main device that is online; says itself when there is none, or several. */
const onlyMaster = ({ network }: Toolbox) => {
  const masters = (network.masterList ?? []).filter(isOnline);
  if (masters.length === 1) return masters[0];
  refuse(masters.length ? 'NetInfoDetail.tooManyMainDeviceNotice' : 'NetInfoDetail.mainDeviceOfflineNotice');
};

/** A router of command lines is set up on site, on pages of its own. */
const routerPage = ({ network, fromNimbo }: Toolbox, page: string, routersPage: string) => {
  const [gateway] = network.gwLayerDevices ?? [];
  if (!gateway || !isKumaKov(gateway.productClass, gateway.softwareVersion)) return page;
  if (!fromNimbo) return routersPage;
  refuse('toolBox.routerOnlyOnSite', { model: gateway.productClass });
};

/** Through the cloud these tools need one gateway at the exit. */
const hasSeveralGateways = (toolbox: Toolbox, tool: 'lanConfig' | 'wanConfig' | 'natTraversal') => {
  const { network, fromNimbo, showGateways } = toolbox;
  if (!fromNimbo || (network.gwLayerDevices?.length ?? 0) < 2) return false;
  if (Constant.isIntlVersion()) showGateways(tool);
  else refuse(tool === 'natTraversal' ? 'NetInfoDetail.multiRouteDevice' : 'createNet.multiRouteDeviceConfig');
  return true;
};

type Tool = {
  /** Where it leads first. Until that screen is there the tool says that it comes later. */
  screen?: string;
  /** Without it the screen opens at once. */
  start?: (toolbox: Toolbox) => void;
};

const tools: Record<string, Tool> = {
  networkRestart: { start: restartNetwork },
  networkReset: { start: resetNetwork },
  shareNet: { start: shareNetwork },
  changeDemo: { start: moveToDemo },
  topo: { start: ({ network }) => navigationToRealTopo(network) },
  upgrade: {
    start: ({ network, fromNimbo, run }) => {
      if (!isInCloud(network)) return;
      trackEvent(eventRecords.evClickUpdateBtn, {}, { network, fromNimbo });
      run(async () => void (await deviceUpgradeProcess(undefined, network, true)));
    },
  },
  sendNet: {
    start: ({ network }) => {
      if (isInCloud(network)) navigate('NetSend', { network });
    },
  },

  // Settings

  projectName: {
    start: (toolbox) => {
      const { network } = toolbox;
      if (!isInCloud(network)) return;
      log(userLogConfig, toolBox.projectName, toolbox);
      navigate('EditNetName', { network, fromNimbo: true });
    },
  },
  wifiManage: {
    start: ({ network, fromNimbo, updateApplyStatus }) => {
      const { nimboGroupId, lnid, businessType, onlineAc, masterList } = network;
      userLogConfig(wirelessConfig, wirelessConfig.wifiList, nimboGroupId, lnid);
      if (Constant.isIntlVersion() && lnid.includes('old_') && businessType === 'AC') {
        if (!onlineAc) refuse('OptimizeIntl.noACOnline');
        else open('WifiListACEn', { network });
        return;
      }
      const isHome = masterList?.some(({ productType }) => productType.includes('WIM'));
      if (isHome) navigate('HomeWifiList', { network, fromNimbo, loadData: updateApplyStatus });
      else navigate('NetWifiList', { network, fromNimbo });
    },
  },
  devManagePsw: {
    start: ({ network, fromNimbo }) => {
      const go = () => navigate('EditKestroPassword', { network, fromNimbo });
      const hasAp = network.productTypeCountList?.some(({ productType }) => productType === 'AP');
      if (fromNimbo && Constant.isIntlVersion() && isMixSceneKumaVanlo(network)) {
        proceed('NetInfoDetail.notBoktaTip1', 'common.next', go);
      } else if (fromNimbo && hasAp) proceed('NetInfoDetail.notBoktaTip', 'common.next', go);
      else go();
    },
  },
  lanSet: {
    screen: 'EditLan',
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      log(userLogConfig, toolBox.lanConfig, toolbox);
      if (hasSeveralGateways(toolbox, 'lanConfig')) return;
      const page = routerPage(toolbox, 'EditLan', 'KovLanConfig');
      if (page) open(page, { network, fromNimbo });
    },
  },
  wanSet: {
    screen: 'EditNetAccount',
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      if (hasSeveralGateways(toolbox, 'wanConfig')) return;
      log(userLogConfig, toolBox.wanConfig, toolbox);
      const page = routerPage(toolbox, 'EditNetAccount', 'KovNetConfig');
      if (!page) return;
      const [gateway] = network.gwLayerDevices ?? [];
      if (page === 'EditNetAccount' && fromNimbo && !(gateway && isOnline(gateway))) {
        return refuse('NetInfoDetail.routeDeviceOfflineNotice');
      }
      const hasLines =
        page === 'EditNetAccount' &&
        ['VUX', 'ZOQ'].includes(gateway?.productType ?? '') &&
        judgeNewVersion(gateway?.softwareVersion, 17);
      open(hasLines ? 'MultiWanConfig' : page, { network, fromNimbo });
    },
  },
  flowCtrl: {
    screen: 'EditIntFlowCtrl',
    start: (toolbox) => {
      const { network, fromNimbo, run, showGateways } = toolbox;
      const { gwLayerDevices, onlineGateway = 0, onlineZOQ = 0 } = network;
      log(userLogConfig, toolBox.flowCtrl, toolbox);
      const { isMixGw, isAllVanloGw } = isGwLayerDeviceMix(gwLayerDevices);
      if (fromNimbo && (gwLayerDevices?.length ?? 0) > 1 && (isMixGw || isAllVanloGw)) {
        return showGateways('trafficConfig');
      }
      if (!(onlineGateway + onlineZOQ)) return refuse('NetInfoDetail.noOnlineVUTip');
      run(async () => {
        const intFlowData = await readFlowControl(network, fromNimbo);
        return () => open('EditIntFlowCtrl', { network, fromNimbo, intFlowData });
      });
    },
  },
  alarmOnOff: { screen: 'EditAlarmOnOff' },
  countryCode: { screen: 'ChannelWidthSettings' },
  loopState: {
    screen: 'LoopSwitch',
    start: ({ network, fromNimbo, onChanged }) => open('LoopSwitch', { network, fromNimbo, updateDataFunc: onChanged }),
  },
  appBlock: {
    screen: 'AppBlockList',
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      const [gateway, another] = network.gwLayerDevices ?? [];
      if (network.routerQOSn) refuse('NetInfoDetail.nogwTip');
      else if (fromNimbo && another) refuse('createNet.multiRouteDeviceConfig');
      else if (fromNimbo && !(gateway && isOnline(gateway))) refuse('NetInfoDetail.routeDeviceOfflineNotice');
      else if (fromNimbo && !judgeNewVersion(gateway?.softwareVersion, 16)) refuse('NetInfoDetail.gwVersionOldTip');
      else open('AppBlockList', { network, fromNimbo });
    },
  },
  accessControl: {
    screen: 'AclUserList',
    start: (toolbox) => {
      const { network, fromNimbo, updateApplyStatus } = toolbox;
      const master = fromNimbo ? onlyMaster(toolbox) : network.masterList?.[0];
      if (fromNimbo && !master) return;
      if (!judgeNewVersion(master?.softwareVersion, 16)) return refuse('NetInfoDetail.lowVersionNotice');
      open('AclUserList', { network, fromNimbo, loadData: updateApplyStatus });
    },
  },
  openKestro: {
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      const { gwLayerDevices } = network;
      if (hasSeveralGateways(toolbox, 'natTraversal')) return;
      if (fromNimbo && gwLayerDevices) {
        const [gateway] = gwLayerDevices;
        if (!gateway) return refuse('NetInfoDetail.noRouteDevice');
        if (!isOnline(gateway)) return refuse('NetInfoDetail.offlineRouteDevice');
      }
      navigate('OpenKestro', { network, fromNimbo });
    },
  },
  dhcp_snooping: {
    screen: 'DhcpSnooping',
    start: (toolbox) => {
      const { network, fromNimbo, run, onChanged } = toolbox;
      log(userLogConfig, toolBox.DHCPSnooping, toolbox);
      run(async () => {
        const { switchDevList } = await _initDevListSwitch(network, fromNimbo);
        const managed = switchDevList.filter(({ productType }) => productType === 'SWITCH');
        const isNewSwitchSnList = managed.map(({ serialNumber }) => serialNumber);
        const { code, msg, data } = dhcpSnoopingStatus(switchDevList, fromNimbo, isNewSwitchSnList);
        if (code) return () => toast.showCenterTips(msg);
        trackEvent(eventRecords.evLoqDhcp, {}, { network, fromNimbo });
        const found = { loqDevList: data, isNewSwitchSnList };
        return () => open('DhcpSnooping', { network, fromNimbo, ...found, checkDhcpOpenStatus: onChanged });
      });
    },
  },
  networkTimeRestart: {
    screen: 'NetTimedReboot',
    start: (toolbox) => {
      const { network, fromNimbo, run } = toolbox;
      log(userLogConfig, toolBox.scheduledRestart, toolbox);
      trackEvent(eventRecords.evTimedRebootClick, fromNimbo, { network });
      run(async () => {
        const read = () => getMasterInfo(network, fromNimbo);
        const masters = await (fromNimbo ? read() : readAtMainDevice(network, read));
        if (!masters.success || !masters.masterList.length) return () => refuse('NetInfoDetail.getMsgFailTip');
        const isOld = masters.masterList.some(
          (device) => device.onlineStatus !== 'OFF' && !judgeNewVersion(device.softwareVersion, 13),
        );
        if (isOld) return () => refuse('NetInfoDetail.cannotSupportTip');
        return () => {
          const go = () => open('NetTimedReboot', { network, fromNimbo });
          const { productTypeCountList, layers, totalSwitch } = network;
          if (!fromNimbo) {
            if (totalSwitch) proceed('toolBox.yourNetworkContainsSwitchDevices', 'common.next', go);
            else go();
          } else if (productTypeCountList?.some(({ productType }) => productType === 'AP')) {
            proceed('NetInfoDetail.notBoktaTip2', 'common.next', go);
          } else if (getLayerSummary(layers, 'switchLayer').totalCount) {
            proceed('NetInfoDetail.stillSetTip', 'common.next', go);
          } else go();
        };
      });
    },
  },
  vpnConfig: {
    screen: 'VpnGuide',
    start: ({ network }) => {
      const isThere = network.gwLayerDevices?.some((device) => isKumaKov(device.productClass, device.softwareVersion));
      if (isThere) open('VpnGuide', { network });
      else sayLater();
    },
  },
  cloudPrint: { screen: 'CloudPrinter' },

  // Wi-Fi

  channelOptimize: {
    screen: 'ChannelOptimize',
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      userLogMaint(optimization, optimization.optimization, network.nimboGroupId, network.lnid);
      const master = isInCloud(network) && onlyMaster(toolbox);
      if (!master) return;
      if (judgeNewVersion(master.softwareVersion, 12)) open('ChannelOptimize', { network, fromNimbo });
      else refuse('NetInfoDetail.lowVersionNotice');
    },
  },
  staBwList: {
    start: ({ network, fromNimbo, run }) =>
      run(async () => {
        const read = () => getDevicesList(network, fromNimbo, { productType: 'HUX' });
        const { success, msg, deviceList } = await (fromNimbo ? read() : readAtMainDevice(network, read));
        if (!success) throw new Error(msg);
        const isThere = deviceList.some((device) => isOnline(device) && judgeNewVersion(device.softwareVersion, 32));
        return () =>
          isThere ? navigate('StaBlackWhiteList', { network, fromNimbo }) : refuse('NetInfoDetail.needUpdateHux');
      }),
  },
  staLoadBalance: {
    screen: 'StaLoadBalance',
    start: ({ network, fromNimbo, run }) => {
      const controller = network.masterList?.find(({ productType }) => productType === 'DUX');
      if (!controller || !isOnline(controller)) return refuse('NetInfoDetail.hovOfflineTips');
      const { productClass, hardwareVersion, softwareVersion } = controller;
      run(async () => {
        const { target } = await isNeedUpgrade(productClass, hardwareVersion, softwareVersion);
        const newest = target?.newVersion ?? target;
        return () =>
          judgeNewVersion(newest?.versionCode, 32) && !judgeNewVersion(softwareVersion, 32)
            ? refuse('NetInfoDetail.hovUpgradeTips')
            : open('StaLoadBalance', { network, fromNimbo });
      });
    },
  },
  roamingTuning: {
    screen: 'RoamOptimizeStart',
    start: (toolbox) => {
      const { network, fromNimbo, reState, run } = toolbox;
      if (!isSignedIn(network)) return;
      const go = () => open('RoamOptimizeStart', { network, topoType: reState?.topoType, topoInfo: reState?.topoInfo });
      run(async () => {
        const { deviceList } = await getDevicesList(network, fromNimbo, { productType: 'KIV,WIM' });
        const isOld = deviceList.some(
          (device) =>
            deviceTypeList.unSupportRoamingAp.includes(device.productClass) &&
            isOnline(device) &&
            !judgeNewVersionRealse(device.softwareVersion, ROAMING_RELEASE),
        );
        return isOld ? () => proceed('netRoaming.unSupportText', 'netRoaming.continueRoaming', go) : go;
      });
    },
  },
  netRoaming: { screen: 'NetRoamingIndex', start: (toolbox) => openTest(toolbox, 'NetRoamingIndex') },
  highDensityEnvTesting: {
    screen: 'HighDensityInstructions',
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      if (isOnSite(toolbox)) open('HighDensityInstructions', { network, fromNimbo });
    },
  },

  // Tests and reports

  netTest: {
    screen: 'NetCheckIndex',
    start: (toolbox) => {
      log(userLogMonitoring, toolBox.networkTest, toolbox);
      openTest(toolbox, 'NetCheckIndex');
    },
  },
  speedTest: {
    screen: 'SpeedTestIndex',
    start: async (toolbox) => {
      const { network, reState } = toolbox;
      log(userLogMonitoring, toolBox.speedTest, toolbox);
      if (!isOnSite(toolbox) || !(await mayUseWifi()) || !(await onNetworkWifi(network))) return;
      open('SpeedTestIndex', { network, topoType: reState?.topoType });
    },
  },
  diagnoise: {
    screen: 'NetDiagnosis',
    start: (toolbox) => {
      const { network, reState } = toolbox;
      log(userLogMonitoring, toolBox.diagnose, toolbox);
      trackEvent(eventRecords.toolboxDiagnose);
      const gateway = network.gwLayerDevices?.find(({ productType }) => /VUX|ZOQ/.test(productType));
      proceed('NetInfoDetail.diagnosisNotice', 'toolkit.networkDiagnoise', () =>
        open('NetDiagnosis', {
          network,
          type: gateway ? reState?.topoType : 'ap',
          sn: gateway?.serialNumber ?? '',
          isVuOffline: !network.onlineZOQ && !network.onlineGateway,
          showLeftButton: true,
          PanRes: true,
        }),
      );
    },
  },
  smartCheck: {
    screen: 'SmartCheckIndex',
    start: (toolbox) => {
      log(userLogMonitoring, toolBox.inspect, toolbox);
      open('SmartCheckIndex', { network: toolbox.network });
    },
  },
  deliveryReport: {
    screen: 'DeliveryReportIndex',
    start: (toolbox) => {
      log(userLogMonitoring, toolBox.report, toolbox);
      trackEvent(eventRecords.toolboxReport);
      open('DeliveryReportIndex', { network: toolbox.network });
    },
  },
  addDevice: {
    screen: 'ScanDeviceQrCode',
    start: async (toolbox) => {
      const { network } = toolbox;
      log(userLogConfig, toolBox.addDevice, toolbox);
      if (!isInCloud(network) || !isRemote(toolbox)) return;
      const { success, msg } = await requestPermission({ type: 'camera', tipTextPre: I18n.t('common.scanQrCode') });
      if (success) open('ScanDeviceQrCode', { network, isNetInfoDetail: true });
      else tell('common.notice', msg);
    },
  },
};

const sayLater = () => toast.showCenterTips(I18n.t('NetInfoDetail.noModule'), 1000);

const open = (screen: string, params: object) => {
  if (!navigateByName(screen, params)) sayLater();
};

/** Tests that are made on the spot and kept in the cloud. */
const openTest = (toolbox: Toolbox, screen: string) => {
  const { network, reState } = toolbox;
  if (isOnSite(toolbox) && isSignedIn(network)) {
    open(screen, { network, topoType: reState?.topoType, topoInfo: reState?.topoInfo });
  }
};

/** Opens a tool that the network offers, or says why it can't be used now. */
export const startTool = (key: string, toolbox: Toolbox): void => {
  const { screen, start } = (Object.hasOwn(tools, key) && tools[key]) || {};
  const { network, fromNimbo } = toolbox;
  if (screen ? !hasRoute(screen) : !start) sayLater();
  else if (start) start(toolbox);
  else if (screen) open(screen, { network, fromNimbo });
};
