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
import { getNetworkType } from '../config/getNetworkType';
import { initVuPortLinked } from '../config/portMarks';
import { IPTV_MARK } from '../config/SceneChange';
import { FREE_PORT, markOf, type SceneItem } from '../config/SceneSwitch';
import type { SceneApplicationItem, SceneBusinessItem } from '../config/SceneWorkConfig';
import { isIn, type PortVlans } from '../needs/gatewayPorts';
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

const isInUse = ({ enable, isOpen }: SceneItem) => enable && isOpen;

/** Returns the marks of the LAN ports, from what the items and the gateway's table say. */
const marksOf = (
  count: number,
  sn: string,
  table: PortVlans,
  wired: SceneBusinessItem[],
  applications: SceneApplicationItem[],
): number[] => {
  const marks = Array.from({ length: count }, () => FREE_PORT);
  const take = (item: { vlan: string; devSelected: SceneBusinessItem['devSelected'] }, mark: number) => {
    const chosen = item.devSelected.flatMap(({ vuPorts }) => (vuPorts ? [vuPorts] : []));
    for (const [position, before] of marks.entries()) {
      const isTaken = chosen.some((ports) => (ports[position] ?? 0) > 0) || isIn(table, Number(item.vlan), position);
      if (isTaken && before === FREE_PORT) marks[position] = mark;
    }
  };
  for (const item of wired.filter(isInUse)) {
    take(item, markOf(item));
    for (const { parentSn, parentPortId, childHasManager } of item.virtualDevSelected ?? []) {
      if (parentSn !== sn || childHasManager || parentPortId < 2 || parentPortId > count) continue;
      marks[parentPortId - 1] = markOf(item);
    }
  }
  for (const item of applications) if (item.key === 'iptv' && isInUse(item)) take(item, IPTV_MARK);
  return marks;
};

/**
 * Returns the network's gateway with its ports, and in an "ovra" network the items that have them. `wired`, `applications`: the
 * items, if they are known.
 */
export const initSmartSceneGwInfo = async (
  network: NetworkRecord,
  wired?: SceneBusinessItem[],
  applications?: SceneApplicationItem[],
  fromNimbo = true,
): Promise<GatewaySituation> => {
  const query: DeviceListQuery = { page: 1, workRole: 'gwLayer', perPage: 1000 };
  const list = await getDevicesList(network, fromNimbo, query);
  const [gateWayInfo] = leaderFirst(network, list.deviceList);
  if (!gateWayInfo || !isOnlineNow(gateWayInfo)) {
    return { code: -1103, msg: list.success ? I18n.t('NetSceneSmart.noOnlineGw') : list.msg };
  }
  const sn = gateWayInfo.serialNumber || network.mainDeviceSn || '';
  const reply = await callInTenant(network, () => getGwPortStatus(sn));
  const gwPortStatusList = reply.success && reply.data?.data;
  if (!gwPortStatusList) return { code: -1102, msg: reply.msg };
  const lanPortIdList = gwPortStatusList
    .filter(({ type }) => type.toUpperCase() === 'LAN')
    .map(({ port }) => Number(port) - 1);
  const situation = { code: 0, msg: '', gateWayInfo, gwPortStatusList, lanPortIdList };
  if (getNetworkType(network) !== 'ovra') return situation;
  try {
    const [table, businesses, programmes] = await Promise.all([
      readPortVlans(network, sn),
      wired?.length ? wired : getSmartSceneLineNetList(network, fromNimbo),
      applications?.length ? applications : getSmartSceneIptvInfo(network, fromNimbo).then((item) => [item]),
    ]);
    const vuPortSelected = marksOf(lanPortIdList.length, sn, table, businesses, programmes);
    const vuLinkTlDevPorts = await initVuPortLinked(network, fromNimbo, vuPortSelected, gwPortStatusList);
    return { ...situation, vuPortSelected, vuLinkTlDevPorts };
  } catch (error) {
    return { code: -1102, msg: failed(error).msg };
  }
};
