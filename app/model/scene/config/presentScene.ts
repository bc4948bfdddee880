import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isDefaultVlan } from './cloudVlans';
import { nameOfBusiness, staysOnOffer } from './initNewItem';
import { lanPortMarksOf, markSwitches } from './portMarks';
import type { SceneView } from './SceneChange';
import type { SceneCloudConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, type SceneSwitch, withPorts } from './SceneSwitch';
import type { SceneBusinessItem, SceneDefaultConfig } from './SceneWorkConfig';
import { udfineItemStartId } from './sceneDefaults';
import { hasOwnItem, transNimboConfigToWorkConfig } from './transNimboConfigToWorkConfig';

/** What a page plans for a network. `before`: the network when the page opened. */
export type ScenePlan = SceneView & { before: SceneView };

/** `networkVlanDhcpList`: the VLANs that the network had then. */
export type GatewayPlan = ScenePlan &
  Omit<SceneDefaultConfig, `default${string}`> & { networkVlanDhcpList: SceneVlanDhcpConf[] };

const businessesOf = ({ wirelessList, lineNetList }: SceneView) => [...wirelessList, ...lineNetList];

/** Whether two Wi-Fis have the same number, or two wired networks the same VLAN. */
const haveSameNumber = (business: SceneBusinessItem, other: SceneBusinessItem): boolean =>
  business.workType === other.workType &&
  (business.workType === 'wireless'
    ? Number(business.wireCfg.wlanId) === Number(other.wireCfg.wlanId)
    : business.vlan === other.vlan);

/** Whether two wired networks have the same name: another user may have given one another VLAN. */
const haveSameName = (business: SceneBusinessItem, other: SceneBusinessItem) =>
  business.workType === 'lineNet' && business.workType === other.workType && business.workName === other.workName;

/** Whether a new Wi-Fi or wired network is one that the page has sent. */
const isSent = (business: SceneBusinessItem, sentBusiness: SceneBusinessItem): boolean =>
  haveSameNumber(business, sentBusiness) && nameOfBusiness(business) === nameOfBusiness(sentBusiness);

/**
 * Gives the Wi-Fis and wired networks that a network has now the ids that they have on the page. `sentPlans`: what the
 * page has sent so far.
 */
export const withPageIds = (
  businesses: SceneBusinessItem[],
  plan: ScenePlan,
  sentPlans: SceneView[],
): SceneBusinessItem[] => {
  const usedIds = [plan, plan.before, ...sentPlans].flatMap(businessesOf).map(({ keyId }) => keyId);
  let oldBusinesses = businessesOf(plan.before).filter(({ isOpen }) => isOpen);
  const sentBusinesses = sentPlans.flatMap(businessesOf);
  return businesses.map((business) => {
    if (!business.isOpen) return business;
    const pageBusiness =
      oldBusinesses.find((other) => haveSameNumber(business, other)) ??
      oldBusinesses.find((other) => haveSameName(business, other)) ??
      sentBusinesses.find((other) => isSent(business, other)) ??
      (staysOnOffer(business) ? business : undefined);
    oldBusinesses = oldBusinesses.filter((other) => other !== pageBusiness);
    const keyId = pageBusiness?.keyId ?? Math.max(udfineItemStartId, ...usedIds) + 1;
    usedIds.push(keyId);
    return { ...business, keyId, key: pageBusiness?.key ?? `user_define_${business.workType}${keyId}` };
  });
};

/** Marks a switch that has left plug-and-play mode since the page opened: another user has given it wired networks. */
const withMode = (device: SceneSwitch, vlans: SceneVlanDhcpConf[]): SceneSwitch => {
  const isDivided = vlans.some(
    ({ vlanId, swPortList }) =>
      !isDefaultVlan(vlanId) && swPortList?.some(({ sn, list }) => sn === device.serialNumber && list?.length),
  );
  return isDivided ? { ...device, loqVlanMode: '1' } : device;
};

/**
 * Converts what the cloud has just read from a network with a gateway, as the page did when it opened. Returns undefined
 * if something is missing in the cloud's answer. `sentPlans`: what the page has sent so far.
 */
export const presentSceneOf = (
  network: NetworkRecord,
  cloud: SceneCloudConfig,
  plan: GatewayPlan,
  sentPlans: SceneView[],
): SceneView | undefined => {
  const { before } = plan;
  const config = transNimboConfigToWorkConfig(network, cloud, {
    ...plan,
    defaultWireItems: before.wirelessList.filter(({ wireCfg }) => hasOwnItem({ wlanId: Number(wireCfg.wlanId) })),
    defaultLineNetItems: before.lineNetList.filter(staysOnOffer),
    defaultApplications: before.applicationList,
  });
  if (!config) return undefined;
  const { networkVlanDhcpList: vlans = [] } = cloud;
  const withIds = (items: SceneBusinessItem[]) => withPageIds(items, plan, sentPlans);
  const items = { lineNetList: withIds(config.defaultLineNetItems), applicationList: config.defaultApplications };
  const switches = before.loqDevList.map((device) =>
    withPorts(withMode(device, vlans), (port) => ({ ...port, portSelectStatus: FREE_PORT })),
  );
  return {
    ...items,
    wirelessList: withIds(config.defaultWireItems),
    loqDevList: markSwitches(switches, items),
    vuPortSelected: lanPortMarksOf(items, vlans, plan.vuPortSelected.length),
  };
};
