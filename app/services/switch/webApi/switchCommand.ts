import { Urls } from '#/core/constants/Urls';
import { uploadSysLog } from '#/core/telemetry/sysLog';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { parseData } from '#/services/device/parseData';
import { kestroPostUrl } from '#/services/device/transport';
import { RequestError, unansweredMark } from '#/services/RequestError';
import { type ServiceResult, switchCodes } from '#/services/switch/SwitchPort';

type Method = `devSta.${'get' | 'set'}` | `devConfig.${'get' | 'set' | 'add' | 'update' | 'del'}`;

// biome-ignore lint/suspicious/noExplicitAny: every module answers with data of its own
type ModuleData = any;

/** The keys of our texts for a switch's refusals. For all others, the switch's own text is shown. */
const refusals: Record<number, string> = {
  [switchCodes.vlanExists]: 'switch.vlanExist',
  [switchCodes.nameRefused]: 'utils.devNameFormatTip',
};

export const codeGetErrorMsg = (code: number, text = ''): string =>
  refusals[code] ? I18n.t(refusals[code] as string) : text;

/** Returns the refusal inside a module's answer, if any. Its `err` is a text, or a record with `code` and `msg`. */
export const refusalOf = (data: ModuleData): { code: number; msg: string } | undefined => {
  const { code, msg } = data?.err && typeof data.err === 'object' ? data.err : { code: data?.code, msg: data?.err };
  return Number(data?.code) ? { code: Number(code), msg: codeGetErrorMsg(Number(code), msg) } : undefined;
};

type Options = {
  noParse?: boolean;
  /** Waits 30 s instead of 8 s. */
  long?: boolean;
  /** Returns the error text if the switch refuses the command without saying why. */
  usualReason?: () => string;
  /** The key of the error text if the session has ended. */
  sessionEndedKey?: string;
};

const failure = (code: number, msg: string) => ({ code, msg, success: false, data: undefined });

/** A write is sent only once: it may have been carried out even if its answer is lost. */
const triesOf = (method: Method) => (method.endsWith('.get') ? {} : { retryTimes: 1 });

/** An address range of a switch on layer 3, as the switch writes it. */
export type L3InterfaceEntry = {
  /** Only through the cloud. */
  id?: number | string;
  /** "svi" on a VLAN, "route" on a port, "ap" on a group of ports, "manage" for the switch's own management. */
  iftype: string;
  /** The port's number, or the group's. */
  lpid?: number | string;
  vlanid?: number | string;
  proto?: string;
  ipaddr?: string;
  netmask?: string;
  /** "0" while it serves DHCP. */
  ignore?: string;
  ipstart?: string;
  /** How many addresses its DHCP server gives. */
  limit?: string;
  leasetime?: string;
  secondary_ip?: { ipaddr: string; netmask: string }[];
};

/** A static route, as the switch writes it. */
export type SwitchRoute = {
  /** Only through the cloud. */
  id?: number | string;
  target: string;
  netmask: string;
  /** "null0": packets are dropped. */
  interface?: string;
  gateway: string;
  /** "1" while it can be reached; absent when that isn't known. */
  effective?: unknown;
};

/**
 * What each module takes, apart from the settings of ports, which have `PortRows`. `lpid`: the switch's own numbers.
 */
type ModuleRequests = {
  aggregate_port: { del_ap: number[] };
  dhcp_snooping: { enable: 1 | 0; lpid: number[]; option82: unknown };
  flow_status: NoFields;
  l3_interface: { list: L3InterfaceEntry[] };
  lgp: { enable: 1 | 0; recovery_enable: 1 | 0; detect_interval: string; recovery_interval: string };
  lgp_port: NoFields;
  line_detect: { lpid: number[]; uuid: string };
  poe: { rebootList: number[] };
  port_phy: NoFields;
  show_mac: { index: number; size: number; macaddr?: string };
  slot_status: NoFields;
  static_route: { new_route: SwitchRoute; old_route: SwitchRoute | NoFields } | { list: SwitchRoute[] };
  vlan: { v: number | string };
  vlan_port: { index: number; size: number };
};

type NoFields = Record<string, never>;

type ModuleRequest = {
  [Module in keyof ModuleRequests]: [
    module: Module,
    data?: ModuleRequests[Module] | NoFields,
    noParse?: boolean,
    long?: boolean,
  ];
}[keyof ModuleRequests];

/**
 * Sends one command to a managed switch on site, and returns its answer. Never throws: `code` says what went wrong.
 * 401: the session has ended. -1001: the switch can't be reached. 3: the request failed in another way. Other codes are
 * the switch's own.
 */
const switchCommand = async <T = ModuleData>(
  host: string,
  sid: string,
  method: Method,
  module: string,
  data: object = {},
  options: Options = {},
): Promise<ServiceResult<T>> => {
  const { noParse = false, long = false, usualReason = tryLater } = options;
  const sessionFailure = () =>
    failure(switchCodes.wrongPassword, I18n.t(options.sessionEndedKey ?? 'kestroCommon.invalidPassword'));
  try {
    const body = { method, params: { device: 'mobile', module, noParse, data } };
    const timeout = long ? 30000 : 8000;
    const send = () => kestroPostUrl(host, Urls.kestroPath.quickset, sid, body, triesOf(method), timeout);
    let reply = await send();
    // An answer without data may be incomplete, so the command is sent again. If the second one has none either, the
    // switch has no data.
    if (method.endsWith('.get') && !reply.code && reply.data === undefined) reply = await send();
    const answerData = parseData(reply.data);
    const refusal = refusalOf(answerData) ?? (!answerData && reply.code ? { code: reply.code, msg: '' } : undefined);
    if (refusal?.code === 2) return sessionFailure();
    if (refusal) return failure(refusal.code, refusal.msg || usualReason());
    return { code: 0, msg: '', success: true, data: answerData };
  } catch (error) {
    const { kind, message } = error as RequestError;
    if (kind === 'session') return sessionFailure();
    const isUnreached = error instanceof RequestError && (kind === 'offline' || kind === 'timeout');
    const code = isUnreached ? switchCodes.unreachable : switchCodes.pageFailed;
    return { ...failure(code, message), ...unansweredMark(error) };
  }
};

export const kestroGetPortCommon = <T = ModuleData>(
  host: string,
  sid: string,
  method: Method,
  ...[module, data = {}, noParse = false, long = false]: ModuleRequest
) => switchCommand<T>(host, sid, method, module, data, { noParse, long });

/** The rows of each module, one for a port or a group. `lpid`: the switch's own number of the port. */
export type PortRows = {
  port_base: {
    lpid: number | string;
    enable: 1 | 0;
    c_duplex: string;
    /** In Mbps, or "Auto". */
    c_speed: string;
    c_flowcontrol: number;
  };
  poe_port: { lpid: number | string; poe: number };
  port_phy: {
    lpid: number | string;
    description: string;
    media_type: number;
    /** Without it, and without `mtu`, the port's own stays. */
    eee?: 0 | 1;
    mtu?: number;
  };
  aggregate_port: { lpid: (number | string)[]; aggregateport: number };
  lgp_port: { lpid: number | string; detect_enable: 1 | 0; detect_action: number };
  port_vlan: { lpid: number | string; mode: string; pvid: number | string; permitvlan: string };
};

const withNumericIds = (rows: PortRows[keyof PortRows][]) =>
  rows.map(({ lpid, ...row }) => ({ ...row, lpid: Array.isArray(lpid) ? lpid.map(Number) : Number(lpid) }));

/** For modules that take their rows as `data`. */
export const kestroUpdatePortCommon = <Module extends 'port_base' | 'poe_port' | 'port_phy' | 'aggregate_port'>(
  host: string,
  sid: string,
  method: Method,
  module: Module,
  rows: PortRows[Module][],
) => switchCommand(host, sid, method, module, { data: withNumericIds(rows) });

/** For modules that take their rows as `list`. */
export const kestroUpdatePortCommonList = async <Module extends 'lgp_port' | 'port_vlan'>(
  host: string,
  sid: string,
  method: Method,
  module: Module,
  rows: PortRows[Module][],
  noParse = false,
) => {
  const result = await switchCommand(host, sid, method, module, { list: withNumericIds(rows) }, { noParse });
  if (result.code === switchCodes.pageFailed) uploadSysLog();
  return result;
};

export const kestroUpdatePortSpecial = (
  host: string,
  sid: string,
  method: Method,
  ...[module, data = {}, noParse = false, long = false]: ModuleRequest
) =>
  switchCommand(host, sid, method, module, data, {
    noParse,
    long,
    usualReason: () => I18n.t('utils.netIsNotGoodTip'),
    sessionEndedKey: 'utils.wrongPwd',
  });
