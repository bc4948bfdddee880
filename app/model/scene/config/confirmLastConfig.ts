import { findNetworkScene, setNetworkScene } from '#/model/prepare/networkScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSceneConfig2 } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { sceneKeyOf } from '../sceneTables';
import { comfireDefaultSceneConfig } from './comfireDefaultSceneConfig';
import type { SceneWorkConfig } from './SceneWorkConfig';
import { allSceneConfig } from './sceneDefaults';
import { transNimboConfigToWorkConfig } from './transNimboConfigToWorkConfig';

/** There is no gateway, or its settings couldn't be read. */
type NoConfig = { staRange: never[]; scene?: undefined };

/**
 * Reads how the network is set up now: for which kind of place (`scene`), with which Wi-Fis, wired networks and
 * applications. Keeps the kind of place on the network's record. Returns only an empty `staRange` if the settings can't
 * be read, or if the network has no gateway.
 */
export const confirmLastConfig = async (network: NetworkRecord): Promise<SceneWorkConfig | NoConfig> => {
  const { nimboGroupId } = network;
  if (!network.networkScene && nimboGroupId) await findNetworkScene(network, true);
  const cloudConfig = await callInTenant(network, () => getSceneConfig2(nimboGroupId));
  if (!cloudConfig.success || !network.gwLayerDevices?.length) return { staRange: [] };

  const scene = sceneKeyOf(cloudConfig.sceneType) ?? network.networkScene ?? 'normal';
  const defaults = await comfireDefaultSceneConfig(network, structuredClone(allSceneConfig), scene);
  const currentConfig = transNimboConfigToWorkConfig(network, cloudConfig, defaults);
  if (!currentConfig) return { staRange: [] };
  const { defaultWireItems, defaultLineNetItems, defaultApplications, ...sceneFields } = currentConfig;
  await setNetworkScene(network, scene);
  return {
    ...sceneFields,
    wirelessList: defaultWireItems,
    lineNetList: defaultLineNetItems,
    applicationList: defaultApplications,
    scene,
    sceneConfigCount: cloudConfig.opsIdCount ?? 0,
  };
};
