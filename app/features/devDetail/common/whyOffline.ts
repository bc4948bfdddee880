import { navigate } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Opens the page that finds out why a device (`info`), or any device of the network, is offline. */
export const openWhyOffline = (network: NetworkRecord, fromNimbo: boolean, info?: DeviceRecord) =>
  navigate('NetOffDevInfo', {
    network,
    ...(fromNimbo ? { flag: 'FromNimbo', localOnly: false } : { localOnly: true }),
    ...(info && { info }),
  });
