import { judgeNewVersion } from '#/core/helpers/version';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { VirtualDevice } from '#/services/cloud/topology';

/** A device that a business may use. A switch's record may include its ports. */
export type Candidate = Pick<DeviceRecord, 'serialNumber'> & Partial<DeviceRecord>;

/** An unmanaged switch, which the cloud knows by its neighbours. */
export type UnmanagedSwitch = VirtualDevice & { productClass?: string; mac?: string; ip?: string };

/** Serial numbers of devices, and node ids of unmanaged switches. */
export type Choice = { devices: string[]; unmanagedSwitches: string[] };

export const countChosen = ({ devices, unmanagedSwitches }: Choice) => devices.length + unmanagedSwitches.length;

const GATEWAY_GENERATION = 20;
const SWITCH_GENERATION = 2;

/** Tells whether the device's firmware can apply a business from the cloud. */
export const isSupported = ({ productClass = '', productType = '', softwareVersion }: Candidate): boolean => {
  if (productClass.includes('TAZ') && productType === 'SWITCH') return true;
  const isGateway = ['VUX', 'ZOQ', 'GATEWAY'].includes(productType);
  return judgeNewVersion(softwareVersion, isGateway ? GATEWAY_GENERATION : SWITCH_GENERATION);
};

const SWITCH_TYPES = ['LOQ', 'FEP', 'SWITCH'];

/**
 * Returns the key of the text that says why an unmanaged switch can't be chosen, or undefined. `devices`: those that can
 * be chosen.
 */
export const obstacleOf = (
  { parentProductType, parentSn, childHasManager }: UnmanagedSwitch,
  devices: Candidate[],
): string | undefined => {
  if (parentProductType === 'GATEWAY') return 'linkedKov';
  if (childHasManager) return 'hasLinkedManage';
  const isAtSwitch = SWITCH_TYPES.includes(parentProductType);
  return isAtSwitch && !devices.some(({ serialNumber }) => serialNumber === parentSn) ? 'parentOffline' : undefined;
};

/**
 * Returns the user's new choice (`after`), but leaves as they were devices that are offline, and unmanaged switches that
 * are connected to them: they keep their ports. `devices`: those that can be chosen.
 */
export const keepOffline = (
  before: Choice,
  after: Choice,
  devices: Candidate[],
  unmanagedSwitches: UnmanagedSwitch[],
): Choice => {
  const isOffline = (id: string) => devices.every(({ serialNumber }) => serialNumber !== id);
  const isAtOffline = (id: string) =>
    unmanagedSwitches.some((node) => node.nodeSn === id && obstacleOf(node, devices) === 'parentOffline');
  const keep = (oldIds: string[], newIds: string[], isFixed: (id: string) => boolean) => [
    ...newIds.filter((id) => !isFixed(id)),
    ...oldIds.filter(isFixed),
  ];
  return {
    devices: keep(before.devices, after.devices, isOffline),
    unmanagedSwitches: keep(before.unmanagedSwitches, after.unmanagedSwitches, isAtOffline),
  };
};

/**
 * What the user should know about his choice. "withDevice": a device has taken the unmanaged switch behind it along.
 * "underDevice": he has removed an unmanaged switch, but not the device in front of it.
 */
export type Loss = { kind: 'withDevice' } | { kind: 'underDevice'; node: UnmanagedSwitch };

/**
 * Returns the user's new choice (`after`), without the unmanaged switches behind a device that he has just removed from
 * it. `loss`: what to tell him: that these switches are left out, too, or that he has removed an unmanaged switch, but
 * not the device in front of it.
 */
export const correctChoice = (
  before: Choice,
  after: Choice,
  unmanagedSwitches: UnmanagedSwitch[],
): { choice: Choice; loss?: Loss } => {
  const findNode = (id?: string) => unmanagedSwitches.find(({ nodeSn }) => nodeSn === id);
  const removedDevices = before.devices.filter((sn) => !after.devices.includes(sn));
  const hasLostDevice = (id: string) => {
    const parentSn = findNode(id)?.parentSn;
    return parentSn !== undefined && removedDevices.includes(parentSn);
  };
  const remainingSwitches = after.unmanagedSwitches.filter((id) => !hasLostDevice(id));
  if (remainingSwitches.length < after.unmanagedSwitches.length) {
    return { choice: { ...after, unmanagedSwitches: remainingSwitches }, loss: { kind: 'withDevice' } };
  }
  const removedSwitch = before.unmanagedSwitches.find((id) => !remainingSwitches.includes(id) && !hasLostDevice(id));
  const node = findNode(removedSwitch);
  const keepsDevice = !!node && after.devices.includes(node.parentSn);
  return { choice: after, loss: keepsDevice ? { kind: 'underDevice', node } : undefined };
};

/** A device that is ticked on the cloud's map. */
type TickedDevice = {
  deviceSn: string;
  deviceType?: string;
  swType?: string;
  onlineStatus?: string;
  isVirtualDev?: boolean;
};

/**
 * Returns the devices and unmanaged switches that the user has ticked on the cloud's map of the network (`list`).
 * Leaves out those of other kinds than `types`, and offline devices that weren't chosen `before`.
 */
export const choiceOnMap = (list: unknown, types: string[], before: Choice): Choice => {
  const tickedDevices: TickedDevice[] = Array.isArray(list)
    ? list.filter((value) => typeof value?.deviceSn === 'string')
    : [];
  const devices = tickedDevices.filter(
    ({ deviceSn, isVirtualDev, onlineStatus, deviceType = '' }) =>
      !isVirtualDev && types.includes(deviceType) && (onlineStatus === 'ON' || before.devices.includes(deviceSn)),
  );
  const unmanagedSwitches = tickedDevices.filter(
    ({ isVirtualDev, swType = '' }) => isVirtualDev && types.includes(swType),
  );
  return {
    devices: devices.map(({ deviceSn }) => deviceSn),
    unmanagedSwitches: unmanagedSwitches.map(({ deviceSn }) => deviceSn),
  };
};
