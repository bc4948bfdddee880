import { CompareTwoObj } from '#/core/helpers/data';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { cacuVlanList, checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { MAX_VLANS, type NetworkType } from '#/model/scene/config/getNetworkType';
import { hiddenWiredNetworksOf } from '#/model/scene/config/hiddenWiredNetworks';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import {
  activeItemsOf,
  allBusinessesOf,
  type Business,
  IPTV_MARK,
  type SceneView,
  wiredNetworksAndTelevisionOf,
} from '#/model/scene/config/SceneChange';
import { portMarkOf, portsOf } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { checkUnusedVlan } from '#/model/scene/smart/checks';
import { MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import { defaultVlanOf, oldBusinessOf, type SceneState } from './sceneState';

// Checks whether what the user has set up can be applied.

/** Counts the VLANs besides the default one. Businesses may share them. */
const countVlans = ({ wirelessList, lineNetList, applicationList }: SceneView) =>
  new Set(cacuVlanList(wirelessList, lineNetList, applicationList)).size;

/** Tells whether the network can have another Wi-Fi or wired network. */
export const hasRoom = (
  scene: SceneState,
  networkType: NetworkType = 'ovra',
  workType: SceneBusinessItem['workType'],
): boolean => {
  if (countVlans(scene) >= MAX_VLANS[networkType]) return false;
  if (workType === 'lineNet') return scene.canAddLineNet;
  return scene.canAddSsid && activeItemsOf(scene.wirelessList).length < MOST_PLANNED_SSIDS;
};

const isUnchanged = (scene: SceneState, item: SceneBusinessItem) => {
  const oldBusiness = oldBusinessOf(scene, item);
  return !!oldBusiness && CompareTwoObj(oldBusiness, item);
};

/** Tells whether devices get other addresses than before. */
export const changesAddresses = (scene: SceneState): boolean => {
  const signatureOf = ({ keyId, vlan, ipRange }: SceneBusinessItem) => {
    // In the default VLAN, the addresses of the form don't count.
    const addresses = `${vlan}` !== '1' && [ipRange.ipaddr, ipRange.netMask, ipRange.ipNum];
    return JSON.stringify([keyId, `${vlan}`, addresses]);
  };
  const signaturesOf = ({ wirelessList, lineNetList }: SceneView) =>
    activeItemsOf([...wirelessList, ...lineNetList]).map(signatureOf);
  const signaturesBefore = signaturesOf(scene.before);
  return signaturesOf(scene).some((signature) => !signaturesBefore.includes(signature));
};

/**
 * Returns two Wi-Fis or wired networks that the user has put into the same VLAN, or undefined. Those that have shared one
 * before may stay there.
 */
const findJoinedBusinesses = (scene: SceneState) => {
  const oldVlans = new Map(allBusinessesOf(scene.before).map(({ keyId, vlan }) => [keyId, vlan]));
  const hasMoved = ({ keyId, vlan }: Pick<SceneBusinessItem, 'keyId' | 'vlan'>) => oldVlans.get(keyId) !== vlan;
  const businesses = allBusinessesOf(scene).filter(({ vlan }) => vlan !== '1');
  for (const [index, business] of businesses.entries()) {
    for (const otherBusiness of businesses.slice(index + 1)) {
      const isSameVlan = business.vlan === otherBusiness.vlan;
      if (isSameVlan && (hasMoved(business) || hasMoved(otherBusiness))) return { business, otherBusiness };
    }
  }
  return undefined;
};

/**
 * Returns why a Wi-Fi or wired network conflicts with the others, or undefined. `unlistedVlans`: VLANs that none of
 * them has.
 */
const conflictOf = (
  scene: SceneState,
  business: SceneBusinessItem,
  otherBusinesses: SceneBusinessItem[],
  unlistedVlans: SceneState['networkVlanDhcpList'],
): string | undefined => {
  const { vlan, ipRange } = business;
  const workName = nameOfBusiness(business);
  const oldBusiness = oldBusinessOf(scene, business);
  const hasNewAddresses = vlan !== '1' && !keepsAddresses(business, oldBusiness);

  // Addresses that the network had before may stay, even if they overlap those of an unlisted VLAN.
  const vlanCheck = checkUnusedVlan(business, hasNewAddresses ? unlistedVlans : []);
  if (vlanCheck.code) return labelled(workName, vlanCheck.msg);

  const { gwSviIpAddr = '', gwSviMask = '', dhcpPoolEnable } = defaultVlanOf(scene) ?? {};
  const overlapsDefault = isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, gwSviIpAddr, gwSviMask);
  if (dhcpPoolEnable && hasNewAddresses && overlapsDefault) {
    return I18n.t('pageSceneConfig.hasRepeatWithDefault', { workName });
  }

  const options = { canSameVlan: true, canSetVlan1: true, wanVlanList: scene.wanVlanList, oldBusiness };
  const { success, msg } = checkItemParams(business, otherBusinesses, options);
  return success ? undefined : labelled(workName, msg);
};

/**
 * Checks the Wi-Fis and wired networks ("businesses") that the user has changed. Returns what is wrong with the first
 * one that conflicts with another or with a VLAN of the network, or undefined if none does.
 */
const businessProblemOf = (scene: SceneState): string | undefined => {
  // Businesses that are off are not sent, so their proposed addresses may be in use.
  const businesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]);
  // The page doesn't show wired networks that share a VLAN with a Wi-Fi. Messages name them by their VLAN.
  const hiddenWiredNetworks = hiddenWiredNetworksOf(scene.before, scene.networkVlanDhcpList).map((business) => ({
    ...business,
    workName: `VLAN ${business.vlan}`,
  }));
  const listedVlans = [...allBusinessesOf(scene.before), ...hiddenWiredNetworks].map(({ vlan }) => vlan);
  const unlistedVlans = scene.networkVlanDhcpList.filter(
    ({ vlanId }) => !isDefaultVlan(vlanId) && !listedVlans.includes(`${vlanId}`),
  );

  // Conflicts that the network already had don't stop the user.
  for (const business of businesses.filter((item) => !isUnchanged(scene, item))) {
    const otherBusinesses = [...businesses.filter((item) => item !== business), ...hiddenWiredNetworks];
    const conflict = conflictOf(scene, business, otherBusinesses, unlistedVlans);
    if (conflict) return conflict;
  }
  return undefined;
};

/** Returns a text if a new wired network or television has no port: another user may just have taken it. */
export const portProblemOf = (scene: SceneState): string | undefined => {
  const { before, loqDevList, vuPortSelected } = scene;
  const marks = [...loqDevList.flatMap(portsOf).map(({ portSelectStatus }) => portSelectStatus), ...vuPortSelected];
  const hasPort = (business: Business) =>
    marks.includes(portMarkOf(business)) || (business.key === 'iptv' && vuPortSelected.includes(IPTV_MARK));
  const oldIds = wiredNetworksAndTelevisionOf(before).map(({ keyId }) => keyId);
  const business = wiredNetworksAndTelevisionOf(scene).find((item) => !oldIds.includes(item.keyId) && !hasPort(item));
  return business && labelled(business.workName, I18n.t('pageSceneLineNetItem.atLeastOnePort'));
};

/**
 * Returns why the user's settings can't be applied: too many VLANs or Wi-Fis, two networks that he has put into one
 * VLAN, no Wi-Fi left, or conflicting addresses. Returns undefined if they can be applied.
 */
export const problemOf = (scene: SceneState, networkType: NetworkType = 'ovra'): string | undefined => {
  const maxVlans = Math.max(MAX_VLANS[networkType], countVlans(scene.before));
  if (countVlans(scene) > maxVlans) return I18n.t('pageSceneConfig.vlanOutOfRange');

  const wifiCount = activeItemsOf(scene.wirelessList).length;
  const oldWifiCount = activeItemsOf(scene.before.wirelessList).length;
  if (wifiCount > Math.max(MOST_PLANNED_SSIDS, oldWifiCount)) {
    return I18n.t('wifi.maxNumber', { number: MOST_PLANNED_SSIDS });
  }

  const joined = findJoinedBusinesses(scene);
  if (joined) {
    const { business, otherBusiness } = joined;
    const names = { name: nameOfBusiness(business), other: nameOfBusiness(otherBusiness), vlan: business.vlan };
    return I18n.t('pageSceneConfig.vlanIdCannotRepeated', names);
  }
  // Without any Wi-Fi in the scene, the devices would keep theirs.
  if (oldWifiCount && !wifiCount) return I18n.t('netInfo.deleteAllNetTip');
  return businessProblemOf(scene);
};
