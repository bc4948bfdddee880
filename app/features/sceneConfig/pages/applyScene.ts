import { endFormerFilters } from '#/model/clients/staFilter';
import { leaderOf } from '#/model/devices/leader';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { setNetworkScene } from '#/model/prepare/networkScene';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { newNumbersIn } from '#/model/scene/config/meanwhile';
import { buildNoneGwPush, pushNoneGwScene } from '#/model/scene/config/noneGwPush';
import { takePagesAlong } from '#/model/scene/config/pagesAlong';
import { ssidRow } from '#/model/scene/config/pushRows';
import { countRuns, pushScene } from '#/model/scene/config/pushScene';
import { portsOf, type SceneSwitch } from '#/model/scene/config/SceneSwitch';
import { trackSceneEvent, updateSceneConfig } from '#/model/scene/config/sceneRecords';
import { inSceneTurn, waitForDevices, withSceneSettled } from '#/model/scene/config/waitForDevices';
import { type Tried, trying, withoutTries } from '#/model/scene/config/withoutTries';
import { readSwitchPanels } from '#/model/scene/readSwitchPanels';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { itemOf, readWifis } from './loadNoneGw';
import type { SceneState } from './sceneState';
import { wifisOver } from './wifisOver';

type Order = {
  network: NetworkRecord;
  sceneSelected: string;
  /** The network is a scene already, and keeps the one that it has in the cloud. */
  isSetUp?: boolean;
  opsid: number | string;
  isFirstEnter: boolean;
};

/**
 * Has the cloud set the network up, and keeps its scene. Gives the seconds that the devices will take. `tried` lasts as long as the
 * page: what it has sent, of which the user may not know what became.
 */
export const applyScene = async (
  { network, sceneSelected, isSetUp, opsid, isFirstEnter }: Order,
  scene: SceneState,
  tried?: Tried[],
) => {
  const begun = Date.now();
  const gatewaySn = scene.gateWayInfo?.serialNumber ?? '';
  const order = { network, sceneKey: sceneSelected, isSetUp, opsid, gatewaySn };
  const { seconds, sceneType, follow } = await inSceneTurn(network, async () => {
    // What has become of an earlier try shows only once the devices have done it.
    if (!isFirstEnter || tried?.length) await waitForDevices(network);
    return pushScene(order, scene.before, scene, tried);
  });
  try {
    await follow();
  } catch (error) {
    // What a project has had before it was made keeps nobody from setting it up.
    if (!isFirstEnter) throw error;
  } finally {
    // The devices are on their way; what is only noted must not call that a failure.
    await setNetworkScene(network, sceneKeyOf(sceneType) ?? sceneSelected)
      .then(() => updateSceneConfig(network, {}, {}))
      .catch((error) => console.log('the scene could not be noted', error));
    trackSceneEvent(network, scene, begun, Date.now(), isFirstEnter);
  }
  return seconds;
};

/** Which ports are in a VLAN of their own. */
const vlansAt = (switches: SceneSwitch[]) =>
  switches.flatMap((one) =>
    portsOf(one).map(({ port, vlan }) => {
      const swPortList = [{ sn: one.serialNumber, list: [port] }];
      return { vlanId: Number(vlan) || 1, desc: '', swPortList };
    }),
  );

/** What the network has now. Its ports are as the page has seen them, unless a try may have changed them. */
const readNow = async (network: NetworkRecord, scene: SceneState, tried: Tried[]) => {
  const wifis = scene.canAddSsid ? await readWifis(network) : [];
  const hasNew = scene.canAddLineNet && tried.length > 0;
  const vlans = vlansAt(hasNew ? await readSwitchPanels(network) : scene.loqDevList);
  const gateway = { sn: '', nimboApSsidReqs: wifis.map(ssidRow) };
  return { gateway, switches: [], vlans, ports: [], runs: await countRuns(network) };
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
  const { seconds, before, wirelessList } = await withSceneSettled(network, true, async () => {
    const present = await readNow(network, scene, tried);
    const former = withoutTries(present, tried).gateway.nimboApSsidReqs ?? [];
    const before = former.map(itemOf);
    const wirelessList = scene.canAddSsid ? wifisOver(before, scene) : [];
    await endFormerFilters(network, true, newNumbersIn(wirelessList, former));
    const rows = buildNoneGwPush({
      lineNetList: scene.lineNetList,
      wirelessList,
      master: leaderOf(network),
      switches: scene.loqDevList,
      tried,
    });
    const send = () => pushNoneGwScene(network, sceneSelected, opsid, rows);
    const seconds = await trying(tried, { ...scene, former: present, sent: rows }, send);
    return { seconds, before, wirelessList };
  });
  const mainSsid = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 1)?.wireCfg.ssidName;
  if (mainSsid) await keepOnRecord(network, { mainSsid }, true);
  await takePagesAlong(network, before, wirelessList);
  return seconds;
};
