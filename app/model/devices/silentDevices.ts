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
    ...{ onlineStatus: 'OFF', status: 'OFF', hostName: aliasName, ip: localIp, software: softwareVersion },
    ...{ product: productType, deviceType: productClass },
  };
};

/** Networks whose main devices the cloud was asked for. Without Internet, only the first list waits for the answer. */
const asked = new WeakSet<NetworkRecord>();

/**
 * Returns the smart switches and routers that don't answer the main device, which lists only the others. `seen`: the
 * serial numbers in its list. `knowsSwitches`: whether it lists smart switches.
 */
export const silentDevices = async (
  network: NetworkRecord,
  seen: Set<string>,
  knowsSwitches: boolean,
): Promise<DeviceRecord[]> => {
  if (network.nimboGroupId && store.getState().app.nimboAuth) {
    // This updates `network.neighbors`. Wait for it only if there are none yet.
    const told = getDevicesListFromNimbo(network, {});
    if (!network.neighbors) await Promise.race([told, commonDelay(CLOUD_TIMEOUT_MS)]);
  }
  const isUnseen = ({ serialNumber, productType }: DeviceRecord) => productType === 'LOQ' && !seen.has(serialNumber);
  if (knowsSwitches && !network.mastersInCloud && !asked.has(network) && network.neighbors?.some(isUnseen)) {
    asked.add(network);
    await learnMasters(network);
  }
  // Other main devices see the switches behind them.
  const seesAll = knowsSwitches && !otherMasters(network).length;
  const isSilent = ({ serialNumber, productType, onlineStatus }: DeviceRecord) =>
    !seen.has(serialNumber) && (!['ON', 'UNKNOWN'].includes(onlineStatus) || (seesAll && productType === 'LOQ'));
  return (network.neighbors ?? []).filter(isSilent).map(asOffline);
};

/** Remembers the smart switches that were seen on site. So a silent one is missed even if the cloud has told nothing. */
export const noteSwitches = (network: NetworkRecord, switches: DeviceRecord[]) => {
  const known = network.neighbors ?? [];
  const isNew = ({ serialNumber }: DeviceRecord) => !known.some((one) => one.serialNumber === serialNumber);
  const more = switches.filter(isNew);
  if (more.length) network.neighbors = [...known, ...more];
};
