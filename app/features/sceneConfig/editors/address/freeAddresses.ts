import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { type ExistingBusinesses, newItemBeside } from '#/model/scene/config/initNewItem';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

/** What an editor knows of its Wi-Fi or wired network, and of the others. */
export type AddressContext = {
  initState: Partial<SceneBusinessItem>;
  networkVlanDhcpList?: SceneVlanDhcpConf[];
  allItemList?: SceneBusinessItem[];
  wanVlanList?: { vlanId: number | string }[];
};

/** Returns the networks that a new one must not overlap. */
export const existingNetworksOf = ({
  networkVlanDhcpList = [],
  allItemList = [],
  wanVlanList = [],
}: AddressContext): ExistingBusinesses => ({
  wirelessList: allItemList,
  lineNetList: [],
  vlans: networkVlanDhcpList,
  wanVlanList: wanVlanList.map(({ vlanId }) => ({ vlanId: Number(vlanId) })),
});

/**
 * Gives a proposed Wi-Fi or wired network a free VLAN and free addresses if another one has taken those proposed
 * meanwhile.
 */
export const withFreeAddresses = <P extends AddressContext>(params: P): P => {
  const { initState, allItemList = [], wanVlanList = [] } = params;
  const { isOpen, key, workType = 'wireless', vlan, ipRange } = initState;
  if (isOpen || !ipRange || vlan === '1') return params;
  const overlaps = (business: SceneBusinessItem) =>
    business.vlan === vlan ||
    isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, business.ipRange.ipaddr, business.ipRange.netMask);
  const isTakenByBusiness = allItemList.some((business) => business.key !== key && overlaps(business));
  const isTakenByLine = wanVlanList.some(({ vlanId }) => `${vlanId}` === vlan);
  if (!isTakenByBusiness && !isTakenByLine) return params;
  const freeBusiness = newItemBeside(workType, existingNetworksOf(params));
  return { ...params, initState: { ...initState, vlan: freeBusiness.vlan, ipRange: freeBusiness.ipRange } };
};
