import { ipToLong, longToIp } from '#/core/helpers/ipv4';
import { addressesOf } from '../needs/limitRules';
import { isDefaultVlan } from './cloudVlans';
import type { SceneChange } from './SceneChange';
import type { SceneDeviceConfig, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { alwaysOn } from './sceneDefaults';

// Lists everything that a plan sets, so that what the devices report can be compared with what they were sent.

type Now = SceneChange['current'];
type Socket = { sn: string; port: number; vlanId: number };

const socketsIn = (vlans: SceneVlanDhcpConf[]): Socket[] =>
  vlans.flatMap(({ vlanId, swPortList }) =>
    (swPortList ?? []).flatMap(({ sn, list }) => (list ?? []).map((port) => ({ sn, port, vlanId }))),
  );

export const listsOf = ({ gateway, switches, vlans, ports }: Now) => {
  const businessVlans = vlans.filter(({ vlanId }) => !isDefaultVlan(vlanId));
  return {
    wifis: gateway.nimboApSsidReqs ?? [],
    vlans: businessVlans,
    offline: gateway.vlanAclConf?.rejectWanVlanIds ?? [],
    apart: gateway.vlanAclConf?.rejectLanVlanIds ?? [],
    limits: gateway.gwFlowIpPolicyReq ?? [],
    bandwidth: gateway.gwAuthFlowPolicyReq ?? [],
    points: gateway.kivSingleLanVlan ?? [],
    lanPorts: ports,
    sockets: socketsIn(businessVlans),
    switches,
  };
};
export type PlanLists = ReturnType<typeof listsOf>;

/** Returns the lists that devices with `former` report after they have applied `sentConfigs`. */
export const listsAfter = (former: PlanLists, sentConfigs: SceneDeviceConfig[]): PlanLists => {
  const set = sentConfigs.flatMap(({ sn, swPortConfReqs }) =>
    (swPortConfReqs ?? []).map(({ port, vlan }) => ({ sn, port, vlanId: vlan })),
  );
  const isSet = (one: Socket) => set.some(({ sn, port }) => sn === one.sn && port === one.port);
  const taken = set.filter(({ vlanId }) => !isDefaultVlan(vlanId));
  const sockets = [...former.sockets.filter((socket) => !isSet(socket)), ...taken];
  const [main] = sentConfigs;
  // Without a gateway, the devices report only Wi-Fis and ports.
  if (!main || main.isMaster) return { ...former, wifis: main?.nimboApSsidReqs ?? former.wifis, sockets };
  const gateway: Now['gateway'] = { ...main, nimboApSsidReqs: main.ssidReqs };
  const switches = former.switches.map((row) => ({ ...row, ...sentConfigs.find(({ sn }) => sn === row.sn) }));
  const ports = (main.vuVlanPorts as Now['ports'] | undefined) ?? former.lanPorts;
  return { ...listsOf({ gateway, switches, vlans: main.vlanDhcpConfReqs ?? [], ports }), sockets };
};

const hoursOf = ({ tmngt }: SceneSsidReq) => (tmngt && tmngt.tmmode !== 'all' ? tmngt.ssidTmngInfo : undefined);

/** Returns the first address that a gateway reports: it leaves out its own, even if it was sent as the first one. */
const startOf = (start: string, gatewayAddress?: string) =>
  start && start === gatewayAddress ? longToIp(ipToLong(start) + 1) : start;

/** For each list, returns what identifies a row, followed by the values that show whether it is there as it was sent. */
export const signsOf: { [K in keyof PlanLists]: (row: PlanLists[K][number]) => [name: unknown, ...unknown[]] } = {
  wifis: (ssid) => [ssid.wlanId, ssid.ssidName, ssid.password || '', ssid.vlanId || 1, hoursOf(ssid)],
  vlans: (row) => {
    const { address, ipStart, ipEnd, netMask } = addressesOf(row);
    const [isOnSwitch, dns] = row.swSviIpAddr ? [true, row.swDns] : [false, row.gwDns];
    return [row.vlanId, row.desc, isOnSwitch, address, netMask, startOf(ipStart, address), ipEnd, dns];
  },
  offline: (vlan) => [vlan],
  apart: (vlan) => [vlan],
  limits: ({ ipStart, ipEnd, isEnable, mode, comment, ...rates }) => {
    const { maxAllDownRate, maxAllUpRate, minAllDownRate, minAllUpRate } = rates;
    const limits = [maxAllDownRate, maxAllUpRate, minAllDownRate, minAllUpRate];
    return [`${ipStart} ${ipEnd}`, isEnable, mode, comment, ...limits];
  },
  bandwidth: ({ enable, upwidth, downwidth }) => ['all', enable, upwidth, downwidth],
  points: ({ applySn, vlanId }) => [applySn, vlanId],
  lanPorts: ({ vlan, port }) => [Number(vlan), port.map(Number)],
  sockets: ({ sn, port, vlanId }) => [`${sn} ${port}`, vlanId],
  switches: ({ sn, swEnableLgpReq, swEnalbeDhcpSnoopingReq }) => [sn, !!swEnableLgpReq, !!swEnalbeDhcpSnoopingReq],
};

/** Makes Wi-Fis without hours explicitly always on if the devices have hours for them, which they would keep otherwise. */
const withHours = (wifis: SceneSsidReq[], currentSsids: SceneSsidReq[]): SceneSsidReq[] =>
  wifis.map((ssid): SceneSsidReq => {
    const isTimed = currentSsids.some((currentSsid) => currentSsid.wlanId === ssid.wlanId && hoursOf(currentSsid));
    return isTimed && !ssid.tmngt ? { ...ssid, tmngt: alwaysOn() } : ssid;
  });

/** Returns what the devices would report if they had these lists. */
export const withLists = (current: Now, lists: PlanLists): Now => ({
  ...current,
  gateway: {
    ...current.gateway,
    nimboApSsidReqs: withHours(lists.wifis, current.gateway.nimboApSsidReqs ?? []),
    vlanAclConf: { rejectWanVlanIds: lists.offline, rejectLanVlanIds: lists.apart },
    gwFlowIpPolicyReq: lists.limits,
    gwAuthFlowPolicyReq: lists.bandwidth,
    kivSingleLanVlan: lists.points,
  },
  switches: lists.switches,
  vlans: [
    ...current.vlans.filter(({ vlanId }) => isDefaultVlan(vlanId)),
    ...lists.vlans.map((row): SceneVlanDhcpConf => {
      const sockets = lists.sockets.filter(({ vlanId }) => vlanId === row.vlanId);
      const marks = lists.lanPorts.filter(({ vlan }) => Number(vlan) === row.vlanId);
      return {
        ...row,
        swPortList: sockets.map(({ sn, port }) => ({ sn, list: [port] })),
        vuVlanPortList: marks.map(({ port }) => ({ port: port.map(String) })),
      };
    }),
  ],
  ports: lists.lanPorts,
});
