import { sentences } from '#/core/text/phrases';
import { removeFormerFilters } from '#/model/clients/staFilter';
import { leaderOf } from '#/model/devices/leader';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { setNetworkScene } from '#/model/prepare/networkScene';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { cableConflictsOf, newNumbersOf, PlanConflict } from '#/model/scene/config/meanwhile';
import { buildNoneGwPush, pushNoneGwScene } from '#/model/scene/config/noneGwPush';
import { keepGuestPages } from '#/model/scene/config/pagesAlong';
import { ssidRowOf } from '#/model/scene/config/pushRows';
import { countPlans, pushScene, withPresentSettings } from '#/model/scene/config/pushScene';
import { collectPortsOf } from '#/model/scene/config/readiness';
import type { SceneChange } from '#/model/scene/config/SceneChange';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { trackSceneEvent, updateSceneConfig } from '#/model/scene/config/sceneRecords';
import { findFreePlaces } from '#/model/scene/config/takenPlaces';
import { inSceneTurn, waitForDevices, withSceneSettled } from '#/model/scene/config/waitForDevices';
import {
  findTakenPlan,
  type SceneAttempt,
  sendAttempt,
  type TakenPlan,
  withoutAttempts,
} from '#/model/scene/config/withoutAttempts';
import { readSwitchPanels } from '#/model/scene/readSwitchPanels';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { findWifi } from './currentWifis';
import { inUse } from './edits';
import { MAIN_WLAN_ID, readWifis } from './loadNoneGw';
import { mergeWifis } from './mergeWifis';
import { noneGwVlansOf, noneGwWifisOf, portVlansOf } from './noneGwVlans';
import type { SceneState } from './sceneState';

type SetUpOptions = {
  network: NetworkRecord;
  sceneSelected: string;
  /** The network has a scene already, and keeps the type that the cloud has. */
  hasScene?: boolean;
  opsid: number | string;
  isFirstEnter: boolean;
};

/**
 * Sends the settings that the user has made for a network to the cloud, which configures the devices. Then adapts other
 * settings that name its addresses or Wi-Fis, and stores which kind of site the network is for. Returns how many
 * seconds the devices will take, and the networks that they get. `attempts`: all that the page has sent so far,
 * possibly with an unknown result.
 */
export const applyScene = async (
  { network, sceneSelected, hasScene, opsid, isFirstEnter }: SetUpOptions,
  scene: SceneState,
  attempts?: SceneAttempt[],
) => {
  const startedAt = Date.now();
  const gatewaySn = scene.gateWayInfo?.serialNumber ?? '';
  const order = { network, sceneKey: sceneSelected, hasScene, opsid, gatewaySn };
  const {
    seconds,
    sceneType,
    networks,
    follow: adaptOtherSettings,
  } = await inSceneTurn(network, async () => {
    // The result of an earlier try shows only once the devices have applied it.
    if (!isFirstEnter || attempts?.length) await waitForDevices(network);
    return withPresentSettings(network, () => pushScene(order, scene.before, scene, attempts));
  });
  try {
    await adaptOtherSettings();
  } catch (error) {
    // In a new project, this concerns only what was there before, and must not stop the setup.
    if (!isFirstEnter) throw error;
  } finally {
    // The devices are being set up, so a failure to store the scene doesn't count.
    // A network that had a scene before keeps its type, whatever the page was opened with.
    await setNetworkScene(network, sceneKeyOf(sceneType) ?? sceneSelected)
      .then(() => updateSceneConfig(network, {}, {}))
      .catch((error) => console.log('the scene could not be noted', error));
    trackSceneEvent(network, scene, startedAt, Date.now(), isFirstEnter);
  }
  return { seconds, networks };
};

/**
 * Reads the network's current configuration. Reads the ports only if this page changes some, or may have done so, or
 * gives a Wi-Fi a VLAN: another user may have put ports into it.
 */
const readConfiguration = async (network: NetworkRecord, scene: SceneState, attempts: SceneAttempt[]) => {
  const runs = await countPlans(network);
  const wifis = scene.canAddSsid ? await readWifis(network) : [];
  const isMoved = (wifi: SceneBusinessItem) =>
    wifi.vlan !== '1' && findWifi(scene.before.wirelessList, wifi)?.vlan !== wifi.vlan;
  const needsPorts =
    attempts.length > 0 || inUse(scene.lineNetList).length > 0 || inUse(scene.wirelessList).some(isMoved);
  const readsPorts = scene.canAddLineNet && needsPorts;
  if (readsPorts) await collectPortsOf(network, scene.loqDevList);
  const vlans = portVlansOf(readsPorts ? await readSwitchPanels(network) : scene.loqDevList);
  const gateway = { sn: '', nimboApSsidReqs: wifis.map(ssidRowOf) };
  return { gateway, switches: [], vlans, ports: [], runs };
};

/**
 * Returns the network's Wi-Fis without this page's earlier attempts, and as they are to be sent. Throws a `PlanConflict`
 * if another user has changed the same Wi-Fis or ports since the page opened.
 */
const settleNoneGw = (currentConfiguration: SceneChange['current'], scene: SceneState, attempts: SceneAttempt[]) => {
  const current = withoutAttempts(currentConfiguration, attempts);
  const oldWifis = noneGwWifisOf(current);
  const change = { before: scene.before, after: scene, current, attempts };
  const { currentVlans, shownVlans } = noneGwVlansOf(scene, current);
  const { places, texts } = findFreePlaces({ ...change, current: { ...current, vlans: currentVlans } }, { shownVlans });
  const conflicts = [...texts, ...cableConflictsOf(change, portVlansOf(scene.loqDevList))];
  try {
    const newWifis = scene.canAddSsid ? mergeWifis(oldWifis, scene) : [];
    if (conflicts.length) throw new PlanConflict();
    return { oldWifis, newWifis };
  } catch (error) {
    if (!(error instanceof PlanConflict)) throw error;
    throw Object.assign(error, { current, places, message: sentences(error.message, ...conflicts) });
  }
};

/**
 * Sends the user's settings for a network without a gateway to the cloud, which configures the devices. Returns how
 * many seconds they will take, and the networks that they get. `attempts`: what the page has sent before, possibly with
 * an unknown result. A new attempt starts from the configuration without them.
 */
export const applyNoneGw = async (
  { network, sceneSelected, opsid }: Omit<SetUpOptions, 'isFirstEnter'>,
  scene: SceneState,
  attempts: SceneAttempt[] = [],
) => {
  const fromNimbo = true;
  // The record doesn't say yet which devices lead the network.
  if (!network.masterList?.length) {
    const { success, msg } = await perpareCommonData(network);
    if (!success) throw new Error(msg);
  }
  const send = async (): Promise<TakenPlan> => {
    const takenPlan = findTakenPlan(attempts, scene);
    if (takenPlan) return takenPlan;
    const current = await readConfiguration(network, scene, attempts);
    const { oldWifis, newWifis } = settleNoneGw(current, scene, attempts);
    await removeFormerFilters(network, fromNimbo, newNumbersOf(newWifis, oldWifis.map(ssidRowOf)));
    const rows = buildNoneGwPush({
      lineNetList: scene.lineNetList,
      wirelessList: newWifis,
      master: leaderOf(network),
      switches: scene.loqDevList,
      attempts,
    });
    const push = () => pushNoneGwScene(network, current.runs, sceneSelected, opsid, rows);
    const attempt: SceneAttempt = { ...scene, oldConfiguration: current, sentConfigs: rows };
    const seconds = await sendAttempt(attempts, attempt, push);
    const follow = async () => {
      const mainSsid = newWifis.find(({ wireCfg }) => wireCfg.wlanId === MAIN_WLAN_ID)?.wireCfg.ssidName;
      if (mainSsid) await keepOnRecord(network, { mainSsid }, true);
      await keepGuestPages(network, oldWifis, newWifis);
    };
    const networks = { wirelessList: newWifis, lineNetList: scene.lineNetList };
    attempt.taken = { seconds, networks, follow, plan: scene };
    return attempt.taken;
  };
  const { seconds, networks, follow } = await withSceneSettled(network, fromNimbo, () =>
    withPresentSettings(network, send),
  );
  await follow();
  return { seconds, networks };
};
