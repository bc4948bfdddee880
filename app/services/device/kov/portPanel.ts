import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import type { CloudNetwork } from '#/services/cloud/cloudCall';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import type { DeviceData } from '../deviceCommand';
import { isShellValue } from '../shellValue';
import { readCloudInterfaces, showThroughCloud } from './cloud';
import { type KovFields, kovShow, kovStatusCall, NOTHING_FOUND, parseOutput, type Router } from './kovCall';
import { type RouterSocket, routerPanels } from './panels';

/** A port with everything that the router or the cloud reports. Without `status`, the port is unknown to them. */
export type RouterPort = {
  port: number | string;
  name?: string;
  type: string;
  status?: 'on' | 'off';
  /** Mbps. */
  speed?: string;
  ipaddr?: string;
  /** The interface's long name. Only from the router itself. */
  fullName?: string;
  /** The interface's short name. Only from the cloud. */
  alias?: string;
  /** The interfaces that dial in over it. Only from the cloud. */
  dialers?: string[];
  /** Where the label stands: above in the first row, below in the others. */
  portImgType?: 'shang' | 'xia';
  isSupportPoe?: boolean;
  /** Such as "6.2W"; 0 when the port gives no power. */
  poeUse?: string | 0;
};

/** Without `portList` the ports could not be read, and `msg` says why. */
export type RouterPortList = {
  code: number;
  msg?: string;
  success?: boolean;
  portList?: (RouterPort | null)[][];
  isSupportPoe?: boolean;
  totalPower?: string | number;
  totalConsumptionPower?: string | number;
  totalRemainPower?: string | number;
};

type Poe = {
  port_info?: { port_num: number | string; control: string; power: string }[];
  total_power?: string;
  total_consumption_power?: string;
  total_remain_power?: string;
};
const SHOW_POE = 'show poe json_detail';
const poeOf = (model: string, show: () => Promise<DeviceData>): Promise<Poe | undefined> =>
  model.includes('-P') ? show().then((output) => output?.data?.[0]) : Promise.resolve(undefined);

const inMbits = (speed: unknown): string => {
  const [, count, unit = ''] = /([\d.]+)\s*([GK]?)/i.exec(`${speed ?? ''}`) ?? [];
  return count ? `${Number(count) * ({ G: 1000, K: 0.001 }[unit.toUpperCase()] ?? 1)}` : '';
};

type Socket = NonNullable<RouterSocket>;
/** What the router or the cloud reports about the port at a socket. */
type PortReport = { role: 'LAN' | 'WAN'; isUp: boolean; speed: unknown; fields: object };

const labelOf = ({ desc, port }: Socket, role: string) =>
  desc.split('/').find((label) => label.startsWith(role)) ?? `${role}${port}`;

/**
 * Returns the ports on the front of a command-line router with the state of each. `rows`: its sockets. `reportOf`:
 * returns what is known of the port at a socket. `poe`: how the router supplies devices with power.
 */
const panelOf = (
  rows: RouterSocket[][],
  reportOf: (socket: Socket) => PortReport | undefined,
  poe?: Poe,
): RouterPortList => {
  /** Returns a socket of the router with the state of its port, or unchanged if nothing is known of it. */
  const portAt = (socket: RouterSocket, rowIndex: number): RouterPort | null => {
    const report = socket && reportOf(socket);
    if (!report) return socket;
    const supply = poe?.port_info?.find(({ port_num }) => `${port_num}` === `${socket.port}`);
    return {
      ...socket,
      ...report.fields,
      name: labelOf(socket, report.role),
      type: report.role,
      status: report.isUp ? 'on' : 'off',
      speed: inMbits(report.speed),
      portImgType: rowIndex ? 'xia' : 'shang',
      isSupportPoe: !!supply && supply.control !== 'unsupport',
      poeUse: supply?.power || 0,
    };
  };
  return {
    code: 0,
    msg: '',
    portList: rows.map((row, rowIndex) => row.map((socket) => portAt(socket, rowIndex))),
    isSupportPoe: !!poe?.port_info,
    totalPower: poe?.total_power ?? 0,
    totalConsumptionPower: poe?.total_consumption_power ?? 0,
    totalRemainPower: poe?.total_remain_power ?? 0,
  };
};

const isFibre = (socket: Socket): socket is Socket & { port: string } => `${socket.port}`.includes('F');

// From the router itself

type Line = { name: string; sName?: string; plName?: string; orderNum: number; lineStatus: boolean; operSpeed: string };

/** The only shell command that is ever sent to a router. */
const INTERFACE_REPORT = '/sbin/web_api.elf -S -i --intf-stat all';

/** Reads a printed line such as "LAN0: Speed 1000M, Full duplex" or "LAN1: Down". Returns none for other lines. */
const lanPortsIn = (lan: Line, printedLine: string): Line[] => {
  const [port = '', state] = printedLine.replace('LAN', '').trim().split(':');
  if (state === undefined) return [];
  const isUp = !state.includes('Down');
  const [speed = ''] = state.split(',');
  const operSpeed = isUp && speed.includes('Speed') ? speed.replace('Speed', '').trim() : '';
  return [{ ...lan, plName: `LAN${port}`, orderNum: Number(port) + 1, operSpeed, lineStatus: isUp }];
};

/** Reads the single ports behind the LAN interfaces. Returns the failure if one can't be read. */
const readLanPorts = async (
  { localIp = '', kestroSid = '' }: Router,
  lanInterfaces: Line[],
): Promise<Line[] | RouterPortList> => {
  const ports: Line[] = [];
  for (const lan of lanInterfaces) {
    if (!isShellValue('interface', lan.sName)) return { code: -1, success: false, msg: I18n.t('utils.interfacesFail') };
    const output = await kovShow(localIp, kestroSid, [`show  Interface ${lan.sName} | include LAN`]);
    if (!output.lines) return { code: -1, success: false, msg: output.msg };
    ports.push(...(output.lines[0]?.rsp ?? '').split('\n').flatMap((line) => lanPortsIn(lan, line)));
  }
  return ports;
};

/** Reads on site the ports on the front of a command-line router, with their state. */
const readFromRouter = async (router: Router, model: string): Promise<RouterPortList> => {
  const { localIp = '', kestroSid = '' } = router;
  const rows = routerPanels[model];
  if (!rows) return { code: -1, msg: I18n.t('utils.noPanelOf', { model }) };
  const body: KovFields = { auth: kestroSid, cmd: INTERFACE_REPORT };
  const { code, msg, data } = await kovStatusCall<{ wan?: Line[]; lan?: Line[] }>(localIp, 'shellShow', body, 15000);
  if (code !== 0) return { code, success: false, msg };
  if (!data?.wan || !data.lan) return { code: -1, success: false, msg: I18n.t('utils.interfacesFail') };

  const lanPorts = await readLanPorts(router, data.lan);
  if (!Array.isArray(lanPorts)) return lanPorts;
  const lanLines = lanPorts.length ? lanPorts : data.lan;
  const wanLines = data.wan;
  const poe = await poeOf(model, async () => {
    const { lines } = await kovShow(localIp, kestroSid, [SHOW_POE]);
    return parseOutput(lines?.[0]?.rsp);
  });
  const reportOf = (socket: Socket): PortReport | undefined => {
    const isAtSocket = ({ plName, orderNum }: Line) =>
      isFibre(socket) ? !!plName?.startsWith(socket.port) : orderNum - 1 === Number(socket.port);
    const lanLine = lanLines.find(isAtSocket);
    const line = lanLine ?? wanLines.find(isAtSocket);
    if (!line) return undefined;
    const fields = { ...line, fullName: line.name };
    return { role: lanLine ? 'LAN' : 'WAN', isUp: line.lineStatus, speed: line.operSpeed, fields };
  };
  return panelOf(rows, reportOf, poe);
};

// Through the cloud

/**
 * Reads the ports on the front of a command-line router through the cloud, with their state as the cloud last collected
 * it.
 */
const readFromCloud = async (network: CloudNetwork, sn: string, model: string): Promise<RouterPortList> => {
  const rows = routerPanels[model];
  if (!rows) return { code: -1, msg: I18n.t('common.notSupportDevice', { device: model }) };
  const reply = await callInTenant(network, () => readCloudInterfaces(sn));
  if (!reply.success) return { code: reply.code ?? -1, msg: reply.msg, success: false };
  const { msg, data } = reply;
  if (!data?.length) return { code: NOTHING_FOUND, msg: msg || tryLater() };
  const poe = await poeOf(model, () => withTenant(network, () => showThroughCloud(sn, SHOW_POE)));
  const reportOf = (socket: Socket): PortReport | undefined => {
    const port = isFibre(socket) ? socket.port.replace('F', '') : `${socket.port}`;
    const entry = data.find(({ intfType, port: entryPort }) => intfType === socket.type && `${entryPort}` === port);
    if (!entry) return undefined;
    const role = entry.type.toUpperCase().includes('WAN') ? 'WAN' : 'LAN';
    const fields = { ...entry, ipaddr: entry.ipAddr };
    return { role, isUp: entry.linestatus === 'true', speed: entry.speed, fields };
  };
  return panelOf(rows, reportOf, poe);
};

/**
 * The router's front panel and the state of each port: through the cloud if `inCloud` is a network, else from the
 * router.
 */
export const kovGetInterfaceList = (sn: string, router: Router, inCloud: CloudNetwork | false, model: string) =>
  inCloud ? readFromCloud(inCloud, sn, model) : readFromRouter(router, model);

/** Rates as the router prints them. */
export type WanRate = { name: string; down: string; up: string };
type RateRow = { realIntf: string; passInputRate: string; passOutputRate: string };

const SHOW_RATES = 'show web-api flowrate all';

/** Returns the printed rates; `msg`: the text if there are none. */
const ratesOf = (output: DeviceData, msg: string): { code: number; msg: string; data?: WanRate[] } => {
  const table: RateRow[] | undefined = output?.data?.table;
  if (!Array.isArray(table)) return { code: NOTHING_FOUND, msg };
  const data = table
    .filter(({ realIntf }) => realIntf !== 'global')
    .map(({ realIntf: name, passInputRate: down, passOutputRate: up }) => ({ name, down, up }));
  return { code: 0, msg: '', data };
};

/** The present traffic of the WAN lines. */
export const kovGetWanFlowRate = async (
  sn: string,
  { localIp = '', kestroSid = '' }: Router,
  viaCloud: boolean,
): Promise<{ code: number; msg?: string; data?: WanRate[] }> => {
  if (viaCloud) return ratesOf(await showThroughCloud(sn, SHOW_RATES), I18n.t('utils.flowRateFail'));
  const { code, msg, lines } = await kovShow(localIp, kestroSid, [SHOW_RATES]);
  return lines ? ratesOf(parseOutput(lines[0]?.rsp), tryLater()) : { code, msg };
};
