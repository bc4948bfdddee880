import { I18n } from '#/core/text/I18n';
import { atCloudIfSupported } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { getVirtualDevList } from '#/services/cloud/topology';
import { isDefaultVlan } from '../config/cloudVlans';
import { getNetworkType } from '../config/getNetworkType';
import { initNewItem, takenNumbers } from '../config/initNewItem';
import type { SceneBusinessItem, SelectedDevice } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { readVlanPools } from './asking';
import { gatewayMarkedFor, readPortVlans } from './gatewayMarks';
import { positionOf, transSceneIpConfig, vlanRecordName } from './vlanRecords';

export const hasSwitches = ({ layers }: NetworkRecord): boolean =>
  !!layers?.some(({ name, onlineCount }) => name === 'switchLayer' && onlineCount > 0);

/** Returns the wired networks of a scene. Throws if they can't be read. */
export const getSmartSceneLineNetList = async (
  network: NetworkRecord,
  _fromNimbo = true,
  knownVlanRecords: VlanPool[] = [],
): Promise<SceneBusinessItem[]> => {
  const gatewaySn = gatewaySnOf(network);
  const isOnSwitches = hasSwitches(network);
  const isOnGateway = !isOnSwitches && getNetworkType(network) === 'ovra';
  const [vlans, table, nodes] = await Promise.all([
    knownVlanRecords.length ? knownVlanRecords : readVlanPools(network),
    isOnGateway && gatewaySn ? readPortVlans(network, gatewaySn) : [],
    atCloudIfSupported(network, getVirtualDevList),
  ]);

  const membersOf = ({ vlanId, swPortVlanSns = [] }: VlanPool): SelectedDevice[] => {
    if (isOnSwitches) return swPortVlanSns.map((serialNumber) => ({ serialNumber }));
    return isOnGateway && gatewaySn ? [gatewayMarkedFor(table, Number(vlanId), gatewaySn)] : [];
  };

  const takenBusinesses = takenNumbers(vlans);
  let items: SceneBusinessItem[] = [];
  for (const record of vlans) {
    const { desc, networkType, virtualSns = [], swDhcpPoolSn, gwDhcpPoolSn } = record;
    const vlanId = Number(record.vlanId);
    if (desc === IPTV_NAME || isDefaultVlan(vlanId) || networkType === 'WIRELESS') continue;
    const workName = vlanRecordName(vlans, vlanId, I18n.t('pageSceneConfig.unnamedWiredNet', { vlanEn: vlanId }));
    // VLANs with the same name are one business.
    const before = items.find((item) => item.workName === workName);
    const item = before ?? initNewItem('lineNet', items, takenBusinesses);
    const vlan = `${vlanId}`;
    items = [
      ...items.filter((business) => business !== before),
      {
        ...item,
        isOpen: true,
        workName,
        vlan,
        canGotoExtNet: true,
        canGotoOtherLan: true,
        dhcpPosition: positionOf(record),
        dhcpPoolSn: swDhcpPoolSn || gwDhcpPoolSn || '',
        ipRange: transSceneIpConfig(vlans, { ...item, vlan }),
        lineNetCfg: { hasSelectOnePort: true },
        networkType,
        virtualDevSelected: (nodes.nodeList ?? []).filter(
          ({ nodeSn, swType }) => swType === 'FOOL' && virtualSns.includes(nodeSn),
        ),
        devSelected: membersOf(record),
      },
    ];
  }
  return items;
};
