import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneAllFlowConfig } from '#/services/cloud/smartSceneFlow';
import { isDefaultVlan } from '../config/cloudVlans';
import { IPTV_NAME } from '../config/sceneDefaults';
import { type Addresses, addressesIn, canonicalVlan, limitOf } from '../needs/limitRules';
import { type LimitChange, type LimitedBusiness, limitsAfter } from '../needs/limitsAfter';
import { readIfPlanned, readSceneSsids, readVlanPools } from './asking';

// Works out how the speed limits of VLANs follow a Wi-Fi that another tool than the project's page changes.

export type VlanBusinesses = {
  businesses: LimitedBusiness[];
  /** The addresses of their VLANs. */
  subnets: Addresses;
  /** The same before a change. */
  oldSubnets?: Addresses;
};

/** Reads the businesses in a network's VLANs. `before`: what was read before a change. */
export const readVlanBusinesses = async (network: NetworkRecord, before?: VlanBusinesses): Promise<VlanBusinesses> => {
  const [vlans, ssids] = await Promise.all([readVlanPools(network, true), readSceneSsids(network)]);
  const wiredVlans = vlans.filter(
    ({ vlanId, networkType = '', desc }) =>
      !isDefaultVlan(vlanId) && (/^(ALL|WIRED)$/.test(networkType) || desc === IPTV_NAME),
  );
  const businesses: LimitedBusiness[] = [
    ...ssids.map(({ ssidName, vlanId, wlanId }) => ({ name: ssidName, vlan: vlanId || 1, wlanId: Number(wlanId) })),
    ...wiredVlans.map(({ desc, vlanId }) => ({ name: desc, vlan: vlanId, isWired: true })),
  ];
  return { businesses, subnets: addressesIn(vlans), oldSubnets: before?.subnets };
};

type WifiInVlan = { name: string; vlan: string };

/**
 * A Wi-Fi that another tool than the project's page has moved, renamed, added or deleted. `wlanId`: tells it from
 * others with the same name. Without it, the VLAN does.
 */
export type MovedWifi = { oldWifi?: WifiInVlan; newWifi?: WifiInVlan; wlanId?: number };

/**
 * Describes what is in each VLAN, and at which addresses, before and after one Wi-Fi was moved, renamed, added or
 * deleted. From this, speed limits and other settings that name addresses are adapted.
 */
export const wifiChange = (
  { businesses, subnets, oldSubnets }: VlanBusinesses,
  { oldWifi, newWifi, wlanId: knownWlanId }: MovedWifi,
): LimitChange => {
  const currentVlan = canonicalVlan((newWifi ?? oldWifi)?.vlan ?? 1);
  const isThisWifi = ({ name, vlan, isWired, wlanId }: LimitedBusiness) => {
    if (isWired || ![oldWifi?.name, newWifi?.name].includes(name)) return false;
    return knownWlanId ? wlanId === knownWlanId : canonicalVlan(vlan) === currentVlan;
  };
  const wlanId = knownWlanId ?? businesses.find(isThisWifi)?.wlanId;
  return {
    currentSubnets: oldSubnets ?? subnets,
    nextSubnets: subnets,
    pairs: oldWifi ? [{ oldBusiness: { ...oldWifi, wlanId }, newBusiness: newWifi }] : [],
    others: businesses.filter((business) => !isThisWifi(business)),
  };
};

/** Returns the limits that apply in a network, with the businesses in its VLANs. */
export const readLimits = async (network: NetworkRecord) => {
  const config = await readIfPlanned(network, () => atCloud(network, getSmartSceneAllFlowConfig));
  const { flowIpPolicyList: rules = [], globalList = [] } = config ?? {};
  const isOff = globalList.length > 0 && !globalList.some(({ isEnable }) => isEnable);
  return { rules: isOff ? [] : rules, ...(await readVlanBusinesses(network)) };
};

/**
 * Returns the names of the other Wi-Fis and wired networks that will share a speed limit with a Wi-Fi once it is in
 * `vlan`: a VLAN has one limit for everything in it. Returns undefined if nothing is shared. `isTheirs`: they had the
 * limit before. `oldWifi`: undefined if the Wi-Fi is new.
 */
export const findLimitSharers = (
  { rules, ...vlanBusinesses }: Awaited<ReturnType<typeof readLimits>>,
  oldWifi: { name: string; vlan: string; wlanId?: number } | undefined,
  vlan: string,
): { isTheirs: boolean; names: string[] } | undefined => {
  const subnet = vlanBusinesses.subnets.get(canonicalVlan(vlan));
  const isThisWifi = ({ name, wlanId }: LimitedBusiness) =>
    name === oldWifi?.name && (!oldWifi.wlanId || wlanId === oldWifi.wlanId);
  const otherBusinesses = vlanBusinesses.businesses.filter(
    (business) => canonicalVlan(business.vlan) === canonicalVlan(vlan) && !isThisWifi(business),
  );
  if (!subnet || !otherBusinesses.length) return undefined;

  const movedWifi = oldWifi && { oldWifi, newWifi: { ...oldWifi, vlan }, wlanId: oldWifi.wlanId };
  const nextRules = movedWifi ? limitsAfter(rules, wifiChange(vlanBusinesses, movedWifi)) : rules;
  if (!limitOf(nextRules, subnet)?.isEnable) return undefined;
  return { isTheirs: !!limitOf(rules, subnet), names: otherBusinesses.map(({ name }) => name) };
};
