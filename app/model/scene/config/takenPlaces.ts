import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { isDefaultVlan, rangeOf } from './cloudVlans';
import { nameOfBusiness, newItemBeside } from './initNewItem';
import { withMaskOf } from './maskChoice';
import { currentWifisIn, currentWiredNetworksIn } from './othersChanges';
import { allBusinessesOf, type Business, pairsOf, type SceneChange } from './SceneChange';
import type { SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { IPTV_NAME } from './sceneDefaults';

// Two users may choose the same VLAN or the same addresses: the app proposes the same to both. The second one's network
// then gets others.

/** Another VLAN and other addresses for a Wi-Fi, wired network or television. `keyId`: its id in the plan. */
export type FreePlace = Pick<Business, 'keyId' | 'vlan' | 'ipRange'>;

/** What the page knows. `shownVlans`: the VLANs when it opened. `wanVlanList`: those of the Internet lines. */
export type Surroundings = { shownVlans: SceneVlanDhcpConf[]; wanVlanList?: { vlanId: number }[] };

/** Whether a VLAN is still that of the same network. It keeps its MAC if the network is renamed. */
const isSameVlan = (vlan: SceneVlanDhcpConf, oldVlan: SceneVlanDhcpConf) => {
  if (`${vlan.vlanId}` !== `${oldVlan.vlanId}`) return false;
  const haveMacs = vlan.vuxLanMac && oldVlan.vuxLanMac;
  return haveMacs ? vlan.vuxLanMac === oldVlan.vuxLanMac : vlan.desc === oldVlan.desc;
};

/**
 * Returns the VLANs that other users have taken since the page opened: new ones, and numbers that something else has
 * got. `shownVlans`: the VLANs when the page opened.
 */
const takenVlansIn = (currentVlans: SceneVlanDhcpConf[], shownVlans: SceneVlanDhcpConf[]) =>
  currentVlans.filter((row) => !isDefaultVlan(row.vlanId) && !shownVlans.some((oldRow) => isSameVlan(row, oldRow)));

const hasAddresses = ({ ipRange }: Business, { ipaddr, netMask }: Pick<Business['ipRange'], 'ipaddr' | 'netMask'>) =>
  isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, ipaddr, netMask);

/** Returns what the user has added, or given another VLAN or other addresses, each with its old VLAN. */
const movedBusinessesOf = (change: SceneChange) => {
  const { before, after } = change;
  // Both users may have switched on the same one of the scene.
  const currentIds = [...currentWifisIn(change), ...currentWiredNetworksIn(change)].map(({ keyId }) => keyId);
  return pairsOf(allBusinessesOf(before), allBusinessesOf(after)).flatMap(({ oldBusiness, newBusiness }) => {
    if (!newBusiness || newBusiness.vlan === '1') return [];
    const { vlan, ipRange } = oldBusiness ?? {};
    const isUnmoved = vlan === newBusiness.vlan && ipRange?.ipaddr === newBusiness.ipRange.ipaddr;
    return isUnmoved || (!oldBusiness && currentIds.includes(newBusiness.keyId))
      ? []
      : { business: newBusiness, oldVlan: vlan };
  });
};

type Moved = ReturnType<typeof movedBusinessesOf>[number];

const isIn = ({ business, oldVlan }: Moved, { vlanId, desc }: SceneVlanDhcpConf) =>
  business.vlan === `${vlanId}` && business.vlan !== oldVlan && !(business.key === 'iptv' && desc === IPTV_NAME);

/** Returns the VLANs that another user has taken, and that were free when this user chose them. */
export const contestedVlansOf = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): SceneVlanDhcpConf[] => {
  const movedBusinesses = movedBusinessesOf(change);
  return takenVlansIn(change.current.vlans, shownVlans).filter((row) =>
    movedBusinesses.some((moved) => isIn(moved, row)),
  );
};

const textOf = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

/**
 * Returns a free place for each Wi-Fi, wired network and television whose VLAN or addresses another user has taken since
 * the user chose them, and texts that say so. Both users' television goes into the VLAN that it has now.
 */
export const findFreePlaces = (
  change: SceneChange,
  { shownVlans, wanVlanList }: Surroundings,
): { places: FreePlace[]; texts: string[] } => {
  const { after, current } = change;
  const takenVlans = takenVlansIn(current.vlans, shownVlans);
  const isNewRange = (row: SceneVlanDhcpConf) =>
    !shownVlans.some((oldRow) => isSameVlan(row, oldRow) && rangeOf(row).ipaddr === rangeOf(oldRow).ipaddr);
  const currentTelevision = takenVlans.find(({ desc }) => desc === IPTV_NAME);
  const places: FreePlace[] = [];
  const texts: string[] = [];
  for (const moved of movedBusinessesOf(change)) {
    const { business, oldVlan } = moved;
    const { keyId, vlan, ipRange } = business;
    const name = nameOfBusiness(business);
    if (business.key === 'iptv' && currentTelevision) {
      if (vlan === `${currentTelevision.vlanId}`) continue;
      places.push({ keyId, vlan: `${currentTelevision.vlanId}`, ipRange });
      texts.push(textOf('changedMeanwhile', { name }));
      continue;
    }
    const isVlanTaken = takenVlans.some((row) => isIn(moved, row));
    // It may take the addresses of its old VLAN along.
    const areAddressesTaken = current.vlans.some(
      (row) =>
        !isDefaultVlan(row.vlanId) &&
        `${row.vlanId}` !== oldVlan &&
        isNewRange(row) &&
        hasAddresses(business, rangeOf(row)),
    );
    if (!isVlanTaken && !areAddressesTaken) continue;

    const plannedVlans = [...allBusinessesOf(after), ...places].map((item) => ({
      vlanId: Number(item.vlan),
      desc: '',
    }));
    const plannedNetworks = places.map((place) => ({ ...business, ...place, isOpen: true }) as SceneBusinessItem);
    const freeItem = newItemBeside('lineNet', {
      wirelessList: [...after.wirelessList, ...plannedNetworks],
      lineNetList: after.lineNetList,
      vlans: [...shownVlans, ...current.vlans, ...plannedVlans],
      wanVlanList,
    });
    const newVlan = isVlanTaken ? freeItem.vlan : vlan;
    const freeRange = { ...withMaskOf(freeItem.ipRange, ipRange.netMask), vuMac: ipRange.vuMac };
    const newRange = areAddressesTaken ? freeRange : ipRange;
    places.push({ keyId, vlan: newVlan, ipRange: newRange });
    if (isVlanTaken) texts.push(textOf('vlanReplaced', { vlan, name, newVlan }));
    // With a new VLAN, the user expects new addresses, but no smaller network.
    if (!isVlanTaken || newRange.netMask !== ipRange.netMask) texts.push(textOf('addressesReplaced', { name }));
  }
  return { places, texts };
};
