import { Refused } from '#/core/changes/ensureSuccess';
import { runSteps } from '#/core/changes/runSteps';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { removeFormerFilters } from '#/model/clients/staFilter';
import { atCloud } from '#/model/cloud/atCloud';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { getSceneConfig2, setSceneConfig } from '#/services/cloud/sceneConfig';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import { movesOf } from '../needs/limitsAfter';
import { allSceneList } from '../sceneTables';
import { moveSettingsSteps } from '../smart/addressesAlong';
import { addressChangeOf, buildScenePush } from './buildScenePush';
import { cableConflictsOf, demandApart, newNumbersOf, PlanConflict, settleScene } from './meanwhile';
import { withOthersNetworks, withOthersPorts } from './othersChanges';
import { keepGuestPages } from './pagesAlong';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneCloudConfig, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { sentNetworksOf } from './sentNetworks';
import { findFreePlaces, type Surroundings } from './takenPlaces';
import { lacksPassword } from './transNimboConfigToWorkConfig';
import { expectBusy, waitForDevices } from './waitForDevices';
import { findTakenPlan, type SceneAttempt, sendAttempt, type TakenPlan, withoutAttempts } from './withoutAttempts';

const readScene = (network: NetworkRecord): Promise<SceneCloudConfig> => atCloud(network, getSceneConfig2);

type CurrentScene = SceneChange['current'] & Pick<SceneCloudConfig, 'sceneType'>;

/**
 * Reads what the devices have now: another user may have changed it since the page opened. `hasPorts`: also which VLANs
 * the gateway's ports are in. `isNew`: the cloud may not know the gateway yet.
 */
const readCurrentScene = async (
  network: NetworkRecord,
  gatewaySn: string,
  { hasPorts, isNew }: { hasPorts: boolean; isNew: boolean },
): Promise<CurrentScene> => {
  const { list, networkVlanDhcpList: vlans, opsIdCount: runs = 0, sceneType } = await readScene(network);
  const ports = hasPorts ? (await atCloud(network, () => getSmartSceneVuPortVlan(gatewaySn))).data : [];
  const newGateway = isNew ? { sn: gatewaySn, nimboApSsidReqs: [] } : undefined;
  const gateway = list?.find(({ sn }) => sn === gatewaySn) ?? newGateway;
  if (!list || !gateway?.nimboApSsidReqs || !vlans || !ports) {
    throw new Error(I18n.t('pageSceneConfig.checkNetState'));
  }
  return { gateway, switches: list.filter((config) => config !== gateway), vlans, ports, runs, sceneType };
};

/** Returns how many plans the cloud has received. */
export const countPlans = async (network: NetworkRecord): Promise<number> => (await readScene(network)).opsIdCount ?? 0;

type PushAnswer = CloudResult<{ confPredictSecond: number }>;

/** Another user has sent a plan since the network's settings were read. Nothing has been sent. */
class OutdatedSettings extends Refused {}

/**
 * Runs `work`, which reads the network's settings and sends a plan that is made from them. If another user sends one
 * in between, waits until the devices have applied it, and does the work again.
 */
export const withPresentSettings = async <T>(network: NetworkRecord, work: () => Promise<T>): Promise<T> => {
  try {
    return await work();
  } catch (error) {
    if (!(error instanceof OutdatedSettings)) throw error;
    await waitForDevices(network);
    return withPresentSettings(network, work);
  }
};

/**
 * Sends a plan to the cloud, which passes it to the devices. Returns how many seconds they will take, if the cloud
 * tells. Without an answer, the cloud's number of plans shows whether this one has arrived: the devices need minutes,
 * so their settings don't show it yet. `runs`: that number when the settings were read from which the plan is made.
 */
export const pushAndVerify = async (
  network: NetworkRecord,
  runs: number | undefined,
  push: (groupId: number) => Promise<PushAnswer>,
) => {
  await demandWriting(network);
  const runsBefore = await countPlans(network).catch(() => undefined);
  if (runsBefore !== undefined && runsBefore !== runs) throw new OutdatedSettings(undefined);
  const isDone = runsBefore === undefined ? undefined : async () => (await countPlans(network)) > runsBefore;
  const pushWithHint = async (groupId: number) => {
    const reply = await push(groupId);
    return reply.isUnanswered ? { ...reply, msg: sentences(reply.msg, I18n.t('common.noAccess')) } : reply;
  };
  const answer = await writeAndVerify(() => atCloud(network, pushWithHint), isDone);
  expectBusy(network, answer?.confPredictSecond);
  return answer?.confPredictSecond;
};

type Order = {
  network: NetworkRecord;
  sceneKey: string;
  /** The network keeps the scene that it has in the cloud; `sceneKey` counts only if it has none there. */
  hasScene?: boolean;
  opsid: number | string;
  gatewaySn: string;
};

export const sceneTypeOf = (sceneKey: string) => allSceneList.find(({ key }) => key === sceneKey)?.nimboKey ?? 'COMMON';

/** Throws if a protected Wi-Fi would be sent without its password, which the cloud can't read now. */
const demandPasswords = (ssids: SceneSsidReq[] = []) => {
  const unreadSsid = ssids.find(lacksPassword);
  if (unreadSsid) throw new Error(I18n.t('pageSceneConfig.passwordUnread', { name: unreadSsid.ssidName }));
};

/**
 * Returns the user's change as it can be sent, and what is sent to the devices. Throws a `PlanConflict` if another user
 * has changed the same settings since the page opened.
 */
const planPush = (shownChange: SceneChange, surroundings: Surroundings) => {
  const { shownVlans } = surroundings;
  const isNew = !shownChange.before.wirelessList.length;
  const { current } = shownChange;
  const { places, texts } = findFreePlaces(isNew ? shownChange : withOthersNetworks(shownChange), surroundings);
  const conflicts = [...texts, ...(isNew ? [] : cableConflictsOf(shownChange, shownVlans))];
  try {
    const settledChange = settleScene(shownChange, shownVlans);
    if (conflicts.length) throw new PlanConflict();
    const change = isNew ? settledChange : withOthersPorts(withOthersNetworks(settledChange), shownVlans);
    const configs = buildScenePush(change);
    demandPasswords(configs[0]?.ssidReqs);
    demandApart(current.vlans, configs[0]?.vlanDhcpConfReqs ?? []);
    return { change, configs };
  } catch (error) {
    if (!(error instanceof PlanConflict)) throw error;
    // The page takes over all ports and wired networks now, so the user reads of all their conflicts. A new network gets
    // the whole plan, whatever it has now.
    const message = sentences(error.message, ...conflicts);
    throw Object.assign(error, { places, message, current: isNew ? undefined : current });
  }
};

/**
 * Returns the network's settings without what this page has changed itself: that must not look like another user's
 * change. If another user has changed the same since, the page goes on from its last attempt, so the settings that name
 * addresses follow that one first.
 */
const settingsWithoutAttempts = async (current: CurrentScene, attempts: SceneAttempt[], isNew: boolean) => {
  try {
    return withoutAttempts(current, attempts, isNew);
  } catch (error) {
    if (error instanceof PlanConflict) await error.arrivedPlan?.follow?.();
    throw error;
  }
};

/**
 * Sends the user's changes to a network's Wi-Fis, wired networks and applications to the cloud, which configures the
 * devices. Throws if another user has changed the same settings meanwhile. After a success the caller has to call
 * `follow` from the result. If that fails, the next call with the same plan sends nothing, and `follow` goes on where it
 * has stopped. `before`: the settings when the page opened. `attempts`: what the page has sent so far. This call adds
 * its own, so the page passes the same array each time.
 */
export const pushScene = async (
  { network, sceneKey, hasScene, opsid, gatewaySn }: Order,
  before: SceneView,
  plan: SceneView & { networkVlanDhcpList: SceneVlanDhcpConf[]; wanVlanList?: Surroundings['wanVlanList'] },
  attempts: SceneAttempt[] = [],
): Promise<TakenPlan> => {
  const takenPlan = findTakenPlan(attempts, plan);
  if (takenPlan) return takenPlan;

  // The cloud may not have read anything of a new network yet.
  const isNew = !before.wirelessList.length;
  const hasPorts = plan.vuPortSelected.length > 0;
  const currentScene = await readCurrentScene(network, gatewaySn, { hasPorts, isNew });
  const current = await settingsWithoutAttempts(currentScene, attempts, isNew);
  const shownChange = { before, after: plan, current, attempts: [...attempts] };
  const { change, configs } = planPush(shownChange, {
    shownVlans: plan.networkVlanDhcpList,
    wanVlanList: plan.wanVlanList,
  });
  const vlans = configs[0]?.vlanDhcpConfReqs ?? [];

  const { wirelessList } = change.after;
  // A new Wi-Fi would get the client filter of a deleted one with the same number.
  await removeFormerFilters(network, true, newNumbersOf(wirelessList, current.gateway.nimboApSsidReqs ?? []));
  const progress = attempts.at(-1)?.progress ?? {};
  const follow = async () => {
    if (isNew) return;
    const addressChange = addressChangeOf(change, vlans);
    await runSteps(progress, movesOf(addressChange), async () => moveSettingsSteps(network, addressChange));
    await keepGuestPages(network, change.before.wirelessList, wirelessList);
  };
  const attempt: SceneAttempt = {
    ...change.after,
    ...{ oldConfiguration: currentScene, sentConfigs: configs, progress, follow },
  };
  const sceneType = (hasScene && currentScene.sceneType) || sceneTypeOf(sceneKey);
  const push = (groupId: number) => setSceneConfig(groupId, sceneType, `${opsid}`, configs);
  const seconds = await sendAttempt(attempts, attempt, () => pushAndVerify(network, currentScene.runs, push));

  const networks = isNew
    ? { wirelessList: plan.wirelessList, lineNetList: plan.lineNetList }
    : sentNetworksOf(change, configs[0]);
  attempt.taken = { seconds, sceneType, networks, follow, plan };
  return attempt.taken;
};
