import { megabitsOf } from '../needs/limitRules';
import { type CloudSource, markedGatewayFor, rangeOf, switchesOf } from './cloudVlans';
import type { SceneDeviceConfig } from './SceneCloudConfig';
import type { FlowItem, IptvItem, SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';
import { IPTV_NAME } from './sceneDefaults';

/**
 * Returns the settings for television as the devices have them: its VLAN, its addresses and its ports. These are a LAN
 * port of the gateway and ports of access points (only with `mayUseGateway`), or ports of switches. Returns `item`
 * unchanged if the network has no VLAN for television.
 */
const televisionOf = (item: IptvItem, source: CloudSource, mayUseGateway: boolean): IptvItem => {
  const vlan = source.vlans.find(({ desc, dhcpPoolEnable }) => desc === IPTV_NAME && !dhcpPoolEnable);
  if (!vlan) return item;
  const shared = {
    ...item,
    vlan: `${vlan.vlanId}`,
    lineNetCfg: { hasSelectOnePort: true },
    ipRange: rangeOf(vlan),
  };
  const points = (source.gateway.kivSingleLanVlan ?? []).map(({ applySn }) => applySn).filter(Boolean);
  const switches = switchesOf(vlan);
  // Television with ports of switches, but of no access point, doesn't use the gateway's.
  const usesGateway = mayUseGateway && (points.length > 0 || !switches.length);
  return usesGateway
    ? { ...shared, kivSelected: points, devSelected: markedGatewayFor(vlan, source), isOpen: points.length > 0 }
    : { ...shared, kivSelected: [], devSelected: switches, isOpen: switches.length > 0 };
};

/** Returns the bandwidth of the Internet line as the devices have it. */
const bandwidthOf = (item: FlowItem, { gateway }: CloudSource): FlowItem => {
  const line = gateway.gwAuthFlowPolicyReq?.[0];
  const { totalUp, totalDown } = item.flowCfg;
  return {
    ...item,
    isOpen: !!line?.enable,
    flowCfg: {
      ...item.flowCfg,
      totalUp: megabitsOf(line?.upwidth, totalUp),
      totalDown: megabitsOf(line?.downwidth, totalDown),
    },
  };
};

/** Returns what the switches report of a setting. Some report nothing. */
const reportedStatesOf = (configs: SceneDeviceConfig[], field: 'swEnableLgpReq' | 'swEnalbeDhcpSnoopingReq') =>
  configs.flatMap(({ sn: serialNumber, [field]: isOn }) => (typeof isOn === 'boolean' ? [{ serialNumber, isOn }] : []));

/**
 * Returns the settings of an application, such as television or the protection against loops, with what the devices
 * have now. `mayUseGateway`: television may use the gateway's own ports.
 */
export const applicationAsConfigured = (
  item: SceneApplicationItem,
  source: CloudSource,
  configs: SceneDeviceConfig[],
  wifis: SceneBusinessItem[],
  mayUseGateway: boolean,
): SceneApplicationItem => {
  switch (item.key) {
    case 'LoopSwitch': {
      const switches = reportedStatesOf(configs, 'swEnableLgpReq');
      const onlineLoqList = switches.map(({ serialNumber, isOn }) => ({ serialNumber, isOpenLoop: isOn }));
      return { ...item, onlineLoqList, isOpen: switches.some(({ isOn }) => isOn) };
    }
    case 'DhcpSnooping': {
      const switches = reportedStatesOf(configs, 'swEnalbeDhcpSnoopingReq');
      const enabledSwList = switches.map(({ serialNumber, isOn }) => ({ serialNumber, isEnableDhcp: isOn }));
      return { ...item, enabledSwList, isOpen: switches.some(({ isOn }) => isOn) };
    }
    case 'SsidTimeMng':
      return { ...item, isOpen: wifis.some(({ tmngt }) => !!tmngt && tmngt.tmmode !== 'all') };
    case 'flowCtrl':
      return bandwidthOf(item, source);
    case 'iptv':
      return televisionOf(item, source, mayUseGateway);
  }
};
