import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { DeviceListQuery } from './DeviceListQuery';
import type { DeviceRecord } from './DeviceRecord';

/** "ON": online; any other status: not online, for whatever reason. */
const hasStatus = (record: DeviceRecord, status: string | null | undefined) =>
  !status || isOnlineNow(record) === (status === 'ON');

/** One model, or several with commas between. */
const isModel = (record: DeviceRecord, productClass: string | null | undefined) =>
  !productClass || productClass.replaceAll('QK-', '').split(',').includes(record.productClass?.replace('QK-', ''));

/** Returns a test for devices of the types, the model and the status that the query names. */
export const isWanted = ({ productType, productClass, status }: DeviceListQuery) => {
  const types = productType?.toUpperCase().split(',');
  const knownStatus = status === 'ON' || status === 'OFF' ? status : null;
  return (record: DeviceRecord): boolean => {
    const isOfType = !types?.[0] || types.includes(record.productType);
    return isOfType && isModel(record, productClass) && hasStatus(record, knownStatus);
  };
};

/** Returns the devices whose mode contains `modeKey`, and that have the status and the model, if given. */
export const getDeviceBylayer = (
  records: DeviceRecord[],
  modeKey: string,
  status?: string | null,
  productClass?: string | null,
): DeviceRecord[] =>
  records.filter(
    (record) => record.devMode?.includes(modeKey) && hasStatus(record, status) && isModel(record, productClass),
  );

/** Returns the devices that work as routers. */
export const getGwLayerDevices = (records: DeviceRecord[]): DeviceRecord[] => getDeviceBylayer(records, 'ROUTER');

/** Sorts the devices that are online before the others. */
export const onlineFirst = (a: DeviceRecord, b: DeviceRecord): number =>
  Number(isOnlineNow(b)) - Number(isOnlineNow(a));
