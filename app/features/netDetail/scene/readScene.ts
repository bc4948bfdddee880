import { judgeNewVersion } from '#/core/helpers/version';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { confirmLastConfig } from '#/model/scene/config/confirmLastConfig';
import type { SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSceneSupportInfo } from '#/services/cloud/sceneConfig';
import { withTenant } from '#/services/cloud/tenants';

/** `awaitsFirmware`: the gateway's firmware is too old, and there is no newer one: the scene can only be viewed. */
export type SceneObstacle = { code: number; msg: string; devices: number; awaitsFirmware: boolean };

/** Either why the scene can't be changed, or how it is set up. */
export type SceneState =
  { reason: SceneObstacle; config?: undefined } | { config: SceneWorkConfig; mayChange: boolean };

const MIN_SCENE_FIRMWARE = 20;

/** Returns whether there is new enough firmware for the gateway, which doesn't have it yet. */
const canUpgrade = async (network: NetworkRecord) => {
  const knownGateway = network.gwLayerDevices?.[0];
  // The record may be older than the gateway's firmware.
  const { deviceList } = await getDevicesList(network, true);
  const gateway = deviceList.find(({ serialNumber }) => serialNumber === knownGateway?.serialNumber) ?? knownGateway;
  if (!gateway || judgeNewVersion(gateway.softwareVersion, MIN_SCENE_FIRMWARE)) return false;
  return gateway.isUpgradeUnread || judgeNewVersion(gateway.recommendSoftwareVersion, MIN_SCENE_FIRMWARE);
};

/** Returns why the network's scene can't be changed, or undefined if it can. Throws if the cloud doesn't say. */
export const findObstacle = async (network: NetworkRecord): Promise<SceneObstacle | undefined> => {
  const { code, msg, list = [] } = await withTenant(network, () => getSceneSupportInfo(network.nimboGroupId));
  if (code === undefined) throw new Error(msg);
  if (code === 0) return undefined;
  const isRouterTooOld =
    code === sceneObstacles.oldFirmware &&
    list.some(({ commonType, productType }) => /^(GATEWAY|QO)$/.test(commonType) && productType !== 'GATEWAY');
  const awaitsFirmware = isRouterTooOld && !(await canUpgrade(network));
  return { code, msg, devices: list.length, awaitsFirmware };
};

/** Reads whether the network's scene can be changed, and how it is set up. Throws if the cloud doesn't say. */
export const readScene = async (network: NetworkRecord): Promise<SceneState> => {
  const reason = await findObstacle(network);
  if (reason && !reason.awaitsFirmware) return { reason };
  const config = await confirmLastConfig(network);
  if (!config.scene) throw new Error();
  return { config, mayChange: !reason };
};
