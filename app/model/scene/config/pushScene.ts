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
import { addressChangeOf, buildScenePush, type SceneChange, type SceneView } from './buildScenePush';
import { demandApart, demandSameCables, newNumbersIn, settleScene } from './meanwhile';
import { takePagesAlong } from './pagesAlong';
import type { SceneCloudConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { expectBusy } from './waitForDevices';
import { type Tried, trying, withoutTries } from './withoutTries';

const readScene = (network: NetworkRecord): Promise<SceneCloudConfig> => atCloud(network, getSceneConfig2);

/** What the devices have at this moment: a colleague may have been there since the page opened. */
const readNow = async (
  network: NetworkRecord,
  gatewaySn: string,
  { hasPorts, isNew }: { hasPorts: boolean; isNew: boolean },
): Promise<SceneChange['now'] & Pick<SceneCloudConfig, 'sceneType'>> => {
  const { list, networkVlanDhcpList, opsIdCount: runs = 0, sceneType } = await readScene(network);
  const found = list?.find(({ sn }) => sn === gatewaySn);
  const gateway = found ?? (isNew ? { sn: gatewaySn, nimboApSsidReqs: [] } : undefined);
  const table = hasPorts ? (await atCloud(network, () => getSmartSceneVuPortVlan(gatewaySn))).data : [];
  if (!list || !gateway?.nimboApSsidReqs || !networkVlanDhcpList || !table) {
    throw new Error(I18n.t('pageSceneConfig.checkNetState'));
  }
  const switches = list.filter((row) => row !== gateway);
  return { gateway, switches, vlans: networkVlanDhcpList, ports: table, runs, sceneType };
};

/** How many plans the cloud has been told. */
export const countRuns = async (network: NetworkRecord): Promise<number> => (await readScene(network)).opsIdCount ?? 0;

type Pushed = CloudResult<{ confPredictSecond: number }>;

/**
 * Has the cloud tell the devices. Gives the seconds that it expects them to take, where it tells. They need minutes, so what they
 * have says nothing yet; the cloud counts what it was told.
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
 * Sets the network up. Gives the seconds that the devices will take, where the cloud tells, the scene type that it was sent, and
 * what has whatever goes by addresses `follow` its networks to other ones. `tried` lasts as long as the page.
 */
export const pushScene = async (
  { network, sceneKey, isSetUp, opsid, gatewaySn }: Order,
  before: SceneView,
  wanted: SceneView & { networkVlanDhcpList: SceneVlanDhcpConf[] },
  tried: Tried[] = [],
): Promise<{ seconds?: number; sceneType: string; follow: () => Promise<void> }> => {
  // Of a new network the cloud may not have read anything yet.
  const isNew = !before.wirelessList.length;
  const present = await readNow(network, gatewaySn, { hasPorts: wanted.vuPortSelected.length > 0, isNew });
  const now = withoutTries(present, tried, isNew);
  const change = settleScene({ before, after: wanted, now, tried: [...tried] }, wanted.networkVlanDhcpList);
  if (!isNew) demandSameCables(change, wanted.networkVlanDhcpList);
  const rows = buildScenePush(change);
  const vlans = rows[0]?.vlanDhcpConfReqs ?? [];
  demandApart(present.vlans, vlans);
  await endFormerFilters(network, true, newNumbersIn(change.after.wirelessList, now.gateway.nimboApSsidReqs ?? []));
  const begun = tried.at(-1)?.begun ?? {};
  const sceneType = (isSetUp && present.sceneType) || sceneTypeOf(sceneKey);
  const push = (groupId: number) => setSceneConfig(groupId, sceneType, `${opsid}`, rows);
  const own = { ...change.after, former: present, sent: rows, begun };
  const seconds = await trying(tried, own, () => pushAndVerify(network, push));
  const follow = async () => {
    if (isNew) return;
    const moved = addressChangeOf(change, vlans);
    await runSteps(begun, movesOf(moved), async () => addressSteps(network, moved));
    await takePagesAlong(network, before.wirelessList, change.after.wirelessList);
  };
  return { seconds, sceneType, follow };
};
