import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { vlansIn } from '#/services/switch/vlanText';
import { withoutVlans, withPortIn, withVlan } from '../needs/gatewayPorts';
import { addressesIn } from '../needs/limitRules';
import { type LimitChange, type LimitedBusiness, limitsAfter } from '../needs/limitsAfter';
import { blockedVlansAfter } from '../needs/reachRules';
import { linkPortsFor } from '../needs/switchPorts';
import { changedLanPortsOf, changedPortsOf } from './changedPorts';
import { isDefaultVlan } from './cloudVlans';
import { hiddenWiredNetworksOf, withHiddenWiredNetworks } from './hiddenWiredNetworks';
import { nameOfBusiness } from './initNewItem';
import { ssidRowOf, televisionPointOf } from './pushRows';
import {
  activeItemsOf,
  applicationOf,
  type GatewayVlan,
  pairsOf,
  type SceneChange,
  type SceneView,
  televisionOf,
  wifisAndWiredNetworksOf,
} from './SceneChange';
import type { SceneDeviceConfig, ScenePortConfReq, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type ScenePort, type SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { vlansAfter } from './vlansAfter';

// Builds what is sent when a scene is applied. What the user has changed is filled in from his plan; all else goes back
// as it was read. `othersChanges.ts` has put other users' changes into the plan, so `before` is what the devices have.

/** Returns a setting as the user wants it, or as the devices have it if he hasn't changed it. */
const settingAfter = <T>({ before, after }: SceneChange, settingIn: (view: SceneView) => T, currentSetting: T): T => {
  const setting = settingIn(after);
  return CompareTwoObj({ it: settingIn(before) }, { it: setting }) ? currentSetting : setting;
};

/** Returns all Wi-Fis after the change. */
const ssidsAfter = ({ before, after, current }: SceneChange): SceneSsidReq[] => {
  const currentSsids = current.gateway.nimboApSsidReqs ?? [];
  const ssidsIn = ({ wirelessList }: SceneView) => activeItemsOf(wirelessList).map(ssidRowOf);
  const findIn = (ssids: SceneSsidReq[], { wlanId }: SceneSsidReq) => ssids.find((ssid) => ssid.wlanId === wlanId);
  const [oldSsids, newSsids] = [ssidsIn(before), ssidsIn(after)];
  return [
    ...currentSsids.flatMap((ssid): SceneSsidReq | SceneSsidReq[] => {
      const [oldSsid, newSsid] = [findIn(oldSsids, ssid), findIn(newSsids, ssid)];
      if (!newSsid) return oldSsid ? [] : ssid;
      return { ...ssid, ...changedIn<Partial<SceneSsidReq>>(newSsid, oldSsid ?? {}) };
    }),
    ...newSsids.filter((ssid) => !findIn(currentSsids, ssid)),
  ];
};

/**
 * Returns the VLANs that are blocked from the Internet, and those that are blocked from other VLANs, after the change.
 */
const vlanAclAfter = ({ before, after, current }: SceneChange): SceneDeviceConfig['vlanAclConf'] => {
  const [oldBusinesses, newBusinesses] = [wifisAndWiredNetworksOf(before), wifisAndWiredNetworksOf(after)];
  const change = { before: oldBusinesses, after: newBusinesses, pairs: pairsOf(oldBusinesses, newBusinesses) };
  const { rejectWanVlanIds, rejectLanVlanIds } = current.gateway.vlanAclConf ?? {};
  return {
    rejectWanVlanIds: blockedVlansAfter(rejectWanVlanIds, 'canGotoExtNet', change),
    rejectLanVlanIds: blockedVlansAfter(rejectLanVlanIds, 'canGotoOtherLan', change),
  };
};

/** Returns a business in the form that the rules for speed limits take. */
const limitedOf = (business: SceneBusinessItem, isLimit: boolean): LimitedBusiness => ({
  name: nameOfBusiness(business),
  vlan: business.vlan,
  flowCfg: { ...business.flowCfg, isLimit },
  ...(business.workType === 'wireless' ? { wlanId: Number(business.wireCfg.wlanId) } : { isWired: true }),
});

/** Returns each Wi-Fi and wired network as it was before the user's change and as it will be after it, with its limit. */
const limitedPairsOf = ({ before, after }: SceneChange) => {
  // While limits are switched off as a whole, the page doesn't show those that the devices keep. When they are switched
  // on again, only the limits that the page shows remain.
  const isLimiting = (view: SceneView) => !!applicationOf(view, 'flowCtrl')?.isOpen;
  const isSwitchedOn = !isLimiting(before) && isLimiting(after);
  return pairsOf(wifisAndWiredNetworksOf(before), wifisAndWiredNetworksOf(after)).map(
    ({ oldBusiness, newBusiness }) => ({
      oldBusiness: oldBusiness && limitedOf(oldBusiness, isSwitchedOn || oldBusiness.flowCfg.isLimit),
      newBusiness: newBusiness && limitedOf(newBusiness, newBusiness.flowCfg.isLimit),
    }),
  );
};

/**
 * Returns what is needed to adapt speed limits and other settings that name addresses: the addresses of each VLAN
 * before and after the user's change, the Wi-Fis and wired networks that he can change (`pairs`), and what else is in
 * the VLANs (`others`). `vlans`: the VLANs after the change, without the default one.
 */
export const addressChangeOf = (change: SceneChange, vlans: SceneVlanDhcpConf[]): LimitChange => {
  const { before, after, current } = change;
  const television = televisionOf(after);
  const others = [...(television ? [television] : []), ...hiddenWiredNetworksOf(before, current.vlans)];
  const defaultVlans = current.vlans.filter(({ vlanId }) => isDefaultVlan(vlanId));
  return {
    currentSubnets: addressesIn(current.vlans),
    nextSubnets: addressesIn([...defaultVlans, ...vlans]),
    pairs: limitedPairsOf(change),
    others: others.map(({ workName, vlan }) => ({ name: workName, vlan, isWired: true })),
  };
};

/** Returns the bandwidth of the Internet line. Its form has it in Mbps. */
const bandwidthIn = (view: SceneView) => {
  const { isOpen = false, flowCfg } = applicationOf(view, 'flowCtrl') ?? {};
  return [{ enable: isOpen, upwidth: Number(flowCfg?.totalUp) * 1000, downwidth: Number(flowCfg?.totalDown) * 1000 }];
};

/** Returns which VLANs the gateway's LAN ports are in after the change. `vlans`: all VLANs after it. */
const gatewayPortsAfter = (change: SceneChange, vlans: SceneVlanDhcpConf[]): GatewayVlan[] => {
  const { after, current } = change;
  const isIn = (list: SceneVlanDhcpConf[], vlan: number) => list.some(({ vlanId }) => vlanId === vlan);
  let table = current.ports.map(({ vlan, port }) => ({ vlan: Number(vlan), port: port.map(Number) }));
  if (!table.length) table = [{ vlan: 1, port: after.vuPortSelected.map(() => 0) }];
  for (const { vlanId } of vlans) if (!isIn(current.vlans, vlanId)) table = withVlan(table, vlanId);
  for (const { position, vlan } of changedLanPortsOf(change)) {
    table = vlan ? withPortIn(withVlan(table, Number(vlan)), position, Number(vlan)) : withPortIn(table, position);
  }
  const isDeleted = (vlan: number) => !isDefaultVlan(vlan) && !isIn(vlans, vlan) && isIn(current.vlans, vlan);
  return withoutVlans(table, isDeleted).map(({ vlan, port }) => ({ vlan, port: port.map(String) }));
};

/**
 * Returns the settings to send to one switch: ports that change their VLAN (`ports`), ports to other devices that must
 * carry more VLANs, and its protection against loops and foreign DHCP servers. `vlans`: all VLANs after the change.
 * `spreadingVlans`: those that get to new parts of the network, which the switches in between must carry.
 */
const switchAfter = (
  change: SceneChange,
  device: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: SceneVlanDhcpConf[],
  spreadingVlans: SceneVlanDhcpConf[],
): SceneDeviceConfig => {
  const sn = device.serialNumber;
  const currentConfig = change.current.switches.find((row) => row.sn === sn);

  // Ports to other devices may have to carry more VLANs.
  const linksToChange = linkPortsFor(device, ports, ports.length ? vlans : spreadingVlans);
  const portVlans = vlans.filter(({ vlanId }) => ports.some(({ vlan }) => vlan === vlanId));

  const guardsLoops = (view: SceneView) =>
    !!applicationOf(view, 'LoopSwitch')?.onlineLoqList?.find(({ serialNumber }) => serialNumber === sn)?.isOpenLoop;

  const portSettings: Partial<SceneDeviceConfig> = {
    swPortConfReqs: [...ports, ...linksToChange],
    vlanDhcpConfReqs: linksToChange.length ? vlans : portVlans,
  };
  const television = televisionOf(change.after);
  const showsTelevision = !!television && ports.some((port) => `${port.vlan}` === television.vlan);
  const televisionSettings: Partial<SceneDeviceConfig> = {
    swIgmpAndStromCtrlReq: { sn, igmpEnable: true, stromCtrlEnable: false },
  };
  return {
    sn,
    ...((ports.length || linksToChange.length) && portSettings),
    swEnableLgpReq: settingAfter(change, guardsLoops, currentConfig?.swEnableLgpReq),
    // The page sends changes of this to the switches at once.
    swEnalbeDhcpSnoopingReq: currentConfig?.swEnalbeDhcpSnoopingReq,
    ...(showsTelevision && televisionSettings),
  };
};

/** Whether one of our devices is connected to a port that carries only the default VLAN. */
const isNewLink = ({ hasLinkTolvarDev, vlan, vlanList }: ScenePort) =>
  !!hasLinkTolvarDev && vlansIn([vlan || 1, ...vlansIn(vlanList)]).join() === '1';

/**
 * Whether a switch may not pass on the VLANs of all Wi-Fis yet: it doesn't know this VLAN because it was offline when
 * the Wi-Fi was added, or an access point has been moved to a port that doesn't carry it.
 */
const mayLackVlan = (device: SceneSwitch, vlan: number) =>
  !!device.loqVlanList?.every(({ vlanId }) => Number(vlanId) !== vlan) || portsOf(device).some(isNewLink);

/** Returns the settings of all switches after the change. `vlans`, `ssids`: the VLANs and Wi-Fis after it. */
const switchesAfter = (change: SceneChange, vlans: SceneVlanDhcpConf[], ssids: SceneSsidReq[]): SceneDeviceConfig[] => {
  const { after, current } = change;
  const changedPorts = after.loqDevList.map((device) => changedPortsOf(change, device));
  const isNew = (vlan: number) => !current.vlans.some(({ vlanId }) => vlanId === vlan);
  const getsSwitchPorts = (vlan: number) => changedPorts.flat().some((port) => port.vlan === vlan);
  const hasWifi = (vlan: number) => ssids.some(({ vlanId }) => vlanId === vlan);
  return after.loqDevList.map((device, index) => {
    const spreadingVlans = vlans.filter(
      ({ vlanId }) => isNew(vlanId) || getsSwitchPorts(vlanId) || (hasWifi(vlanId) && mayLackVlan(device, vlanId)),
    );
    return switchAfter(change, device, changedPorts[index] ?? [], vlans, spreadingVlans);
  });
};

/** Returns the access points that carry television on their own LAN port. */
const televisionPointsIn = (view: SceneView) => {
  const { kivSelected = [], vlan } = televisionOf(view) ?? {};
  return kivSelected.map((applySn) => televisionPointOf(applySn, Number(vlan)));
};

/**
 * Returns everything that is sent to the cloud when the user applies his changes to a network's Wi-Fis, wired networks
 * and applications: the settings for the gateway, followed by those for each switch.
 */
export const buildScenePush = (shownChange: SceneChange): SceneDeviceConfig[] => {
  const change = withHiddenWiredNetworks(shownChange);
  const { after, current } = change;
  const { gwFlowIpPolicyReq = [], gwAuthFlowPolicyReq, kivSingleLanVlan } = current.gateway;
  const ssids = ssidsAfter(change);
  const vlans = vlansAfter(change);
  const gateway: SceneDeviceConfig = {
    sn: current.gateway.sn,
    ssidReqs: ssids,
    vlanDhcpConfReqs: vlans,
    vlanAclConf: vlanAclAfter(change),
    gwFlowIpPolicyReq: limitsAfter(gwFlowIpPolicyReq, addressChangeOf(shownChange, vlans)),
    gwAuthFlowPolicyReq: settingAfter(change, bandwidthIn, gwAuthFlowPolicyReq),
    kivSingleLanVlan: settingAfter(change, televisionPointsIn, kivSingleLanVlan),
    ...(after.vuPortSelected.length &&
      ({ vuVlanPorts: gatewayPortsAfter(change, vlans) } satisfies Partial<SceneDeviceConfig>)),
  };
  return [gateway, ...switchesAfter(change, vlans, ssids)];
};
