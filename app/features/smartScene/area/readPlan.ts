import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf, withoutGateways } from '#/model/devices/gatewaySnOf';
import { wifiKey } from '#/model/readKeys';
import { cacuVlanList } from '#/model/scene/config/checkItems';
import { getNetworkType, MAX_VLANS } from '#/model/scene/config/getNetworkType';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { readWanVlans, type WanVlan } from '#/model/scene/readWanVlans';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { readVlanPools } from '#/model/scene/smart/asking';
import { getSmartSceneLineNetList } from '#/model/scene/smart/getSmartSceneLineNetList';
import { getSmartSceneWirelessList } from '#/model/scene/smart/getSmartSceneWirelessList';
import { takeScene } from '#/model/scene/smart/initSmartScene';
import { whyNoMoreSsids } from '#/model/settings/ssidNumbers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { triggerGwIntfInfo } from '#/services/cloud/gateway';
import { getDhcpDeviceList, type VlanPool } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';

export type Obstacle = { code: number; msg: string; devices: number; canUpgrade: boolean };

export type Businesses = {
  /** All VLANs of the gateway, also those without a business or addresses. */
  vlans: VlanPool[];
  wirelessList: SceneBusinessItem[];
  lineNetList: SceneBusinessItem[];
};

/** What is needed for a new business. `wanVlanList` is undefined if the cloud doesn't tell. */
export type Surroundings = Businesses & { canSetDhcpPostion: boolean; wanVlanList?: WanVlan[] };

/** A network's Wi-Fis and wired networks, and whether they can be changed. */
export type Plan = Surroundings & {
  /** With an unknown device, the plan can be seen but not changed. Any other obstacle hides it. */
  obstacle?: Obstacle;
  canAdd: boolean;
};

/** Begins like the keys of the Wi-Fis: whoever changes these renews the plan, too. */
export const planKey = (network: NetworkRecord) => wifiKey(network, 'plan');

export const inUse = (items: SceneBusinessItem[]) => items.filter(({ enable, isOpen }) => enable && isOpen);

/** Returns why the network can't get another business of this kind, or undefined if it can. */
export const whyFull = (
  network: NetworkRecord,
  { wirelessList, lineNetList }: Businesses,
  workType: SceneBusinessItem['workType'],
): string | undefined => {
  const vlanCount = new Set(cacuVlanList(wirelessList, lineNetList, [])).size;
  if (vlanCount >= MAX_VLANS[getNetworkType(network)]) return I18n.t('NetSceneSmart.isFull');
  return workType === 'wireless' ? whyNoMoreSsids(network, inUse(wirelessList).length) : undefined;
};

export const readBusinesses = async (network: NetworkRecord): Promise<Businesses> => {
  const [vlans, plannedVlans] = await Promise.all([readVlanPools(network, true), readVlanPools(network)]);
  const [wirelessList, lineNetList] = await Promise.all([
    getSmartSceneWirelessList(network, plannedVlans),
    getSmartSceneLineNetList(network, true, plannedVlans),
  ]);
  return { vlans, wirelessList, lineNetList };
};

export const readSurroundings = async (network: NetworkRecord): Promise<Surroundings> => {
  const [servers, businesses, wanVlanList] = await Promise.all([
    atCloud(network, getDhcpDeviceList),
    readBusinesses(network),
    readWanVlans(network),
  ]);
  return { ...businesses, wanVlanList, canSetDhcpPostion: withoutGateways(network, servers.data).length > 0 };
};

type BaseProgramParams =
  { unSupportCode?: { code: number; msg: string }; needUpgradeDevs?: unknown[] } | null | undefined;

/** Reads whether Wi-Fis and wired networks can be added, and if not, the obstacle. */
const readObstacle = async (network: NetworkRecord) => {
  const { success, code, msg, businessList } = await takeScene(network);
  // Only the cloud's own refusals have a text for the user.
  if (!success) throw new Error(code === -1 ? '' : msg);
  const baseProgram = businessList?.find(({ businessId }) => businessId === sceneProgramKeyList.base.key);
  const { unSupportCode, needUpgradeDevs } = (baseProgram?.params as BaseProgramParams) ?? {};
  const canAdd = !!baseProgram?.isSupport;
  if (canAdd || !unSupportCode) return { canAdd };
  const { recommendSoftwareVersion, isUpgradeUnread } = network.gwLayerDevices?.[0] ?? {};
  const canUpgrade = !!recommendSoftwareVersion || !!isUpgradeUnread;
  return { canAdd, obstacle: { ...unSupportCode, devices: needUpgradeDevs?.length ?? 0, canUpgrade } };
};

/**
 * Reads the plan. Throws if the cloud leaves anything out, because a new business could then replace an existing one.
 */
export const readPlan = async (network: NetworkRecord): Promise<Plan> => {
  const { canAdd, obstacle } = await readObstacle(network);
  if (obstacle && obstacle.code !== sceneObstacles.unknownDevice) {
    const emptyPlan = { vlans: [], wirelessList: [], lineNetList: [], wanVlanList: [] };
    return { ...emptyPlan, obstacle, canAdd, canSetDhcpPostion: false };
  }
  const gatewaySn = gatewaySnOf(network);
  if (gatewaySn && !network.isTolvarDemo) void callInTenant(network, () => triggerGwIntfInfo(gatewaySn));
  return { ...(await readSurroundings(network)), obstacle, canAdd };
};
