import { askIfAny, atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';
import { getSmartSceneAllFlowConfig, getSmartSceneGuestSsidConfig } from '#/services/cloud/smartSceneFlow';
import { getSmartSceneAclInfo, getSmartSceneSsidList, type SceneSsidConf } from '#/services/cloud/smartSceneNetworks';
import { GUESTS, initNewItem, takenNumbers } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { allSceneConfig, alwaysOn } from '../config/sceneDefaults';
import { readVlanPools } from './asking';
import { flowOf, positionOf, recordOf, transSceneIpConfig, vlanRecordName } from './vlanRecords';

const MAIN = 1;

/**
 * The Wi-Fis of a network's scene: first the main one and that of the guests, which are closed where there is none. Fails
 * when the cloud doesn't tell: a new Wi-Fi would take the place of one that is there.
 */
export const getSmartSceneWirelessList = async (
  network: NetworkRecord,
  known: VlanPool[] = [],
): Promise<SceneBusinessItem[]> => {
  const [vlans, ssids, isolated, guests, flow] = await Promise.all([
    known.length ? known : readVlanPools(network),
    atCloud(network, getSmartSceneSsidList),
    atCloud(network, getSmartSceneAclInfo),
    askIfAny(network, getSmartSceneGuestSsidConfig),
    askIfAny(network, getSmartSceneAllFlowConfig),
  ]);
  const gatewaySn = gatewaySnOf(network);

  const policyOf = (wlanId: number, first: string) =>
    wlanId === GUESTS
      ? guests.list?.find((one) => Number(one.wlanId) === GUESTS)?.flowIpPolicyList?.[0]
      : flow.flowIpPolicyList?.find(({ ipStart }) => ipStart === first);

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
      flowCfg: { ...flowOf(policyOf(wlanId, ipRange.ipaddr), item.flowCfg), enable: true },
    };
  };

  const taken = takenNumbers(vlans);
  let items = structuredClone(allSceneConfig.defaultWireItems).map((item) => ({ ...item, isOpen: false }));
  for (const { wlanId: id, vlanId, ...ssid } of demandList(ssids.data)) {
    if (!vlanId) continue;
    const own = { ...ssid, wlanId: Number(id), vlanId };
    items =
      own.wlanId === MAIN || own.wlanId === GUESTS
        ? items.map((item) => (item.wireCfg.wlanId === own.wlanId ? take(item, own, item.workName) : item))
        : [...items, take(initNewItem('wireless', items, taken), own, own.ssidName)];
  }
  return items;
};
