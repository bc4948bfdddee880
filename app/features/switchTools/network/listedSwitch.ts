import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';

/** A switch of a network. The cloud and the devices have different names for its fields. */
export type ListedSwitch = DeviceRecord;

/** Returns "LOQ" for a smart switch, "FEP" or "SWITCH" for a managed one. */
export const kindOf = ({ productType, product }: ListedSwitch) => productType ?? product;

export const versionOf = ({ softwareVersion, software }: ListedSwitch) => softwareVersion ?? software;

export const isOnline = ({ onlineStatus, status }: ListedSwitch) => (onlineStatus ?? status) === 'ON';

export const targetOf = ({ network, fromNimbo }: NetworkTarget, item: ListedSwitch): SwitchTarget => ({
  network,
  item,
  fromNimbo,
  isLoq: kindOf(item) === 'LOQ',
});

/** Runs `work` for all switches: through the cloud at once, on site one by one, since each may ask for its password. */
export const forEachSwitch = async <T>(
  { fromNimbo }: NetworkTarget,
  switches: T[],
  work: (device: T) => Promise<unknown>,
) => {
  if (fromNimbo) await Promise.all(switches.map(work));
  else for (const device of switches) await work(device);
};

/** Changes all switches once no scene is being applied, because scenes set the same. */
export const changeEachSwitch = <T>(
  target: NetworkTarget,
  switches: T[],
  work: (device: T) => Promise<unknown>,
): Promise<void> => withSceneSettled(target.network, target.fromNimbo, () => forEachSwitch(target, switches, work));
