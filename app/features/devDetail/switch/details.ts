import { _getVlanMode } from '#/components/switch/switchPage';
import { checkTolvarPorductByOui, formatMac } from '#/core/helpers/mac';
import type { StopFlag } from '#/core/helpers/time';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { getPortLoopCommont, getPortLoopNimboCommont } from '#/model/switch/loopGuard';
import { flatten, portObjChangeToArray } from '#/model/switch/panelRows';
import { withTenant } from '#/services/cloud/tenants';
import { getMacinfo } from '#/services/switch/cloud/macs';
import { getPoePwr } from '#/services/switch/cloud/poe';
import { getPortLinkType, getPortsConfAll, getUplinkPort, interfaceflow } from '#/services/switch/cloud/ports';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import { loqGetMacListAll, loqGetPoeInfo, loqGetPortListStat } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { type FepMac, getMacListFep, loqGetPortListStatFep } from '#/services/switch/webApi/switchReads';
import { collectMacs } from './collect';
import type { Panel } from './readPanel';
import { ofCloud, type SwitchInUse } from './switchInUse';

/** What else is known of ports, by their `port`. */
type ByPort = Record<number, Partial<SwitchPort>>;

/** What is read beside the panel, each part when its time has come. A part that can't be read stays as it was. */
export type Details = {
  devices: DeviceRecord[];
  links: ByPort;
  traffic: ByPort;
  settings: ByPort;
  marks: ByPort;
  power?: Panel['power'];
  isEnableLoop?: boolean;
  vlanMode?: VlanMode | 'onlyRead';
};

export const noDetails: Details = { devices: [], links: {}, traffic: {}, settings: {}, marks: {} };

export type Step = (device: SwitchInUse, panel: Panel, stopFlag: StopFlag) => Promise<Partial<Details>>;

const byPort = <Row>(
  rows: Row[],
  portOf: (row: Row) => number | undefined,
  toFacts: (row: Row) => Partial<SwitchPort>,
) =>
  Object.fromEntries(rows.flatMap((row) => (portOf(row) === undefined ? [] : [[portOf(row), toFacts(row)]]))) as ByPort;

/** "0.46": Mbit/s. */
const rate = (bits = 0) => `${Math.round(bits / 1e4) / 100}`;

const units = ['B', 'KB', 'MB', 'GB', 'TB'];
const volume = (bytes = 0) => {
  const step = Math.min(Math.floor(Math.log(Math.max(bytes, 1)) / Math.log(1024)), units.length - 1);
  return `${Math.round((bytes / 1024 ** step) * 10) / 10} ${units[step]}`;
};

/** An address and the ports on which the switch hears it. */
type Heard = { mac: string; ports: number[] };

const PAGE = 50;
const PAGES = 10;

const hearManaged = async ({ item: { ip = '', kestroUserToken = '' } }: SwitchInUse): Promise<FepMac[]> => {
  const found: FepMac[] = [];
  for (let index = 1; index <= PAGES; index++) {
    const { data, total = 0 } = await getMacListFep(ip, kestroUserToken, { index, size: PAGE });
    found.push(...(data ?? []));
    if (!data?.length || found.length >= total) break;
  }
  return found;
};

/** The ports of the group with that number. */
const membersOf = ({ groups }: Panel, group?: number) =>
  groups.find(({ aggregateport }) => Number(aggregateport) === group)?.lpid.map(Number) ?? [];

const hear = async (device: SwitchInUse, panel: Panel, stopFlag: StopFlag): Promise<Heard[]> => {
  const { item, fromNimbo, isLoq } = device;
  if (fromNimbo) {
    await collectMacs(device, stopFlag);
    const { data } = await ofCloud(device, () => getMacinfo(item.serialNumber));
    const ports = portObjChangeToArray(panel.slots);
    return (data ?? []).map(({ dstMac, dstInterface }) => {
      const group = /^lag\D*(\d+)/.exec(dstInterface)?.[1];
      const own = ports.filter(({ alias }) => alias === dstInterface).map(({ port }) => port);
      return { mac: dstMac, ports: group ? membersOf(panel, Number(group)) : own };
    });
  }
  if (isLoq) {
    const { data } = await loqGetMacListAll(item.ip ?? '', item.kestroUserToken ?? '');
    return (data ?? []).map(({ mac, port }) => ({ mac, ports: [Number(port) - 1] }));
  }
  return (await hearManaged(device)).map(({ mac, l }) => {
    const group = panel.groupPorts.find(({ port }) => port === l);
    return { mac, ports: group ? membersOf(panel, group.aggregate_port) : l === undefined ? [] : [l] };
  });
};

/** The network's devices that hang on the ports. Behind a gateway lies the way out. */
const readLinks: Step = async (device, panel, stopFlag) => {
  const { network, fromNimbo } = device;
  const [{ deviceList: devices = [] }, heard] = await Promise.all([
    getDevicesList(network, fromNimbo),
    hear(device, panel, stopFlag),
  ]);
  const links: ByPort = {};
  for (const { mac, ports } of heard.filter(({ mac }) => checkTolvarPorductByOui(mac))) {
    const address = formatMac(mac).toUpperCase();
    const own = devices.filter((one) => one.mac && formatMac(one.mac).toUpperCase() === address);
    const isWayOut = own.some(({ productType }) => productType === 'VU' || productType === 'VUX');
    for (const port of ports) {
      const { linkDevMacArray = [], linkDevArray = [], ...known } = links[port] ?? {};
      links[port] = {
        ...known,
        linkDevMacArray: [...new Set([...linkDevMacArray, mac])],
        linkDevArray: [...new Set([...linkDevArray, ...own])],
        ...(isWayOut && { uplink: true, isUplink: 'true' }),
      };
    }
  }
  return { devices, links };
};

/** "GigabitEthernet 5" as it stands in a port's alias: "Gi5". */
const shortName = (name: string) =>
  name.replace(
    /^(FortyGigabitEthernet|TenGigabitEthernet|dialer|GigabitEthernet|AggregatePort|FastEthernet) ?/,
    (word) => word.slice(0, 2),
  );

/** Bits in a kilobyte: the cloud counts rates in these. */
const KILOBYTE = 8000;

/** Counted by the device behind the port, so that sent and received change places except on the way out. */
const readCloudTraffic: Step = async (device, { slots }) => {
  const { network, item } = device;
  const ports = portObjChangeToArray(slots);
  const sn = item.serialNumber;
  const query = { buildingId: network.nimboGroupId ?? '', sn, interfaceShorts: ports.map(({ alias }) => alias) };
  const { code, data } = await ofCloud(device, () => interfaceflow(query));
  if (code !== 0) return {};
  const uplink = await ofCloud(device, () => getUplinkPort(sn));
  const flows = new Map((data ?? []).map((flow) => [shortName(flow.interfaceName), flow]));
  const facts = ({ alias, isUplink, uplink: isOut }: SwitchPort): Partial<SwitchPort> => {
    const { upRate = 0, downRate = 0, output = 0, input = 0 } = flows.get(alias) ?? {};
    const isWayOut = isOut || isUplink === 'true';
    const [sent, received] = isWayOut ? [upRate, downRate] : [downRate, upRate];
    const [out, into] = isWayOut ? [output, input] : [input, output];
    const rates =
      isWayOut && uplink.code === 0
        ? { outBits: rate(uplink.data?.outputRateBits), inBits: rate(uplink.data?.inputRateBits) }
        : { outBits: rate(sent * KILOBYTE), inBits: rate(received * KILOBYTE) };
    return { ...rates, output: volume(out), inFlow: volume(into) };
  };
  return { traffic: byPort(ports, ({ port }) => port, facts) };
};

const readSiteTraffic: Step = async ({ item, isLoq }) => {
  const { ip = '', kestroUserToken = '' } = item;
  const { code, data } = await (isLoq ? loqGetPortListStat : loqGetPortListStatFep)(ip, kestroUserToken);
  if (code !== 0 || !data?.length) return { traffic: {} };
  return {
    traffic: byPort(
      data,
      ({ port }) => Number(port),
      ({ txSpeed, rxSpeed, txBytes, rxBytes, txGood, rxGood }) => ({
        outBits: rate(txSpeed),
        inBits: rate(rxSpeed),
        output: volume(txBytes),
        inFlow: volume(rxBytes),
        totalOutputBytes: txGood,
        totalInputBytes: rxGood,
      }),
    ),
  };
};

/** As configured, with the ports' descriptions. */
export const readSettings: Step = async (device, { slots }) => {
  const ports = portObjChangeToArray(slots).map(({ port }) => port);
  const { code, data } = await ofCloud(device, () => getPortsConfAll(device.item.serialNumber, { ports }));
  if (code !== 0 || !data?.length) return {};
  return {
    settings: byPort(
      data,
      ({ port }) => port,
      ({ duplexMode, speed, description }) => ({ duplexModeConf: duplexMode, speedConf: speed, description }),
    ),
  };
};

/** What hangs on the ports, as the cloud takes it or the user has marked it. */
export const readMarks: Step = async (device, { slots }) => {
  const { code, data = [] } = await ofCloud(device, () => getPortLinkType(device.item.serialNumber));
  if (code !== 0) return {};
  const known = new Map(data.map((mark) => [mark.alias, mark]));
  const facts = ({ alias }: SwitchPort): Partial<SwitchPort> => {
    const { deviceType = 'weizhi', typeManual = '', typeAuto = '', needToCheck = false } = known.get(alias) ?? {};
    return { deviceType, typeManual, typeAuto, needToCheck };
  };
  return { marks: byPort(portObjChangeToArray(slots), ({ port }) => port, facts) };
};

const readPower: Step = async (device) => {
  const { item, fromNimbo } = device;
  if (fromNimbo) {
    const { data } = await ofCloud(device, () => getPoePwr(item.serialNumber));
    return data ? { power: { max: data.maxPower ?? 0, used: data.curPower ?? 0 } } : {};
  }
  const { data } = await loqGetPoeInfo(item.ip ?? '', item.kestroUserToken ?? '');
  return data ? { power: { max: data.maxp ?? 0, used: data.usedp ?? 0 } } : {};
};

/** Ports as the guard against loops takes them. */
export const guardedPorts = ({ slots }: Panel): SwitchPort[] =>
  slots.flatMap(({ status, data }) => flatten(data).map((port) => ({ ...port, slotStatus: status })));

export const readLoopState: Step = async ({ network, item, fromNimbo, isLoq }, panel) => {
  const { groupPorts } = panel;
  const ports = guardedPorts(panel);
  const { codeValue, isEnableLoop } = fromNimbo
    ? await withTenant(network, () => getPortLoopNimboCommont(item, isLoq, ports, groupPorts))
    : await getPortLoopCommont(isLoq, ports, item, groupPorts);
  return codeValue === 0 ? { isEnableLoop } : {};
};

export const readVlanMode: Step = async (device) => {
  // Managed switches know no other mode.
  const vlanMode = device.isLoq ? await _getVlanMode(device) : 'MANAGE';
  return vlanMode ? { vlanMode } : {};
};

/** What is there soon, and belongs to a fresh look. */
export const stepsFor = ({ fromNimbo, isLoq }: SwitchInUse): Step[] => [
  ...(fromNimbo ? [readCloudTraffic, readSettings, readMarks, readPower] : [readSiteTraffic]),
  ...(!fromNimbo && isLoq ? [readPower] : []),
  readLoopState,
  readVlanMode,
];

/** What takes some seconds more. */
export const slowSteps: Step[] = [readLinks];
