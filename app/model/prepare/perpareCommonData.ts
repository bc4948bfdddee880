import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo, learnMasters } from '#/model/devices/getMasterInfo';
import { noteWay, wasAsked } from '#/model/devices/lastWay';
import { leaderFirst } from '#/model/devices/leader';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { withTaken } from '#/model/onSite/knownPasswords';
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

/** Each main device may have a password of its own. */
const keepTaken = async (network: NetworkRecord, mainDeviceSn: string, password?: string) => {
  const taken = withTaken(network, password, mainDeviceSn || undefined);
  if (mainDeviceSn && taken.passwordsTaken) await keepOnRecord(network, taken, true);
};

/**
 * Whether the network has been opened the other way since, through the cloud or on site. A late answer must not change
 * its record.
 */
const isLate = (network: NetworkRecord, remote: boolean) => !wasAsked(network, remote);

/** Brings the devices on the record up to date, in place: main devices, topology and what follows from them. */
export const readState = async (
  network: NetworkRecord,
  remote: boolean,
  withClassList = false,
): Promise<PreparationFailure | { success: true; msg: string; state: Partial<NetworkRecord> }> => {
  noteWay(network, remote);
  const askMasters = getMasterInfo(network, remote);
  const askTopology = () => buildTopoInfo(network, remote, withClassList);
  // The cloud answers both at once. On site, reading the list needs the main device's record.
  const early = remote ? askTopology() : undefined;
  const masters = await askMasters;
  const { kestroPassword } = network;
  if (!masters.success) return failed('domain.cannotGetMainDev');
  const { success: _, msg: __, ...told } = masters;
  const mainDevices = { ...told, ...(remote && { mastersInCloud: told.masterList }) };
  const lastMainSn = masters.mainDeviceSn || network.mainDeviceSn || network.lastMainSn;
  // Pages on site say what belongs to other main devices.
  if (!remote) void learnMasters(network).then(() => keepTaken(network, masters.mainDeviceSn, kestroPassword));
  if (!isLate(network, remote)) Object.assign(network, mainDevices, { lastMainSn });

  const topology = await (early ?? askTopology());
  if (!topology.success) return failed('domain.getTopoFailed');
  const { success, msg, ...devices } = topology;
  if (isLate(network, remote)) return { success, msg, state: {} };
  // Tools use the first gateway as the network's own.
  devices.gwLayerDevices = leaderFirst(network, devices.gwLayerDevices);
  keepSessions(devices.gwLayerDevices, network.gwLayerDevices);
  const skills = getSkillsByLayers(devices.layers, [remote ? 'remoteOnly' : 'localOnly']);
  Object.assign(network, devices, { skills });
  const { topoType, phase } = buildTopoOldDataFromLayers(network, remote);
  Object.assign(network, { topoType, phase });
  const { neighbors } = network;
  return {
    success,
    msg,
    state: { ...mainDevices, ...devices, skills, topoType, phase, ...(neighbors && { neighbors }) },
  };
};

const prepare = async (
  network: NetworkRecord,
  remote: boolean,
  full: boolean,
  onState?: () => void,
): Promise<Preparation> => {
  const networkName = network.networkName || I18n.t('domain.networkDetailPage');
  // Only the cloud knows the programmes, and nothing waits for them.
  const { networkScene } = network;
  const scene = full && network.nimboGroupId ? askForScene(network) : undefined;
  if (full) void initSmartScene(network, remote, scene);
  const read = await readState(network, remote, !full);
  if (!read.success) return read;
  if (!isLate(network, remote)) onState?.();

  try {
    const ssidList = await getWireless(network, remote, full);
    // `getWireless` has already kept a list that isn't empty.
    if (!ssidList.length && !isLate(network, remote)) network.ssidList = ssidList;
  } catch (error) {
    console.log('the SSIDs could not be read', error);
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

  if (full && !isLate(network, remote)) {
    // If another scene has been chosen meanwhile, the earlier answer is out of date.
    void findNetworkScene(network, remote, network.networkScene === networkScene ? scene : undefined);
    // Some of it may have been changed since it was read.
    const fields = [...Object.keys(read.state), 'ssidList'] as (keyof NetworkRecord)[];
    const current = Object.fromEntries(fields.map((field) => [field, network[field]]));
    void networkStore.updateNetwork({ lnid: network.lnid, ...current });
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
