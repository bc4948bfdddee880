import { navigate } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Opens what finds out why devices of the network are offline: `info`, or all of them. */
export const whyOffline = (network: NetworkRecord, fromNimbo: boolean, info?: DeviceRecord) =>
  navigate('NetOffDevInfo', {
    network,
    ...(fromNimbo ? { flag: 'FromNimbo', localOnly: false } : { localOnly: true }),
    ...(info && { info }),
  });
