import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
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
import { asReported, findTakenPlan, type SceneAttempt, sendAttempt, type TakenPlan } from './attempts';
import { addressChangeOf, buildScenePush } from './buildScenePush';
import { PlanConflict, settlePlan } from './othersChanges';
import { keepGuestPages } from './pagesAlong';
import { type GatewayPlan, presentSceneOf } from './presentScene';
import { activeItemsOf, type SceneChange } from './SceneChange';
import type { SceneCloudConfig, SceneSsidReq } from './SceneCloudConfig';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { lacksPassword } from './transNimboConfigToWorkConfig';
import { expectBusy } from './waitForDevices';

const readScene = (network: NetworkRecord): Promise<SceneCloudConfig> => atCloud(network, getSceneConfig2);

type CurrentScene = SceneChange['current'] & { cloud: SceneCloudConfig };

/**
 * Reads what the devices have now: another user may have changed it since the page opened. `hasPorts`: also which VLANs
 * the gateway's ports are in. `isNew`: the cloud may not know the gateway yet.
 */
const readCurrentScene = async (
  network: NetworkRecord,
  gatewaySn: string,
  { hasPorts, isNew }: { hasPorts: boolean; isNew: boolean },
): Promise<CurrentScene> => {
  const cloud = await readScene(network);
  const { list, networkVlanDhcpList: vlans, opsIdCount: planCount = 0 } = cloud;
  const ports = hasPorts ? (await atCloud(network, () => getSmartSceneVuPortVlan(gatewaySn))).data : [];
  const newGateway = isNew ? { sn: gatewaySn, nimboApSsidReqs: [] } : undefined;
  const gateway = list?.find(({ sn }) => sn === gatewaySn) ?? newGateway;
  if (!list || !gateway?.nimboApSsidReqs || !vlans || !ports) {
    throw new Error(I18n.t('pageSceneConfig.checkNetState'));
  }
  return { gateway, switches: list.filter((config) => config !== gateway), vlans, ports, planCount, cloud };
};

/** Returns how many plans the cloud has received. */
export const countPlans = async (network: NetworkRecord): Promise<number> => (await readScene(network)).opsIdCount ?? 0;

type PushAnswer = CloudResult<{ confPredictSecond: number }>;

/**
 * Sends a plan to the cloud, which passes it to the devices. Returns how many seconds they will take, if the cloud
 * tells. Without an answer, the cloud's number of plans shows whether this one has arrived: the devices need minutes,
 * so their settings don't show it yet. `planCount`: that number before, if it could be read.
 */
export const pushAndVerify = async (
  network: NetworkRecord,
  planCount: number | undefined,
  push: (groupId: number) => Promise<PushAnswer>,
) => {
  await demandWriting(network);
  const isDone = planCount === undefined ? undefined : async () => (await countPlans(network)) > planCount;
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

/** The numbers of Wi-Fis that the network doesn't have yet. */
export const newNumbersOf = (wifis: SceneBusinessItem[], currentSsids: SceneSsidReq[]): number[] =>
  activeItemsOf(wifis)
    .map(({ wireCfg }) => Number(wireCfg.wlanId))
    .filter((number) => !currentSsids.some(({ wlanId }) => wlanId === number));

/**
 * Sends the user's changes to a network's Wi-Fis, wired networks and applications to the cloud, which configures the
 * devices. Throws a `PlanConflict` if another user has changed the same meanwhile. After a success the caller has to call
 * `adaptOtherSettings` from the result. If that fails, the next call with the same plan sends nothing, and
 * `adaptOtherSettings` goes on where it has stopped. `attempts`: what the page has sent so far. This call adds its own,
 * so the page passes the same array each time. `check`: returns what is wrong with a plan.
 */
export const pushScene = async <P extends GatewayPlan>(
  { network, sceneKey, hasScene, opsid, gatewaySn }: Order,
  shownPlan: P,
  attempts: SceneAttempt[] = [],
  check: (plan: P) => string | undefined = () => undefined,
): Promise<TakenPlan> => {
  const takenPlan = findTakenPlan(attempts, shownPlan);
  if (takenPlan) return takenPlan;

  // If the cloud hadn't read a new network when the page opened, whatever it has read since is no change by anybody.
  const isNew = !shownPlan.before.wirelessList.length;
  const hasPorts = shownPlan.vuPortSelected.length > 0;
  const { cloud, ...current } = await readCurrentScene(network, gatewaySn, { hasPorts, isNew });
  const currentSsids = current.gateway.nimboApSsidReqs ?? [];
  demandPasswords(currentSsids);
  const present = isNew ? shownPlan.before : presentSceneOf(network, cloud, shownPlan, attempts);
  if (!present) throw new Error(I18n.t('pageSceneConfig.checkNetState'));
  const plan = settlePlan({ ...shownPlan, networkVlanDhcpList: current.vlans }, present, attempts, check);
  // The plan doesn't show all VLANs. Since the page opened, the cloud may have read those of a new gateway, or another
  // user may have put a port into the VLAN that a Wi-Fi leaves. After an earlier try, they may be the user's own.
  const problem = !attempts.length && check(plan);
  if (problem) throw new PlanConflict(problem, plan);

  // The devices may have the last plan although no answer came. Then what follows it comes first.
  const lastAttempt = attempts.at(-1);
  const mayHaveArrived = !!lastAttempt && lastAttempt.planCount !== current.planCount;
  if (mayHaveArrived) await lastAttempt.adaptOtherSettings?.();

  const change = { before: present, after: plan, current };
  const configs = buildScenePush(change);
  const vlans = configs[0]?.vlanDhcpConfReqs ?? [];
  // A new Wi-Fi would get the client filter of a deleted one with the same number.
  await removeFormerFilters(network, true, newNumbersOf(plan.wirelessList, currentSsids));
  const progress: ChangeProgress = {};
  const adaptOtherSettings = async () => {
    if (isNew) return;
    const addressChange = addressChangeOf(change, vlans);
    await runSteps(progress, movesOf(addressChange), async () => moveSettingsSteps(network, addressChange));
    await keepGuestPages(network, plan.before.wirelessList, plan.wirelessList);
  };
  const attempt: SceneAttempt = {
    ...asReported(shownPlan, current, configs),
    planCount: current.planCount,
    adaptOtherSettings,
  };
  const sceneType = (hasScene && cloud.sceneType) || sceneTypeOf(sceneKey);
  const push = (groupId: number) => setSceneConfig(groupId, sceneType, `${opsid}`, configs);
  const seconds = await sendAttempt(attempts, attempt, () => pushAndVerify(network, current.planCount, push));
  const networks = { wirelessList: activeItemsOf(plan.wirelessList), lineNetList: activeItemsOf(plan.lineNetList) };
  attempt.taken = { seconds, sceneType, networks, adaptOtherSettings, plan: shownPlan };
  return attempt.taken;
};
