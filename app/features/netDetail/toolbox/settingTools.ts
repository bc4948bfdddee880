import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { openLines } from '#/features/netSettings';
import { isGwLayerDeviceMix, isMixAP, isMixSceneKumaVanlo } from '#/model/catalog/deviceKinds';
import { dhcpSnoopingStatus } from '#/model/devices/dhcpSnoopingStatus';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { hasHomeWifis } from '#/model/devices/leader';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { initSmartScene } from '#/model/scene/smart/initSmartScene';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { getLayerSummary } from '#/model/topology/layers';
import { isCommandLineRouter } from './conditions';
import { open, proceed, sayWhyNot, type Tools } from './opening';
import type { Toolbox } from './Toolbox';

const { toolBox, wirelessConfig } = userLogData;

const hasOnlyKumaAps = (network: NetworkRecord) => !!network.mixSceneData?.kumaApTotal && !isMixAP(network);

/** Through the cloud these tools need one gateway at the exit. */
const hasSeveralGateways = (toolbox: Toolbox, tool: 'lanConfig' | 'wanConfig' | 'natTraversal') => {
  const { network, fromNimbo, showGateways } = toolbox;
  if (!fromNimbo || (network.gwLayerDevices?.length ?? 0) < 2) return false;
  showGateways(tool);
  return true;
};

/** Returns the key of a text that says which devices a timed restart leaves out, if any. */
const timedRestartWarning = (network: NetworkRecord, fromNimbo: boolean): string | undefined => {
  const { productTypeCountList, layers, totalSwitch } = network;
  if (!fromNimbo) return totalSwitch ? 'toolBox.yourNetworkContainsSwitchDevices' : undefined;
  // The user only looks at the times.
  if (mayWrite(network) === false) return undefined;
  if (productTypeCountList?.some(({ productType }) => productType === 'AP')) return 'NetInfoDetail.notBoktaTip2';
  return getLayerSummary(layers, 'switchLayer').totalCount ? 'NetInfoDetail.stillSetTip' : undefined;
};

export const settingTools = {
  projectName: {
    start: ({ network }) => {
      userLogConfig(toolBox, toolBox.projectName, network.nimboGroupId, network.lnid);
      navigate('EditNetName', { network, fromNimbo: true });
    },
  },
  wifiManage: {
    log: [userLogConfig, wirelessConfig, wirelessConfig.wifiList],
    start: ({ network, fromNimbo, updateApplyStatus, onChanged }) => {
      const { lnid, businessType, onlineAc } = network;
      // Made on the cloud's own pages, such a network has its Wi-Fis in its controller or in a template.
      if (Constant.isIntlVersion() && lnid.includes('old_')) {
        if (businessType === 'AC') {
          return onlineAc ? open('WifiListACEn', { network }) : sayWhyNot('OptimizeIntl.noACOnline');
        }
        if (hasOnlyKumaAps(network)) return open('WifiListEn', { network, reload: onChanged });
      }
      if (hasHomeWifis(network)) navigate('HomeWifiList', { network, fromNimbo, loadData: updateApplyStatus });
      else navigate('NetWifiList', { network, fromNimbo });
    },
  },
  devManagePsw: {
    start: ({ network, fromNimbo }) => {
      const openForm = () => navigate('EditKestroPassword', { network, fromNimbo });
      const hasAp = network.productTypeCountList?.some(({ productType }) => productType === 'AP');
      if (fromNimbo && Constant.isIntlVersion() && isMixSceneKumaVanlo(network)) {
        proceed('NetInfoDetail.notBoktaTip1', ['common.next', openForm]);
      } else if (fromNimbo && hasAp) {
        proceed('NetInfoDetail.notBoktaTip', ['common.next', openForm]);
      } else {
        openForm();
      }
    },
  },
  lanSet: {
    log: [userLogConfig, toolBox, toolBox.lanConfig],
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      if (hasSeveralGateways(toolbox, 'lanConfig')) return;
      const [gateway] = network.gwLayerDevices ?? [];
      open(gateway && isCommandLineRouter(gateway) ? 'KovLanConfig' : 'EditLan', { network, fromNimbo });
    },
  },
  wanSet: {
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      if (hasSeveralGateways(toolbox, 'wanConfig')) return;
      userLogConfig(toolBox, toolBox.wanConfig, network.nimboGroupId, network.lnid);
      openLines(network, fromNimbo);
    },
  },
  flowCtrl: {
    log: [userLogConfig, toolBox, toolBox.flowCtrl],
    start: ({ network, fromNimbo, showGateways, updateApplyStatus }) => {
      const { gwLayerDevices } = network;
      const { isMixGw, isAllVanloGw } = isGwLayerDeviceMix(gwLayerDevices);
      if (fromNimbo && (gwLayerDevices?.length ?? 0) > 1 && (isMixGw || isAllVanloGw)) {
        return showGateways('trafficConfig');
      }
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
  appBlock: { screen: 'AppBlockList' },
  accessControl: {
    start: ({ network, fromNimbo }) =>
      open('AclUserList', { network, fromNimbo, loadData: () => void initSmartScene(network, fromNimbo) }),
  },
  openKestro: {
    start: (toolbox) => {
      const { network, fromNimbo } = toolbox;
      if (!hasSeveralGateways(toolbox, 'natTraversal')) navigate('OpenKestro', { network, fromNimbo });
    },
  },
  dhcp_snooping: {
    log: [userLogConfig, toolBox, toolBox.DHCPSnooping],
    start: ({ network, fromNimbo, run, onChanged }) => {
      run(async () => {
        const { success, msg, switchDevList } = await _initDevListSwitch(network, fromNimbo);
        if (!success) throw new Error(msg);
        const managedSwitches = switchDevList.filter(({ productType }) => productType === 'SWITCH');
        const isNewSwitchSnList = managedSwitches.map(({ serialNumber }) => serialNumber);
        const status = dhcpSnoopingStatus(switchDevList, fromNimbo, isNewSwitchSnList);
        if (status.code) return () => toast.showCenterTips(status.msg);
        trackEvent(eventRecords.evLoqDhcp, {}, { network, fromNimbo });
        const switches = { loqDevList: status.data, isNewSwitchSnList };
        return () => open('DhcpSnooping', { network, fromNimbo, ...switches, checkDhcpOpenStatus: onChanged });
      });
    },
  },
  networkTimeRestart: {
    log: [userLogConfig, toolBox, toolBox.scheduledRestart],
    start: ({ network, fromNimbo, run }) => {
      trackEvent(eventRecords.evTimedRebootClick, fromNimbo, { network });
      run(async () => {
        const read = () => getMasterInfo(network, fromNimbo);
        const masters = await (fromNimbo ? read() : readAtMainDevice(network, read));
        if (!masters.success || !masters.masterList.length) return () => sayWhyNot('NetInfoDetail.getMsgFailTip');
        const isOld = masters.masterList.some(
          (device) => device.onlineStatus !== 'OFF' && !judgeNewVersion(device.softwareVersion, 13),
        );
        if (isOld) return () => sayWhyNot('NetInfoDetail.cannotSupportTip');
        return () => {
          const openForm = () => open('NetTimedReboot', { network, fromNimbo });
          const warning = timedRestartWarning(network, fromNimbo);
          if (warning) proceed(warning, ['common.next', openForm]);
          else openForm();
        };
      });
    },
  },
  vpnConfig: { start: ({ network }) => open('VpnGuide', { network }) },
  iptv: { screen: 'NetIPTVSet' },
  cloudPrint: { start: ({ network }) => open('CloudPrinter', { network }) },
} satisfies Partial<Tools>;
