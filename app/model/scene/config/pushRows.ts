import { poolRange } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { vlansIn } from '#/services/switch/vlanText';
import type {
  SceneDeviceConfig,
  SceneFlowPolicy,
  ScenePortConfReq,
  SceneSsidReq,
  SceneVlanDhcpConf,
} from './SceneCloudConfig';
import { FREE, isManaged, markOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from './SceneSwitch';
import type { IptvItem, SceneBusinessItem } from './SceneWorkConfig';
import { sceneDns, udfineItemStartId } from './sceneDefaults';

// What each item of a scene asks of each device, in the form in which the cloud takes it.

/** A VLAN keeps its DNS server. One that is the VLAN's interface itself moves with that. */
export const dnsFor = (dns: string | undefined, interfaceBefore?: string, interfaceNow?: string): string =>
  (dns && dns === interfaceBefore ? interfaceNow : dns) || sceneDns();

const poolOf = ({ ipRange }: SceneBusinessItem) => poolRange(ipRange.ipaddr, ipRange.netMask, Number(ipRange.ipNum));

export const vlanRow = (item: SceneBusinessItem): SceneVlanDhcpConf => {
  const { ipaddr, netMask, vuMac } = item.ipRange;
  const { first, last } = poolOf(item);
  const common = {
    vlanId: Number(item.vlan),
    desc: item.workName,
    dhcpPoolEnable: true,
    vuxLanMac: vuMac || createRandomMac(),
    isSysDef: item.keyId < udfineItemStartId,
  };
  return item.dhcpPosition === 'SW'
    ? {
        ...common,
        swSviIpAddr: ipaddr,
        swSviMask: netMask,
        swDhcpIpStart: first,
        swDhcpIpEnd: last,
        swDns: sceneDns(),
        swDhcpPoolSn: item.dhcpPoolSn,
      }
    : {
        ...common,
        gwSviIpAddr: ipaddr,
        gwSviMask: netMask,
        gwDhcpIpStart: first,
        gwDhcpIpEnd: last,
        gwDns: sceneDns(),
        gwDhcpPoolSn: item.dhcpPoolSn,
      };
};

const NO_LIMIT = 1000000;
const NO_GUARANTEE = 1;

export const kilobits = (megabits: string, otherwise: number) => Number.parseInt(megabits, 10) * 1000 || otherwise;

export const flowRow = (item: SceneBusinessItem, pool = poolOf(item)): SceneFlowPolicy => {
  const { isLimit, mode, downRate, upRate, downRateG, upRateG } = item.flowCfg;
  const { first, last } = pool;
  return {
    isEnable: isLimit,
    ipStart: first,
    ipEnd: last,
    mode,
    comment: item.workName,
    maxAllDownRate: kilobits(downRate, NO_LIMIT),
    maxAllUpRate: kilobits(upRate, NO_LIMIT),
    minAllDownRate: kilobits(downRateG, NO_GUARANTEE),
    minAllUpRate: kilobits(upRateG, NO_GUARANTEE),
    intf: 'br-allwan',
  };
};

type Wifi = Pick<SceneBusinessItem, 'wireCfg' | 'vlan'> & Partial<Pick<SceneBusinessItem, 'tmngt'>>;

export const ssidRow = ({ wireCfg, vlan, tmngt }: Wifi): SceneSsidReq => {
  const { ssidName, ssidPassword } = wireCfg;
  const wlanId = Number(wireCfg.wlanId);
  return {
    ssidName,
    password: ssidPassword,
    vlanId: Number(vlan),
    wlanId,
    isOpen: !ssidPassword,
    isGuest: wlanId === 8,
    ...(tmngt && { tmngt }),
  };
};

/** Items may share a VLAN: what the first says of it holds. */
const withVlan = (rows: SceneVlanDhcpConf[] = [], row: SceneVlanDhcpConf): SceneVlanDhcpConf[] =>
  row.vlanId === 1 || rows.some(({ vlanId }) => vlanId === row.vlanId) ? rows : [...rows, row];

const withRefused = (vlans: number[] = [], vlan: number, isFree: boolean) =>
  isFree || vlans.includes(vlan) ? vlans : [...vlans, vlan];

/** Adds what an item asks of the gateway, or of the main device where there is none. */
export const updateGwConfig = (
  workType: SceneBusinessItem['workType'],
  item: SceneBusinessItem,
  rows: SceneDeviceConfig[],
): SceneDeviceConfig[] => {
  const vlan = Number(item.vlan);
  const { isLimit, enable } = item.flowCfg;
  const ownVlan = vlanRow(item);
  return rows.map((row) => ({
    ...row,
    vlanAclConf: {
      rejectWanVlanIds: withRefused(row.vlanAclConf?.rejectWanVlanIds, vlan, item.canGotoExtNet),
      rejectLanVlanIds: withRefused(row.vlanAclConf?.rejectLanVlanIds, vlan, item.canGotoOtherLan),
    },
    ssidReqs: [...(row.ssidReqs ?? []), ...(workType === 'wireless' ? [ssidRow(item)] : [])],
    vlanDhcpConfReqs: withVlan(row.vlanDhcpConfReqs, ownVlan),
    gwFlowIpPolicyReq: [...(row.gwFlowIpPolicyReq ?? []), ...(isLimit && enable ? [flowRow(item)] : [])],
  }));
};

/** The part of an item that takes ports. */
type PortTaker = Pick<SceneBusinessItem, 'keyId' | 'workName' | 'vlan'>;

export const freePort = (one: SceneSwitch, port: ScenePort, description = ''): ScenePortConfReq => {
  const isTrunk = !!port.hasLinkTolvarDev || !isManaged(one);
  return {
    description,
    type: isTrunk ? 'Trunk' : 'Access',
    vlan: 1,
    alias: port.alias,
    port: port.port,
    vlanList: isTrunk ? 'ALL' : '1',
  };
};

export const takenPort = (one: SceneSwitch, port: ScenePort, { workName, vlan }: PortTaker): ScenePortConfReq => ({
  ...freePort(one, port, workName),
  vlan: Number(vlan),
  vlanList: isManaged(one) ? vlan : 'ALL',
});

/** A switch's ports, with those that the item has taken. Rows of other items stay. */
const portRows = (one: SceneSwitch, item: PortTaker, before: ScenePortConfReq[] = []): ScenePortConfReq[] =>
  portsOf(one).flatMap((port) => {
    const { portSelectStatus = FREE } = port;
    if (portSelectStatus === markOf(item)) return [takenPort(one, port, item)];
    if (portSelectStatus < 0) return [freePort(one, port, port.description)];
    return before.filter((row) => row.port === port.port);
  });

/** The ports that no item has: those that lead to devices of ours and, when asked, all the others. */
export const getOtherSwPortConfReqs = (one: SceneSwitch, isAll = false): ScenePortConfReq[] =>
  portsOf(one).flatMap((port) => {
    const isLink = !!port.uplink || !!port.hasLinkTolvarDev;
    const isWanted = isLink || (isAll && (port.portSelectStatus ?? FREE) < 0);
    return isWanted ? [freePort(one, { ...port, hasLinkTolvarDev: isLink })] : [];
  });

/**
 * The ports to other devices that don't carry these VLANs yet: from then on they carry all, and keep their own. `ports`: what
 * else the switch gets; one in plug and play passes everything on until it gets some, and then its free ports go on doing so:
 * an access point may come to them. Another passes on only VLANs that it has, whatever its ports permit, and gets them with
 * its ports.
 */
export const linkRows = (
  one: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: Pick<SceneVlanDhcpConf, 'vlanId'>[],
): ScenePortConfReq[] => {
  if (!ports.length && one.loqVlanMode !== '1') return [];
  const known = one.loqVlanList?.map(({ vlanId }) => Number(vlanId));
  const isCarried = (vlan: number, permitted: number[]) => permitted.includes(vlan) && (known?.includes(vlan) ?? true);
  const isLimited = ({ vlanList }: ScenePort) => {
    const permitted = vlansIn(vlanList);
    return !vlans.every(({ vlanId }) => isCarried(vlanId, permitted));
  };
  const isOpen = one.loqVlanMode !== '1' && !isManaged(one);
  return portsOf(one)
    .filter(({ hasLinkTolvarDev, portSelectStatus }) => hasLinkTolvarDev || (isOpen && portSelectStatus === FREE))
    .filter((port) => isLimited(port) && !ports.some((row) => row.port === port.port))
    .map((port) => ({ ...freePort(one, port, port.description), vlan: Number(port.vlan) || 1 }));
};

const selectedSwitch = (devSelected: SceneBusinessItem['devSelected'], sn: string) =>
  (devSelected as SceneSwitch[]).find(({ serialNumber, loqPortsList }) => serialNumber === sn && loqPortsList);

const withSwitches = (
  item: PortTaker & Pick<IptvItem, 'devSelected'>,
  vlan: SceneVlanDhcpConf,
  rows: SceneDeviceConfig[],
) =>
  rows.map((row) => {
    const one = selectedSwitch(item.devSelected, row.sn);
    if (!one) return row;
    return {
      ...row,
      vlanDhcpConfReqs: withVlan(row.vlanDhcpConfReqs, vlan),
      swPortConfReqs: portRows(one, item, row.swPortConfReqs),
    };
  });

/** Adds what an item asks of its switches. Its devices are whole switch records by now. */
export const updateSwConfig = (
  _workType: SceneBusinessItem['workType'],
  item: SceneBusinessItem,
  rows: SceneDeviceConfig[],
): SceneDeviceConfig[] => withSwitches(item, vlanRow(item), rows);

export const iptvVlan = (item: IptvItem, sn: string): SceneVlanDhcpConf => ({
  vlanId: Number(item.vlan),
  desc: item.workName,
  gwSviIpAddr: item.ipRange.ipaddr,
  gwSviMask: item.ipRange.netMask,
  gwDns: sceneDns(),
  dhcpPoolEnable: false,
  vuxLanMac: item.ipRange.vuMac || createRandomMac(),
  isSysDef: true,
  gwDhcpPoolSn: sn,
});

/** The switches as they are to be when the wired items have their ports. */
export const comfirLoqList = <S extends SceneSwitch>(
  switches: S[],
  wired: Pick<SceneBusinessItem, 'keyId' | 'vlan'>[],
  vlanList: number[],
): S[] =>
  switches.map((one) => {
    const takerOf = ({ portSelectStatus }: ScenePort) => wired.find((item) => markOf(item) === portSelectStatus);
    const isTaken = portsOf(one).some(takerOf);
    const known = wired.map(({ vlan }) => Number(vlan));
    const vlanOf = (port: ScenePort) => {
      const taker = takerOf(port);
      if (taker) return Number(taker.vlan);
      return known.includes(Number(port.vlan)) ? port.vlan : 1;
    };
    return {
      ...withPorts(one, (port) =>
        isTaken ? { ...port, vlan: vlanOf(port), vlanList } : { ...port, vlan: 1, vlanList: [1] },
      ),
      loqVlanMode: isTaken ? '1' : '0',
    };
  });
