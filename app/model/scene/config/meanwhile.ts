import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { demandFreeNumber, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import { addressesIn } from '../needs/limitRules';
import { changedLanPortsOf, changedPortsOf, hasLanPort, hasSwitchPort, isUntouched } from './changedPorts';
import { isDefaultVlan } from './cloudVlans';
import { GUEST_WLAN_ID } from './initNewItem';
import { ssidRowOf } from './pushRows';
import { activeItemsOf, allBusinessesOf, pairsOf, type SceneChange } from './SceneChange';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { currentWifisOf, hasOwnItem } from './transNimboConfigToWorkConfig';

// Handles changes that other users have made since the scene's page opened. The user must neither join nor overwrite
// what the page didn't show.

/** Another user has changed a Wi-Fi that the user has changed, too. The page then shows him how it is now. */
export class WifiConflict extends Error {
  constructor(
    message: string | undefined,
    /** The Wi-Fis as the page has to show them. If the message names one, only this one is up to date. */
    readonly currentWifis: SceneBusinessItem[],
  ) {
    super(message);
  }
}

/** Another user has taken a VLAN that the user has chosen. The page then gives him other addresses, too. */
export class VlanConflict extends Error {
  constructor(
    message: string,
    /** The VLANs that the network has now. */
    readonly currentVlans: SceneVlanDhcpConf[],
  ) {
    super(message);
  }
}

/**
 * Another user has replaced a wired network that the user deletes. The page then no longer deletes it, so that the new
 * one stays.
 */
export class ReplacedNetwork extends Error {
  constructor(
    message: string,
    /** The deleted network. */
    readonly oldNetwork: SceneBusinessItem,
  ) {
    super(message);
  }
}

const textOf = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

/**
 * Throws a `VlanConflict` if another user has taken a VLAN that was free when the user chose it. `shownVlans`: the
 * VLANs when the page opened.
 */
const demandFreeVlans = ({ before, after, current }: SceneChange, shownVlans: SceneVlanDhcpConf[]) => {
  const joinedVlans = pairsOf(allBusinessesOf(before), allBusinessesOf(after)).flatMap(
    ({ oldBusiness, newBusiness }) =>
      newBusiness && newBusiness.vlan !== oldBusiness?.vlan ? [Number(newBusiness.vlan)] : [],
  );
  for (const { vlanId, desc } of current.vlans) {
    const isUnseen = !isDefaultVlan(vlanId) && !shownVlans.some((vlan) => vlan.vlanId === vlanId);
    if (isUnseen && joinedVlans.includes(vlanId)) {
      throw new VlanConflict(textOf('vlanTaken', { vlan: vlanId, name: desc }), current.vlans);
    }
  }
};

type ChangedPort = {
  /** The name that users see. */
  name: unknown;
  /** The VLAN that the user gives to the port. */
  vlan: number;
  isIn: (vlan: SceneVlanDhcpConf) => boolean;
};

/** Throws if another user has put a port into another VLAN since the page opened. */
const demandFreePort = (
  { name, vlan, isIn }: ChangedPort,
  currentVlans: SceneVlanDhcpConf[],
  shownVlans: SceneVlanDhcpConf[],
) => {
  const otherVlan = currentVlans.find((row) => row.vlanId !== vlan && !isDefaultVlan(row.vlanId) && isIn(row));
  if (!otherVlan) return;
  const wasThere = shownVlans.some((row) => row.vlanId === otherVlan.vlanId && isIn(row));
  if (!wasThere) throw new Error(textOf('portTaken', { port: name, vlan: otherVlan.vlanId }));
};

/**
 * Throws if the user changes the VLAN of a port that another user has put into a VLAN since the page opened. Checks the
 * ports of the switches, then the gateway's LAN ports. `shownVlans`: the VLANs when the page opened.
 */
const demandFreePorts = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]) => {
  const { after, current } = change;
  for (const device of after.loqDevList) {
    for (const { port, vlan } of changedPortsOf(change, device)) {
      const name = portsOf(device).find((otherPort) => otherPort.port === port)?.order;
      demandFreePort({ name, vlan, isIn: hasSwitchPort(device, port) }, current.vlans, shownVlans);
    }
  }
  for (const { position, vlan } of changedLanPortsOf(change)) {
    const name = `LAN${after.lanPortIdList?.[position] ?? position}`;
    demandFreePort({ name, vlan: Number(vlan), isIn: hasLanPort(position) }, current.vlans, shownVlans);
  }
};

/**
 * Throws if another user has taken a port that the user takes, too, or has deleted or moved a wired network that the user
 * has changed. Throws a `ReplacedNetwork` if another user has replaced one that the user deletes. `shownVlans`: the
 * VLANs when the page opened.
 */
export const demandSameWiredNetworks = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]) => {
  demandFreePorts(change, shownVlans);
  const { before, after, current } = change;
  for (const { oldBusiness, newBusiness } of pairsOf(
    activeItemsOf(before.lineNetList),
    activeItemsOf(after.lineNetList),
  )) {
    if (!oldBusiness) continue;
    const isItsVlan = ({ vlanId }: SceneVlanDhcpConf) => `${vlanId}` === oldBusiness.vlan;
    const currentVlan = current.vlans.find(isItsVlan);
    const isGone = !currentVlan && !!newBusiness && !isUntouched(change, oldBusiness, newBusiness);
    const isReplaced = !!currentVlan && !newBusiness && currentVlan.desc !== shownVlans.find(isItsVlan)?.desc;
    const goneText = textOf('wifiGone', { ssid: oldBusiness.workName });
    if (isReplaced) throw new ReplacedNetwork(goneText, oldBusiness);
    if (isGone) throw new Error(goneText);
  }
};

/**
 * Marks a switch that has left plug-and-play mode since the page opened: another user has given it ports for a wired
 * network.
 */
const withCurrentMode = (
  device: SceneSwitch,
  currentVlans: SceneVlanDhcpConf[],
  shownVlans: SceneVlanDhcpConf[],
): SceneSwitch => {
  const hasWiredNetworkIn = (vlans: SceneVlanDhcpConf[]) =>
    vlans.some(
      ({ vlanId, swPortList }) =>
        !isDefaultVlan(vlanId) && !!swPortList?.some(({ sn, list }) => sn === device.serialNumber && list?.length),
    );
  return hasWiredNetworkIn(currentVlans) && !hasWiredNetworkIn(shownVlans) ? { ...device, loqVlanMode: '1' } : device;
};

/** Throws if a VLAN with new addresses overlaps another one, because another user has used them meanwhile. */
export const demandApart = (currentVlans: SceneVlanDhcpConf[], nextVlans: SceneVlanDhcpConf[]) => {
  const currentSubnets = addressesIn(currentVlans);
  const nextSubnets = [...addressesIn(nextVlans)];
  for (const [vlan, { ipStart, netMask }] of nextSubnets) {
    if (currentSubnets.get(vlan)?.ipStart === ipStart) continue;
    const overlap = nextSubnets.find(
      ([otherVlan, otherSubnet]) =>
        otherVlan !== vlan && isRepeatIPAddress(ipStart, netMask, otherSubnet.ipStart, otherSubnet.netMask),
    );
    if (overlap) throw new Error(textOf('hasSameIp', { vlanId: overlap[0] }));
  }
};

/** The settings of a Wi-Fi that are compared, without its hours. */
const comparedFieldsOf = ({
  ssidName,
  password,
  vlanId,
  wlanId,
}: SceneSsidReq): Pick<SceneSsidReq, 'ssidName' | 'password' | 'vlanId' | 'isGuest'> => ({
  ssidName,
  password: password || '',
  vlanId: vlanId || 1,
  isGuest: wlanId === GUEST_WLAN_ID,
});

/** Whether the user has changed a Wi-Fi, or deleted it. */
const isTouched = (oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) =>
  !newWifi || !CompareTwoObj(ssidRowOf(oldWifi), ssidRowOf(newWifi));

const numberOf = ({ wireCfg }: SceneBusinessItem) => Number(wireCfg.wlanId);

/**
 * Whether another user may have given the number of a Wi-Fi to another one. The main Wi-Fi and that of the guests keep
 * their numbers. `newWifi`: the Wi-Fi with this user's changes, or undefined if he has deleted it.
 */
export const isOtherWifi = (currentSsid: SceneSsidReq, oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) => {
  const hasKnownName = [oldWifi, newWifi].some((wifi) => wifi?.wireCfg.ssidName === currentSsid.ssidName);
  if (hasOwnItem(currentSsid) || hasKnownName) return false;
  // Another Wi-Fi may have the same password and VLAN, and must not be deleted.
  if (!newWifi) return true;
  const { ssidName: _name, ...otherChanges } = changedIn(
    comparedFieldsOf(currentSsid),
    comparedFieldsOf(ssidRowOf(oldWifi)),
  );
  // Otherwise the other user has only renamed it.
  return Object.keys(otherChanges).length > 0;
};

/**
 * Returns a text if another user has changed the same setting of a Wi-Fi, or has given its number to another Wi-Fi. The
 * text has the name that the page will list.
 */
const changeConflictOf = (currentSsid: SceneSsidReq, oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) => {
  const current = comparedFieldsOf(currentSsid);
  const before = comparedFieldsOf(ssidRowOf(oldWifi));
  const after = newWifi && comparedFieldsOf(ssidRowOf(newWifi));
  const changedByOthers = changedIn(current, before);
  const overwrites = Object.entries(after ? changedIn(after, before) : {}).some(
    ([field, value]) => field in changedByOthers && value !== current[field as keyof typeof current],
  );
  if (!overwrites && !isOtherWifi(currentSsid, oldWifi, newWifi)) return undefined;
  const { ssidName: name } = after && !changedByOthers.ssidName ? after : current;
  return textOf('changedMeanwhile', { name });
};

/** A Wi-Fi before and after the user's change. One that he has added or deleted has only one side. */
type WifiPair = { oldBusiness?: SceneBusinessItem; newBusiness?: SceneBusinessItem };

type Conflict = { text: string; wlanId: number };

/**
 * Returns a conflict if another user has changed or deleted a Wi-Fi that the user has changed, too, or has added one
 * with the same name or fixed number as a new one. `seenWifis`: those that the user has seen.
 */
const conflictOf = (
  { oldBusiness: oldWifi, newBusiness: newWifi }: WifiPair,
  seenWifis: SceneBusinessItem[],
  currentSsids: SceneSsidReq[],
): Conflict | undefined => {
  if (oldWifi) {
    if (!isTouched(oldWifi, newWifi)) return undefined;
    const wlanId = numberOf(oldWifi);
    const currentSsid = currentSsids.find((ssid) => ssid.wlanId === wlanId);
    const goneText = newWifi && textOf('wifiGone', { ssid: oldWifi.wireCfg.ssidName });
    const text = currentSsid ? changeConflictOf(currentSsid, oldWifi, newWifi) : goneText;
    return text ? { text, wlanId } : undefined;
  }
  const isSameAsNew = (ssid: SceneSsidReq) => {
    const seenWifi = seenWifis.find((wifi) => numberOf(wifi) === ssid.wlanId);
    const isSeen = seenWifi?.wireCfg.ssidName === ssid.ssidName;
    const hasSameNumber = !seenWifi && hasOwnItem(ssid) && !!newWifi && ssid.wlanId === numberOf(newWifi);
    return hasSameNumber || (!isSeen && ssid.ssidName === newWifi?.wireCfg.ssidName);
  };
  const addedSsid = currentSsids.find(isSameAsNew);
  return addedSsid && { text: textOf('wifiAdded', { name: addedSsid.ssidName }), wlanId: addedSsid.wlanId };
};

/**
 * Runs `settle`, which lays the user's changes over the present Wi-Fis, and returns its result. Throws a `WifiConflict`
 * if that fails, or if another user has changed the same Wi-Fi. If there are several, the next try names the next one.
 */
export const settleWifis = <T>(pairs: WifiPair[], currentWifis: SceneBusinessItem[], settle: () => T): T => {
  const seenWifis = pairs.flatMap(({ oldBusiness }) => oldBusiness ?? []);
  const currentSsids = currentWifis.map(ssidRowOf);
  for (const pair of pairs) {
    const conflict = conflictOf(pair, seenWifis, currentSsids);
    if (!conflict) continue;
    const isNamed = (wifi: SceneBusinessItem) => numberOf(wifi) === conflict.wlanId;
    const otherWifis = seenWifis.filter((wifi) => !isNamed(wifi));
    throw new WifiConflict(conflict.text, [...otherWifis, ...currentWifis.filter(isNamed)]);
  }
  try {
    return settle();
  } catch (error) {
    throw new WifiConflict(reasonOf(error), currentWifis);
  }
};

/** The numbers of Wi-Fis that the network doesn't have yet. */
export const newNumbersOf = (wifis: SceneBusinessItem[], currentSsids: SceneSsidReq[]): number[] =>
  activeItemsOf(wifis)
    .map(numberOf)
    .filter((number) => !currentSsids.some(({ wlanId }) => wlanId === number));

/** Returns the number for a new Wi-Fi: its own, unless another Wi-Fi has it. Throws if no number is free. */
export const numberFor = ({ wireCfg }: SceneBusinessItem, takenNumbers: number[]): number => {
  const wlanId = Number(wireCfg.wlanId);
  return !wlanId || takenNumbers.includes(wlanId) ? demandFreeNumber(takenNumbers, MOST_PLANNED_SSIDS) : wlanId;
};

/** Throws if the network would get too many Wi-Fis, because other users have added some, too. */
export const demandRoom = (oldCount: number, newCount: number) => {
  if (newCount <= Math.max(MOST_PLANNED_SSIDS, oldCount)) return;
  throw new Error(I18n.t('wifi.maxNumber', { number: MOST_PLANNED_SSIDS }));
};

/** Returns the Wi-Fis after the change. New ones get numbers that no other user has taken meanwhile. */
const withFreeNumbers = ({ before, after, current }: SceneChange): SceneBusinessItem[] => {
  const seenWifis = activeItemsOf(before.wirelessList);
  const seenNumbers = seenWifis.map(numberOf);
  const currentSsids = current.gateway.nimboApSsidReqs ?? [];
  const currentNumbers = currentSsids.map(({ wlanId }) => wlanId);
  const unseenSsids = currentSsids.filter(({ wlanId }) => !seenNumbers.includes(wlanId));
  // Another user may have deleted some that are still in the user's list.
  const isGone = ({ keyId }: SceneBusinessItem) =>
    seenWifis.some((wifi) => wifi.keyId === keyId && !currentNumbers.includes(Number(wifi.wireCfg.wlanId)));
  const remainingWifis = activeItemsOf(after.wirelessList).filter((wifi) => !isGone(wifi));
  demandRoom(currentSsids.length, remainingWifis.length + unseenSsids.length);
  const takenNumbers = [...currentNumbers];
  return after.wirelessList.map((wifi): SceneBusinessItem => {
    const isNew = wifi.enable && wifi.isOpen && !seenWifis.some(({ keyId }) => keyId === wifi.keyId);
    if (!isNew) return wifi;
    const wlanId = numberFor(wifi, takenNumbers);
    takenNumbers.push(wlanId);
    return { ...wifi, wireCfg: { ...wifi.wireCfg, wlanId } };
  });
};

/**
 * Returns the change as it can be sent: new Wi-Fis get unused numbers. Throws if it conflicts with another user's
 * change: a `WifiConflict` or a `VlanConflict` if the plan has to change. `shownVlans`: the VLANs when the page opened.
 */
export const settleScene = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): SceneChange => {
  const { before, after, current } = change;
  if (!before.wirelessList.length) {
    // In a new network, the scene replaces everything that the devices came with.
    demandFreeVlans(change, shownVlans);
    return change;
  }
  const wifiPairs = pairsOf(activeItemsOf(before.wirelessList), activeItemsOf(after.wirelessList));
  const currentWifis = currentWifisOf(current, before.wirelessList, [...after.wirelessList, ...after.lineNetList]);
  const wirelessList = settleWifis(wifiPairs, currentWifis, () => withFreeNumbers(change));
  // Comes after the Wi-Fis: the VLAN may be that of a Wi-Fi which the page has to take over.
  demandFreeVlans(change, shownVlans);
  const loqDevList = after.loqDevList.map((device) => withCurrentMode(device, current.vlans, shownVlans));
  return { ...change, after: { ...after, loqDevList, wirelessList } };
};
