import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { demandFreeNumber, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import { addressesIn } from '../needs/limitRules';
import { changedLanPortsOf, changedPortsOf, isUntouched } from './changedPorts';
import { isDefaultVlan } from './cloudVlans';
import { GUEST_WLAN_ID } from './initNewItem';
import { ssidRowOf } from './pushRows';
import { activeItemsOf, allBusinessesOf, pairsOf, type SceneChange } from './SceneChange';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { hasOwnItem } from './transNimboConfigToWorkConfig';

// Handles changes that other users have made since the scene's page opened. The user must neither join nor overwrite
// what the page didn't show.

const textOf = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

/**
 * Throws if another user has taken a VLAN that was free when the user chose it. `shownVlans`: the VLANs when the page
 * opened.
 */
const demandFreeVlans = ({ before, after, current }: SceneChange, shownVlans: SceneVlanDhcpConf[]) => {
  const joinedVlans = pairsOf(allBusinessesOf(before), allBusinessesOf(after)).flatMap(
    ({ oldBusiness, newBusiness }) =>
      newBusiness && newBusiness.vlan !== oldBusiness?.vlan ? [Number(newBusiness.vlan)] : [],
  );
  for (const { vlanId, desc } of current.vlans) {
    const isUnseen = !isDefaultVlan(vlanId) && !shownVlans.some((vlan) => vlan.vlanId === vlanId);
    if (isUnseen && joinedVlans.includes(vlanId)) throw new Error(textOf('vlanTaken', { vlan: vlanId, name: desc }));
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
      const isIn = ({ swPortList }: SceneVlanDhcpConf) =>
        !!swPortList?.some(({ sn, list }) => sn === device.serialNumber && list?.includes(port));
      demandFreePort({ name, vlan, isIn }, current.vlans, shownVlans);
    }
  }
  for (const { position, vlan } of changedLanPortsOf(change)) {
    const name = `LAN${after.lanPortIdList?.[position] ?? position}`;
    // The gateway marks the ports in a VLAN with -1.
    const isIn = ({ vuVlanPortList }: SceneVlanDhcpConf) => `${vuVlanPortList?.[0]?.port[position]}` === '-1';
    demandFreePort({ name, vlan: Number(vlan), isIn }, current.vlans, shownVlans);
  }
};

/**
 * Throws if another user has taken a port that the user takes or gives back, has deleted or moved a wired network that
 * the user has changed, or has replaced one that the user deletes. `shownVlans`: the VLANs when the page opened.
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
    if (isGone || isReplaced) throw new Error(textOf('wifiGone', { ssid: oldBusiness.workName }));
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
export const isTouched = (oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) =>
  !newWifi || !CompareTwoObj(ssidRowOf(oldWifi), ssidRowOf(newWifi));

/** Throws if another user has changed the same setting of a Wi-Fi, or has given its number to another Wi-Fi. */
export const demandSameWifi = (currentSsid: SceneSsidReq, oldWifi: SceneBusinessItem, newWifi?: SceneBusinessItem) => {
  if (!isTouched(oldWifi, newWifi)) return;
  const current = comparedFieldsOf(currentSsid);
  const before = comparedFieldsOf(ssidRowOf(oldWifi));
  const after = newWifi && comparedFieldsOf(ssidRowOf(newWifi));
  if (after) demandUnchanged(before.ssidName, current, before, changedIn(after, before));
  const hasItsName = [before.ssidName, after?.ssidName].includes(current.ssidName);
  if (!hasItsName && !hasOwnItem(currentSsid)) throw new Error(textOf('changedMeanwhile', { name: before.ssidName }));
};

/** Throws if another user has changed or deleted a Wi-Fi that the user has changed. */
const demandSameWifis = ({ before, after, current }: SceneChange) => {
  const wifiPairs = pairsOf(activeItemsOf(before.wirelessList), activeItemsOf(after.wirelessList));
  for (const { oldBusiness: oldWifi, newBusiness: newWifi } of wifiPairs) {
    if (!oldWifi) continue;
    const number = Number(oldWifi.wireCfg.wlanId);
    const currentSsid = current.gateway.nimboApSsidReqs?.find(({ wlanId }) => wlanId === number);
    if (currentSsid) demandSameWifi(currentSsid, oldWifi, newWifi);
    else if (newWifi && isTouched(oldWifi, newWifi))
      throw new Error(textOf('wifiGone', { ssid: oldWifi.wireCfg.ssidName }));
  }
};

/** The numbers of Wi-Fis that the network doesn't have yet. */
export const newNumbersOf = (wifis: SceneBusinessItem[], currentSsids: SceneSsidReq[]): number[] =>
  activeItemsOf(wifis)
    .map(({ wireCfg }) => Number(wireCfg.wlanId))
    .filter((number) => !currentSsids.some(({ wlanId }) => wlanId === number));

/**
 * Returns the number for a new Wi-Fi. Throws if another user has added one with the same name, or the same fixed
 * number. `unseenSsids`: the Wi-Fis that the user hasn't seen. `takenNumbers`: those of all Wi-Fis.
 */
export const numberFor = (wifi: SceneBusinessItem, unseenSsids: SceneSsidReq[], takenNumbers: number[]): number => {
  const { ssidName, wlanId } = ssidRowOf(wifi);
  const clashingSsid = unseenSsids.find(
    (ssid) => ssid.ssidName === ssidName || (hasOwnItem(ssid) && ssid.wlanId === wlanId),
  );
  if (clashingSsid) throw new Error(textOf('wifiTaken', { ssid: clashingSsid.ssidName }));
  return takenNumbers.includes(wlanId) ? demandFreeNumber(takenNumbers, MOST_PLANNED_SSIDS) : wlanId;
};

/** Throws if the network would get too many Wi-Fis, because other users have added some, too. */
export const demandRoom = (oldCount: number, newCount: number) => {
  if (newCount <= Math.max(MOST_PLANNED_SSIDS, oldCount)) return;
  throw new Error(I18n.t('wifi.maxNumber', { number: MOST_PLANNED_SSIDS }));
};

/** Returns the Wi-Fis after the change. New ones get numbers that no other user has taken meanwhile. */
const withFreeNumbers = ({ before, after, current }: SceneChange): SceneBusinessItem[] => {
  const seenWifis = activeItemsOf(before.wirelessList);
  const seenNumbers = seenWifis.map(({ wireCfg }) => Number(wireCfg.wlanId));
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
    const wlanId = numberFor(wifi, unseenSsids, takenNumbers);
    takenNumbers.push(wlanId);
    return { ...wifi, wireCfg: { ...wifi.wireCfg, wlanId } };
  });
};

/**
 * Returns the change as it can be sent: new Wi-Fis get unused numbers. Throws if it conflicts with another user's
 * change. `shownVlans`: the VLANs when the page opened.
 */
export const settleScene = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): SceneChange => {
  demandFreeVlans(change, shownVlans);
  const { before, after, current } = change;
  // In a new network, the scene replaces everything that the devices came with.
  if (!before.wirelessList.length) return change;
  demandSameWifis(change);
  const wirelessList = withFreeNumbers(change);
  const loqDevList = after.loqDevList.map((device) => withCurrentMode(device, current.vlans, shownVlans));
  return { ...change, after: { ...after, loqDevList, wirelessList } };
};
