import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { vlansIn } from '#/services/switch/vlanText';
import { dnsFor } from '../needs/addresses';
import { withoutVlans, withPortIn, withVlan } from '../needs/gatewayPorts';
import { addressesIn, canonicalVlan, limitOf } from '../needs/limitRules';
import { type LimitChange, type Limited, limitsAfter } from '../needs/limitsAfter';
import { refusedAfter } from '../needs/reachRules';
import { freePort, linkRows, takenPort } from '../needs/switchPorts';
import { rangeOf } from './cloudVlans';
import { nameOfBusiness } from './initNewItem';
import { iptvVlan, pointRow, ssidRow, vlanRow } from './pushRows';
import type { SceneDeviceConfig, ScenePortConfReq, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, markOf, portsOf, type ScenePort, type SceneSwitch } from './SceneSwitch';
import type { FlowItem, IptvItem, SceneApplicationItem, SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';
import { INNER_VLAN } from './sceneDefaults';

// Builds what is sent when a scene is applied: the present settings of the devices with the user's changes. All other settings go
// back exactly as they were read. Conflicts with other users' changes are settled before, in `meanwhile.ts`.

/** The mark of television on a gateway's port. */
export const IPTV_MARK = 2;

/** A VLAN of the gateway, with a mark for each LAN port: "-1" untagged, "1" tagged, "0" no member. */
type GatewayVlan = { vlan: number | string; port: (string | number)[] };

/** A scene as its page shows and edits it. */
export type SceneView = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> & {
  /** Switches, with the marks of the businesses on their ports. */
  loqDevList: SceneSwitch[];
  /** The marks on the gateway's LAN ports. Empty if a router leads whose ports can't be divided into VLANs. */
  vuPortSelected: number[];
  /** The numbers that users see for these ports. */
  lanPortIdList?: number[];
};

export type SceneChange = {
  /** The scene as it was when the page opened. */
  before: SceneView;
  /** The scene as the user has left it. */
  after: SceneView;
  /** What the devices have, read just now. */
  current: {
    gateway: SceneDeviceConfig;
    switches: SceneDeviceConfig[];
    vlans: SceneVlanDhcpConf[];
    ports: GatewayVlan[];
    /** How many plans the cloud has received. */
    runs?: number;
  };
  /** The earlier attempts of the page that have arrived. The switches have the ports of these. */
  tried?: SceneView[];
};

type Business = SceneBusinessItem | IptvItem;

export const inUse = <T extends { enable: boolean; isOpen: boolean }>(items: T[]) =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

const isDefault = (vlan: number | string) => [1, INNER_VLAN].includes(Number(vlan));

export const applicationOf = <K extends SceneApplicationItem['key']>({ applicationList }: SceneView, key: K) =>
  applicationList.find((item): item is Extract<SceneApplicationItem, { key: K }> => item.key === key && item.enable);

const televisionOf = (view: SceneView): IptvItem[] => {
  const item = applicationOf(view, 'iptv');
  return item?.isOpen ? [item] : [];
};
const businessesOf = (view: SceneView): SceneBusinessItem[] => inUse([...view.wirelessList, ...view.lineNetList]);
export const allOf = (view: SceneView): Business[] => [...businessesOf(view), ...televisionOf(view)];

export const hasPorts = ({ swPortList, vuVlanPortList }: SceneVlanDhcpConf) =>
  !!swPortList?.some(({ list }) => list?.length) || !!vuVlanPortList?.[0]?.port.some((mark) => `${mark}` === '-1');

/**
 * Returns the wired networks in VLANs of Wi-Fis. The page shows only the Wi-Fi; if that moves or is deleted, they keep
 * their VLAN with its settings.
 */
export const cablesBeside = (before: SceneView, vlans: SceneVlanDhcpConf[]): SceneBusinessItem[] =>
  vlans.flatMap((row) => {
    const isIn = ({ vlan }: Business) => Number(vlan) === row.vlanId;
    const wifi = inUse(before.wirelessList).find(isIn);
    const isShown = [...inUse(before.lineNetList), ...televisionOf(before)].some(isIn);
    if (!wifi || isShown || isDefault(row.vlanId) || !hasPorts(row)) return [];
    return { ...wifi, workType: 'lineNet', key: `cables ${row.vlanId}`, keyId: -row.vlanId };
  });

/** Adds the wired networks that the page doesn't show. They also keep the name of the VLAN. */
const withCables = ({ before, after, current, ...change }: SceneChange): SceneChange => {
  const cables = cablesBeside(before, current.vlans);
  const hasLeft = ({ workName, vlan }: SceneBusinessItem) =>
    cables.some((business) => business.workName === workName && business.vlan !== vlan);
  const named = (item: SceneBusinessItem) => (hasLeft(item) ? { ...item, workName: item.wireCfg.ssidName } : item);
  const beside = (view: SceneView) => ({ ...view, lineNetList: [...view.lineNetList, ...cables] });
  return {
    ...change,
    before: beside(before),
    after: { ...beside(after), wirelessList: after.wirelessList.map(named) },
    current,
  };
};

const same = <T extends object>(item: T | undefined, otherItem: T | undefined, ...fields: (keyof T)[]) =>
  !!item && !!otherItem && fields.every((field) => CompareTwoObj({ it: item[field] }, { it: otherItem[field] }));

/** Pairs each business with itself before the change. One that is only in one of the lists has one side. */
export const pairsOf = <T extends Business>(before: T[], after: T[]): { oldBusiness?: T; newBusiness?: T }[] => {
  const find = (list: T[], { keyId }: T) => list.find((item) => item.keyId === keyId);
  return [
    ...after.map((newBusiness) => ({ oldBusiness: find(before, newBusiness), newBusiness })),
    ...before.filter((oldBusiness) => !find(after, oldBusiness)).map((oldBusiness) => ({ oldBusiness })),
  ];
};

/** Lays only the user's changes over the present Wi-Fi: another user may have changed its password since. */
const ssidOver = (
  row: SceneSsidReq | undefined,
  oldBusiness: SceneBusinessItem | undefined,
  newBusiness: SceneBusinessItem,
) => (row && oldBusiness ? { ...row, ...changedIn(ssidRow(newBusiness), ssidRow(oldBusiness)) } : ssidRow(newBusiness));

const ssidsFor = ({ before, after, current }: SceneChange) => {
  let rows = current.gateway.nimboApSsidReqs ?? [];
  for (const { oldBusiness, newBusiness } of pairsOf(inUse(before.wirelessList), inUse(after.wirelessList))) {
    if (same(oldBusiness, newBusiness, 'wireCfg', 'vlan', 'tmngt')) continue;
    const numbers = [oldBusiness, newBusiness].map((item) => Number(item?.wireCfg.wlanId));
    const index = rows.findIndex(({ wlanId }) => numbers.includes(wlanId));
    const otherSsids = rows.filter(({ wlanId }) => !numbers.includes(wlanId));
    rows = newBusiness
      ? otherSsids.toSpliced(index < 0 ? otherSsids.length : index, 0, ssidOver(rows[index], oldBusiness, newBusiness))
      : otherSsids;
  }
  return rows;
};

const addresses = ['SviIpAddr', 'SviMask', 'DhcpIpStart', 'DhcpIpEnd'] as const;

/**
 * Adds the addresses and the DNS server of the VLAN that the business has now (`oldVlan`) to its new one (`made`). The names of these
 * fields begin with "gw" for gateways and "sw" for switches.
 */
const withOwn = (made: SceneVlanDhcpConf, oldVlan: SceneVlanDhcpConf, keepsRange: boolean): SceneVlanDhcpConf => {
  const [side, other] = 'swDhcpPoolSn' in made ? (['sw', 'gw'] as const) : (['gw', 'sw'] as const);
  const from = oldVlan[`${side}SviIpAddr`] ? side : other;
  const kept = keepsRange ? addresses.map((name) => [`${side}${name}`, oldVlan[`${from}${name}`]]) : [];
  const nextVlanRecord: SceneVlanDhcpConf = { ...made, ...Object.fromEntries(kept) };
  // A switch is no DNS server.
  const answering = side === 'gw' ? nextVlanRecord.gwSviIpAddr : undefined;
  return { ...nextVlanRecord, [`${side}Dns`]: dnsFor(oldVlan[`${from}Dns`], oldVlan[`${from}SviIpAddr`], answering) };
};

/** Returns whether a business that joins a VLAN takes its addresses. It may bring its own only if no other business is there. */
const keepsAddressesOf = (row: SceneVlanDhcpConf, newBusiness: Business, after: SceneView) =>
  newBusiness.key === 'iptv' ||
  allOf(after).some(
    (otherBusiness) => otherBusiness.keyId !== newBusiness.keyId && otherBusiness.vlan === newBusiness.vlan,
  ) ||
  same(rangeOf(row), newBusiness.ipRange, 'ipaddr', 'netMask', 'ipNum');

const vlansFor = (change: SceneChange, ssids: { vlanId?: number }[]): SceneVlanDhcpConf[] => {
  const { before, after, current } = change;
  const used = new Set([...allOf(after).map(({ vlan }) => Number(vlan)), ...ssids.map(({ vlanId }) => vlanId)]);
  const left = allOf(before).map(({ vlan }) => Number(vlan));
  let rows = current.vlans.filter(({ vlanId }) => !isDefault(vlanId) && (used.has(vlanId) || !left.includes(vlanId)));
  for (const { oldBusiness, newBusiness } of pairsOf(allOf(before), allOf(after))) {
    if (!newBusiness || isDefault(newBusiness.vlan)) continue;
    const vlanId = Number(newBusiness.vlan);
    const row = rows.find((vlanRecord) => vlanRecord.vlanId === vlanId);
    const hasNewServer =
      !!oldBusiness && !same(oldBusiness as SceneBusinessItem, newBusiness as SceneBusinessItem, 'dhcpPosition');
    const stays = !hasNewServer && (!oldBusiness || same(oldBusiness, newBusiness, 'vlan'));
    // Another user may have deleted the VLAN meanwhile, or given it another number.
    const isUnused =
      'wireCfg' in newBusiness && newBusiness.workType === 'wireless' && !ssids.some((ssid) => ssid.vlanId === vlanId);
    if (!row && (isUnused || isUntouched(change, oldBusiness, newBusiness))) continue;
    if (row && stays && same(oldBusiness, newBusiness, 'ipRange', 'workName')) continue;
    const made =
      newBusiness.key === 'iptv'
        ? iptvVlan(newBusiness as IptvItem, current.gateway.sn)
        : vlanRow(newBusiness as SceneBusinessItem);
    const keepsRange = oldBusiness
      ? same(oldBusiness, newBusiness, 'ipRange')
      : !row || keepsAddressesOf(row, newBusiness, after);
    const oldVlan = current.vlans.find(
      (vlanRecord) => !isDefault(vlanRecord.vlanId) && vlanRecord.vlanId === Number(oldBusiness?.vlan),
    );
    // A new name, or another business in the VLAN, doesn't change its addresses.
    const nextVlanRecord =
      row && stays && keepsRange
        ? { ...row, desc: newBusiness.workName }
        : oldVlan
          ? withOwn(made, oldVlan, keepsRange)
          : made;
    if (row?.vuxLanMac) nextVlanRecord.vuxLanMac = row.vuxLanMac;
    // The cloud chooses one of several switches.
    if (hasNewServer)
      Object.assign(
        nextVlanRecord,
        'swDhcpPoolSn' in made ? { swDhcpPoolSn: '' } : { gwDhcpPoolSn: current.gateway.sn },
      );
    rows = [...rows.filter((vlanRecord) => vlanRecord !== row), nextVlanRecord];
  }
  return rows;
};

const reachFor = ({ before, after, current }: SceneChange): SceneDeviceConfig['vlanAclConf'] => {
  const [formerBusinesses, latter] = [businessesOf(before), businessesOf(after)];
  const change = { before: formerBusinesses, after: latter, pairs: pairsOf(formerBusinesses, latter) };
  const { rejectWanVlanIds, rejectLanVlanIds } = current.gateway.vlanAclConf ?? {};
  return {
    rejectWanVlanIds: refusedAfter(rejectWanVlanIds, 'canGotoExtNet', change),
    rejectLanVlanIds: refusedAfter(rejectLanVlanIds, 'canGotoOtherLan', change),
  };
};

/** Returns the change that limits and other settings by address have to follow. `vlans`: the VLANs after the change. */
export const addressChangeOf = ({ before, after, current }: SceneChange, vlans: SceneVlanDhcpConf[]): LimitChange => {
  const addresses = addressesIn(current.vlans);
  const limited = (item: SceneBusinessItem, isLimit: boolean): Limited => ({
    name: nameOfBusiness(item),
    vlan: item.vlan,
    flowCfg: { ...item.flowCfg, isLimit },
    ...(item.workType === 'wireless' ? { wlanId: Number(item.wireCfg.wlanId) } : { isWired: true }),
  });
  const hasLimit = ({ vlan }: SceneBusinessItem) => {
    const subnet = addresses.get(canonicalVlan(vlan));
    return !!subnet && !!limitOf(current.gateway.gwFlowIpPolicyReq ?? [], subnet)?.isEnable;
  };
  const isOn = (view: SceneView) => !!applicationOf(view, 'flowCtrl')?.isOpen;
  // While limits are switched off as a whole, the page doesn't show those that the devices keep. When they are switched on again,
  // only the limits that the page shows remain.
  const isBack = !isOn(before) && isOn(after);
  const pairs = pairsOf(businessesOf(before), businessesOf(after)).map(({ oldBusiness, newBusiness }) => {
    // Another user may have removed the limit since.
    const isEnded =
      !!oldBusiness?.flowCfg.isLimit && same(oldBusiness, newBusiness, 'flowCfg') && !hasLimit(oldBusiness);
    return {
      oldBusiness: oldBusiness && limited(oldBusiness, !isEnded && (isBack || oldBusiness.flowCfg.isLimit)),
      newBusiness: newBusiness && limited(newBusiness, !isEnded && newBusiness.flowCfg.isLimit),
    };
  });
  const isShown = ({ wlanId }: SceneSsidReq) =>
    pairs.some(({ oldBusiness, newBusiness }) => [oldBusiness?.wlanId, newBusiness?.wlanId].includes(wlanId));
  const unseen = (current.gateway.nimboApSsidReqs ?? []).filter((ssid) => !isShown(ssid));
  const cables = [...televisionOf(after), ...cablesBeside(before, current.vlans)];
  const otherBusinesses: Limited[] = [
    ...unseen.map(({ ssidName, vlanId, wlanId }) => ({ name: ssidName, vlan: vlanId || 1, wlanId })),
    ...cables.map(({ workName, vlan }) => ({ name: workName, vlan, isWired: true })),
  ];
  const lan = current.vlans.filter(({ vlanId }) => isDefault(vlanId));
  return { currentSubnets: addresses, nextSubnets: addressesIn([...lan, ...vlans]), pairs, others: otherBusinesses };
};

const bandwidthFor = ({ before, after, current }: SceneChange) => {
  const [oldBandwidth, newBandwidth] = [applicationOf(before, 'flowCtrl'), applicationOf(after, 'flowCtrl')];
  const rates = ({ flowCfg }: FlowItem) => [flowCfg.totalUp, flowCfg.totalDown].map((rate) => Number(rate) * 1000);
  const currentBandwidth = current.gateway.gwAuthFlowPolicyReq;
  const isSame = !!oldBandwidth && !!newBandwidth && CompareTwoObj(rates(oldBandwidth), rates(newBandwidth));
  if (!newBandwidth || (isSame && oldBandwidth.isOpen === newBandwidth.isOpen)) return currentBandwidth;
  // If the user has only switched it on or off, the rates that another user may have set since stay.
  const [line] = (isSame && currentBandwidth) || [];
  const [upwidth = 0, downwidth = 0] =
    line?.upwidth && line.downwidth ? [line.upwidth, line.downwidth] : rates(newBandwidth);
  // A limit of 0 would stop the line.
  return upwidth > 0 && downwidth > 0 ? [{ enable: newBandwidth.isOpen, upwidth, downwidth }] : currentBandwidth;
};

/** Returns the business whose mark a port has. */
const ownerOf = (view: SceneView, mark = FREE_PORT): Business | undefined =>
  mark < 0 ? undefined : [...inUse(view.lineNetList), ...televisionOf(view)].find((item) => markOf(item) === mark);

const gatewayOwnerOf = (view: SceneView, position: number): Business | undefined => {
  const mark = view.vuPortSelected[position];
  return mark === IPTV_MARK ? televisionOf(view)[0] : ownerOf(view, mark);
};

/** Returns the LAN ports of the gateway that change their VLAN. Without `vlan`, they return to the default one. */
export const lanPortsFor = ({ before, after }: SceneChange): { place: number; vlan?: string }[] =>
  after.vuPortSelected.flatMap((_, position) => {
    const [oldVlan, newVlan] = [before, after].map((view) => gatewayOwnerOf(view, position)?.vlan);
    return oldVlan === newVlan ? [] : [{ place: position, vlan: newVlan }];
  });

const gatewayPortsFor = (change: SceneChange, vlans: SceneVlanDhcpConf[]): GatewayVlan[] => {
  const { after, current } = change;
  const isIn = (list: SceneVlanDhcpConf[], vlan: number) => list.some(({ vlanId }) => vlanId === vlan);
  const isGone = (vlan: number) => !isDefault(vlan) && !isIn(vlans, vlan) && isIn(current.vlans, vlan);
  const known = current.ports.map(({ vlan, port }) => ({ vlan: Number(vlan), port: port.map(Number) }));
  const none = [{ vlan: 1, port: after.vuPortSelected.map(() => 0) }];
  const added = vlans.filter(({ vlanId }) => !isIn(current.vlans, vlanId));
  const start = added.reduce((rows, { vlanId }) => withVlan(rows, vlanId), known.length ? known : none);
  const table = lanPortsFor(change).reduce(
    (rows, { place, vlan }) =>
      vlan ? withPortIn(withVlan(rows, Number(vlan)), place, Number(vlan)) : withPortIn(rows, place),
    start,
  );
  return withoutVlans(table, isGone).map(({ vlan, port }) => ({ vlan, port: port.map(String) }));
};

/** Returns the VLAN that a business gives to a port of a switch. */
const vlanAt = (view: SceneView, { serialNumber }: SceneSwitch, port: number) => {
  const device = view.loqDevList.find((otherDevice) => otherDevice.serialNumber === serialNumber);
  return ownerOf(view, device && portsOf(device).find((otherPort) => otherPort.port === port)?.portSelectStatus)?.vlan;
};

/** Returns the ports of a switch that change their VLAN. */
export const portsFor = ({ before, after, tried = [] }: SceneChange, device: SceneSwitch): ScenePortConfReq[] => {
  const changed = ({ port, portSelectStatus }: ScenePort) =>
    [before, ...tried].some((view) => vlanAt(view, device, port) !== ownerOf(after, portSelectStatus)?.vlan);
  return portsOf(device)
    .filter(changed)
    .map((port) => {
      const owner = ownerOf(after, port.portSelectStatus);
      return owner ? takenPort(device, port, owner) : freePort(device, port, port.description);
    });
};

/** Whether the user has chosen further ports for a VLAN. */
const getsPorts = (change: SceneChange, vlan: string): boolean => {
  const { loqDevList } = change.after;
  return (
    loqDevList.some((device) => portsFor(change, device).some((row) => `${row.vlan}` === vlan)) ||
    lanPortsFor(change).some((port) => port.vlan === vlan)
  );
};

/** Whether the user has left a business as it was. `devSelected` doesn't count: it changes whenever something else gets ports. */
export const isUntouched = (change: SceneChange, oldBusiness: Business | undefined, newBusiness: Business): boolean =>
  !!oldBusiness &&
  CompareTwoObj({ ...oldBusiness, devSelected: [] }, { ...newBusiness, devSelected: [] }) &&
  !getsPorts(change, newBusiness.vlan);

/** Whether one of our devices is connected to a port that carries only the default VLAN. */
const isNewLink = ({ hasLinkTolvarDev, vlan, vlanList }: ScenePort) =>
  !!hasLinkTolvarDev && vlansIn([vlan || 1, ...vlansIn(vlanList)]).join() === '1';

/** `spreading`: the VLANs that get to new parts of the network. The switches in between must carry them. */
const switchRow = (
  change: SceneChange,
  device: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: SceneVlanDhcpConf[],
  spreading: SceneVlanDhcpConf[],
): SceneDeviceConfig => {
  const { before, after, current } = change;
  const sn = device.serialNumber;
  const currentConfig = current.switches.find((row) => row.sn === sn);
  // Another user may have given a free port a VLAN since the page opened.
  const free = portsOf(device).flatMap(({ port, hasLinkTolvarDev }) => (hasLinkTolvarDev ? [] : [port]));
  const isTaken = ({ port, vlan }: ScenePortConfReq) =>
    free.includes(port) &&
    current.vlans.some(
      ({ vlanId, swPortList }) =>
        vlanId !== vlan && !isDefault(vlanId) && swPortList?.some((row) => row.sn === sn && row.list?.includes(port)),
    );
  const links = linkRows(device, ports, ports.length ? vlans : spreading).filter((row) => !isTaken(row));
  const isOnIn = <T extends { serialNumber: string }>(list: T[] | undefined, field: keyof T) =>
    !!list?.find(({ serialNumber }) => serialNumber === sn)?.[field];
  const [loops, snooping] = [before, after]
    .map((view) => [
      isOnIn(applicationOf(view, 'LoopSwitch')?.onlineLoqList, 'isOpenLoop'),
      isOnIn(applicationOf(view, 'DhcpSnooping')?.enabledSwList, 'isEnableDhcp'),
    ])
    .reduce<boolean[][]>((pairs, view) => view.map((isOn, i) => [...(pairs[i] ?? []), isOn]), []);
  const settled = ([was, isTrue]: boolean[] = [], at?: boolean) => (was === isTrue ? at : isTrue);
  const television = televisionOf(after)[0];
  const showsIt = !!television && ports.some((port) => `${port.vlan}` === television.vlan);
  return {
    sn,
    ...((ports.length || links.length) && {
      swPortConfReqs: [...ports, ...links],
      vlanDhcpConfReqs: links.length ? vlans : vlans.filter(({ vlanId }) => ports.some(({ vlan }) => vlan === vlanId)),
    }),
    swEnableLgpReq: settled(loops, currentConfig?.swEnableLgpReq),
    swEnalbeDhcpSnoopingReq: settled(snooping, currentConfig?.swEnalbeDhcpSnoopingReq),
    ...(showsIt && { swIgmpAndStromCtrlReq: { sn, igmpEnable: true, stromCtrlEnable: false } }),
  };
};

/** Returns the settings for the gateway, followed by those for each switch. */
export const buildScenePush = (wanted: SceneChange): SceneDeviceConfig[] => {
  const change = withCables(wanted);
  const { before, after, current } = change;
  const ssidReqs = ssidsFor(change);
  const vlans = vlansFor(change, ssidReqs);
  const [oldTelevision, newTelevision] = [televisionOf(before)[0], televisionOf(after)[0]];
  const atPoints = () =>
    (newTelevision?.kivSelected ?? []).map((applySn) => pointRow(applySn, Number(newTelevision?.vlan)));
  const gateway: SceneDeviceConfig = {
    sn: current.gateway.sn,
    ssidReqs,
    vlanDhcpConfReqs: vlans,
    vlanAclConf: reachFor(change),
    gwFlowIpPolicyReq: limitsAfter(current.gateway.gwFlowIpPolicyReq ?? [], addressChangeOf(wanted, vlans)),
    gwAuthFlowPolicyReq: bandwidthFor(change),
    kivSingleLanVlan:
      (!oldTelevision && !newTelevision) || same(oldTelevision, newTelevision, 'vlan', 'kivSelected')
        ? current.gateway.kivSingleLanVlan
        : atPoints(),
    ...(after.vuPortSelected.length && { vuVlanPorts: gatewayPortsFor(change, vlans) }),
  };
  const ports = after.loqDevList.map((device) => portsFor(change, device));
  const reached = new Set(ports.flat().map(({ vlan }) => vlan));
  const isKnown = (vlan: number) => current.vlans.some(({ vlanId }) => vlanId === vlan);
  // A switch that was offline when a Wi-Fi was added doesn't know its VLAN. A port to which an access point has
  // been moved doesn't carry it.
  const isMissed = (vlan: number, device: SceneSwitch) =>
    ssidReqs.some(({ vlanId }) => vlanId === vlan) &&
    (!!device.loqVlanList?.every(({ vlanId }) => Number(vlanId) !== vlan) || portsOf(device).some(isNewLink));
  const switches = after.loqDevList.map((device, i) => {
    const spreading = vlans.filter(({ vlanId }) => reached.has(vlanId) || !isKnown(vlanId) || isMissed(vlanId, device));
    return switchRow(change, device, ports[i] ?? [], vlans, spreading);
  });
  return [gateway, ...switches];
};
