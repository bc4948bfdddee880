import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { addressesIn } from '../needs/limitRules';
import { allOf, inUse, isUntouched, lanPortsFor, pairsOf, portsFor, type SceneChange } from './buildScenePush';
import { isDefaultVlan } from './cloudVlans';
import { freeNumber, GUESTS } from './initNewItem';
import { ssidRow } from './pushRows';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { hasOwnItem } from './transNimboConfigToWorkConfig';

// What others have made since the scene's page opened: the user neither joins nor overwrites what he has not seen.

const words = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Fails when a colleague has a VLAN by now that the user has chosen while it was free. `known`: those when the page opened. */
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
 * Fails when a colleague has a port by now that the user takes or gives back, has deleted or moved a network of cables that the user
 * has changed, or has another one in the place of that which the user deletes. `known`: the VLANs when the page opened.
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

/** What may be changed of a Wi-Fi, beside its times. */
const wifiOf = ({ ssidName, password, vlanId, wlanId }: SceneSsidReq) => ({
  ssidName,
  password: password || '',
  vlanId: vlanId || 1,
  isGuest: wlanId === GUESTS,
});

/** Whether the user has changed a Wi-Fi, or deleted it. */
export const isTouched = (was: SceneBusinessItem, is?: SceneBusinessItem) =>
  !is || !CompareTwoObj(ssidRow(was), ssidRow(is));

/** Fails when a colleague has changed the same of a Wi-Fi, or made another one of its number. */
export const demandSameWifi = (present: SceneSsidReq, was: SceneBusinessItem, is?: SceneBusinessItem) => {
  if (!isTouched(was, is)) return;
  const [now, shown] = [wifiOf(present), wifiOf(ssidRow(was))];
  const next = is && wifiOf(ssidRow(is));
  if (next) demandUnchanged(shown.ssidName, now, shown, changedIn(next, shown));
  const isOther = ![shown.ssidName, next?.ssidName].includes(now.ssidName) && !hasOwnItem(present);
  if (isOther) throw new Error(words('changedMeanwhile', { name: shown.ssidName }));
};

/** A switch passes everything on until it gets ports for cables. Since the page opened a colleague may have given it some. */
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

/** The number of a new Wi-Fi. `theirs`: those that the user has not seen; `taken`: the numbers of all. */
export const numberFor = (item: SceneBusinessItem, theirs: SceneSsidReq[], taken: number[]): number => {
  const own = ssidRow(item);
  const rival = theirs.find((one) => one.ssidName === own.ssidName || (hasOwnItem(one) && one.wlanId === own.wlanId));
  if (rival) throw new Error(words('wifiTaken', { ssid: rival.ssidName }));
  return taken.includes(own.wlanId) ? freeNumber(taken) : own.wlanId;
};

/** A colleague may have given a VLAN addresses since that the user gives to another one. `wanted`: the VLANs as they are to be. */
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
 * The change as it can be sent: new Wi-Fis have numbers that nobody has by now. Fails where a colleague was quicker. `known`: the
 * VLANs when the page opened.
 */
export const settleScene = (change: SceneChange, known: SceneVlanDhcpConf[]): SceneChange => {
  demandFreeVlans(change, known);
  const { before, after, now } = change;
  // Over what the devices of a new network came with everything is sent.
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
