import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo, learnMasters } from '#/model/devices/getMasterInfo';
import { isLastReadWay, noteReadWay } from '#/model/devices/lastReadWay';
import { leaderFirst } from '#/model/devices/leader';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { withAcceptedPassword } from '#/model/onSite/knownPasswords';
import { askForScene, initSmartScene } from '#/model/scene/smart/initSmartScene';
import { getWireless } from '#/model/settings/getWireless';
import { getSkillsByLayers } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { buildTopoInfo } from '#/model/topology/buildTopoInfo';
import { buildTopoOldDataFromLayers, type TopoInfo } from '#/model/topology/topoInfo';
import { errorMessage } from '#/services/device/DeviceError';
import { findNetworkScene } from './networkScene';

/** A network's record with what its pages need to know at a glance. */
export type PreparedNetwork = NetworkRecord &
  Pick<TopoInfo, 'topoType' | 'phase' | 'onlineCount' | 'offlineCount'> & {
    success: true;
    msg: string;
    networkName: string;
    failReason: string;
    showLoadingPortText: string;
    fetching: boolean;
    isNoConnect: boolean;
    prepared: boolean;
    topoInfo: TopoInfo;
  };

type PreparationFailure = {
  success: false;
  msg: string;
  /** This and the following fields are set only if the devices were read but not the SSIDs. */
  topoType?: 'error';
  failReason?: 'noSsidList';
  prepared?: boolean;
  isNoConnect?: boolean;
  onlineCount?: number;
  offlineCount?: number;
  networkName?: string;
};

const failed = (key: string): PreparationFailure => ({ success: false, msg: I18n.t(key) });

type Preparation = PreparedNetwork | PreparationFailure;

/** Keeps the phone's sessions at the devices, which a new list lacks. */
const keepSessions = (devices: DeviceRecord[], before: DeviceRecord[] = []) => {
  for (const device of devices) {
    device.kestroSid ||= before.find(({ serialNumber }) => serialNumber === device.serialNumber)?.kestroSid;
  }
};

/** Notes the password that this main device has accepted: each may have one of its own. */
const keepAcceptedPassword = async (network: NetworkRecord, mainDeviceSn: string, password?: string) => {
  const fields = withAcceptedPassword(network, password, mainDeviceSn || undefined);
  if (mainDeviceSn && fields.passwordsTaken) await keepOnRecord(network, fields, true);
};

/**
 * Whether the network has been opened the other way since, through the cloud or on site. A late answer must not change
 * its record.
 */
const isOpenedOtherWay = (network: NetworkRecord, remote: boolean) => !isLastReadWay(network, remote);

type Masters = Extract<Awaited<ReturnType<typeof getMasterInfo>>, { success: true }>;
type Topology = Extract<Awaited<ReturnType<typeof buildTopoInfo>>, { success: true }>;

/** Puts the main devices on the record. Returns the fields. */
const takeMasters = (network: NetworkRecord, remote: boolean, { success: _, msg: __, ...masters }: Masters) => {
  const fields = { ...masters, ...(remote && { mastersInCloud: masters.masterList }) };
  const lastMainSn = masters.mainDeviceSn || network.mainDeviceSn || network.lastMainSn;
  if (isOpenedOtherWay(network, remote)) return fields;
  Object.assign(network, fields);
  network.lastMainSn = lastMainSn;
  return fields;
};

/** Puts the topology on the record, with what follows from it. Returns the fields. */
const takeTopology = (network: NetworkRecord, remote: boolean, { success: _, msg: __, ...devices }: Topology) => {
  // Tools use the first gateway as the network's own.
  devices.gwLayerDevices = leaderFirst(network, devices.gwLayerDevices);
  keepSessions(devices.gwLayerDevices, network.gwLayerDevices);
  const skills = getSkillsByLayers(devices.layers, [remote ? 'remoteOnly' : 'localOnly']);
  Object.assign(network, devices);
  network.skills = skills;
  const { topoType, phase } = buildTopoOldDataFromLayers(network, remote);
  network.topoType = topoType;
  network.phase = phase;
  const { neighbors } = network;
  return { ...devices, skills, topoType, phase, ...(neighbors && { neighbors }) };
};

/**
 * Reads the network's main devices and how all devices are connected. Puts both on the network's record and returns
 * them as `state`, unless the network has been opened the other way meanwhile. `remote`: through the cloud instead of
 * on site. `withClassList`: as for `topologyOf`.
 */
export const readState = async (
  network: NetworkRecord,
  remote: boolean,
  withClassList = false,
): Promise<PreparationFailure | { success: true; msg: string; state: Partial<NetworkRecord> }> => {
  noteReadWay(network, remote);
  const mastersPromise = getMasterInfo(network, remote);
  const readTopology = () => buildTopoInfo(network, remote, withClassList);
  // The cloud answers both at once. On site, reading the list needs the main device's record.
  const earlyTopology = remote ? readTopology() : undefined;
  const masters = await mastersPromise;
  if (!masters.success) return failed('domain.cannotGetMainDev');
  const { kestroPassword } = network;
  // On site a main device names only itself. Pages there need the others, too, and only the cloud lists them.
  if (!remote) {
    void learnMasters(network).then(() => keepAcceptedPassword(network, masters.mainDeviceSn, kestroPassword));
  }
  const mainDevices = takeMasters(network, remote, masters);

  const topology = await (earlyTopology ?? readTopology());
  if (!topology.success) return failed('domain.getTopoFailed');
  const { success, msg } = topology;
  if (isOpenedOtherWay(network, remote)) return { success, msg, state: {} };
  return { success, msg, state: { ...mainDevices, ...takeTopology(network, remote, topology) } };
};

/** Reads the SSIDs into the record. Returns whether that has succeeded. */
const takeSsids = async (network: NetworkRecord, remote: boolean, save: boolean): Promise<boolean> => {
  try {
    const ssidList = await getWireless(network, remote, save);
    // `getWireless` has already kept a list that isn't empty.
    if (!ssidList.length && !isOpenedOtherWay(network, remote)) network.ssidList = ssidList;
    return true;
  } catch (error) {
    console.log('the SSIDs could not be read', error);
    return false;
  }
};

/** Stores these fields as the record has them now: some may have been changed since they were read. */
const storeFields = (network: NetworkRecord, fields: string[]) => {
  const current = Object.fromEntries(fields.map((field) => [field, network[field as keyof NetworkRecord]]));
  return networkStore.updateNetwork({ lnid: network.lnid, ...current });
};

/**
 * Reads all that the pages of a network need: its devices, how they are connected, and its Wi-Fis. `remote`: through
 * the cloud instead of on site. `full`: also reads the programmes, which are the tabs of the project's page, and saves
 * the record. `onState` is called as soon as the devices are read. If the network is opened the other way meanwhile,
 * its record stays as it is.
 */
const prepare = async (
  network: NetworkRecord,
  remote: boolean,
  full: boolean,
  onState?: () => void,
): Promise<Preparation> => {
  const networkName = network.networkName || I18n.t('domain.networkDetailPage');
  // Only the cloud knows the programmes, and nothing waits for them.
  const sceneAnswer = full && network.nimboGroupId ? askForScene(network) : undefined;
  if (full) void initSmartScene(network, remote, sceneAnswer);
  const devicesResult = await readState(network, remote, !full);
  if (!devicesResult.success) return devicesResult;
  if (!isOpenedOtherWay(network, remote)) onState?.();

  if (!(await takeSsids(network, remote, full))) {
    return {
      ...failed('domain.cannotGetWirelessConfig'),
      topoType: 'error',
      failReason: 'noSsidList',
      prepared: true,
      isNoConnect: true,
      onlineCount: 0,
      offlineCount: 0,
      networkName,
    };
  }

  if (full && !isOpenedOtherWay(network, remote)) {
    void findNetworkScene(network, remote, sceneAnswer);
    void storeFields(network, [...Object.keys(devicesResult.state), 'ssidList']);
  }
  const topoInfo = buildTopoOldDataFromLayers(network, remote);
  const { topoType, phase, onlineCount, offlineCount } = topoInfo;
  return {
    ...network,
    success: true,
    msg: '',
    networkName,
    failReason: '',
    showLoadingPortText: '',
    fetching: false,
    isNoConnect: false,
    prepared: true,
    topoType,
    phase,
    onlineCount,
    offlineCount,
    topoInfo: { ...topoInfo },
  };
};

/**
 * Brings the record up to date, in place, from the cloud or from the network's main device: main devices, topology,
 * skills, SSIDs and scene. Without `full` nothing is stored and the scene is left alone. `onState` is called once the
 * devices are on the record. Never fails.
 */
export const perpareCommonData = async (
  network: NetworkRecord,
  remote = true,
  full = true,
  onState?: () => void,
): Promise<Preparation> => {
  try {
    return await prepare(network, remote, full, onState);
  } catch (error) {
    return { success: false, msg: errorMessage(error) };
  }
};
