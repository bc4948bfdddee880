import { tell } from '#/components/overlay/tell';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { navigate, replace } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { requestPermission } from '#/platform/phone';
import { navigationToRealTopo } from '../networkPage/navigationToRealTopo';
import { uplinkKey } from '../widgets/useUplink';
import { checkTools } from './checkTools';
import { checkSignedIn, findCloudFault, hindranceOf, needsLogin, offerOtherWay } from './conditions';
import { moveToDemo, openUpgrade, resetNetwork, restartNetwork, shareNetwork } from './networkActions';
import { open, type Tools } from './opening';
import { settingTools } from './settingTools';
import type { Toolbox } from './Toolbox';
import { getToolMenu, type ToolMenuEntry } from './toolMenu';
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

/** Starts a tool, or says what keeps it from running. */
const startUnlessHindered = (entry: ToolMenuEntry, toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  const { kind, text = '' } = hindranceOf(entry, toolbox) ?? {};
  if (kind === 'otherWay') return offerOtherWay(toolbox, text);
  if (kind === 'signedOut') return checkSignedIn(network);
  // What lasts is said in a dialog, what may pass in a short note.
  if (kind === 'obstacle' && !lastingObstacles().includes(text)) return toast.showCenterTips(text, 3000);
  if (kind) return tell('common.notice', text);
  const tool = tools[entry.key];
  // If the login ends while the tool reads, the user is asked to sign in: the tool would show another reason.
  const run: Toolbox['run'] = (job, changes) =>
    toolbox.run(async () => {
      const next = await job();
      return changes || !needsLogin(entry, fromNimbo) ? next : () => void (checkSignedIn(network) && next?.());
    }, changes);
  if ('start' in tool) tool.start({ ...toolbox, run });
  else open(tool.screen, { network, fromNimbo });
};

/**
 * Starts a tool of the network, or says why it can't be used now. If it only works on site, or only through the cloud,
 * offers to manage the network that way.
 */
export const startTool = (key: string, pageToolbox: Toolbox) => {
  const toolbox = { ...pageToolbox, tool: key };
  const entry = getToolMenu().find((menuEntry) => menuEntry.key === key);
  if (!entry) return;
  const { network, run } = toolbox;
  const { log } = tools[entry.key];
  if (log) {
    const [send, module, event] = log;
    send(module, event, network.nimboGroupId, network.lnid);
  }
  if (hindranceOf(entry, toolbox)?.kind !== 'cloudUnreached') return startUnlessHindered(entry, toolbox);
  // The phone may be online again.
  run(async () => {
    const cloudFault = await findCloudFault(network);
    if (!cloudFault) void queryClient.invalidateQueries({ queryKey: uplinkKey(network) });
    // The tool may begin a job of its own, once this one has ended.
    return () => void commonDelay(0).then(() => startUnlessHindered(entry, { ...toolbox, cloudFault }));
  });
};
