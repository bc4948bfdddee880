import { Constant } from '#/core/constants/Constant';
import { judgeNewVersion } from '#/core/helpers/version';
import { isOf } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { DENSITY_TEST_AP_MODELS } from '#/model/catalog/models';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { LayerMember } from '#/model/topology/TopoLayer';
import { restartedByCloud } from '../networkPage/rebootNetwork';

/**
 * Returns why a tool can't run on a network whose skills offer it, as the text to show. What has to be read first, such as
 * firmware, the tool checks when it is opened.
 */
export type Obstacle = (network: NetworkRecord, fromNimbo: boolean) => string | undefined;

export const isCommandLineRouter = ({ productClass, softwareVersion }: DeviceRecord) =>
  isKumaKov(productClass, softwareVersion);

/**
 * Returns an obstacle for tools that need a single gateway through the cloud. `severalKey`: the text if there are several. In
 * the international edition, the tools explain that themselves. `obstacle`: checks the single gateway.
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
