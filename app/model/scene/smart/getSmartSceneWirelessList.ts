import { atCloud, atCloudIfSupported } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';
import { getSmartSceneAllFlowConfig, getSmartSceneGuestSsidConfig } from '#/services/cloud/smartSceneFlow';
import { getSmartSceneAclInfo, getSmartSceneSsidList, type SceneSsidConf } from '#/services/cloud/smartSceneNetworks';
import { GUEST_WLAN_ID, initNewItem, takenNumbers } from '../config/initNewItem';
import type { FlowCfg, SceneBusinessItem } from '../config/SceneWorkConfig';
import { allSceneConfig, alwaysOn } from '../config/sceneDefaults';
import { addressesOf, flowOf, limitOf } from '../needs/limitRules';
import { readIfPlanned, readVlanPools } from './asking';
import { positionOf, recordOf, transSceneIpConfig, vlanRecordName } from './vlanRecords';

const MAIN = 1;

/**
 * Returns the Wi-Fis of a scene: first the main one and that of the guests, switched off if missing. Throws if they can't be
 * read: a new Wi-Fi would replace an existing one.
 */
export const getSmartSceneWirelessList = async (
  network: NetworkRecord,
  knownVlanRecords: VlanPool[] = [],
): Promise<SceneBusinessItem[]> => {
  const [vlans, ssids, isolated, guests, flow] = await Promise.all([
    knownVlanRecords.length ? knownVlanRecords : readVlanPools(network),
    atCloud(network, getSmartSceneSsidList),
    atCloud(network, getSmartSceneAclInfo),
    atCloudIfSupported(network, getSmartSceneGuestSsidConfig),
    readIfPlanned(network, () => atCloud(network, getSmartSceneAllFlowConfig)),
  ]);
  const gatewaySn = gatewaySnOf(network);

  const { globalList, flowIpPolicyList = [] } = flow ?? {};
  const isLimiting = !globalList?.length || globalList.some(({ isEnable }) => isEnable);
  const theirs = guests.list?.find((one) => Number(one.wlanId) === GUEST_WLAN_ID)?.flowIpPolicyList ?? [];
  const flowFor = (wlanId: number, record: VlanPool | undefined, before: FlowCfg): FlowCfg => {
    const rules = wlanId === GUEST_WLAN_ID ? [...theirs, ...flowIpPolicyList] : flowIpPolicyList;
    const rule = record && limitOf(rules, addressesOf(record));
    return { ...flowOf(rule, before, isLimiting), enable: true };
  };

  const take = (item: SceneBusinessItem, ssid: SceneSsidConf & { vlanId: number }, name: string): SceneBusinessItem => {
    const { wlanId, ssidName, password, tmngt } = ssid;
    const vlanId = Number(ssid.vlanId);
    const record = recordOf(vlans, vlanId);
    const ipRange = transSceneIpConfig(vlans, { ...item, vlan: `${vlanId}` });
    return {
      ...item,
      enable: true,
      isOpen: true,
      workName: vlanRecordName(vlans, vlanId, name),
      wireCfg: { wlanId, ssidName, ssidPassword: password || '' },
      vlan: `${vlanId}`,
      canGotoExtNet: true,
      canGotoOtherLan: !isolated.list?.some((one) => Number(one) === vlanId),
      tmngt: tmngt ?? alwaysOn(),
      networkType: record?.networkType,
      dhcpPosition: positionOf(record),
      dhcpPoolSn: record?.swDhcpPoolSn || record?.gwDhcpPoolSn || gatewaySn,
      ipRange,
      flowCfg: flowFor(wlanId, record, item.flowCfg),
    };
  };

  const takenBusinesses = takenNumbers(vlans);
  let items = structuredClone(allSceneConfig.defaultWireItems).map((item) => ({ ...item, isOpen: false }));
  for (const { wlanId: id, vlanId, ...ssid } of demandList(ssids.data)) {
    if (!vlanId) continue;
    const numberedSsid = { ...ssid, wlanId: Number(id), vlanId };
    items =
      numberedSsid.wlanId === MAIN || numberedSsid.wlanId === GUEST_WLAN_ID
        ? items.map((item) =>
            item.wireCfg.wlanId === numberedSsid.wlanId ? take(item, numberedSsid, item.workName) : item,
          )
        : [...items, take(initNewItem('wireless', items, takenBusinesses), numberedSsid, numberedSsid.ssidName)];
  }
  return items;
};
