import { useRef } from 'react';
import { cacuNetMaskNum, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { rangeOf } from '#/model/scene/config/cloudVlans';
import { hasPorts } from '#/model/scene/config/hiddenWiredNetworks';
import { type ExistingBusinesses, newItemBeside } from '#/model/scene/config/initNewItem';
import { withMask } from '#/model/scene/config/maskChoice';
import type { IpRange, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

/**
 * Returns two functions for the editor of a Wi-Fi or wired network. `proposeAddresses` gives it addresses for its new
 * VLAN, unless the user has typed some. `setAddresses` sets addresses that count as proposed, not as typed, and asks the
 * user to look at them.
 * `initState`: the Wi-Fi or wired network as it was when its editor opened.
 */
export const useProposedAddresses = (
  initState: Partial<SceneBusinessItem>,
  change: (fields: Partial<SceneBusinessItem>) => void,
) => {
  const proposedRange = useRef(initState.ipRange);
  const setAddresses = (vlan: string, fields: Pick<SceneBusinessItem, 'ipRange'> & Partial<SceneBusinessItem>) => {
    proposedRange.current = fields.ipRange;
    change(fields);
    toast.showCenterTips(I18n.t('NetSceneSmart.ownAddresses', { vlan, ipaddr: fields.ipRange.ipaddr }), 3000);
  };

  /** Whether others in other VLANs than `business` use the addresses `range`. */
  const isInUse = (
    range: IpRange,
    business: SceneBusinessItem,
    { wirelessList, lineNetList, vlans }: ExistingBusinesses,
  ) => {
    const isInOtherVlan = (vlan: string | number, { ipaddr, netMask }: IpRange) =>
      `${vlan}` !== business.vlan && isRepeatIPAddress(ipaddr, netMask, range.ipaddr, range.netMask);
    const usesThem = ({ isOpen, key, vlan, ipRange }: SceneBusinessItem) =>
      isOpen && key !== business.key && isInOtherVlan(vlan, ipRange);
    if ([...wirelessList, ...lineNetList].some(usesThem)) return true;
    // Cables in a Wi-Fi's VLAN are not listed as a business.
    const hasCables = vlans.some((record) => hasPorts(record) && isInOtherVlan(record.vlanId, rangeOf(record)));
    return business.workType === 'wireless' && hasCables;
  };

  /**
   * Gives the Wi-Fi or wired network addresses for its new VLAN, unless the user has typed some. Returns true if the
   * form has changed: the user sees the new addresses before he saves again.
   */
  const proposeAddresses = (business: SceneBusinessItem, existingNetworks: ExistingBusinesses): boolean => {
    const { vlan, ipRange, workType } = business;
    const { ipRange: rangeBefore, dhcpPosition } = initState;
    const isTyped = ipRange.ipaddr !== proposedRange.current?.ipaddr;
    // In VLAN 1, it has no addresses of its own.
    if (isTyped || !rangeBefore || vlan === '1') return false;

    // It takes its addresses along to the new VLAN, unless others use them.
    const needsNewRange = vlan !== initState.vlan && isInUse(rangeBefore, business, existingNetworks);
    const freeRange = needsNewRange ? newItemBeside(workType, existingNetworks).ipRange : rangeBefore;
    // A netmask that the user has chosen stays.
    const hasChosenMask = ipRange.netMask !== proposedRange.current?.netMask;
    const newRange = hasChosenMask ? withMask(freeRange, cacuNetMaskNum(ipRange.netMask)) : freeRange;
    if (newRange.ipaddr === ipRange.ipaddr) return false;

    setAddresses(vlan, { ipRange: newRange, dhcpPosition });
    return true;
  };
  return { setAddresses, proposeAddresses };
};
