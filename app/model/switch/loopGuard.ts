import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import {
  getlgpNimbo,
  getPortLoopNimbo,
  type LoopRow,
  lgpSupportNimbo,
  lgpUpdateNIMBO,
  restPortLoopNimbo,
} from '#/services/switch/cloud/loops';
import { getPortLoop, restPortLoop } from '#/services/switch/loq/loqCare';
import {
  failureOf,
  type GroupPort,
  isPort,
  type PanelSocket,
  type ServiceResult,
  type SwitchPort,
  switchCodes,
} from '#/services/switch/SwitchPort';
import {
  kestroGetPortCommon,
  kestroUpdatePortCommonList,
  kestroUpdatePortSpecial,
} from '#/services/switch/webApi/switchCommand';
import { askSwitch } from './askSwitch';
import { atSwitch, changeAtSwitch } from './atSwitch';
import { portObjChangeToArray } from './panelRows';
import { getPortMsgCommon } from './readPorts';
import type { SwitchTarget } from './SwitchTarget';

/** `kestroUserToken`: the login at the switch itself. */
type Switch = { serialNumber: string; ip?: string; kestroUserToken?: string };

/** Whether the switch guards itself against loops, with the code and text of its answer. */
export type LoopState = { isEnableLoop: boolean; codeValue?: number; msgValue?: string };

type LoopOutcome = { codeValue?: number; showText: string; isUnanswered?: true };

/** Whether a port is guarded: its board works, it isn't the uplink, and it uses the chosen medium. */
const isGuarded = ({ slotStatus, isUplink, media_flag, media_type, media_type_real }: SwitchPort) =>
  slotStatus === 'ON' && isUplink !== 'true' && (!media_flag || (media_flag === 1 && media_type_real === media_type));

/**
 * Returns the names and numbers of the guarded ports, or those of their groups. By default `groups` are those of the
 * switch on screen.
 */
const guardedPortsOf = (sockets: PanelSocket[], groups = store.getState().switch.aggregatePortData as GroupPort[]) =>
  sockets
    .filter(isPort)
    .filter(isGuarded)
    .map((port) => {
      const number = Number(port.aggregate_port || -1);
      const group = number === -1 ? undefined : groups.find(({ aggregate_port }) => Number(aggregate_port) === number);
      return { alias: group?.alias ?? port.alias, port: group?.port ?? port.port };
    });

/** A switch's loop guard. `unguardedPorts`: those that it leaves out, perhaps with the uplink. */
type Guard<Key> = Pick<ServiceResult, 'code' | 'msg' | 'isUnanswered'> & { isOn: boolean; unguardedPorts: Set<Key> };

const readGuardInCloud = async (sn: string): Promise<Guard<string>> => {
  const { code = switchCodes.failed, msg, data, isUnanswered } = await getlgpNimbo(sn);
  const unguardedRows = data?.confList?.filter(({ errorHandleType }) => errorHandleType === 'disable') ?? [];
  return {
    ...failureOf({ code, msg, isUnanswered }),
    isOn: code === 0 && !!data?.switch,
    unguardedPorts: new Set(unguardedRows.map(({ alias }) => alias)),
  };
};

type GuardedPort = { lpid: number; detect_enable: number };

const readGuardOnSite = async (ip: string, login: string): Promise<Guard<number>> => {
  const read = (module: 'lgp' | 'lgp_port') => kestroGetPortCommon(ip, login, 'devConfig.get', module, {}, true);
  const guard = await read('lgp');
  if (!guard.success || !Number(guard.data?.enable)) {
    return { ...failureOf(guard), isOn: false, unguardedPorts: new Set() };
  }
  const ports = await read('lgp_port');
  const unguardedRows = ((ports.data?.list ?? []) as GuardedPort[]).filter((row) => Number(row.detect_enable) === 0);
  return {
    ...failureOf(ports),
    isOn: ports.success,
    unguardedPorts: new Set(unguardedRows.map(({ lpid }) => Number(lpid))),
  };
};

const stateOf = <Key>({ code, msg, isOn, unguardedPorts }: Guard<Key>, guardedPorts: Key[]): LoopState => ({
  isEnableLoop: isOn && guardedPorts.length > 0 && !guardedPorts.some((key) => unguardedPorts.has(key)),
  codeValue: code,
  msgValue: msg,
});

/** Reads the guard through the cloud. */
export const getPortLoopNimboCommont = async (
  { serialNumber }: Switch,
  isLoq: boolean,
  ports: PanelSocket[],
  groups?: GroupPort[],
): Promise<LoopState> => {
  if (isLoq) {
    const { code, msg, data } = await getPortLoopNimbo(serialNumber);
    return { isEnableLoop: !!data, codeValue: code, msgValue: msg };
  }
  const guardedPorts = guardedPortsOf(ports, groups).map(({ alias }) => alias);
  return stateOf(await readGuardInCloud(serialNumber), guardedPorts);
};

/** Reads the guard from the switch itself. */
export const getPortLoopCommont = async (
  isLoq: boolean,
  ports: PanelSocket[],
  { ip = '', kestroUserToken = '' }: Switch,
  groups?: GroupPort[],
): Promise<LoopState> => {
  if (isLoq) {
    const { code, msg, data } = await getPortLoop(ip, kestroUserToken);
    return { isEnableLoop: data?.mode === '1', codeValue: code, msgValue: msg };
  }
  const guardedPorts = guardedPortsOf(ports, groups).map(({ port }) => Number(port));
  return stateOf(await readGuardOnSite(ip, kestroUserToken), guardedPorts);
};

type WriteAnswer = { code?: number; isUnanswered?: true };

/** Returns the answer with the text to show; `failure` is the key of the one for other codes. */
const outcomeOf = ({ code: codeValue, isUnanswered }: WriteAnswer, isOn: boolean, failure: string): LoopOutcome => {
  const texts: Record<number, string> = {
    0: isOn ? 'devDetail.avoidLoopOpen' : 'devDetail.avoidLoopClose',
    [switchCodes.unreachable]: 'devDetail.manageAddrChange',
  };
  return { codeValue, showText: I18n.t(texts[codeValue ?? -1] ?? failure), ...(isUnanswered && { isUnanswered }) };
};

/** Stands for all failures that aren't in `ACTIONABLE_CODES`. */
const OTHER_FAILURE = -1;
/** What a managed switch does about a port with a loop. */
const SHUT_PORT_DOWN = 3;
const NO_ACTION = 0;
const ACTIONABLE_CODES: number[] = [switchCodes.unreachable, switchCodes.wrongPassword];

/**
 * Turns a switch's protection against loops on or off through the cloud. `isLoq`: a smart switch does that as a whole,
 * a managed one for each port.
 */
export const resetPortLoopNimboCommon = async (
  config: { enable: boolean },
  serialNumber: string,
  isLoq: boolean,
  ports: PanelSocket[],
  groups?: GroupPort[],
): Promise<LoopOutcome> => {
  const write = async (): Promise<WriteAnswer> => {
    if (isLoq) return restPortLoopNimbo(config, serialNumber);
    const errorHandleType = config.enable ? 'shutdown-port' : 'disable';
    const rows = guardedPortsOf(ports, groups).map(
      ({ alias }): LoopRow => ({ alias, errorHandleType, detectType: 'loop-detect' }),
    );
    // Without ports nothing would be guarded, but it would count as done.
    return rows.length ? lgpUpdateNIMBO(rows, serialNumber, config.enable) : { code: OTHER_FAILURE };
  };
  const answer = await write();
  const failure = answer.code === switchCodes.readOnly ? 'common.noPrermission' : 'devDetail.confFail';
  return outcomeOf(answer, config.enable, failure);
};

/**
 * Turns a switch's protection against loops on or off at the switch itself. `isLoq`: a smart switch does that as a
 * whole, a managed one for each port.
 */
export const resetPortLoopCommon = async (
  isLoq: boolean,
  ports: PanelSocket[],
  { ip = '', kestroUserToken = '' }: Switch,
  enable: 1 | 0,
  groups?: GroupPort[],
): Promise<LoopOutcome> => {
  const write = async (): Promise<WriteAnswer> => {
    if (isLoq) return restPortLoop(ip, kestroUserToken, enable);
    const rows = guardedPortsOf(ports, groups).map(({ port }) => ({
      lpid: port,
      detect_enable: enable,
      detect_action: enable ? SHUT_PORT_DOWN : NO_ACTION,
    }));
    // Without ports nothing would be guarded, but it would count as done.
    if (!rows.length) return { code: OTHER_FAILURE };
    const guard = { enable, recovery_enable: 1, detect_interval: '3', recovery_interval: '300' } as const;
    const answer = await kestroUpdatePortSpecial(ip, kestroUserToken, 'devConfig.set', 'lgp', guard);
    if (answer.code !== 0)
      return { ...answer, code: ACTIONABLE_CODES.includes(answer.code) ? answer.code : OTHER_FAILURE };
    return kestroUpdatePortCommonList(ip, kestroUserToken, 'devConfig.update', 'lgp_port', rows, true);
  };
  return outcomeOf(await write(), !!enable, 'devDetail.confFailTip');
};

/** Reads the ports and groups of a managed switch. Throws if there are no ports. */
const readPorts = async ({ network, item, fromNimbo }: SwitchTarget) => {
  const { forMatterPortData, aggregatePortData } = await getPortMsgCommon(network, fromNimbo, [], item);
  const ports = portObjChangeToArray(forMatterPortData);
  if (!ports.length) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
  return { ports, groups: aggregatePortData };
};

const canGuard = async (device: SwitchTarget): Promise<boolean> => {
  const { network, item, fromNimbo } = device;
  if (fromNimbo) return !!(await atCloud(network, () => lgpSupportNimbo(item.serialNumber))).support;
  const read = (ip: string, login: string) => kestroGetPortCommon(ip, login, 'devConfig.get', 'lgp', {}, true);
  try {
    return !!(await ensureSuccess(askSwitch(device, read)));
  } catch (error) {
    if (error instanceof Refused && error.code !== switchCodes.pageFailed) return false;
    throw error;
  }
};

/**
 * Returns whether a switch protects itself against loops, or undefined if it can't. A managed one must do so on each
 * port that can be protected.
 */
export const isGuarding = async (device: SwitchTarget): Promise<boolean | undefined> => {
  const { serialNumber: sn } = device.item;
  if (device.isLoq) {
    const { data } = await atSwitch(device, () => getPortLoopNimbo(sn), getPortLoop);
    return typeof data === 'object' ? data.mode === '1' : !!data;
  }
  if (!(await canGuard(device))) return undefined;
  const { isOn, unguardedPorts } = await atSwitch<Guard<string | number>, Guard<string | number>>(
    device,
    () => readGuardInCloud(sn),
    readGuardOnSite,
  );
  if (!isOn || !unguardedPorts.size) return isOn;
  const { ports, groups } = await readPorts(device);
  return guardedPortsOf(ports, groups).every(
    ({ alias, port }) => !unguardedPorts.has(device.fromNimbo ? alias : Number(port)),
  );
};

/**
 * The serial numbers of switches that have to prevent loops again after a change of their groups, which ends that. It
 * may take several tries.
 */
export const guardsToRestore = new Set<string>();

/** Turns a switch's loop guard on or off. */
export const setGuarding = async (device: SwitchTarget, enable: boolean): Promise<void> => {
  const { item, isLoq } = device;
  const { ports, groups } = isLoq ? { ports: [], groups: [] } : await readPorts(device);
  const failureOfWrite = async (write: Promise<LoopOutcome>) => {
    const { codeValue: code = switchCodes.failed, showText: msg, isUnanswered } = await write;
    return failureOf({ code, msg, isUnanswered });
  };
  await changeAtSwitch(
    device,
    () => failureOfWrite(resetPortLoopNimboCommon({ enable }, item.serialNumber, isLoq, ports, groups)),
    (ip, kestroUserToken) =>
      failureOfWrite(resetPortLoopCommon(isLoq, ports, { ...item, ip, kestroUserToken }, enable ? 1 : 0, groups)),
    async () => (await isGuarding(device)) === enable,
  );
  guardsToRestore.delete(item.serialNumber);
};
