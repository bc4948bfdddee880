import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** A switch of a network, and how it is reached. */
export type SwitchTarget = NetworkTarget & {
  /** On site, `kestroUserToken` is the login at the switch. */
  item: DeviceRecord;
  /** A smart switch; otherwise a managed one. */
  isLoq: boolean;
};
