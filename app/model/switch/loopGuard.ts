import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import {
  getlgpNimbo,
  getPortLoopNimbo,
  type LoopRow,
  lgpUpdateNIMBO,
  restPortLoopNimbo,
} from '#/services/switch/cloud/loops';
import { getPortLoop, restPortLoop } from '#/services/switch/loq/loqCare';
import { type GroupPort, isPort, type PanelPlace, type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';
import {
  kestroGetPortCommon,
  kestroUpdatePortCommonList,
  kestroUpdatePortSpecial,
} from '#/services/switch/webApi/switchCommand';

/** `kestroUserToken`: the login at the switch itself. */
type Switch = { serialNumber: string; ip?: string; kestroUserToken?: string };

/** Whether the switch guards itself; the code and text of what it answered. */
export type LoopState = { isEnableLoop: boolean; codeValue?: number; msgValue?: string };

type LoopOutcome = { codeValue?: number; showText: string };

/** A port of a working board, not the way to the network's core, on the medium that was chosen. */
const isGuarded = ({ slotStatus, isUplink, media_flag, media_type, media_type_real }: SwitchPort) =>
  slotStatus === 'ON' && isUplink !== 'true' && (!media_flag || (media_flag === 1 && media_type_real === media_type));

/**
 * The names and numbers under which the guarded ports' settings stand; a member's are those of its group. Without `groups`
 * they are those of the switch on screen.
 */
const guarded = (places: PanelPlace[], groups = store.getState().switch.aggregatePortData as GroupPort[]) =>
  places
    .filter(isPort)
    .filter(isGuarded)
    .map((port) => {
      const number = Number(port.aggregate_port || -1);
      const group = number === -1 ? undefined : groups.find(({ aggregate_port }) => Number(aggregate_port) === number);
      return { alias: group?.alias ?? port.alias, port: group?.port ?? port.port };
    });

/** Read through the cloud. */
export const getPortLoopNimboCommont = async (
  { serialNumber }: Switch,
  isLoq: boolean,
  ports: PanelPlace[],
  groups?: GroupPort[],
): Promise<LoopState> => {
  if (isLoq) {
    const { code, msg, data } = await getPortLoopNimbo(serialNumber);
    return { isEnableLoop: !!data, codeValue: code, msgValue: msg };
  }
  const { code, msg, data } = await getlgpNimbo(serialNumber);
  const own = guarded(ports, groups);
  const open = new Set(data?.confList?.filter((row) => row.errorHandleType === 'disable').map(({ alias }) => alias));
  const isEnableLoop = code === 0 && !!data?.switch && own.length > 0 && !own.some(({ alias }) => open.has(alias));
  return { isEnableLoop, codeValue: code, msgValue: msg };
};

type GuardedPort = { lpid: number; detect_enable: number };

/** Read from the switch itself. */
export const getPortLoopCommont = async (
  isLoq: boolean,
  ports: PanelPlace[],
  { ip = '', kestroUserToken = '' }: Switch,
  groups?: GroupPort[],
): Promise<LoopState> => {
  if (isLoq) {
    const { code, msg, data } = await getPortLoop(ip, kestroUserToken);
    return { isEnableLoop: data?.mode === '1', codeValue: code, msgValue: msg };
  }
  const read = (module: string) => kestroGetPortCommon(ip, kestroUserToken, 'devConfig.get', module, {}, true);
  const whole = await read('lgp');
  if (!whole.success || !Number(whole.data?.enable))
    return { isEnableLoop: false, codeValue: whole.code, msgValue: whole.msg };
  const each = await read('lgp_port');
  const own = guarded(ports, groups);
  const list = (each.data?.list ?? []) as GuardedPort[];
  const open = new Set(list.filter((row) => Number(row.detect_enable) === 0).map(({ lpid }) => Number(lpid)));
  const isEnableLoop = each.success && own.length > 0 && !own.some(({ port }) => open.has(Number(port)));
  return { isEnableLoop, codeValue: each.code, msgValue: each.msg };
};

const outcome = (codeValue: number | undefined, isOn: boolean, failure: string): LoopOutcome => {
  const texts: Record<number, string> = {
    0: isOn ? 'devDetail.avoidLoopOpen' : 'devDetail.avoidLoopClose',
    [switchCodes.unreachable]: 'devDetail.manageAddrChange',
  };
  return { codeValue, showText: I18n.t(texts[codeValue ?? -1] ?? failure) };
};

const NO_PORTS = -1;
/** After which the caller can do something about it. */
const TOLD: number[] = [switchCodes.unreachable, switchCodes.wrongPassword];

/** Turns the guard on or off through the cloud. */
export const resetPortLoopNimboCommon = async (
  config: { enable: boolean },
  serialNumber: string,
  isLoq: boolean,
  ports: PanelPlace[],
  groups?: GroupPort[],
): Promise<LoopOutcome> => {
  const write = () => {
    if (isLoq) return restPortLoopNimbo(config, serialNumber);
    const errorHandleType = config.enable ? 'shutdown-port' : 'disable';
    const rows = guarded(ports, groups).map(
      ({ alias }): LoopRow => ({ alias, errorHandleType, detectType: 'loop-detect' }),
    );
    // Without ports nothing would be guarded, and it would read as done.
    return rows.length ? lgpUpdateNIMBO(rows, serialNumber, config.enable) : { code: NO_PORTS };
  };
  const { code } = await write();
  return outcome(code, config.enable, code === switchCodes.readOnly ? 'common.noPrermission' : 'devDetail.confFail');
};

/** Turns it on or off at the switch itself. */
export const resetPortLoopCommon = async (
  isLoq: boolean,
  ports: PanelPlace[],
  { ip = '', kestroUserToken = '' }: Switch,
  enable: 1 | 0,
  groups?: GroupPort[],
): Promise<LoopOutcome> => {
  const write = async () => {
    if (isLoq) return restPortLoop(ip, kestroUserToken, enable);
    const rows = guarded(ports, groups).map(({ port }) => ({
      lpid: port,
      detect_enable: enable,
      detect_action: enable ? 3 : 0,
    }));
    if (!rows.length) return { code: NO_PORTS };
    const whole = { enable, recovery_enable: 1, detect_interval: '3', recovery_interval: '300' };
    const first = await kestroUpdatePortSpecial(ip, kestroUserToken, 'devConfig.set', 'lgp', whole);
    if (first.code !== 0) return { code: TOLD.includes(first.code) ? first.code : NO_PORTS };
    return kestroUpdatePortCommonList(ip, kestroUserToken, 'devConfig.update', 'lgp_port', rows, true);
  };
  return outcome((await write()).code, !!enable, 'devDetail.confFailTip');
};
