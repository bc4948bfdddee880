import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDevConfigState, getSceneConfig2, setSceneConfig } from '#/services/cloud/sceneConfig';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { allSceneList } from '../sceneTables';
import type { SceneCloudConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { buildScenePush, type SceneChange, type SceneView, takenSince } from './scenePush';

const refused = (msg?: string) => new Error(msg || I18n.t('pageSceneConfig.checkNetState'));

/** What the devices have at this moment: a colleague may have been there since the page opened. */
const readNow = async (
  network: NetworkRecord,
  gatewaySn: string,
  { hasPorts, isNew }: { hasPorts: boolean; isNew: boolean },
): Promise<SceneChange['now']> => {
  const cloud: SceneCloudConfig = await callInTenant(network, () => getSceneConfig2(network.nimboGroupId));
  const { code, msg, list, networkVlanDhcpList } = cloud;
  const found = list?.find(({ sn }) => sn === gatewaySn);
  const gateway = found ?? (isNew ? { sn: gatewaySn, nimboApSsidReqs: [] } : undefined);
  if (code !== 0 || !list || !gateway?.nimboApSsidReqs || !networkVlanDhcpList) throw refused(msg);
  const table = hasPorts
    ? await callInTenant(network, () => getSmartSceneVuPortVlan(gatewaySn))
    : { code: 0, data: [] };
  if (table.code !== 0 || !table.data) throw refused();
  return { gateway, switches: list.filter((row) => row !== gateway), vlans: networkVlanDhcpList, ports: table.data };
};

const lastCommand = async (network: NetworkRecord) => {
  const log = await callInTenant(network, () => getDevConfigState(network.nimboGroupId ?? 0, { page: 0, perPage: 1 }));
  return log.success ? (log.data?.execDevLogs?.[0]?.id ?? 0) : undefined;
};

type Order = { network: NetworkRecord; sceneKey: string; opsid: number | string; gatewaySn: string };

/** Has the cloud set the network up. Gives the seconds that it expects the devices to take, where it tells. */
export const pushScene = async (
  { network, sceneKey, opsid, gatewaySn }: Order,
  before: SceneView,
  after: SceneView & { networkVlanDhcpList: SceneVlanDhcpConf[] },
): Promise<number | undefined> => {
  // Of a new network the cloud may not have read anything yet.
  const isNew = !before.wirelessList.length;
  const now = await readNow(network, gatewaySn, { hasPorts: after.vuPortSelected.length > 0, isNew });
  const name = takenSince({ before, after, now }, after.networkVlanDhcpList);
  if (name) throw refused(I18n.t('NetSceneSmart.wifiTaken', { ssid: name }));
  const rows = buildScenePush({ before, after, now });
  const type = allSceneList.find(({ key }) => key === sceneKey)?.nimboKey ?? 'COMMON';
  const last = await lastCommand(network);
  const sent = await callInTenant(network, () => setSceneConfig(network.nimboGroupId, type, `${opsid}`, rows));
  if (sent.success) return (sent as { confPredictSecond?: number }).confPredictSecond;
  // The answer may be lost while the devices are already at work.
  const latest = last === undefined ? undefined : await lastCommand(network);
  if (latest === undefined || latest === last) throw refused(sent.msg);
  return undefined;
};
