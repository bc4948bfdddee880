import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { addressesIn } from '../needs/limitRules';
import { allOf, inUse, isUntouched, lanPortsFor, pairsOf, portsFor, type SceneChange } from './buildScenePush';
import { isDefaultVlan } from './cloudVlans';
import { freeNumber, GUEST_WLAN_ID } from './initNewItem';
import { ssidRow } from './pushRows';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { hasOwnItem } from './transNimboConfigToWorkConfig';

// Handles changes that other users have made since the scene's page opened. The user must neither join nor overwrite
// what the page didn't show.

const words = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Throws if another user has taken a VLAN that was free when the user chose it. `knownVlanRecords`: the VLANs when the page opened. */
const demandFreeVlans = ({ before, after, current }: SceneChange, knownVlanRecords: SceneVlanDhcpConf[]) => {
  const chosenBusinesses = pairsOf(allOf(before), allOf(after)).flatMap(({ oldBusiness, newBusiness }) =>
    newBusiness && newBusiness.vlan !== oldBusiness?.vlan ? [newBusiness] : [],
  );
  for (const { vlanId, desc } of current.vlans) {
    if (isDefaultVlan(vlanId) || knownVlanRecords.some((vlanRecord) => vlanRecord.vlanId === vlanId)) continue;
    const isTaken = chosenBusinesses.some(({ vlan }) => Number(vlan) === vlanId);
    if (isTaken) throw new Error(words('vlanTaken', { vlan: vlanId, name: desc }));
  }
};

const hasPort = (sn: string, port: number) => (row: SceneVlanDhcpConf) =>
  !!row.swPortList?.some((one) => one.sn === sn && one.list?.includes(port));

/**
 * Throws if another user has taken a port that the user takes or gives back, has deleted or moved a wired network that the user
 * has changed, or has replaced one that the user deletes. `knownVlanRecords`: the VLANs when the page opened.
 */
export const demandSameCables = (change: SceneChange, knownVlanRecords: SceneVlanDhcpConf[]) => {
  const { before, after, current } = change;
  const demandFree = (vlan: number, port: unknown, isHere: (row: SceneVlanDhcpConf) => boolean) => {
    const otherVlanRecord = current.vlans.find(
      (row) => row.vlanId !== vlan && !isDefaultVlan(row.vlanId) && isHere(row),
    );
    if (!otherVlanRecord || knownVlanRecords.some((row) => row.vlanId === otherVlanRecord.vlanId && isHere(row)))
      return;
    throw new Error(words('portTaken', { port, vlan: otherVlanRecord.vlanId }));
  };
  for (const device of after.loqDevList) {
    for (const { port, vlan } of portsFor(change, device)) {
      const { order } = portsOf(device).find((otherPort) => otherPort.port === port) ?? {};
      demandFree(vlan, order, hasPort(device.serialNumber, port));
    }
  }
  for (const { place, vlan } of lanPortsFor(change)) {
    const name = `LAN${after.lanPortIdList?.[place] ?? place}`;
    demandFree(Number(vlan), name, ({ vuVlanPortList }) => `${vuVlanPortList?.[0]?.port[place]}` === '-1');
  }
  for (const { oldBusiness, newBusiness } of pairsOf(inUse(before.lineNetList), inUse(after.lineNetList))) {
    if (!oldBusiness) continue;
    const [shownVlanRecord, row] = [knownVlanRecords, current.vlans].map((vlans) =>
      vlans.find(({ vlanId }) => `${vlanId}` === oldBusiness.vlan),
    );
    const isLost = newBusiness
      ? !row && !isUntouched(change, oldBusiness, newBusiness)
      : !!row && row.desc !== shownVlanRecord?.desc;
    if (isLost) throw new Error(words('wifiGone', { ssid: oldBusiness.workName }));
  }
};

/** The settings of a Wi-Fi that are compared, without its hours. */
const wifiOf = ({ ssidName, password, vlanId, wlanId }: SceneSsidReq) => ({
  ssidName,
  password: password || '',
  vlanId: vlanId || 1,
  isGuest: wlanId === GUEST_WLAN_ID,
});

/** Whether the user has changed a Wi-Fi, or deleted it. */
export const isTouched = (oldBusiness: SceneBusinessItem, newBusiness?: SceneBusinessItem) =>
  !newBusiness || !CompareTwoObj(ssidRow(oldBusiness), ssidRow(newBusiness));

/** Throws if another user has changed the same setting of a Wi-Fi, or has given its number to another Wi-Fi. */
export const demandSameWifi = (
  currentSsid: SceneSsidReq,
  oldBusiness: SceneBusinessItem,
  newBusiness?: SceneBusinessItem,
) => {
  if (!isTouched(oldBusiness, newBusiness)) return;
  const [current, shown] = [wifiOf(currentSsid), wifiOf(ssidRow(oldBusiness))];
  const next = newBusiness && wifiOf(ssidRow(newBusiness));
  if (next) demandUnchanged(shown.ssidName, current, shown, changedIn(next, shown));
  const isOther = ![shown.ssidName, next?.ssidName].includes(current.ssidName) && !hasOwnItem(currentSsid);
  if (isOther) throw new Error(words('changedMeanwhile', { name: shown.ssidName }));
};

/**
 * Returns a function that marks switches which have left plug-and-play mode since the page opened: another user has given them
 * ports for a wired network.
 */
const dividedBy = (currentVlanRecords: SceneVlanDhcpConf[], knownVlanRecords: SceneVlanDhcpConf[]) => {
  const hasCables = (vlans: SceneVlanDhcpConf[], sn: string) =>
    vlans.some(
      ({ vlanId, swPortList }) =>
        !isDefaultVlan(vlanId) && !!swPortList?.some((one) => one.sn === sn && one.list?.length),
    );
  return (device: SceneSwitch): SceneSwitch =>
    hasCables(currentVlanRecords, device.serialNumber) && !hasCables(knownVlanRecords, device.serialNumber)
      ? { ...device, loqVlanMode: '1' }
      : device;
};

/** The numbers of Wi-Fis that the network doesn't have yet. */
export const newNumbersIn = (items: SceneBusinessItem[], currentSsids: SceneSsidReq[]): number[] =>
  inUse(items)
    .map(({ wireCfg }) => Number(wireCfg.wlanId))
    .filter((number) => !currentSsids.some(({ wlanId }) => wlanId === number));

/**
 * Returns the number for a new Wi-Fi. Throws if another user has added one with the same name, or the same fixed number.
 * `theirs`: the Wi-Fis that the user hasn't seen. `taken`: the numbers of all Wi-Fis.
 */
export const numberFor = (item: SceneBusinessItem, theirs: SceneSsidReq[], taken: number[]): number => {
  const wantedSsid = ssidRow(item);
  const rival = theirs.find(
    (ssid) => ssid.ssidName === wantedSsid.ssidName || (hasOwnItem(ssid) && ssid.wlanId === wantedSsid.wlanId),
  );
  if (rival) throw new Error(words('wifiTaken', { ssid: rival.ssidName }));
  return taken.includes(wantedSsid.wlanId) ? freeNumber(taken) : wantedSsid.wlanId;
};

/**
 * Throws if a VLAN with new addresses overlaps another one, because another user has used them meanwhile. `wantedVlanRecords`:
 * the VLANs after the change.
 */
export const demandApart = (currentVlanRecords: SceneVlanDhcpConf[], wantedVlanRecords: SceneVlanDhcpConf[]) => {
  const [before, after] = [addressesIn(currentVlanRecords), [...addressesIn(wantedVlanRecords)]];
  for (const [vlan, { ipStart, netMask }] of after) {
    if (before.get(vlan)?.ipStart === ipStart) continue;
    const other = after.find(
      ([one, otherSubnet]) =>
        one !== vlan && isRepeatIPAddress(ipStart, netMask, otherSubnet.ipStart, otherSubnet.netMask),
    );
    if (other) throw new Error(I18n.t('NetSceneSmart.hasSameIp', { vlanId: other[0] }));
  }
};

/**
 * Returns the change as it can be sent: new Wi-Fis get unused numbers. Throws if it conflicts with another user's change.
 * `knownVlanRecords`: the VLANs when the page opened.
 */
export const settleScene = (change: SceneChange, knownVlanRecords: SceneVlanDhcpConf[]): SceneChange => {
  demandFreeVlans(change, knownVlanRecords);
  const { before, after, current } = change;
  // In a new network, the scene replaces everything that the devices came with.
  if (!before.wirelessList.length) return change;
  const currentSsids = current.gateway.nimboApSsidReqs ?? [];
  const seenBusinesses = inUse(before.wirelessList);
  const isOf = (item: SceneBusinessItem) => (ssid: SceneSsidReq) => ssid.wlanId === Number(item.wireCfg.wlanId);
  for (const { oldBusiness, newBusiness } of pairsOf(seenBusinesses, inUse(after.wirelessList))) {
    const foundSsid = oldBusiness && currentSsids.find(isOf(oldBusiness));
    if (foundSsid) demandSameWifi(foundSsid, oldBusiness, newBusiness);
    else if (oldBusiness && newBusiness && isTouched(oldBusiness, newBusiness))
      throw new Error(words('wifiGone', { ssid: oldBusiness.wireCfg.ssidName }));
  }
  const theirs = currentSsids.filter((ssid) => !seenBusinesses.some((item) => isOf(item)(ssid)));
  const taken = currentSsids.map(({ wlanId }) => wlanId);
  const numbered = (item: SceneBusinessItem): SceneBusinessItem => {
    if (!item.enable || !item.isOpen || seenBusinesses.some(({ keyId }) => keyId === item.keyId)) return item;
    const wlanId = numberFor(item, theirs, taken);
    taken.push(wlanId);
    return { ...item, wireCfg: { ...item.wireCfg, wlanId } };
  };
  const loqDevList = after.loqDevList.map(dividedBy(current.vlans, knownVlanRecords));
  return { ...change, after: { ...after, loqDevList, wirelessList: after.wirelessList.map(numbered) } };
};
