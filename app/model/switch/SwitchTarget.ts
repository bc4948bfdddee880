import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** A switch of a network, and how it is reached. */
export type SwitchTarget = {
  network: NetworkRecord;
  /** On site, `kestroUserToken` is the login at the switch. */
  item: DeviceRecord & { ip?: string; kestroUserToken?: string };
  fromNimbo: boolean;
  /** A smart switch; otherwise a managed one. */
  isLoq: boolean;
};
