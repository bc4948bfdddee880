import { createRandomMac } from '#/core/helpers/mac';
import { dhcpFieldsFor, poolOf } from '../needs/addresses';
import { limitRuleOf } from '../needs/limitRules';
import type { SceneDeviceConfig, SceneFlowPolicy, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { IptvItem, SceneBusinessItem } from './SceneWorkConfig';
import { sceneDns, udfineItemStartId } from './sceneDefaults';

// Converts the items of a scene to the settings that the cloud takes for each device.

/**
 * Returns the VLAN of a Wi-Fi or wired network in the form that the cloud takes, with its addresses and the device that
 * gives them out. `dns`: the DNS server that clients are told.
 */
export const vlanRowOf = (item: SceneBusinessItem, dns = sceneDns()): SceneVlanDhcpConf => {
  const { ipaddr, netMask, vuMac } = item.ipRange;
  return {
    vlanId: Number(item.vlan),
    desc: item.workName,
    dhcpPoolEnable: true,
    vuxLanMac: vuMac || createRandomMac(),
    isSysDef: item.keyId < udfineItemStartId,
    ...dhcpFieldsFor(item.dhcpPosition, {
      ...poolOf(item.ipRange),
      address: ipaddr,
      netMask,
      dns,
      sn: item.dhcpPoolSn,
    }),
  };
};

const limitRowOf = (item: SceneBusinessItem): SceneFlowPolicy => {
  const { first: ipStart, last: ipEnd } = poolOf(item.ipRange);
  return limitRuleOf(item.flowCfg, item.workName, { ipStart, ipEnd });
};

type Wifi = Pick<SceneBusinessItem, 'wireCfg' | 'vlan'> & Partial<Pick<SceneBusinessItem, 'tmngt'>>;

export const ssidRowOf = ({ wireCfg, vlan, tmngt }: Wifi): SceneSsidReq => {
  const { ssidName, ssidPassword } = wireCfg;
  const wlanId = Number(wireCfg.wlanId);
  return {
    ssidName,
    password: ssidPassword,
    vlanId: Number(vlan),
    wlanId,
    isOpen: !ssidPassword,
    isGuest: wlanId === 8,
    ...(tmngt && ({ tmngt } satisfies Partial<SceneSsidReq>)),
  };
};

/** Adds a VLAN unless it is there already: if items share one, the settings of the first apply. */
export const withVlanIfMissing = (vlans: SceneVlanDhcpConf[] = [], newVlan: SceneVlanDhcpConf): SceneVlanDhcpConf[] =>
  newVlan.vlanId === 1 || vlans.some(({ vlanId }) => vlanId === newVlan.vlanId) ? vlans : [...vlans, newVlan];

/** Adds a VLAN to the blocked ones, unless its item may go there. */
const withBlockedVlan = (blockedVlans: number[] = [], vlan: number, mayGo: boolean) =>
  mayGo || blockedVlans.includes(vlan) ? blockedVlans : [...blockedVlans, vlan];

/**
 * Returns the settings for the gateway with those of one more Wi-Fi or wired network: its VLAN, its speed limit, and
 * whether it may reach the Internet and other VLANs. Without a gateway, these are the settings for the main device.
 */
export const updateGwConfig = (
  workType: SceneBusinessItem['workType'],
  item: SceneBusinessItem,
  configs: SceneDeviceConfig[],
): SceneDeviceConfig[] => {
  const vlan = vlanRowOf(item);
  const hasLimit = item.flowCfg.isLimit && item.flowCfg.enable;
  return configs.map((config): SceneDeviceConfig => {
    const { vlanAclConf, ssidReqs = [], vlanDhcpConfReqs, gwFlowIpPolicyReq = [] } = config;
    return {
      ...config,
      vlanAclConf: {
        rejectWanVlanIds: withBlockedVlan(vlanAclConf?.rejectWanVlanIds, vlan.vlanId, item.canGotoExtNet),
        rejectLanVlanIds: withBlockedVlan(vlanAclConf?.rejectLanVlanIds, vlan.vlanId, item.canGotoOtherLan),
      },
      ssidReqs: workType === 'wireless' ? [...ssidReqs, ssidRowOf(item)] : ssidReqs,
      vlanDhcpConfReqs: withVlanIfMissing(vlanDhcpConfReqs, vlan),
      gwFlowIpPolicyReq: hasLimit ? [...gwFlowIpPolicyReq, limitRowOf(item)] : gwFlowIpPolicyReq,
    };
  });
};

export const televisionVlanOf = (item: IptvItem, sn: string): SceneVlanDhcpConf => ({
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
export const televisionPointOf = (applySn: string, vlanId: number) => ({
  applySn,
  vlanId,
  portId: '1',
  transmode: 'bridge',
});
