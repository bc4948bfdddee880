import { ipToLong, longToIp } from '#/core/helpers/ipv4';
import { addressesOf } from '../needs/limitRules';
import { isDefaultVlan } from './cloudVlans';
import type { SceneChange } from './SceneChange';
import type { SceneDeviceConfig, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { alwaysOn } from './sceneDefaults';

// Lists everything that a plan sets, so that what the devices report can be compared with what they were sent.

type Configuration = SceneChange['current'];
/** A port of a switch, and its VLAN. */
type SwitchPort = { sn: string; port: number; vlanId: number };

const switchPortsIn = (vlans: SceneVlanDhcpConf[]): SwitchPort[] => {
  const ports = vlans.flatMap(({ vlanId, swPortList }) =>
    (swPortList ?? []).flatMap(({ sn, list }) => (list ?? []).map((port) => ({ sn, port, vlanId }))),
  );
  // Without a gateway, a VLAN may have several rows.
  return [...new Map(ports.map((row) => [`${row.sn} ${row.port} ${row.vlanId}`, row])).values()];
};

export const listsOf = ({ gateway, switches, vlans, ports }: Configuration) => {
  const businessVlans = vlans.filter(({ vlanId }) => !isDefaultVlan(vlanId));
  return {
    wifis: gateway.nimboApSsidReqs ?? [],
    vlans: businessVlans,
    vlansWithoutInternet: gateway.vlanAclConf?.rejectWanVlanIds ?? [],
    isolatedVlans: gateway.vlanAclConf?.rejectLanVlanIds ?? [],
    limits: gateway.gwFlowIpPolicyReq ?? [],
    bandwidth: gateway.gwAuthFlowPolicyReq ?? [],
    televisionPoints: gateway.kivSingleLanVlan ?? [],
    lanPorts: ports,
    switchPorts: switchPortsIn(businessVlans),
    switches,
  };
};
export type PlanLists = ReturnType<typeof listsOf>;

/**
 * Returns what the devices will report once they have applied the settings in `sentConfigs`. `formerLists`: what they
 * reported before.
 */
export const listsAfter = (formerLists: PlanLists, sentConfigs: SceneDeviceConfig[]): PlanLists => {
  const sentPorts = sentConfigs.flatMap(({ sn, swPortConfReqs }) =>
    (swPortConfReqs ?? []).map(({ port, vlan }): SwitchPort => ({ sn, port, vlanId: vlan })),
  );
  const isSent = ({ sn, port }: SwitchPort) =>
    sentPorts.some((sentPort) => sentPort.sn === sn && sentPort.port === port);
  const switchPorts = [
    ...formerLists.switchPorts.filter((port) => !isSent(port)),
    ...sentPorts.filter(({ vlanId }) => !isDefaultVlan(vlanId)),
  ];

  const [mainConfig] = sentConfigs;
  // `isMaster` says that the network has no gateway. Its devices then report only Wi-Fis and ports.
  if (!mainConfig || mainConfig.isMaster) {
    return { ...formerLists, wifis: mainConfig?.nimboApSsidReqs ?? formerLists.wifis, switchPorts };
  }
  const sentLists = listsOf({
    gateway: { ...mainConfig, nimboApSsidReqs: mainConfig.ssidReqs },
    switches: formerLists.switches.map(
      (row): SceneDeviceConfig => ({ ...row, ...sentConfigs.find(({ sn }) => sn === row.sn) }),
    ),
    vlans: mainConfig.vlanDhcpConfReqs ?? [],
    ports: (mainConfig.vuVlanPorts as Configuration['ports'] | undefined) ?? formerLists.lanPorts,
  });
  return { ...sentLists, switchPorts };
};

export const hoursOf = ({ tmngt }: Pick<SceneSsidReq, 'tmngt'>) =>
  tmngt && tmngt.tmmode !== 'all' ? tmngt.ssidTmngInfo : undefined;

/** Returns the first address that a gateway reports: it leaves out its own, even if it was sent as the first one. */
const reportedStartOf = (start: string, gatewayAddress?: string) =>
  start && start === gatewayAddress ? longToIp(ipToLong(start) + 1) : start;

/**
 * For each list, returns what identifies a row, followed by the values that show whether it is there as it was sent. The
 * cloud may tell VLANs as numbers or as text.
 */
export const comparedValuesOf: {
  [K in keyof PlanLists]: (row: PlanLists[K][number]) => [id: unknown, ...values: unknown[]];
} = {
  wifis: (ssid) => [ssid.wlanId, ssid.ssidName, ssid.password || '', `${ssid.vlanId || 1}`, hoursOf(ssid)],
  vlans: (row) => {
    const { address, ipStart, ipEnd, netMask } = addressesOf(row);
    const [isOnSwitch, dns] = row.swSviIpAddr ? [true, row.swDns] : [false, row.gwDns];
    return [`${row.vlanId}`, row.desc, isOnSwitch, address, netMask, reportedStartOf(ipStart, address), ipEnd, dns];
  },
  vlansWithoutInternet: (vlan) => [`${vlan}`],
  isolatedVlans: (vlan) => [`${vlan}`],
  limits: ({ ipStart, ipEnd, isEnable, mode, comment, ...rates }) => {
    const { maxAllDownRate, maxAllUpRate, minAllDownRate, minAllUpRate } = rates;
    const limits = [maxAllDownRate, maxAllUpRate, minAllDownRate, minAllUpRate];
    return [`${ipStart} ${ipEnd}`, isEnable, mode, comment, ...limits];
  },
  bandwidth: ({ enable, upwidth, downwidth }) => ['all', enable, upwidth, downwidth],
  televisionPoints: ({ applySn, vlanId }) => [applySn, `${vlanId}`],
  lanPorts: ({ vlan, port }) => [Number(vlan), port.map(Number)],
  switchPorts: ({ sn, port, vlanId }) => [`${sn} ${port}`, `${vlanId}`],
  switches: ({ sn, swEnableLgpReq, swEnalbeDhcpSnoopingReq }) => [sn, !!swEnableLgpReq, !!swEnalbeDhcpSnoopingReq],
};

/**
 * Makes Wi-Fis without hours explicitly always on if the devices have hours for them, which they would keep otherwise.
 */
const withHours = (wifis: SceneSsidReq[], currentSsids: SceneSsidReq[]): SceneSsidReq[] =>
  wifis.map((ssid): SceneSsidReq => {
    const isTimed = currentSsids.some((currentSsid) => currentSsid.wlanId === ssid.wlanId && hoursOf(currentSsid));
    return isTimed && !ssid.tmngt ? { ...ssid, tmngt: alwaysOn() } : ssid;
  });

/** Returns the network's configuration as the devices would report it if they had the settings in `lists`. */
export const withLists = (current: Configuration, lists: PlanLists): Configuration => {
  /** Adds the ports of a VLAN as the devices report them. */
  const withPorts = (vlan: SceneVlanDhcpConf): SceneVlanDhcpConf => {
    const switchPorts = lists.switchPorts.filter(({ vlanId }) => vlanId === vlan.vlanId);
    const lanPorts = lists.lanPorts.filter((row) => Number(row.vlan) === vlan.vlanId);
    return {
      ...vlan,
      swPortList: switchPorts.map(({ sn, port }) => ({ sn, list: [port] })),
      vuVlanPortList: lanPorts.map(({ port }) => ({ port: port.map(String) })),
    };
  };
  return {
    ...current,
    gateway: {
      ...current.gateway,
      nimboApSsidReqs: withHours(lists.wifis, current.gateway.nimboApSsidReqs ?? []),
      vlanAclConf: { rejectWanVlanIds: lists.vlansWithoutInternet, rejectLanVlanIds: lists.isolatedVlans },
      gwFlowIpPolicyReq: lists.limits,
      gwAuthFlowPolicyReq: lists.bandwidth,
      kivSingleLanVlan: lists.televisionPoints,
    },
    switches: lists.switches,
    vlans: [...current.vlans.filter(({ vlanId }) => isDefaultVlan(vlanId)), ...lists.vlans.map(withPorts)],
    ports: lists.lanPorts,
  };
};
