import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';

/** A switch of a network. The cloud and the devices have different names for its fields. */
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

export const targetOf = ({ network, fromNimbo }: Site, item: ListedSwitch): SwitchTarget => ({
  network,
  item,
  fromNimbo,
  isLoq: kindOf(item) === 'LOQ',
});

/** Runs `work` for all switches: through the cloud at once, on site one by one, since each may ask for its password. */
export const forEachSwitch = async <T>({ fromNimbo }: Site, all: T[], work: (one: T) => Promise<unknown>) => {
  if (fromNimbo) await Promise.all(all.map(work));
  else for (const one of all) await work(one);
};

/** Changes all switches once no scene is being applied, because scenes set the same. */
export const changeEachSwitch = <T>(site: Site, all: T[], work: (one: T) => Promise<unknown>): Promise<void> =>
  withSceneSettled(site.network, site.fromNimbo, () => forEachSwitch(site, all, work));
