import { findNetworkScene, setNetworkScene } from '#/model/prepare/networkScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSceneConfig2 } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { sceneKeyOf } from '../sceneTables';
import { comfireDefaultSceneConfig } from './comfireDefaultSceneConfig';
import type { SceneWorkConfig } from './SceneWorkConfig';
import { allSceneConfig } from './sceneDefaults';
import { transNimboConfigToWorkConfig } from './transNimboConfigToWorkConfig';

/** There is no gateway, or the cloud didn't tell of it. */
type NoConfig = { staRange: never[]; scene?: undefined };

/** How the network is set up as a scene now. */
export const confirmLastConfig = async (network: NetworkRecord): Promise<SceneWorkConfig | NoConfig> => {
  const { nimboGroupId } = network;
  if (!network.networkScene && nimboGroupId) await findNetworkScene(network, true);
  const cloud = await callInTenant(network, () => getSceneConfig2(nimboGroupId));
  if (!cloud.success || !network.gwLayerDevices?.length) return { staRange: [] };

  const scene = sceneKeyOf(cloud.sceneType) ?? network.networkScene ?? 'normal';
  const defaults = await comfireDefaultSceneConfig(network, structuredClone(allSceneConfig), scene);
  const work = transNimboConfigToWorkConfig(network, cloud, defaults);
  if (!work) return { staRange: [] };
  const { defaultWireItems, defaultLineNetItems, defaultApplications, ...frame } = work;
  await setNetworkScene(network, scene);
  return {
    ...frame,
    wirelessList: defaultWireItems,
    lineNetList: defaultLineNetItems,
    applicationList: defaultApplications,
    scene,
    sceneConfigCount: cloud.opsIdCount ?? 0,
  };
};
