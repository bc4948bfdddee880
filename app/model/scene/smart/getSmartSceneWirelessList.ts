import { atCloud, atCloudIfSupported } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';
import {
  getSmartSceneAllFlowConfig,
  getSmartSceneGuestSsidConfig,
  type IpFlowPolicy,
} from '#/services/cloud/smartSceneFlow';
import { getSmartSceneAclInfo, getSmartSceneSsidList, type SceneSsidConf } from '#/services/cloud/smartSceneNetworks';
import { GUEST_WLAN_ID, initNewItem, placeholdersFor } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { allSceneConfig, alwaysOn } from '../config/sceneDefaults';
import { addressesOf, flowCfgOf, limitOf } from '../needs/limitRules';
import { readIfPlanned, readVlanPools } from './asking';
import { positionOf, recordOf, transSceneIpConfig, vlanRecordName } from './vlanRecords';

const MAIN_WLAN_ID = 1;

/** What is read of a network to tell the settings of its Wi-Fis. */
type WifiSources = {
  gatewaySn: string;
  vlans: VlanPool[];
  /** The VLANs that are blocked from other networks. */
  isolatedVlans: number[];
  limits: IpFlowPolicy[];
  /** Speed limits that count only for guests. */
  guestLimits: IpFlowPolicy[];
  /** Limits are switched on as a whole. */
  isLimiting: boolean;
};

/**
 * Reads from the cloud the project's Wi-Fis, and everything that belongs to their VLANs: addresses, speed limits, and
 * which VLANs are isolated. Throws if a list can't be read.
 */
const readWifisAndVlans = async (network: NetworkRecord, knownVlans: VlanPool[]) => {
  const [vlans, ssids, isolation, guests, flow] = await Promise.all([
    knownVlans.length ? knownVlans : readVlanPools(network),
    atCloud(network, getSmartSceneSsidList),
    atCloud(network, getSmartSceneAclInfo),
    atCloudIfSupported(network, getSmartSceneGuestSsidConfig),
    readIfPlanned(network, () => atCloud(network, getSmartSceneAllFlowConfig)),
  ]);
  const { globalList, flowIpPolicyList = [] } = flow ?? {};
  const sources: WifiSources = {
    gatewaySn: gatewaySnOf(network),
    vlans,
    isolatedVlans: (isolation.list ?? []).map(Number),
    limits: flowIpPolicyList,
    guestLimits: guests.list?.find(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID)?.flowIpPolicyList ?? [],
    isLimiting: !globalList?.length || globalList.some(({ isEnable }) => isEnable),
  };
  return { ssids: demandList(ssids.data), sources };
};

/**
 * Returns a Wi-Fi (`item`) with the settings that the devices have for it now: password, addresses, speed limit and so
 * on. `name`: is used if its VLAN has no name.
 */
const wifiAsConfigured = (
  item: SceneBusinessItem,
  { wlanId, ssidName, password, tmngt, vlanId }: SceneSsidConf,
  name: string,
  { gatewaySn, vlans, isolatedVlans, limits, guestLimits, isLimiting }: WifiSources,
): SceneBusinessItem => {
  const vlan = Number(vlanId);
  const record = recordOf(vlans, vlan);
  const itsLimits = wlanId === GUEST_WLAN_ID ? [...guestLimits, ...limits] : limits;
  const limit = record && limitOf(itsLimits, addressesOf(record));
  return {
    ...item,
    enable: true,
    isOpen: true,
    workName: vlanRecordName(vlans, vlan, name),
    wireCfg: { wlanId, ssidName, ssidPassword: password || '' },
    vlan: `${vlan}`,
    canGotoExtNet: true,
    canGotoOtherLan: !isolatedVlans.includes(vlan),
    tmngt: tmngt ?? alwaysOn(),
    networkType: record?.networkType,
    dhcpPosition: positionOf(record),
    dhcpPoolSn: record?.swDhcpPoolSn || record?.gwDhcpPoolSn || gatewaySn,
    ipRange: transSceneIpConfig(vlans, { ...item, vlan: `${vlan}` }),
    flowCfg: { ...flowCfgOf(limit, item.flowCfg, isLimiting), enable: true },
  };
};

/**
 * Reads the project's Wi-Fis with their addresses and speed limits: first the main one and that of the guests, which
 * are switched off if the project lacks them. Throws if they can't be read: a new Wi-Fi would replace an existing one.
 */
export const getSmartSceneWirelessList = async (
  network: NetworkRecord,
  knownVlans: VlanPool[] = [],
): Promise<SceneBusinessItem[]> => {
  const { ssids, sources } = await readWifisAndVlans(network, knownVlans);
  const placeholders = placeholdersFor(sources.vlans);
  let items = structuredClone(allSceneConfig.defaultWireItems).map((item) => ({ ...item, isOpen: false }));
  for (const ssid of ssids.filter(({ vlanId }) => vlanId)) {
    const wlanId = Number(ssid.wlanId);
    const numberedSsid = { ...ssid, wlanId };
    if (wlanId === MAIN_WLAN_ID || wlanId === GUEST_WLAN_ID) {
      items = items.map((item) =>
        item.wireCfg.wlanId === wlanId ? wifiAsConfigured(item, numberedSsid, item.workName, sources) : item,
      );
    } else {
      const newItem = initNewItem('wireless', items, placeholders);
      items = [...items, wifiAsConfigured(newItem, numberedSsid, ssid.ssidName, sources)];
    }
  }
  return items;
};
