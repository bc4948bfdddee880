import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { atCloud, atCloudIfSupported } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { callInTenant } from '#/services/cloud/tenants';
import {
  getAggregationListFromNimbo,
  getAggregationSetNimbo,
  resetAggreProtList,
} from '#/services/switch/cloud/aggregation';
import { lgpSupportNimbo } from '#/services/switch/cloud/loops';
import { portsList, slotInfo } from '#/services/switch/cloud/panel';
import {
  type AggregateGroup,
  type GroupPort,
  isPort,
  type SwitchPort,
  type SwitchSlot,
} from '#/services/switch/SwitchPort';
import { _getAggregationPort } from '#/services/switch/webApi/switchReads';
import { askSwitch } from './askSwitch';
import { getFepPortInfoList } from './fepPanel';
import { gatewayAddress } from './gatewayAddress';
import { modelOf } from './readPort';

/** What a tool that works on all ports of a switch needs to know of them. */
type SwitchPorts = {
  /** Empty if the panel, or the uplink, could not be read. */
  forMatterPortData: SwitchSlot[];
  aggregationList: AggregateGroup[];
  aggregatePortData: GroupPort[];
  /** Whether it can guard its ports against loops. Absent when that could not be read. */
  support_lgp?: boolean;
};

type Switch = DeviceRecord & { kestroUserToken?: string; ip?: string; product?: string; deviceType?: string };

/** A switch's ports as the cloud last collected them. None when they could not be read. */
export const readCloudPanel = async (network: NetworkRecord, serialNumber: string): Promise<SwitchSlot[]> => {
  const slots = await callInTenant(network, () => slotInfo(serialNumber));
  const first = slots.success ? slots.data?.[0] : undefined;
  if (!first) return [];
  const { onlineModule = '', devId, slotId } = first;
  const panel = await portsList(network, serialNumber, onlineModule, devId, slotId);
  return panel.code === 0 ? (panel.data ?? []) : [];
};

/** Reads the groups of a managed switch, through the cloud or from the switch. Throws if no answer comes. */
export const readAggregationGroups = async (
  { network, fromNimbo }: NetworkTarget,
  device: Switch,
): Promise<AggregateGroup[]> => {
  if (fromNimbo) {
    const { data = [] } = await atCloudIfSupported(network, () => getAggregationSetNimbo(device.serialNumber));
    return resetAggreProtList(data);
  }
  const read = (ip: string, kestroUserToken: string) => _getAggregationPort({ item: { ip, kestroUserToken } });
  return (await ensureSuccess(askSwitch({ network, item: device }, read))).data ?? [];
};

type CloudPort = SwitchPort & { portGroupId?: number };

/** Returns the groups that the ports themselves name, for a cloud that doesn't list them. */
const groupsOfMembers = (panel: SwitchSlot[]): AggregateGroup[] =>
  resetAggreProtList(
    panel
      .flatMap(({ data }) => data.flat())
      .filter((socket): socket is CloudPort => isPort(socket) && !!(socket as CloudPort).portGroupId)
      .map(({ portGroupId, port }) => ({ aggregateId: Number(portGroupId), portId: port })),
  );

const withGroups = (panel: SwitchSlot[], groups: AggregateGroup[]): SwitchSlot[] =>
  panel.map((slot) => ({
    ...slot,
    data: slot.data.map((row) =>
      row.map((socket) => {
        if (!isPort(socket)) return socket;
        const groupNumber = groups.findLast(({ lpid }) => lpid.map(Number).includes(socket.port))?.aggregateport;
        return { ...socket, aggregate_port: groupNumber ?? (socket.aggregate_port || -1), slotStatus: slot.status };
      }),
    ),
  }));

/**
 * Reads a switch's ports with their groups, and whether it can guard itself against loops. Throws if the groups can't
 * be read: their members would seem to be single ports. Each request enters the network's tenant by itself.
 */
export const getPortMsgCommon = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  _list: unknown,
  device: Switch,
): Promise<SwitchPorts> => {
  const kind = device.productType ?? device.product;
  const isLoq = kind === 'LOQ';
  const isManaged = kind === 'FEP' || kind === 'SWITCH';
  const { serialNumber } = device;
  const plain = { aggregationList: [], aggregatePortData: [] };

  if (fromNimbo) {
    const panel = await readCloudPanel(network, serialNumber);
    if (!isManaged) return { ...plain, forMatterPortData: panel, support_lgp: isLoq };
    const guard = await callInTenant(network, () => lgpSupportNimbo(serialNumber));
    const aggregationGroups = await readAggregationGroups({ network, fromNimbo }, device);
    const aggregationList = aggregationGroups.length ? aggregationGroups : groupsOfMembers(panel);
    const listGroups = () => getAggregationListFromNimbo(serialNumber);
    // If the cloud knows members, a refusal doesn't say that there are no groups.
    const listed = await (aggregationGroups.length
      ? atCloud(network, listGroups)
      : atCloudIfSupported(network, listGroups));
    return {
      forMatterPortData: withGroups(panel, aggregationList),
      aggregationList,
      aggregatePortData: listed.data ?? [],
      support_lgp: guard.success ? guard.support : undefined,
    };
  }
  if (!isManaged) return { ...plain, forMatterPortData: [], support_lgp: isLoq };
  const gatewayMac = await gatewayAddress(network);
  const look = (ip: string, login: string) => getFepPortInfoList(ip, login, modelOf(device), gatewayMac);
  const target = { network, item: device };
  const { code, data = [], aggregatePortData = [], support_lgp, isUplinkUnread } = await askSwitch(target, look);
  if (code !== 0 || isUplinkUnread) return { ...plain, forMatterPortData: [] };
  const aggregationList = await readAggregationGroups({ network, fromNimbo }, device);
  return {
    forMatterPortData: withGroups(data, aggregationList),
    aggregationList,
    aggregatePortData,
    support_lgp,
  };
};
