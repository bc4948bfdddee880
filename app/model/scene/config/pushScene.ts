import { runSteps } from '#/core/changes/runSteps';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { endFormerFilters } from '#/model/clients/staFilter';
import { atCloud } from '#/model/cloud/atCloud';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { getSceneConfig2, setSceneConfig } from '#/services/cloud/sceneConfig';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import { movesOf } from '../needs/limitsAfter';
import { allSceneList } from '../sceneTables';
import { addressSteps } from '../smart/addressesAlong';
import { addressChangeOf, buildScenePush } from './buildScenePush';
import { demandApart, demandSameCables, newNumbersOf, settleScene } from './meanwhile';
import { takePagesAlong } from './pagesAlong';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneCloudConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { expectBusy } from './waitForDevices';
import { sendAttempt, type Tried, withoutTries } from './withoutTries';

const readScene = (network: NetworkRecord): Promise<SceneCloudConfig> => atCloud(network, getSceneConfig2);

/** Reads what the devices have now: another user may have changed it since the page opened. */
const readNow = async (
  network: NetworkRecord,
  gatewaySn: string,
  { hasPorts, isNew }: { hasPorts: boolean; isNew: boolean },
): Promise<SceneChange['current'] & Pick<SceneCloudConfig, 'sceneType'>> => {
  const { list, networkVlanDhcpList, opsIdCount: runs = 0, sceneType } = await readScene(network);
  const foundConfig = list?.find(({ sn }) => sn === gatewaySn);
  const gateway = foundConfig ?? (isNew ? { sn: gatewaySn, nimboApSsidReqs: [] } : undefined);
  const table = hasPorts ? (await atCloud(network, () => getSmartSceneVuPortVlan(gatewaySn))).data : [];
  if (!list || !gateway?.nimboApSsidReqs || !networkVlanDhcpList || !table) {
    throw new Error(I18n.t('pageSceneConfig.checkNetState'));
  }
  const switches = list.filter((row) => row !== gateway);
  return { gateway, switches, vlans: networkVlanDhcpList, ports: table, runs, sceneType };
};

/** Returns how many plans the cloud has received. */
export const countRuns = async (network: NetworkRecord): Promise<number> => (await readScene(network)).opsIdCount ?? 0;

type Pushed = CloudResult<{ confPredictSecond: number }>;

/**
 * Sends a plan to the cloud, which passes it to the devices. Returns how many seconds they will take, if the cloud tells.
 * Without an answer, the cloud's number of plans shows whether this one has arrived: the devices need minutes, so their
 * settings don't show it yet.
 */
export const pushAndVerify = async (network: NetworkRecord, push: (groupId: number) => Promise<Pushed>) => {
  await demandWriting(network);
  const before = await countRuns(network).catch(() => Number.NaN);
  const isDone = async () => (await countRuns(network)) > before;
  const pushing = async (groupId: number) => {
    const reply = await push(groupId);
    return reply.isUnanswered ? { ...reply, msg: sentences(reply.msg, I18n.t('common.noAccess')) } : reply;
  };
  const sent = await writeAndVerify(() => atCloud(network, pushing), Number.isNaN(before) ? undefined : isDone);
  expectBusy(network, sent?.confPredictSecond);
  return sent?.confPredictSecond;
};

type Order = {
  network: NetworkRecord;
  sceneKey: string;
  /** The network keeps the scene that it has in the cloud; `sceneKey` counts only if it has none there. */
  isSetUp?: boolean;
  opsid: number | string;
  gatewaySn: string;
};

export const sceneTypeOf = (sceneKey: string) => allSceneList.find(({ key }) => key === sceneKey)?.nimboKey ?? 'COMMON';

/**
 * Sets the network up. Returns how many seconds the devices will take, if the cloud tells, and the scene type that was sent.
 * `follow` then adapts what depends on addresses and on names of Wi-Fis. `tried` has to last as long as the page.
 */
export const pushScene = async (
  { network, sceneKey, isSetUp, opsid, gatewaySn }: Order,
  before: SceneView,
  wanted: SceneView & { networkVlanDhcpList: SceneVlanDhcpConf[] },
  tried: Tried[] = [],
): Promise<{ seconds?: number; sceneType: string; follow: () => Promise<void> }> => {
  // The cloud may not have read anything of a new network yet.
  const isNew = !before.wirelessList.length;
  const current = await readNow(network, gatewaySn, { hasPorts: wanted.vuPortSelected.length > 0, isNew });
  const withoutAttempts = withoutTries(current, tried, isNew);
  const change = settleScene(
    { before, after: wanted, current: withoutAttempts, tried: [...tried] },
    wanted.networkVlanDhcpList,
  );
  if (!isNew) demandSameCables(change, wanted.networkVlanDhcpList);
  const rows = buildScenePush(change);
  const vlans = rows[0]?.vlanDhcpConfReqs ?? [];
  demandApart(current.vlans, vlans);
  await endFormerFilters(
    network,
    true,
    newNumbersOf(change.after.wirelessList, withoutAttempts.gateway.nimboApSsidReqs ?? []),
  );
  const progress = tried.at(-1)?.progress ?? {};
  const sceneType = (isSetUp && current.sceneType) || sceneTypeOf(sceneKey);
  const push = (groupId: number) => setSceneConfig(groupId, sceneType, `${opsid}`, rows);
  const attempt = { ...change.after, former: current, sent: rows, progress };
  const seconds = await sendAttempt(tried, attempt, () => pushAndVerify(network, push));
  const follow = async () => {
    if (isNew) return;
    const moved = addressChangeOf(change, vlans);
    await runSteps(progress, movesOf(moved), async () => addressSteps(network, moved));
    await takePagesAlong(network, before.wirelessList, change.after.wirelessList);
  };
  return { seconds, sceneType, follow };
};
