import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDevicesListFromNimbo } from './cloudDevices';
import type { DeviceRecord } from './DeviceRecord';
import { learnMasters } from './getMasterInfo';
import { otherMasters } from './leader';

/** On site there may be no Internet. */
const CLOUD_TIMEOUT_MS = 2000;

/** Returns the record as offline, also under the names that devices use for its fields. */
const asOffline = (record: DeviceRecord): DeviceRecord => {
  const { aliasName, localIp, productClass, productType, softwareVersion } = record;
  return {
    ...record,
    onlineStatus: 'OFF',
    status: 'OFF',
    hostName: aliasName,
    ip: localIp,
    software: softwareVersion,
    product: productType,
    deviceType: productClass,
  };
};

/**
 * When the cloud last left a list waiting for nothing, by network. The next lists don't wait: there may be no Internet.
 */
const unansweredAt = new WeakMap<NetworkRecord, number>();
const RETRY_INTERVAL_MS = 60000;

/**
 * Updates `network.neighbors` from the cloud. Waits for the answer only if there are none yet, or if one of them
 * `isUnseen`: then the cloud decides whether it is offline.
 */
const refreshNeighbors = async (network: NetworkRecord, isUnseen: (device: DeviceRecord) => boolean): Promise<void> => {
  if (!network.nimboGroupId || !store.getState().app.nimboAuth) return;
  const cloudList = getDevicesListFromNimbo(network, {});
  const isNeeded = !network.neighbors || network.neighbors.some(isUnseen);
  if (!isNeeded || Date.now() - (unansweredAt.get(network) ?? 0) < RETRY_INTERVAL_MS) return;
  const answers = Promise.all([cloudList, learnMasters(network)]).then(
    ([{ code }, areLearnt]) => code === 0 && areLearnt,
  );
  const isAnswered = await Promise.race([answers, commonDelay(CLOUD_TIMEOUT_MS)]);
  if (!isAnswered) unansweredAt.set(network, Date.now());
};

/**
 * Returns the smart switches and routers that don't answer the main device, which lists only the others. `seenSns`: the
 * serial numbers in its list. `knowsSwitches`: whether it lists smart switches.
 */
export const findSilentDevices = async (
  network: NetworkRecord,
  seenSns: Set<string>,
  knowsSwitches: boolean,
): Promise<DeviceRecord[]> => {
  const isSwitch = ({ productType }: DeviceRecord) => productType === 'LOQ';
  const isUnseen = ({ serialNumber }: DeviceRecord) => !seenSns.has(serialNumber);
  await refreshNeighbors(network, (device) => knowsSwitches && isSwitch(device) && isUnseen(device));
  // Other main devices see the switches behind them.
  const seesAllSwitches = knowsSwitches && !otherMasters(network).length;
  const isOffline = (device: DeviceRecord) =>
    !['ON', 'UNKNOWN'].includes(device.onlineStatus) || (seesAllSwitches && isSwitch(device));
  return (network.neighbors ?? []).filter((device) => isUnseen(device) && isOffline(device)).map(asOffline);
};

/**
 * Remembers the smart switches that were seen on site. So a silent one is missed even if the cloud has told nothing.
 */
export const noteSwitches = (network: NetworkRecord, switches: DeviceRecord[]) => {
  const knownDevices = network.neighbors ?? [];
  const isKnown = ({ serialNumber }: DeviceRecord) =>
    knownDevices.some((device) => device.serialNumber === serialNumber);
  const newSwitches = switches.filter((device) => !isKnown(device));
  if (newSwitches.length) network.neighbors = [...knownDevices, ...newSwitches];
};
