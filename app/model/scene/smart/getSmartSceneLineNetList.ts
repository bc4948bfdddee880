import { atCloudIfSupported } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { getVirtualDevList } from '#/services/cloud/topology';
import { isDefaultVlan } from '../config/cloudVlans';
import { isLedByRouter } from '../config/getNetworkType';
import { initNewItem, placeholdersFor, unnamedVlan } from '../config/initNewItem';
import type { SceneBusinessItem, SelectedDevice } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { readVlanPools } from './asking';
import { markedGatewayFor, readPortVlans } from './gatewayMarks';
import { positionOf, transSceneIpConfig, vlanRecordName } from './vlanRecords';

export const hasSwitches = ({ layers }: NetworkRecord): boolean =>
  !!layers?.some(({ name, onlineCount }) => name === 'switchLayer' && onlineCount > 0);

/**
 * Reads from the cloud the network's VLANs, unless `knownVlans` has them, and its unmanaged switches. `devicesIn`
 * returns the devices that have ports in a VLAN. Throws if something can't be read.
 */
const readVlansAndSwitches = async (network: NetworkRecord, knownVlans: VlanPool[]) => {
  const gatewaySn = gatewaySnOf(network);
  const isOnSwitches = hasSwitches(network);
  const isOnGateway = !isOnSwitches && !isLedByRouter(network) && !!gatewaySn;
  const [vlans, portTable, unmanagedDevices] = await Promise.all([
    knownVlans.length ? knownVlans : readVlanPools(network),
    isOnGateway ? readPortVlans(network, gatewaySn) : [],
    atCloudIfSupported(network, getVirtualDevList),
  ]);
  const devicesIn = ({ vlanId, swPortVlanSns = [] }: VlanPool): SelectedDevice[] => {
    // They may be offline.
    const switches = swPortVlanSns.map((serialNumber) => ({ serialNumber }));
    const gateway = markedGatewayFor(portTable, Number(vlanId), gatewaySn);
    return isOnGateway && (!switches.length || gateway.vuPorts?.includes(1)) ? [...switches, gateway] : switches;
  };
  const unmanagedSwitches = (unmanagedDevices.nodeList ?? []).filter(({ swType }) => swType === 'FOOL');
  return { vlans, devicesIn, unmanagedSwitches };
};

const isWired = ({ desc, vlanId, networkType }: VlanPool) =>
  desc !== IPTV_NAME && !isDefaultVlan(Number(vlanId)) && networkType !== 'WIRELESS';

/**
 * Reads the project's wired networks, each with its VLAN, addresses and devices. Throws if they can't be read.
 * `knownVlans`: the VLANs, if they have been read already.
 */
export const getSmartSceneLineNetList = async (
  network: NetworkRecord,
  _fromNimbo = true,
  knownVlans: VlanPool[] = [],
): Promise<SceneBusinessItem[]> => {
  const { vlans, devicesIn, unmanagedSwitches } = await readVlansAndSwitches(network, knownVlans);
  const placeholders = placeholdersFor(vlans);
  let businesses: SceneBusinessItem[] = [];
  for (const record of vlans.filter(isWired)) {
    const { networkType, virtualSns = [], swDhcpPoolSn, gwDhcpPoolSn } = record;
    const vlanId = Number(record.vlanId);
    const vlan = `${vlanId}`;
    const workName = vlanRecordName(vlans, vlanId, unnamedVlan('lineNet', vlanId));
    // VLANs with the same name are one wired network, which has the settings of the last one.
    const sameBusiness = businesses.find((business) => business.workName === workName);
    const item = sameBusiness ?? initNewItem('lineNet', businesses, placeholders);
    businesses = businesses.filter((business) => business !== sameBusiness);
    businesses.push({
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
      virtualDevSelected: unmanagedSwitches.filter(({ nodeSn }) => virtualSns.includes(nodeSn)),
      devSelected: devicesIn(record),
    });
  }
  return businesses;
};
