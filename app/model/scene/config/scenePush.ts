import { CompareTwoObj } from '#/core/helpers/data';
import { flowRow, freePort, iptvVlan, ssidRow, takenPort, vlanRow } from './pushRows';
import type { SceneDeviceConfig, ScenePortConfReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE, markOf, portsOf, type ScenePort, type SceneSwitch } from './SceneSwitch';
import type { FlowItem, IptvItem, SceneApplicationItem, SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';
import { INNER_VLAN } from './sceneDefaults';

// What is sent when a scene is applied: what the devices have at that moment, with the user's changes laid over it. Whatever
// he didn't touch goes back as it was read, to the last address.

/** The mark of television on a gateway's port. */
export const IPTV_MARK = 2;

/** A VLAN of the gateway, with a mark for each LAN port: "-1" untagged, "1" tagged, "0" no member. */
type GatewayVlan = { vlan: number | string; port: (string | number)[] };

/** A scene as its page holds it. */
export type SceneView = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> & {
  /** Switches, with the marks of the businesses on their ports. */
  loqDevList: SceneSwitch[];
  /** The same for the gateway's LAN ports. Empty where a router divides none. */
  vuPortSelected: number[];
};

export type SceneChange = {
  /** As the page began, and as the user has left it. */
  before: SceneView;
  after: SceneView;
  /** What the devices have, read just now. */
  now: { gateway: SceneDeviceConfig; switches: SceneDeviceConfig[]; vlans: SceneVlanDhcpConf[]; ports: GatewayVlan[] };
};

type Business = SceneBusinessItem | IptvItem;

const inUse = <T extends { enable: boolean; isOpen: boolean }>(items: T[]) =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

const isDefault = (vlan: number | string) => [1, INNER_VLAN].includes(Number(vlan));

const applicationOf = <K extends SceneApplicationItem['key']>({ applicationList }: SceneView, key: K) =>
  applicationList.find((item): item is Extract<SceneApplicationItem, { key: K }> => item.key === key && item.enable);

const televisionOf = (view: SceneView): IptvItem[] => {
  const item = applicationOf(view, 'iptv');
  return item?.isOpen ? [item] : [];
};
const businessesOf = (view: SceneView): SceneBusinessItem[] => inUse([...view.wirelessList, ...view.lineNetList]);
const allOf = (view: SceneView): Business[] => [...businessesOf(view), ...televisionOf(view)];

const same = <T extends object>(one: T | undefined, other: T | undefined, ...fields: (keyof T)[]) =>
  !!one && !!other && fields.every((field) => CompareTwoObj({ it: one[field] }, { it: other[field] }));

/** Each business as it was and as it is; one that was or is off has only one side. */
const pairsOf = <T extends Business>(before: T[], after: T[]): { was?: T; is?: T }[] => {
  const find = (list: T[], { keyId }: T) => list.find((one) => one.keyId === keyId);
  return [
    ...after.map((is) => ({ was: find(before, is), is })),
    ...before.filter((was) => !find(after, was)).map((was) => ({ was })),
  ];
};

const ssidsFor = ({ before, after, now }: SceneChange) => {
  let rows = now.gateway.nimboApSsidReqs ?? [];
  for (const { was, is } of pairsOf(inUse(before.wirelessList), inUse(after.wirelessList))) {
    if (same(was, is, 'wireCfg', 'vlan', 'tmngt')) continue;
    const numbers = [was, is].map((item) => Number(item?.wireCfg.wlanId));
    const at = rows.findIndex(({ wlanId }) => numbers.includes(wlanId));
    const others = rows.filter(({ wlanId }) => !numbers.includes(wlanId));
    rows = is ? others.toSpliced(at < 0 ? others.length : at, 0, { ...rows[at], ...ssidRow(is) }) : others;
  }
  return rows;
};

const vlansFor = (change: SceneChange, ssids: { vlanId?: number }[]): SceneVlanDhcpConf[] => {
  const { before, after, now } = change;
  const used = new Set([...allOf(after).map(({ vlan }) => Number(vlan)), ...ssids.map(({ vlanId }) => vlanId)]);
  const left = allOf(before).map(({ vlan }) => Number(vlan));
  let rows = now.vlans.filter(({ vlanId }) => !isDefault(vlanId) && (used.has(vlanId) || !left.includes(vlanId)));
  for (const { was, is } of pairsOf(allOf(before), allOf(after))) {
    if (!is || isDefault(is.vlan)) continue;
    const vlanId = Number(is.vlan);
    const row = rows.find((one) => one.vlanId === vlanId);
    if (row && same(was, is, 'vlan', 'ipRange', 'workName')) {
      const isMoved =
        is.key !== 'iptv' &&
        was &&
        !same(was as SceneBusinessItem, is as SceneBusinessItem, 'dhcpPosition', 'dhcpPoolSn');
      if (!isMoved) continue;
    }
    const made = is.key === 'iptv' ? iptvVlan(is as IptvItem, now.gateway.sn) : vlanRow(is as SceneBusinessItem);
    // Another business of the same VLAN, or a new name, changes none of its addresses.
    const keepsRange = row && (!was || same(was, is, 'vlan', 'ipRange'));
    const next = keepsRange ? { ...row, desc: is.workName } : { ...made, ...(row?.gwDns && { gwDns: row.gwDns }) };
    rows = [...rows.filter((one) => one !== row), next];
  }
  return rows;
};

const reachFor = ({ before, after, now }: SceneChange): SceneDeviceConfig['vlanAclConf'] => {
  const listFor = (list: number[] = [], field: 'canGotoExtNet' | 'canGotoOtherLan') => {
    const refused = new Set(list);
    for (const { was, is } of pairsOf(businessesOf(before), businessesOf(after))) {
      if (same(was, is, 'vlan', field)) continue;
      if (was && !was[field]) refused.delete(Number(was.vlan));
      if (is && !is[field]) refused.add(Number(is.vlan));
    }
    return [...refused];
  };
  const { rejectWanVlanIds, rejectLanVlanIds } = now.gateway.vlanAclConf ?? {};
  return {
    rejectWanVlanIds: listFor(rejectWanVlanIds, 'canGotoExtNet'),
    rejectLanVlanIds: listFor(rejectLanVlanIds, 'canGotoOtherLan'),
  };
};

const poolOf = (rows: SceneVlanDhcpConf[], vlan: string) => {
  const row = rows.find(({ vlanId }) => (vlan === '1' ? isDefault(vlanId) : `${vlanId}` === vlan));
  return row && { first: row.gwDhcpIpStart || row.swDhcpIpStart || '', last: row.gwDhcpIpEnd || row.swDhcpIpEnd || '' };
};

const limitsFor = ({ before, after, now }: SceneChange, vlans: SceneVlanDhcpConf[]) => {
  let rows = now.gateway.gwFlowIpPolicyReq ?? [];
  for (const { was, is } of pairsOf(businessesOf(before), businessesOf(after))) {
    // The default network's addresses are nobody's here.
    if (same(was, is, 'vlan', 'flowCfg') && (is?.vlan === '1' || same(was, is, 'ipRange'))) continue;
    const old = was && poolOf(now.vlans, was.vlan)?.first;
    const pool = is && poolOf([...vlans, ...now.vlans], is.vlan);
    rows = rows.filter(({ ipStart }) => ipStart !== old && ipStart !== pool?.first);
    if (is?.flowCfg.isLimit && is.flowCfg.enable) rows = [...rows, flowRow(is, pool)];
  }
  return rows;
};

const bandwidthFor = ({ before, after, now }: SceneChange) => {
  const [was, is] = [applicationOf(before, 'flowCtrl'), applicationOf(after, 'flowCtrl')];
  const rates = ({ flowCfg }: FlowItem) => [flowCfg.totalUp, flowCfg.totalDown].map((rate) => Number(rate) * 1000);
  if (!is || (was && was.isOpen === is.isOpen && CompareTwoObj(rates(was), rates(is))))
    return now.gateway.gwAuthFlowPolicyReq;
  const [upwidth = 0, downwidth = 0] = rates(is);
  // A line of no width would stand still.
  return upwidth > 0 && downwidth > 0 ? [{ enable: is.isOpen, upwidth, downwidth }] : now.gateway.gwAuthFlowPolicyReq;
};

/** Who has a port, told by its mark. */
const ownerOf = (view: SceneView, mark = FREE): Business | undefined =>
  mark < 0 ? undefined : [...inUse(view.lineNetList), ...televisionOf(view)].find((item) => markOf(item) === mark);

const gatewayOwnerOf = (view: SceneView, place: number): Business | undefined => {
  const mark = view.vuPortSelected[place];
  return mark === IPTV_MARK ? televisionOf(view)[0] : ownerOf(view, mark);
};

const gatewayPortsFor = ({ before, after, now }: SceneChange, vlans: SceneVlanDhcpConf[]): GatewayVlan[] => {
  const known = new Map(now.ports.map(({ vlan, port }) => [Number(vlan), port.map(String)]));
  const untagged = (place: number) => [...known].find(([, port]) => port[place] === '-1')?.[0];
  const markIn = (vlan: number, place: number): string => {
    const [was, is] = [gatewayOwnerOf(before, place)?.vlan, gatewayOwnerOf(after, place)?.vlan];
    const mark = known.get(vlan)?.[place];
    if (was === is) return mark ?? (isDefault(untagged(place) ?? 1) ? '1' : '0');
    if (is !== undefined) return `${vlan}` === is ? '-1' : '0';
    return isDefault(vlan) ? '-1' : '1';
  };
  const isIn = (list: SceneVlanDhcpConf[], vlan: number) => list.some(({ vlanId }) => vlanId === vlan);
  const kept = [...known.keys()].filter((vlan) => isDefault(vlan) || isIn(vlans, vlan) || !isIn(now.vlans, vlan));
  const added = vlans.map(({ vlanId }) => vlanId).filter((vlan) => !isIn(now.vlans, vlan));
  const all = new Set([...kept, ...added]);
  return [...all].map((vlan) => ({ vlan, port: after.vuPortSelected.map((_, place) => markIn(vlan, place)) }));
};

const portsFor = ({ before, after }: SceneChange, one: SceneSwitch): ScenePortConfReq[] => {
  const old = before.loqDevList.find(({ serialNumber }) => serialNumber === one.serialNumber);
  const marks = new Map((old ? portsOf(old) : []).map((port) => [port.port, port.portSelectStatus]));
  const changed = (port: ScenePort) =>
    ownerOf(before, marks.get(port.port))?.vlan !== ownerOf(after, port.portSelectStatus)?.vlan;
  return portsOf(one)
    .filter(changed)
    .map((port) => {
      const owner = ownerOf(after, port.portSelectStatus);
      return owner ? takenPort(one, port, owner) : freePort(one, port, port.description);
    });
};

const switchRow = (change: SceneChange, one: SceneSwitch, vlans: SceneVlanDhcpConf[]): SceneDeviceConfig => {
  const { before, after, now } = change;
  const sn = one.serialNumber;
  const told = now.switches.find((row) => row.sn === sn);
  const ports = portsFor(change, one);
  const isOnIn = <T extends { serialNumber: string }>(list: T[] | undefined, field: keyof T) =>
    !!list?.find(({ serialNumber }) => serialNumber === sn)?.[field];
  const [loops, snooping] = [before, after]
    .map((view) => [
      isOnIn(applicationOf(view, 'LoopSwitch')?.onlineLoqList, 'isOpenLoop'),
      isOnIn(applicationOf(view, 'DhcpSnooping')?.enabledSwList, 'isEnableDhcp'),
    ])
    .reduce<boolean[][]>((pairs, view) => view.map((isOn, i) => [...(pairs[i] ?? []), isOn]), []);
  const settled = ([was, is]: boolean[] = [], at?: boolean) => (was === is ? at : is);
  const television = televisionOf(after)[0];
  const showsIt = !!television && ports.some((port) => `${port.vlan}` === television.vlan);
  return {
    sn,
    ...(ports.length && {
      swPortConfReqs: ports,
      vlanDhcpConfReqs: vlans.filter(({ vlanId }) => ports.some(({ vlan }) => vlan === vlanId)),
    }),
    swEnableLgpReq: settled(loops, told?.swEnableLgpReq),
    swEnalbeDhcpSnoopingReq: settled(snooping, told?.swEnalbeDhcpSnoopingReq),
    ...(showsIt && { swIgmpAndStromCtrlReq: { sn, igmpEnable: true, stromCtrlEnable: false } }),
  };
};

/** What the cloud is to give to the gateway and to each switch. */
export const buildScenePush = (change: SceneChange): SceneDeviceConfig[] => {
  const { before, after, now } = change;
  const ssidReqs = ssidsFor(change);
  const vlans = vlansFor(change, ssidReqs);
  const [was, is] = [televisionOf(before)[0], televisionOf(after)[0]];
  const atPoints = () =>
    (is?.kivSelected ?? []).map((applySn) => ({ applySn, vlanId: Number(is?.vlan), portId: '1', transmode: 'bridge' }));
  const gateway: SceneDeviceConfig = {
    sn: now.gateway.sn,
    ssidReqs,
    vlanDhcpConfReqs: vlans,
    vlanAclConf: reachFor(change),
    gwFlowIpPolicyReq: limitsFor(change, vlans),
    gwAuthFlowPolicyReq: bandwidthFor(change),
    kivSingleLanVlan: (!was && !is) || same(was, is, 'vlan', 'kivSelected') ? now.gateway.kivSingleLanVlan : atPoints(),
    ...(after.vuPortSelected.length && { vuVlanPorts: gatewayPortsFor(change, vlans) }),
  };
  return [gateway, ...after.loqDevList.map((one) => switchRow(change, one, vlans))];
};
