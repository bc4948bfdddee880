import { CompareTwoObj } from '#/core/helpers/data';
import { isDefaultVlan } from '../config/cloudVlans';
import { GUEST_WLAN_ID } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

type ReachSetting = 'canGotoExtNet' | 'canGotoOtherLan';
type Item = Pick<SceneBusinessItem, 'keyId' | 'vlan'> &
  Partial<Pick<SceneBusinessItem, 'workType' | 'wireCfg' | ReachSetting>>;

export const areGuests = ({ workType, wireCfg }: Item) =>
  workType === 'wireless' && Number(wireCfg?.wlanId) === GUEST_WLAN_ID;

/** Returns the businesses that are blocked from other networks only because they share a VLAN with guests. */
const sharersOf = (items: Item[]): number[] => {
  const guests = items.find(areGuests);
  return items.filter((item) => item !== guests && item.vlan === guests?.vlan).map(({ keyId }) => keyId);
};

/**
 * Whether guests get their first own VLAN, which has to block them from other networks. If they move on
 * later, a block moves along.
 */
const areNewGuests = (oldBusiness?: Item, newBusiness?: Item) =>
  !!newBusiness && areGuests(newBusiness) && isDefaultVlan(Number(oldBusiness?.vlan ?? 1));

type Change = { before: Item[]; after: Item[]; pairs: { oldBusiness?: Item; newBusiness?: Item }[] };

/**
 * Returns the VLANs that are blocked from `way` after a change. A block applies to a whole VLAN. A business that leaves lifts it
 * unless a remaining one needs it; one that joins may add a block, but never lifts one. The default VLAN stays as it is.
 */
export const refusedAfter = (refused: number[] = [], way: ReachSetting, { before, after, pairs }: Change): number[] => {
  const next = new Set(refused);
  const sharers = sharersOf(before);
  const isFree = (item: Item) => item[way] !== false || (way === 'canGotoOtherLan' && sharers.includes(item.keyId));
  for (const { oldBusiness, newBusiness } of pairs) {
    if (
      oldBusiness &&
      newBusiness &&
      CompareTwoObj([oldBusiness.vlan, oldBusiness[way]], [newBusiness.vlan, newBusiness[way]])
    )
      continue;
    // Another user may have blocked the VLAN meanwhile. Then both the business that leaves and those that stay remain blocked.
    const isClosedSince = !!oldBusiness?.[way] && refused.includes(Number(oldBusiness.vlan));
    const isClosed = isClosedSince || (way === 'canGotoOtherLan' && areNewGuests(oldBusiness, newBusiness));
    const isKept = (item: Item) => isClosed || !isFree(item);
    const isWanted =
      oldBusiness?.vlan !== newBusiness?.vlan && after.some((item) => item.vlan === oldBusiness?.vlan && isKept(item));
    if (oldBusiness && !isDefaultVlan(Number(oldBusiness.vlan)) && !isWanted) next.delete(Number(oldBusiness.vlan));
    if (newBusiness && !isDefaultVlan(Number(newBusiness.vlan)) && isKept(newBusiness))
      next.add(Number(newBusiness.vlan));
  }
  return [...next];
};
