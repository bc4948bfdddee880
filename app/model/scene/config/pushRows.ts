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
import { FREE_PORT, markOf, portsOf, type SceneSwitch } from './SceneSwitch';
import type { IptvItem, SceneBusinessItem } from './SceneWorkConfig';
import { sceneDns, udfineItemStartId } from './sceneDefaults';

// Converts the items of a scene to the settings that the cloud takes for each device.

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

/** Adds a VLAN unless it is there: if items share one, the settings of the first apply. */
const withVlan = (rows: SceneVlanDhcpConf[] = [], row: SceneVlanDhcpConf): SceneVlanDhcpConf[] =>
  row.vlanId === 1 || rows.some(({ vlanId }) => vlanId === row.vlanId) ? rows : [...rows, row];

const withRefused = (vlans: number[] = [], vlan: number, isFree: boolean) =>
  isFree || vlans.includes(vlan) ? vlans : [...vlans, vlan];

/** Adds the settings of an item for the gateway, or for the main device if there is no gateway. */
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

/** Returns the settings of a switch's ports for an item. Those that other items have given their ports stay. */
const portRows = (device: SceneSwitch, item: PortTaker, before: ScenePortConfReq[] = []): ScenePortConfReq[] =>
  portsOf(device).flatMap((port) => {
    const { portSelectStatus = FREE_PORT } = port;
    if (portSelectStatus === markOf(item)) return [takenPort(device, port, item)];
    if (portSelectStatus < 0) return [freePort(device, port, port.description)];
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
    const device = selectedSwitch(item.devSelected, row.sn);
    if (!device) return row;
    return {
      ...row,
      vlanDhcpConfReqs: withVlan(row.vlanDhcpConfReqs, vlan),
      swPortConfReqs: portRows(device, item, row.swPortConfReqs),
    };
  });

/** Adds the settings of an item for its switches. `devSelected` has to hold whole switch records. */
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

/** Lets an access point's own LAN port carry television. */
export const pointRow = (applySn: string, vlanId: number) => ({ applySn, vlanId, portId: '1', transmode: 'bridge' });
