import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';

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

export const targetOf = ({ network, fromNimbo }: Site, item: ListedSwitch): SwitchTarget => ({
  network,
  item,
  fromNimbo,
  isLoq: kindOf(item) === 'LOQ',
});

/** Does it for all: through the cloud side by side. On site one after another, since each may ask for its password. */
export const forEachSwitch = async <T>({ fromNimbo }: Site, all: T[], work: (one: T) => Promise<unknown>) => {
  if (fromNimbo) await Promise.all(all.map(work));
  else for (const one of all) await work(one);
};

/** Sets how they guard the network, as a scene does, too. */
export const changeEachSwitch = <T>(site: Site, all: T[], work: (one: T) => Promise<unknown>): Promise<void> =>
  withSceneSettled(site.network, site.fromNimbo, () => forEachSwitch(site, all, work));
