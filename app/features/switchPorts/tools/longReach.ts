import { ensureSuccess, orSay, Refused } from '#/core/changes/ensureSuccess';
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
import { getPortsConfAll } from '#/services/switch/cloud/ports';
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

/** Returns why a port can't have long reach, or '' if it can. `isFibre` is for smart switches, which don't report 'portG'. */
export const whyNoLongReach = (port: ShownPort): string =>
  port.portType === 'portG' || isFibre(port) ? I18n.t('switch.longTransNotSupport') : isSetMediaType(port).msg;

type Member = Pick<SwitchPort, 'port' | 'enable' | 'aggregate_port'>;

/** The present settings of ports, and the groups that they may belong to. */
type Now = { found: SwitchPort[]; groups: GroupPort[] };

const readInCloud = async (device: SwitchInUse, ports: SwitchPort[]): Promise<Now> => {
  const foundPorts = await Promise.all(ports.map((port) => readPort(device, port)));
  return { found: foundPorts, groups: store.getState().switch.aggregatePortData as GroupPort[] };
};

const readOnSite = async (device: SwitchInUse, ports: SwitchPort[]): Promise<Now> => {
  const look = device.isLoq ? getLoqPortInfoList : getFepPortInfoList;
  const read: FepPanel = await ensureSuccess(askSwitch(device, (ip, login) => look(ip, login, modelOf(device.item))));
  const foundPorts = portObjChangeToArray(read.data ?? []).filter(({ port }) =>
    ports.some((otherPort) => otherPort.port === port),
  );
  if (foundPorts.length < ports.length) throw new Error(I18n.t('utils.getPortInfoFail'));
  return { found: foundPorts, groups: read.aggregatePortData ?? [] };
};

const readNow = (device: SwitchInUse, ports: SwitchPort[]) =>
  (device.fromNimbo ? readInCloud : readOnSite)(device, ports);

/** Returns which of the ports have long reach now. */
export const readLongReach = async (device: SwitchInUse, ports: SwitchPort[]): Promise<number[]> =>
  (await readNow(device, ports)).found.filter(isLongReach).map(({ port }) => port);

/** The same for a whole panel, with a single request. On site the panel itself has the answer. */
export const listLongReach = async ({ network, item, fromNimbo }: SwitchInUse, ports: SwitchPort[]) => {
  if (!fromNimbo) return ports.filter(isLongReach).map(({ port }) => port);
  const numbers = ports.map(({ port }) => port);
  const { data } = await atCloud(network, () => getPortsConfAll(item.serialNumber, { ports: numbers }));
  const settings = demandList(data);
  return numbers.filter((number) =>
    settings.some(({ port, speed, duplexMode }) => port === number && isLongReach({ speedConf: speed, duplexMode })),
  );
};

/** A group is set once, through the port that represents it. */
const portsToSet = ({ found, groups }: Now): Member[] => {
  const ports = found.map((port) => groups.find((group) => group.aggregate_port === groupOf(port)) ?? port);
  return [...new Map(ports.map((port) => [port.port, port])).values()];
};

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
  for (const enable of [1, 0] as const) {
    const alike = ports.filter((port) => Number(isSwitchedOn(port)) === enable).map(({ port }) => port);
    if (!alike.length) continue;
    const code = speedCodeOf(speed, duplexMode);
    const reply = await loqSetPortConfDouble(ip, login, alike, enable, code, isLong ? 1 : 0);
    if (reply.code !== 0) return reply;
  }
  return { code: 0 };
};

const setInCloud = ({ item, isLoq }: SwitchInUse, ports: Member[], isLong: boolean) => {
  const settings = {
    ports: ports.map(({ port }) => port),
    ...(isLong ? { duplexMode: 'Full', speed: '10M' } : { duplexMode: 'Auto', speed: 'Auto' }),
    layer3PortEnable: false,
    ...(isLoq && { flowConfEnable: isLong }),
  };
  return putPortsAll(settings, item.serialNumber, ports[0] && groupOf(ports[0]));
};

const setReach = async (device: SwitchInUse, ports: SwitchPort[], isLong: boolean) => {
  const { found, groups } = await readNow(device, ports);
  // Another user may have set another speed.
  const toChange = isLong ? found : found.filter(isLongReach);
  if (!toChange.length) return;
  if (device.isFep) trackEvent(eventRecords.evSetFepLongDistance, {}, contextOf(device));
  const members = portsToSet({ found: toChange, groups });
  const isSet = async () => (await readNow(device, toChange)).found.every((port) => isLongReach(port) === isLong);
  await changeAtSwitch(
    device,
    () => setInCloud(device, members, isLong),
    (ip, login) => setOnSite(device, ip, login, members, isLong),
    isSet,
  );
};

/** Turns long reach on for some ports and off for others. */
export const saveLongReach = async (device: SwitchInUse, on: SwitchPort[], off: SwitchPort[]): Promise<void> => {
  try {
    if (on.length) await setReach(device, on, true);
    if (off.length) await setReach(device, off, false);
  } catch (error) {
    if (error instanceof Refused && error.code === NO_LONG_REACH_CODE) throw new Error(I18n.t('switch.longUpError'));
    orSay('switch.superLongTranFail')(error);
  }
  trackEvent(eventRecords.evSetLoq, { motion: I18n.t('switch.superLongSetSus') }, contextOf(device));
};
