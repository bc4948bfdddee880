import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { askSwitch } from '#/components/switch/askSwitch';
import { groupOf, isGrouped } from '#/components/switch/panel';
import { modelOf, readPort } from '#/components/switch/readPort';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { type FepPanel, getFepPortInfoList } from '#/model/switch/fepPanel';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { portObjChangeToArray, type ShownPort } from '#/model/switch/panelRows';
import { isSetMediaType } from '#/model/switch/portRules';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { withTenant } from '#/services/cloud/tenants';
import { ping } from '#/services/device/measurement';
import { loqSetPortConfDouble, speedCodeOf } from '#/services/switch/loq/loqPorts';
import { type GroupPort, type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';
import { portBaseRow } from '#/services/switch/webApi/portBase';
import { kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { isFibre } from '../port/shownPort';
import { contextOf, type SwitchInUse } from './switchInUse';

const REFUSED = 7300;
const PACKETS = 6;

/** 10 Mbps in full duplex reach over cables that are too long for more. */
export const isLongReach = ({ speedConf, duplexMode }: Pick<SwitchPort, 'speedConf' | 'duplexMode'>) =>
  speedConf === '10M' && duplexMode === 'Full';

/** Why a port can't get it; empty when it can. Fibre has none, and smart switches don't say that a port is one. */
export const whyNoLongReach = (port: ShownPort): string =>
  port.portType === 'portG' || isFibre(port) ? I18n.t('switch.longTransNotSupport') : isSetMediaType(port).msg;

type Reply = { code: number; msg: string };
type Member = Pick<SwitchPort, 'port' | 'enable' | 'aggregate_port'>;

/** These ports as they are set now, and the groups that they may belong to. */
type Now = { found: SwitchPort[]; groups: GroupPort[] };

const readInCloud = async (device: SwitchInUse, ports: SwitchPort[]): Promise<Now> => {
  const found = await Promise.all(ports.map((port) => readPort(device, port)));
  return { found, groups: store.getState().switch.aggregatePortData as GroupPort[] };
};

const readOnSite = async (device: SwitchInUse, ports: SwitchPort[]): Promise<Now> => {
  const look = device.isLoq ? getLoqPortInfoList : getFepPortInfoList;
  const read: FepPanel = await askSwitch(device, (ip, login) => look(ip, login, modelOf(device.item)));
  const found = portObjChangeToArray(read.data ?? []).filter(({ port }) => ports.some((one) => one.port === port));
  if (read.code !== 0 || found.length < ports.length) throw new Error(read.msg || I18n.t('utils.getPortInfoFail'));
  return { found, groups: read.aggregatePortData ?? [] };
};

const readNow = (device: SwitchInUse, ports: SwitchPort[]) =>
  (device.fromNimbo ? readInCloud : readOnSite)(device, ports);

/** Those of the ports that have it by now. */
export const readLongReach = async (device: SwitchInUse, ports: SwitchPort[]): Promise<number[]> =>
  (await readNow(device, ports)).found.filter(isLongReach).map(({ port }) => port);

/** A group is set once, through the port that stands for all of it. */
const joined = ({ found, groups }: Now): Member[] => {
  const ports = found.map((port) => groups.find((one) => one.aggregate_port === groupOf(port)) ?? port);
  return [...new Map(ports.map((port) => [port.port, port])).values()];
};

/** Whether a write has reached the switch, which gave no answer to it. Undefined when that can't be read yet. */
const isSet = async (device: SwitchInUse, ports: SwitchPort[], isLong: boolean): Promise<boolean | undefined> => {
  const now = await readNow(device, ports).catch(() => undefined);
  // Members don't tell what their group is set to.
  return now?.found.every((port) => isGrouped(port) || isLongReach(port) === isLong);
};

const setOnSite = async (device: SwitchInUse, ports: Member[], isLong: boolean): Promise<Reply> => {
  const { ip = '', kestroUserToken = '' } = device.item;
  const [speed, duplexMode] = isLong ? ['10M', 'Full'] : ['Auto', 'Auto'];
  if (!device.isLoq) {
    const rows = ports.map((port) => portBaseRow(port, { speed, duplexMode }));
    return kestroUpdatePortCommon(ip, kestroUserToken, 'devConfig.update', 'port_base', rows);
  }
  let reply: Reply = { code: 0, msg: '' };
  for (const enable of [1, 0] as const) {
    const alike = ports.filter((port) => (port.enable === 'false' ? 0 : 1) === enable).map(({ port }) => port);
    if (!alike.length || reply.code !== 0) continue;
    const code = speedCodeOf(speed, duplexMode);
    reply = await loqSetPortConfDouble(ip, kestroUserToken, alike, enable, code, isLong ? 1 : 0);
  }
  return reply;
};

const setInCloud = async ({ network, item, isLoq }: SwitchInUse, ports: Member[], isLong: boolean): Promise<Reply> => {
  const settings = {
    ports: ports.map(({ port }) => port),
    ...(isLong ? { duplexMode: 'Full', speed: '10M' } : { duplexMode: 'Auto', speed: 'Auto' }),
    layer3PortEnable: false,
    ...(isLoq && { flowConfEnable: isLong }),
  };
  const group = ports[0] && groupOf(ports[0]);
  const { code = switchCodes.failed, msg } = await withTenant(network, () =>
    putPortsAll(settings, item.serialNumber, group),
  );
  return { code, msg };
};

/** "silent": all was sent, and the switch hasn't answered since. "left": the phone is on no Wi-Fi of the network. */
export type Outcome = 'done' | 'silent' | 'left';

/**
 * Gives ports their long reach, and takes it from others. A port that changes its speed may take the phone's own way to
 * the switch down for a moment: after a write without an answer the switch is asked what has become of it.
 */
export const saveLongReach = async (device: SwitchInUse, on: SwitchPort[], off: SwitchPort[]): Promise<Outcome> => {
  const t = I18n.t;
  const steps = [
    { ports: on, isLong: true },
    { ports: off, isLong: false },
  ].filter(({ ports }) => ports.length);
  const context = contextOf(device);

  const take = async ({ ports, isLong }: (typeof steps)[number], isLast: boolean): Promise<Outcome> => {
    const { found, groups } = await readNow(device, ports);
    // A colleague may have given them another speed.
    const left = isLong ? found : found.filter(isLongReach);
    if (!left.length) return 'done';
    if (device.isFep) trackEvent(eventRecords.evSetFepLongDistance, {}, context);
    const write = device.fromNimbo ? setInCloud : setOnSite;
    const { code, msg } = await write(device, joined({ found: left, groups }), isLong);
    if (code === 0) return 'done';
    if (code === REFUSED) throw new Error(t('switch.longUpError'));
    if (device.fromNimbo || code !== switchCodes.unreachable) throw new Error(msg || t('switch.superLongTranFail'));
    const heard = await ping(device.item.ip ?? '', PACKETS);
    if (heard && heard.lossRate < 100) {
      if ((await isSet(device, left, isLong)) === false) throw new Error(t('switch.superLongTranFail'));
      return 'done';
    }
    if (!(await onNetworkWifi(device.network))) return 'left';
    if (!isLast) throw new Error(t('switch.setErrWait'));
    return 'silent';
  };

  for (const step of steps) {
    const outcome = await take(step, step === steps.at(-1));
    if (outcome !== 'done') return outcome;
  }
  trackEvent(eventRecords.evSetLoq, { motion: t('switch.superLongSetSus') }, context);
  return 'done';
};
