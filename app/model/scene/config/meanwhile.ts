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

/** Throws if another user has taken a VLAN that was free when the user chose it. `known`: the VLANs when the page opened. */
const demandFreeVlans = ({ before, after, now }: SceneChange, known: SceneVlanDhcpConf[]) => {
  const chosen = pairsOf(allOf(before), allOf(after)).flatMap(({ was, is }) =>
    is && is.vlan !== was?.vlan ? [is] : [],
  );
  for (const { vlanId, desc } of now.vlans) {
    if (isDefaultVlan(vlanId) || known.some((one) => one.vlanId === vlanId)) continue;
    const isTaken = chosen.some(({ vlan }) => Number(vlan) === vlanId);
    if (isTaken) throw new Error(words('vlanTaken', { vlan: vlanId, name: desc }));
  }
};

const hasPort = (sn: string, port: number) => (row: SceneVlanDhcpConf) =>
  !!row.swPortList?.some((one) => one.sn === sn && one.list?.includes(port));

/**
 * Throws if another user has taken a port that the user takes or gives back, has deleted or moved a wired network that the user
 * has changed, or has replaced one that the user deletes. `known`: the VLANs when the page opened.
 */
export const demandSameCables = (change: SceneChange, known: SceneVlanDhcpConf[]) => {
  const { before, after, now } = change;
  const demandFree = (vlan: number, port: unknown, isHere: (row: SceneVlanDhcpConf) => boolean) => {
    const other = now.vlans.find((row) => row.vlanId !== vlan && !isDefaultVlan(row.vlanId) && isHere(row));
    if (!other || known.some((row) => row.vlanId === other.vlanId && isHere(row))) return;
    throw new Error(words('portTaken', { port, vlan: other.vlanId }));
  };
  for (const one of after.loqDevList) {
    for (const { port, vlan } of portsFor(change, one)) {
      const { order } = portsOf(one).find((each) => each.port === port) ?? {};
      demandFree(vlan, order, hasPort(one.serialNumber, port));
    }
  }
  for (const { place, vlan } of lanPortsFor(change)) {
    const name = `LAN${after.lanPortIdList?.[place] ?? place}`;
    demandFree(Number(vlan), name, ({ vuVlanPortList }) => `${vuVlanPortList?.[0]?.port[place]}` === '-1');
  }
  for (const { was, is } of pairsOf(inUse(before.lineNetList), inUse(after.lineNetList))) {
    if (!was) continue;
    const [shown, row] = [known, now.vlans].map((vlans) => vlans.find(({ vlanId }) => `${vlanId}` === was.vlan));
    const isLost = is ? !row && !isUntouched(change, was, is) : !!row && row.desc !== shown?.desc;
    if (isLost) throw new Error(words('wifiGone', { ssid: was.workName }));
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
export const isTouched = (was: SceneBusinessItem, is?: SceneBusinessItem) =>
  !is || !CompareTwoObj(ssidRow(was), ssidRow(is));

/** Throws if another user has changed the same setting of a Wi-Fi, or has given its number to another Wi-Fi. */
export const demandSameWifi = (present: SceneSsidReq, was: SceneBusinessItem, is?: SceneBusinessItem) => {
  if (!isTouched(was, is)) return;
  const [now, shown] = [wifiOf(present), wifiOf(ssidRow(was))];
  const next = is && wifiOf(ssidRow(is));
  if (next) demandUnchanged(shown.ssidName, now, shown, changedIn(next, shown));
  const isOther = ![shown.ssidName, next?.ssidName].includes(now.ssidName) && !hasOwnItem(present);
  if (isOther) throw new Error(words('changedMeanwhile', { name: shown.ssidName }));
};

/**
 * Returns a function that marks switches which have left plug-and-play mode since the page opened: another user has given them
 * ports for a wired network.
 */
const dividedBy = (now: SceneVlanDhcpConf[], known: SceneVlanDhcpConf[]) => {
  const hasCables = (vlans: SceneVlanDhcpConf[], sn: string) =>
    vlans.some(
      ({ vlanId, swPortList }) =>
        !isDefaultVlan(vlanId) && !!swPortList?.some((one) => one.sn === sn && one.list?.length),
    );
  return (one: SceneSwitch): SceneSwitch =>
    hasCables(now, one.serialNumber) && !hasCables(known, one.serialNumber) ? { ...one, loqVlanMode: '1' } : one;
};

/** The numbers of Wi-Fis that the network doesn't have yet. */
export const newNumbersIn = (items: SceneBusinessItem[], present: SceneSsidReq[]): number[] =>
  inUse(items)
    .map(({ wireCfg }) => Number(wireCfg.wlanId))
    .filter((number) => !present.some(({ wlanId }) => wlanId === number));

/**
 * Returns the number for a new Wi-Fi. Throws if another user has added one with the same name, or the same fixed number.
 * `theirs`: the Wi-Fis that the user hasn't seen. `taken`: the numbers of all Wi-Fis.
 */
export const numberFor = (item: SceneBusinessItem, theirs: SceneSsidReq[], taken: number[]): number => {
  const own = ssidRow(item);
  const rival = theirs.find((one) => one.ssidName === own.ssidName || (hasOwnItem(one) && one.wlanId === own.wlanId));
  if (rival) throw new Error(words('wifiTaken', { ssid: rival.ssidName }));
  return taken.includes(own.wlanId) ? freeNumber(taken) : own.wlanId;
};

/**
 * Throws if a VLAN with new addresses overlaps another one, because another user has used them meanwhile. `wanted`:
 * the VLANs after the change.
 */
export const demandApart = (now: SceneVlanDhcpConf[], wanted: SceneVlanDhcpConf[]) => {
  const [before, after] = [addressesIn(now), [...addressesIn(wanted)]];
  for (const [vlan, { ipStart, netMask }] of after) {
    if (before.get(vlan)?.ipStart === ipStart) continue;
    const other = after.find(
      ([one, own]) => one !== vlan && isRepeatIPAddress(ipStart, netMask, own.ipStart, own.netMask),
    );
    if (other) throw new Error(I18n.t('NetSceneSmart.hasSameIp', { vlanId: other[0] }));
  }
};

/**
 * Returns the change as it can be sent: new Wi-Fis get unused numbers. Throws if it conflicts with another user's change.
 * `known`: the VLANs when the page opened.
 */
export const settleScene = (change: SceneChange, known: SceneVlanDhcpConf[]): SceneChange => {
  demandFreeVlans(change, known);
  const { before, after, now } = change;
  // In a new network, the scene replaces everything that the devices came with.
  if (!before.wirelessList.length) return change;
  const present = now.gateway.nimboApSsidReqs ?? [];
  const seen = inUse(before.wirelessList);
  const isOf = (item: SceneBusinessItem) => (one: SceneSsidReq) => one.wlanId === Number(item.wireCfg.wlanId);
  for (const { was, is } of pairsOf(seen, inUse(after.wirelessList))) {
    const found = was && present.find(isOf(was));
    if (found) demandSameWifi(found, was, is);
    else if (was && is && isTouched(was, is)) throw new Error(words('wifiGone', { ssid: was.wireCfg.ssidName }));
  }
  const theirs = present.filter((one) => !seen.some((item) => isOf(item)(one)));
  const taken = present.map(({ wlanId }) => wlanId);
  const numbered = (item: SceneBusinessItem): SceneBusinessItem => {
    if (!item.enable || !item.isOpen || seen.some(({ keyId }) => keyId === item.keyId)) return item;
    const wlanId = numberFor(item, theirs, taken);
    taken.push(wlanId);
    return { ...item, wireCfg: { ...item.wireCfg, wlanId } };
  };
  const loqDevList = after.loqDevList.map(dividedBy(now.vlans, known));
  return { ...change, after: { ...after, loqDevList, wirelessList: after.wirelessList.map(numbered) } };
};
