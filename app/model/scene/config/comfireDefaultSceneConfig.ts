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

const setRange = ({ ipRange }: { ipRange: IpRange }, ipaddr: string, netMask: string) => {
  ipRange.ipaddr = ipaddr;
  ipRange.netMask = netMask;
  ipRange.ipNum = `${cacuIpNum(netMask) - 1}`;
};

/** The mask of a subnet with two addresses. */
const SMALLEST_MASK = '255.255.255.252';

/**
 * Puts the name and addresses that the cloud suggests (`preset`) into the default settings of a Wi-Fi, a wired network
 * or television. Changes `defaults`.
 */
const applyPreset = (defaults: SceneDefaultConfig, preset: SceneVlan) => {
  const { relateWlanId, desc, vlanId, gwSviIpAddr, gwSviMask } = preset;
  const vlan = `${vlanId}`;
  if (relateWlanId) {
    for (const item of defaults.defaultWireItems) {
      if (item.wireCfg.wlanId !== relateWlanId) continue;
      item.workName = desc;
      item.vlan = vlan;
      setRange(item, gwSviIpAddr, gwSviMask);
    }
    return;
  }
  if (desc === IPTV_NAME || vlanId === IPTV_VLAN) {
    for (const item of defaults.defaultApplications) {
      if (!('vlan' in item) || (item.workName !== desc && item.vlan !== vlan)) continue;
      item.workName = desc;
      const isMaskValid = !!cacuIpNum(gwSviMask);
      setRange(item, gwSviIpAddr, isMaskValid ? gwSviMask : SMALLEST_MASK);
    }
    return;
  }
  for (const item of defaults.defaultLineNetItems) {
    if (item.vlan !== vlan) continue;
    item.workName = desc;
    setRange(item, gwSviIpAddr, gwSviMask);
  }
};

/**
 * Notes in the default settings whether the network's devices can do one kind of setting, such as VLANs, or need new
 * firmware for it. Changes `defaults`.
 */
const applyState = (defaults: SceneDefaultConfig, state: SceneBusinessState, onlineDevices: DeviceRecord[]) => {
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

  // The cloud doesn't know which of the switches can do it.
  const switches = onlineDevices.filter(({ commonType }) => commonType === 'SWITCH');
  const { code } = dhcpSnoopingStatus(switches, true);
  const snooping = defaultApplications.find(({ key }) => key === 'DhcpSnooping');
  if (!snooping) return;
  const hasNoSwitch = code === -1;
  const needsFirmware = code === -2;
  snooping.enable = !hasNoSwitch;
  snooping.needUpdate = needsFirmware;
};

/**
 * Adapts the default settings for a kind of place (`scene`), such as a hotel, to the cloud's presets and to what the
 * network's devices can do. Changes and returns `defaults`, a copy of `allSceneConfig`. Never throws: what can't be
 * read changes nothing.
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
  for (const preset of (presets.success && presets.data?.data) || []) applyPreset(defaults, preset);
  const abilityMap = abilities.success && abilities.data?.data;
  if (!abilityMap || !devices.success) return defaults;

  const onlineDevices = devices.deviceList;
  if (!onlineDevices.length) {
    defaults.canAddLineNet = false;
    defaults.canAddSsid = false;
    return defaults;
  }
  for (const state of judgeAbilities(roles, abilityMap, onlineDevices)) applyState(defaults, state, onlineDevices);
  if (servers.success && withoutGateways(network, servers.data).length) defaults.canSetDhcpPostion = true;
  return defaults;
};
