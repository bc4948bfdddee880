import type { IconName } from '#/components/icon/Iconfont';
import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { refuse } from '#/components/overlay/refuse';
import { tell } from '#/components/overlay/tell';
import { navigateByName } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { portTitle } from '#/model/switch/portPlace';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { mayChange } from '../common/mayChange';
import { antiLoop } from './antiLoop';
import { readLoopState, readMarks, readSettings, readVlanMode } from './details';
import { restartPower } from './portActions';
import type { SwitchSession, SwitchState } from './session';
import { type SwitchInUse, trackSwitch } from './switchInUse';
import { changeVlanMode } from './vlanMode';

export type Tool = {
  key: string;
  icon: IconName;
  /** Also the title of its screen. */
  title: string;
  route: string;
  /** Why it doesn't open for a user who may only read. */
  readOnlyReason?: string;
  /** On site it needs the network's Wi-Fi. */
  needsWifi?: boolean;
  isShown: (device: SwitchInUse, state: SwitchState, isAdvanced: boolean) => boolean;
};

const always = () => true;
const canRoute: Tool['isShown'] = (_, { details }) => !!details.routeAbility?.isSupport;

export const tools: Tool[] = [
  {
    key: 'vlan',
    icon: 'lan',
    title: 'devDetail.vlanAdvConfig',
    route: 'DevDetailInfoSetVlanListMore',
    needsWifi: true,
    isShown: always,
  },
  {
    key: 'cable',
    icon: 'stethoscope',
    title: 'devDetail.cableTest',
    route: 'DevDetailCable',
    readOnlyReason: 'devDetail.onlyReadModeForbidTip3',
    isShown: always,
  },
  {
    key: 'cjcs',
    icon: 'swap-horizontal',
    title: 'devDetail.overTranslate',
    route: 'DevDetailInfoSetLongDistance',
    readOnlyReason: 'devDetail.currentOnlyReadMode',
    needsWifi: true,
    isShown: always,
  },
  {
    key: 'setLink',
    icon: 'devices',
    title: 'devDetail.labelTerminalDev',
    route: 'DevDetailInfoSetLinkDevType',
    readOnlyReason: 'devDetail.onlyReadModeForbidTip4',
    // The cloud keeps the marks.
    isShown: ({ network }) => !!network.nimboGroupId,
  },
  {
    key: 'aggregation',
    icon: 'link-variant',
    title: 'devDetail.portAggregation',
    route: 'DevDetailInfoSetAggregation',
    readOnlyReason: 'devDetail.onlyReadModeForbidTip',
    needsWifi: true,
    isShown: ({ isFep }, _, isAdvanced) => isFep || isAdvanced,
  },
  {
    key: 'mediaType',
    icon: 'ethernet',
    title: 'devDetail.phoToElec',
    route: 'DevDetailInfoSetMediaType',
    readOnlyReason: 'devDetail.onlyReadModeForbidTip2',
    isShown: (_, { shown }) => shown.isSupportMediaFlag,
  },
  {
    key: 'route',
    icon: 'layers',
    title: 'devDetail.routeConfig',
    route: 'DevDetailL3Config',
    readOnlyReason: 'devDetail.onlyReadModeL3ConfigTip',
    needsWifi: true,
    isShown: canRoute,
  },
  {
    key: 'staticRoute',
    icon: 'routes',
    title: 'devDetail.staticRouteConfig',
    route: 'DevDetailL3StaticConfig',
    readOnlyReason: 'devDetail.onlyReadModeL3StaticRouteConfigTip',
    needsWifi: true,
    isShown: canRoute,
  },
];

/**
 * Returns the parameters that a switch's page passes to its tools and to the pages of its ports: what is known of the
 * switch, and functions that read or change it. On site (not `fromNimbo`), those that need the cloud do nothing.
 */
const paramsOf = (device: SwitchInUse, session: SwitchSession, { panel, details, shown }: SwitchState) => ({
  ...device,
  portList: shown.slots,
  portListArr: shown.list,
  routeAbility: details.routeAbility,
  scene: details.scene,
  aggregatePortAbility: panel.aggregatePortAbility,
  aggregationData: panel.groups,
  isEnableLoop: async () => {
    await session.run(readLoopState);
    return !!session.getState()?.details.isEnableLoop;
  },
  getVlanMode: () => session.run(readVlanMode),
  getPortLinkType: () => device.fromNimbo && session.run(readMarks),
  getPortsConfAll: () => device.fromNimbo && session.run(readSettings),
  antiLoop: (isOnNow: boolean, isAskedByUser?: boolean) => antiLoop(device, session, isOnNow, isAskedByUser),
});

/**
 * Waits until all is read that tools need of the switch, and returns it. If it can't be read, tells the user and returns
 * undefined. `isHere`: whether he is still there. If not, returns undefined and tells him nothing.
 */
const waitForSwitch = async (session: SwitchSession, isHere: () => boolean): Promise<SwitchState | undefined> => {
  const state = await session.waitForAll();
  if (!isHere()) return undefined;
  if (!state && session.getState()) refuse(I18n.t('devDetail.notGetNewPortData'));
  return state;
};

/** Reports that a tool was opened. Two of the tools also have events of their own. */
const trackTool = (device: SwitchInUse, key: string, name: string) => {
  if (key === 'vlan') trackSwitch(device, name, eventRecords.evSetLoqVlan);
  if (key === 'cjcs') trackSwitch(device, name, eventRecords.evSetLoqLonghDistance);
  trackSwitch(device, name);
};

const gotit = () => [{ text: I18n.t('common.gotit') }];

/**
 * Opens a tool of a switch once everything that it needs is read, unless the user has left the page by then. Says why
 * if it can't be opened: the phone isn't on the network's Wi-Fi, the switch can't be read, or the user may only look.
 * If the switch doesn't manage VLANs yet, the tool for them first asks the user to change that. `fromNimbo`: the switch
 * is reached through the cloud, not on site.
 */
export const openTool = async (
  { key, title, route, readOnlyReason, needsWifi }: Tool,
  device: SwitchInUse,
  session: SwitchSession,
): Promise<void> => {
  const name = I18n.t(title);
  const isHere = rememberScreen();
  if (needsWifi && !device.fromNimbo && !(await onNetworkWifi(device.network, isHere))) return;
  trackTool(device, key, name);
  if (!(await waitForSwitch(session, isHere))) return;
  // This tool's marks are kept in the cloud. On site, the switch doesn't know whether the user may change them there.
  if (key === 'setLink' && !device.fromNimbo && !(await mayChange(device.network, isHere))) return;
  const open = () => {
    const state = session.getState();
    if (state && isHere()) navigateByName(route, { ...paramsOf(device, session, state), title: name });
  };
  // The VLAN mode also tells whether the user may only look.
  if (!session.getState()?.details.vlanMode) await session.run(readVlanMode);
  if (!isHere()) return;
  const mode = session.getState()?.details.vlanMode;
  if (mode === 'onlyRead')
    return tell('common.notice', I18n.t(readOnlyReason ?? 'devDetail.onlyReadModeNotSetVlan'), gotit());
  // Managed switches (`isFep`) always have VLANs, smart ones only if the user has chosen so ("MANAGE").
  const managesVlans = device.isFep || mode === 'MANAGE';
  if (key !== 'vlan' || managesVlans) return open();
  // If the mode couldn't be read, it may be the right one already.
  if (!mode) return void refuse(I18n.t('devDetail.vlanModeUnread'));
  askToConfirm(`${I18n.t('devDetail.currentFoolModeTip')}\n\n${I18n.t('switch.wifisNeedVlan')}`, () => {
    void changeVlanMode(device, session, 'MANAGE').then((isDone) => isDone && open());
  });
};

/**
 * Opens the page of a port once all is read that it needs, unless the user has left by then. If that isn't possible,
 * says why. `isSetDevLink`: the page first asks which device is connected. On site (not `fromNimbo`), the phone has to
 * be on the network's Wi-Fi.
 */
export const openPort = async (
  device: SwitchInUse,
  session: SwitchSession,
  port: SwitchPort,
  isSetDevLink = false,
): Promise<void> => {
  const { network, fromNimbo } = device;
  const isHere = rememberScreen();
  trackSwitch(device, I18n.t('devDetail.viewSinglePort'));
  if (!fromNimbo && !(await onNetworkWifi(network, isHere))) return;
  const state = await waitForSwitch(session, isHere);
  if (!state) return;
  const title = fromNimbo ? port.description || I18n.t('common.unremark') : portTitle(port);
  navigateByName('DevDetailPortInfo', {
    ...paramsOf(device, session, state),
    title,
    selPortData: port,
    localOnly: !fromNimbo,
    diagnosisInfo: state.panel.alarms,
    isSupportPoe: state.shown.isSupportPoe,
    isSetDevLink,
    onPressRefsh: session.refresh,
    restartPort: (otherPort: SwitchPort) =>
      restartPower(device, otherPort, true, () => void session.awaitLink(otherPort.port)),
  });
};

/**
 * Opens the form for a port's settings, without the port's own page, unless the user has left by then. If that isn't
 * possible, says why. On site (not `fromNimbo`), the phone has to be on the network's Wi-Fi.
 */
export const openPortSettings = async (
  device: SwitchInUse,
  session: SwitchSession,
  port: SwitchPort,
): Promise<void> => {
  const isHere = rememberScreen();
  trackSwitch(device, '进入单端口配置页面');
  if (!device.fromNimbo && !(await onNetworkWifi(device.network, isHere))) return;
  const state = await waitForSwitch(session, isHere);
  if (!state) return;
  navigateByName('DevDetailInfoSet', {
    ...paramsOf(device, session, state),
    localOnly: !device.fromNimbo,
    isSupportPoe: state.shown.isSupportPoe,
    selAliasData: port,
  });
};
