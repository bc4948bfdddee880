import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { allSceneList } from '../sceneTables';
import { applicationAsConfigured } from './cloudApplications';
import {
  businessAsConfigured,
  type CloudSource,
  isDefaultVlan,
  markedGatewayFor,
  switchesOf,
  vlanNameOf,
} from './cloudVlans';
import { isLedByRouter } from './getNetworkType';
import { initNewItem, unnamedVlan } from './initNewItem';
import type { SceneCloudConfig, SceneDeviceConfig, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneBusinessItem, SceneDefaultConfig } from './SceneWorkConfig';
import { allSceneConfig, alwaysOn } from './sceneDefaults';

/** The main Wi-Fi and that of the guests have items of their own, and always the same numbers. */
export const hasOwnItem = ({ wlanId }: Pick<SceneSsidReq, 'wlanId'>) => wlanId === 1 || wlanId === 8;

/**
 * Whether the password of a protected Wi-Fi is missing. Written back without it, the Wi-Fi would be open to everybody.
 */
export const lacksPassword = ({ isOpen, password }: SceneSsidReq) => isOpen === false && !password;

/** Whether a VLAN still has the name of a Wi-Fi or wired network that has moved to another one. */
const hasOutdatedName = ({ gateway, vlans }: CloudSource, name: string, vlanId: number): boolean =>
  !!gateway.nimboApSsidReqs?.some((ssid) => ssid.ssidName === name && (ssid.vlanId || 1) !== vlanId) ||
  vlans.some((vlan) => vlan.desc === name && vlan.vlanId !== vlanId);

/** Returns the item of a Wi-Fi with the settings that the devices have. `name`: is used if its VLAN has none. */
const wifiAsConfigured = (source: CloudSource, ssid: SceneSsidReq, item: SceneBusinessItem, name: string) => {
  const { wlanId, ssidName, password, tmngt } = ssid;
  const vlanId = ssid.vlanId || 1;
  const vlanName = vlanNameOf(source, vlanId, '');
  return {
    ...businessAsConfigured(source, vlanId, item),
    workName: !vlanName || hasOutdatedName(source, vlanName, vlanId) ? name : vlanName,
    wireCfg: { wlanId, ssidName, ssidPassword: password || '' },
    tmngt: tmngt ?? alwaysOn(),
  };
};

/** Returns the Wi-Fis of the devices. Only the main one and that of the guests have an item already. */
const wifisOf = (source: CloudSource, defaults: SceneDefaultConfig): SceneBusinessItem[] => {
  let items = defaults.defaultWireItems;
  for (const ssid of source.gateway.nimboApSsidReqs ?? []) {
    if (hasOwnItem(ssid)) {
      items = items.map((item) =>
        item.wireCfg.wlanId === ssid.wlanId ? wifiAsConfigured(source, ssid, item, item.workName) : item,
      );
    } else {
      const newItem = initNewItem('wireless', items, defaults.defaultLineNetItems);
      items = [...items, wifiAsConfigured(source, ssid, newItem, ssid.ssidName)];
    }
  }
  return items;
};

/**
 * Returns the wired networks that the devices have, followed by those that the user may still switch on. `configs`: the
 * settings of each device. `presets`: the wired networks that are offered for this kind of place, such as a hotel.
 */
const wiredNetworksOf = (
  source: CloudSource,
  configs: SceneDeviceConfig[],
  wifis: SceneBusinessItem[],
  presets: SceneBusinessItem[],
): SceneBusinessItem[] => {
  const { gateway, vlans } = source;
  const wifiVlans = (gateway.nimboApSsidReqs ?? []).map(({ vlanId }) => vlanId);
  const isWired = ({ vlanId, dhcpPoolEnable, swPortList, vuVlanPortList }: SceneVlanDhcpConf) => {
    const hasPorts = !!swPortList?.length || !!vuVlanPortList?.length;
    return !!dhcpPoolEnable && !isDefaultVlan(vlanId) && hasPorts && !wifiVlans.includes(vlanId);
  };
  // One of the `configs` is always that of the gateway.
  const hasSwitches = configs.length > 1;
  const devicesOf = (vlan: SceneVlanDhcpConf) => {
    if (hasSwitches) return switchesOf(vlan);
    return gateway.vuVlanPorts?.length ? markedGatewayFor(vlan, source) : [];
  };

  const businesses: SceneBusinessItem[] = [];
  let unusedPresets = presets;
  for (const vlan of vlans.filter(isWired)) {
    const { vlanId } = vlan;
    const workName = vlanNameOf(source, vlanId, unnamedVlan('lineNet', vlanId));
    const preset = unusedPresets.find((item) => item.workName === workName);
    unusedPresets = unusedPresets.filter((item) => item !== preset);
    const item = preset ?? initNewItem('lineNet', wifis, [...presets, ...businesses]);
    businesses.push({
      ...businessAsConfigured(source, vlanId, item),
      workName,
      lineNetCfg: { hasSelectOnePort: true },
      devSelected: devicesOf(vlan),
    });
  }
  // The other wired networks of the scene stay on offer, unless something else has taken their VLAN.
  const takenVlans = [...wifiVlans, ...businesses.map(({ vlan }) => Number(vlan))];
  return [...businesses, ...unusedPresets.filter(({ vlan }) => !takenVlans.includes(Number(vlan)))];
};

/**
 * Converts the settings that the cloud has read from a network's devices to the Wi-Fis, wired networks and applications
 * that pages show and change. Returns undefined if the gateway, a list or the password of a Wi-Fi is missing: shown as
 * empty, it would be lost with the next change.
 */
export const transNimboConfigToWorkConfig = (
  network: NetworkRecord,
  { sceneType, list, networkVlanDhcpList }: SceneCloudConfig,
  defaults: SceneDefaultConfig = allSceneConfig,
): SceneDefaultConfig | undefined => {
  const gateway = list?.find(({ sn }) => sn === network.gwLayerDevices?.[0]?.serialNumber);
  if (!list || !gateway?.nimboApSsidReqs || !networkVlanDhcpList) return undefined;
  if (gateway.nimboApSsidReqs.some(lacksPassword)) return undefined;
  const scene =
    allSceneList.find(({ nimboKey }) => nimboKey === sceneType) ?? allSceneList.find(({ key }) => key === 'customize');
  const work = { ...structuredClone(defaults), sceneKey: scene?.key ?? '', sceneName: scene?.name ?? '' };
  // The defaults of a scene are not what the network has.
  for (const item of [...work.defaultWireItems, ...work.defaultLineNetItems]) item.isOpen = false;

  const source = { gateway, vlans: networkVlanDhcpList };
  const defaultWireItems = wifisOf(source, work);
  const defaultLineNetItems = wiredNetworksOf(source, list, defaultWireItems, work.defaultLineNetItems);
  /** Whether television may use the gateway's own ports. */
  const mayUseGateway = list.length === 1 || !isLedByRouter(network);
  const defaultApplications = work.defaultApplications.map((item) =>
    applicationAsConfigured(item, source, list, defaultWireItems, mayUseGateway),
  );
  return { ...work, defaultWireItems, defaultLineNetItems, defaultApplications };
};
