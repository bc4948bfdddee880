import type { ShownSlot } from '#/components/switch/PortPickers';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { askSwitch } from '#/model/switch/askSwitch';
import { changeOnSite } from '#/model/switch/atSwitch';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { flatten, formateSwitchPortInfoPre, type ShownPort } from '#/model/switch/panelRows';
import { modelOf } from '#/model/switch/readPort';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { getDhcpsnoopingConf, putDhcpsnoopingConf } from '#/services/switch/cloud/snooping';
import { getDhcpEnable, getDhcpPorts, restDhcpEnable, restDhcpPorts } from '#/services/switch/loq/loqSnooping';
import type { GroupPort } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { isOnline, kindOf, type ListedSwitch, type Site, targetOf, versionOf } from './listedSwitch';

/** A port's name in the cloud, or its number at the switch itself. */
type Key = string | number;

type State = {
  enable: boolean;
  /** The ports from which DHCP servers may answer. A group has its own key. */
  trustPorts: Key[];
  option82?: unknown;
};

/** A switch that lets DHCP servers answer only from the ports that are trusted. */
export type SnoopSwitch = {
  device: ListedSwitch;
  serialNumber: string;
  isOnline: boolean;
  isSupported: boolean;
  /** The last known state. Undefined until it is read: then nothing is written, either. */
  state?: State;
  /** Its present state isn't known: `errorMsg` says why. */
  isUnread: boolean;
  errorMsg: string;
  /** Empty until its ports are needed. */
  panel: ShownSlot[];
  groups: GroupPort[];
};

export type SnoopSite = Site & {
  /** Managed switches that support it, too. */
  isNewSwitchSnList?: string[];
};

const FIRST_WITH_SNOOPING = 2;

const readState = async ({ network, fromNimbo }: SnoopSite, device: ListedSwitch): Promise<State> => {
  if (fromNimbo) {
    const read = await atCloud(network, () => getDhcpsnoopingConf(device.serialNumber));
    const { enable, trustPorts = [], option82 } = read;
    return { enable: !!enable, trustPorts: trustPorts.map(({ alias }) => alias), option82 };
  }
  const at = { network, item: device };
  if (kindOf(device) === 'LOQ') {
    const { data } = await ensureSuccess(askSwitch(at, getDhcpEnable));
    if (!data) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
    const { data: ports = [] } = await ensureSuccess(askSwitch(at, getDhcpPorts));
    return { enable: Number(data.enable) === 1, trustPorts: ports.map(Number) };
  }
  const read = (ip: string, login: string) =>
    kestroGetPortCommon(ip, login, 'devConfig.get', 'dhcp_snooping', {}, true);
  const { enable, lpid = [], option82 } = (await ensureSuccess(askSwitch(at, read))).data ?? {};
  return { enable: Number(enable) === 1, trustPorts: [lpid].flat().map(Number), option82 };
};

const readPorts = async ({ network, fromNimbo }: SnoopSite, device: ListedSwitch) => {
  if (fromNimbo || kindOf(device) !== 'LOQ') {
    const { forMatterPortData, aggregatePortData } = await getPortMsgCommon(network, fromNimbo, [], device);
    return { slots: forMatterPortData, groups: aggregatePortData };
  }
  const read = (ip: string, login: string) => getLoqPortInfoList(ip, login, modelOf(device));
  const { data = [], isUplinkUnread } = await ensureSuccess(askSwitch({ network, item: device }, read));
  return { slots: isUplinkUnread ? [] : data, groups: [] };
};

/** Returns the switch with its ports. Reads them if necessary. */
export const withPorts = async (site: SnoopSite, one: SnoopSwitch): Promise<SnoopSwitch> => {
  if (one.panel.length) return one;
  const { slots, groups } = await readPorts(site, one.device);
  if (!slots.length) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
  return { ...one, groups, panel: slots.map((slot) => ({ ...slot, data: formateSwitchPortInfoPre(slot.data) })) };
};

/** Returns the switch after a failure: with its old state, which is marked as unknown if no answer came. */
export const afterFailure = (one: SnoopSwitch, error: Error): SnoopSwitch => ({
  ...one,
  isUnread: !one.state || error instanceof Unanswered,
  errorMsg: error.message,
});

/** Reads one switch, with its ports if they are shown. Throws only if the user gives no password. */
export const readSnoopSwitch = async (
  site: SnoopSite,
  device: ListedSwitch,
  isShowPort = true,
): Promise<SnoopSwitch> => {
  const { network, fromNimbo, isNewSwitchSnList = [] } = site;
  const isSupported =
    isNewSwitchSnList.includes(device.serialNumber) || judgeNewVersion(versionOf(device), FIRST_WITH_SNOOPING);
  const { serialNumber } = device;
  const one: SnoopSwitch = {
    device,
    serialNumber,
    isOnline: isOnline(device),
    isSupported,
    isUnread: false,
    errorMsg: '',
    panel: [],
    groups: [],
  };
  if (!one.isOnline || !isSupported) return one;
  if (!fromNimbo && !device.kestroUserToken) {
    const { code, msg } = await _loginLoqDevice(device, network);
    if (code !== 0) return afterFailure(one, new Error(msg || I18n.t('NetDevDhcpSnooping.devConnectFail')));
  }
  try {
    const state = await readState(site, device);
    return isShowPort && state.enable ? await withPorts(site, { ...one, state }) : { ...one, state };
  } catch (error) {
    return afterFailure(one, error as Error);
  }
};

/** Returns the switches that support it. */
export const findSnoopSwitches = async (site: SnoopSite): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(site.network, site.fromNimbo);
  if (!success) throw new Error(msg);
  return switchDevList.filter((device: ListedSwitch) => {
    if (kindOf(device) === 'SWITCH') return site.isNewSwitchSnList?.includes(device.serialNumber);
    return kindOf(device) === 'FEP' || deviceTypeList.LOQ24.includes(modelOf(device));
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

/** Returns the numbers of the trusted ports, with all members of trusted groups. */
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

/** Returns the ports to trust: the present ones and the uplink, with the user's changes. */
export const chosenPorts = (one: SnoopSwitch, fromNimbo: boolean, edits: TrustEdits = {}): number[] => {
  const now = new Set([...trustedPorts(one, fromNimbo), ...uplinksOf(one)]);
  return portsIn(one)
    .map(({ port }) => port)
    .filter((port) => edits[port] ?? now.has(port));
};

const isSame = (some: Key[], others: Key[]) =>
  some.length === others.length && some.every((key) => others.includes(key));

/** A smart switch takes its ports in a second request. If that fails, it is turned off again: no client would get an address. */
const writeSmart = async (site: SnoopSite, device: ListedSwitch, now: State, { enable, trustPorts }: State) => {
  const at = targetOf(site, device);
  const turn = (isOn: boolean) =>
    changeOnSite(
      at,
      (ip, login) => restDhcpEnable(ip, login, isOn ? 1 : 0),
      async () => (await readState(site, device)).enable === isOn,
    );
  if (enable !== now.enable) await turn(enable);
  if (!enable) return;
  const trust = changeOnSite(
    at,
    (ip, login) => restDhcpPorts(ip, login, trustPorts.map(Number)),
    async () => isSame((await readState(site, device)).trustPorts, trustPorts),
  );
  await trust.catch(async (error) => {
    if (now.enable) throw error;
    await turn(false).catch(() => {
      // It may still be on.
      throw new Unanswered(error.message);
    });
    throw error;
  });
};

/** While it is off, the ports don't count: not all switches keep them. */
const isSameState = (some: State, other: State) =>
  some.enable === other.enable &&
  !!some.option82 === !!other.option82 &&
  (!some.enable || isSame(some.trustPorts, other.trustPorts));

/** The cloud and the switches take all ports at once. */
const writeState = async (site: SnoopSite, device: ListedSwitch, state: State): Promise<void> => {
  const { network, fromNimbo } = site;
  const { enable, trustPorts, option82 } = state;
  const isSet = async () => isSameState(state, await readState(site, device));
  if (fromNimbo) {
    const conf = { enable, option82: option82 as boolean | undefined, trustPorts: trustPorts.map(String) };
    return changeAtCloud(network, () => putDhcpsnoopingConf(conf, device.serialNumber), isSet);
  }
  if (kindOf(device) === 'LOQ') return writeSmart(site, device, await readState(site, device), state);
  const data = { enable: enable ? 1 : 0, lpid: trustPorts.map(Number), option82: option82 ?? 0 };
  const write = (ip: string, login: string) =>
    kestroGetPortCommon(ip, login, 'devConfig.set', 'dhcp_snooping', data, true);
  return changeOnSite(targetOf(site, device), write, isSet);
};

/**
 * Turns DHCP snooping on or off, and trusts the `chosen` ports. The uplink is always trusted, and ports that another user
 * trusts meanwhile stay. Returns the switch as it is then.
 */
export const writeSnooping = async (
  site: SnoopSite,
  one: SnoopSwitch,
  enable: boolean,
  chosen: number[],
): Promise<SnoopSwitch> => {
  if (!one.state) throw new Error(one.errorMsg || I18n.t('NetDevDhcpSnooping.getInfoFail'));
  const { fromNimbo } = site;
  const seen = enable ? await withPorts(site, one) : one;
  const { device } = seen;
  const before = trustedPorts(seen, fromNimbo);
  const keysOf = (isMeant: (port: number) => boolean) =>
    portsIn(seen)
      .filter(({ port }) => isMeant(port))
      .map((port) => keyOf(seen, port, fromNimbo));
  const gone = keysOf((port) => before.includes(port) && !chosen.includes(port));
  const uplinks = uplinksOf(seen);
  const added = keysOf((port) => uplinks.includes(port) || (chosen.includes(port) && !before.includes(port)));

  let state = one.state;
  const edit = (now: State): State => {
    const kept = now.trustPorts.filter((key) => !gone.includes(key));
    const trustPorts = [...new Set([...kept, ...added])].filter((key) => key !== '');
    if (enable && !trustPorts.length) throw new Error(I18n.t('NetDevDhcpSnooping.noTrusted'));
    state = { ...now, enable, trustPorts };
    return state;
  };
  const read = () => readState(site, device);
  const write = (next: State) => writeState(site, device, next);
  await readModifyWrite({ read, write, isSame: isSameState }, edit);
  return { ...seen, state, isUnread: false, errorMsg: '' };
};
