import { unlessRefused } from '#/core/changes/ensureSuccess';
import { removeFormerFilters } from '#/model/clients/staFilter';
import { leaderOf } from '#/model/devices/leader';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { setNetworkScene } from '#/model/prepare/networkScene';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { findTakenPlan, type SceneAttempt, sendAttempt, type TakenPlan } from '#/model/scene/config/attempts';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { buildNoneGwPush, pushNoneGwScene } from '#/model/scene/config/noneGwPush';
import { settlePlan } from '#/model/scene/config/othersChanges';
import { keepGuestPages } from '#/model/scene/config/pagesAlong';
import { ssidRowOf } from '#/model/scene/config/pushRows';
import { countPlans, newNumbersOf, pushScene } from '#/model/scene/config/pushScene';
import { trackSceneEvent, updateSceneConfig } from '#/model/scene/config/sceneRecords';
import { inSceneTurn, waitForDevices, withSceneSettled } from '#/model/scene/config/waitForDevices';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { MAIN_WLAN_ID } from './loadNoneGw';
import { problemOf } from './planChecks';
import { joinedTextOf, readPresentNoneGw } from './presentNoneGw';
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
  const { seconds, sceneType, networks, adaptOtherSettings } = await inSceneTurn(network, async () => {
    // The result of an earlier try shows only once the devices have applied it.
    if (!isFirstEnter || attempts?.length) await waitForDevices(network);
    return pushScene(order, scene, attempts, (plan) => problemOf(plan, getNetworkType(network)));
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
      .then(() => updateSceneConfig(network))
      .catch((error) => console.log('the scene could not be noted', error));
    trackSceneEvent(network, scene, startedAt, Date.now(), isFirstEnter);
  }
  return { seconds, networks };
};

/**
 * Sends the user's settings for a network without a gateway to the cloud, which configures the devices. Returns how
 * many seconds the devices will take, and the networks that they get. Throws a `PlanConflict` if another user has changed
 * the same since the page opened. `attempts`: what the page has sent before, possibly with an unknown result.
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
    // The cloud may have no such record of a network without a gateway.
    const planCount = await unlessRefused(() => countPlans(network));
    const present = await readPresentNoneGw(network, scene, attempts);
    const plan = settlePlan(
      scene,
      present,
      attempts,
      (next) => joinedTextOf(next, scene.before) ?? problemOf(next, 'knet'),
    );
    const { lineNetList, before } = plan;
    const wirelessList = scene.canAddSsid ? plan.wirelessList : [];
    await removeFormerFilters(network, fromNimbo, newNumbersOf(wirelessList, present.wirelessList.map(ssidRowOf)));
    const switches = plan.loqDevList;
    const rows = buildNoneGwPush({ lineNetList, wirelessList, master: leaderOf(network), switches, before: present });
    const push = () => pushNoneGwScene(network, planCount, sceneSelected, opsid, rows);
    const attempt: SceneAttempt = { ...scene };
    const seconds = await sendAttempt(attempts, attempt, push);
    const adaptOtherSettings = async () => {
      const mainSsid = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === MAIN_WLAN_ID)?.wireCfg.ssidName;
      if (mainSsid) await keepOnRecord(network, { mainSsid }, true);
      await keepGuestPages(network, before.wirelessList, wirelessList);
    };
    attempt.taken = { seconds, networks: { wirelessList, lineNetList }, adaptOtherSettings, plan: scene };
    return attempt.taken;
  };
  const { seconds, networks, adaptOtherSettings } = await withSceneSettled(network, fromNimbo, send);
  await adaptOtherSettings();
  return { seconds, networks };
};
