import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { navigate, replace } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { requestPermission } from '#/platform/phone';
import { navigationToRealTopo } from '../networkPage/navigationToRealTopo';
import { checkTools } from './checkTools';
import { hasItsNeeds, missingRightFor, offerOtherWay } from './conditions';
import { moveToDemo, openUpgrade, resetNetwork, restartNetwork, shareNetwork } from './networkActions';
import { open, type Tools } from './opening';
import { settingTools } from './settingTools';
import type { Toolbox } from './Toolbox';
import { getToolMenu } from './toolMenu';
import { wirelessTools } from './wirelessTools';

const { toolBox } = userLogData;

const tools: Tools = {
  netMonitoring: { screen: 'NetMonitoring' },
  ...settingTools,
  ...wirelessTools,
  ...checkTools,
  networkRestart: { start: restartNetwork },
  networkReset: { log: [userLogConfig, toolBox, toolBox.networkRestore], start: resetNetwork },
  shareNet: { start: shareNetwork },
  changeDemo: { start: moveToDemo },
  upgrade: { start: openUpgrade },
  sendNet: { start: ({ network }) => navigate('NetSend', { network }) },
  topo: { start: ({ network }) => navigationToRealTopo(network) },
  // Through the cloud its row in the menu has a switch.
  toggleIpc: { start: () => {} },
  toggleSmartScene: {
    start: ({ network, fromNimbo, isEarlier }) => {
      const params = { network, fromNimbo, localOnly: !fromNimbo };
      if (isEarlier) return replace(fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal', params);
      trackEvent(eventRecords.evBackToOldInet, {}, { network, fromNimbo });
      replace(fromNimbo ? 'NetInfoDetailTabsNimboOld' : 'NetInfoDetailTabsLocalOld', params);
    },
  },
  addDevice: {
    log: [userLogConfig, toolBox, toolBox.addDevice],
    start: ({ network, run }) => {
      run(async () => {
        const { success, msg } = await requestPermission({ type: 'camera', tipTextPre: I18n.t('common.scanQrCode') });
        return () =>
          success ? open('ScanDeviceQrCode', { network, isNetInfoDetail: true }) : tell('common.notice', msg);
      });
    },
  },
};

/** Obstacles that last, because no device can run the tool. */
const lastingObstacles = () => [I18n.t('toolBox.networkCannotUseThisFeature'), I18n.t('highDensity.getTestDevZero')];

/**
 * Starts a tool of the network, or says why it can't be used now. If it only works on site, or only through the cloud,
 * offers to manage the network that way.
 */
export const startTool = (key: string, pageToolbox: Toolbox) => {
  const toolbox = { ...pageToolbox, tool: key };
  const entry = getToolMenu().find((menuEntry) => menuEntry.key === key);
  if (!entry) return;
  const { network, fromNimbo } = toolbox;
  const tool = tools[entry.key];
  if (tool.log) {
    const [send, module, event] = tool.log;
    send(module, event, network.nimboGroupId, network.lnid);
  }

  const missingRight = missingRightFor(entry, network, fromNimbo);
  if (missingRight) return tell('common.notice', missingRight);
  const reasonForOtherWay = entry.elsewhere?.(network, fromNimbo);
  if (reasonForOtherWay) return offerOtherWay(toolbox, reasonForOtherWay);
  // What lasts is said in a dialog, what may pass in a short note.
  const obstacle = entry.obstacle?.(network, fromNimbo);
  if (obstacle && lastingObstacles().includes(obstacle)) return tell('common.notice', obstacle);
  if (obstacle) return toast.showCenterTips(obstacle, 3000);
  if (!hasItsNeeds(entry, toolbox)) return;
  if ('start' in tool) tool.start(toolbox);
  else open(tool.screen, { network, fromNimbo });
};
