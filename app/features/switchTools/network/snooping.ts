import type { ShownSlot } from '#/components/switch/PortPickers';
import { portsOf } from '#/components/switch/panel';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { type ReadList, readToReplace, readToShow } from '#/model/cloud/omittedLists';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { askSwitch } from '#/model/switch/askSwitch';
import { changeOnSite } from '#/model/switch/atSwitch';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { formateSwitchPortInfoPre, type ShownPort } from '#/model/switch/panelRows';
import { groupOf } from '#/model/switch/portGroup';
import { modelOf } from '#/model/switch/readPort';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { getDhcpsnoopingConf, putDhcpsnoopingConf } from '#/services/switch/cloud/snooping';
import { getDhcpEnable, getDhcpPorts, restDhcpEnable, restDhcpPorts } from '#/services/switch/loq/loqSnooping';
import type { GroupPort } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { isOnline, kindOf, type ListedSwitch, targetOf, versionOf } from './listedSwitch';

/** A port's name in the cloud, or its number at the switch itself. */
type PortKey = string | number;

type SnoopingState = {
  enable: boolean;
  /** The ports from which DHCP servers may answer. A group has its own key. */
  trustPorts: PortKey[];
  /** Whether the switch adds to each request for an address from which port it came. Isn't changed here. */
  option82?: unknown;
};

/** A switch that lets DHCP servers answer only from the ports that are trusted. */
export type SnoopSwitch = {
  device: ListedSwitch;
  serialNumber: string;
  isOnline: boolean;
  isSupported: boolean;
  /** The last known state. Undefined until it is read: then nothing is written, either. */
  state?: SnoopingState;
  /** Its present state isn't known: `errorMsg` says why. */
  isUnread: boolean;
  errorMsg: string;
  /** Empty until its ports are needed. */
  panel: ShownSlot[];
  groups: GroupPort[];
};

export type SnoopingTarget = NetworkTarget & {
  /** Managed switches that support it, too. */
  isNewSwitchSnList?: string[];
};

/** The firmware release from which on all switches support DHCP snooping. */
const FIRST_WITH_SNOOPING = 2;

/**
 * Reads whether DHCP snooping is on at a switch, and from which ports DHCP servers may answer. Asks the cloud
 * (`fromNimbo`) or the switch itself; smart switches ("LOQ") have commands of their own. `readList`: what to do if the
 * cloud's answer lacks the ports. Throws if the state can't be read.
 */
const readState = async (
  { network, fromNimbo }: SnoopingTarget,
  device: ListedSwitch,
  readList: ReadList = readToShow,
): Promise<SnoopingState> => {
  if (fromNimbo) {
    const ask = () => atCloud(network, () => getDhcpsnoopingConf(device.serialNumber));
    // While snooping is off, an answer without ports is complete.
    const conf = await readList(`trusted ports ${device.serialNumber}`, ask, ({ enable, trustPorts }) =>
      enable === false ? (trustPorts ?? []) : trustPorts,
    );
    const { enable, trustPorts = [], option82 } = conf;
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
  const { enable, lpid: trustPorts = [], option82 } = (await ensureSuccess(askSwitch(target, read))).data ?? {};
  return { enable: Number(enable) === 1, trustPorts: [trustPorts].flat().map(Number), option82 };
};

/**
 * Reads the ports of a switch, board by board, and its groups. Smart switches read on site have no groups here. Without
 * the uplink, which has to be trusted, no ports are returned.
 */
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
export const withPorts = async (target: SnoopingTarget, snoopSwitch: SnoopSwitch): Promise<SnoopSwitch> => {
  if (snoopSwitch.panel.length) return snoopSwitch;
  const { slots, groups } = await readPorts(target, snoopSwitch.device);
  if (!slots.length) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
  const panel = slots.map((slot) => ({ ...slot, data: formateSwitchPortInfoPre(slot.data) }));
  return { ...snoopSwitch, groups, panel };
};

/** Returns the switch after a failure: with its old state, which is marked as unknown if no answer came. */
export const markFailed = (snoopSwitch: SnoopSwitch, error: Error): SnoopSwitch => ({
  ...snoopSwitch,
  isUnread: !snoopSwitch.state || error instanceof Unanswered,
  errorMsg: error.message,
});

const supportsSnooping = ({ isNewSwitchSnList = [] }: SnoopingTarget, device: ListedSwitch) =>
  isNewSwitchSnList.includes(device.serialNumber) || judgeNewVersion(versionOf(device), FIRST_WITH_SNOOPING);

/**
 * Reads whether DHCP snooping is on at a switch, and also its ports if it is on and the screen shows them
 * (`isShowPort`). A switch that is offline or doesn't support it isn't asked. If it can't be read, the result says why.
 * Throws only if the user gives no password. On site (not `fromNimbo`), signs in to it first.
 */
export const readSnoopSwitch = async (
  target: SnoopingTarget,
  device: ListedSwitch,
  isShowPort = true,
): Promise<SnoopSwitch> => {
  const unreadSwitch: SnoopSwitch = {
    device,
    serialNumber: device.serialNumber,
    isOnline: isOnline(device),
    isSupported: supportsSnooping(target, device),
    isUnread: false,
    errorMsg: '',
    panel: [],
    groups: [],
  };
  if (!unreadSwitch.isOnline || !unreadSwitch.isSupported) return unreadSwitch;
  if (!target.fromNimbo && !device.kestroUserToken) {
    const { code, msg } = await _loginLoqDevice(device, target.network);
    if (code !== 0) return markFailed(unreadSwitch, new Error(msg || I18n.t('NetDevDhcpSnooping.devConnectFail')));
  }
  try {
    const state = await readState(target, device);
    const readSwitch = { ...unreadSwitch, state };
    return isShowPort && state.enable ? await withPorts(target, readSwitch) : readSwitch;
  } catch (error) {
    return markFailed(unreadSwitch, error as Error);
  }
};

/** Returns the switches of a network whose models support DHCP snooping. Throws if the switches can't be listed. */
export const findSnoopSwitches = async (target: SnoopingTarget): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(target.network, target.fromNimbo);
  if (!success) throw new Error(msg);
  return switchDevList.filter((device: ListedSwitch) => {
    if (kindOf(device) === 'SWITCH') return target.isNewSwitchSnList?.includes(device.serialNumber);
    return kindOf(device) === 'FEP' || deviceTypeList.LOQ24.includes(modelOf(device));
  });
};

/** Returns the key by which a port is trusted. The ports of a group have the key of the group. */
const keyOf = (snoopSwitch: SnoopSwitch, port: ShownPort, fromNimbo: boolean): PortKey => {
  const number = groupOf(port);
  const isItsGroup = ({ aggregate_port }: GroupPort) => number > 0 && Number(aggregate_port) === number;
  const trustedRow = snoopSwitch.groups.find(isItsGroup) ?? port;
  return fromNimbo ? (trustedRow.alias ?? '') : Number(trustedRow.port);
};

/** Returns the numbers of the trusted ports, with all members of trusted groups. */
export const trustedPortsOf = (snoopSwitch: SnoopSwitch, fromNimbo: boolean): number[] => {
  const trustedKeys = new Set(snoopSwitch.state?.trustPorts ?? []);
  return portsOf(snoopSwitch.panel)
    .filter((port) => trustedKeys.has(keyOf(snoopSwitch, port, fromNimbo)))
    .map(({ port }) => port);
};

/** Returns the ports that lead to the gateway. */
const uplinksOf = ({ panel }: SnoopSwitch): number[] =>
  portsOf(panel)
    .filter(({ uplink }) => uplink)
    .map(({ port }) => port);

/** What the user changed of the trusted ports, by their numbers, until it is saved. */
export type TrustEdits = Record<number, boolean>;

/** Returns the ports to trust: the present ones and the uplink, with the user's changes. */
export const wantedPortsOf = (snoopSwitch: SnoopSwitch, fromNimbo: boolean, edits: TrustEdits = {}): number[] => {
  const current = [...trustedPortsOf(snoopSwitch, fromNimbo), ...uplinksOf(snoopSwitch)];
  return portsOf(snoopSwitch.panel)
    .map(({ port }) => port)
    .filter((port) => edits[port] ?? current.includes(port));
};

const areSameKeys = (keys: PortKey[], otherKeys: PortKey[]) =>
  keys.length === otherKeys.length && keys.every((key) => otherKeys.includes(key));

/**
 * Turns DHCP snooping on or off at a smart switch, on site, and sets its trusted ports. These need a second request. If
 * that fails, snooping is turned off again, unless it was on before: no client would get an address.
 */
const writeSmart = async (
  target: SnoopingTarget,
  device: ListedSwitch,
  current: SnoopingState,
  { enable, trustPorts }: SnoopingState,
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
  try {
    await changeOnSite(
      switchTarget,
      (ip, login) => restDhcpPorts(ip, login, trustPorts.map(Number)),
      async () => areSameKeys((await readState(target, device)).trustPorts, trustPorts),
    );
  } catch (error) {
    if (current.enable) throw error;
    await turn(false).catch(() => {
      // It may still be on.
      throw new Unanswered((error as Error).message);
    });
    throw error;
  }
};

/** While it is off, the ports don't count: not all switches keep them. */
const isSameState = (state: SnoopingState, otherState: SnoopingState) =>
  state.enable === otherState.enable &&
  !!state.option82 === !!otherState.option82 &&
  (!state.enable || areSameKeys(state.trustPorts, otherState.trustPorts));

/**
 * Turns DHCP snooping on or off at a switch, and sets its trusted ports. The cloud (`fromNimbo`) and managed switches
 * take both at once; smart switches ("LOQ") on site take one after the other.
 */
const writeState = async (target: SnoopingTarget, device: ListedSwitch, state: SnoopingState): Promise<void> => {
  const { network, fromNimbo } = target;
  const { enable, trustPorts, option82 } = state;
  const isSet = async () => isSameState(state, await readState(target, device));
  if (fromNimbo) {
    const write = () =>
      putDhcpsnoopingConf(
        { enable, option82: option82 as boolean | undefined, trustPorts: trustPorts.map(String) },
        device.serialNumber,
      );
    return changeAtCloud(network, write, isSet);
  }
  if (kindOf(device) === 'LOQ') return writeSmart(target, device, await readState(target, device), state);
  const data = { enable: enable ? 1 : 0, lpid: trustPorts.map(Number), option82: option82 ?? 0 } as const;
  const write = (ip: string, login: string) =>
    kestroGetPortCommon(ip, login, 'devConfig.set', 'dhcp_snooping', data, true);
  return changeOnSite(targetOf(target, device), write, isSet);
};

/**
 * Turns DHCP snooping on or off at a switch, and trusts the `wantedPorts`. The uplink is always trusted, and ports that
 * another user trusts meanwhile stay. Returns the switch as it is then. Throws if that fails, or if no port would be
 * trusted.
 */
export const writeSnooping = async (
  target: SnoopingTarget,
  snoopSwitch: SnoopSwitch,
  enable: boolean,
  wantedPorts: number[],
): Promise<SnoopSwitch> => {
  if (!snoopSwitch.state) throw new Error(snoopSwitch.errorMsg || I18n.t('NetDevDhcpSnooping.getInfoFail'));
  const shownSwitch = enable ? await withPorts(target, snoopSwitch) : snoopSwitch;
  const { device, panel } = shownSwitch;
  const keysOf = (numbers: number[]) =>
    portsOf(panel)
      .filter(({ port }) => numbers.includes(port))
      .map((port) => keyOf(shownSwitch, port, target.fromNimbo));
  const before = trustedPortsOf(shownSwitch, target.fromNimbo);
  const removedKeys = keysOf(before.filter((port) => !wantedPorts.includes(port)));
  const addedKeys = keysOf([...uplinksOf(shownSwitch), ...wantedPorts.filter((port) => !before.includes(port))]);

  // The state that is written last. It can differ from the first one if another user changes the switch meanwhile.
  let { state } = snoopSwitch;
  const edit = (current: SnoopingState): SnoopingState => {
    const keptKeys = current.trustPorts.filter((key) => !removedKeys.includes(key));
    const trustPorts = [...new Set([...keptKeys, ...addedKeys])].filter((key) => key !== '');
    if (enable && !trustPorts.length) throw new Error(I18n.t('NetDevDhcpSnooping.noTrusted'));
    state = { ...current, enable, trustPorts };
    return state;
  };
  const read = () => readState(target, device, readToReplace);
  const write = (next: SnoopingState) => writeState(target, device, next);
  await readModifyWrite({ read, write, isSame: isSameState }, edit);
  return { ...shownSwitch, state, isUnread: false, errorMsg: '' };
};
