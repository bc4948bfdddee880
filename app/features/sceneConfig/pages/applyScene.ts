import { endFormerFilters } from '#/model/clients/staFilter';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { newNumbersIn } from '#/model/scene/config/meanwhile';
import { pushNoneGwScene } from '#/model/scene/config/noneGwPush';
import { ssidRow } from '#/model/scene/config/pushRows';
import { pushScene } from '#/model/scene/config/pushScene';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { trackSceneEvent, updateSceneConfig } from '#/model/scene/config/sceneRecords';
import { besideScene, inSceneTurn, untilSettled } from '#/model/scene/config/untilSettled';
import { type Tried, withoutTries } from '#/model/scene/config/withoutTries';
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

/** What a Wi-Fi was sent, in the form in which it is read. */
const asRead = ({ wireCfg, vlan, tmngt }: SceneBusinessItem) => ({ wireCfg, vlan, tmngt, workName: wireCfg.ssidName });

const settleWifis = async (network: NetworkRecord, scene: SceneState, tried: Tried[]) => {
  const former = withoutTries(await readWifis(network), tried);
  const wirelessList = wifisOver(former, scene);
  await endFormerFilters(network, true, newNumbersIn(wirelessList, former.map(ssidRow)));
  return { wirelessList, former, sent: wirelessList.map(asRead) };
};

/** The same for a network whose router is somebody else's. */
export const applyNoneGw = async (
  { network, sceneSelected, opsid }: Omit<Order, 'isFirstEnter'>,
  scene: SceneState,
  tried: Tried[] = [],
) => {
  if (!network.masterList?.length) {
    const { success, msg } = await perpareCommonData(network);
    if (!success) throw new Error(msg);
  }
  const { seconds, wirelessList } = await besideScene(network, true, async () => {
    const settled = scene.canAddSsid ? await settleWifis(network, scene, tried) : { wirelessList: [] };
    const { wirelessList } = settled;
    const row = {
      lineNetList: scene.lineNetList,
      wirelessList,
      master: network.masterList?.[0],
      switches: scene.loqDevList,
      tried: [...tried],
    };
    tried.push({ ...scene, ...settled });
    return { seconds: await pushNoneGwScene(network, sceneSelected, opsid, row), wirelessList };
  });
  const mainSsid = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 1)?.wireCfg.ssidName;
  if (mainSsid) await keepOnRecord(network, { mainSsid }, true);
  return seconds;
};
