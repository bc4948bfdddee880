import { endFormerFilters } from '#/model/clients/staFilter';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { SceneView } from '#/model/scene/config/buildScenePush';
import { latestOf, newNumbersIn, numberedAs } from '#/model/scene/config/meanwhile';
import { pushNoneGwScene } from '#/model/scene/config/noneGwPush';
import { ssidRow } from '#/model/scene/config/pushRows';
import { pushScene, type Tried } from '#/model/scene/config/pushScene';
import { trackSceneEvent, updateSceneConfig } from '#/model/scene/config/sceneRecords';
import { besideScene, inSceneTurn, untilSettled } from '#/model/scene/config/untilSettled';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readWifis } from './loadNoneGw';
import type { SceneState } from './sceneState';
import { wifisOver } from './wifisOver';

type Order = { network: NetworkRecord; sceneSelected: string; opsid: number | string; isFirstEnter: boolean };

/**
 * Has the cloud set the network up, and keeps its scene. Gives the seconds that the devices will take. `tried` lasts as long as the
 * page: what it has sent, of which the user may not know what became.
 */
export const applyScene = async (
  { network, sceneSelected, opsid, isFirstEnter }: Order,
  scene: SceneState,
  tried?: Tried[],
) => {
  const begun = Date.now();
  const gatewaySn = scene.gateWayInfo?.serialNumber ?? '';
  const order = { network, sceneKey: sceneSelected, opsid, gatewaySn };
  const { seconds, follow } = await inSceneTurn(network, async () => {
    if (!isFirstEnter) await untilSettled(network);
    return pushScene(order, scene.before, scene, tried);
  });
  try {
    await follow();
  } catch (error) {
    // What a project has had before it was made keeps nobody from setting it up.
    if (!isFirstEnter) throw error;
  } finally {
    network.networkScene = sceneSelected;
    // The devices are on their way; what is only noted must not call that a failure.
    await updateSceneConfig(network, {}, {}).catch((error) => console.log('the scene could not be noted', error));
    trackSceneEvent(network, scene, begun, Date.now(), isFirstEnter);
  }
  return seconds;
};

const settleWifis = async (network: NetworkRecord, scene: SceneState, tried: SceneView[]) => {
  const now = await readWifis(network);
  const ssids = now.map(ssidRow);
  const before = latestOf(scene.before, tried, { ssids, vlans: [] });
  const wirelessList = wifisOver(now, { before, wirelessList: numberedAs(before.wirelessList, scene.wirelessList) });
  await endFormerFilters(network, true, newNumbersIn(wirelessList, ssids));
  // What he sees of it: what a colleague has added isn't his to delete.
  tried.push({ ...scene.before, wirelessList: numberedAs(wirelessList, scene.wirelessList) });
  return wirelessList;
};

/** The same for a network whose router is somebody else's. */
export const applyNoneGw = async (
  { network, sceneSelected, opsid }: Omit<Order, 'isFirstEnter'>,
  scene: SceneState,
  tried: SceneView[] = [],
) => {
  if (!network.masterList?.length) {
    const { success, msg } = await perpareCommonData(network);
    if (!success) throw new Error(msg);
  }
  const { seconds, wirelessList } = await besideScene(network, true, async () => {
    const wifis = scene.canAddSsid ? await settleWifis(network, scene, tried) : [];
    const row = {
      lineNetList: scene.lineNetList,
      wirelessList: wifis,
      master: network.masterList?.[0],
      switches: scene.loqDevList,
    };
    return { seconds: await pushNoneGwScene(network, sceneSelected, opsid, row), wirelessList: wifis };
  });
  const mainSsid = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 1)?.wireCfg.ssidName;
  if (mainSsid) await keepOnRecord(network, { mainSsid }, true);
  return seconds;
};
