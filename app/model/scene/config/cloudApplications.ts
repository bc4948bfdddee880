import { megabits } from '../needs/limitRules';
import { type CloudSource, gatewayOfVlan, rangeOf, switchesIn } from './cloudVlans';
import type { SceneDeviceConfig } from './SceneCloudConfig';
import type { FlowItem, IptvItem, SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';
import { IPTV_NAME } from './sceneDefaults';

const readIptv = (item: IptvItem, source: CloudSource, isOnGateway: boolean): IptvItem => {
  const row = source.vlans.find(({ desc, dhcpPoolEnable }) => desc === IPTV_NAME && !dhcpPoolEnable);
  if (!row) return item;
  const points = (source.gateway.kivSingleLanVlan ?? []).map(({ applySn }) => applySn).filter(Boolean);
  const switches = switchesIn(row);
  // If no access point carries television, the TV sets may be connected to switches.
  const isAtPoints = isOnGateway && (points.length > 0 || !switches.length);
  const devSelected = isAtPoints ? gatewayOfVlan(row, source) : switches;
  return {
    ...item,
    vlan: `${row.vlanId}`,
    lineNetCfg: { hasSelectOnePort: true },
    ipRange: rangeOf(row),
    kivSelected: isAtPoints ? points : [],
    devSelected,
    isOpen: (isAtPoints ? points : switches).length > 0,
  };
};

const readFlow = (item: FlowItem, { gateway }: CloudSource): FlowItem => {
  const total = gateway.gwAuthFlowPolicyReq?.[0];
  const { totalUp, totalDown } = item.flowCfg;
  return {
    ...item,
    isOpen: !!total?.enable,
    flowCfg: {
      ...item.flowCfg,
      totalUp: megabits(total?.upwidth, totalUp),
      totalDown: megabits(total?.downwidth, totalDown),
    },
  };
};

/** Returns what the switches report of a setting. Some report nothing. */
const reportedStates = (list: SceneDeviceConfig[], field: 'swEnableLgpReq' | 'swEnalbeDhcpSnoopingReq') =>
  list.flatMap(({ sn: serialNumber, [field]: isOn }) => (typeof isOn === 'boolean' ? [{ serialNumber, isOn }] : []));

/** Returns an application as the devices have it. `isOnGateway`: television uses the gateway's own ports. */
export const readApplication = (
  item: SceneApplicationItem,
  source: CloudSource,
  list: SceneDeviceConfig[],
  wireless: SceneBusinessItem[],
  isOnGateway: boolean,
): SceneApplicationItem => {
  switch (item.key) {
    case 'LoopSwitch': {
      const switches = reportedStates(list, 'swEnableLgpReq');
      const onlineLoqList = switches.map(({ serialNumber, isOn }) => ({ serialNumber, isOpenLoop: isOn }));
      return { ...item, onlineLoqList, isOpen: switches.some(({ isOn }) => isOn) };
    }
    case 'DhcpSnooping': {
      const switches = reportedStates(list, 'swEnalbeDhcpSnoopingReq');
      const enabledSwList = switches.map(({ serialNumber, isOn }) => ({ serialNumber, isEnableDhcp: isOn }));
      return { ...item, enabledSwList, isOpen: switches.some(({ isOn }) => isOn) };
    }
    case 'SsidTimeMng':
      return { ...item, isOpen: wireless.some(({ tmngt }) => !!tmngt && tmngt.tmmode !== 'all') };
    case 'flowCtrl':
      return readFlow(item, source);
    case 'iptv':
      return readIptv(item, source, isOnGateway);
  }
};
