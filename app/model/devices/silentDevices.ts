import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDevicesListFromNimbo } from './cloudDevices';
import type { DeviceRecord } from './DeviceRecord';
import { learnMasters } from './getMasterInfo';
import { otherMasters } from './leader';

/** On site there may be no Internet. */
const CLOUD_TIMEOUT_MS = 2000;

/** With the names that devices use for it, too. */
const silent = (record: DeviceRecord): DeviceRecord => {
  const { aliasName, localIp, productClass, productType, softwareVersion } = record;
  return {
    ...record,
    ...{ onlineStatus: 'OFF', status: 'OFF', hostName: aliasName, ip: localIp, software: softwareVersion },
    ...{ product: productType, deviceType: productClass },
  };
};

/** The networks whose main devices the cloud was asked for: without Internet, only the first list waits for it. */
const asked = new WeakSet<NetworkRecord>();

/**
 * The network's smart switches and routers that don't answer its main device, which names only the others. `seen`: the
 * serial numbers that it does name; `knowsSwitches`: smart switches would be among them.
 */
export const silentDevices = async (
  network: NetworkRecord,
  seen: Set<string>,
  knowsSwitches: boolean,
): Promise<DeviceRecord[]> => {
  if (network.nimboGroupId && store.getState().app.nimboAuth) {
    // It keeps on the record what it learns. Who knows something already doesn't wait for news.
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
  return (network.neighbors ?? []).filter(isSilent).map(silent);
};

/** A smart switch that was seen on site is missed once it is silent, also by a phone that the cloud has told nothing. */
export const noteSwitches = (network: NetworkRecord, switches: DeviceRecord[]) => {
  const known = network.neighbors ?? [];
  const isNew = ({ serialNumber }: DeviceRecord) => !known.some((one) => one.serialNumber === serialNumber);
  const more = switches.filter(isNew);
  if (more.length) network.neighbors = [...known, ...more];
};
