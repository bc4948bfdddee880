import { CompareTwoObj } from '#/core/helpers/data';
import { isDefaultVlan } from '../config/cloudVlans';
import { GUEST_WLAN_ID } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

type Way = 'canGotoExtNet' | 'canGotoOtherLan';
type Item = Pick<SceneBusinessItem, 'keyId' | 'vlan'> & Partial<Pick<SceneBusinessItem, 'workType' | 'wireCfg' | Way>>;

export const areGuests = ({ workType, wireCfg }: Item) =>
  workType === 'wireless' && Number(wireCfg?.wlanId) === GUEST_WLAN_ID;

/** Returns the businesses that are blocked from other networks only because they share a VLAN with guests. */
const sharersOf = (items: Item[]): number[] => {
  const guests = items.find(areGuests);
  return items.filter((one) => one !== guests && one.vlan === guests?.vlan).map(({ keyId }) => keyId);
};

/**
 * Whether guests get their first own VLAN, which has to block them from other networks. If they move on
 * later, a block moves along.
 */
const areNewGuests = (was?: Item, is?: Item) => !!is && areGuests(is) && isDefaultVlan(Number(was?.vlan ?? 1));

type Change = { before: Item[]; after: Item[]; pairs: { was?: Item; is?: Item }[] };

/**
 * Returns the VLANs that are blocked from `way` after a change. A block applies to a whole VLAN. A business that leaves lifts it
 * unless a remaining one needs it; one that joins may add a block, but never lifts one. The default VLAN stays as it is.
 */
export const refusedAfter = (refused: number[] = [], way: Way, { before, after, pairs }: Change): number[] => {
  const next = new Set(refused);
  const sharers = sharersOf(before);
  const isFree = (item: Item) => item[way] !== false || (way === 'canGotoOtherLan' && sharers.includes(item.keyId));
  for (const { was, is } of pairs) {
    if (was && is && CompareTwoObj([was.vlan, was[way]], [is.vlan, is[way]])) continue;
    // Another user may have blocked the VLAN meanwhile. Then both the business that leaves and those that stay remain blocked.
    const isClosedSince = !!was?.[way] && refused.includes(Number(was.vlan));
    const isClosed = isClosedSince || (way === 'canGotoOtherLan' && areNewGuests(was, is));
    const isKept = (item: Item) => isClosed || !isFree(item);
    const isWanted = was?.vlan !== is?.vlan && after.some((item) => item.vlan === was?.vlan && isKept(item));
    if (was && !isDefaultVlan(Number(was.vlan)) && !isWanted) next.delete(Number(was.vlan));
    if (is && !isDefaultVlan(Number(is.vlan)) && isKept(is)) next.add(Number(is.vlan));
  }
  return [...next];
};
