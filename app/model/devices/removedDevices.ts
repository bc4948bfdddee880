import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceRecord } from './DeviceRecord';

// The cloud may go on listing a device for a while after its removal. Until then the phone leaves it out of the lists.

/** If the cloud lists a device longer, it counts as still there. */
export const MAX_REMOVAL_MS = 2 * 60000;

type Network = Pick<NetworkRecord, 'lnid'>;

/** The removed devices that the cloud may still list. */
let removals: { lnid: string; sn: string; removedAt: number }[] = [];

export const noteRemoved = ({ lnid }: Network, sn: string): void => {
  removals = [...removals.filter((removal) => removal.sn !== sn), { lnid, sn, removedAt: Date.now() }];
};

/** Notes that a device was added to the network. If it was removed before, it is listed again. */
export const noteAdded = (network: Network, sn: string): void => {
  removals = removals.filter((removal) => removal.lnid !== network.lnid || removal.sn !== sn);
};

/** Whether the cloud may still list a device that was removed from the network. */
export const isBeingRemoved = ({ lnid }: Network, sn: string): boolean =>
  removals.some(
    (removal) => removal.lnid === lnid && removal.sn === sn && Date.now() - removal.removedAt < MAX_REMOVAL_MS,
  );

/**
 * Returns the cloud's list of a network's devices without those that were removed. `isWhole`: it holds all devices. Then
 * the removal of those that it lacks is over: if the user adds them again, they are listed.
 */
export const withoutRemoved = (network: Network, devices: DeviceRecord[], isWhole: boolean): DeviceRecord[] => {
  const isListed = (sn: string) => devices.some(({ serialNumber }) => serialNumber === sn);
  if (isWhole) removals = removals.filter(({ lnid, sn }) => lnid !== network.lnid || isListed(sn));
  return devices.filter(({ serialNumber }) => !isBeingRemoved(network, serialNumber));
};
