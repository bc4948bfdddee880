import { isDefaultVlan } from '../config/cloudVlans';
import { GUEST_WLAN_ID } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

type ReachSetting = 'canGotoExtNet' | 'canGotoOtherLan';
type Item = Pick<SceneBusinessItem, 'keyId' | 'vlan'> &
  Partial<Pick<SceneBusinessItem, 'workType' | 'wireCfg' | ReachSetting>>;

export const isForGuests = ({ workType, wireCfg }: Item) =>
  workType === 'wireless' && Number(wireCfg?.wlanId) === GUEST_WLAN_ID;

/** Returns the businesses that are blocked from other networks only because they share a VLAN with guests. */
const sharersOf = (items: Item[]): number[] => {
  const guests = items.find(isForGuests);
  return items.filter((item) => item !== guests && item.vlan === guests?.vlan).map(({ keyId }) => keyId);
};

/**
 * Whether guests get their first own VLAN, which has to block them from other networks. If they move on
 * later, a block moves along.
 */
const areNewGuests = (oldBusiness?: Item, newBusiness?: Item) =>
  !!newBusiness && isForGuests(newBusiness) && isDefaultVlan(Number(oldBusiness?.vlan ?? 1));

type Change = { before: Item[]; after: Item[]; pairs: { oldBusiness?: Item; newBusiness?: Item }[] };

/**
 * Returns the VLANs that are blocked after the user's change: from the Internet or from other networks, as `setting`
 * says. A block applies to a whole VLAN. A Wi-Fi or wired network that leaves lifts it unless a remaining one needs it;
 * one that joins may add a block, but never lifts one. The default VLAN stays as it is.
 *
 * Example: VLAN 30 is blocked, for the Wi-Fi "Guests". The user moves "Guests" to VLAN 40. Then VLAN 40 is blocked, and
 * VLAN 30 no longer, unless another Wi-Fi or wired network there needs it.
 */
export const blockedVlansAfter = (
  blockedVlans: number[] = [],
  setting: ReachSetting,
  { before, after, pairs }: Change,
): number[] => {
  const nextVlans = new Set(blockedVlans);
  // What shares a VLAN with guests is blocked only because of them, and needs no block without them.
  const sharers = setting === 'canGotoOtherLan' ? sharersOf(before) : [];
  for (const { oldBusiness, newBusiness } of pairs) {
    const isUnchanged = oldBusiness?.vlan === newBusiness?.vlan && oldBusiness?.[setting] === newBusiness?.[setting];
    if (isUnchanged) continue;

    const oldVlan = Number(oldBusiness?.vlan);
    const newVlan = Number(newBusiness?.vlan);
    const isForNewGuests = setting === 'canGotoOtherLan' && areNewGuests(oldBusiness, newBusiness);
    const needsBlock = (item: Item) => isForNewGuests || (item[setting] === false && !sharers.includes(item.keyId));

    const hasLeft = oldBusiness?.vlan !== newBusiness?.vlan;
    const isStillNeeded = hasLeft && after.some((item) => item.vlan === oldBusiness?.vlan && needsBlock(item));
    if (!isDefaultVlan(oldVlan) && !isStillNeeded) nextVlans.delete(oldVlan);
    if (newBusiness && !isDefaultVlan(newVlan) && needsBlock(newBusiness)) nextVlans.add(newVlan);
  }
  return [...nextVlans];
};
