import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { getCreateNetTime } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfigSON } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { pushNetworkToServer } from '#/model/sync/pushNetworkToServer';
import { addDevicesMulti } from '#/services/cloud/deviceCare';
import { getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { setPersistentconnect } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import type { Ssid } from '#/services/device/wireless';
import { phoneZone } from './phoneZone';
import type { NetworkData } from './types';

export const findRecord = (lnid: string): NetworkRecord | undefined =>
  networkStore.queryNetwork({ filter: (network) => network.lnid === lnid && network.syncNimboStatus !== 'DELETE' })[0];

export type NewProject = {
  networkId: string;
  networkName: string;
  networkMgrPwd: string;
  mainDevice: DeviceRecord;
  networkData: Pick<
    NetworkData,
    'ssidList' | 'isSupportTimeZone' | 'networkToJoin' | 'kestroPassword' | 'kestroUserToken'
  >;
  kestroSid: string;
  /** In milliseconds; by default the time since the creation began. */
  createNetTakeTime?: number;
  timeStamp: number;
  isTunnelCreateNet?: boolean;
};

const mainWifiOf = ([firstSsid]: Ssid[] = []): Partial<NetworkRecord> =>
  firstSsid
    ? {
        mainSsid: firstSsid.ssidName,
        fowardType: firstSsid.fowardType,
        encryptionMode: firstSsid.encryptionMode,
        ssidPassword: firstSsid.encryptionMode === 'open' ? '' : (firstSsid.password ?? ''),
      }
    : {};

/** Returns the fields with which the record of a network that was created on this phone begins. */
const newRecord = (lnid: string): NetworkRecord => {
  const now = Date.now();
  return {
    lnid,
    lgid: '0',
    nimboUserId: getOwner(),
    syncNimboStatus: 'NOSYNC',
    syncErrorMsg: '',
    syncNimboTime: now,
    createTime: now,
    isAppCreate: true,
    itemClickNum: 0,
    ovraCreateNetworkTime: getCreateNetTime(),
    ovraFirst: networkStore.getNetworkCount() === 0,
    createNetworkWay: 'local',
  };
};

/**
 * Stores the record of a new network on the phone, or completes the existing one: what the cloud has added to it stays.
 */
export const storeProject = async (
  project: NewProject,
  furtherFields: Partial<NetworkRecord>,
): Promise<NetworkRecord> => {
  const { networkId, networkName, networkMgrPwd, mainDevice, networkData, kestroSid, isTunnelCreateNet } = project;
  const startedAt = getCreateNetTime();
  const { createNetTakeTime = startedAt ? Date.now() - startedAt : 0 } = project;
  const access: Partial<NetworkRecord> = {
    kestroUserName: DEVICE_ADMIN_USER,
    kestroPassword: networkMgrPwd || networkData.kestroPassword,
    kestroUserToken: networkData.kestroUserToken || kestroSid,
    lastAccessTime: Date.now(),
  };
  const settings: Partial<NetworkRecord> = {
    networkName,
    mainDeviceSn: mainDevice.serialNumber,
    mainProductClass: mainDevice.productClass,
    mainProductType: mainDevice.productType.toUpperCase(),
    extraList: [{ key: 'time', value: `${createNetTakeTime}` }],
    ...(isTunnelCreateNet && ({ isTunnelCreateNet: true } satisfies Partial<NetworkRecord>)),
    ...furtherFields,
  };
  const existingRecord = findRecord(networkId);
  if (!existingRecord) return networkStore.createNetwork({ ...newRecord(networkId), ...access, ...settings });
  // The existing network of a router keeps its main device and its Wi-Fi.
  const changes = networkData.networkToJoin?.isFixed ? access : { ...access, ...settings };
  await networkStore.updateNetwork({ lnid: networkId, ...changes });
  return existingRecord;
};

type SelectedScene = { lnid: string; scene: string };

type ChosenPurpose = Pick<NetworkRecord, 'placeDue'> & { selectedValue?: string; sceneSelected?: string };

/**
 * Stores the record of a network whose devices have been configured, with its Wi-Fi and the phone's time zone.
 * `sceneSelected`: the kind of place for which the devices are set up. `placeDue`: the one that the user has chosen,
 * kept until the cloud knows it.
 */
export const createNewNetworkProject = async ({
  sceneSelected = 'normal',
  placeDue,
  ...project
}: NewProject & ChosenPurpose): Promise<NetworkRecord> => {
  const { networkId: lnid, networkData, timeStamp } = project;
  // The existing network of a router keeps its kind of place.
  const isFixed = !!networkData.networkToJoin?.isFixed;
  const record = await storeProject(project, {
    ...mainWifiOf(networkData.ssidList),
    ...(networkData.isSupportTimeZone &&
      ({ timezone: phoneZone().timezone, timezoneConfigId: timeStamp } satisfies Partial<NetworkRecord>)),
    ...(!isFixed && ({ networkScene: sceneSelected } satisfies Partial<NetworkRecord>)),
    ...(!isFixed && placeDue && ({ placeDue } satisfies Partial<NetworkRecord>)),
  });
  if (isFixed) return record;
  void kvStorage.update<SelectedScene[]>('sceneSelectedList', (list) => {
    const otherScenes = (Array.isArray(list) ? list : []).filter((scene) => scene.lnid !== lnid);
    return [...otherScenes, { lnid, scene: sceneSelected }];
  });
  return record;
};

export type NetworkSyncResult = { syncStatus: boolean; addDeviceStatus: boolean; msg: string };

const syncFailureOf = (msg = ''): NetworkSyncResult => ({ syncStatus: false, addDeviceStatus: false, msg });

/**
 * Sends a network to the cloud, unless the cloud has it already. With `addDevices`, then adds `devices` to it there.
 * Without, only checks that the cloud knows its main device. Never throws: the result says whether that was successful.
 */
export const syncNewNetworkToNimbo = async (
  lnid: string,
  devices: DeviceRecord[],
  addDevices = false,
): Promise<NetworkSyncResult> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return syncFailureOf('no login');
  const network = findRecord(lnid);
  if (!network) return syncFailureOf('not found current network');
  if (network.syncNimboStatus !== 'SYNCOK') await pushNetworkToServer(network, nimboAuth);
  const { syncNimboStatus, syncErrorMsg, nimboGroupId, mainDeviceSn = '' } = network;
  if (syncNimboStatus !== 'SYNCOK' || !nimboGroupId) return syncFailureOf(syncErrorMsg);
  const deviceList = devices.map(({ serialNumber, productClass }) => ({ serialNumber, productClass }));
  const { success, msg } = await callInTenant<object>(network, () =>
    addDevices ? addDevicesMulti({ groupId: nimboGroupId, deviceList }) : getDeviceInfoFromNimbo(mainDeviceSn),
  );
  return { syncStatus: success, addDeviceStatus: success, msg };
};

const KEPT_CONNECTED = ['GATEWAY', 'VUX', 'ZOQ', 'FEP', 'AC'];

/** Makes gateways and similar devices of the network stay connected to the cloud. */
export const cloudSetPersistentconnect = async (
  devices: DeviceRecord[],
  lnid: string,
): Promise<{ code?: number; msg: string }> => {
  const network = findRecord(lnid);
  const snList = devices.filter(({ productType }) => KEPT_CONNECTED.includes(productType));
  if (!network || !snList.length) return { code: 0, msg: '' };
  const sn = snList.map(({ serialNumber }) => serialNumber).join(',');
  return callInTenant(network, () => setPersistentconnect(network.nimboGroupId, sn));
};

const USUAL_SECONDS = 120;

/** Reports how long the creation took. */
export const doStatistics = (network: NetworkRecord, totalCount: number, startTime?: number): void => {
  const seconds = startTime !== undefined && startTime >= 0 ? Math.round((Date.now() - startTime) / 1000) : 0;
  trackEvent(eventRecords.evCreateNetUseTime, { interval: seconds || USUAL_SECONDS, count: totalCount }, { network });
  const { project } = userLogData;
  userLogConfigSON(project, project.vanloSONSucc, seconds, network.networkName ?? '');
};
