import { CompareTwoObj } from '#/core/helpers/data';
import { checkIsBroadcastAddress, checkIsNetAddress, isValidIpAddress } from '#/core/helpers/ipv4';
import { judgeNewVersion } from '#/core/helpers/version';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { getLayerSummary } from '#/model/topology/layers';
import { isWholeNumber } from '#/model/validators';
import { failed } from '#/services/cloud/cloudCall';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { addVlanRequest, delVlanRequest, getVlanMode, setVlanModeRequest } from '#/services/switch/cloud/vlans';
import { loqToken } from '#/services/switch/loq/loqDigest';
import { loqAddPortsToVlan, loqAddVlan, loqGetVlanMode, loqSetVlanMode } from '#/services/switch/loq/loqVlans';
import { loqDelMultVlan } from '#/services/switch/loq/spare';
import { freePortSettingsFor, type PortTaker, takenPortSettingsFor } from '../needs/switchPorts';
import { LAST_VLAN } from './checkItems';
import { vlanRowOf, withVlanIfMissing } from './pushRows';
import type { SceneDeviceConfig, ScenePortConfReq } from './SceneCloudConfig';
import { FREE_PORT, portMarkOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { INNER_VLAN } from './sceneDefaults';
import { NO_SCENE, SELECTED_SCENES_KEY } from './sceneRecords';
import type { FirstSceneConfig, SceneSelectedEntry } from './storedScenes';

// Nobody uses these today.

type Reply = { code?: number; msg?: string };
type Mode = '1' | '0';

/** The operations on one switch, on site or through the cloud. */
type SwitchCommands = {
  readMode: () => Promise<Reply & { mode?: string }>;
  setMode: (mode: Mode) => Promise<Reply>;
  addVlan: (vlan: number) => Promise<Reply>;
  /** Puts ports into `vlan`, and lets them carry `permittedVlans`. */
  setPorts: (vlan: number, ports: number[], permittedVlans: number[]) => Promise<Reply>;
  removeVlans: (vlans: number[]) => Promise<Reply>;
};

const commandsOnSiteFor = (device: SceneSwitch, password: string): SwitchCommands => {
  const host = device.localIp ?? '';
  const token = loqToken(device, password);
  return {
    readMode: async () => {
      const { data, ...reply } = await loqGetVlanMode(host, token);
      return { ...reply, mode: data?.mode };
    },
    setMode: (mode) => loqSetVlanMode(host, token, mode),
    addVlan: (vlan) => loqAddVlan(host, token, vlan),
    setPorts: (vlan, ports, permittedVlans) => loqAddPortsToVlan(host, token, vlan, ports, permittedVlans),
    removeVlans: (vlans) => loqDelMultVlan(host, token, vlans),
  };
};

/** Returns the functions that read and change the VLANs of a switch through the cloud. */
const commandsInCloudFor = ({ serialNumber: sn }: SceneSwitch, network: NetworkRecord): SwitchCommands => ({
  readMode: async () => {
    const reply = await callInTenant(network, () => getVlanMode(sn));
    return reply.success ? { code: 0, mode: reply.data === 'MANAGE' ? '1' : '0' } : reply;
  },
  setMode: (mode) =>
    callInTenant(network, () => setVlanModeRequest({ sn, vlanMode: mode === '1' ? 'MANAGE' : 'FOOL' })),
  addVlan: (vlan) => callInTenant(network, () => addVlanRequest(sn, vlan)),
  setPorts: (vlan, ports, permittedVlans) => {
    const settings = { ports, type: 'Trunk', vlan, vlanList: permittedVlans.join(',') };
    return withTenant(network, () => putPortsAll(settings, sn)).catch(failed);
  },
  removeVlans: async (vlans) => {
    for (const vlan of vlans) {
      const reply = await callInTenant(network, () => delVlanRequest(sn, vlan));
      if (reply.code !== 0) return reply;
    }
    return { code: 0 };
  },
});

type SwitchesResult = { code: number; success: boolean; msg: string; data: object };

const text = (key: string) => I18n.t(`sceneConfig.${key}`);

/** Undefined when all went well. */
type Failure = Reply | undefined;

/** Returns the failure in a reply, with `words` before its message. */
const failureOf = ({ code, msg }: Reply, words = ''): Failure =>
  code === 0 ? undefined : { code: code ?? -1, msg: words + (msg ?? '') };

/**
 * Puts each port of a switch into the VLAN that its record names. Stops at the first failure, and returns it.
 * `portVlans`: the VLANs that ports are put into. `vlans`: all VLANs, which each of these ports may carry.
 */
const setPortVlans = async (
  device: SceneSwitch,
  commands: SwitchCommands,
  vlans: number[],
  portVlans: number[],
): Promise<Failure> => {
  for (const vlan of portVlans) {
    const ports = portsOf(device).filter((port) => Number(port.vlan) === vlan);
    if (!ports.length) continue;
    const portNumbers = ports.map(({ port }) => port);
    const words = I18n.t('sceneConfig.setLOQPortVlanFail', { sn: device.serialNumber });
    const failure = failureOf(await commands.setPorts(vlan, portNumbers, vlans), words);
    if (failure) return failure;
  }
  return undefined;
};

/**
 * Switches a switch to plug and play (mode "0") or to VLANs, as its record says. With VLANs, adds the missing `vlans`,
 * sets the ports, and removes all other VLANs. Returns the failure, if any. `portVlans`: the VLANs in which there are
 * ports.
 */
const setVlans = async (
  device: SceneSwitch,
  commands: SwitchCommands,
  vlans: number[],
  portVlans: number[],
): Promise<Failure> => {
  const wantedMode = device.loqVlanMode ?? '0';
  const reply = await commands.readMode();
  // If the mode can't be read, go on as in plug-and-play mode, and fail at the end.
  const unreadFailure: Failure = reply.code === 0 ? undefined : { code: -100, msg: text('getVlanModeFail') };
  const currentMode = (!unreadFailure && reply.mode) || '0';
  const modeFailure = currentMode === wantedMode ? undefined : failureOf(await commands.setMode(wantedMode));
  if (modeFailure) return modeFailure;
  if (wantedMode === '0') return unreadFailure;

  const currentVlans = (device.loqVlanList ?? []).map(({ vlanId }) => Number(vlanId));
  const newVlans = vlans.filter((vlan) => vlan !== 1 && !currentVlans.includes(vlan));
  let areAdded = true;
  for (const vlan of newVlans) areAdded = (await commands.addVlan(vlan)).code === 0 && areAdded;
  if (!areAdded) return { code: -2, msg: text('addVlanFail') };

  const portFailure = await setPortVlans(device, commands, vlans, portVlans);
  if (portFailure) return portFailure;
  const surplusVlans = currentVlans.filter((vlan) => vlan !== 1 && !vlans.includes(vlan));
  if (unreadFailure || !surplusVlans.length) return unreadFailure;
  return failureOf(await commands.removeVlans(surplusVlans), text('deleteVlanFail'));
};

/**
 * Gives smart switches the VLANs of the network's set-up, one switch after another, and stops at the first failure. The
 * result then has the failure's code if this was the last switch, and -1 if others were still to come. `portVlans`: the
 * VLANs in which there are ports. `fromNimbo`: through the cloud.
 */
export const setMultLoqPortVlan = async (
  switches: SceneSwitch[],
  vlans: number[],
  portVlans: number[],
  network: NetworkRecord,
  fromNimbo = false,
): Promise<SwitchesResult> => {
  for (const [index, device] of switches.entries()) {
    const commands = fromNimbo
      ? commandsInCloudFor(device, network)
      : commandsOnSiteFor(device, network.kestroPassword ?? '');
    const failure = await setVlans(device, commands, vlans, portVlans);
    if (!failure) continue;
    const { code = -1, msg = '' } = failure;
    const isLast = index === switches.length - 1;
    return { code: isLast ? code : -1, success: false, msg, data: {} };
  }
  return { code: 0, success: true, msg: '', data: {} };
};

// The marks of a LAN port in a VLAN.
const MEMBER = '-1';
/** The port only passes the VLAN on to other devices. */
const PASSES_ON = '1';
const NOT_IN_VLAN = '0';

/** A VLAN of the gateway with a mark for each LAN port. */
type PortVlanRow = { vlanid: string; port: string[] };

type LanPlan = {
  /** The role of the port that carries the wired business. */
  linePortNum?: number;
  lineVlan?: number | string;
  /** A smart switch behind the gateway separates the VLANs. */
  hasLoq?: boolean;
  iptvVlan?: number | string;
  isOpenIPTV?: boolean;
};

const IPTV_ROLE = 2;
const isInRange = (vlan: number | string) => Number(vlan) >= 2 && Number(vlan) <= 4089;

/**
 * Returns the gateway's table of VLANs, with the marks that its LAN ports need for the `plan`. Removes VLANs from 2 to
 * 4089 that aren't in `keptVlans`, and adds those that are missing. `roles`: what each LAN port is for, such as
 * television, or 0 if it is free. `positions`: where each LAN port stands in the table. `wiredVlans`: the VLANs of the
 * wired networks.
 */
export const configPortVlan = (
  plan: LanPlan,
  table: { list: PortVlanRow[] },
  roles: number[],
  keptVlans: { vlanid: number | string }[],
  positions: number[],
  wiredVlans: (number | string)[] = [plan.lineVlan ?? ''],
): { list: PortVlanRow[] } => {
  const { linePortNum = 1, hasLoq, isOpenIPTV } = plan;
  const lineVlan = `${plan.lineVlan ?? ''}`;
  const iptvVlan = `${plan.iptvVlan ?? ''}`;
  const isLinePort = (role: number) => !hasLoq && role === linePortNum;
  const isIptvPort = (role: number) => !!isOpenIPTV && role === IPTV_ROLE;

  /** Returns the mark of a port in a VLAN. `oldMark`: the one that it has now. */
  const markFor = (vlan: string, role: number, oldMark: string): string => {
    if (isIptvPort(role) && vlan === iptvVlan) return MEMBER;
    if (vlan === lineVlan) return isLinePort(role) ? MEMBER : PASSES_ON;
    const isSharedWithIptv = vlan === iptvVlan && wiredVlans.some((wiredVlan) => `${wiredVlan}` === vlan);
    if (isSharedWithIptv) return oldMark;
    // A port for a wired network or television leaves the default VLAN.
    if (isLinePort(role) || isIptvPort(role)) return vlan === '1' ? NOT_IN_VLAN : PASSES_ON;
    const hasOtherRole = role >= 1;
    if (hasOtherRole) return oldMark;
    // A free port belongs to the VLAN of free ports, and passes on the others.
    if (vlan === `${INNER_VLAN}`) return MEMBER;
    return isInRange(vlan) ? PASSES_ON : oldMark;
  };
  const withMarks = ({ vlanid, port }: PortVlanRow): PortVlanRow => {
    const marks = [...port];
    for (const [index, role] of roles.entries()) {
      const position = positions[index] ?? index;
      marks[position] = markFor(`${vlanid}`, role, marks[position] ?? NOT_IN_VLAN);
    }
    return { vlanid: `${vlanid}`, port: marks };
  };

  const oldVlans = table.list.map(({ vlanid }) => `${vlanid}`);
  const keptIds = [...new Set(keptVlans.map(({ vlanid }) => `${vlanid}`))];
  const missingRows = keptIds
    .filter((vlanid) => !oldVlans.includes(vlanid))
    .map((vlanid) => ({ vlanid, port: roles.map(() => NOT_IN_VLAN) }));
  const list = [...table.list, ...missingRows]
    .filter(({ vlanid }) => keptIds.includes(`${vlanid}`) || !isInRange(vlanid))
    .map(withMarks);
  const lacksLineVlan = lineVlan && ![...oldVlans, ...keptIds].includes(lineVlan);
  if (hasLoq || !lacksLineVlan) return { list };
  return {
    list: [...list, { vlanid: lineVlan, port: roles.map((role) => (role === linePortNum ? MEMBER : NOT_IN_VLAN)) }],
  };
};

/** From this firmware generation on a gateway can be set up as a scene. */
const MIN_GATEWAY_GENERATION = 20;

/** `code` 0: the network can be given a scene; -1: its gateway's firmware is too old; -2: it can't have one. */
export const checkSetSceneCondition = async (network: NetworkRecord): Promise<{ code: 0 | -1 | -2; msg: string }> => {
  if (!network.layers?.length) await perpareCommonData(network);
  const { productClass = '', devMode, softwareVersion } = network.gwLayerDevices?.[0] ?? {};
  const isRouter = productClass.includes('KOV');
  const canLead = devMode === 'ROUTER' && (isRouter || productClass.includes('VU'));
  if (!canLead || getLayerSummary(network.layers).totalCount < 2) return { code: -2, msg: text('cannotSupportScene') };
  return isRouter || judgeNewVersion(softwareVersion, MIN_GATEWAY_GENERATION)
    ? { code: 0, msg: '' }
    : { code: -1, msg: text('vuDeviceVersionLower') };
};

const hasTwice = (list: string[]) => new Set(list).size < list.length;

/** Checks the addresses of interfaces, each with a /24 of its own, and VLANs: they have to be valid and different. */
export const checkIpAndVlan = (addresses: string[], vlans: string[]): { success: boolean; reason: string } => {
  const refuse = (key: string) => ({ success: false, reason: I18n.t(`sceneConfig.${key}`) });
  const ids = vlans.map((vlan) => vlan.trim()).filter(Boolean);
  if (!ids.every((id) => isWholeNumber(id, 2, LAST_VLAN) && Number(id) !== INNER_VLAN))
    return refuse('vlanRestriction');
  const filledAddresses = addresses.map((address) => address.trim()).filter(Boolean);
  const mask = '255.255.255.0';
  const isHost = (address: string) =>
    isValidIpAddress(address) && !checkIsNetAddress(address, mask) && !checkIsBroadcastAddress(address, mask);
  if (!filledAddresses.every(isHost)) return refuse('ipInputError');
  const subnets = filledAddresses.map((address) => address.slice(0, address.lastIndexOf('.')));
  if (hasTwice(subnets)) return refuse('ipCannotBeRepeated');
  return hasTwice(ids) ? refuse('vlanCannotBeRepeated') : { success: true, reason: '' };
};

/**
 * Returns the settings of a switch's ports after an item has taken some. Free ports return to the default VLAN. Ports
 * that other items have taken keep their `earlierSettings`.
 */
const portSettingsFor = (
  device: SceneSwitch,
  item: PortTaker,
  earlierSettings: ScenePortConfReq[] = [],
): ScenePortConfReq[] =>
  portsOf(device).flatMap((port) => {
    const { portSelectStatus: mark = FREE_PORT } = port;
    if (mark === portMarkOf(item)) return takenPortSettingsFor(device, port, item);
    if (mark < 0) return freePortSettingsFor(device, port, port.description);
    return earlierSettings.filter((settings) => settings.port === port.port);
  });

/**
 * Returns the settings for the switches with those of one more wired network: its VLAN, and the ports that the user has
 * chosen for it. Its `devSelected` has to hold whole switch records.
 */
export const updateSwConfig = (
  _workType: SceneBusinessItem['workType'],
  item: SceneBusinessItem,
  configs: SceneDeviceConfig[],
): SceneDeviceConfig[] => {
  const devices: SceneSwitch[] = item.devSelected;
  const vlan = vlanRowOf(item);
  return configs.map((config): SceneDeviceConfig => {
    const device = devices.find(({ serialNumber, loqPortsList }) => serialNumber === config.sn && loqPortsList);
    if (!device) return config;
    return {
      ...config,
      vlanDhcpConfReqs: withVlanIfMissing(config.vlanDhcpConfReqs, vlan),
      swPortConfReqs: portSettingsFor(device, item, config.swPortConfReqs),
    };
  });
};

/** Returns the ports to our devices, and with `isAll` all others that no item has taken. */
export const getOtherSwPortConfReqs = (device: SceneSwitch, isAll = false): ScenePortConfReq[] =>
  portsOf(device).flatMap((port) => {
    const isLink = !!port.uplink || !!port.hasLinkTolvarDev;
    const isWanted = isLink || (isAll && (port.portSelectStatus ?? FREE_PORT) < 0);
    return isWanted ? [freePortSettingsFor(device, { ...port, hasLinkTolvarDev: isLink })] : [];
  });

/**
 * Returns the switches with each port in the VLAN of the wired network that has taken it. Free ports keep their VLAN if
 * a wired network has it, and else get VLAN 1. All ports carry `vlanList`. A switch on which no wired network has taken
 * a port goes back to plug and play (mode "0"), without VLANs.
 */
export const comfirLoqList = <S extends SceneSwitch>(
  switches: S[],
  wiredBusinesses: Pick<SceneBusinessItem, 'keyId' | 'vlan'>[],
  vlanList: number[],
): S[] => {
  const ownerOf = ({ portSelectStatus }: ScenePort) =>
    wiredBusinesses.find((business) => portMarkOf(business) === portSelectStatus);
  const wiredVlans = wiredBusinesses.map(({ vlan }) => Number(vlan));
  const vlanOf = (port: ScenePort) => {
    const owner = ownerOf(port);
    if (owner) return Number(owner.vlan);
    return wiredVlans.includes(Number(port.vlan)) ? port.vlan : 1;
  };
  return switches.map((device) =>
    portsOf(device).some(ownerOf)
      ? { ...withPorts(device, (port) => ({ ...port, vlan: vlanOf(port), vlanList })), loqVlanMode: '1' }
      : { ...withPorts(device, (port) => ({ ...port, vlan: 1, vlanList: [1] })), loqVlanMode: '0' },
  );
};

/** Whether the user hasn't seen the choice of scenes for the network yet. */
export const checkTip = async ({ lnid }: Pick<NetworkRecord, 'lnid'>): Promise<boolean> => {
  const list = await kvStorage.readData<SceneSelectedEntry[]>(SELECTED_SCENES_KEY).catch(() => undefined);
  return !(Array.isArray(list) && list.some((row) => row.lnid === lnid && row.hasEnterSceneSelector));
};

export const _getLocalSceneCfg = async <F = undefined>(
  { lnid }: Pick<NetworkRecord, 'lnid'>,
  fallback?: F,
): Promise<FirstSceneConfig | F | undefined> => {
  const list = await kvStorage.readData<FirstSceneConfig[]>('localSceneCfgList').catch(() => undefined);
  return (Array.isArray(list) && list.findLast((row) => row.lnid === lnid)) || fallback;
};

const without = <T extends object>(rows: T[] | undefined, ...fields: string[]) =>
  rows?.map((row) => Object.fromEntries(Object.entries(row).filter(([name]) => !fields.includes(name))));

/**
 * Returns whether the network's settings have been changed since it was set up for a kind of place, such as a hotel,
 * and a text that names the changed parts. `last`: the settings at that time.
 */
export const compareTwoConfig = (
  _network: NetworkRecord,
  last: FirstSceneConfig | undefined,
  current: FirstSceneConfig,
): { isChanged: boolean; msg: string } => {
  if (!last?.scene || last.scene === NO_SCENE) return { isChanged: false, msg: '' };
  /** A part that wasn't stored at that time counts as changed. */
  const differ = (lastPart: unknown, currentPart: unknown) => !lastPart || !CompareTwoObj(lastPart, currentPart);
  const parts = {
    wifiConfig: differ(last.ssidCfg, current.ssidCfg),
    wlanConfig: !last.wanCfg || last.wanCfg.length !== current.wanCfg?.length,
    lanConfig: differ(without(last.lanCfg, 'lastaddr'), without(current.lanCfg, 'lastaddr')),
    accessConfig: differ(last.aclCfg, current.aclCfg),
    bandwidthLimitation: differ(
      without(last.udpFlowCfg, 'ip_group', 'effective'),
      without(current.udpFlowCfg, 'ip_group', 'effective'),
    ),
    portConfig: !!last.portVlan && differ(last.portVlan, current.portVlan),
    tvApConfig: !!last.apLanCfg && !!current.apLanCfg && differ(last.apLanCfg, current.apLanCfg),
  };
  const changedParts = Object.entries(parts).flatMap(([key, isChanged]) =>
    isChanged ? [I18n.t(`sceneConfig.${key}`)] : [],
  );
  if (!changedParts.length) return { isChanged: false, msg: I18n.t('sceneConfig.localConfigNotChange') };
  const nameTipEn = listed(changedParts);
  const key = changedParts.length > 1 ? 'sceneInvalidMsgMulti' : 'sceneInvalidMsg';
  return { isChanged: true, msg: I18n.t(`sceneConfig.${key}`, { nameTipEn }) };
};
