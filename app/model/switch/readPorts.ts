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
  const firstSlot = slots.success ? slots.data?.[0] : undefined;
  if (!firstSlot) return [];
  const { onlineModule = '', devId, slotId } = firstSlot;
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

/** Marks each port with the number of its group, and with the state of its board. */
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

const noGroups = { aggregationList: [], aggregatePortData: [] };

/**
 * Reads the ports of a managed switch through the cloud, with the groups in which ports are joined, and whether the
 * switch can protect itself against loops.
 */
const readPortsInCloud = async (network: NetworkRecord, device: Switch): Promise<SwitchPorts> => {
  const { serialNumber } = device;
  const panel = await readCloudPanel(network, serialNumber);
  const loopGuard = await callInTenant(network, () => lgpSupportNimbo(serialNumber));
  const listedGroups = await readAggregationGroups({ network, fromNimbo: true }, device);
  const aggregationList = listedGroups.length ? listedGroups : groupsOfMembers(panel);
  const readGroupPorts = () => getAggregationListFromNimbo(serialNumber);
  // If the cloud knows members, a refusal doesn't say that there are no groups.
  const groupPorts = await (listedGroups.length
    ? atCloud(network, readGroupPorts)
    : atCloudIfSupported(network, readGroupPorts));
  return {
    forMatterPortData: withGroups(panel, aggregationList),
    aggregationList,
    aggregatePortData: groupPorts.data ?? [],
    support_lgp: loopGuard.success ? loopGuard.support : undefined,
  };
};

/** Reads the ports of a managed switch from the switch itself. */
const readPortsOnSite = async (network: NetworkRecord, device: Switch): Promise<SwitchPorts> => {
  const gatewayMac = await gatewayAddress(network);
  const readPanel = (ip: string, login: string) => getFepPortInfoList(ip, login, modelOf(device), gatewayMac);
  const panel = await askSwitch({ network, item: device }, readPanel);
  const { code, data = [], aggregatePortData = [], support_lgp, isUplinkUnread } = panel;
  if (code !== 0 || isUplinkUnread) return { ...noGroups, forMatterPortData: [] };
  const aggregationList = await readAggregationGroups({ network, fromNimbo: false }, device);
  return { forMatterPortData: withGroups(data, aggregationList), aggregationList, aggregatePortData, support_lgp };
};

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
  const isManaged = kind === 'FEP' || kind === 'SWITCH';
  if (isManaged) return (fromNimbo ? readPortsInCloud : readPortsOnSite)(network, device);
  // Smart switches have no groups. On site, nothing needs their panel.
  const panel = fromNimbo ? await readCloudPanel(network, device.serialNumber) : [];
  return { ...noGroups, forMatterPortData: panel, support_lgp: kind === 'LOQ' };
};
