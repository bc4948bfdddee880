import { askSwitch } from '#/components/switch/askSwitch';
import { _loginLoqDevice } from '#/components/switch/loginSwitch';
import type { ShownSlot } from '#/components/switch/PortPickers';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { flatten, formateSwitchPortInfoPre, type ShownPort } from '#/model/switch/panelRows';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { getDhcpsnoopingConf, putDhcpsnoopingConf } from '#/services/switch/cloud/snooping';
import { getDhcpEnable, getDhcpPorts, restDhcpEnable, restDhcpPorts } from '#/services/switch/loq/loqSnooping';
import type { GroupPort, SwitchSlot } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { ask, isOnline, kindOf, type ListedSwitch, type Site, versionOf } from './listedSwitch';

/** Ports by the names that the cloud keeps, or by the numbers of the switch itself. */
type Key = string | number;

type State = {
  enable: boolean;
  /** From where DHCP servers may answer; a group by its own key. */
  trustPorts: Key[];
  option82?: unknown;
};

/** A switch that lets DHCP servers answer only from the ports that are trusted. */
export type SnoopSwitch = {
  device: ListedSwitch;
  serialNumber: string;
  isOnline: boolean;
  isSupported: boolean;
  /** Absent when it could not be read: then nothing is written either. */
  state?: State;
  errorMsg: string;
  panel: ShownSlot[];
  groups: GroupPort[];
};

export type SnoopSite = Site & {
  /** Managed switches that are served, too. */
  isNewSwitchSnList?: string[];
};

const modelOf = ({ productClass, deviceType }: ListedSwitch) => `${productClass || deviceType || ''}`;
const SINCE = 2;

const readState = async ({ network, fromNimbo }: SnoopSite, device: ListedSwitch): Promise<State> => {
  const { serialNumber } = device;
  const at = { network, item: device };
  const need = <T extends { code?: number; msg?: string }>(reply: T): T => {
    if (reply.code !== 0) throw new Error(reply.msg || I18n.t('common.failed'));
    return reply;
  };
  if (fromNimbo) {
    const { enable, trustPorts = [], option82 } = need(await getDhcpsnoopingConf(serialNumber));
    return { enable: !!enable, trustPorts: trustPorts.map(({ alias }) => alias), option82 };
  }
  if (kindOf(device) === 'LOQ') {
    const { data } = need(await askSwitch(at, getDhcpEnable));
    const ports = need(await askSwitch(at, getDhcpPorts)).data ?? [];
    return { enable: Number(data?.enable) === 1, trustPorts: ports.map(Number) };
  }
  const read = (ip: string, login: string) =>
    kestroGetPortCommon(ip, login, 'devConfig.get', 'dhcp_snooping', {}, true);
  const { data } = need(await askSwitch(at, read));
  const { enable, lpid = [], option82 } = data ?? {};
  return { enable: Number(enable) === 1, trustPorts: [lpid].flat().map(Number), option82 };
};

const readPanel = async (site: SnoopSite, device: ListedSwitch) => {
  const { network, fromNimbo } = site;
  if (fromNimbo || kindOf(device) !== 'LOQ') {
    const { forMatterPortData, aggregatePortData } = await getPortMsgCommon(network, fromNimbo, [], device);
    return { slots: forMatterPortData, groups: aggregatePortData };
  }
  const { data } = await getLoqPortInfoList(device.ip ?? '', device.kestroUserToken ?? '', modelOf(device));
  return { slots: (data ?? []) as SwitchSlot[], groups: [] };
};

/** Reads one switch. Fails only when the user calls the question for its password off. */
export const readSnoopSwitch = async (site: SnoopSite, device: ListedSwitch): Promise<SnoopSwitch> => {
  const { network, fromNimbo, isNewSwitchSnList = [] } = site;
  const isSupported = isNewSwitchSnList.includes(device.serialNumber) || judgeNewVersion(versionOf(device), SINCE);
  const { serialNumber } = device;
  const one: SnoopSwitch = {
    device,
    serialNumber,
    isOnline: isOnline(device),
    isSupported,
    errorMsg: '',
    panel: [],
    groups: [],
  };
  if (!one.isOnline || !isSupported) return one;
  if (!fromNimbo && !device.kestroUserToken) {
    const { code, msg } = await _loginLoqDevice(device, network);
    if (code !== 0) return { ...one, errorMsg: msg || I18n.t('NetDevDhcpSnooping.devConnectFail') };
  }
  try {
    const { slots, groups } = await readPanel(site, device);
    if (!slots.length) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
    const panel = slots.map((slot) => ({ ...slot, data: formateSwitchPortInfoPre(slot.data) }));
    return { ...one, panel, groups, state: await ask(site, () => readState(site, device)) };
  } catch (error) {
    return { ...one, errorMsg: (error as Error).message };
  }
};

/** The switches that can do it. */
export const findSnoopSwitches = async (site: SnoopSite): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(site.network, site.fromNimbo);
  if (!success) throw new Error(msg);
  return switchDevList.filter((device: ListedSwitch) => {
    if (kindOf(device) === 'SWITCH') return site.isNewSwitchSnList?.includes(device.serialNumber);
    return kindOf(device) === 'FEP' || deviceTypeList.LOQ24.includes(modelOf(device).replace('QK-', ''));
  });
};

export const portsIn = ({ panel }: Pick<SnoopSwitch, 'panel'>): ShownPort[] =>
  panel.flatMap(({ data }) => flatten(data));

const groupRow = ({ groups }: SnoopSwitch, { aggregate_port }: ShownPort) =>
  Number(aggregate_port || -1) > 0
    ? groups.find((group) => Number(group.aggregate_port) === Number(aggregate_port))
    : undefined;

const keyOf = (one: SnoopSwitch, port: ShownPort, fromNimbo: boolean): Key => {
  const row = groupRow(one, port) ?? port;
  return fromNimbo ? (row.alias ?? '') : Number(row.port);
};

/** The numbers of the ports that are trusted now; of a group all members. */
export const trustedPorts = (one: SnoopSwitch, fromNimbo: boolean): number[] => {
  const trusted = new Set(one.state?.trustPorts ?? []);
  return portsIn(one)
    .filter((port) => trusted.has(keyOf(one, port, fromNimbo)))
    .map(({ port }) => port);
};

/** The ports that lead to the gateway. */
const uplinksOf = (one: SnoopSwitch): number[] =>
  portsIn(one)
    .filter(({ uplink }) => uplink)
    .map(({ port }) => port);

/** What the user changed of the trusted ports, by their numbers, until it is saved. */
export type TrustEdits = Record<number, boolean>;

/** The ports that are to be trusted: those of now as the user changed them, and the way to the gateway. */
export const chosenPorts = (one: SnoopSwitch, fromNimbo: boolean, edits: TrustEdits = {}): number[] => {
  const now = new Set([...trustedPorts(one, fromNimbo), ...uplinksOf(one)]);
  return portsIn(one)
    .map(({ port }) => port)
    .filter((port) => edits[port] ?? now.has(port));
};

/**
 * Writes whether a switch looks after DHCP, and what `chosen` changes of the ports that it trusts by now. The way to the
 * gateway always belongs to them.
 */
export const writeSnooping = async (site: SnoopSite, one: SnoopSwitch, enable: boolean, chosen: number[]) => {
  const { device, serialNumber, state } = one;
  if (!state) throw new Error(one.errorMsg || I18n.t('NetDevDhcpSnooping.getInfoFail'));
  const now = await ask(site, () => readState(site, device));
  // The reading may have renewed the login.
  const { ip = '', kestroUserToken: login = '' } = device;
  const before = trustedPorts(one, site.fromNimbo);
  const keysOf = (isMeant: (port: number) => boolean) =>
    portsIn(one)
      .filter(({ port }) => isMeant(port))
      .map((port) => keyOf(one, port, site.fromNimbo));
  const gone = keysOf((port) => before.includes(port) && !chosen.includes(port));
  const uplinks = uplinksOf(one);
  const added = keysOf((port) => uplinks.includes(port) || (chosen.includes(port) && !before.includes(port)));
  const kept = now.trustPorts.filter((key) => !gone.includes(key));
  const keys = [...new Set([...kept, ...added])].filter((key) => key !== '');
  if (enable && !keys.length) throw new Error(I18n.t('NetDevDhcpSnooping.noTrusted'));

  const write = async () => {
    if (site.fromNimbo) {
      const option82 = now.option82 as boolean | undefined;
      return putDhcpsnoopingConf({ enable, option82, trustPorts: keys.map(String) }, serialNumber);
    }
    if (kindOf(device) !== 'LOQ') {
      const data = { enable: enable ? 1 : 0, lpid: keys.map(Number), option82: now.option82 ?? 0 };
      return kestroGetPortCommon(ip, login, 'devConfig.set', 'dhcp_snooping', data, true);
    }
    const turn = (isOn: boolean) => restDhcpEnable(ip, login, isOn ? 1 : 0);
    const turned = enable === now.enable ? { code: 0, msg: '' } : await turn(enable);
    if (!enable || turned.code !== 0) return turned;
    const trusted = await restDhcpPorts(ip, login, keys.map(Number));
    // Without trusted ports nobody behind it would get an address.
    if (trusted.code !== 0 && !now.enable) await turn(false);
    return trusted;
  };
  const { code, msg } = await ask(site, write);
  if (code !== 0) throw new Error(msg || I18n.t('NetDevDhcpSnooping.configFail'));
};
