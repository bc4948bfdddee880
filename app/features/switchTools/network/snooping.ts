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

export type SnoopingTarget = Site & {
  /** Managed switches that support it, too. */
  isNewSwitchSnList?: string[];
};

const FIRST_WITH_SNOOPING = 2;

const readState = async ({ network, fromNimbo }: SnoopingTarget, device: ListedSwitch): Promise<State> => {
  if (fromNimbo) {
    const read = await atCloud(network, () => getDhcpsnoopingConf(device.serialNumber));
    const { enable, trustPorts = [], option82 } = read;
    return { enable: !!enable, trustPorts: trustPorts.map(({ alias }) => alias), option82 };
  }
  const target = { network, item: device };
  if (kindOf(device) === 'LOQ') {
    const { data } = await ensureSuccess(askSwitch(target, getDhcpEnable));
    if (!data) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
    const { data: ports = [] } = await ensureSuccess(askSwitch(target, getDhcpPorts));
    return { enable: Number(data.enable) === 1, trustPorts: ports.map(Number) };
  }
  const read = (ip: string, login: string) =>
    kestroGetPortCommon(ip, login, 'devConfig.get', 'dhcp_snooping', {}, true);
  const { enable, lpid = [], option82 } = (await ensureSuccess(askSwitch(target, read))).data ?? {};
  return { enable: Number(enable) === 1, trustPorts: [lpid].flat().map(Number), option82 };
};

const readPorts = async ({ network, fromNimbo }: SnoopingTarget, device: ListedSwitch) => {
  if (fromNimbo || kindOf(device) !== 'LOQ') {
    const { forMatterPortData, aggregatePortData } = await getPortMsgCommon(network, fromNimbo, [], device);
    return { slots: forMatterPortData, groups: aggregatePortData };
  }
  const read = (ip: string, login: string) => getLoqPortInfoList(ip, login, modelOf(device));
  const { data = [], isUplinkUnread } = await ensureSuccess(askSwitch({ network, item: device }, read));
  return { slots: isUplinkUnread ? [] : data, groups: [] };
};

/** Returns the switch with its ports. Reads them if necessary. */
export const withPorts = async (target: SnoopingTarget, device: SnoopSwitch): Promise<SnoopSwitch> => {
  if (device.panel.length) return device;
  const { slots, groups } = await readPorts(target, device.device);
  if (!slots.length) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
  return { ...device, groups, panel: slots.map((slot) => ({ ...slot, data: formateSwitchPortInfoPre(slot.data) })) };
};

/** Returns the switch after a failure: with its old state, which is marked as unknown if no answer came. */
export const afterFailure = (device: SnoopSwitch, error: Error): SnoopSwitch => ({
  ...device,
  isUnread: !device.state || error instanceof Unanswered,
  errorMsg: error.message,
});

/** Reads one switch, with its ports if they are shown. Throws only if the user gives no password. */
export const readSnoopSwitch = async (
  target: SnoopingTarget,
  device: ListedSwitch,
  isShowPort = true,
): Promise<SnoopSwitch> => {
  const { network, fromNimbo, isNewSwitchSnList = [] } = target;
  const isSupported =
    isNewSwitchSnList.includes(device.serialNumber) || judgeNewVersion(versionOf(device), FIRST_WITH_SNOOPING);
  const { serialNumber } = device;
  const otherDevice: SnoopSwitch = {
    device,
    serialNumber,
    isOnline: isOnline(device),
    isSupported,
    isUnread: false,
    errorMsg: '',
    panel: [],
    groups: [],
  };
  if (!otherDevice.isOnline || !isSupported) return otherDevice;
  if (!fromNimbo && !device.kestroUserToken) {
    const { code, msg } = await _loginLoqDevice(device, network);
    if (code !== 0) return afterFailure(otherDevice, new Error(msg || I18n.t('NetDevDhcpSnooping.devConnectFail')));
  }
  try {
    const state = await readState(target, device);
    return isShowPort && state.enable ? await withPorts(target, { ...otherDevice, state }) : { ...otherDevice, state };
  } catch (error) {
    return afterFailure(otherDevice, error as Error);
  }
};

/** Returns the switches that support it. */
export const findSnoopSwitches = async (target: SnoopingTarget): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(target.network, target.fromNimbo);
  if (!success) throw new Error(msg);
  return switchDevList.filter((device: ListedSwitch) => {
    if (kindOf(device) === 'SWITCH') return target.isNewSwitchSnList?.includes(device.serialNumber);
    return kindOf(device) === 'FEP' || deviceTypeList.LOQ24.includes(modelOf(device));
  });
};

export const portsIn = ({ panel }: Pick<SnoopSwitch, 'panel'>): ShownPort[] =>
  panel.flatMap(({ data }) => flatten(data));

const groupRow = ({ groups }: SnoopSwitch, { aggregate_port }: ShownPort) =>
  Number(aggregate_port || -1) > 0
    ? groups.find((group) => Number(group.aggregate_port) === Number(aggregate_port))
    : undefined;

const keyOf = (device: SnoopSwitch, port: ShownPort, fromNimbo: boolean): Key => {
  const row = groupRow(device, port) ?? port;
  return fromNimbo ? (row.alias ?? '') : Number(row.port);
};

/** Returns the numbers of the trusted ports, with all members of trusted groups. */
export const trustedPorts = (device: SnoopSwitch, fromNimbo: boolean): number[] => {
  const trusted = new Set(device.state?.trustPorts ?? []);
  return portsIn(device)
    .filter((port) => trusted.has(keyOf(device, port, fromNimbo)))
    .map(({ port }) => port);
};

/** The ports that lead to the gateway. */
const uplinksOf = (device: SnoopSwitch): number[] =>
  portsIn(device)
    .filter(({ uplink }) => uplink)
    .map(({ port }) => port);

/** What the user changed of the trusted ports, by their numbers, until it is saved. */
export type TrustEdits = Record<number, boolean>;

/** Returns the ports to trust: the present ones and the uplink, with the user's changes. */
export const chosenPorts = (device: SnoopSwitch, fromNimbo: boolean, edits: TrustEdits = {}): number[] => {
  const current = new Set([...trustedPorts(device, fromNimbo), ...uplinksOf(device)]);
  return portsIn(device)
    .map(({ port }) => port)
    .filter((port) => edits[port] ?? current.has(port));
};

const isSame = (some: Key[], others: Key[]) =>
  some.length === others.length && some.every((key) => others.includes(key));

/** A smart switch takes its ports in a second request. If that fails, it is turned off again: no client would get an address. */
const writeSmart = async (
  target: SnoopingTarget,
  device: ListedSwitch,
  current: State,
  { enable, trustPorts }: State,
) => {
  const switchTarget = targetOf(target, device);
  const turn = (isOn: boolean) =>
    changeOnSite(
      switchTarget,
      (ip, login) => restDhcpEnable(ip, login, isOn ? 1 : 0),
      async () => (await readState(target, device)).enable === isOn,
    );
  if (enable !== current.enable) await turn(enable);
  if (!enable) return;
  const trust = changeOnSite(
    switchTarget,
    (ip, login) => restDhcpPorts(ip, login, trustPorts.map(Number)),
    async () => isSame((await readState(target, device)).trustPorts, trustPorts),
  );
  await trust.catch(async (error) => {
    if (current.enable) throw error;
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
const writeState = async (target: SnoopingTarget, device: ListedSwitch, state: State): Promise<void> => {
  const { network, fromNimbo } = target;
  const { enable, trustPorts, option82 } = state;
  const isSet = async () => isSameState(state, await readState(target, device));
  if (fromNimbo) {
    const conf = { enable, option82: option82 as boolean | undefined, trustPorts: trustPorts.map(String) };
    return changeAtCloud(network, () => putDhcpsnoopingConf(conf, device.serialNumber), isSet);
  }
  if (kindOf(device) === 'LOQ') return writeSmart(target, device, await readState(target, device), state);
  const data = { enable: enable ? 1 : 0, lpid: trustPorts.map(Number), option82: option82 ?? 0 };
  const write = (ip: string, login: string) =>
    kestroGetPortCommon(ip, login, 'devConfig.set', 'dhcp_snooping', data, true);
  return changeOnSite(targetOf(target, device), write, isSet);
};

/**
 * Turns DHCP snooping on or off, and trusts the `chosen` ports. The uplink is always trusted, and ports that another user
 * trusts meanwhile stay. Returns the switch as it is then.
 */
export const writeSnooping = async (
  target: SnoopingTarget,
  otherDevice: SnoopSwitch,
  enable: boolean,
  chosen: number[],
): Promise<SnoopSwitch> => {
  if (!otherDevice.state) throw new Error(otherDevice.errorMsg || I18n.t('NetDevDhcpSnooping.getInfoFail'));
  const { fromNimbo } = target;
  const seenDevice = enable ? await withPorts(target, otherDevice) : otherDevice;
  const { device } = seenDevice;
  const before = trustedPorts(seenDevice, fromNimbo);
  const keysOf = (isMeant: (port: number) => boolean) =>
    portsIn(seenDevice)
      .filter(({ port }) => isMeant(port))
      .map((port) => keyOf(seenDevice, port, fromNimbo));
  const gone = keysOf((port) => before.includes(port) && !chosen.includes(port));
  const uplinks = uplinksOf(seenDevice);
  const added = keysOf((port) => uplinks.includes(port) || (chosen.includes(port) && !before.includes(port)));

  let state = otherDevice.state;
  const edit = (current: State): State => {
    const kept = current.trustPorts.filter((key) => !gone.includes(key));
    const trustPorts = [...new Set([...kept, ...added])].filter((key) => key !== '');
    if (enable && !trustPorts.length) throw new Error(I18n.t('NetDevDhcpSnooping.noTrusted'));
    state = { ...current, enable, trustPorts };
    return state;
  };
  const read = () => readState(target, device);
  const write = (next: State) => writeState(target, device, next);
  await readModifyWrite({ read, write, isSame: isSameState }, edit);
  return { ...seenDevice, state, isUnread: false, errorMsg: '' };
};
