import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { judgeNewVersion } from '#/core/helpers/version';
import { replace } from '#/core/navigation';
import { isOf } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { gotoLogin, needGoToLogin } from '#/features/account';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { DENSITY_TEST_AP_MODELS } from '#/model/catalog/models';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { isShared, mayWrite } from '#/model/share/isShared';
import { hasSkill } from '#/model/skills/skillNames';
import { getSkillsByLayers } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { LayerMember } from '#/model/topology/TopoLayer';
import { getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { RequestError } from '#/services/RequestError';
import { restartedByCloud } from '../networkPage/rebootNetwork';
import type { Toolbox } from './Toolbox';
import type { ToolMenuEntry } from './toolMenu';

// Whether a tool may run: where, on which devices, and for which users.

/** A tool runs on this page, needs the other way of managing the network, or isn't offered by any of its devices. */
type Standing = 'here' | 'elsewhere' | 'nowhere';

/** Returns the network as if all its devices were online: on site they may be. */
const withAllOnline = (network: NetworkRecord): NetworkRecord => ({
  ...network,
  onlineGateway: network.totalGateway,
  onlineZOQ: network.totalZOQ,
  gwLayerDevices: network.gwLayerDevices?.map((gateway) => ({ ...gateway, onlineStatus: 'ON' })),
  layers: network.layers?.map((layer) => ({
    ...layer,
    members: layer.members.map((member) => ({ ...member, onlineCount: member.totalCount })),
  })),
});

/**
 * Whether the network offers a tool on this page. While devices install firmware, they are offline and offer no
 * upgrade, but its page must stay open.
 */
export const isOffered = (
  { key, requiredSkill }: Pick<ToolMenuEntry, 'key' | 'requiredSkill'>,
  { skills }: NetworkRecord,
  fromNimbo: boolean,
) => (key === 'upgrade' && fromNimbo) || hasSkill(skills, requiredSkill);

/** A network that was created from afar can be reset from afar, too. */
export const isResetFromAfar = (key: string, { isTunnelCreateNet }: NetworkRecord, fromNimbo: boolean) =>
  key === 'networkReset' && fromNimbo && !!isTunnelCreateNet;

/** Whether the tool works with this way of managing the network. */
const isRightWay = ({ key, only }: ToolMenuEntry, network: NetworkRecord, fromNimbo: boolean) =>
  !only || (only === 'cloud') === fromNimbo || isResetFromAfar(key, network, fromNimbo);

/**
 * Returns a function that says where a tool runs. The user manages the network either on site or through the cloud
 * (`fromNimbo`). "here": the tool runs in that way. "elsewhere": it may run in the other way, where devices that seem
 * to be offline may answer. "nowhere": no device offers it, or something hinders it in the other way, too.
 */
export const standingsFor = (network: NetworkRecord, fromNimbo: boolean) => {
  const onlineNetwork = withAllOnline(network);
  const possibleSkills = onlineNetwork.layers?.length ? getSkillsByLayers(onlineNetwork.layers) : undefined;
  return (tool: ToolMenuEntry): Standing => {
    const isHinderedElsewhere = (networkThere: NetworkRecord) => !!tool.obstacle?.(networkThere, !fromNimbo);
    if (!isOffered(tool, network, fromNimbo) && !isResetFromAfar(tool.key, network, fromNimbo)) {
      // As long as no devices are known, one of them may offer it.
      if (!possibleSkills) return 'elsewhere';
      const isPossible = hasSkill(possibleSkills, tool.requiredSkill) && !isHinderedElsewhere(onlineNetwork);
      return isPossible ? 'elsewhere' : 'nowhere';
    }
    // `elsewhere` returns why this network has the tool only in the other way.
    if (isRightWay(tool, network, fromNimbo) && !tool.elsewhere?.(network, fromNimbo)) return 'here';
    return isHinderedElsewhere(network) ? 'nowhere' : 'elsewhere';
  };
};

/**
 * Returns the text to show if the user may not use a tool. On site, only the devices' password counts, unless the tool
 * runs through the cloud.
 */
export const missingRightFor = (
  { changes, ownerOnly, only }: ToolMenuEntry,
  network: NetworkRecord,
  fromNimbo: boolean,
): string | undefined => {
  if (ownerOnly && isShared(network)) return I18n.t('projectV2.onlyShareSelfNet');
  const needsRight = fromNimbo || only === 'cloud' ? !!changes : changes === 'inCloud';
  return needsRight && mayWrite(network) === false ? I18n.t('projectV2.onlyReadSharedProject') : undefined;
};

/** Whether the tool needs a user who is signed in. From afar, others open and show themselves what they lack. */
export const needsLogin = ({ needs, asksFirst }: ToolMenuEntry, fromNimbo: boolean) =>
  !!needs || (fromNimbo && !!asksFirst);

/** What keeps a tool from running now, and the text that says so. */
type Hindrance = {
  kind: 'noRight' | 'obstacle' | 'otherWay' | 'signedOut' | 'notInCloud' | 'cloudUnreached';
  text: string;
};

/**
 * Returns what keeps a tool from running now, or undefined if nothing does. Its tile is pale then, and a press says the
 * text. `cloudFault`: why the phone couldn't reach the cloud when it last tried.
 */
export const hindranceOf = (
  tool: ToolMenuEntry,
  { network, fromNimbo, cloudFault }: Pick<Toolbox, 'network' | 'fromNimbo' | 'cloudFault'>,
): Hindrance | undefined => {
  // "changeDemo" says itself that it works only on site.
  const isWrongWay = tool.key !== 'changeDemo' && !isRightWay(tool, network, fromNimbo);
  const needsCloud = tool.needs === 'cloud';
  const isSignedOut = needsLogin(tool, fromNimbo) && needGoToLogin(network);
  const asksCloud = needsCloud || (fromNimbo && !!tool.asksFirst);
  const reasons: [Hindrance['kind'], text: string | false | undefined][] = [
    ['noRight', missingRightFor(tool, network, fromNimbo)],
    ['otherWay', tool.elsewhere?.(network, fromNimbo)],
    ['obstacle', tool.obstacle?.(network, fromNimbo)],
    ['otherWay', isWrongWay && fromNimbo && I18n.t('NetInfoDetail.cloudManageNotice1')],
    ['signedOut', isSignedOut && I18n.t('NetInfoDetail.notLoginNotice')],
    ['notInCloud', needsCloud && !network.nimboGroupId && I18n.t('NetInfoDetail.cloudManageNotice2')],
    ['cloudUnreached', asksCloud && !!cloudFault && I18n.t('NetInfoDetail.cloudUnreached')],
    // Last, since the way through the cloud needs the login, too.
    ['otherWay', isWrongWay && I18n.t('NetInfoDetail.cloudManageNotice3')],
  ];
  for (const [kind, text] of reasons) if (text) return { kind, text };
  return undefined;
};

/** Returns why the phone doesn't reach the cloud, or undefined if it does. A refusal is an answer. */
export const findCloudFault = (network: NetworkRecord): Promise<RequestError | undefined> =>
  withTenant(network, async () => undefined).catch((error) => (error instanceof RequestError ? error : undefined));

/** Whether a press on a tool only says why it can't run. */
export const isHindered = (tool: ToolMenuEntry, network: NetworkRecord, fromNimbo: boolean): boolean =>
  !!hindranceOf(tool, { network, fromNimbo });

/**
 * Returns why a tool can't run on a network whose skills offer it, as the text to show. What has to be read first, such
 * as firmware, the tool checks when it is opened.
 */
export type Obstacle = (network: NetworkRecord, fromNimbo: boolean) => string | undefined;

export const isCommandLineRouter = ({ productClass, softwareVersion }: DeviceRecord) =>
  isKumaKov(productClass, softwareVersion);

/**
 * Returns an obstacle for tools that need a single gateway through the cloud. `severalKey`: the text if there are
 * several. In the international edition, the tools explain that themselves. `obstacle`: checks the single gateway.
 */
const atOneGateway =
  (
    severalKey: string,
    obstacle: (gateway: DeviceRecord | undefined) => string | undefined = () => undefined,
  ): Obstacle =>
  ({ gwLayerDevices }, fromNimbo) => {
    if (!fromNimbo || !gwLayerDevices) return;
    if (gwLayerDevices.length < 2) return obstacle(gwLayerDevices[0]);
    return Constant.isIntlVersion() ? undefined : I18n.t(severalKey);
  };

/** An access point that becomes the router also changes its Wi-Fi: only a phone on site can follow that. */
export const routerOnSite: Obstacle = ({ gwLayerDevices, masterList }, fromNimbo) => {
  if (!fromNimbo || !gwLayerDevices || gwLayerDevices.length > 1) return;
  const [gateway] = gwLayerDevices;
  const router = gateway ?? masterList?.[0];
  return router && (!gateway || isCommandLineRouter(gateway))
    ? I18n.t('toolBox.routerOnlyOnSite', { model: router.productClass })
    : undefined;
};

const isOnline = (gateway: DeviceRecord | undefined) => !!gateway && isOnlineNow(gateway);

export const noLan = atOneGateway('createNet.multiRouteDeviceConfig');

export const noInternetLine = atOneGateway('createNet.multiRouteDeviceConfig', (gateway) =>
  isOnline(gateway) ? undefined : I18n.t('NetInfoDetail.routeDeviceOfflineNotice'),
);

export const noWebAccess = atOneGateway('NetInfoDetail.multiRouteDevice', (gateway) =>
  isOnline(gateway) ? undefined : I18n.t(gateway ? 'NetInfoDetail.offlineRouteDevice' : 'NetInfoDetail.noRouteDevice'),
);

export const noGatewayOnline: Obstacle = ({ onlineGateway = 0, onlineZOQ = 0 }) =>
  onlineGateway + onlineZOQ ? undefined : I18n.t('NetInfoDetail.noOnlineVUTip');

export const noRemoteRouter: Obstacle = ({ gwLayerDevices }) =>
  gwLayerDevices?.some(isCommandLineRouter) ? undefined : I18n.t('toolBox.networkCannotUseThisFeature');

export const noBlocking: Obstacle = ({ routerQOSn, gwLayerDevices = [] }, fromNimbo) => {
  const isRouter = ({ productType }: DeviceRecord) => isOf(productType, 'QO');
  if (routerQOSn || (gwLayerDevices.length && gwLayerDevices.every(isRouter))) return I18n.t('NetInfoDetail.nogwTip');
  if (!fromNimbo) return;
  const [gateway, otherGateway] = gwLayerDevices;
  if (otherGateway) return I18n.t('createNet.multiRouteDeviceConfig');
  if (!gateway || !isOnlineNow(gateway)) return I18n.t('NetInfoDetail.routeDeviceOfflineNotice');
  return judgeNewVersion(gateway.softwareVersion, 16) ? undefined : I18n.t('NetInfoDetail.gwVersionOldTip');
};

/** Through the cloud a tool that works at the main device needs one that is online. */
const noSingleMaster: Obstacle = ({ masterList = [] }) => {
  const onlineCount = masterList.filter(isOnlineNow).length;
  if (onlineCount === 1) return;
  return I18n.t(onlineCount ? 'NetInfoDetail.tooManyMainDeviceNotice' : 'NetInfoDetail.mainDeviceOfflineNotice');
};

export const noAccessRules: Obstacle = (network, fromNimbo) => {
  const masterObstacle = fromNimbo ? noSingleMaster(network, fromNimbo) : undefined;
  if (masterObstacle) return masterObstacle;
  const { masterList = [] } = network;
  const master = fromNimbo ? masterList.find(isOnlineNow) : masterList[0];
  return judgeNewVersion(master?.softwareVersion, 16) ? undefined : I18n.t('NetInfoDetail.lowVersionNotice');
};

export const noController: Obstacle = ({ masterList }) => {
  const controller = masterList?.find(({ productType }) => productType === 'DUX');
  if (!controller) return I18n.t('toolBox.networkCannotUseThisFeature');
  return isOnlineNow(controller) ? undefined : I18n.t('NetInfoDetail.hovOfflineTips');
};

/** Whether the network has such devices, by default online ones. True as long as no devices are known. */
const mayHave = (
  { layers }: NetworkRecord,
  isWanted: (member: LayerMember) => boolean,
  countField: 'onlineCount' | 'totalCount' = 'onlineCount',
) =>
  !layers?.length || layers.some(({ members }) => members.some((member) => member[countField] > 0 && isWanted(member)));

export const noWallPoint: Obstacle = (network) =>
  mayHave(network, ({ productType }) => productType === 'HUX') ? undefined : I18n.t('NetInfoDetail.needUpdateHux');

const mayTestDensity = ({ deviceType }: LayerMember) => DENSITY_TEST_AP_MODELS.includes(deviceType);

export const noDensityPoint: Obstacle = (network) =>
  mayHave(network, mayTestDensity, 'totalCount') ? undefined : I18n.t('highDensity.getTestDevZero');

const maySnoop = ({ productType, deviceType }: LayerMember) =>
  ['FEP', 'SWITCH'].includes(productType) || deviceTypeList.LOQ24.includes(deviceType.replace('QK-', ''));

export const noSnoopingSwitch: Obstacle = (network) =>
  mayHave(network, maySnoop) ? undefined : I18n.t('scene.dhcpSnoopingNoSwitch');

/** On site, managed switches of the older type don't report loops. */
const mayGuardOnSite = ({ productType }: LayerMember) => ['LOQ', 'FEP'].includes(productType);

export const loopsInCloud: Obstacle = (network, fromNimbo) =>
  fromNimbo || mayHave(network, mayGuardOnSite, 'totalCount') ? undefined : I18n.t('toolBox.switchesOnlyInCloud');

const mayRestartFromAfar = ({ productType }: LayerMember) => restartedByCloud.includes(productType);

export const restartOnSite: Obstacle = (network, fromNimbo) =>
  !fromNimbo || mayHave(network, mayRestartFromAfar, 'totalCount') ? undefined : I18n.t('toolBox.restartOnlyOnSite');

// These functions check a condition, and tell the user if it isn't met.

/** Shows why a tool can't go on, with a button that helps. */
const refuseWithHelp = (message: string, buttonKey: string, onPress: () => void): false => {
  const cancel = { text: I18n.t('common.cancel'), style: 'cancel' as const };
  ask({ title: I18n.t('common.notice'), message, buttons: [cancel, { text: I18n.t(buttonKey), onPress }] });
  return false;
};

/** Whether the user is signed in. If not, asks him whether to do that. */
export const checkSignedIn = (network: NetworkRecord): boolean =>
  !needGoToLogin(network) || refuseWithHelp(I18n.t('NetInfoDetail.notLoginNotice'), 'NetInfoDetail.goLogin', gotoLogin);

/** Whether the project is in the cloud. If not, tells the user. */
export const checkInCloud = (network: NetworkRecord): boolean => {
  if (!checkSignedIn(network)) return false;
  if (!network.nimboGroupId) tell('common.notice', I18n.t('NetInfoDetail.cloudManageNotice2'));
  return !!network.nimboGroupId;
};

/** Opens the network's page for the other way of managing it, and there the tool that the user has pressed. */
export const switchOver = ({ network, fromNimbo, run, tool }: Toolbox) => {
  if (fromNimbo) return replace('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false, tool });
  const { nimboGroupId, mainDeviceSn = '' } = network;
  if (!nimboGroupId) return toast.showCenterTips(I18n.t('toolBox.cloudModeNotSupportedNetwork'), 3000);
  if (!checkSignedIn(network)) return;
  run(async () => {
    const { success } = await callInTenant(network, () => getDeviceInfoFromNimbo(mainDeviceSn));
    return () => {
      if (success) return replace('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true, tool });
      // The login may have ended since the question was opened.
      if (checkSignedIn(network)) toast.showCenterTips(I18n.t('toolBox.unableToConnectTheInternet'), 3000);
    };
  });
};

/** Says why a tool needs the other way of managing, and offers it. */
export const offerOtherWay = (toolbox: Toolbox, reason: string): false =>
  refuseWithHelp(reason, 'toolBox.switchover', () => switchOver(toolbox));
