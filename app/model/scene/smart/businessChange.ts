import type { VlanPool } from '#/services/cloud/smartScene';
import { addressesIn, canonicalVlan } from '../needs/limitRules';
import type { LimitChange, LimitedBusiness } from '../needs/limitsAfter';
import type { BusinessInVlan } from './businessesInVlans';

// Describes the change of one business for the rules that speed limits and other settings by address follow.

const limitedOf = ({ workType, workName, wireCfg, vlan, flowCfg }: BusinessInVlan): LimitedBusiness => ({
  name: (workType === 'wireless' && wireCfg?.ssidName) || workName,
  vlan,
  ...(workType === 'wireless' ? { wlanId: wireCfg?.wlanId, flowCfg } : { isWired: true }),
});

/** Returns the changed business and the others in the form that the rules take. */
export const limitedBusinessesOf = (
  newBusiness: BusinessInVlan,
  oldBusiness: Partial<BusinessInVlan> | undefined,
  allBusinesses: BusinessInVlan[],
): Pick<LimitChange, 'pairs' | 'others'> => {
  const otherBusinesses = allBusinesses.filter(
    ({ isOpen, key, networkType }) => isOpen && key !== newBusiness.key && networkType !== 'NO_USED',
  );
  const oldLimited = oldBusiness?.vlan ? limitedOf({ ...newBusiness, ...oldBusiness }) : undefined;
  return {
    pairs: [{ oldBusiness: oldLimited, newBusiness: limitedOf(newBusiness) }],
    others: otherBusinesses.map(limitedOf),
  };
};

/**
 * Adds an unnamed business to each VLAN that a business leaves and that isn't deleted: something must still
 * use it, such as television.
 */
const withUnnamedBusinesses = (change: LimitChange): LimitChange => {
  const { pairs, nextSubnets, others } = change;
  const leftVlans = pairs.flatMap(({ oldBusiness, newBusiness }) => {
    if (!oldBusiness) return [];
    const oldVlan = canonicalVlan(oldBusiness.vlan);
    return newBusiness && canonicalVlan(newBusiness.vlan) === oldVlan ? [] : [oldVlan];
  });
  const remainingVlans = leftVlans.filter((vlan) => nextSubnets.has(vlan));
  return { ...change, others: [...others, ...remainingVlans.map((vlan) => ({ name: '', vlan, isWired: true }))] };
};

/** Describes the change of a business: speed limits and other settings by address have to follow. */
export const businessChange = (
  { currentSubnets, nextSubnets }: Pick<LimitChange, 'currentSubnets' | 'nextSubnets'>,
  ...businesses: Parameters<typeof limitedBusinessesOf>
): LimitChange => withUnnamedBusinesses({ currentSubnets, nextSubnets, ...limitedBusinessesOf(...businesses) });

/** The same for a deleted business. `endedVlan`: the VLAN that is deleted with it. */
export const businessDeletion = (
  business: BusinessInVlan,
  allBusinesses: BusinessInVlan[],
  vlans: VlanPool[],
  endedVlan?: VlanPool,
): LimitChange =>
  withUnnamedBusinesses({
    currentSubnets: addressesIn(vlans),
    nextSubnets: addressesIn(vlans.filter((vlan) => vlan !== endedVlan)),
    pairs: [{ oldBusiness: limitedOf(business) }],
    others: limitedBusinessesOf(business, undefined, allBusinesses).others,
  });
