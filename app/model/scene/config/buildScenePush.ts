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
  haveSame,
  pairsOf,
  type SceneChange,
  type SceneView,
  televisionOf,
  wifisAndWiredNetworksOf,
} from './SceneChange';
import type { SceneDeviceConfig, ScenePortConfReq, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { portsOf, type ScenePort, type SceneSwitch } from './SceneSwitch';
import type { FlowItem, SceneBusinessItem } from './SceneWorkConfig';
import { alwaysOn } from './sceneDefaults';
import { vlansAfter } from './vlansAfter';

// Builds what is sent when a scene is applied: the present settings of the devices with the user's changes. All other
// settings go back exactly as they were read. Conflicts with other users' changes are settled before, in
// `othersChanges.ts`.

/** Lays only the user's changes over the current Wi-Fi, which has settings that the page doesn't show. */
const ssidAfter = (
  currentSsid: SceneSsidReq | undefined,
  oldWifi: SceneBusinessItem | undefined,
  newWifi: SceneBusinessItem,
): SceneSsidReq =>
  currentSsid && oldWifi
    ? { ...currentSsid, ...changedIn(ssidRowOf(newWifi), ssidRowOf(oldWifi)) }
    : ssidRowOf(newWifi);

/** Returns all Wi-Fis after the change. Those that the user hasn't changed stay as the devices have them. */
const ssidsAfter = ({ before, after, current, attempts = [] }: SceneChange): SceneSsidReq[] => {
  let ssids = current.gateway.nimboApSsidReqs ?? [];
  // Sent without any hours, a Wi-Fi would keep those that an earlier attempt has given it.
  const triedWifis = attempts
    .flatMap(({ wirelessList }) => wirelessList)
    .filter(({ tmngt }) => tmngt?.tmmode === 'def');
  const hasHours = ({ wlanId }: SceneSsidReq) => triedWifis.some(({ wireCfg }) => Number(wireCfg.wlanId) === wlanId);
  ssids = ssids.map((ssid): SceneSsidReq => (hasHours(ssid) ? { tmngt: alwaysOn(), ...ssid } : ssid));
  const wifiPairs = pairsOf(activeItemsOf(before.wirelessList), activeItemsOf(after.wirelessList));
  for (const { oldBusiness: oldWifi, newBusiness: newWifi } of wifiPairs) {
    if (haveSame(oldWifi, newWifi, 'wireCfg', 'vlan', 'tmngt')) continue;
    const wlanIds = [oldWifi, newWifi].map((wifi) => Number(wifi?.wireCfg.wlanId));
    const index = ssids.findIndex(({ wlanId }) => wlanIds.includes(wlanId));
    const currentSsid = ssids[index];
    ssids = ssids.filter(({ wlanId }) => !wlanIds.includes(wlanId));
    if (!newWifi) continue;
    ssids = ssids.toSpliced(currentSsid ? index : ssids.length, 0, ssidAfter(currentSsid, oldWifi, newWifi));
  }
  return ssids;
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

/**
 * Returns each Wi-Fi and wired network as it was before the user's change and as it will be after it, with its speed
 * limit.
 */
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
  const pairs = limitedPairsOf(change);
  const shownWlanIds = pairs.flatMap(({ oldBusiness, newBusiness }) => [oldBusiness?.wlanId, newBusiness?.wlanId]);
  const otherSsids = (current.gateway.nimboApSsidReqs ?? []).filter(({ wlanId }) => !shownWlanIds.includes(wlanId));
  const television = televisionOf(after);
  const otherWiredNetworks = [...(television ? [television] : []), ...hiddenWiredNetworksOf(before, current.vlans)];
  const defaultVlans = current.vlans.filter(({ vlanId }) => isDefaultVlan(vlanId));
  return {
    currentSubnets: addressesIn(current.vlans),
    nextSubnets: addressesIn([...defaultVlans, ...vlans]),
    pairs,
    others: [
      ...otherSsids.map(({ ssidName, vlanId, wlanId }) => ({ name: ssidName, vlan: vlanId || 1, wlanId })),
      ...otherWiredNetworks.map(({ workName, vlan }) => ({ name: workName, vlan, isWired: true })),
    ],
  };
};

/** Returns the bandwidth of the Internet line after the change. */
const bandwidthAfter = ({ before, after, current }: SceneChange) => {
  const currentBandwidth = current.gateway.gwAuthFlowPolicyReq;
  const [oldBandwidth, newBandwidth] = [applicationOf(before, 'flowCtrl'), applicationOf(after, 'flowCtrl')];
  if (!newBandwidth) return currentBandwidth;
  /** Converts the rates of the form from Mbps to kbps. */
  const ratesOf = ({ flowCfg }: FlowItem) => [flowCfg.totalUp, flowCfg.totalDown].map((rate) => Number(rate) * 1000);
  const hasSameRates = !!oldBandwidth && CompareTwoObj(ratesOf(oldBandwidth), ratesOf(newBandwidth));
  if (hasSameRates && oldBandwidth.isOpen === newBandwidth.isOpen) return currentBandwidth;

  // If the user has only switched it on or off, the rates that another user may have set since stay.
  const [line] = (hasSameRates && currentBandwidth) || [];
  const [upwidth = 0, downwidth = 0] =
    line?.upwidth && line.downwidth ? [line.upwidth, line.downwidth] : ratesOf(newBandwidth);
  // A limit of 0 would stop the line.
  return upwidth > 0 && downwidth > 0 ? [{ enable: newBandwidth.isOpen, upwidth, downwidth }] : currentBandwidth;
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

/** Keeps a setting as the switch has it now, unless the user has changed it. */
const unlessChanged = (before: boolean, after: boolean, current?: boolean) => (before === after ? current : after);

/**
 * Returns the settings to send to one switch: ports that change their VLAN (`ports`), ports to other devices that must
 * carry more VLANs, and its protection against loops and foreign DHCP servers, which stays as the switch has it now
 * unless the user has changed it. `vlans`: all VLANs after the change. `spreadingVlans`: those that get to new parts of
 * the network, which the switches in between must carry.
 */
const switchAfter = (
  change: SceneChange,
  device: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: SceneVlanDhcpConf[],
  spreadingVlans: SceneVlanDhcpConf[],
): SceneDeviceConfig => {
  const { before, after, current } = change;
  const sn = device.serialNumber;
  const currentConfig = current.switches.find((row) => row.sn === sn);

  // Ports to other devices may have to carry more VLANs.
  const linksToChange = linkPortsFor(device, ports, ports.length ? vlans : spreadingVlans);
  const portVlans = vlans.filter(({ vlanId }) => ports.some(({ vlan }) => vlan === vlanId));

  const isThis = ({ serialNumber }: { serialNumber: string }) => serialNumber === sn;
  const guardsLoops = (view: SceneView) => !!applicationOf(view, 'LoopSwitch')?.onlineLoqList?.find(isThis)?.isOpenLoop;
  const hasSnooping = (view: SceneView) =>
    !!applicationOf(view, 'DhcpSnooping')?.enabledSwList?.find(isThis)?.isEnableDhcp;

  const portSettings: Partial<SceneDeviceConfig> = {
    swPortConfReqs: [...ports, ...linksToChange],
    vlanDhcpConfReqs: linksToChange.length ? vlans : portVlans,
  };
  const television = televisionOf(after);
  const showsTelevision = !!television && ports.some((port) => `${port.vlan}` === television.vlan);
  const televisionSettings: Partial<SceneDeviceConfig> = {
    swIgmpAndStromCtrlReq: { sn, igmpEnable: true, stromCtrlEnable: false },
  };
  return {
    sn,
    ...((ports.length || linksToChange.length) && portSettings),
    swEnableLgpReq: unlessChanged(guardsLoops(before), guardsLoops(after), currentConfig?.swEnableLgpReq),
    swEnalbeDhcpSnoopingReq: unlessChanged(
      hasSnooping(before),
      hasSnooping(after),
      currentConfig?.swEnalbeDhcpSnoopingReq,
    ),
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

/** Returns the access points that carry television on their own LAN port after the change. */
const televisionPointsAfter = ({ before, after, current }: SceneChange) => {
  const [oldTelevision, newTelevision] = [televisionOf(before), televisionOf(after)];
  const isUnchanged =
    (!oldTelevision && !newTelevision) || haveSame(oldTelevision, newTelevision, 'vlan', 'kivSelected');
  if (isUnchanged) return current.gateway.kivSingleLanVlan;
  const { kivSelected = [], vlan } = newTelevision ?? {};
  return kivSelected.map((applySn) => televisionPointOf(applySn, Number(vlan)));
};

/**
 * Returns everything that is sent to the cloud when the user applies his changes to a network's Wi-Fis, wired networks
 * and applications: the settings for the gateway, followed by those for each switch.
 */
export const buildScenePush = (shownChange: SceneChange): SceneDeviceConfig[] => {
  const change = withHiddenWiredNetworks(shownChange);
  const { after, current } = change;
  const ssids = ssidsAfter(change);
  const vlans = vlansAfter(change, ssids);
  const gateway: SceneDeviceConfig = {
    sn: current.gateway.sn,
    ssidReqs: ssids,
    vlanDhcpConfReqs: vlans,
    vlanAclConf: vlanAclAfter(change),
    gwFlowIpPolicyReq: limitsAfter(current.gateway.gwFlowIpPolicyReq ?? [], addressChangeOf(shownChange, vlans)),
    gwAuthFlowPolicyReq: bandwidthAfter(change),
    kivSingleLanVlan: televisionPointsAfter(change),
    ...(after.vuPortSelected.length &&
      ({ vuVlanPorts: gatewayPortsAfter(change, vlans) } satisfies Partial<SceneDeviceConfig>)),
  };
  return [gateway, ...switchesAfter(change, vlans, ssids)];
};
