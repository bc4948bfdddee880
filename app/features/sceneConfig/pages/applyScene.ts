import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { pushNoneGwScene } from '#/model/scene/config/noneGwPush';
import { pushScene } from '#/model/scene/config/pushScene';
import { trackSceneEvent, updateSceneConfig } from '#/model/scene/config/sceneRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readWifis } from './loadNoneGw';
import type { SceneState } from './sceneState';
import { wifisOver } from './wifisOver';

type Order = { network: NetworkRecord; sceneSelected: string; opsid: number | string; isFirstEnter: boolean };

/** Has the cloud set the network up, and keeps its scene. Gives the seconds that the devices will take. */
export const applyScene = async ({ network, sceneSelected, opsid, isFirstEnter }: Order, scene: SceneState) => {
  const begun = Date.now();
  const gatewaySn = scene.gateWayInfo?.serialNumber ?? '';
  const seconds = await pushScene({ network, sceneKey: sceneSelected, opsid, gatewaySn }, scene.before, scene);
  network.networkScene = sceneSelected;
  // The devices are on their way; what is only noted must not call that a failure.
  await updateSceneConfig(network, {}, {}).catch((error) => console.log('the scene could not be noted', error));
  trackSceneEvent(network, scene, begun, Date.now(), isFirstEnter);
  return seconds;
};

/** The same for a network whose router is somebody else's. */
export const applyNoneGw = async (
  { network, sceneSelected, opsid }: Omit<Order, 'isFirstEnter'>,
  scene: SceneState,
) => {
  if (!network.masterList?.length) await perpareCommonData(network);
  const wirelessList = scene.canAddSsid ? wifisOver(await readWifis(network), scene) : [];
  const seconds = await pushNoneGwScene(network, sceneSelected, opsid, {
    lineNetList: scene.lineNetList,
    wirelessList,
    master: network.masterList?.[0],
    switches: scene.loqDevList,
  });
  const mainSsid = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 1)?.wireCfg.ssidName;
  if (mainSsid) await keepOnRecord(network, { mainSsid }, true);
  return seconds;
};
