import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { allSceneList } from '../sceneTables';
import { readApplication } from './cloudApplications';
import { asConfigured, type CloudSource, gatewayOfVlan, isDefaultVlan, switchesIn, vlanNameOf } from './cloudVlans';
import { getNetworkType } from './getNetworkType';
import { initNewItem } from './initNewItem';
import type { SceneCloudConfig, SceneDeviceConfig, SceneSsidReq } from './SceneCloudConfig';
import type { SceneBusinessItem, SceneDefaultConfig } from './SceneWorkConfig';
import { allSceneConfig, alwaysOn } from './sceneDefaults';

/** The main Wi-Fi and that of the guests have items of their own. */
export const hasOwnItem = ({ wlanId }: SceneSsidReq) => wlanId === 1 || wlanId === 8;

/** Whether the password of a protected Wi-Fi is missing. Written back without it, the Wi-Fi would be open to everybody. */
const lacksPassword = ({ isOpen, password }: SceneSsidReq) => isOpen === false && !password;

/** Whether a VLAN still has the name of a Wi-Fi or wired network that has moved to another one. */
const hasLeft = ({ gateway, vlans }: CloudSource, name: string, vlanId: number): boolean =>
  !!gateway.nimboApSsidReqs?.some((ssid) => ssid.ssidName === name && (ssid.vlanId || 1) !== vlanId) ||
  vlans.some((vlanRecord) => vlanRecord.desc === name && vlanRecord.vlanId !== vlanId);

const readWireless = (source: CloudSource, defaults: SceneDefaultConfig): SceneBusinessItem[] => {
  let items = defaults.defaultWireItems;
  for (const ssid of source.gateway.nimboApSsidReqs ?? []) {
    const { wlanId, ssidName, password, tmngt } = ssid;
    const vlanId = ssid.vlanId || 1;
    const vlanName = vlanNameOf(source, vlanId, '');
    const take = (item: SceneBusinessItem, name: string): SceneBusinessItem => ({
      ...asConfigured(source, vlanId, item),
      workName: !vlanName || hasLeft(source, vlanName, vlanId) ? name : vlanName,
      wireCfg: { wlanId, ssidName, ssidPassword: password || '' },
      tmngt: tmngt ?? alwaysOn(),
    });
    items = hasOwnItem(ssid)
      ? items.map((item) => (item.wireCfg.wlanId === wlanId ? take(item, item.workName) : item))
      : [...items, take(initNewItem('wireless', items, defaults.defaultLineNetItems), ssidName)];
  }
  return items;
};

const readWired = (
  source: CloudSource,
  list: SceneDeviceConfig[],
  wireless: SceneBusinessItem[],
  presets: SceneBusinessItem[],
): SceneBusinessItem[] => {
  const foundBusinesses: SceneBusinessItem[] = [];
  let unused = presets;
  const ofWifi = new Set(source.gateway.nimboApSsidReqs?.map(({ vlanId }) => vlanId));
  for (const row of source.vlans) {
    const { vlanId, dhcpPoolEnable, swPortList, vuVlanPortList } = row;
    const hasPorts = !!swPortList?.length || !!vuVlanPortList?.length;
    if (!dhcpPoolEnable || isDefaultVlan(vlanId) || !hasPorts || ofWifi.has(vlanId)) continue;
    const workName = vlanNameOf(source, vlanId, I18n.t('pageSceneConfig.unnamedWiredNet', { vlanEn: vlanId }));
    const preset = unused.find((item) => item.workName === workName);
    unused = unused.filter((item) => item !== preset);
    const item = preset ?? initNewItem('lineNet', wireless, [...presets, ...foundBusinesses]);
    const isOnGateway = list.length === 1 && !!source.gateway.vuVlanPorts?.length;
    foundBusinesses.push({
      ...asConfigured(source, vlanId, item),
      workName,
      lineNetCfg: { hasSelectOnePort: true },
      devSelected: list.length > 1 ? switchesIn(row) : isOnGateway ? gatewayOfVlan(row, source) : [],
    });
  }
  // The other wired networks of the scene stay on offer, unless something else has taken their VLAN.
  const taken = new Set([...ofWifi, ...foundBusinesses.map(({ vlan }) => Number(vlan))]);
  return [...foundBusinesses, ...unused.filter(({ vlan }) => !taken.has(Number(vlan)))];
};

/**
 * Converts the configuration that the cloud has read from a network's devices to the one that pages show and
 * change. Returns undefined if the gateway, a list or the password of a Wi-Fi is missing: what is unread is not
 * empty, and must not be overwritten.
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
  const defaultWireItems = readWireless(source, work);
  const defaultLineNetItems = readWired(source, list, defaultWireItems, work.defaultLineNetItems);
  const isOnGateway = list.length === 1 || getNetworkType(network) === 'ovra';
  const defaultApplications = work.defaultApplications.map((item) =>
    readApplication(item, source, list, defaultWireItems, isOnGateway),
  );
  return { ...work, defaultWireItems, defaultLineNetItems, defaultApplications };
};
