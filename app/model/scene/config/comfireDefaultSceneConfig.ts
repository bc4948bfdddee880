import { cacuIpNum } from '#/core/helpers/ipv4';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { dhcpSnoopingStatus } from '#/model/devices/dhcpSnoopingStatus';
import { withoutGateways } from '#/model/devices/gatewaySnOf';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSceneDefaultItem, getSceneTopoAbility, type SceneVlan } from '#/services/cloud/sceneConfig';
import { getDhcpDeviceList } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { allSceneList } from '../sceneTables';
import type { IpRange, SceneDefaultConfig } from './SceneWorkConfig';
import { judgeAbilities, rolesIn, type SceneBusinessState } from './sceneAbility';
import { IPTV_NAME, IPTV_VLAN } from './sceneDefaults';

const takeRange = ({ ipRange }: { ipRange: IpRange }, ipaddr: string, netMask: string) => {
  ipRange.ipaddr = ipaddr;
  ipRange.netMask = netMask;
  ipRange.ipNum = `${cacuIpNum(netMask) - 1}`;
};

/** Gives the items that match a preset of the cloud its name and addresses. */
const takePreset = (defaults: SceneDefaultConfig, preset: SceneVlan) => {
  const { relateWlanId, desc, vlanId, gwSviIpAddr, gwSviMask } = preset;
  const { defaultWireItems, defaultLineNetItems, defaultApplications } = defaults;
  const vlan = `${vlanId}`;
  if (relateWlanId) {
    for (const item of defaultWireItems.filter(({ wireCfg }) => wireCfg.wlanId === relateWlanId)) {
      item.workName = desc;
      item.vlan = vlan;
      takeRange(item, gwSviIpAddr, gwSviMask);
    }
  } else if (desc === IPTV_NAME || vlanId === IPTV_VLAN) {
    for (const item of defaultApplications) {
      if (!('vlan' in item) || (item.workName !== desc && item.vlan !== vlan)) continue;
      item.workName = desc;
      takeRange(item, gwSviIpAddr, cacuIpNum(gwSviMask) ? gwSviMask : '255.255.255.252');
    }
  } else {
    for (const item of defaultLineNetItems.filter((business) => business.vlan === vlan)) {
      item.workName = desc;
      takeRange(item, gwSviIpAddr, gwSviMask);
    }
  }
};

const takeState = (defaults: SceneDefaultConfig, state: SceneBusinessState, online: DeviceRecord[]) => {
  const { businessType, enable, needUpdate } = state;
  if (businessType === 'vlan_set') defaults.canAddLineNet = enable;
  if (businessType === 'ssid_set') defaults.canAddSsid = enable;
  const { defaultWireItems, defaultLineNetItems, defaultApplications } = defaults;
  for (const item of [...defaultWireItems, ...defaultLineNetItems, ...defaultApplications]) {
    if (item.businessType !== businessType) continue;
    item.enable = enable;
    item.needUpdate = needUpdate;
  }
  if (businessType !== 'dhcp_snooping' || !enable) return;
  const { code } = dhcpSnoopingStatus(
    online.filter(({ commonType }) => commonType === 'SWITCH'),
    true,
  );
  const snooping = defaultApplications.find(({ key }) => key === 'DhcpSnooping');
  if (!snooping) return;
  snooping.enable = code !== -1;
  snooping.needUpdate = code === -2;
};

/**
 * Adapts `defaults`, a copy of `allSceneConfig`, to a scene and to what the network's devices can do. Never throws: what
 * can't be read changes nothing.
 */
export const comfireDefaultSceneConfig = async (
  network: NetworkRecord,
  defaults: SceneDefaultConfig,
  scene?: string,
): Promise<SceneDefaultConfig> => {
  const sceneKey = !scene || scene === 'normal' ? 'customize' : scene;
  const { nimboKey = '', name = '' } = allSceneList.find(({ key }) => key === sceneKey) ?? {};
  if (!nimboKey) return defaults;
  defaults.sceneKey = sceneKey;
  defaults.sceneName = name;
  if (!network.layers?.length) await perpareCommonData(network);

  const { nimboGroupId } = network;
  const roles = rolesIn(network.layers);
  const [presets, abilities, devices, servers] = await Promise.all([
    callInTenant(network, () => getSceneDefaultItem(nimboGroupId, nimboKey)),
    callInTenant(network, () => getSceneTopoAbility(nimboKey, roles)),
    getDevicesList(network, true, { page: 1, perPage: 1000, status: 'ON' }),
    callInTenant(network, () => getDhcpDeviceList(nimboGroupId)),
  ]);
  for (const preset of (presets.success && presets.data?.data) || []) takePreset(defaults, preset);
  const abilityMap = abilities.success && abilities.data?.data;
  if (!abilityMap || !devices.success) return defaults;

  const online = devices.deviceList;
  if (!online.length) {
    defaults.canAddLineNet = false;
    defaults.canAddSsid = false;
    return defaults;
  }
  for (const state of judgeAbilities(roles, abilityMap, online)) takeState(defaults, state, online);
  if (servers.success && withoutGateways(network, servers.data).length) defaults.canSetDhcpPostion = true;
  return defaults;
};
