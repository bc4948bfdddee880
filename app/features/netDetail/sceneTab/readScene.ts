import { judgeNewVersion } from '#/core/helpers/version';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { confirmLastConfig } from '#/model/scene/config/confirmLastConfig';
import type { SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSceneSupportInfo } from '#/services/cloud/sceneConfig';
import { withTenant } from '#/services/cloud/tenants';

/** Either why the scene can't be changed, or how it is set up. */
export type SceneState =
  | { reason: { code: number; msg: string; devices: number }; config?: undefined }
  | { config: SceneWorkConfig; mayChange: boolean };

/** The firmware from which on gateways can be set up as a scene. */
const GENERATION = 20;

/** The record may be older than the gateway's firmware. */
const canUpgrade = async (network: NetworkRecord) => {
  const known = network.gwLayerDevices?.[0];
  const { deviceList } = await getDevicesList(network, true);
  const gateway = deviceList.find(({ serialNumber }) => serialNumber === known?.serialNumber) ?? known;
  return (
    !!gateway &&
    !judgeNewVersion(gateway.softwareVersion, GENERATION) &&
    judgeNewVersion(gateway.recommendSoftwareVersion, GENERATION)
  );
};

/** Asks the cloud whether the network's scene can be changed, and how it is set up. Fails when it doesn't say. */
export const readScene = async (network: NetworkRecord): Promise<SceneState> => {
  const { code, msg, list = [] } = await withTenant(network, () => getSceneSupportInfo(network.nimboGroupId));
  if (code === undefined) throw new Error(msg);
  // With a gateway that stays as old as it is, the scene can be looked at only.
  const isKept =
    code === sceneObstacles.oldFirmware &&
    list.some(({ commonType, productType }) => /^(GATEWAY|QO)$/.test(commonType) && productType !== 'GATEWAY') &&
    !(await canUpgrade(network));
  if (code !== 0 && !isKept) return { reason: { code, msg, devices: list.length } };
  const config = await confirmLastConfig(network);
  if (!config.scene) throw new Error();
  return { config, mayChange: !isKept };
};
