import { I18n } from '#/core/text/I18n';
import type { DeviceListQuery } from '#/model/devices/DeviceListQuery';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { leaderFirst } from '#/model/devices/leader';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { type GatewayPort, getGwPortStatus } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { isLedByRouter } from '../config/getNetworkType';
import { lanNumbers } from '../config/lanNumbers';
import { initVuPortLinked } from '../config/portMarks';
import { IPTV_MARK } from '../config/SceneChange';
import { FREE_PORT, portMarkOf, type SceneItem } from '../config/SceneSwitch';
import type { SceneApplicationItem, SceneBusinessItem } from '../config/SceneWorkConfig';
import { isPortIn, type PortVlans } from '../needs/gatewayPorts';
import { readPortVlans } from './gatewayMarks';
import { getSmartSceneIptvInfo } from './getSmartSceneIptvInfo';
import { getSmartSceneLineNetList } from './getSmartSceneLineNetList';

export type GatewaySituation = {
  code: number;
  msg: string;
  gateWayInfo?: DeviceRecord;
  gwPortStatusList?: GatewayPort[];
  /** The LAN ports by their numbers from 0. */
  lanPortIdList?: number[];
  /** For each LAN port the mark of the item that has it, or -1. */
  vuPortSelected?: number[];
  /** For each LAN port 1 if one of our devices is connected to it. */
  vuLinkTlDevPorts?: number[];
};

const isActive = ({ enable, isOpen }: SceneItem) => enable && isOpen;

/** Returns the positions of the LAN ports that an item has: as it says itself, or by its VLAN. */
const positionsOf = (
  { vlan, devSelected }: Pick<SceneBusinessItem, 'vlan' | 'devSelected'>,
  table: PortVlans,
  portCount: number,
) => {
  const positions = Array.from({ length: portCount }, (_, position) => position);
  const isChosen = (position: number) => devSelected.some(({ vuPorts }) => (vuPorts?.[position] ?? 0) > 0);
  return positions.filter((position) => isChosen(position) || isPortIn(table, Number(vlan), position));
};

/**
 * Returns for each LAN port of the gateway a mark that says what uses it: a wired network, television or nothing. If
 * several use it, the first one counts. But a port with an unmanaged switch gets the mark of the wired network that the
 * switch belongs to, unless it is the first LAN port or a managed device is connected to the switch.
 */
const marksOf = (
  portCount: number,
  gatewaySn: string,
  table: PortVlans,
  wiredBusinesses: SceneBusinessItem[],
  applications: SceneApplicationItem[],
): number[] => {
  const marks = Array.from({ length: portCount }, () => FREE_PORT);
  const markFreePorts = (item: Pick<SceneBusinessItem, 'vlan' | 'devSelected'>, mark: number) => {
    for (const position of positionsOf(item, table, portCount)) {
      if (marks[position] === FREE_PORT) marks[position] = mark;
    }
  };
  for (const business of wiredBusinesses.filter(isActive)) {
    markFreePorts(business, portMarkOf(business));
    for (const { parentSn, parentPortId, childHasManager } of business.virtualDevSelected ?? []) {
      const isAtGateway = parentSn === gatewaySn && parentPortId >= 2 && parentPortId <= portCount;
      if (isAtGateway && !childHasManager) marks[parentPortId - 1] = portMarkOf(business);
    }
  }
  for (const item of applications) if (item.key === 'iptv' && isActive(item)) markFreePorts(item, IPTV_MARK);
  return marks;
};

/**
 * Reads the project's gateway and its ports, and which wired network or television has taken each port; of a
 * command-line router only the ports. `wired`, `applications`: the wired networks and applications, if they have been
 * read already. Never throws: `code` is 0 if all went well.
 */
export const initSmartSceneGwInfo = async (
  network: NetworkRecord,
  wired?: SceneBusinessItem[],
  applications?: SceneApplicationItem[],
  fromNimbo = true,
): Promise<GatewaySituation> => {
  const query: DeviceListQuery = { page: 1, workRole: 'gwLayer', perPage: 1000 };
  const devices = await getDevicesList(network, fromNimbo, query);
  const [gateWayInfo] = leaderFirst(network, devices.deviceList);
  if (!gateWayInfo || !isOnlineNow(gateWayInfo)) {
    return { code: -1103, msg: devices.success ? I18n.t('NetSceneSmart.noOnlineGw') : devices.msg };
  }
  const sn = gateWayInfo.serialNumber || network.mainDeviceSn || '';
  const reply = await callInTenant(network, () => getGwPortStatus(sn));
  const gwPortStatusList = reply.success && reply.data?.data;
  if (!gwPortStatusList) return { code: -1102, msg: reply.msg };
  const lanPortIdList = lanNumbers(gwPortStatusList);
  const situation = { code: 0, msg: '', gateWayInfo, gwPortStatusList, lanPortIdList };
  if (isLedByRouter(network)) return situation;

  try {
    const [table, wiredBusinesses, currentApplications] = await Promise.all([
      readPortVlans(network, sn),
      wired?.length ? wired : getSmartSceneLineNetList(network, fromNimbo),
      applications?.length
        ? applications
        : getSmartSceneIptvInfo(network, fromNimbo).then((television) => [television]),
    ]);
    const vuPortSelected = marksOf(lanPortIdList.length, sn, table, wiredBusinesses, currentApplications);
    const vuLinkTlDevPorts = await initVuPortLinked(network, fromNimbo, vuPortSelected, gwPortStatusList);
    return { ...situation, vuPortSelected, vuLinkTlDevPorts };
  } catch (error) {
    return { code: -1102, msg: failed(error).msg };
  }
};
