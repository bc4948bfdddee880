import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate, type RouteName } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { isGwLayerDeviceMix, isKumaKov, isMixAP, isMixSceneKumaVanlo } from '#/model/catalog/deviceKinds';
import { dhcpSnoopingStatus } from '#/model/devices/dhcpSnoopingStatus';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { initSmartScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { getLayerSummary } from '#/model/topology/layers';
import { isInCloud, isOnSite } from './conditions';
import { isOnline, log, onlyMaster, open, proceed, refuse, type Tools } from './opening';
import type { Toolbox } from './Toolbox';

const { toolBox, wirelessConfig } = userLogData;

const isCommandLineRouter = (device?: { productClass: string; softwareVersion?: string }) =>
  !!device && isKumaKov(device.productClass, device.softwareVersion);

const hasOnlyKumaAps = (network: NetworkRecord) => !!network.mixSceneData?.kumaApTotal && !isMixAP(network);

/** A router of command lines is set up on site, on pages of its own. */
const routerPage = ({ network, fromNimbo }: Toolbox, page: RouteName, routersPage: RouteName) => {
  const [gateway] = network.gwLayerDevices ?? [];
  if (!isCommandLineRouter(gateway)) return page;
  if (!fromNimbo) return routersPage;
  refuse('toolBox.routerOnlyOnSite', { model: gateway?.productClass });
};

/** Through the cloud these tools need one gateway at the exit. */
const hasSeveralGateways = (toolbox: Toolbox, tool: 'lanConfig' | 'wanConfig' | 'natTraversal') => {
  const { network, fromNimbo, showGateways } = toolbox;
  if (!fromNimbo || (network.gwLayerDevices?.length ?? 0) < 2) return false;
  if (Constant.isIntlVersion()) showGateways(tool);
  else refuse(tool === 'natTraversal' ? 'NetInfoDetail.multiRouteDevice' : 'createNet.multiRouteDeviceConfig');
  return true;
};

export const settingTools: Tools = {
  projectName: {
    start: (toolbox) => {
      const { network } = toolbox;
      if (!isInCloud(network)) return;
      log(userLogConfig, toolBox.projectName, toolbox);
      navigate('EditNetName', { network, fromNimbo: true });
    },
  },
  wifiManage: {
    start: ({ network, fromNimbo, updateApplyStatus, onChanged }) => {
      const { nimboGroupId, lnid, businessType, onlineAc, masterList } = network;
      userLogConfig(wirelessConfig, wirelessConfig.wifiList, nimboGroupId, lnid);
      // Made on the cloud's own pages, such a network has its Wi-Fis in its controller or in a template.
      if (Constant.isIntlVersion() && lnid.includes('old_')) {
        if (businessType === 'AC') {
          return onlineAc ? open('WifiListACEn', { network }) : refuse('OptimizeIntl.noACOnline');
        }
        if (hasOnlyKumaAps(network)) return open('WifiListEn', { network, reload: onChanged });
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
        proceed('NetInfoDetail.notBoktaTip1', ['common.next', go]);
      } else if (fromNimbo && hasAp) proceed('NetInfoDetail.notBoktaTip', ['common.next', go]);
      else go();
    },
  },
  lanSet: {
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      log(userLogConfig, toolBox.lanConfig, toolbox);
      if (hasSeveralGateways(toolbox, 'lanConfig')) return;
      const page = routerPage(toolbox, 'EditLan', 'KovLanConfig');
      if (page) open(page, { network, fromNimbo });
    },
  },
  wanSet: {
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
    start: (toolbox) => {
      const { network, fromNimbo, showGateways, updateApplyStatus } = toolbox;
      const { gwLayerDevices, onlineGateway = 0, onlineZOQ = 0 } = network;
      log(userLogConfig, toolBox.flowCtrl, toolbox);
      const { isMixGw, isAllVanloGw } = isGwLayerDeviceMix(gwLayerDevices);
      if (fromNimbo && (gwLayerDevices?.length ?? 0) > 1 && (isMixGw || isAllVanloGw)) {
        return showGateways('trafficConfig');
      }
      if (!(onlineGateway + onlineZOQ)) return refuse('NetInfoDetail.noOnlineVUTip');
      const name = sceneProgramKeyList.smartFlowControl.key;
      const refresh = (status: boolean) => updateApplyStatus?.({ name, status });
      open('EditIntFlowCtrl', { network, fromNimbo, refresh });
    },
  },
  alarmOnOff: { screen: 'EditAlarmOnOff' },
  countryCode: { screen: 'ChannelWidthSettings' },
  loopState: {
    start: ({ network, fromNimbo, onChanged }) => open('LoopSwitch', { network, fromNimbo, updateDataFunc: onChanged }),
  },
  appBlock: {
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
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      const master = fromNimbo ? onlyMaster(toolbox) : network.masterList?.[0];
      if (fromNimbo && !master) return;
      if (!judgeNewVersion(master?.softwareVersion, 16)) return refuse('NetInfoDetail.lowVersionNotice');
      open('AclUserList', { network, fromNimbo, loadData: () => void initSmartScene(network, fromNimbo) });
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
    start: (toolbox) => {
      const { network, fromNimbo, run, onChanged } = toolbox;
      log(userLogConfig, toolBox.DHCPSnooping, toolbox);
      run(async () => {
        const { success, msg, switchDevList } = await _initDevListSwitch(network, fromNimbo);
        if (!success) throw new Error(msg);
        const managed = switchDevList.filter(({ productType }) => productType === 'SWITCH');
        const isNewSwitchSnList = managed.map(({ serialNumber }) => serialNumber);
        const status = dhcpSnoopingStatus(switchDevList, fromNimbo, isNewSwitchSnList);
        if (status.code) return () => toast.showCenterTips(status.msg);
        trackEvent(eventRecords.evLoqDhcp, {}, { network, fromNimbo });
        const found = { loqDevList: status.data, isNewSwitchSnList };
        return () => open('DhcpSnooping', { network, fromNimbo, ...found, checkDhcpOpenStatus: onChanged });
      });
    },
  },
  networkTimeRestart: {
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
            if (totalSwitch) proceed('toolBox.yourNetworkContainsSwitchDevices', ['common.next', go]);
            else go();
          } else if (productTypeCountList?.some(({ productType }) => productType === 'AP')) {
            proceed('NetInfoDetail.notBoktaTip2', ['common.next', go]);
          } else if (getLayerSummary(layers, 'switchLayer').totalCount) {
            proceed('NetInfoDetail.stillSetTip', ['common.next', go]);
          } else go();
        };
      });
    },
  },
  vpnConfig: {
    start: ({ network }) => {
      if (network.gwLayerDevices?.some(isCommandLineRouter)) open('VpnGuide', { network });
      else refuse('toolBox.networkCannotUseThisFeature');
    },
  },
  iptv: {
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      if (isOnSite(toolbox)) navigate('NetIPTVSet', { network, fromNimbo });
    },
  },
  cloudPrint: { start: ({ network }) => open('CloudPrinter', { network }) },
};
