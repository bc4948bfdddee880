import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';

/** A switch of a network. The cloud's lists and those of devices name its fields apart. */
export type ListedSwitch = DeviceRecord & {
  kestroUserToken?: string;
  ip?: string;
  product?: string;
  deviceType?: string;
};

export type Site = { network: NetworkRecord; fromNimbo: boolean };

export const kindOf = ({ productType, product }: ListedSwitch) => productType ?? product;

export const versionOf = ({ softwareVersion, software }: ListedSwitch) =>
  (softwareVersion ?? software) as string | undefined;

export const isOnline = ({ onlineStatus, status }: ListedSwitch) => (onlineStatus ?? status) === 'ON';

/** Asks through the cloud, or on site. */
export const ask = <T>({ network, fromNimbo }: Site, work: () => Promise<T>) =>
  fromNimbo ? withTenant(network, work) : work();
