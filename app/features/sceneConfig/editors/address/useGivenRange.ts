import { useRef } from 'react';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { hasPorts } from '#/model/scene/config/buildScenePush';
import { type Around, newItemBeside } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { withMask } from './maskChoice';

type Given = Pick<SceneBusinessItem, 'ipRange'> & Partial<SceneBusinessItem>;

/** Gives a business addresses when its VLAN changes. Addresses that the user has entered stay. */
export const useGivenRange = (
  initState: Partial<SceneBusinessItem>,
  change: (fields: Partial<SceneBusinessItem>) => void,
) => {
  const given = useRef(initState.ipRange);
  const give = (fields: Given) => {
    given.current = fields.ipRange;
    change(fields);
  };

  /**
   * Gives a business addresses for a VLAN without any. Returns true if they are new: the user sees them before he saves again.
   */
  const giveOwn = ({ key, vlan, ipRange, workType }: SceneBusinessItem, around: () => Around): boolean => {
    const isLast = ipRange.ipaddr === given.current?.ipaddr;
    const show = (fields: Given) => {
      give(fields);
      toast.showCenterTips(I18n.t('NetSceneSmart.ownAddresses', { vlan }), 3000);
      return true;
    };
    const { ipRange: firstRange, dhcpPosition } = initState;
    if (!isLast || !firstRange || vlan === '1') return false;
    // If other networks stay in the VLAN that it leaves, they keep the addresses there.
    const { wirelessList, lineNetList, vlans } = around();
    const isThere = (business: SceneBusinessItem) =>
      business.isOpen && business.key !== key && business.vlan === initState.vlan;
    // Cables in a Wi-Fi's VLAN are not listed as a business.
    const hasCables = () => vlans.some((row) => `${row.vlanId}` === initState.vlan && hasPorts(row));
    const isLeft =
      vlan !== initState.vlan &&
      ([...wirelessList, ...lineNetList].some(isThere) || (workType === 'wireless' && hasCables()));
    const fresh = isLeft ? newItemBeside(workType, around()).ipRange : firstRange;
    // A netmask that the user has chosen stays.
    const isChosen = ipRange.netMask !== given.current?.netMask;
    const freeRange = isChosen ? withMask(fresh, cacuNetMaskNum(ipRange.netMask)) : fresh;
    return freeRange.ipaddr !== ipRange.ipaddr && show({ ipRange: freeRange, dhcpPosition });
  };
  return { give, giveOwn };
};
