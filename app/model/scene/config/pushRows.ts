import { createRandomMac } from '#/core/helpers/mac';
import { dhcpFields, poolOf } from '../needs/addresses';
import { limitRow } from '../needs/limitRules';
import { freePort, type PortTaker, takenPort } from '../needs/switchPorts';
import type {
  SceneDeviceConfig,
  SceneFlowPolicy,
  ScenePortConfReq,
  SceneSsidReq,
  SceneVlanDhcpConf,
} from './SceneCloudConfig';
import { FREE, markOf, portsOf, type SceneSwitch } from './SceneSwitch';
import type { IptvItem, SceneBusinessItem } from './SceneWorkConfig';
import { sceneDns, udfineItemStartId } from './sceneDefaults';

// What each item of a scene asks of each device, in the form in which the cloud takes it.

export const vlanRow = (item: SceneBusinessItem): SceneVlanDhcpConf => {
  const { ipaddr, netMask, vuMac } = item.ipRange;
  return {
    vlanId: Number(item.vlan),
    desc: item.workName,
    dhcpPoolEnable: true,
    vuxLanMac: vuMac || createRandomMac(),
    isSysDef: item.keyId < udfineItemStartId,
    ...dhcpFields(item.dhcpPosition, {
      ...poolOf(item.ipRange),
      address: ipaddr,
      netMask,
      dns: sceneDns(),
      sn: item.dhcpPoolSn,
    }),
  };
};

const flowRow = (item: SceneBusinessItem): SceneFlowPolicy => {
  const { first: ipStart, last: ipEnd } = poolOf(item.ipRange);
  return limitRow(item.flowCfg, item.workName, { ipStart, ipEnd });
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

/** A switch's ports, with those that the item has taken. Rows of other items stay. */
const portRows = (one: SceneSwitch, item: PortTaker, before: ScenePortConfReq[] = []): ScenePortConfReq[] =>
  portsOf(one).flatMap((port) => {
    const { portSelectStatus = FREE } = port;
    if (portSelectStatus === markOf(item)) return [takenPort(one, port, item)];
    if (portSelectStatus < 0) return [freePort(one, port, port.description)];
    return before.filter((row) => row.port === port.port);
  });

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

/** An access point whose own LAN port carries television. */
export const pointRow = (applySn: string, vlanId: number) => ({ applySn, vlanId, portId: '1', transmode: 'bridge' });
