import { useRef } from 'react';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { isDefaultVlan, rangeOf } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { type AddressContext, aroundOf } from './freePlace';
import { offerAddresses } from './offerAddresses';
import { useGivenRange } from './useGivenRange';

/**
 * Returns a function to call before a business is saved. If the VLAN exists already, it offers the addresses there, once for
 * each choice of a VLAN. It returns true if the user has to answer or to check new addresses first.
 */
export const useVlanOffer = (place: AddressContext, change: (fields: Partial<SceneBusinessItem>) => void) => {
  const { initState, networkVlanDhcpList = [], allItemList = [] } = place;
  const last = useRef(initState.isOpen ? initState.vlan : undefined);
  const { give, giveOwn } = useGivenRange(initState, change);
  return (item: SceneBusinessItem): boolean => {
    const { key, isOpen, vlan, ipRange: businessRange } = item;
    const row = networkVlanDhcpList.find(({ vlanId }) => !isDefaultVlan(vlanId) && `${vlanId}` === vlan);
    const ipRange = rangeOf(row);
    const isSame = businessRange.ipaddr === ipRange.ipaddr && businessRange.netMask === ipRange.netMask;
    // A business that was in this VLAN may have taken the addresses to another one.
    const isTaken = allItemList.some(
      (business) =>
        business.key !== key &&
        business.vlan !== vlan &&
        isRepeatIPAddress(business.ipRange.ipaddr, business.ipRange.netMask, ipRange.ipaddr, ipRange.netMask),
    );
    if (!isOpen) return false;
    if (!row || (initState.isOpen && vlan === initState.vlan)) return giveOwn(item, () => aroundOf(place));
    if (isSame) return false;
    if (!ipRange.ipaddr || isTaken || vlan === last.current) return giveOwn(item, () => aroundOf(place));
    last.current = vlan;
    offerAddresses(vlan, (isTaking) => {
      if (isTaking) give({ ipRange, dhcpPosition: row?.swDhcpPoolSn ? 'SW' : 'GW' });
    });
    return true;
  };
};
