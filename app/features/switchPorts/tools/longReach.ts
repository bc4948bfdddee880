import { ensureSuccess, orSay, Refused, sayHalfMade, sayNothingSent } from '#/core/changes/ensureSuccess';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { askSwitch } from '#/model/switch/askSwitch';
import { changeAtSwitch } from '#/model/switch/atSwitch';
import { type FepPanel, getFepPortInfoList } from '#/model/switch/fepPanel';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { portObjChangeToArray, type ShownPort } from '#/model/switch/panelRows';
import { groupOf } from '#/model/switch/portGroup';
import { isSetMediaType } from '#/model/switch/portRules';
import { isSwitchedOn } from '#/model/switch/portState';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { modelOf, readPort } from '#/model/switch/readPort';
import { demandList } from '#/services/cloud/cloudCall';
import { getPortsConfAll, type PortSettings } from '#/services/switch/cloud/ports';
import { loqSetPortConfDouble, speedCodeOf } from '#/services/switch/loq/loqPorts';
import type { GroupPort, ServiceResult, SwitchPort } from '#/services/switch/SwitchPort';
import { portBaseRow } from '#/services/switch/webApi/portBase';
import { kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { isFibre } from '../port/shownPort';
import { contextOf, type SwitchInUse } from './switchContext';

const NO_LONG_REACH_CODE = 7300;

/** 10 Mbps in full duplex work over cables that are too long for higher speeds. */
export const isLongReach = ({ speedConf, duplexMode }: Pick<SwitchPort, 'speedConf' | 'duplexMode'>) =>
  speedConf === '10M' && duplexMode === 'Full';

/**
 * Returns why a port can't have long reach, or '' if it can. `isFibre` is for smart switches, which don't report
 * 'portG'.
 */
export const whyNoLongReach = (port: ShownPort): string =>
  port.portType === 'portG' || isFibre(port) ? I18n.t('switch.longTransNotSupport') : isSetMediaType(port).msg;

type Member = Pick<SwitchPort, 'port' | 'enable' | 'aggregate_port'>;

/** Ports with their present settings, and the groups that they may belong to. */
type CurrentPorts = { ports: SwitchPort[]; groups: GroupPort[] };

const readInCloud = async (device: SwitchInUse, ports: SwitchPort[]): Promise<CurrentPorts> => ({
  ports: await Promise.all(ports.map((port) => readPort(device, port))),
  groups: store.getState().switch.aggregatePortData as GroupPort[],
});

/** Reads these ports from the switch itself. Throws if one of them is missing in its answer. */
const readOnSite = async (device: SwitchInUse, ports: SwitchPort[]): Promise<CurrentPorts> => {
  const readPanel = device.isLoq ? getLoqPortInfoList : getFepPortInfoList;
  const panel: FepPanel = await ensureSuccess(
    askSwitch(device, (ip, login) => readPanel(ip, login, modelOf(device.item))),
  );
  const currentPorts = portObjChangeToArray(panel.data ?? []).filter(({ port }) =>
    ports.some((otherPort) => otherPort.port === port),
  );
  if (currentPorts.length < ports.length) throw new Error(I18n.t('utils.getPortInfoFail'));
  return { ports: currentPorts, groups: panel.aggregatePortData ?? [] };
};

const readPorts = (device: SwitchInUse, ports: SwitchPort[]) =>
  (device.fromNimbo ? readInCloud : readOnSite)(device, ports);

/**
 * Returns which ports of a whole panel have long reach, with a single request. On site the panel itself has the answer.
 */
export const listLongReach = async ({ network, item, fromNimbo }: SwitchInUse, ports: SwitchPort[]) => {
  if (!fromNimbo) return ports.filter(isLongReach).map(({ port }) => port);
  const numbers = ports.map(({ port }) => port);
  const { data } = await atCloud(network, () => getPortsConfAll(item.serialNumber, { ports: numbers }));
  const settings = demandList(data);
  return numbers.filter((number) =>
    settings.some(({ port, speed, duplexMode }) => port === number && isLongReach({ speedConf: speed, duplexMode })),
  );
};

/** Returns the ports to set. A group is set once, through the port that represents it. */
const portsToSet = ({ ports, groups }: CurrentPorts): Member[] => {
  const members = ports.map((port) => groups.find((group) => group.aggregate_port === groupOf(port)) ?? port);
  return [...new Map(members.map((member) => [member.port, member])).values()];
};

/**
 * Sets the speed of ports at the switch itself: 10 Mbps if they get long reach (`isLong`), else automatic. Smart
 * switches (`isLoq`) and managed ones have different commands. Returns the switch's answer. If it takes several
 * requests, stops at the first that the switch refuses.
 */
const setOnSite = async (
  { isLoq }: SwitchInUse,
  ip: string,
  login: string,
  ports: Member[],
  isLong: boolean,
): Promise<Pick<ServiceResult, 'code'>> => {
  const [speed, duplexMode] = isLong ? ['10M', 'Full'] : ['Auto', 'Auto'];
  if (!isLoq) {
    const rows = ports.map((port) => portBaseRow(port, { speed, duplexMode }));
    return kestroUpdatePortCommon(ip, login, 'devConfig.update', 'port_base', rows);
  }
  // A smart switch is told with the speed whether the ports are on, so those that are off get a request of their own.
  for (const enable of [1, 0] as const) {
    const numbers = ports.filter((port) => Number(isSwitchedOn(port)) === enable).map(({ port }) => port);
    if (!numbers.length) continue;
    const code = speedCodeOf(speed, duplexMode);
    const reply = await loqSetPortConfDouble(ip, login, numbers, enable, code, isLong ? 1 : 0);
    if (reply.code !== 0) return reply;
  }
  return { code: 0 };
};

const setInCloud = ({ item, isLoq }: SwitchInUse, ports: Member[], isLong: boolean) => {
  const settings: PortSettings = {
    ports: ports.map(({ port }) => port),
    duplexMode: isLong ? 'Full' : 'Auto',
    speed: isLong ? '10M' : 'Auto',
    layer3PortEnable: false,
    flowConfEnable: isLoq ? isLong : undefined,
  };
  return putPortsAll(settings, item.serialNumber, ports[0] && groupOf(ports[0]));
};

/**
 * Turns long reach on (`isLong`) or off at these ports, through the cloud or at the switch itself. Throws if that
 * fails.
 */
const setReach = async (device: SwitchInUse, ports: SwitchPort[], isLong: boolean) => {
  const { ports: currentPorts, groups } = await readPorts(device, ports).catch(sayNothingSent);
  // Another user may have set another speed.
  const changedPorts = isLong ? currentPorts : currentPorts.filter(isLongReach);
  if (!changedPorts.length) return;
  if (device.isFep) trackEvent(eventRecords.evSetFepLongDistance, {}, contextOf(device));
  const members = portsToSet({ ports: changedPorts, groups });
  const isSet = async () => (await readPorts(device, changedPorts)).ports.every((port) => isLongReach(port) === isLong);
  await changeAtSwitch(
    device,
    () => setInCloud(device, members, isLong),
    (ip, login) => setOnSite(device, ip, login, members, isLong),
    isSet,
  );
};

/** For `catch`: throws the error again, with a text if the switch refused without a reason or has no long reach there. */
const sayWhy = (error: unknown): never => {
  if (error instanceof Refused && error.code === NO_LONG_REACH_CODE) throw new Error(I18n.t('switch.longUpError'));
  return orSay('switch.superLongTranFail')(error);
};

/**
 * Turns long reach on for some ports and then off for others. Throws if that fails, `HalfMade` if some ports are set.
 */
export const saveLongReach = async (
  device: SwitchInUse,
  portsToTurnOn: SwitchPort[],
  portsToTurnOff: SwitchPort[],
): Promise<void> => {
  if (portsToTurnOn.length) await setReach(device, portsToTurnOn, true).catch(sayWhy);
  if (portsToTurnOff.length) {
    const isBegun = portsToTurnOn.length > 0;
    await setReach(device, portsToTurnOff, false).catch(sayWhy).catch(sayHalfMade(isBegun));
  }
  trackEvent(eventRecords.evSetLoq, { motion: I18n.t('switch.superLongSetSus') }, contextOf(device));
};
