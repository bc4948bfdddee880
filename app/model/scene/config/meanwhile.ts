import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { demandFreeNumber, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import { addressesIn } from '../needs/limitRules';
import {
  changedLanPortsOf,
  changedPortsOf,
  hasLanPort,
  hasSwitchPort,
  isUntouched,
  lanPortVlanOf,
  switchPortMarkOf,
  switchPortVlanOf,
} from './changedPorts';
import { isDefaultVlan } from './cloudVlans';
import { nameOfBusiness, staysOnOffer } from './initNewItem';
import { changedSettings, isChanged, isContested, isReplaced } from './mergeBusiness';
import { currentWifisIn, currentWiredNetworksIn, hasNewPorts, withOthersNetworks } from './othersChanges';
import { activeItemsOf, pairsOf, type SceneChange, type SceneView } from './SceneChange';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { contestedVlansOf, type FreePlace } from './takenPlaces';
import { hasOwnItem } from './transNimboConfigToWorkConfig';

// Handles changes that other users have made since the scene's page opened. The user must neither join nor overwrite
// what the page didn't show.

/** Another user has changed what this user has changed, too. The page then takes the present settings over. */
export class PlanConflict extends Error {
  /** What the network has now. Absent if only Wi-Fis or VLANs have to be taken over. */
  current?: SceneChange['current'];
  /** An earlier attempt of the page, which the other user has changed. The plan goes on from there. */
  arrivedPlan?: SceneView & { follow?: () => Promise<void> };
  /** What the networks get whose VLAN or addresses the other user has taken. */
  places?: FreePlace[];
}

/** Another user has changed a Wi-Fi that the user has changed, too. */
export class WifiConflict extends PlanConflict {
  constructor(
    message: string | undefined,
    /** The Wi-Fis that the network has now. */
    readonly currentWifis: SceneBusinessItem[],
  ) {
    super(message);
  }
}

/** Another user has taken a VLAN that the user has chosen. The form then gives him other addresses, too. */
export class VlanConflict extends PlanConflict {
  constructor(
    message: string,
    /** The VLANs that the network has now. */
    readonly currentVlans: SceneVlanDhcpConf[],
  ) {
    super(message);
  }
}

const textOf = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

type ChangedPort = {
  /** The name that users see. */
  name: unknown;
  /** The VLAN that the user gives to the port. */
  vlan: number;
  /** The VLAN that it would have now if only the networks had changed. */
  oldVlan?: string;
  isIn: (vlan: SceneVlanDhcpConf) => boolean;
};

/**
 * Returns a text if another user has put a port into another VLAN since the page opened. `contestedVlans`: those that
 * both users have chosen for different networks.
 */
const portConflictOf = (
  { name, vlan, oldVlan, isIn }: ChangedPort,
  currentVlans: SceneVlanDhcpConf[],
  shownVlans: SceneVlanDhcpConf[],
  contestedVlans: SceneVlanDhcpConf[],
): string[] => {
  const otherVlan = currentVlans.find(
    (row) => (row.vlanId !== vlan || contestedVlans.includes(row)) && !isDefaultVlan(row.vlanId) && isIn(row),
  );
  const wasThere =
    oldVlan === `${otherVlan?.vlanId}` || shownVlans.some((row) => row.vlanId === otherVlan?.vlanId && isIn(row));
  return otherVlan && !wasThere ? [textOf('portTaken', { port: name, vlan: otherVlan.vlanId })] : [];
};

/**
 * Returns a text for each port that the user gives to something, and another user has put into a VLAN since the page
 * opened: first those of the switches, then the gateway's LAN ports. `shownVlans`: the VLANs when the page opened.
 */
const portConflictsOf = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): string[] => {
  const { before, after, current } = change;
  // The others only move to another VLAN with their network.
  const isChosen = (device: SceneSwitch, port: number) =>
    switchPortMarkOf(after, device, port) !== switchPortMarkOf(before, device, port);
  const switchPorts = after.loqDevList.flatMap((device) =>
    changedPortsOf(change, device)
      .filter(({ port }) => isChosen(device, port))
      .map(({ port, vlan }): ChangedPort => {
        const name = portsOf(device).find((otherPort) => otherPort.port === port)?.order;
        return { name, vlan, oldVlan: switchPortVlanOf(before, device, port), isIn: hasSwitchPort(device, port) };
      }),
  );
  const chosenLanPorts = changedLanPortsOf(change).filter(
    ({ position }) => after.vuPortSelected[position] !== before.vuPortSelected[position],
  );
  const lanPorts = chosenLanPorts.map(({ position, vlan }): ChangedPort => {
    const name = `LAN${after.lanPortIdList?.[position] ?? position}`;
    return { name, vlan: Number(vlan), oldVlan: lanPortVlanOf(before, position), isIn: hasLanPort(position) };
  });
  const contestedVlans = contestedVlansOf(change, shownVlans);
  return [...switchPorts, ...lanPorts].flatMap((port) =>
    portConflictOf(port, current.vlans, shownVlans, contestedVlans),
  );
};

/** Returns a text for a Wi-Fi or wired network that another user has deleted. The plan may go on offering it. */
const goneTextFor = (business: SceneBusinessItem) =>
  staysOnOffer(business)
    ? textOf('nowOff', { name: business.workName })
    : textOf('wifiGone', { ssid: nameOfBusiness(business) });

/** Returns a text for each wired network that both users have changed or deleted. */
const wiredConflictsOf = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): string[] => {
  const currentNetworks = currentWiredNetworksIn(change);
  const networkPairs = pairsOf(activeItemsOf(change.before.lineNetList), activeItemsOf(change.after.lineNetList));
  return networkPairs.flatMap(({ oldBusiness, newBusiness }) => {
    const { keyId } = oldBusiness ?? newBusiness ?? {};
    const currentNetwork = currentNetworks.find((network) => network.keyId === keyId);
    const name = currentNetwork?.workName;
    // Both have switched on the same one of the scene.
    if (!oldBusiness) return currentNetwork ? [textOf('wifiAdded', { name })] : [];
    if (newBusiness && isUntouched(change, oldBusiness, newBusiness)) return [];
    if (!newBusiness) {
      const isUnseen =
        currentNetwork &&
        (isChanged(currentNetwork, oldBusiness) ||
          hasNewPorts(oldBusiness, currentNetwork, change.current.vlans, shownVlans));
      return isUnseen ? [textOf('notDeleted', { name })] : [];
    }
    if (!currentNetwork) return [goneTextFor(oldBusiness)];
    if (isReplaced(oldBusiness, newBusiness, currentNetwork)) {
      return [textOf('wifiGone', { ssid: oldBusiness.workName })];
    }
    return isContested(oldBusiness, newBusiness, currentNetwork) ? [textOf('changedMeanwhile', { name })] : [];
  });
};

/**
 * Returns a text for each port that both users have taken, and each wired network that both have changed or deleted.
 * `shownVlans`: the VLANs when the page opened.
 */
export const cableConflictsOf = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): string[] => [
  // A port whose wired network has only moved to another VLAN isn't taken.
  ...portConflictsOf(withOthersNetworks(change), shownVlans),
  ...wiredConflictsOf(change, shownVlans),
];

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

/**
 * Throws a `PlanConflict` if a VLAN with new addresses overlaps another one, because another user has used them
 * meanwhile.
 */
export const demandApart = (currentVlans: SceneVlanDhcpConf[], nextVlans: SceneVlanDhcpConf[]) => {
  const currentSubnets = addressesIn(currentVlans);
  const nextSubnets = [...addressesIn(nextVlans)];
  for (const [vlan, { ipStart, netMask }] of nextSubnets) {
    if (currentSubnets.get(vlan)?.ipStart === ipStart) continue;
    const overlap = nextSubnets.find(
      ([otherVlan, otherSubnet]) =>
        otherVlan !== vlan && isRepeatIPAddress(ipStart, netMask, otherSubnet.ipStart, otherSubnet.netMask),
    );
    if (overlap) throw new PlanConflict(textOf('hasSameIp', { vlanId: overlap[0] }));
  }
};

/** Whether the user has changed a Wi-Fi, or deleted it. */
const isTouched = (oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) => !newWifi || isChanged(newWifi, oldWifi);

const numberOf = ({ wireCfg }: SceneBusinessItem) => Number(wireCfg.wlanId);

/**
 * Returns a text if another user has changed the same setting of a Wi-Fi, or any setting of a deleted one, or has given
 * its number to another Wi-Fi. The text has the name that the page will list.
 */
const changeConflictOf = (currentWifi: SceneBusinessItem, oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) => {
  if (!newWifi) {
    return isChanged(currentWifi, oldWifi) ? textOf('notDeleted', { name: currentWifi.wireCfg.ssidName }) : undefined;
  }
  if (!isContested(oldWifi, newWifi, currentWifi) && !isReplaced(oldWifi, newWifi, currentWifi)) return undefined;
  const isRenamedByOthers = 'name' in changedSettings(currentWifi, oldWifi);
  const { ssidName: name } = (isRenamedByOthers ? currentWifi : newWifi).wireCfg;
  return textOf('changedMeanwhile', { name });
};

/** A Wi-Fi before and after the user's change. One that he has added or deleted has only one side. */
type WifiPair = { oldBusiness?: SceneBusinessItem; newBusiness?: SceneBusinessItem };

/**
 * Returns a text if another user has given a Wi-Fi the name that this user has just given to one of his, or has added
 * one with the fixed number of his new one. `seenWifis`: those that the user has seen.
 */
const additionConflictOf = (
  { oldBusiness: oldWifi, newBusiness: newWifi }: WifiPair,
  seenWifis: SceneBusinessItem[],
  currentWifis: SceneBusinessItem[],
): string | undefined => {
  const newName = newWifi?.wireCfg.ssidName;
  if (!newWifi || newName === oldWifi?.wireCfg.ssidName) return undefined;
  for (const wifi of currentWifis) {
    const isSameNumber = numberOf(wifi) === numberOf(newWifi);
    if (oldWifi && isSameNumber) continue;
    const oldName = seenWifis.find((seenWifi) => numberOf(seenWifi) === numberOf(wifi))?.wireCfg.ssidName;
    const { ssidName: name } = wifi.wireCfg;
    // The plan then has only the other user's.
    const hasFixedNumber = oldName === undefined && isSameNumber && hasOwnItem({ wlanId: numberOf(wifi) });
    if (hasFixedNumber) return textOf('wifiAdded', { name });
    if (name !== newName || name === oldName) continue;
    return oldName === undefined ? textOf('wifiAddedToo', { name }) : textOf('wifiRenamedToo', { name, oldName });
  }
  return undefined;
};

/**
 * Returns a text if another user has changed or deleted a Wi-Fi that the user has changed, too, or has added one
 * with the same name or fixed number. `seenWifis`: those that the user has seen.
 */
const conflictOf = (
  pair: WifiPair,
  seenWifis: SceneBusinessItem[],
  currentWifis: SceneBusinessItem[],
): string | undefined => {
  const { oldBusiness: oldWifi, newBusiness: newWifi } = pair;
  if (oldWifi) {
    if (!isTouched(oldWifi, newWifi)) return undefined;
    const wlanId = numberOf(oldWifi);
    const currentWifi = currentWifis.find((wifi) => numberOf(wifi) === wlanId);
    const goneText = newWifi && goneTextFor(oldWifi);
    const text = currentWifi ? changeConflictOf(currentWifi, oldWifi, newWifi) : goneText;
    if (text) return text;
  }
  return additionConflictOf(pair, seenWifis, currentWifis);
};

/**
 * Runs `settle`, which lays the user's changes over the present Wi-Fis, and returns its result. Throws a `WifiConflict`
 * if that fails, or if another user has changed the same Wi-Fis. It names all of them.
 */
export const settleWifis = <T>(pairs: WifiPair[], currentWifis: SceneBusinessItem[], settle: () => T): T => {
  const seenWifis = pairs.flatMap(({ oldBusiness }) => oldBusiness ?? []);
  const texts = new Set(pairs.flatMap((pair) => conflictOf(pair, seenWifis, currentWifis) ?? []));
  if (texts.size) throw new WifiConflict(sentences(...texts), currentWifis);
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
 * Returns the change as it can be sent: new Wi-Fis get unused numbers. Throws a `WifiConflict` if another user has
 * changed the same Wi-Fis.
 */
export const settleScene = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): SceneChange => {
  const { before, after, current } = change;
  // In a new network, the scene replaces everything that the devices came with.
  if (!before.wirelessList.length) return change;
  const wifiPairs = pairsOf(activeItemsOf(before.wirelessList), activeItemsOf(after.wirelessList));
  const currentWifis = currentWifisIn(change);
  const wirelessList = settleWifis(wifiPairs, currentWifis, () => withFreeNumbers(change));
  const loqDevList = after.loqDevList.map((device) => withCurrentMode(device, current.vlans, shownVlans));
  return { ...change, after: { ...after, loqDevList, wirelessList } };
};
