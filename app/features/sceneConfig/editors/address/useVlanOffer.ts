import { useRef } from 'react';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { isDefaultVlan, rangeOf } from '#/model/scene/config/cloudVlans';
import type { IpRange, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { type AddressContext, existingNetworksOf } from './freeAddresses';
import { offerAddresses } from './offerAddresses';
import { useProposedAddresses } from './useProposedAddresses';

/**
 * Returns a function to call before a Wi-Fi or wired network is saved. If the user has chosen an existing VLAN, it asks
 * him whether to take over the addresses there, once for each choice. Otherwise it puts addresses for the VLAN into the
 * form, unless he has typed some. It returns true if saving has to wait: he has to answer, or to see the new addresses.
 */
export const useVlanOffer = (context: AddressContext, change: (fields: Partial<SceneBusinessItem>) => void) => {
  const { initState, networkVlanDhcpList = [], allItemList = [] } = context;
  const offeredVlan = useRef<string>(undefined);
  const { setAddresses, proposeAddresses } = useProposedAddresses(initState, change);

  /** Tells whether a business that was in this VLAN has taken its addresses along to another one. */
  const isTakenElsewhere = ({ ipaddr, netMask }: IpRange, { key, vlan }: SceneBusinessItem) =>
    allItemList.some(
      (other) =>
        other.key !== key &&
        other.vlan !== vlan &&
        isRepeatIPAddress(other.ipRange.ipaddr, other.ipRange.netMask, ipaddr, netMask),
    );

  return (business: SceneBusinessItem): boolean => {
    const { isOpen, vlan, ipRange } = business;
    if (!isOpen) return false;
    // He is asked again if he comes back from another VLAN.
    if (vlan !== offeredVlan.current) offeredVlan.current = undefined;
    const propose = () => proposeAddresses(business, existingNetworksOf(context));
    const vlanRecord = networkVlanDhcpList.find(({ vlanId }) => !isDefaultVlan(vlanId) && `${vlanId}` === vlan);
    const staysInVlan = initState.isOpen && vlan === initState.vlan;
    if (!vlanRecord || staysInVlan) return propose();

    const vlanRange = rangeOf(vlanRecord);
    if (ipRange.ipaddr === vlanRange.ipaddr && ipRange.netMask === vlanRange.netMask) return false;
    const wasOffered = vlan === offeredVlan.current;
    if (!vlanRange.ipaddr || wasOffered || isTakenElsewhere(vlanRange, business)) return propose();

    offeredVlan.current = vlan;
    offerAddresses(vlan, (isAccepted) => {
      if (isAccepted) setAddresses(vlan, { ipRange: vlanRange, dhcpPosition: vlanRecord.swDhcpPoolSn ? 'SW' : 'GW' });
    });
    return true;
  };
};
