import { CompareTwoObj } from '#/core/helpers/data';
import { isDefaultVlan } from '../config/cloudVlans';
import { GUESTS } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

type Way = 'canGotoExtNet' | 'canGotoOtherLan';
type Item = Pick<SceneBusinessItem, 'keyId' | 'vlan'> & Partial<Pick<SceneBusinessItem, 'workType' | 'wireCfg' | Way>>;

export const areGuests = ({ workType, wireCfg }: Item) => workType === 'wireless' && Number(wireCfg?.wlanId) === GUESTS;

/** Whoever shares a VLAN with guests is kept from the other networks for their sake only. */
const sharersOf = (items: Item[]): number[] => {
  const guests = items.find(areGuests);
  return items.filter((one) => one !== guests && one.vlan === guests?.vlan).map(({ keyId }) => keyId);
};

/** Guests who get a VLAN for the first time: it keeps them from the other networks. What holds in a former one goes along. */
const areNewGuests = (was?: Item, is?: Item) => !!is && areGuests(is) && isDefaultVlan(Number(was?.vlan ?? 1));

type Change = { before: Item[]; after: Item[]; pairs: { was?: Item; is?: Item }[] };

/**
 * The VLANs that are refused a way after a change. What holds in a VLAN holds for all in it: whoever goes, or comes without a wish of
 * his own, leaves it to the others. The default one is everybody's.
 */
export const refusedAfter = (refused: number[] = [], way: Way, { before, after, pairs }: Change): number[] => {
  const next = new Set(refused);
  const sharers = sharersOf(before);
  const isFree = (item: Item) => item[way] !== false || (way === 'canGotoOtherLan' && sharers.includes(item.keyId));
  for (const { was, is } of pairs) {
    if (was && is && CompareTwoObj([was.vlan, was[way]], [is.vlan, is[way]])) continue;
    // A colleague may have closed its VLAN meanwhile: whoever moves stays closed, and whoever stays there, too.
    const isClosedSince = !!was?.[way] && refused.includes(Number(was.vlan));
    const isClosed = isClosedSince || (way === 'canGotoOtherLan' && areNewGuests(was, is));
    const isKept = (item: Item) => isClosed || !isFree(item);
    const isWanted = was?.vlan !== is?.vlan && after.some((item) => item.vlan === was?.vlan && isKept(item));
    if (was && !isDefaultVlan(Number(was.vlan)) && !isWanted) next.delete(Number(was.vlan));
    if (is && !isDefaultVlan(Number(is.vlan)) && isKept(is)) next.add(Number(is.vlan));
  }
  return [...next];
};
