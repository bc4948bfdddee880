/*
 * Compares a proposed business with the other businesses and the Internet lines, and replaces its
 * VLAN and its range together if either collides. An open business, one without a range and one in
 * VLAN 1 come back as the same object.
 */
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { type Around, newItemBeside } from '#/model/scene/config/initNewItem';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

/** What an editor knows of a business and of the networks beside it. */
export type AddressContext = {
  initState: Partial<SceneBusinessItem>;
  networkVlanDhcpList?: SceneVlanDhcpConf[];
  allItemList?: SceneBusinessItem[];
  wanVlanList?: { vlanId: number | string }[];
};

/**
 * Line VLANs may come as text, so "20" becomes 20 here.
 */
export const aroundOf = ({ networkVlanDhcpList = [], allItemList = [], wanVlanList = [] }: AddressContext): Around => ({
  wirelessList: allItemList,
  lineNetList: [],
  vlans: networkVlanDhcpList,
  wanVlanList: wanVlanList.map(({ vlanId }) => ({ vlanId: Number(vlanId) })),
});

/** Gives a proposed business a free VLAN and free addresses if another network has taken the proposed ones meanwhile. */
export const withFreePlace = <P extends AddressContext>(params: P): P => {
  const { initState, allItemList = [], wanVlanList = [] } = params;
  const { isOpen, key, workType = 'wireless', vlan, ipRange } = initState;
  if (isOpen || !ipRange || vlan === '1') return params;
  const hasIt = (business: SceneBusinessItem) =>
    business.vlan === vlan ||
    isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, business.ipRange.ipaddr, business.ipRange.netMask);
  // The list may hold the business itself, so its own key is skipped. Lines are compared by VLAN
  // alone, as text: 20 and "20" both match the VLAN "20".
  const isTaken =
    allItemList.some((business) => business.key !== key && hasIt(business)) ||
    wanVlanList.some(({ vlanId }) => `${vlanId}` === vlan);
  if (!isTaken) return params;
  const free = newItemBeside(workType, aroundOf(params));
  return { ...params, initState: { ...initState, vlan: free.vlan, ipRange: free.ipRange } };
};
