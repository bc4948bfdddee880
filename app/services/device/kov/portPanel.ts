import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import type { CloudNetwork } from '#/services/cloud/cloudCall';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import type { DeviceData } from '../deviceCommand';
import { isShellValue } from '../shellValue';
import { readCloudInterfaces, showThroughCloud } from './cloud';
import { kovShow, kovStatusCall, NOTHING_FOUND, parsed, type Router } from './kovCall';
import { type PanelPlace, routerPanels } from './panels';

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
  model.includes('-P') ? show().then((printed) => printed?.data?.[0]) : Promise.resolve(undefined);

const inMbits = (speed: unknown): string => {
  const [, count, unit = ''] = /([\d.]+)\s*([GK]?)/i.exec(`${speed ?? ''}`) ?? [];
  return count ? `${Number(count) * ({ G: 1000, K: 0.001 }[unit.toUpperCase()] ?? 1)}` : '';
};

type Socket = NonNullable<PanelPlace>;
/** What was found for a place: its role, and the fields that it brings. */
type Found = { role: 'LAN' | 'WAN'; up: boolean; speed: unknown; fields: object };

const labelOf = ({ desc, port }: Socket, role: string) =>
  desc.split('/').find((label) => label.startsWith(role)) ?? `${role}${port}`;

const panelOf = (rows: PanelPlace[][], find: (socket: Socket) => Found | undefined, poe?: Poe): RouterPortList => ({
  code: 0,
  msg: '',
  portList: rows.map((row, line) =>
    row.map((socket) => {
      const found = socket && find(socket);
      if (!found) return socket;
      const supply = poe?.port_info?.find(({ port_num }) => `${port_num}` === `${socket.port}`);
      return {
        ...socket,
        ...found.fields,
        name: labelOf(socket, found.role),
        type: found.role,
        status: found.up ? 'on' : 'off',
        speed: inMbits(found.speed),
        portImgType: line ? 'xia' : 'shang',
        isSupportPoe: !!supply && supply.control !== 'unsupport',
        poeUse: supply?.power || 0,
      };
    }),
  ),
  isSupportPoe: !!poe?.port_info,
  totalPower: poe?.total_power ?? 0,
  totalConsumptionPower: poe?.total_consumption_power ?? 0,
  totalRemainPower: poe?.total_remain_power ?? 0,
});

const isFibre = (socket: Socket): socket is Socket & { port: string } => `${socket.port}`.includes('F');

// From the router itself

type Line = { name: string; sName?: string; plName?: string; orderNum: number; lineStatus: boolean; operSpeed: string };

/** The only shell command that is ever sent to a router. */
const INTERFACE_REPORT = '/sbin/web_api.elf -S -i --intf-stat all';

/** One line of "LAN0: Speed 1000M, Full duplex" or "LAN1: Down". */
const lanPort = (lan: Line, printed: string): Line[] => {
  const [port = '', state] = printed.replace('LAN', '').trim().split(':');
  if (state === undefined) return [];
  const up = !state.includes('Down');
  const [speed = ''] = state.split(',');
  const operSpeed = up && speed.includes('Speed') ? speed.replace('Speed', '').trim() : '';
  return [{ ...lan, plName: `LAN${port}`, orderNum: Number(port) + 1, operSpeed, lineStatus: up }];
};

const fromRouter = async ({ localIp = '', kestroSid = '' }: Router, model: string): Promise<RouterPortList> => {
  const rows = routerPanels[model];
  if (!rows) return { code: -1, msg: I18n.t('utils.noPanelOf', { model }) };
  const body = { auth: kestroSid, cmd: INTERFACE_REPORT };
  const { code, msg, data } = await kovStatusCall<{ wan?: Line[]; lan?: Line[] }>(localIp, 'shellShow', body, 15000);
  if (code !== 0) return { code, success: false, msg };
  if (!data?.wan || !data.lan) return { code: -1, success: false, msg: I18n.t('utils.interfacesFail') };

  const lanPorts: Line[] = [];
  for (const lan of data.lan) {
    if (!isShellValue('interface', lan.sName)) return { code: -1, success: false, msg: I18n.t('utils.interfacesFail') };
    const shown = await kovShow(localIp, kestroSid, [`show  Interface ${lan.sName} | include LAN`]);
    if (!shown.lines) return { code: -1, success: false, msg: shown.msg };
    lanPorts.push(...(shown.lines[0]?.rsp ?? '').split('\n').flatMap((line) => lanPort(lan, line)));
  }
  const sides = [
    ['LAN', lanPorts.length ? lanPorts : data.lan],
    ['WAN', data.wan],
  ] as const;
  const poe = await poeOf(model, async () => {
    const { lines } = await kovShow(localIp, kestroSid, [SHOW_POE]);
    return parsed(lines?.[0]?.rsp);
  });
  const find = (socket: Socket): Found | undefined => {
    const fits = isFibre(socket)
      ? ({ plName }: Line) => !!plName?.startsWith(socket.port)
      : ({ orderNum }: Line) => orderNum - 1 === Number(socket.port);
    for (const [role, lines] of sides) {
      const line = lines.find(fits);
      if (line) return { role, up: line.lineStatus, speed: line.operSpeed, fields: { ...line, fullName: line.name } };
    }
    return undefined;
  };
  return panelOf(rows, find, poe);
};

// Through the cloud

const fromCloud = async (network: CloudNetwork, sn: string, model: string): Promise<RouterPortList> => {
  const rows = routerPanels[model];
  if (!rows) return { code: -1, msg: I18n.t('common.notSupportDevice', { device: model }) };
  const reply = await callInTenant(network, () => readCloudInterfaces(sn));
  if (!reply.success) return { code: reply.code ?? -1, msg: reply.msg, success: false };
  const { msg, data } = reply;
  if (!data?.length) return { code: NOTHING_FOUND, msg: msg || tryLater() };
  const poe = await poeOf(model, () => withTenant(network, () => showThroughCloud(sn, SHOW_POE)));
  const find = (socket: Socket): Found | undefined => {
    const port = isFibre(socket) ? socket.port.replace('F', '') : `${socket.port}`;
    const one = data.find((entry) => entry.intfType === socket.type && `${entry.port}` === port);
    if (!one) return undefined;
    const role = one.type.toUpperCase().includes('WAN') ? 'WAN' : 'LAN';
    return { role, up: one.linestatus === 'true', speed: one.speed, fields: { ...one, ipaddr: one.ipAddr } };
  };
  return panelOf(rows, find, poe);
};

/** The router's front panel and the state of each port: through the cloud if `inCloud` is a network, else from the router. */
export const kovGetInterfaceList = (sn: string, router: Router, inCloud: CloudNetwork | false, model: string) =>
  inCloud ? fromCloud(inCloud, sn, model) : fromRouter(router, model);

/** Rates as the router prints them. */
export type WanRate = { name: string; down: string; up: string };
type RateRow = { realIntf: string; passInputRate: string; passOutputRate: string };

const SHOW_RATES = 'show web-api flowrate all';

const rates = (printed: DeviceData, msg: string): { code: number; msg: string; data?: WanRate[] } => {
  const table: RateRow[] | undefined = printed?.data?.table;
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
  if (viaCloud) return rates(await showThroughCloud(sn, SHOW_RATES), I18n.t('utils.flowRateFail'));
  const { code, msg, lines } = await kovShow(localIp, kestroSid, [SHOW_RATES]);
  return lines ? rates(parsed(lines[0]?.rsp), tryLater()) : { code, msg };
};
