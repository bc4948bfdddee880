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
import { demandApart, demandSameWiredNetworks, newNumbersOf, settleScene } from './meanwhile';
import { keepGuestPages } from './pagesAlong';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneCloudConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { type SentNetworks, sentNetworksOf } from './sentNetworks';
import { expectBusy } from './waitForDevices';
import { type SceneAttempt, sendAttempt, withoutAttempts } from './withoutAttempts';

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

/**
 * Sends a plan to the cloud, which passes it to the devices. Returns how many seconds they will take, if the cloud
 * tells. Without an answer, the cloud's number of plans shows whether this one has arrived: the devices need minutes,
 * so their settings don't show it yet.
 */
export const pushAndVerify = async (network: NetworkRecord, push: (groupId: number) => Promise<PushAnswer>) => {
  await demandWriting(network);
  const runsBefore = await countPlans(network).catch(() => undefined);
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

/**
 * Sends the user's changes to a network's Wi-Fis, wired networks and applications to the cloud, which configures the
 * devices. Throws if another user has changed the same settings meanwhile. After a success the caller has to call
 * `follow` from the result: it adapts settings that name addresses or Wi-Fis. `seconds`: how long the devices will
 * take. `networks`: what they get. `before`: the settings when the page opened. `attempts`: what the page has sent so
 * far. This call adds its own, so the page passes the same array each time.
 */
export const pushScene = async (
  { network, sceneKey, hasScene, opsid, gatewaySn }: Order,
  before: SceneView,
  plan: SceneView & { networkVlanDhcpList: SceneVlanDhcpConf[] },
  attempts: SceneAttempt[] = [],
): Promise<{ seconds?: number; sceneType: string; networks: SentNetworks; follow: () => Promise<void> }> => {
  // The cloud may not have read anything of a new network yet.
  const isNew = !before.wirelessList.length;
  const hasPorts = plan.vuPortSelected.length > 0;
  const currentScene = await readCurrentScene(network, gatewaySn, { hasPorts, isNew });
  // What this page has changed itself must not look like another user's change.
  const current = withoutAttempts(currentScene, attempts, isNew);
  const shownVlans = plan.networkVlanDhcpList;
  const change = settleScene({ before, after: plan, current, attempts: [...attempts] }, shownVlans);
  if (!isNew) demandSameWiredNetworks(change, shownVlans);
  const configs = buildScenePush(change);
  const vlans = configs[0]?.vlanDhcpConfReqs ?? [];
  demandApart(currentScene.vlans, vlans);

  const { wirelessList } = change.after;
  // A new Wi-Fi would get the client filter of a deleted one with the same number.
  await removeFormerFilters(network, true, newNumbersOf(wirelessList, current.gateway.nimboApSsidReqs ?? []));
  const progress = attempts.at(-1)?.progress ?? {};
  const attempt = { ...change.after, oldConfiguration: currentScene, sentConfigs: configs, progress };
  const sceneType = (hasScene && currentScene.sceneType) || sceneTypeOf(sceneKey);
  const push = (groupId: number) => setSceneConfig(groupId, sceneType, `${opsid}`, configs);
  const seconds = await sendAttempt(attempts, attempt, () => pushAndVerify(network, push));

  const follow = async () => {
    if (isNew) return;
    const addressChange = addressChangeOf(change, vlans);
    await runSteps(progress, movesOf(addressChange), async () => moveSettingsSteps(network, addressChange));
    await keepGuestPages(network, before.wirelessList, wirelessList);
  };
  const networks = isNew
    ? { wirelessList: plan.wirelessList, lineNetList: plan.lineNetList }
    : sentNetworksOf(change, configs[0]);
  return { seconds, sceneType, networks, follow };
};
