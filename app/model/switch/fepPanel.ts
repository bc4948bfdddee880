import { macText } from '#/core/helpers/mac';
import { tryLater } from '#/core/text/tryLater';
import { type FepSocket, fepPanel, isChassis } from '#/model/catalog/fepPanels';
import { kestroCmdArrUrl } from '#/services/device/batch';
import { hasSessionEnded } from '#/services/device/DeviceError';
import { parseData } from '#/services/device/parseData';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import {
  type AggregateGroup,
  failureOf,
  type GroupPort,
  isPort,
  type PanelSocket,
  type SwitchPort,
  type SwitchSlot,
  switchCodes,
} from '#/services/switch/SwitchPort';
import { speedText } from '#/services/switch/webApi/portBase';
import { kestroGetPortCommon, refusalOf } from '#/services/switch/webApi/switchCommand';
import { _getAggregationPort, type Counters, getMacListFep, toTraffic } from '#/services/switch/webApi/switchReads';

/** What all modules of the switch tell about one port. */
type PortFacts = Counters & {
  enable?: number;
  c_speed?: string;
  c_duplex?: string;
  c_flowcontrol?: unknown;
  media_type?: number;
  description?: string;
  status?: 'on' | 'off';
  speed?: string;
  duplex?: string;
  media_flag?: number;
  media_type_real?: number;
  pvid?: number;
  permitvlan?: string;
  mode?: string;
  poe?: number;
  poe_status?: 'on' | 'off' | 'error';
  power?: number;
  loop?: number;
};

/** Totals in watts. */
type PoeTotals = { power_total?: number; power_cons?: number; off_reason?: string };

const command = (method: 'devSta.get' | 'devConfig.get', module: string) => ({ method, params: { module } });

const plainModules = [
  command('devSta.get', 'port_info'),
  command('devSta.get', 'port_base'),
  command('devConfig.get', 'port_phy'),
  command('devSta.get', 'flow_status'),
  command('devConfig.get', 'port_vlan'),
];
const poeModules = [command('devConfig.get', 'poe_port'), command('devSta.get', 'poe')];
const loopModules = [command('devSta.get', 'lgp_port_status')];

type Document = PoeTotals & { data?: PortFacts[]; list?: PortFacts[] };

/** `count`: the number of ports without the groups, which some modules list, too. */
type PortsResult = {
  code: number;
  msg: string;
  isUnanswered?: true;
  ports?: Map<number, PortFacts>;
  count?: number;
  poe?: PoeTotals;
};

/** Joins what the modules tell about each port. */
const joinFacts = (lists: PortFacts[][]): Map<number, PortFacts> => {
  const ports = new Map<number, PortFacts>();
  for (const facts of lists.flat()) {
    const lpid = Number(facts.lpid);
    ports.set(lpid, { ...ports.get(lpid), ...facts, lpid });
  }
  return ports;
};

/**
 * Reads on site, in one request, what a managed switch knows about its ports. Fails if a list is empty: an incomplete
 * panel would mislead. `hasPoe`: it supplies devices with power. `hasLoops`: it detects loops.
 */
const readFepPortModules = async (
  host: string,
  sid: string,
  hasPoe: boolean,
  hasLoops: boolean,
): Promise<PortsResult> => {
  const commands = [...plainModules, ...(hasPoe ? poeModules : []), ...(hasLoops ? loopModules : [])];
  const { success, code, data, isUnanswered, isSessionOver } = await kestroCmdArrUrl(host, sid, commands, true);
  if (!success) {
    return failureOf({ code: isSessionOver ? switchCodes.wrongPassword : code, msg: tryLater(), isUnanswered });
  }
  const documents = (Array.isArray(data) ? data : []).map((document) => parseData(document) as Document);
  const lists = documents.map((document) => (refusalOf(document) ? [] : (document?.data ?? document?.list ?? [])));
  if (lists.length < commands.length || lists.some((list) => !list.length)) {
    return failureOf({ code: switchCodes.failed, msg: tryLater() });
  }
  return {
    code: 0,
    msg: '',
    ports: joinFacts(lists),
    count: lists[0]?.length,
    // The second of the `poeModules`.
    poe: hasPoe ? documents[plainModules.length + 1] : undefined,
  };
};

const yes = (isTrue: boolean) => (isTrue ? 'true' : 'false');
const FIBRE_MEDIA = 2;

/** The settings that ports and groups have in common. */
const settingsOf = ({ enable, mode, pvid, permitvlan }: PortFacts) =>
  ({
    enable: yes(enable === 1),
    type: mode === 'trunk' ? 'Trunk' : 'Access',
    vlan: pvid,
    vlanList: permitvlan,
  }) satisfies Partial<SwitchPort>;

/** Whether the port supplies power. */
const poeStatusOf = ({ poe, poe_status }: PortFacts) => {
  if (poe === undefined) return 'Unsupport';
  if (poe_status === 'error') return 'Erroneous';
  return poe_status === 'on' ? 'On' : 'Off';
};

/** Converts what a managed switch reports about a port to what screens show. */
const toPort = (
  facts: PortFacts,
  { ifname, isFibre }: NonNullable<FepSocket>,
  groups: AggregateGroup[],
): SwitchPort => {
  const { lpid, media_type_real } = facts;
  const name = `Port ${lpid + 1}`;
  const traffic = toTraffic(facts);
  return {
    port: lpid,
    order: lpid + 1,
    name,
    alias: name,
    portName: ifname,
    portType: (media_type_real ? media_type_real === FIBRE_MEDIA : isFibre) ? 'portG' : 'port',
    ...settingsOf(facts),
    status: facts.status === 'on' ? 'Up' : 'Down',
    loopState: facts.loop === 1,
    speedConf: speedText(facts.c_speed),
    speed: speedText(facts.speed),
    duplexMode: facts.c_duplex,
    duplexModeCurrent: facts.duplex,
    flowCtl: facts.c_flowcontrol,
    description: facts.description,
    media_type: facts.media_type,
    media_type_real,
    media_flag: facts.media_flag,
    upRate: traffic.txSpeed,
    downRate: traffic.rxSpeed,
    input: traffic.rxBytes,
    output: traffic.txBytes,
    txPackage: traffic.txGood,
    rxPackage: traffic.rxGood,
    poeAdminStatus: facts.poe === 1 ? 'On' : 'Off',
    poeStatus: poeStatusOf(facts),
    powerUsed: facts.power ?? 0,
    aggregate_port: groups.find((group) => group.lpid.map(Number).includes(lpid))?.aggregateport ?? -1,
  };
};

type Board = Omit<SwitchSlot, 'data'> & { rows: FepSocket[][] };

const boardsFailureFor = (isSessionOver: boolean) => ({
  code: isSessionOver ? switchCodes.wrongPassword : switchCodes.failed,
  msg: tryLater(),
});

/**
 * Returns the boards of a managed switch with their sockets, or the failure. A chassis says which boards are in it;
 * other models have a single one.
 */
const getFepSlotPanels = async (
  host: string,
  sid: string,
  model: string,
): Promise<Board[] | ReturnType<typeof failureOf>> => {
  if (!isChassis(model)) return [{ slot: '1', status: 'ON', rows: fepPanel(model) }];
  type SlotStates = { data?: { slot: string; status: string }[] };
  const slotStates = await kestroGetPortCommon<SlotStates>(host, sid, 'devSta.get', 'slot_status', {}, true);
  if (!slotStates.success || !slotStates.data?.data) return boardsFailureFor(hasSessionEnded(slotStates));
  let isSessionOver = false;
  const info = await kestroSysinfoUrl(host, sid).catch((error) => {
    isSessionOver = hasSessionEnded(error);
    return undefined;
  });
  const cards = info?.switchSlot;
  if (!cards) return boardsFailureFor(isSessionOver);
  // The numbers of the ports (`lpid`) go on from board to board.
  let firstLpid = 0;
  return slotStates.data.data.map(({ slot, status }) => {
    const card = cards.find((otherCard) => `${otherCard.slot}` === `${slot}`);
    const rows = card ? fepPanel(card.product_class, { slot: `${slot}`, first: firstLpid }) : [];
    firstLpid += rows.flat().filter(Boolean).length;
    return {
      slot,
      status,
      rows,
      productClass: card?.product_class,
      hardwareVersion: card?.hardware_version,
      softwareVersion: card?.software_version,
      serialNumber: card?.serial_num,
    };
  });
};

/** If the switch lists no settings for the group itself, they are those of its members. */
const toGroupPort = (group: AggregateGroup, ports: Map<number, PortFacts>, count: number) => {
  const aggregate_port = Number(group.aggregateport);
  const port = count + aggregate_port - 1;
  const facts = ports.get(port) ?? ports.get(Number(group.lpid[0]));
  const name = `Ag${aggregate_port}`;
  const settings = facts ? settingsOf(facts) : {};
  return { ...settings, aggregate_port, port, lpid: port, order: port + 1, name, alias: name, portName: name };
};

/** Finds the port or group on which the switch hears the network's gateway. */
const findUplink = async (
  host: string,
  sid: string,
  gatewayMac?: string,
): Promise<{ code: number; uplinkPort?: number }> => {
  if (!gatewayMac) return { code: 0 };
  const macaddr = macText(gatewayMac);
  const { code, data = [] } = await getMacListFep(host, sid, { index: 1, size: 50, macaddr });
  return { code, uplinkPort: data.find((entry) => macText(entry.mac) === macaddr)?.l };
};

const MAX_GROUP_PORTS = 8;

export type FepPanel = {
  code: number;
  msg: string;
  isUnanswered?: true;
  data?: SwitchSlot[];
  updateTime?: number;
  dataPoe?: PoeTotals;
  /** How many groups there can be, and how many ports in one. */
  aggregatePortAbility?: { memberNum: number; total: number };
  aggregatePortData?: GroupPort[];
  /** Absent when that could not be read. */
  support_lgp?: boolean;
  /** No port is marked as the uplink, because it could not be read. */
  isUplinkUnread?: true;
};

/** Whether the switch will answer with a new login, or later. */
const isEnded = ({ code }: Pick<FepPanel, 'code'>) =>
  code === switchCodes.wrongPassword || code === switchCodes.unreachable;

const hasPoe = (model: string) => model.endsWith('-P');

/** Puts the ports of a board where they are on its front. */
const toSlot = (
  { rows, ...board }: Board,
  ports: Map<number, PortFacts>,
  groups: AggregateGroup[],
  isUplink: (port: SwitchPort) => boolean,
): SwitchSlot => {
  const toSocket = (socket: FepSocket, portLine: number): PanelSocket => {
    const facts = socket && ports.get(socket.lpid);
    if (!facts) return {};
    const port = toPort(facts, socket, groups);
    const uplink = isUplink(port);
    return { ...port, uplink, isUplink: yes(uplink), slot: board.slot, slotStatus: board.status, portLine };
  };
  return { ...board, data: rows.map((row, portLine) => row.map((socket) => toSocket(socket, portLine))) };
};

/**
 * Reads on site the ports on the front of a managed switch, with their state and settings. Ports are numbered as the
 * switch numbers them, from 0. The switch doesn't know its uplink: it is the port on which the network's gateway,
 * `gatewayMac`, is heard.
 */
export const getFepPortInfoList = async (
  host: string,
  sid: string,
  model: string,
  gatewayMac?: string,
): Promise<FepPanel> => {
  const loopGuard = await kestroGetPortCommon(host, sid, 'devConfig.get', 'lgp', {}, true);
  if (isEnded(loopGuard)) return loopGuard;
  const boards = await getFepSlotPanels(host, sid, model);
  if (!Array.isArray(boards)) return boards;
  const portsResult = await readFepPortModules(host, sid, hasPoe(model), loopGuard.success);
  const { code, msg, ports, poe, count = 0 } = portsResult;
  if (code !== 0 || !ports) return failureOf(portsResult);
  const groupsResult = await _getAggregationPort({ item: { ip: host, kestroUserToken: sid } });
  if (!groupsResult.success) return failureOf(groupsResult);
  const groups = groupsResult.data ?? [];
  const aggregatePortData = groups.map((group) => toGroupPort(group, ports, count));

  const { code: uplinkCode, uplinkPort } = await findUplink(host, sid, gatewayMac);
  if (uplinkCode === switchCodes.wrongPassword) return failureOf({ code: uplinkCode, msg: tryLater() });
  // `failed` only says that the switch doesn't hear the gateway.
  const isUplinkUnread = uplinkCode !== 0 && uplinkCode !== switchCodes.failed;
  // The gateway may be heard on a group. Then all its ports are uplinks.
  const uplinkGroup = aggregatePortData.find(({ port }) => port === uplinkPort)?.aggregate_port;
  const isUplink = ({ port, aggregate_port }: SwitchPort) =>
    uplinkPort !== undefined && (port === uplinkPort || aggregate_port === uplinkGroup);
  return {
    code,
    msg,
    data: boards.map((board) => toSlot(board, ports, groups, isUplink)),
    updateTime: Date.now(),
    dataPoe: poe,
    // The switch also lists the groups without members.
    aggregatePortAbility: { memberNum: MAX_GROUP_PORTS, total: groups.length },
    aggregatePortData,
    support_lgp: loopGuard.code === switchCodes.pageFailed ? undefined : loopGuard.success,
    ...(isUplinkUnread && { isUplinkUnread }),
  };
};

/** Reads one port, by the number that people read. */
export const getFepPortInfo = async (host: string, sid: string, model: string, order: number) => {
  const panel = await getFepPortInfoList(host, sid, model);
  const { code, msg, data } = panel;
  if (code !== 0) return failureOf(panel);
  return {
    code,
    msg,
    data: data?.flatMap((slot) => slot.data.flat()).find((socket) => isPort(socket) && socket.order === order),
  };
};
