import { I18n } from '#/core/text/I18n';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { getWireless } from '#/model/settings/getWireless';
import { getSkillsByLayers } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { buildTopoInfo } from '#/model/topology/buildTopoInfo';
import { buildTopoOldDataFromLayers, type TopoInfo } from '#/model/topology/topoInfo';
import { messageOf } from '#/services/device/DeviceError';
import { findNetworkScene, initSmartScene } from './networkScene';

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

export type PreparationFailure = {
  success: false;
  msg: string;
  /** The following only when the devices were read but not the SSIDs. */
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

const prepare = async (network: NetworkRecord, remote: boolean, full: boolean): Promise<Preparation> => {
  const networkName = network.networkName || I18n.t('domain.networkDetailPage');

  const masters = await getMasterInfo(network, remote);
  if (!masters.success) return failed('domain.cannotGetMainDev');
  const { success: _, msg: __, ...mainDevices } = masters;
  Object.assign(network, mainDevices);

  const topology = await buildTopoInfo(network, remote, !full);
  if (!topology.success) return failed('domain.getTopoFailed');
  const { success, msg, ...devices } = topology;
  const skills = getSkillsByLayers(devices.layers, [remote ? 'remoteOnly' : 'localOnly']);
  Object.assign(network, devices, { skills });

  const topoInfo = buildTopoOldDataFromLayers(network, remote);
  const { topoType, phase, onlineCount, offlineCount } = topoInfo;
  Object.assign(network, { topoType, phase });

  try {
    network.ssidList = await getWireless(network, remote, full);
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

  if (full) {
    void findNetworkScene(network, remote);
    const { ssidList } = network;
    void keepOnRecord(network, { ...mainDevices, ...devices, skills, topoType, phase, ssidList }, true);
    await initSmartScene(network, remote);
  }
  return {
    ...network,
    success,
    msg,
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
 * skills, SSIDs and scene. Without `full` nothing is stored and the scene is left alone. Never fails.
 */
export const perpareCommonData = async (network: NetworkRecord, remote = true, full = true): Promise<Preparation> => {
  try {
    return await prepare(network, remote, full);
  } catch (error) {
    return { success: false, msg: messageOf(error) };
  }
};
